/*
 * Writes two debug log entries about a plan answer. One boils its personal days down to meal
 * titles and food ids, the other reports how long the fetch took with the view flags of the plan.
 * Neither changes the plan nor returns anything.
 */
import { dorvakDebugLogsEnabled, log } from '@/lib/log';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { firstText, readRecords } from '@/lib/read';
import { personalRowsOf } from './weekRows';

/** Enough of an answer to tell in a log whether two members, or two days, got the same plan. */
export function logPlanFingerprint(userId: string, plan: PlanPayload) {
  // The days and their foods are walked for the log alone, so nothing is built while debug logs
  // are off.
  if (!dorvakDebugLogsEnabled()) return;
  const days = personalRowsOf(plan)
    .slice(0, 7)
    .map(({ ymd, meals }) => ({
      ymd,
      meals: readRecords(meals).map(({ title, items }) => ({
        title,
        ids: readRecords(items).map((item) => firstText(item.food_id, item.id)),
      })),
    }));
  // Repeats are kept and all of the up to seven days count: 7 days of 4 meals with 3 foods give a
  // count of 84, while the text below lists the first 80.
  const foodIds = days.flatMap(({ meals }) => meals.flatMap(({ ids }) => ids));
  log.debug('PLAN_FETCH_RESPONSE_FINGERPRINT', {
    user_id: userId,
    week_index: plan.week_index,
    week_key: plan.week_key || plan.week_start_ymd,
    plan_phase: plan.plan_phase,
    server_today_ymd: plan.server_today_ymd,
    food_id_count: foodIds.length,
    food_ids: foodIds.slice(0, 80).join('|'),
    first_days: days.slice(0, 2),
  });
}

export function logPlanTiming(userId: string, plan: PlanPayload, durationMs: number) {
  const { response_view, response_compact, next_week_preview_lazy, include_next_week_preview } = plan;
  log.debug('PLAN_FETCH_TIMING', {
    user_id: userId,
    fetch_ms: durationMs,
    json_ms: 0,
    total_ms: durationMs,
    response_view,
    response_compact,
    next_week_preview_lazy,
    include_next_week_preview,
    shared_plan_cache_enabled: true,
  });
}
