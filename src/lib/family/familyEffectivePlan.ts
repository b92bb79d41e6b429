/** A member's own plan with the family's week laid over it: their training, and their portions of the family's food. */
import { addDays, localToday, readLocalDay } from '../localDay';
import { familyWeekDays, firstYmd, type PlanDay, todayFindDay, todayGetWeek } from '../plan/planDay';
import type { PlanPayload } from '../planStore/planPayload';
import {
  isRecord,
  type JsonRecord,
  readLenientNumber,
  readList,
  readRecord,
  readRecords,
  readText,
  readWholeNumber,
} from '../read';
import { FAMILY_PENDING, withFamilyNutritionPendingPlan } from './familyPendingPlan';
import type { FamilyWeekPlan } from './familyWeekClient';

export type FamilyEffectivePlan = PlanPayload & {
  family_effective_context: {
    family_id: unknown;
    viewer_user_id: string;
    base_user_id: unknown;
    week_index: number;
    week_key: string;
    planner: 'v2';
    selected_ymd: string | null;
  };
};

/** They describe the personal meal's food. Left under the family's, they would be read in place of its sums. */
const MEAL_FIGURES = new Set([
  ...['kcal', 'calories', 'protein', 'p', 'fat', 'f', 'carbs', 'c', 'totals', 'macros'],
  ...['target_kcal', 'kcal_target', 'targets'],
]);

const dateOf = (day: PlanDay | undefined) => firstYmd(day?.ymd, day?.day);
const indexOf = (day: PlanDay, position: number) => readLenientNumber(day.day_index ?? position) ?? 0;

/** For a week that has passed the guards. Null when it has no list of days. */
export function buildFamilyEffectivePlan(
  plan: PlanPayload,
  familyWeek: FamilyWeekPlan,
  viewerUserId: string,
): FamilyEffectivePlan | null {
  const familyDays = familyWeekDays(familyWeek);
  if (familyDays.length === 0) return null;

  const days = familyDaysOverPersonal(plan, familyDays, (familyDay, personalDay) =>
    todayBuildEffectiveFamilyMeals({ familyDay, personalDay, viewerUserId }),
  ).map((day) => ({ ...day, family_effective_today: true }));
  const today = [plan.server_today_ymd, familyWeek.server_today_ymd, dateOf(dayAtTodayIndex(plan))]
    .map((candidate) => firstYmd(candidate))
    .map((ymd) => days.find((day) => ymd !== '' && dateOf(day) === ymd))
    .find(Boolean);
  const weekIndex = readLenientNumber(familyWeek.week_index ?? plan.week_index) ?? 0;
  const weekKey = firstYmd(familyWeek.week_start_ymd, familyWeek.week_key);

  return {
    ...plan,
    week_plan: days,
    week_index: weekIndex,
    ...(weekKey && { week_key: weekKey, week_start_ymd: weekKey }),
    server_today_ymd: firstYmd(dateOf(today), plan.server_today_ymd),
    plan_today_day_index: today?.day_index,
    remaining_day_plan_shadow: familyWeek.remaining_day_plan_shadow ?? plan.remaining_day_plan_shadow ?? null,
    family_effective_context: {
      family_id: familyWeek.family_id ?? null,
      viewer_user_id: viewerUserId,
      base_user_id: familyWeek.base_user_id ?? null,
      week_index: weekIndex,
      week_key: firstYmd(weekKey, plan.week_start_ymd),
      planner: 'v2',
      selected_ymd: dateOf(today) || null,
    },
  };
}

/** Each of the family's days over the personal day of the same date, else of the same index or place. */
export function familyDaysOverPersonal(
  plan: JsonRecord,
  familyDays: PlanDay[],
  mealsOf: (familyDay: PlanDay, personalDay: PlanDay | undefined) => JsonRecord[],
) {
  return familyDays.map((familyDay, position) => {
    const dayIndex = indexOf(familyDay, position);
    const personalDay = personalDayFor(plan, dateOf(familyDay), dayIndex, position);
    return {
      ...personalDay,
      ...familyDay,
      ymd: dateOf(familyDay) || dateOf(personalDay),
      day_index: dayIndex,
      meals: mealsOf(familyDay, personalDay),
    };
  });
}

function personalDayFor(plan: JsonRecord, ymd: string, dayIndex: number, position: number) {
  const days = todayGetWeek(plan);
  const weekStart = readLocalDay(plan.week_start_ymd);
  return (
    todayFindDay(days, ymd, dayIndex) ??
    (weekStart && todayFindDay(days, addDays(weekStart, dayIndex), dayIndex)) ??
    days[position]
  );
}

function dayAtTodayIndex(plan: PlanPayload): PlanDay | undefined {
  const days = todayGetWeek(plan);
  const todayIndex = readWholeNumber(plan.plan_today_day_index);
  if (todayIndex === null) return undefined;
  return days.find((day, position) => indexOf(day, position) === todayIndex) ?? days[todayIndex];
}

/** Each meal with the viewer's portion as its items; without a portion, with the whole family's amounts. */
export function todayBuildEffectiveFamilyMeals(day: {
  familyDay: PlanDay;
  personalDay?: PlanDay;
  viewerUserId: string;
}): JsonRecord[] {
  const personalMeals = readList(day.personalDay?.meals);
  return readList(day.familyDay.meals)
    .map(readRecord)
    .map((meal, position) => {
      const portion = readRecords(meal.member_portions).find(
        ({ user_id }) => readText(user_id) === day.viewerUserId,
      );
      const items = readList([portion?.items, meal.items].find(Array.isArray));
      return { ...withoutFigures(personalMeals[position]), ...meal, items, items_full: items };
    });
}

function withoutFigures(meal: unknown): JsonRecord {
  return Object.fromEntries(Object.entries(readRecord(meal)).filter(([field]) => !MEAL_FIGURES.has(field)));
}

function todayResolvedFamilyPlanCanStayVisible(plan: PlanPayload | null, userId: string): boolean {
  const context = plan?.family_effective_context;
  return (
    isRecord(context) &&
    readText(userId) !== '' &&
    readText(userId) === readText(context.viewer_user_id) &&
    firstYmd(context.selected_ymd, plan?.server_today_ymd) === localToday()
  );
}

/** Today's family menu stays while the family is checked again; a personal menu never stands in for it. */
export function todayPlanWhileFamilyRefresh(
  previous: PlanPayload | null,
  plan: PlanPayload,
  userId: string,
): PlanPayload {
  return previous && todayResolvedFamilyPlanCanStayVisible(previous, userId)
    ? previous
    : withFamilyNutritionPendingPlan(plan, FAMILY_PENDING.checking);
}
