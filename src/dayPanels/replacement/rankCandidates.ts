/** The order in which replacements are offered: other forms of the same food first, then what is cooked alike. */
import { firstText, readRecord, readText, readTexts } from '@/lib/read';
import type { FoodReplacementCandidate } from '../planTab';

const MAX_SHOWN = 24;

/** The first row that fits gives the method. "сыр" also catches cheese, which therefore stands among raw foods. */
const METHODS = [
  { key: 'fried', words: /fried|жарен/ },
  { key: 'baked', words: /baked|запеч/ },
  { key: 'boiled', words: /boiled|варен/ },
  { key: 'stewed', words: /stewed|тушен/ },
  { key: 'raw', words: /raw|сыр/ },
  { key: 'dry', words: /dry|сух/ },
] as const;
type MethodKey = (typeof METHODS)[number]['key'] | '';

/** Foods with more forms than their cooking methods tell, by the start of their ids; the longer start comes first. */
const FAMILIES = [
  'tvorog',
  'chicken_breast',
  'turkey_thigh_fillet',
  'turkey',
  'fish_white',
  'squid',
  'shrimp',
  'eggs',
];

/** How well a candidate fits the search, best first. */
const BANDS = ['exact', 'start', 'inside'] as const;
type Band = (typeof BANDS)[number];

/**
 * Lower comes first, and the sizes keep the rules apart. The worst of the same family has -1000 +
 * 35 = -965, still ahead of the best stranger with -160 - 70 = -230. The old food ends at 8770
 * even with every bonus.
 */
const SCORES = { sameFamily: -1000, sameMethod: -160, cooked: -70, uncooked: 35, oldFood: 10_000 };

/**
 * Lower case goes first, so a capital "Ё" is folded too. This is why the patterns in METHODS can
 * be written with "е" alone and still match "тушёный".
 */
const comparable = (value: unknown) => readText(value).toLowerCase().replaceAll('ё', 'е');

/**
 * The candidate's own ids win over those in the raw record it was received with.
 */
function idOf(food: unknown): string {
  const { id, food_id, raw } = readRecord(food);
  const received = readRecord(raw);
  return firstText(id, food_id, received.id, received.food_id).toLowerCase();
}

/**
 * Searches the id, names, state and tags as one text, so a method named in just one of them is
 * enough. With several methods present, the order of METHODS decides: "baked" beats "dry".
 */
export function replacementFoodMethodKey(food: unknown): MethodKey {
  const { name, raw } = readRecord(food);
  const received = readRecord(raw);
  const { name: receivedName, title, method, state } = received;
  const wording = [idOf(food), name, receivedName, title, method, state, ...readTexts(received.tags)]
    .map(comparable)
    .join(' ');
  return METHODS.find(({ words }) => words.test(wording))?.key ?? '';
}

/**
 * A known start settles the family, so "turkey_boiled" gives "turkey". Otherwise the method at the
 * end is cut and then a number: "rice_3_dry" becomes "rice", but "pasta_dry_2" only "pasta_dry",
 * as its method is not at the end.
 */
export function replacementFoodFamilyKey(foodId: unknown): string {
  const id = readText(foodId).toLowerCase();
  const family = FAMILIES.find((start) => id.startsWith(start));
  return family ?? id.replace(/_(boiled|baked|stewed|fried|raw|dry)$/, '').replace(/_\d+$/, '');
}

export function rankFoodReplacementCandidates(
  candidates: readonly FoodReplacementCandidate[],
  oldFoodId: unknown,
): FoodReplacementCandidate[] {
  const oldId = readText(oldFoodId).toLowerCase();
  const oldFamily = replacementFoodFamilyKey(oldId);
  // Only the id of the old food is known here, so a method that its id does not name earns no
  // candidate the bonus.
  const oldMethod = replacementFoodMethodKey({ id: oldId });

  function scoreOf(candidate: FoodReplacementCandidate): number {
    const id = idOf(candidate);
    const method = replacementFoodMethodKey(candidate);
    const isUncooked = method === 'raw' || method === 'dry';
    // An empty family or method of the old food must match nothing, hence the checks before each
    // comparison. A boiled candidate of the same family as a boiled old food gets -1000 - 160 - 70
    // = -1230.
    return (
      (oldFamily && replacementFoodFamilyKey(id) === oldFamily ? SCORES.sameFamily : 0) +
      (oldMethod && method === oldMethod ? SCORES.sameMethod : 0) +
      (isUncooked ? SCORES.uncooked : method ? SCORES.cooked : 0) +
      (id === oldId ? SCORES.oldFood : 0)
    );
  }

  // Sorts a new array, so the caller's list keeps its order. Equal score and name leave two
  // candidates as they came.
  return candidates
    .map((candidate) => ({ candidate, score: scoreOf(candidate) }))
    .sort(
      (one, other) => one.score - other.score || one.candidate.name.localeCompare(other.candidate.name, 'ru'),
    )
    .map(({ candidate }) => candidate);
}

/** Those to show. Without an old food, in the order given. */
export function filterFoodReplacementCandidates(
  candidates: readonly FoodReplacementCandidate[],
  search: string,
  oldFoodId?: string,
): FoodReplacementCandidate[] {
  const wanted = comparable(search);
  const ranked = oldFoodId ? rankFoodReplacementCandidates(candidates, oldFoodId) : [...candidates];
  if (!wanted) return ranked.slice(0, MAX_SHOWN);
  const bands = ranked.map((candidate) => ({ candidate, band: bandOf(candidate, wanted) }));
  // Within a band the ranked order remains. The cut comes after the banding, so an exact match is
  // shown even if it ranks below the first 24.
  return BANDS.flatMap((band) => bands.filter((found) => found.band === band))
    .map(({ candidate }) => candidate)
    .slice(0, MAX_SHOWN);
}

/**
 * The name and the id alone can give the two better bands; the other fields count only as a
 * mention. Null keeps the candidate out of the result.
 */
function bandOf(candidate: FoodReplacementCandidate, wanted: string): Band | null {
  const { id, name, replacementVariantId, raw } = candidate;
  const names = [name, id].map(comparable);
  if (names.includes(wanted)) return 'exact';
  if (names.some((text) => text.startsWith(wanted))) return 'start';
  const { variant_id, food_id, title, subtitle, state, method, tags } = raw;
  const others = [
    replacementVariantId,
    variant_id,
    food_id,
    title,
    subtitle,
    state,
    method,
    ...readTexts(tags),
  ];
  return [...names, ...others].map(comparable).join(' ').includes(wanted) ? 'inside' : null;
}
