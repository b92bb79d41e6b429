/*
 * Fetches the coming week for one lookup and hands the answers to the store. A loop works out the
 * trigger, asks the store whether a request is due, sends it and then looks again, so a trigger
 * that changed during the request is dealt with at once. The trigger last started is remembered to
 * keep the loop from repeating itself; only a retry timer clears it. Failures and weeks that are
 * not yet adapted share one retry schedule.
 */
import { getFamilyNutritionTargetWeekPlan, type TargetWeekAnswer } from '@/lib/family/familyWeekClient';
import type { FutureFamilyWeekStore } from './store/futureFamilyWeekStore';
import { createFutureFamilyWeekIdentity, DAYS_IN_WEEK } from './store/futureWeekIdentity';
import type { FutureFamilyWeekLookup } from './store/futureWeekLookup';
import type { FutureWeekLoadTrigger } from './store/loadDecision';
import { prepareFutureFamilyWeekPublish } from './store/publishDecision';
import { addDays } from '@/lib/localDay';
import type { RefreshCauses } from './futureWeekInputs';
import {
  futureFamilyAdaptiveRefreshPending,
  futureFamilyWeekLoadIsRetryable,
  futureFamilyWeekRetryDelayMs,
  refusedAnswerError,
} from './retryPolicy';

/**
 * Counted for the whole module, so that request tokens stay distinct even when loads are stopped
 * and started again for the same week.
 */
let requestCount = 0;

/**
 * Asks for the coming week, one request at a time, for as long as the lookup and the causes stand. When one of them
 * changes the caller stops this and starts anew: that aborts the request and gives the retries a fresh count.
 */
export function startFutureWeekLoads(
  store: FutureFamilyWeekStore,
  lookup: FutureFamilyWeekLookup,
  causes: RefreshCauses,
): () => void {
  const abort = new AbortController();
  let requestInFlight = false;
  let startedTrigger: FutureWeekLoadTrigger | null = null;
  let retryCount = 0;
  let retryTimer: ReturnType<typeof setTimeout> | undefined;

  const awaitsAdaptiveWeek = () =>
    futureFamilyAdaptiveRefreshPending({
      adaptiveExpected: causes.weeklyCheckinApplied,
      snapshot: store.compatibleSnapshot(lookup),
      expectedViewerPlanRevisionId: causes.expectedViewerPlanRevisionId,
    });

  // A pull to refresh wins until the held week was validated at or after it: a pull at 5000
  // outranks a validation at 4000, but not one at 6000. Without a week the comparison is with 0,
  // so a cause of 0 never counts as a pull.
  function currentTrigger(): FutureWeekLoadTrigger {
    const validatedAt = store.compatibleSnapshot(lookup)?.validatedAt ?? 0;
    if (causes.manualRefreshRequestedAt > validatedAt) return 'manual_refresh';
    return awaitsAdaptiveWeek() ? 'weekly_checkin_applied' : 'current_week_transition';
  }

  async function loadIfDue() {
    const trigger = currentTrigger();
    if (abort.signal.aborted || trigger === startedTrigger) return;
    if (!store.shouldStartNetworkLoad({ lookup, trigger, isLastCurrentDay: true, requestInFlight })) return;

    // Both are set before the first await, so a call that comes in meanwhile finds them. A trigger
    // the store refused is not recorded and may be tried again.
    startedTrigger = trigger;
    requestInFlight = true;
    try {
      await loadWeek(store, lookup, abort.signal);
      // A good answer can still hold a week that is not adapted. The retry count then goes on from
      // where it was instead of starting over.
      if (awaitsAdaptiveWeek()) scheduleRetry();
      else settleRetries();
    } catch (error) {
      // An error after the stop is not recorded as a failed refresh. `requestInFlight` stays true,
      // which has no effect, as an aborted run starts nothing more.
      if (abort.signal.aborted) return;
      store.failRefresh(lookup.identity, error);
      if (futureFamilyWeekLoadIsRetryable(error)) scheduleRetry();
    }
    requestInFlight = false;
    void loadIfDue();
  }

  function scheduleRetry() {
    const delayMs = futureFamilyWeekRetryDelayMs(retryCount);
    // A timer that is already waiting is kept, and the count rises only when a new one is set.
    if (abort.signal.aborted || retryTimer !== undefined || delayMs === null) return;
    retryCount += 1;
    retryTimer = setTimeout(() => {
      retryTimer = undefined;
      // The running request plans its own retry when it ends, so this one can lapse.
      if (requestInFlight) return;
      // Without this the unchanged trigger would equal the one last started, and the retry would
      // send nothing.
      startedTrigger = null;
      void loadIfDue();
    }, delayMs);
  }

  function settleRetries() {
    clearTimeout(retryTimer);
    retryTimer = undefined;
    retryCount = 0;
  }

  void loadIfDue();
  return () => {
    abort.abort();
    settleRetries();
  };
}

async function loadWeek(store: FutureFamilyWeekStore, shown: FutureFamilyWeekLookup, signal: AbortSignal) {
  const { targetWeekStartYmd, sourceWeekIndex, targetWeekIndex } = shown.identity;
  const requestToken = `family-future-request:${targetWeekStartYmd}:${++requestCount}`;
  // The new token marks this request only; the store still finds the same week under it.
  const lookup = { ...shown, identity: createFutureFamilyWeekIdentity({ ...shown.identity, requestToken }) };
  store.beginRefresh(lookup.identity);
  const answer = await getFamilyNutritionTargetWeekPlan(
    {
      source_week_key: addDays(targetWeekStartYmd, -DAYS_IN_WEEK),
      target_week_key: targetWeekStartYmd,
      source_week_index: sourceWeekIndex,
      target_week_index: targetWeekIndex,
    },
    { signal, ifNoneMatch: store.conditionalHeaders(lookup)['If-None-Match'] },
  );
  // An answer that arrives after the stop is dropped, so it cannot overwrite what a later run has
  // published.
  if (!signal.aborted) takeAnswer(store, lookup, answer);
}

function takeAnswer(store: FutureFamilyWeekStore, lookup: FutureFamilyWeekLookup, answer: TargetWeekAnswer) {
  const { etag } = answer;
  if (answer.status === 304) {
    // "Not modified" is useless without a held week. The error has neither status nor flag, so it
    // counts as retryable.
    if (!store.confirmNotModified({ lookup, etag }))
      throw new Error('future_family_not_modified_without_snapshot');
    return;
  }
  const decision = prepareFutureFamilyWeekPublish({
    requestedIdentity: lookup.identity,
    activeIdentity: lookup.identity,
    response: answer.payload,
    minimumFence: lookup.minimumFence,
    previousAcceptedFence: store.compatibleSnapshot(lookup)?.fence,
    todayYmd: lookup.todayYmd,
  });
  if (!decision.accepted) throw refusedAnswerError(decision.reason);
  store.publish({ decision, etag });
}
