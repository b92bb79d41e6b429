/** Meals are planned ready to eat, while members weigh and buy their food raw. */
import { fmt, num } from '@/lib/autoPlan/figures';
import { readRecord } from '@/lib/read';
import type { AutoPlanDraftItem } from './draftItem';

const EGG_GRAMS = 55;
const RAW_PER_COOKED_MEAT = 1.15;
/**
 * A raw weight this close to the ready one is not worth showing.
 */
const NEGLIGIBLE_GRAMS = 2;

/**
 * Needs "egg" or "eggs" as a whole word between separators: egg_boiled and hen-eggs match,
 * eggplant does not.
 */
const EGG_ID = /(^|[\s_-])eggs?($|[\s_-])/;
const COOKED = /cooked|boiled|baked|stewed|fried|готов|варен|запеч|тушен|жарен/;
const MEAT = /chicken|turkey|fish|shrimp|beef|pork|кур|индей|рыб|кревет|говяд|свин/;

/**
 * Missing values join as empty text. The patterns above are spelt with "е", so "варёный" has to
 * become "вареный" to match.
 */
export const wordingOf = (...values: unknown[]) => values.join(' ').toLowerCase().replaceAll('ё', 'е');

/** A quick replacement is logged under an id made of the replaced food's, which says nothing about itself. */
const ownFoodId = ({ food_id }: AutoPlanDraftItem) => (food_id?.includes('_candidate_') ? null : food_id);

/** A hen's, that is: quail eggs are too small to be counted like them. */
export function isEggDraftItem(item: AutoPlanDraftItem): boolean {
  const { ready_food_id, raw_food_id } = readRecord(item.raw_equivalent);
  const ids = wordingOf(ownFoodId(item), item.variant_id, ready_food_id, raw_food_id);
  const name = wordingOf(item.name);
  // Ids and name are both searched for quail, since either one alone may tell.
  return (EGG_ID.test(ids) || name.includes('яйц')) && !/quail|перепел/.test(`${ids} ${name}`);
}

/**
 * 110 g gives 2. For 20 g the division rounds to 0 and is raised to 1, so that a positive weight
 * never shows as no egg.
 */
export const eggPieces = (grams: number) => (grams > 0 ? Math.max(1, Math.round(grams / EGG_GRAMS)) : 0);

export function isCookedDraftFood({
  name,
  food_method,
  food_state,
  raw_equivalent,
}: AutoPlanDraftItem): boolean {
  return COOKED.test(wordingOf(name, food_method, food_state, raw_equivalent?.method, raw_equivalent?.state));
}

/** 0 when it cannot be told. */
export function estimateRawEquivalentGrams(item: AutoPlanDraftItem, grams: number): number {
  const raw = readRecord(item.raw_equivalent);
  const [factor, rawGrams, readyGrams] = [
    num(raw.raw_per_ready_factor),
    num(raw.raw_grams),
    num(raw.ready_grams),
  ];
  if (grams <= 0) return 0;
  // The factor outranks stated weights: 200 g at 0.35 gives 70 g, whatever raw_grams says.
  if (factor > 0) return grams * factor;
  // Stated weights are scaled to the amount asked for: 40 g raw per 100 g ready makes 80 g for 200
  // g. Without a ready weight the raw one is taken as it is.
  if (rawGrams > 0) return readyGrams > 0 ? (rawGrams * grams) / readyGrams : rawGrams;
  // Has to precede the meat test, as the name of a boiled hen's egg can match both "кур" and
  // "варен" and would gain 15%.
  if (isEggDraftItem(item)) return grams;
  const isMeat = MEAT.test(wordingOf(ownFoodId(item), item.name, item.food_method, item.food_state));
  return isMeat && isCookedDraftFood(item) ? grams * RAW_PER_COOKED_MEAT : 0;
}

export function draftItemAmountText(item: AutoPlanDraftItem): string {
  const grams = Math.max(0, item.grams);
  if (isEggDraftItem(item)) {
    const pieces = Math.round(item.display_pieces || eggPieces(grams));
    return pieces > 0 ? `${pieces} шт (≈ ${fmt(grams)} г)` : '0 шт';
  }
  // A planned raw weight wins over the estimate; null or 0 falls through to it.
  const raw = item.planned_raw_grams || estimateRawEquivalentGrams(item, grams);
  if (raw <= 0 || Math.abs(raw - grams) <= NEGLIGIBLE_GRAMS) return `${fmt(grams)} г`;
  return `${fmt(grams)} г ${isCookedDraftFood(item) ? 'готового' : 'продукта'} · ≈ ${fmt(raw)} г сырого`;
}
