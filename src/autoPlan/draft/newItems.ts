/** Foods that the member brings into a meal. */
import { num } from '@/lib/autoPlan/figures';
import { clock } from '@/lib/clock';
import { parseTypedNumber } from '@/lib/numbers';
import type { NutritionFood } from '@/lib/nutrition/libraryFood';
import type { Macros } from '@/lib/nutrition/per100';
import { firstText, firstTextOrNull, readRecord } from '@/lib/read';
import type { AutoPlanDraftItem, Weighing } from './draftItem';
import { macrosAt, normalizeDraftPer100, readMacros, toTenths } from './draftMacros';
import { weighingOf } from './itemFields';

/** As typed. The four macros are per 100 g. */
export type ManualFields = Record<'name' | 'grams' | keyof Macros, string>;

/**
 * The macros are worked out here from the values per 100 g, so they fit the grams. A missing or
 * negative amount gives an item of 0 g.
 */
export function draftFromNutritionFood(food: NutritionFood, amount?: number): AutoPlanDraftItem {
  const grams = Math.max(0, num(amount));
  const per100 = normalizeDraftPer100(food.per100);
  // The order of the spreads matters: weightsToBuy comes last to replace the catalogue's unscaled
  // weights from weighingOf. The id holds the amount in tenths of a gram, so 150 g of "rice"
  // becomes food_rice_1500.
  return {
    id: `food_${firstText(food.id, food.food_id, 'custom')}_${Math.round(grams * 10)}`,
    food_id: firstTextOrNull(food.food_id, food.id),
    variant_id: firstTextOrNull(food.variant_id),
    name: firstText(food.name, 'Продукт'),
    grams,
    ...macrosAt(per100, grams),
    per100,
    state: 'added',
    food_method: firstTextOrNull(food.method),
    food_state: firstTextOrNull(food.state),
    ...weighingOf(food),
    ...weightsToBuy(food, grams),
  };
}

/** The catalogue states them for an amount of its own, mostly 100 g. */
function weightsToBuy(food: NutritionFood, grams: number): Partial<Weighing> {
  const { ready_grams, raw_grams, purchase_grams } = readRecord(food.raw_equivalent);
  // Without a ready weight there is nothing to scale by. The empty result leaves the weights from
  // weighingOf in place, and the division below never meets a zero.
  if (num(ready_grams) <= 0) return {};
  // With 40 g raw stated for 100 g ready, 250 g need 100 g raw. A result of 0 becomes null, which
  // also overrides the unscaled value.
  const scaled = (stated: unknown) => toTenths((num(stated) * grams) / num(ready_grams)) || null;
  return {
    planned_raw_grams: scaled(food.planned_raw_grams || raw_grams),
    planned_purchase_grams: scaled(food.planned_purchase_grams || purchase_grams),
  };
}

/**
 * A default amount of 0 counts as missing and gives 100 g too.
 */
export const defaultAmountOf = (food: NutritionFood) => num(food.default_amount) || 100;

/** A search result at the grams typed, else at its usual amount. */
export const searchResultDraft = (food: NutritionFood, gramsText: string) =>
  draftFromNutritionFood(food, num(parseTypedNumber(gramsText), defaultAmountOf(food)));

/** Null without a name or a weight. */
export function manualDraftItem(fields: ManualFields): AutoPlanDraftItem | null {
  const name = fields.name.trim();
  const grams = num(parseTypedNumber(fields.grams));
  // A name of spaces only is empty after the trim and is refused as well.
  if (!name || grams <= 0) return null;
  // There is no food_id to build an id from, so the time serves instead. per100 is left out, and
  // per100ForDraftItem works it out again from the macros and grams.
  return {
    id: `manual_food_${clock.now()}`,
    name,
    grams,
    ...macrosAt(readMacros(fields), grams),
    state: 'added',
  };
}
