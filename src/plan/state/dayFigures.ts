/** The figures of the tab's header. */
import { confirmedItemsOf } from '@/lib/nutrition/dayLog';
import { todayActualNutritionTotals } from '@/lib/nutrition/foodTotals';
import type { NutritionTargets } from '@/lib/nutrition/targets';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { readList, readRecord, readText } from '@/lib/read';
import { resolveStrengthGoalQuickAction } from '@/lib/strength/strengthEntry';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';
import type { DayRow, DaySummary, MealStructure } from './planTabState';

/**
 * Codes missing here are shown as they are, like '14/10'. 'normal' maps to an empty label, which
 * the ?? in the lookup keeps instead of falling back to the code.
 */
const EATING_WINDOW_LABELS = new Map([
  ['16_8_candidate', '16/8 кандидат'],
  ['16_8', '16/8'],
  ['normal', ''],
]);

/**
 * With unknown keys, the exercise_id of a missing goal can be looked up too; undefined finds no
 * title.
 */
const EXERCISE_TITLES = new Map<unknown, string>([
  ['bench_barbell', 'Жим штанги лёжа'],
  ['bench_dumbbell', 'Жим гантелей'],
  ['pullup', 'Подтягивания'],
  ['weighted_pullup', 'Подтягивания с весом'],
  ['weighted_dip', 'Отжимания на брусьях с весом'],
  ['squat_barbell', 'Присед со штангой'],
  ['deadlift_barbell', 'Становая тяга'],
  ['overhead_press_barbell', 'Жим штанги стоя'],
]);

export function mealStructureOf(plan: PlanPayload | null, weekRows: DayRow[]): MealStructure {
  const { meals_per_day, window_hours, eating_window } = readRecord(plan?.meal_structure);
  const todayIndex = typeof plan?.plan_today_day_index === 'number' ? plan.plan_today_day_index : 0;
  // A row goes by day_index, then day, then its position. When no number matches, as with weekday
  // names that turn into NaN, the row standing at today's position is taken.
  const today =
    weekRows.find((row, position) => Number(row.day_index ?? row.day ?? position) === todayIndex) ??
    weekRows[todayIndex];
  const eatingWindow = readText(eating_window);
  return {
    mealsPerDay: roundedIfPositive(meals_per_day) ?? roundedIfPositive(readList(today?.meals).length),
    windowHours: roundedIfPositive(window_hours),
    eatingWindowLabel: EATING_WINDOW_LABELS.get(eatingWindow) ?? eatingWindow,
  };
}

export function daySummaryOf(
  dayLog: unknown,
  targets: NutritionTargets | null,
  weightKg: number,
  totalMeals: number | null,
): DaySummary {
  const eaten = confirmedItemsOf(dayLog);
  const target = targets && {
    kcal: targets.calories,
    protein: targets.protein,
    fat: targets.fat,
    carbs: targets.carbs,
  };
  // Without a log, actual is null and not zero. Meals are counted by distinct slot: two confirmed
  // lunch items make one meal, and an item without a slot adds none.
  return {
    target,
    actual: dayLog ? todayActualNutritionTotals(dayLog) : null,
    perKg:
      target && weightKg > 0
        ? { protein: target.protein / weightKg, fat: target.fat / weightKg, carbs: target.carbs / weightKg }
        : null,
    confirmedMeals: new Set(eaten.map((item) => readText(item.meal_slot)).filter(Boolean)).size,
    totalMeals,
  };
}

export function strengthActionOf(goal: StrengthGoal | null, resolved: boolean) {
  return resolveStrengthGoalQuickAction({
    goal,
    resolved,
    activeTitle: EXERCISE_TITLES.get(goal?.exercise_id),
  });
}

/**
 * NaN fails the comparison, so a missing or unreadable value gives null just as 0 does, and the
 * caller's ?? can move on. Numeric text passes; 4.6 gives 5.
 */
function roundedIfPositive(value: unknown): number | null {
  return Number(value) > 0 ? Math.round(Number(value)) : null;
}
