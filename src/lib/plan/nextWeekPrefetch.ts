/*
 * Fetches the coming week's plan and puts it into the member's held plan as `next_week_plan`. A
 * request is first checked against what the store already holds, then joins or starts a load, and
 * the answer is added only if account, week and strategy still match. The store is therefore read
 * twice, before the wait and after it, and the transition noted at the start travels with the
 * request for that comparison.
 */
import { MINUTE_MS } from '../clock';
import { ownIdentity } from '../session/authSession';
import { buildPlanUrl } from './planQuery';
import { getPlanJsonCached } from '../planStore/planRequestCache';
import type { PlanPayload } from '../planStore/planPayload';
import { getPlanStoreState, publishPlanStoreSnapshot } from '../planStore/planStore';
import { isRecord, readRecord, readText, readWholeNumber } from '../read';
import { getAuthHeadersForUser } from '../session/authSessionService';
import type { StrengthGoal } from '../strength/strengthGoal';
import {
  buildScheduledNextWeekPlan,
  hasDaysInMode,
  nextWeekPlanStrategyMode,
  nextWeekTransitionOf,
} from './nextWeekPlan';

const ANSWER_FRESH_MS = 10 * MINUTE_MS;

interface NextWeekRequest {
  baseUrl: string;
  profile: unknown;
  userId: string;
  targetWeekIndex: unknown;
  /** The held plan's, unless given. */
  transition?: unknown;
  strengthGoal?: StrengthGoal | null;
}

type CheckedRequest = NextWeekRequest & { targetWeekIndex: number };

/**
 * Holds loads only while they run. A failed one leaves as well, so the next call can try again.
 */
const pendingLoads = new Map<string, Promise<PlanPayload | null>>();

/**
 * Loads the next week into the member's plan in the plan store, and gives that plan. Null is no failure: there was
 * nothing to ask for, or the account or the plan has moved on meanwhile.
 */
export async function prefetchCanonicalNextWeekPlan(request: NextWeekRequest): Promise<PlanPayload | null> {
  const userId = readText(request.userId);
  const targetWeekIndex = readWholeNumber(request.targetWeekIndex);
  // The index is compared with null so that a week 0 would not pass for a missing one.
  if (!userId || targetWeekIndex === null) return null;

  const { plan } = getPlanStoreState({ userId });
  const transition = isRecord(request.transition) ? request.transition : nextWeekTransitionOf(plan);
  const mode = nextWeekPlanStrategyMode(transition);
  const held = readRecord(plan?.next_week_plan);
  // The mode must match too: a conservative week 3 held from before a check-in does not answer for
  // an adaptive one.
  if (held.canonical === true && Number(held.week_index) === targetWeekIndex && hasDaysInMode(held, mode))
    return plan;

  const { week_start_ymd } = readRecord(transition);
  // Absent parts join as empty text: "usr_solo|3|conservative_continuation|2025-03-10|" has no
  // strength goal. A new strategy or an updated goal thus gets a load of its own.
  const key = [userId, targetWeekIndex, mode, week_start_ymd, request.strengthGoal?.updated_at].join('|');
  const load =
    pendingLoads.get(key) ??
    loadNextWeek({ ...request, userId, targetWeekIndex, transition }).finally(() => pendingLoads.delete(key));
  // Nothing is awaited between the lookup and this line, so two calls in a row can't both miss.
  // The `finally` above runs later, so its delete can't come before this set.
  pendingLoads.set(key, load);
  return load;
}

async function loadNextWeek(request: CheckedRequest): Promise<PlanPayload | null> {
  const headers = await getAuthHeadersForUser(request.userId);
  const url = nextWeekUrl(request);
  if (!url) return null;
  const targetPlan = await getPlanJsonCached(url, { headers }, { ttlMs: ANSWER_FRESH_MS });
  // The member may have changed during the request, so the identity is read again before the store
  // is touched.
  return (await ownIdentity()) === request.userId ? addToHeldPlan(targetPlan, request) : null;
}

function nextWeekUrl({ baseUrl, profile, userId, targetWeekIndex, strengthGoal }: CheckedRequest) {
  try {
    return buildPlanUrl(baseUrl, profile, {
      userId,
      weekIndex: targetWeekIndex,
      autoWeek: false,
      strengthGoal,
    });
  } catch {
    // A request without a usable URL counts as nothing to ask for, not as a failure.
    return null;
  }
}

/** Must not wait: a newer plan that came between the read and the publish would be overwritten. */
function addToHeldPlan(targetPlan: unknown, request: CheckedRequest): PlanPayload | null {
  const { userId, targetWeekIndex } = request;
  const { plan: held } = getPlanStoreState({ userId });
  if (!held || readText(held.user_id) !== userId) return null;

  // The plan held now speaks first; the request's transition serves only when that plan has none.
  const transition = [nextWeekTransitionOf(held), request.transition].find(isRecord);
  // A transition that names no week counts as unchanged. If it names week 4 while week 3 was asked
  // for, the answer is dropped.
  const hasMovedOn =
    (readWholeNumber(transition?.week_index) ?? targetWeekIndex) !== targetWeekIndex ||
    nextWeekPlanStrategyMode(transition) !== nextWeekPlanStrategyMode(request.transition);
  if (hasMovedOn) return null;

  const nextWeek = buildScheduledNextWeekPlan({
    targetPlan,
    transition,
    requestedWeekIndex: targetWeekIndex,
  });
  // A new object, so whoever still has the earlier plan doesn't see it change.
  const plan = { ...held, next_week_plan: nextWeek, next_week_plan_lazy: false };
  publishPlanStoreSnapshot({ query: { userId }, plan, source: 'legacy_plan' });
  return plan;
}
