import type { Food } from '../foods/food';
import { foodById } from '../foods/foods';
import { substituteGrams } from '../foods/substitutes';
import type { Member } from '../member';
import type { Meal, MealItem } from './meal';
import { weekMeals, type MealPlace } from './planWeeks';

export interface PlacedMeal {
  place: MealPlace;
  meal: Meal;
}

export function placedMeals(member: Member, weekIndex: number): PlacedMeal[] {
  return weekMeals(member, weekIndex).flatMap((meals, dayIndex) =>
    meals.map((meal, mealIndex) => ({ place: { weekIndex, dayIndex, mealIndex }, meal })),
  );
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
