import { addDays, readLocalDay } from '@/lib/localDay';
import { firstYmd, planDayYmd } from '@/lib/plan/planDay';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import type { DayRow } from '../state/planTabState';

/** "09.03" */
export function planShortDateLabel(date: string): string {
  const ymd = firstYmd(date);
  const [, month, day] = ymd.split('-');
  return month && day ? `${day}.${month}` : ymd || '—';
}

/** Empty when the first is no day of the calendar. */
export function ymdAfter(ymd: string, days: number): string {
  const day = readLocalDay(ymd);
  return day ? addDays(day, days) : '';
}

/** Of the plan's own week, whatever days of the next one follow it. */
export function weekRangeOf(rows: DayRow[], plan: PlanPayload | null, planStartYmd: string): string {
  const first = firstYmd(planDayYmd(rows[0]), plan?.week_start_ymd, planStartYmd);
  if (!first) return 'Неделя';
  const last = planDayYmd(rows.slice(0, 7).at(-1)) || ymdAfter(first, 6);
  return `${planShortDateLabel(first)} — ${planShortDateLabel(last)}`;
}
