import { firstYmd, planDayYmd } from '@/lib/plan/planDay';
import type { ActivityDayRouteParams } from '@/lib/plan/planRouteParams';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { type JsonRecord, readLenientNumber, readRecord, readText } from '@/lib/read';
import { trainingDayIndexOf } from '../../state/weekRows';

export function activityDayParamsOf(day: JsonRecord, plan: PlanPayload | null): ActivityDayRouteParams {
  const summary = {
    ymd: planDayYmd(day),
    day_index: readText(trainingDayIndexOf(plan, day) ?? day.day),
    week_key: firstYmd(plan?.week_key, plan?.week_start_ymd),
    week_index: readLenientNumber(plan?.week_index) ?? 0,
    workout: readRecord(day.workout),
    training_strategy_note: day.training_strategy_note ?? day.activity_note ?? null,
  };
  return {
    ymd: summary.ymd,
    day: summary.day_index,
    user_id: readText(plan?.user_id),
    week_key: summary.week_key,
    week_index: String(summary.week_index),
    day_payload: encodeURIComponent(JSON.stringify(summary)),
  };
}
