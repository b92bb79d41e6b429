import { isRecord, readText } from '../read';
import { ownIdentity } from '../session/authSession';
import { watchForClear } from './heldPlans';
import { planOwnerId } from './planPayload';
import { publishPlanStoreSnapshot } from './planStore';
import type { PlanStoreQuery } from './planStoreQuery';

/**
 * Publishes an answer of GET /plan if it is the signed-in member's, and says whether the store took it. Never
 * fails. `isStillWanted` is asked after the session has been read, just before the publish.
 */
export async function publishLegacyPlanSnapshotFromUrl(
  url: string,
  plan: unknown,
  isStillWanted = () => true,
): Promise<boolean> {
  try {
    const { pathname, searchParams } = new URL(url);
    if (!isRecord(plan) || !pathname.endsWith('/plan')) return false;

    const userId = readText(searchParams.get('user_id')) || planOwnerId(plan);
    const wasCleared = watchForClear(userId);
    if ((await ownIdentity()) !== userId || wasCleared() || !isStillWanted()) return false;

    const query = { userId, ...scopeOfRequest(searchParams) };
    return publishPlanStoreSnapshot({ query, plan, source: 'legacy_plan' }) !== null;
  } catch {
    return false;
  }
}

function scopeOfRequest(parameters: URLSearchParams): PlanStoreQuery {
  const week = parameters.get('week_index');
  const autoWeek = parameters.get('auto_week');
  return {
    requestedWeekIndex: Number(week),
    // A named week is asked for without auto_week. Taken as automatic, week 0 would replace the current plan.
    autoWeek: autoWeek === null ? week === null : autoWeek !== '0',
    planner: parameters.get('planner'),
    view: parameters.get('view'),
  };
}
