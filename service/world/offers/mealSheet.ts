import type { LocalDay } from '@/lib/localDay';
import type { ReceiptFacts } from '../../frame/receipt';
import { isMealConfirmed } from '../foodLog';
import { dietAllows } from '../foods/diet';
import type { Food, Macros } from '../foods/food';
import { foodById } from '../foods/foods';
import type { Member } from '../member';
import { itemsWithReplacement, type PlacedMeal } from '../plan/placedMeals';
import { mealFingerprint, type Meal, type MealItem } from '../plan/meal';
import { itemPayload } from '../plan/mealPayload';
import { dayAt, weekKeyOf, type PlanDate } from '../plan/planCalendar';
import { changeMeals, settingsOf, weekMeals, type MealChange, type MealPlace } from '../plan/planWeeks';
import { personalStock, type Stock } from '../shopping/stock';

export interface Swap {
  oldFoodId: string;
  newFoodId: string;
}

/** `items` are the member's own; `swaps` say what the others at a shared table get. */
export interface SheetChange extends MealChange {
  swaps?: readonly Swap[];
}

/** The meals that an offer is computed on and written to, in the amounts that one member eats. */
export interface MealSheet {
  member: Member;
  /** Whose plan weeks count: the member's, or the head's in a family. */
  calendar: Member;
  stream: ReceiptFacts['stream'];
  revision(): number;
  targets(): Macros;
  meals(date: PlanDate): readonly Meal[];
  fingerprint(placed: PlacedMeal): string;
  isEaten(day: LocalDay, meal: Meal): boolean;
  allows(food: Food): boolean;
  stock(weekIndex: number): Stock;
  /** All that is cooked for the meal: what this sheet may swap, and what others eat beside it. */
  ingredients(placed: PlacedMeal): Record<'own' | 'others', readonly MealItem[]>;
  swapped(placed: PlacedMeal, swaps: readonly Swap[]): readonly MealItem[];
  itemsPayload(change: SheetChange): ReturnType<typeof itemPayload>[];
  /** One write, which raises the revision once. */
  change(changes: readonly SheetChange[]): void;
}

export function swappedItems({ meal }: PlacedMeal, swaps: readonly Swap[]): readonly MealItem[] {
  return swaps.reduce((items, { oldFoodId, newFoodId }) => {
    const old = items.find(({ foodId }) => foodId === oldFoodId);
    return old ? itemsWithReplacement({ ...meal, items }, old, foodById(newFoodId), {}).items : items;
  }, meal.items);
}

export function personalSheet(member: Member): MealSheet {
  return {
    member,
    calendar: member,
    stream: 'personal_plan',
    revision: () => member.personalRevision,
    targets: () => settingsOf(member).targets,
    meals: ({ weekIndex, dayIndex }) => weekMeals(member, weekIndex)[dayIndex] ?? [],
    fingerprint: ({ meal }) => mealFingerprint(meal),
    isEaten: (day, meal) => isMealConfirmed(member, day, meal.slot),
    allows: (food) => dietAllows(settingsOf(member).diet, food),
    stock: (weekIndex) => personalStock(member, weekKeyOf(member, weekIndex)),
    ingredients: ({ meal }) => ({ own: meal.items, others: [] }),
    swapped: swappedItems,
    itemsPayload: ({ items }) => items.map(itemPayload),
    change: (changes) => changeMeals(member, changes),
  };
}

export function placedOn(sheet: MealSheet, date: PlanDate): PlacedMeal[] {
  const { weekIndex, dayIndex } = date;
  return sheet.meals(date).map((meal, mealIndex) => ({ place: { weekIndex, dayIndex, mealIndex }, meal }));
}

export const mealOn = (sheet: MealSheet, place: MealPlace) => sheet.meals(place)[place.mealIndex];

/** The meals after the last eaten one. An earlier meal that was never confirmed is over all the same. */
export function remainingMeals(sheet: MealSheet, date: PlanDate): PlacedMeal[] {
  const placed = placedOn(sheet, date);
  const day = dayAt(sheet.calendar, date);
  return placed.slice(placed.map(({ meal }) => sheet.isEaten(day, meal)).lastIndexOf(true) + 1);
}
