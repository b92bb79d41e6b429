import { clamp } from '@/lib/numbers';
import { firstYmd, type PlanDay, planDayYmd } from '@/lib/plan/planDay';

const DAYS_SHOWN = 7;

export interface RollingPlanDay {
  day: PlanDay;
  /** The day's place among all the rows. */
  sourceIndex: number;
}

/** The days from the anchor on; where too few follow it, the window starts earlier so as to stay full. */
export function selectRollingPlanWindow(
  rows: readonly PlanDay[],
  anchorYmd: string | null,
  size = DAYS_SHOWN,
): RollingPlanDay[] {
  const count = Math.max(1, Math.floor(size || DAYS_SHOWN));
  const anchor = firstYmd(anchorYmd);
  const anchorIndex = anchor ? rows.findIndex((row) => planDayYmd(row) === anchor) : 0;
  const start = clamp(anchorIndex, 0, Math.max(0, rows.length - count));
  return rows.slice(start, start + count).map((day, index) => ({ day, sourceIndex: start + index }));
}
