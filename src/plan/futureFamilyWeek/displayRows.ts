import { FUTURE_WEEK_MARKS } from './store/futureWeekRows';
import type { PlanDay } from '@/lib/plan/planDay';
import { type JsonRecord, readPath, readRecords, readText } from '@/lib/read';

export function displayRowsOf(week: JsonRecord | undefined, isPromoted: boolean): PlanDay[] {
  const hasNoTraining = readPath(week, 'training_transition.available') === false;
  const reason = readText(readPath(week, 'training_transition.availability.reason_code'));
  return readRecords(week?.week_plan).map((row) => ({
    ...row,
    ...FUTURE_WEEK_MARKS,
    promoted_display_pending_current: isPromoted,
    conservative_strategy_preview: readPath(row, 'viewer_strategy_segment.display_mode') === 'conservative',
    future_training_unavailable: hasNoTraining,
    future_training_unavailable_reason: hasNoTraining ? reason : '',
  }));
}
