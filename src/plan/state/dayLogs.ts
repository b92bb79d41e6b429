import type { NutritionDayLog } from '@/lib/nutrition/dayLog';
import type { PlanTabFacts } from './planTabState';

type Logs = Pick<PlanTabFacts, 'dayLog' | 'weekLogs'>;

/** What was eaten from the plan on that day. The log held may still be that of the day selected before. */
export function dayLogOf({ dayLog }: Logs, ymd: string): NutritionDayLog | null {
  return dayLog?.ymd === ymd ? dayLog.log : null;
}

/** All that is known to have been eaten on that day. */
export function logOfDay(logs: Logs, ymd: string): NutritionDayLog | null {
  return logs.weekLogs[ymd] ?? dayLogOf(logs, ymd);
}
