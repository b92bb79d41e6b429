import { readNumber, readPositive } from '@/lib/mutationOutbox/readNumber';
import { firstText, readText } from '@/lib/read';
import type { ShoppingSource } from '@/lib/shopping/shoppingWeek';
import { areNumbers, lastOfEach, sourceMeal } from './positions';
import type { ReplacementTarget } from './replacementTarget';

export type RemovalPosition = ReturnType<typeof removalPositions>[number];
export type IsEaten = (ymd: string | null, mealSlot: string | null) => boolean;

function sourcePlanFoodId({ plan_food_id, source_food_id, food_id, id }: ShoppingSource, otherwise: string) {
  return firstText(plan_food_id, source_food_id, food_id, id, otherwise);
}

function sourcePlanGrams({ plan_grams, source_grams, grams }: ShoppingSource, otherwise: number) {
  return readPositive(plan_grams ?? source_grams ?? grams ?? otherwise);
}

/**
 * The places to take the product from, the last first, so that no removal moves the index of a later one. A day
 * is rebalanced once, with its last removal from a meal not known to be eaten. Ingredients are left out: they are
 * changed inside their dish.
 */
export function removalPositions(
  { positions, oldFoodId, oldGrams }: Pick<ReplacementTarget, 'positions' | 'oldFoodId' | 'oldGrams'>,
  isEaten: IsEaten = () => false,
) {
  const removable = positions
    .filter(
      (source) => areNumbers(source.day_index, source.meal_index, source.item_index) && !source.recipe_source,
    )
    .map((source) => ({
      ymd: readText(source.ymd).slice(0, 10) || null,
      grams: source.grams,
      place: {
        ...sourceMeal(source),
        item_index: readNumber(source.item_index) ?? 0,
        meal_slot: firstText(source.meal_slot, source.meal_title) || null,
        food_id: sourcePlanFoodId(source, oldFoodId),
        old_grams: sourcePlanGrams(source, oldGrams),
      },
    }));
  const sorted = lastOfEach(removable, ({ place }) =>
    [place.day_index, place.meal_index, place.item_index, place.food_id].join(':'),
  ).sort(
    ({ place: a }, { place: b }) =>
      b.day_index - a.day_index || b.meal_index - a.meal_index || b.item_index - a.item_index,
  );
  const open = sorted.filter(({ ymd, place }) => !isEaten(ymd, place.meal_slot));
  const lastOfTheirDay = lastOfEach(open, ({ ymd, place }) => ymd ?? String(place.day_index));
  return sorted.map((position) => ({
    ...position,
    place: { ...position.place, rebalance_other_unconfirmed_meals: lastOfTheirDay.includes(position) },
  }));
}
