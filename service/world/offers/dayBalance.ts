import type { LocalDay } from '@/lib/localDay';
import { roundTo } from '@/lib/numbers';
import { isMealConfirmed, loggedItems } from '../foodLog';
import { MACRO_KEYS, type Macros } from '../foods/food';
import { dayTotals, itemsTotals, totalsAsMacros, type Meal } from '../plan/meal';
import { dayAt, type PlanDate } from '../plan/planCalendar';
import { fitPortions } from '../plan/portions';
import type { MealSheet } from './mealSheet';

/** How far a day may be off a target, as a share of it. */
const CORRIDOR: Macros = { kcal: 0.05, protein: 0.1, fat: 0.1, carbs: 0.1 };
/** However much has been eaten, what is fitted still aims at this share of a target. */
const LEAST_AIM = 0.1;

export interface DayBalance {
  day: LocalDay;
  meals: readonly Meal[];
  targets: Macros;
  /** What the log holds as eaten, less what the plan had for those meals. */
  drift: Macros;
}

export type MacroAudit = ReturnType<typeof macroAudit>;

export function eachMacro(value: (key: keyof Macros) => number): Macros {
  const of = (key: keyof Macros) => roundTo(value(key), 2);
  return { kcal: of('kcal'), protein: of('protein'), fat: of('fat'), carbs: of('carbs') };
}

const macrosOfMeals = (meals: readonly Meal[]) => totalsAsMacros(dayTotals(meals));

export function dayBalance(sheet: MealSheet, date: PlanDate): DayBalance {
  const { member } = sheet;
  const day = dayAt(sheet.calendar, date);
  const meals = sheet.meals(date);
  const eaten = loggedItems(member, day).filter((item) => item.confirmed);
  const planned = macrosOfMeals(meals.filter(({ slot }) => isMealConfirmed(member, day, slot)));
  const drift = eachMacro((key) => eaten.reduce((sum, item) => sum + item.macros[key], -planned[key]));
  return { day, meals, targets: sheet.targets(), drift };
}

/** Where the day ends if every meal that is not logged is eaten as it stands in `meals`. */
export function expectedTotals({ drift }: DayBalance, meals: readonly Meal[]): Macros {
  const planned = macrosOfMeals(meals);
  return eachMacro((key) => planned[key] + drift[key]);
}

export function macroAudit(balance: DayBalance, meals: readonly Meal[]) {
  const { targets } = balance;
  const totals = expectedTotals(balance, meals);
  const gap = eachMacro((key) => totals[key] - targets[key]);
  const outside = MACRO_KEYS.filter((key) => Math.abs(gap[key]) > CORRIDOR[key] * targets[key]);
  return {
    status: outside.length > 0 ? 'partial_macro_balance' : 'macro_balanced',
    outside_corridor_keys: outside,
    gap_after: gap,
    targets,
  };
}

/** 1 is the edge of the corridor. */
export function corridorsOff({ gap_after: gap, targets }: MacroAudit, key: keyof Macros): number {
  return Math.abs(gap[key]) / targets[key] / CORRIDOR[key];
}

/** One figure for how far the whole day is off, in corridors. */
export const missOf = (audit: MacroAudit) => Math.hypot(...MACRO_KEYS.map((key) => corridorsOff(audit, key)));

/** `meals` with other amounts in the `free` ones, so that the day comes near its targets. */
export function refitDay(
  { targets, drift }: DayBalance,
  meals: readonly Meal[],
  free: readonly Meal[],
): Meal[] {
  const aims = eachMacro((key) => Math.max(targets[key] - drift[key], LEAST_AIM * targets[key]));
  const fixed = meals.filter((meal) => !free.includes(meal));
  // The free meals share what the others leave, or their own targets would hold them where they are.
  const stretch = Math.max((aims.kcal - dayTotals(fixed).kcal) / dayTotals(free).kcal, LEAST_AIM);
  const aimed = meals.map((meal) =>
    free.includes(meal) ? { ...meal, targetKcal: stretch * itemsTotals(meal.items).kcal } : meal,
  );
  const fitted = fitPortions(aimed, aims, (meal) => fixed.includes(meal));
  return meals.map((meal, at) =>
    free.includes(meal) ? { ...meal, items: fitted[at]?.items ?? meal.items } : meal,
  );
}
