/** A product's portion three ways: ready, to be weighed raw, and raw for everybody who eats it. */
import { firstText, isRecord, type JsonRecord, readRecord, readRecords, readText } from '@/lib/read';
import { firstPositiveNumber, fmt, gramsOf, n, sum } from './amounts';

/**
 * Turns grams into a number of eggs for display only; the sums stay in grams.
 */
const EGG_GRAMS = 60;
/** Neither an eggplant nor anything veggie is counted in eggs, nor are the small ones of a quail. */
const EGG = /^(?!.*(перепел|quail)).*(яйц|(?<!v)egg(?!plant))/;

/** Raw grams for one gram of ready food. The first that fits counts. */
const RAW_FACTORS: [RegExp, number][] = [
  [/fried|жарен/, 1.35],
  [/baked|запеч/, 1.3],
  [/boiled|варен/, 1.22],
  [/stewed|тушен/, 1.2],
];

/**
 * The first match counts, so the chicken parts must stand before plain chicken, which would match
 * them too and call mince a breast.
 */
const RAW_NAMES: [RegExp, string][] = [
  // A thigh, a liver or mince is no breast.
  [/^(?=.*(chicken|курин)).*(бедр|голен|окороч|крыл|фарш|котлет|печень|сердеч|желуд)/, 'Курица сырая'],
  [/chicken|курин/, 'Куриная грудка сырая'],
  [/turkey|индей/, 'Индейка сырая'],
  [/fish|рыб/, 'Рыба сырая'],
  [/squid|кальмар/, 'Кальмар сырой'],
  [/shrimp|кревет/, 'Креветки сырые'],
  [/beef|pork|мяс/, 'Сырой продукт'],
];

/**
 * The patterns above are in lowercase and spelled with е, so text has to pass through here first:
 * "Тушёный" becomes "тушеный", which then fits "тушен".
 */
const wordsOf = (...values: unknown[]) => values.map(readText).join(' ').toLowerCase().replace(/ё/g, 'е');

/**
 * Guesses the raw product from the id and the name together, so one may tell the food and the
 * other the way it was cooked. Both a factor and a raw name are needed: boiled rice has a factor
 * but no name in the table, so it gets an empty record and no raw text.
 */
function inferredRawEquivalentForItem(item: JsonRecord): JsonRecord {
  const words = wordsOf(firstText(item.food_id, item.id, item.item_id), firstText(item.name, item.title));
  // Has to come before the tables: a boiled egg would find a factor there but no raw name, and so
  // lose its raw text. The factor 1 leaves its weight as it is.
  if (EGG.test(words)) return { raw_name: 'Яйцо сырое', raw_per_ready_factor: 1 };
  const factor = RAW_FACTORS.find(([pattern]) => pattern.test(words))?.[1];
  const name = RAW_NAMES.find(([pattern]) => pattern.test(words))?.[1];
  return factor && name ? { raw_name: name, raw_per_ready_factor: factor } : {};
}

/**
 * A positive factor goes before the two weights. With neither a factor nor a raw weight the result
 * is 0, which `amountText` turns into an empty text.
 */
function rawEquivalentGramsForReady(raw: JsonRecord, readyGrams: number): number {
  // Raw grams without ready grams are taken as being per 100 g of ready food.
  const byWeights = n(raw.raw_grams) / firstPositiveNumber(raw.ready_grams, 100);
  return readyGrams * firstPositiveNumber(raw.raw_per_ready_factor, byWeights);
}

/**
 * Cuts the word for "raw" only at the end and only with the endings ая and ой, so "Креветки сырые"
 * stays whole. Without a name the fallback words stand in the brackets.
 */
const rawEquivalentName = ({ raw_name }: JsonRecord) =>
  firstText(raw_name, 'сырого продукта').replace(/\s+сыр(ая|ой)$/i, '');

export function activeFamilyMembersCount(reply: unknown): number {
  // Looks into the nested family first and then into the reply itself. Within each, counted active
  // members go before the stated numbers, and a count of 0 is passed over for the next positive
  // one.
  const counts = [readRecord(reply).family, reply].map(readRecord).flatMap((family) => {
    const group = readRecord(family.group);
    return [
      readRecords(family.members).filter(({ status }) => firstText(status, 'active') === 'active').length,
      family.active_members_count,
      group.active_members_count,
      family.members_count,
      group.members_count,
    ];
  });
  return Math.round(firstPositiveNumber(...counts));
}

/** 0 unless it is more than the member's own portion. */
function groupReadyGramsForItem(item: JsonRecord): number {
  // A stated total goes before the sum of the members' portions, which is tried last.
  const total = firstPositiveNumber(
    item.group_total_grams,
    item.family_total_grams,
    item.household_total_grams,
    item.total_group_grams,
    item.total_grams,
    sum(readRecords(item.member_portions).map((portion) => gramsOf(portion, 'total_grams'))),
  );
  // The margin keeps a rounding difference from looking like a shared dish: 150.04 against an own
  // 150 gives 0.
  return total > gramsOf(item) + 0.05 ? total : 0;
}

/**
 * Prefers the members' listed portions, each converted by its own `raw_equivalent` if it has one,
 * and otherwise converts the group's total with the item's `raw`.
 */
function groupRawGramsForItem(item: JsonRecord, raw: JsonRecord, familySize: number) {
  const listed = readRecords(item.member_portions);
  const portions = listed
    .map((portion) => ({
      raw: isRecord(portion.raw_equivalent) ? portion.raw_equivalent : raw,
      grams: gramsOf(portion, 'total_grams', 'amount'),
    }))
    .filter(({ grams }) => grams > 0);
  const grams = sum(portions.map((portion) => rawEquivalentGramsForReady(portion.raw, portion.grams)));
  // One portion alone does not make a group, so it falls through to the totals below.
  if (portions.length > 1 && grams > 0) return { grams, members: portions.length };

  // What the item says of its own group goes before the size of the whole family, since not
  // everybody has to share this dish.
  const members = firstPositiveNumber(
    item.group_members_count,
    item.family_members_count,
    item.household_members_count,
    listed.length,
    familySize,
  );
  return {
    grams: rawEquivalentGramsForReady(raw, groupReadyGramsForItem(item)),
    members: Math.round(members),
  };
}

/** Each text is empty when there is nothing to say. */
export function portionTexts(item: JsonRecord, familySize: number) {
  // A `raw_equivalent` on the item replaces the guess altogether, even if it holds only a name;
  // then no raw weight is shown.
  const raw = isRecord(item.raw_equivalent) ? item.raw_equivalent : inferredRawEquivalentForItem(item);
  const rawName = rawEquivalentName(raw);
  // The raw name is searched as well, so a dish that doesn't mention eggs is counted in eggs when
  // its raw equivalent does.
  const isEgg = EGG.test(wordsOf(item.food_id, item.id, item.item_id, item.name, item.title, rawName));

  function amountText(grams: number, kind: 'ready' | 'raw'): string {
    if (grams <= 0) return '';
    if (!isEgg) return kind === 'raw' ? `${fmt(grams)} г (${rawName})` : `${fmt(grams)} г`;
    // 130 g give 130 / 60 = 2.17, so 2 eggs; 20 g would round to 0 and are held at 1.
    const pieces = Math.max(1, Math.round(grams / EGG_GRAMS));
    return `${pieces} шт (≈ ${fmt(grams)} г${kind === 'raw' ? ' сырого' : ''})`;
  }

  const readyGrams = gramsOf(item);
  const group = groupRawGramsForItem(item, raw, familySize);
  // Needs both an amount and more than one eater: a group total in a family of one gives no text.
  const isShared = group.grams > 0 && group.members > 1;
  return {
    ready: amountText(readyGrams, 'ready'),
    raw: amountText(rawEquivalentGramsForReady(raw, readyGrams), 'raw'),
    family: isShared ? `${amountText(group.grams, 'raw')} · ${group.members} участн.` : '',
  };
}
