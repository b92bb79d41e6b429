import { createHash } from 'node:crypto';
import { roundTo } from '@/lib/numbers';
import type { Macros, Per100 } from '../foods/food';
import { foodById } from '../foods/foods';

export const SLOT_TITLES = {
  first_main_meal: 'Первый приём',
  second_main_meal: 'Второй приём',
  breakfast_or_first_meal: 'Завтрак',
  breakfast: 'Завтрак',
  lunch: 'Обед',
  pre_or_post_workout_meal: 'Обед 2',
  snack: 'Полдник',
  dinner: 'Ужин',
} as const;

export type PlanSlot = keyof typeof SLOT_TITLES;

/** What an edit leaves behind, under the names it is sent with: `replacement_id`, `recipe_patch_id` … */
export type Marks = Readonly<Record<string, string | number | boolean>>;

export interface MealItem {
  /** A catalogue food; it stands at most once in a meal. */
  readonly foodId: string;
  readonly grams: number;
  readonly marks?: Marks;
}

/** Names, values and sums are never stored: they follow from the items, so no edit can leave them behind. */
export interface Meal {
  readonly slot: PlanSlot;
  readonly targetKcal: number;
  readonly items: readonly MealItem[];
  readonly marks?: Marks;
  /** The member has changed it, so it outlasts a rebuild of the menu. */
  readonly edited?: true;
}

type Totals = Pick<Per100, 'kcal' | 'p' | 'f' | 'c'>;

function sumOf<Part>(parts: readonly Part[], valueOf: (part: Part, key: keyof Totals) => number): Totals {
  const sum = (key: keyof Totals) =>
    roundTo(
      parts.reduce((total, part) => total + valueOf(part, key), 0),
      2,
    );
  return { kcal: sum('kcal'), p: sum('p'), f: sum('f'), c: sum('c') };
}

export function itemsTotals(items: readonly MealItem[]): Totals {
  return sumOf(items, (item, key) => (foodById(item.foodId).per100[key] * item.grams) / 100);
}

export function dayTotals(meals: readonly Meal[]): Totals {
  const totals = meals.map((meal) => itemsTotals(meal.items));
  return sumOf(totals, (ofMeal, key) => ofMeal[key]);
}

export function totalsAsMacros({ kcal, p, f, c }: Totals): Macros {
  return { kcal, protein: p, fat: f, carbs: c };
}

/** Changes whenever the foods of the meal or their amounts do. */
export function mealFingerprint(meal: Meal): string {
  const content = meal.items.map(({ foodId, grams }) => `${foodId}:${grams}`).join();
  return createHash('sha256').update(content).digest('hex').slice(0, 16);
}
