import { clock, MINUTE_MS } from '@/lib/clock';
import { ownIdentity } from '@/lib/session/authSession';
import { createWatchedStore, type Stop } from '@/lib/watchedStore';
import { refusalText } from '@/lib/failureText';
import { localToday } from '@/lib/localDay';
import { subscribeMutationOutbox } from '@/lib/mutationOutbox/events';
import { createNewestRun, type Run } from '@/lib/newestRun';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { getPlanStoreState, hydratePlanStore, subscribePlanStore } from '@/lib/planStore/planStore';
import { getCachedProfile } from '@/lib/profile/profileStore';
import {
  invalidateProgressSnapshot,
  progressSnapshotFocusAction,
  progressSnapshotWriteFence,
  readProgressSnapshot,
  writeProgressSnapshot,
} from '@/lib/progress/progressSnapshotStore';
import { readRecord } from '@/lib/read';
import { memberTurn } from '@/lib/session/memberTurn';
import { loadProgress } from './loadProgress';
import { safeGoal } from './planGoal';
import { type ProgressScreenPayload, readProgressPayload } from './progressPayload';
import { deriveProgress, type ProgressEdits, type ProgressFacts, type ProgressPhase } from './progressState';
import { progressPlanViewMeta } from './records/planMeta';

interface ProgressLoadOptions {
  /** Takes the plan from the plan store, if it has one. */
  preferInstantSnapshot?: boolean;
  /** Shows neither that it runs nor that it has failed. */
  background?: boolean;
  /** For what the service has just been told: a load that is still out may not know of it, and is not joined. */
  force?: boolean;
}

interface RunningLoad {
  run: Run;
  done: Promise<void>;
  isQuiet: boolean;
}

const IDLE: ProgressPhase = { kind: 'idle' };
const LOAD_FAILED = 'Не удалось загрузить прогресс.';

const ofNobody = (kind: 'loading' | 'signed_out' = 'loading'): ProgressFacts => ({
  phase: { kind },
  refreshing: false,
  todayYmd: localToday(),
  loaded: readProgressPayload({}),
  typedMeasurements: null,
  chosenTrainingDays: null,
  selectedWeekKey: '',
  detailMode: null,
});

export type Progress = ReturnType<typeof createProgress>;

/** The progress tab's data for whoever holds the phone, for as long as the tab exists. */
export function createProgress() {
  const store = createWatchedStore(ofNobody(), deriveProgress);
  const visits = createNewestRun();
  const loads = createNewestRun();
  let running: RunningLoad | null = null;
  let isInView = false;

  const setPhase = (phase: ProgressPhase) => store.set({ phase });

  const take = (part: Partial<ProgressScreenPayload>) =>
    store.set({ loaded: { ...store.get().loaded, ...part } });

  function applyPlanPayload(plan: PlanPayload) {
    const meta = progressPlanViewMeta(plan);
    // A plan that says nothing of next week's days doesn't unsay what an earlier one said.
    const nextTrainingDaysPref =
      meta.nextTrainingDaysPref ?? store.get().loaded.planMeta.nextTrainingDaysPref;
    take({ planMeta: { ...meta, nextTrainingDaysPref } });
  }

  /** What happens elsewhere, such as a meal eaten or a new plan, makes the kept copy stale: the next visit refreshes. */
  function follow(userId: string): Stop {
    let known: PlanPayload | null = null;

    function followPlan() {
      const { plan } = getPlanStoreState({ userId });
      if (!plan || plan === known) return;
      if (known) void invalidateProgressSnapshot(userId, 'plan_store_changed');
      known = plan;
      // As it is, without the edits that wait in the outbox: they change meals, and the tab takes none from here.
      applyPlanPayload(plan);
    }

    followPlan();
    const stops = [
      subscribePlanStore({ userId }, followPlan),
      subscribeMutationOutbox(({ user_id, type }) => {
        // Each sent change has told of itself before; a run with nothing to send is no change.
        if (user_id !== userId || type === 'drained') return;
        void invalidateProgressSnapshot(userId, 'mutation_outbox_changed');
      }),
    ];
    return () => stops.forEach((stop) => stop());
  }

  store.watch(
    ({ userId }) => [userId],
    ({ userId }) => (userId ? follow(userId) : undefined),
  );

  /** Shows what the phone holds, and asks the service only when that is old or missing. Never fails. */
  async function visit() {
    const run = visits.begin();
    isInView = true;
    store.set({ todayYmd: localToday() });
    const userId = await ownIdentity();
    if (!run.isCurrent()) return;
    if (!userId) return store.set(ofNobody('signed_out'));
    const snapshot = await readProgressSnapshot(userId);
    if (!run.isCurrent()) return;

    // What is held already is at least as new.
    if (snapshot && store.get().userId !== userId) take(readProgressPayload(snapshot.payload));
    const action = progressSnapshotFocusAction(snapshot);
    if (action !== 'cold_load' && joinable()?.isQuiet !== false) setPhase(IDLE);
    const { goal, weekTransition } = store.get();
    // Before the first visit nobody follows the plan, which may have changed since the snapshot was taken.
    const { metadata } = await hydratePlanStore({ userId });
    const isOfOldPlan = (metadata?.storedAt ?? 0) > (snapshot?.updatedAt ?? 0);
    // Another phone may have sent the report that is due, and a second one would replace it. The plan tells, which is
    // asked for once a minute at most.
    const isJustLoaded = clock.now() - (snapshot?.updatedAt ?? 0) < MINUTE_MS;
    const isReportDue =
      !isJustLoaded && (weekTransition?.needs_weekly_checkin || weekTransition?.missed_weekly_checkin);
    const isOld = isOfOldPlan || isReportDue || goal !== safeGoal(await getCachedProfile());
    const isFresh = action === 'render_cached' && !isOld;
    if (isFresh || !run.isCurrent()) return;
    await requestProgressLoad({ preferInstantSnapshot: true, background: action !== 'cold_load' });
  }

  const joinable = () => (running?.run.isCurrent() ? running : null);

  /** Joins a load that is running for the same member. Never fails. */
  async function requestProgressLoad({ force, ...options }: ProgressLoadOptions = {}): Promise<void> {
    const load = joinable();
    if (!load) return startLoad(options);
    if (force) {
      await load.done;
      return requestProgressLoad(options);
    }
    if (!options.background) {
      load.isQuiet = false;
      setPhase({ kind: 'loading' });
    }
    return load.done;
  }

  async function startLoad({ background = false, preferInstantSnapshot = false }: ProgressLoadOptions) {
    const load: RunningLoad = { run: loads.begin(), isQuiet: background, done: Promise.resolve() };
    running = load;
    if (!background) setPhase({ kind: 'loading' });
    load.done = runLoad(load, preferInstantSnapshot).finally(() => {
      if (running === load) running = null;
    });
    return load.done;
  }

  async function runLoad(load: RunningLoad, takesStoredPlan: boolean) {
    const { run } = load;
    const userId = await ownIdentity();
    if (!run.isCurrent()) return;
    if (!userId) return store.set(ofNobody('signed_out'));
    const expectedFence = progressSnapshotWriteFence(userId);
    // Every answer comes after a wait, and the phone may have changed hands meanwhile.
    const ifCurrent =
      <Value>(show: (value: Value) => void) =>
      (value: Value) =>
        run.isCurrent() && show(value);
    try {
      const isComplete = await loadProgress({
        userId,
        signal: run.signal,
        isFirst: !store.get().userId,
        takesStoredPlan,
        show: ifCurrent(take),
        showPlan: ifCurrent(applyPlanPayload),
      });
      if (!run.isCurrent()) return;
      setPhase(IDLE);
      void keep(userId, expectedFence, isComplete);
    } catch (error) {
      if (!run.isCurrent()) return;
      loads.cancel();
      if (readRecord(error).status === 401) return store.set(ofNobody('signed_out'));
      void invalidateProgressSnapshot(userId, 'load_failed');
      if (!load.isQuiet) setPhase({ kind: 'failed', text: refusalText(error, LOAD_FAILED) });
    }
  }

  async function keep(userId: string, expectedFence: string, isComplete: boolean) {
    await writeProgressSnapshot(userId, store.get().loaded, { expectedFence });
    if (!isComplete) await invalidateProgressSnapshot(userId, 'incomplete_load');
  }

  /** A load that is out for the member who leaves is given up, and nothing of theirs stays. */
  function changeMember() {
    loads.cancel();
    store.set(ofNobody());
    if (isInView) void visit();
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    requestProgressLoad,
    visit,
    /** For the return to the app, which the tab hears of wherever the member is. */
    resume: () => (isInView ? visit() : undefined),
    leave() {
      isInView = false;
      visits.cancel();
    },
    /** For the pull. */
    async refreshProgress() {
      store.set({ refreshing: true });
      await requestProgressLoad({ force: true });
      store.set({ refreshing: false });
    },
    edit: (edits: Partial<ProgressEdits>) => store.set(edits),
    open(): Stop {
      const stops = [store.open(), memberTurn.subscribe(changeMember), loads.cancel];
      return () => stops.forEach((stop) => stop());
    },
  };
}
