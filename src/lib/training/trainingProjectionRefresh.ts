/*
 * Asks the service for the plan of week 0 and merges its training part into the plan held on the
 * device. The work runs as a chain of checks, and the first that does not hold ends it with a
 * reason instead of a plan. Base plan and profile are settled before the request. Identity, week
 * and the parts outside training are checked after it, since both the account and the held plan
 * can change during a wait.
 */
import { requestAnswer } from '../api/requestJson';
import { buildPlanQueryParams, getProfileUserId, type PlanQueryOptions } from '../plan/planQuery';
import { noteConfirmedChange } from '../planStore/confirmedChanges';
import type { PlanPayload } from '../planStore/planPayload';
import { refreshPlanSnapshotAnew } from '../planStore/planRefresh';
import { hydratePlanStore } from '../planStore/planStore';
import type { ProfileV2 } from '../profile/profileRecord';
import { getFullProfile } from '../profile/profileStore';
import { isRecord } from '../read';
import { ownIdentity } from '../session/authSession';
import { watchMember } from '../session/memberTurn';
import { getCachedStrengthGoal } from '../strength/strengthGoalStore';
import { publishTrainingPlan } from './publishTrainingPlan';
import {
  areDifferentWeeks,
  mergeTrainingProjection,
  preservesNonTrainingProjection,
} from './trainingProjection';

type Refusal =
  | 'no_user'
  | 'no_base_plan'
  | 'profile_user_mismatch'
  | 'request_failed'
  | 'invalid_response'
  | 'account_changed'
  | 'nutrition_invariant_failed';

export type TrainingProjectionRefreshResult =
  { applied: true; reason: 'applied'; plan: PlanPayload } | { applied: false; reason: Refusal; plan: null };

interface TrainingProjectionRefresh {
  userId: string;
  profile?: ProfileV2 | null;
  /** The device's goal unless given. Without one the service might send a week without its strength exercises. */
  strengthGoal?: PlanQueryOptions['strengthGoal'];
}

const refused = (reason: Refusal) => ({ applied: false, reason, plan: null }) as const;

/** After a training fact: takes the service's week into the held plan. Fails only for a profile without a weight. */
export async function refreshStrengthTrainingProjection(
  given: TrainingProjectionRefresh,
): Promise<TrainingProjectionRefreshResult> {
  const userId = given.userId.trim();
  if (!userId) return refused('no_user');
  noteConfirmedChange();
  // Set up before the first wait, so that a change of member during a later one shows in the check
  // before the merge.
  const isSameMember = watchMember();
  const { plan: firstBase } = await hydratePlanStore({ userId });
  if (!firstBase) return refused('no_base_plan');
  const profile = given.profile ?? (await getFullProfile());
  if (getProfileUserId(profile) !== userId) return refused('profile_user_mismatch');

  const strengthGoal = given.strengthGoal ?? (await getCachedStrengthGoal(userId));
  const query = buildPlanQueryParams(profile, {
    userId,
    strengthGoal,
    weekIndex: 0,
    view: 'plan_tab_compact',
  });
  // A thrown error becomes null here, so a lost connection and a refusing answer end in the same
  // reason.
  const answer = await requestAnswer(`/plan?${new URLSearchParams(query)}`, { userId }).catch(() => null);
  if (!answer?.ok) return refused('request_failed');
  const fresh = answer.json;
  if (!isRecord(fresh)) return refused('invalid_response');
  if ((await ownIdentity()) !== userId) return refused('account_changed');

  // A meal may have been changed while the request was out.
  const base = (await hydratePlanStore({ userId })).plan ?? firstBase;
  // From here to the publishing nothing waits, so the member and the base just checked are the
  // ones used.
  if (!isSameMember()) return refused('account_changed');
  const merged = mergeTrainingProjection(base, fresh);
  // The answer may belong to another week than the held plan, or the merge may have touched more
  // than training. Then nothing is published, and a full refresh starts that the caller does not
  // wait for.
  if (areDifferentWeeks(base, fresh) || !preservesNonTrainingProjection(base, merged)) {
    void refreshPlanSnapshotAnew({ userId });
    return refused('nutrition_invariant_failed');
  }
  const plan = publishTrainingPlan(userId, merged);
  return plan ? { applied: true, reason: 'applied', plan } : refused('invalid_response');
}
