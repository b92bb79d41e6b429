/**
 * The family's next week on the plan tab. On the last day of a week it is loaded and shown behind the current days.
 * From midnight it is "promoted": shown in their place, until the service's current week has caught up with it.
 */
import { createStore } from '@/lib/createStore';
import { familyFenceKey } from '@/lib/family/familyDependencyFence';
import { futureFamilyWeekStore } from './store/futureFamilyWeekStore';
import {
  DAYS_IN_WEEK,
  type FutureFamilyWeekIdentity as Identity,
  lastDayOfWeek,
  readFutureFamilyWeekIdentity,
  sameFutureFamilyWeekTarget,
} from './store/futureWeekIdentity';
import { type CopyLabel, labelOf } from './store/futureWeekIndex';
import {
  type FutureFamilyWeekLookup as Lookup,
  handoffLookupOf,
  matchesHandoff,
} from './store/futureWeekLookup';
import type { FutureFamilyWeekPublicSnapshot as Snapshot } from './store/futureWeekSnapshot';
import type { FutureFamilyWeekState } from './store/futureWeekState';
import type { FamilyMoment } from './store/weekBoundary';
import { addDays } from '@/lib/localDay';
import { memoize } from '@/lib/memoize';
import type { PlanDay } from '@/lib/plan/planDay';
import { displayRowsOf } from './displayRows';
import { type FutureFamilyWeekInputs as Inputs, isLastCurrentDay } from './futureWeekInputs';
import { startFutureWeekLoads } from './futureWeekLoads';
import { currentFamilyPlanAckKey, handoverVerdict } from './weekHandover';

export interface FutureFamilyWeekDisplay {
  /** The same list for as long as it says the same. */
  rows: PlanDay[];
  status: FutureFamilyWeekState['status'] | 'disabled';
  currentWeekAcknowledged: boolean;
}

const DISABLED: FutureFamilyWeekDisplay = { rows: [], status: 'disabled', currentWeekAcknowledged: false };

export function createFutureFamilyWeek(store = futureFamilyWeekStore) {
  const display = createStore(DISABLED);
  const rowsOf = memoize(displayRowsOf);
  const [following, seekingHandoff, loading] = [createTask(), createTask(), createTask()];
  let inputs: Inputs | null = null;
  let isSettling = false;
  let isHydrated = false;
  /** The week last looked for ahead of time, and a begun one that the store knew of. The store holds both. */
  let seenEarly: Identity | null = null;
  let handedOff: Identity | null = null;
  let acknowledged: { key: string; preview: CopyLabel } | null = null;

  /** The store tells of every change, also of those made here: they are all in what is displayed at the end. */
  function settle() {
    if (!inputs || isSettling) return;
    const lookup = displayLookupOf(inputs);
    isSettling = true;
    try {
      followScope(lookup);
      rollOver(inputs, lookup?.identity ?? null);
      seekHandoff(inputs);
      handOver(inputs);
      load(inputs, lookup);
    } finally {
      isSettling = false;
    }
    display.set(displayOf(inputs, lookup));
  }

  function followScope(lookup: Lookup | null) {
    if (!lookup) return following.stop();
    following.run(keyOfLookup(lookup), (isWanted) => {
      isHydrated = false;
      void store.hydrate(lookup).then(() => {
        if (!isWanted()) return;
        isHydrated = true;
        settle();
      });
      return store.subscribe(lookup.identity, settle);
    });
  }

  function rollOver(now: Inputs, shown: Identity | null) {
    if (seenEarly && !sameFutureFamilyWeekTarget(seenEarly, shown)) {
      // A current week that is missing for a moment is no reason to give up the next.
      const currentWeekIndex = now.sourceWeekIndex ?? seenEarly.sourceWeekIndex;
      const { decision } = store.rollover({ ...momentOf(now), identity: seenEarly, currentWeekIndex });
      if (decision.action === 'discard_future') seenEarly = null;
    }
    seenEarly = shown ?? seenEarly;
  }

  function seekHandoff(now: Inputs) {
    if (!now.enabled) return seekingHandoff.stop();
    const moment = momentOf(now);
    seekingHandoff.run(JSON.stringify(moment), (isWanted) => {
      void store.hydrateHandoff(moment).then(({ snapshot }) => {
        if (!isWanted()) return;
        handedOff = snapshot?.identity ?? null;
        settle();
      });
    });
  }

  function begunWeek(now: Inputs): Snapshot | undefined {
    return [seenEarly, handedOff]
      .flatMap((identity) => (identity && store.getState(identity).snapshot) ?? [])
      .find((snapshot) => isOfThisWeek(labelOf(snapshot), now));
  }

  function handOver(now: Inputs) {
    const snapshot = begunWeek(now);
    if (!snapshot) return;
    const currentResponse = now.currentFamilyPlan;
    const verdict = handoverVerdict(snapshot, currentResponse, momentOf(now));
    if (verdict === 'pending') return;

    acknowledged = { key: currentFamilyPlanAckKey(currentResponse), preview: labelOf(snapshot) };
    if (verdict === 'superseded') void store.discard(snapshot.identity);
    else store.acknowledgeCurrentWeek({ ...momentOf(now), snapshot, currentResponse });
  }

  function load(now: Inputs, lookup: Lookup | null) {
    if (!lookup || !isHydrated) return loading.stop();
    const { weeklyCheckinApplied, strategySignal, manualRefreshRequestedAt, expectedViewerPlanRevisionId } =
      now;
    const causes = {
      weeklyCheckinApplied,
      strategySignal,
      manualRefreshRequestedAt,
      expectedViewerPlanRevisionId,
    };
    loading.run(keyOfLookup(lookup) + JSON.stringify(causes), () =>
      startFutureWeekLoads(store, lookup, causes),
    );
  }

  function displayOf(now: Inputs, lookup: Lookup | null): FutureFamilyWeekDisplay {
    if (!now.enabled) return DISABLED;
    const promoted = begunWeek(now);
    const shown = promoted ?? (lookup && store.compatibleSnapshot(lookup));
    const status = lookup ? store.getState(lookup.identity).status : 'empty';
    return {
      rows: rowsOf(shown?.payload, promoted !== undefined),
      status: promoted ? 'promoted_display_pending_current' : status,
      // It ends with its week: a week later the same payload is last week's menu.
      currentWeekAcknowledged:
        acknowledged?.key === currentFamilyPlanAckKey(now.currentFamilyPlan) &&
        isOfThisWeek(acknowledged.preview, now),
    };
  }

  return {
    get: display.get,
    subscribe: display.subscribe,

    update(next: Inputs) {
      inputs = next;
      settle();
    },

    /** Ends requests and timers and shows nothing until the next `update`. Nothing is discarded. */
    stop() {
      inputs = null;
      [following, seekingHandoff, loading].forEach((task) => task.stop());
      display.set(DISABLED);
    },
  };
}

/** Work that goes on for as long as it is asked for under the same key. */
function createTask() {
  let running: { key: string; end?: (() => void) | void } | null = null;

  function stop() {
    running?.end?.();
    running = null;
  }

  function run(key: string, start: (isWanted: () => boolean) => (() => void) | void) {
    if (running?.key === key) return;
    stop();
    const own: typeof running = { key };
    running = own;
    own.end = start(() => running === own);
  }

  return { run, stop };
}

function momentOf({ viewerUserId, familyId, activeMemberUserIds, todayYmd }: Inputs): FamilyMoment {
  return { activeUserId: viewerUserId, activeFamilyId: familyId, activeMemberUserIds, todayYmd };
}

function isOfThisWeek(copy: CopyLabel, now: Inputs): boolean {
  const lookup = handoffLookupOf(momentOf(now));
  return now.enabled && lookup !== null && matchesHandoff(copy, lookup);
}

/** There is one on the last day of the family's week only. */
function displayLookupOf(now: Inputs): Lookup | null {
  const { viewerUserId, familyId, sourceWeekStartYmd, sourceWeekIndex, minimumFence } = now;
  if (!now.enabled || !isLastCurrentDay(now, now.todayYmd)) return null;
  if (!sourceWeekStartYmd || sourceWeekIndex === null || !minimumFence) return null;

  const targetWeekStartYmd = addDays(sourceWeekStartYmd, DAYS_IN_WEEK);
  const identity = readFutureFamilyWeekIdentity({
    userId: viewerUserId,
    familyId,
    activeMemberUserIds: now.activeMemberUserIds,
    sourceWeekIndex,
    targetWeekIndex: sourceWeekIndex + 1,
    targetWeekStartYmd,
    requestToken: ['family-future-scope', viewerUserId, familyId, targetWeekStartYmd].join(':'),
  });
  return identity && { identity, minimumFence, todayYmd: lastDayOfWeek(sourceWeekStartYmd) };
}

function keyOfLookup({ identity, minimumFence }: Lookup): string {
  return identity.targetKey + familyFenceKey(minimumFence);
}
