import type { LocalDay } from '@/lib/localDay';
import { refusal } from '../../frame/answer';
import { refuseAllButOwner, type Family } from '../family/family';
import { isOwnFood, itemIndexOf } from '../family/familyMeal';
import { removeFamilyFood } from '../family/familyRemovals';
import { familyMealAt } from '../family/familyWeeks';
import type { Meal, MealItem } from '../plan/meal';
import { dayAt, planDateOf, planToday } from '../plan/planCalendar';
import type { PlacedMeal } from '../plan/placedMeals';
import type { MealChange, MealPlace } from '../plan/planWeeks';
import { dayBalance, refitDay } from './dayBalance';
import { mealOn, type MealSheet } from './mealSheet';
import { isDish } from './offer';

/** One item of a planned meal, as a phone names it. */
interface ItemAddress {
  /** Some screens know only the index of the day. */
  ymd: LocalDay | null;
  week_index: number;
  day_index: number;
  meal_index: number;
  item_index: number;
  food_id: string;
  old_grams: number | null;
  rebalance_other_unconfirmed_meals: boolean;
}

/** Phones round what they show, and send that back. */
const GRAMS_TOLERANCE = 0.5;

const conflict = (code: string) => refusal(409, code);

export function locateMeal(sheet: MealSheet, address: ItemAddress) {
  const date = address.ymd
    ? planDateOf(sheet.calendar, address.ymd)
    : { weekIndex: address.week_index, dayIndex: address.day_index };
  const place = date && { ...date, mealIndex: address.meal_index };
  const meal = place && mealOn(sheet, place);
  return meal ? { place, meal, isEaten: sheet.isEaten(dayAt(sheet.calendar, place), meal) } : null;
}

/** All that the address may mean: the member's own helpings and, in a family, what is cooked for all. */
export function foodsAt(family: Family | undefined, { place, meal }: PlacedMeal): readonly MealItem[] {
  return family ? [...meal.items, ...familyMealAt(family, place).shared.items] : meal.items;
}

const hasOtherGrams = (item: MealItem, { old_grams: grams }: ItemAddress) =>
  grams !== null && Math.abs(item.grams - grams) > GRAMS_TOLERANCE;

/** New amounts for the day's other meals that are still to be eaten, once the meal at `place` has `items`. */
function rebalanceAround(sheet: MealSheet, place: MealPlace, items: readonly MealItem[]): MealChange[] {
  const balance = dayBalance(sheet, place);
  const meals = balance.meals.map((meal, at) => (at === place.mealIndex ? { ...meal, items } : meal));
  const isFree = (meal: Meal, at: number) =>
    at !== place.mealIndex && !isDish(meal) && !sheet.isEaten(balance.day, meal);
  const free = meals.filter(isFree);
  if (free.length === 0 || balance.day < sheet.member.world.clock.today()) return [];
  return refitDay(balance, meals, free).flatMap((meal, mealIndex) => {
    const hasMoved = (item: MealItem, at: number) => item.grams !== meals[mealIndex]?.items[at]?.grams;
    const marked = meal.items.map((item, at) =>
      hasMoved(item, at) ? { ...item, marks: { ...item.marks, day_rebalance_adjusted: true } } : item,
    );
    return meal.items.some(hasMoved) ? [{ place: { ...place, mealIndex }, items: marked }] : [];
  });
}

function write(sheet: MealSheet, address: ItemAddress, place: MealPlace, items: readonly MealItem[]) {
  const others = address.rebalance_other_unconfirmed_meals ? rebalanceAround(sheet, place, items) : [];
  sheet.change([{ place, items }, ...others]);
}

export function setItemGrams(sheet: MealSheet, address: ItemAddress, grams: number) {
  const found = locateMeal(sheet, address);
  if (!found) throw conflict('grams_edit_item_changed');
  const { place, meal, isEaten } = found;
  // In a family the index may be that of the shared meal, which a member's stand-ins have shifted.
  const item =
    sheet.stream === 'personal_plan'
      ? meal.items[address.item_index]
      : meal.items.find(({ foodId }) => foodId === address.food_id);
  if (isEaten) throw conflict('meal_already_confirmed');
  if (isDish(meal)) throw conflict('active_plan_patch_for_meal_exists');
  if (item?.foodId !== address.food_id) throw conflict('grams_edit_item_changed');
  if (hasOtherGrams(item, address)) throw conflict('grams_edit_item_grams_changed');
  const { day_rebalance_adjusted: _nowByHand, ...marks } = item.marks ?? {};
  write(
    sheet,
    address,
    place,
    meal.items.map((other) => (other === item ? { ...item, grams, marks } : other)),
  );
}

export function removeItem(sheet: MealSheet, address: ItemAddress) {
  const found = locateMeal(sheet, address);
  const item = found?.meal.items[address.item_index];
  if (!found || !item) throw conflict('remove_item_not_found');
  const { place, meal, isEaten } = found;
  if (place.weekIndex < planToday(sheet.calendar).weekIndex) throw conflict('remove_week_phase_not_editable');
  if (isEaten) throw conflict('meal_already_confirmed');
  if (item.foodId !== address.food_id) throw conflict('remove_item_changed');
  if (isDish(meal)) throw conflict('remove_recipe_item_requires_recipe_flow');
  // A product leaves the week call by call, and each names the grams that stood there before the first.
  if (hasOtherGrams(item, address) && !item.marks?.day_rebalance_adjusted) {
    throw conflict('remove_item_grams_changed');
  }
  if (meal.items.length === 1) throw conflict('remove_item_would_empty_meal');
  write(
    sheet,
    address,
    place,
    meal.items.filter((other) => other !== item),
  );
}

/**
 * A member's own food leaves their portion; shared food leaves everybody's, and only at the head's word, who may
 * eat something else in its place.
 */
export function removeFamilyItem(family: Family, sheet: MealSheet, address: ItemAddress) {
  const found = locateMeal(sheet, address);
  const item = found && foodsAt(family, found).find(({ foodId }) => foodId === address.food_id);
  if (!found || !item) throw conflict('remove_item_not_found');
  const meal = familyMealAt(family, found.place);
  const isOwn = isOwnFood(meal, item);
  if (!isOwn) refuseAllButOwner(family, sheet.member);
  removeFamilyFood(family, isOwn ? 'family_member_projection' : 'family_plan', sheet.member, [
    {
      place: found.place,
      itemIndex: itemIndexOf(meal, found.meal, item),
      foodId: item.foodId,
      rebalance: address.rebalance_other_unconfirmed_meals,
    },
  ]);
}
