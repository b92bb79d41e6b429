import { dietOf } from '../family/familyMeal';
import type { Food } from '../foods/food';
import { foodById, purchaseOf } from '../foods/foods';
import { formLike, substituteGrams, substitutesFor } from '../foods/substitutes';
import type { PlacedMeal } from '../plan/placedMeals';
import type { MealItem } from '../plan/meal';
import type { MealSheet, Swap } from './mealSheet';
import { isDish, type Proposal } from './offer';

/** A cook makes do with a little less than the plan says. */
const ENOUGH = 0.9;

/** Grams at home, by the id of a food as it is bought; only food of which something is left. */
type Pantry = ReadonlyMap<string, number>;

export interface AllocatedMeal extends PlacedMeal {
  swaps: Swap[];
  /** Food of the meal that is not at home, and for which nothing at home can stand in. */
  unresolved: Food[];
}

export function pantryOf(sheet: MealSheet, weekIndex: number): Pantry {
  const stock = sheet.stock(weekIndex);
  const amounts = stock.foodIds().map((foodId) => [foodId, stock.balanceOf(foodId).availableGrams] as const);
  return new Map(amounts.filter(([, grams]) => grams > 0));
}

/** The foods that could take an item's place in that meal, the most alike first. */
export function standInsFor(
  sheet: MealSheet,
  { foodId, grams }: MealItem,
  onTheTable: readonly string[],
): MealItem[] {
  const old = foodById(foodId);
  const taken = onTheTable.map((id) => foodById(id).purchaseId);
  return substitutesFor(old, dietOf(sheet.member))
    .filter((bought) => !taken.includes(bought.id) && sheet.allows(bought))
    .map((bought) => formLike(old, bought))
    .map((food) => ({ foodId: food.id, grams: substituteGrams(old, grams, food) }));
}

/** Every meal first gets what is planned for it; only what is left after that stands in for what is missing. */
export function allocateStock(
  sheet: MealSheet,
  pantry: Pantry,
  meals: readonly PlacedMeal[],
): AllocatedMeal[] {
  const left = new Map(pantry);
  function take({ foodId, grams }: MealItem): boolean {
    const needed = purchaseOf(foodById(foodId), grams);
    const available = left.get(needed.food.id) ?? 0;
    if (available <= 0 || available < ENOUGH * needed.grams) return false;
    left.set(needed.food.id, available - needed.grams);
    return true;
  }

  const served = meals.map((placed) => {
    const { own, others } = sheet.ingredients(placed);
    others.forEach(take);
    const onTheTable = [...own, ...placed.meal.items].map(({ foodId }) => foodId);
    return { placed, onTheTable, missing: own.filter((item) => !take(item)) };
  });

  return served.map(({ placed, onTheTable, missing }) => {
    const allocated: AllocatedMeal = { ...placed, swaps: [], unresolved: [] };
    for (const item of missing) {
      const standIn = isDish(placed.meal) ? undefined : standInsFor(sheet, item, onTheTable).find(take);
      if (standIn) {
        allocated.swaps.push({ oldFoodId: item.foodId, newFoodId: standIn.foodId });
        onTheTable.push(standIn.foodId);
      } else allocated.unresolved.push(foodById(item.foodId));
    }
    return allocated;
  });
}

export function proposalsOf(sheet: MealSheet, allocated: readonly AllocatedMeal[]): Proposal[] {
  return allocated
    .filter(({ swaps }) => swaps.length > 0)
    .map(({ place, meal, swaps }) => ({ place, meal, swaps, items: sheet.swapped({ place, meal }, swaps) }));
}
