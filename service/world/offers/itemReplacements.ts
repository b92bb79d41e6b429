import { refusal } from '../../frame/answer';
import type { Food } from '../foods/food';
import { foodById } from '../foods/foods';
import { formLike } from '../foods/substitutes';
import { raisePersonalRevision, type Member } from '../member';
import type { MealItem } from '../plan/meal';
import { itemsWithReplacement, placedMeals, type PlacedMeal } from '../plan/placedMeals';
import { dayAt } from '../plan/planCalendar';
import { personalSheet, type MealSheet } from './mealSheet';

export interface Replacement extends PlacedMeal {
  oldFood: Food;
  /** As it stands in the meal now. */
  item: MealItem;
}

interface FoodSwap {
  isOld: (food: Food) => boolean;
  /** The new food for a position that holds `old`. */
  newFor: (old: Food) => Food;
  marks: MealItem['marks'];
}

/** What the same swap left when it was made before: request ids cannot tell a repeat, only the plan can. */
function earlierReplacements(meals: PlacedMeal[], { isOld, newFor }: FoodSwap): Replacement[] {
  return meals.flatMap((placed) =>
    placed.meal.items.flatMap((item) => {
      const oldFood = foodById(String(item.marks?.replaced_from_food_id ?? item.foodId));
      return isOld(oldFood) && newFor(oldFood).id === item.foodId ? [{ ...placed, oldFood, item }] : [];
    }),
  );
}

/** Meals that have been eaten stay as they were. */
function replaceIn(sheet: MealSheet, meals: PlacedMeal[], swap: FoodSwap) {
  const sources = meals.flatMap((placed) => {
    const old = placed.meal.items.find(({ foodId }) => swap.isOld(foodById(foodId)));
    const food = old && swap.newFor(foodById(old.foodId));
    return old && food && food.id !== old.foodId ? [{ ...placed, old, food }] : [];
  });
  const open = sources.filter(({ place, meal }) => !sheet.isEaten(dayAt(sheet.calendar, place), meal));
  if (open.length === 0) {
    const earlier = earlierReplacements(meals, swap);
    if (earlier.length > 0) return { replacements: earlier, sourcesCount: earlier.length + sources.length };
    if (sources.length > 0) throw refusal(409, 'meal_already_confirmed', 'Этот приём пищи уже отмечен.');
    throw refusal(409, 'old_food_not_in_plan', 'Этого продукта уже нет в плане.');
  }
  if (open.some(({ food }) => !sheet.allows(food))) {
    throw refusal(409, 'food_not_allowed', 'Этот продукт исключён в профиле.');
  }
  const { member } = sheet;
  const changes = open.map(({ place, meal, old, food }) => {
    const marks = { replacement_id: member.world.newId('rep_'), ...swap.marks };
    return { place, meal, oldFood: foodById(old.foodId), ...itemsWithReplacement(meal, old, food, marks) };
  });
  sheet.change(changes);
  if (sheet.stream !== 'personal_plan') raisePersonalRevision(member);
  const replacements: Replacement[] = changes;
  return { replacements, sourcesCount: sources.length };
}

export function replaceInMeal(
  sheet: MealSheet,
  meal: PlacedMeal,
  oldFood: Food,
  newFood: Food,
  reason: string,
) {
  const [replacement] = replaceIn(sheet, [meal], {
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
  return replaceIn(personalSheet(member), placedMeals(member, weekIndex), {
    isOld: (food) => food.id === oldFood.id || food.purchaseId === oldFood.id,
    newFor: (old) => formLike(old, newFood),
    marks: { replacement_reason: reason, replacement_scope: 'week' },
  });
}
