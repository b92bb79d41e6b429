import { refusal } from '../../frame/answer';
import { isMealConfirmed } from '../foodLog';
import { dietAllows } from '../foods/diet';
import type { Food } from '../foods/food';
import { foodById } from '../foods/foods';
import { formLike, substituteGrams } from '../foods/substitutes';
import type { Member } from '../member';
import type { Meal, MealItem } from './meal';
import { dayAt } from './planCalendar';
import { changeMeals, settingsOf, weekMeals, type MealPlace } from './planWeeks';

export interface PlacedMeal {
  place: MealPlace;
  meal: Meal;
}

export interface Replacement extends PlacedMeal {
  oldFood: Food;
  /** As it stands in the meal now. */
  item: MealItem;
}

/** The meal's items with `food` in the place of `old`. Where the meal has that food already, the two merge. */
export function itemsWithReplacement(meal: Meal, old: MealItem, food: Food, marks: MealItem['marks']) {
  const oldFood = foodById(old.foodId);
  const twin = meal.items.find((item) => item.foodId === food.id);
  const item: MealItem = {
    foodId: food.id,
    grams: substituteGrams(oldFood, old.grams, food) + (twin?.grams ?? 0),
    marks: {
      ...marks,
      replaced_from_food_id: oldFood.id,
      replaced_from_name: oldFood.name,
      replaced_from_grams: old.grams,
    },
  };
  const items = meal.items.filter((other) => other !== twin).map((other) => (other === old ? item : other));
  return { item, items };
}

export function placedMeals(member: Member, weekIndex: number): PlacedMeal[] {
  return weekMeals(member, weekIndex).flatMap((meals, dayIndex) =>
    meals.map((meal, mealIndex) => ({ place: { weekIndex, dayIndex, mealIndex }, meal })),
  );
}

const isEaten = (member: Member, { place, meal }: PlacedMeal) =>
  isMealConfirmed(member, dayAt(member, place), meal.slot);

interface Swap {
  isOld: (food: Food) => boolean;
  /** The new food for a position that holds `old`. */
  newFor: (old: Food) => Food;
  marks: MealItem['marks'];
}

/** What the same swap left when it was made before: request ids cannot tell a repeat, only the plan can. */
function earlierReplacements(meals: PlacedMeal[], { isOld, newFor }: Swap): Replacement[] {
  return meals.flatMap((placed) =>
    placed.meal.items.flatMap((item) => {
      const oldFood = foodById(String(item.marks?.replaced_from_food_id ?? item.foodId));
      return isOld(oldFood) && newFor(oldFood).id === item.foodId ? [{ ...placed, oldFood, item }] : [];
    }),
  );
}

/** Meals that have been eaten stay as they were. */
function replaceIn(member: Member, meals: PlacedMeal[], swap: Swap) {
  const sources = meals.flatMap((placed) => {
    const old = placed.meal.items.find(({ foodId }) => swap.isOld(foodById(foodId)));
    const food = old && swap.newFor(foodById(old.foodId));
    return old && food && food.id !== old.foodId ? [{ ...placed, old, food }] : [];
  });
  const open = sources.filter((source) => !isEaten(member, source));
  if (open.length === 0) {
    const earlier = earlierReplacements(meals, swap);
    if (earlier.length > 0) return { replacements: earlier, sourcesCount: earlier.length + sources.length };
    if (sources.length > 0) throw refusal(409, 'meal_already_confirmed', 'Этот приём пищи уже отмечен.');
    throw refusal(409, 'old_food_not_in_plan', 'Этого продукта уже нет в плане.');
  }
  if (open.some(({ food }) => !dietAllows(settingsOf(member).diet, food))) {
    throw refusal(409, 'food_not_allowed', 'Этот продукт исключён в профиле.');
  }
  const changes = open.map(({ place, meal, old, food }) => {
    const marks = { replacement_id: member.world.newId('rep_'), ...swap.marks };
    return { place, meal, oldFood: foodById(old.foodId), ...itemsWithReplacement(meal, old, food, marks) };
  });
  changeMeals(member, changes);
  const replacements: Replacement[] = changes;
  return { replacements, sourcesCount: sources.length };
}

export function replaceInMeal(
  member: Member,
  meal: PlacedMeal,
  oldFood: Food,
  newFood: Food,
  reason: string,
) {
  const [replacement] = replaceIn(member, [meal], {
    isOld: (food) => food.id === oldFood.id,
    newFor: () => newFood,
    marks: { replacement_reason: reason, replacement_scope: 'today_only' },
  }).replacements;
  if (!replacement) throw new Error('A replacement is made, found or refused');
  return replacement;
}

/** A food named as it is bought stands for all its forms, and each gives way to a like form of the new one. */
export function replaceInWeek(
  member: Member,
  weekIndex: number,
  oldFood: Food,
  newFood: Food,
  reason: string,
) {
  return replaceIn(member, placedMeals(member, weekIndex), {
    isOld: (food) => food.id === oldFood.id || food.purchaseId === oldFood.id,
    newFor: (old) => formLike(old, newFood),
    marks: { replacement_reason: reason, replacement_scope: 'week' },
  });
}
