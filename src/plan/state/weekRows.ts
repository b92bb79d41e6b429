/** Which days the week's strip is drawn from. */
import { familyNutritionPendingWeek } from '@/lib/family/familyPendingPlan';
import { planDayYmd, todayGetWeek } from '@/lib/plan/planDay';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { normalizeWeekMealOrder } from '../mealOrder';
import { buildWeekPlan } from './demoWeek';
import type { ComingWeek, DayRow, PlanTabFacts } from './planTabState';

export function personalRowsOf(plan: PlanPayload | null): DayRow[] {
  return normalizeWeekMealOrder(todayGetWeek(plan));
}

/** Why the member's own meals may not be shown, when the family's cannot be. */
interface FamilyGap {
  reason: 'family_state_pending' | 'family_snapshot_unavailable' | null;
  error: string;
}

export function familyGapOf(facts: PlanTabFacts, isFamilyView: boolean): FamilyGap {
  if (facts.apiPlan && !facts.familyState && !facts.familyStateResolved)
    return { reason: 'family_state_pending', error: facts.familyStateError };
  return isFamilyView
    ? { reason: 'family_snapshot_unavailable', error: facts.familyWeekError }
    : { reason: null, error: '' };
}

/** A member who is, or may be, in a family gets the family's meals or none, never their personal ones. */
export function planWeekRows(
  familyRows: DayRow[] | null,
  personalRows: DayRow[],
  reason: FamilyGap['reason'],
  error: string,
  profile: unknown,
): DayRow[] {
  if (familyRows) return familyRows;
  if (reason) return familyNutritionPendingWeek(personalRows, { reason, error });
  return personalRows.length === 0 && profile ? buildWeekPlan(profile) : personalRows;
}

export function withComingWeek(weekRows: DayRow[], { rows, isPromoted }: ComingWeek): DayRow[] {
  if (rows.length === 0) return weekRows;
  return isPromoted ? rows : [...weekRows, ...rows];
}

export function isNextWeekRow(row: DayRow | undefined): boolean {
  return row?.scheduled_next_week === true;
}

export function findRow(rows: DayRow[], ymd: string): DayRow | undefined {
  return ymd ? rows.find((row) => planDayYmd(row) === ymd) : undefined;
}

/** Training is counted in the member's own week, whereas a family's day has its index in the family's. */
export function trainingDayIndexOf(plan: PlanPayload | null, row: DayRow): unknown {
  return findRow(todayGetWeek(plan), planDayYmd(row))?.day_index ?? row.day_index;
}

/** The dates that can have a food log. */
export function logDatesOf(rows: DayRow[]): string[] {
  return [
    ...new Set(
      rows
        .filter((row) => !isNextWeekRow(row))
        .map(planDayYmd)
        .filter(Boolean),
    ),
  ];
}
