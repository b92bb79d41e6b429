import { API_BASE } from '../api/apiAccess';
import { getPlanJsonCached } from '../planStore/planRequestCache';
import { isRecord, type JsonRecord } from '../read';
import { getAuthHeadersForUser } from '../session/authHeaders';
import { getCachedStrengthGoal } from '../strength/strengthGoalStore';
import { buildPlanUrl } from './planQuery';

/** At most a minute old unless forced. Null when the request fails; throws when the profile has no weight. */
export async function requestPersonalPlan(
  userId: string,
  profile: unknown,
  forceFresh = false,
): Promise<JsonRecord | null> {
  // The answer replaces the plan on every screen, so it has to be asked for with the goal that shapes the training.
  const url = buildPlanUrl(API_BASE, profile, { userId, strengthGoal: await getCachedStrengthGoal() });
  try {
    const plan = await getPlanJsonCached(
      url,
      { headers: await getAuthHeadersForUser(userId) },
      { forceFresh },
    );
    return isRecord(plan) ? plan : null;
  } catch {
    return null;
  }
}
