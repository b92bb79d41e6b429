/** When the held week can't be trusted for its training, and how a rebuilt one is fetched and taken in. */
import { ApiError } from '@/lib/api/apiError';
import { requestAnswer } from '@/lib/api/requestJson';
import { isLocalDay } from '@/lib/localDay';
import { firstYmd, todayGetWeek } from '@/lib/plan/planDay';
import { buildPlanQueryParams, getProfileUserId } from '@/lib/plan/planQuery';
import type { PlanStoreQuery } from '@/lib/planStore/planStoreQuery';
import type { PlanRefreshResult } from '@/lib/planStore/planStoreState';
import { type JsonRecord, readPath, readRecord } from '@/lib/read';
import { reasonOr } from '@/lib/strength/checkinsClient';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';
import { mergeTrainingProjection } from '@/lib/training/trainingProjection';

const OUTDATED_SNAPSHOT_ERRORS = ['plan_snapshot_http_409', 'plan_snapshot_revision_pending'];

export function strengthPlanStoreQuery(userId: string, requestedWeekIndex = 0, autoWeek = true) {
  return {
    userId: userId.trim(),
    scope: 'personal',
    requestedWeekIndex,
    autoWeek,
    planner: 'v2',
    view: 'mobile_plan',
  } satisfies PlanStoreQuery;
}

/**
 * Certain reasons come first: no plan, a forced rebuild, an incompatible answer or an outdated
 * snapshot. Only then are the goal and the plan's days compared.
 */
export function shouldRefreshStrengthCalendar(
  plan: JsonRecord | null,
  refresh: PlanRefreshResult,
  goal: StrengthGoal | null,
  rebuild = false,
): boolean {
  if (!plan || rebuild || refresh.outcome === 'incompatible') return true;
  if (OUTDATED_SNAPSHOT_ERRORS.includes(refresh.state.error)) return true;
  // Only a goal verified by a check, with no new one active, can make the waiting days outdated.
  if (goal?.verified_source !== 'strength_assessment' || goal.active_assessment) return false;

  const verifiedDay = firstYmd(goal.verified_at);
  const awaitsPassedCheck = (day: JsonRecord) => {
    const policy = readRecord(readPath(day, 'workout.strength_goal_activation_policy'));
    // Days compare as text: a pass on 2025-05-12 covers a check set for that day or earlier, but
    // not one for 2025-05-13.
    return policy.mode === 'assessment_pending' && firstYmd(policy.assessment_ymd) <= verifiedDay;
  };
  // Without a readable day of passing there is nothing to compare, so no rebuild is asked for.
  return isLocalDay(verifiedDay) && todayGetWeek(plan).some(awaitsPassedCheck);
}

/** The same week keeps its meals; another week is taken whole. */
export function mergeRefreshedStrengthCalendar(shown: JsonRecord | null, fresh: unknown): unknown {
  const { week_index, week_start_ymd } = readRecord(fresh);
  // Index and start day must both match. If both weeks lack a start day, undefined equals
  // undefined and the index decides alone.
  const isSameWeek = !!shown && shown.week_index === week_index && shown.week_start_ymd === week_start_ymd;
  return isSameWeek ? mergeTrainingProjection(shown, fresh) : fresh;
}

/** The current week, unless an index is given. */
export async function fetchStrengthPlanWeek(
  profile: unknown,
  strengthGoal: StrengthGoal,
  weekIndex?: number,
) {
  const userId = getProfileUserId(profile);
  // The test is against undefined, so index 0 is a request for that week and does not turn
  // autoWeek on.
  const query = buildPlanQueryParams(profile, {
    userId,
    strengthGoal,
    weekIndex,
    autoWeek: weekIndex === undefined,
    includeNextWeekPreview: false,
  });
  const answer = await requestAnswer(`/plan?${new URLSearchParams(query)}`, { userId });
  // A refused answer is thrown with its reason, so the caller receives a body only from a
  // successful one.
  if (!answer.ok) throw new ApiError(answer, reasonOr('PLAN')(answer));
  return answer.json;
}
