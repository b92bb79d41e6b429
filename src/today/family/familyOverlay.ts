/** Finds out whose menu the member eats, and gives their plan with that menu in it. */
import { requestJson } from '@/lib/api/requestJson';
import { clock } from '@/lib/clock';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { refreshPlanSnapshot } from '@/lib/planStore/planRefresh';
import { publishPlanStoreSnapshot } from '@/lib/planStore/planStore';
import { readRecord } from '@/lib/read';
import { buildFamilyEffectivePlan } from '@/lib/family/familyEffectivePlan';
import {
  FAMILY_PENDING,
  type FamilyPendingCause,
  withFamilyNutritionPendingPlan,
} from '@/lib/family/familyPendingPlan';
import type { FamilyWeekPlan } from '@/lib/family/familyWeekClient';
import { familyPlanMatchesResolvedPersonalWeek } from '@/lib/family/familyWeekGuards';
import { familyWeekStaleTimeMs } from '@/lib/family/familyWeekInvalidation';
import { askMyFamily } from '@/lib/family/knownFamily';
import {
  familyPlanStoreQuery,
  familyWeekExpectations,
  hasActiveNutritionFamilyFromState,
} from '@/lib/family/nutritionFamily';
import { weekQuery } from '@/lib/family/weekQuery';
import { ownIdentity } from '@/lib/session/authSession';

/**
 * The very plan given for a member who eats alone, else a `FamilyEffectivePlan` or a `FamilyPendingPlan`. Fails
 * only when GET /family/me brings no answer at all.
 */
export async function todayApplyFamilyEffectivePlan({
  uid,
  planPayload,
}: {
  uid: string;
  planPayload: PlanPayload;
}): Promise<PlanPayload> {
  const pending = (cause: FamilyPendingCause) => withFamilyNutritionPendingPlan(planPayload, cause);

  const state = await askMyFamily(uid).catch(nullIfRefused);
  if (!state) return pending(FAMILY_PENDING.checking);
  if (!hasActiveNutritionFamilyFromState(state)) return planPayload;

  const expected = familyWeekExpectations(state, uid);
  const query = expected.expectedFamilyId ? familyPlanStoreQuery(uid, expected.expectedFamilyId) : null;
  const matches = (week: FamilyWeekPlan) =>
    familyPlanMatchesResolvedPersonalWeek(week, planPayload, expected);
  const laidOver = (week: FamilyWeekPlan) =>
    buildFamilyEffectivePlan(planPayload, week, expected.expectedViewerUserId) ??
    pending(FAMILY_PENDING.unavailable);

  // A refresh that fails leaves the stored week in its state, and that one serves. "Not found" disowns it.
  const stored = query && (await refreshPlanSnapshot(query, { staleTimeMs: await familyWeekStaleTimeMs() }));
  if (stored?.state.plan && stored.outcome !== 'not_found' && matches(stored.state.plan))
    return laidOver(stored.state.plan);

  const week = await requestFamilyWeek(uid).catch(() => null);
  if (!week) return pending(FAMILY_PENDING.unavailable);
  if (!matches(week)) return pending(FAMILY_PENDING.mismatch);
  // After a sign-out it would put the family's menu back on a phone that has just been cleared.
  if (query && (await ownIdentity()) === uid)
    publishPlanStoreSnapshot({ query, plan: week, source: 'legacy_plan' });
  return laidOver(week);
}

function nullIfRefused(error: unknown): null {
  if (readRecord(error).status === undefined) throw error;
  return null;
}

function requestFamilyWeek(userId: string): Promise<FamilyWeekPlan> {
  const query = {
    ...weekQuery({}),
    view: 'family_viewer_compact',
    snapshot_contract: 'family_week_compact_v2',
    t: clock.now(),
  };
  return requestJson('/family/nutrition/week-plan', { userId, query });
}
