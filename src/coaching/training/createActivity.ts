import { invalidateActivity } from '@/lib/coaching/activityInvalidation';
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { watchMember } from '@/lib/session/memberTurn';
import { appEvents } from '@/platform/appEvents';
import { appState } from '@/platform/appState';
import { clearActivityCache, type CoachingActivityEntry, loadActivity } from '../activity/activityCache';
import type { ReportCommand } from '../clients/createWorkspaceClient';
import type { CoachingWorkout } from '../clients/records/coachingWorkout';
import { nativeReportDelivery } from './reportDelivery';
import { recallEntries, restoreEntries, withReport } from './reportEntries';

interface ActivityState {
  /** Null while it is being read, couldn't be, or the app is out of sight. */
  entry: CoachingActivityEntry | null;
  /** Why the last reading failed. */
  failure: string;
  /** A report without an answer. */
  pending: ReportCommand | null;
  isResending: boolean;
  /** How its sending ended. */
  outcome: string;
}

const NOTHING: ActivityState = { entry: null, failure: '', pending: null, isResending: false, outcome: '' };

const MOVED_TEXT =
  'Отчёт не отправлен: тренировку перенесли на другой день. Отметки остались в ней — откройте её в плане.';

/** A member's coaching workouts of one day, as one screen shows them. */
export function createActivity(userId: string, day: string) {
  const store = createStore(NOTHING);
  const loads = createNewestRun();
  let run = loads.begin();
  let isLoading = false;
  /** As last read or reported: a report may arrive while they are out of sight, and its marks have to go then too. */
  let workouts: CoachingWorkout[] = [];

  async function load(force = false) {
    const { isCurrent } = (run = loads.begin());
    isLoading = true;
    try {
      // Known at once, so that its notice doesn't push the sets away when the answer comes.
      const pending = await nativeReportDelivery.pending(userId);
      if (!isCurrent()) return;
      store.patch({ pending });
      const entry = await loadActivity(userId, day, force);
      await recallEntries(entry.detail.workouts);
      if (!isCurrent()) return;
      workouts = entry.detail.workouts;
      store.patch({ entry, failure: '', outcome: '' });
    } catch (error) {
      if (!isCurrent()) return;
      store.patch({ entry: null, failure: failureText(error, 'Тренировки недоступны.'), outcome: '' });
    }
    isLoading = false;
  }

  function cancel() {
    loads.cancel();
    isLoading = false;
  }

  function forget() {
    cancel();
    clearActivityCache();
    store.set({ ...NOTHING, failure: 'Войдите в аккаунт заново.' });
  }

  let stops: (() => void)[] = [];

  function blur() {
    cancel();
    stops.forEach((stop) => stop());
    stops = [];
  }

  function focus() {
    blur();
    stops = [
      appState.subscribe((isActive) => {
        cancel();
        store.patch({ entry: null, failure: '', outcome: '' });
        if (isActive) void load(true);
      }),
      appEvents.listen('velmo.auth.session.invalidated', forget),
    ];
    void load();
  }

  function applyReport(sent: ReportCommand, revision: number) {
    invalidateActivity(userId, day);
    workouts = workouts.map((workout) =>
      workout.workout_id === sent.workout_id ? withReport(workout, sent, revision) : workout,
    );
    const { entry } = store.get();
    store.patch({
      entry: entry && { ...entry, detail: { ...entry.detail, workouts } },
      pending: null,
      outcome: '',
    });
    // The read on its way has just been made to fail, and may have begun before the report arrived.
    if (isLoading) void load(true);
  }

  async function resend() {
    const { pending, isResending } = store.get();
    if (!pending || isResending) return;
    const { isCurrent } = run;
    const isSameMember = watchMember();
    store.patch({ isResending: true, outcome: '' });
    try {
      const { command, receipt } = await nativeReportDelivery.deliver(userId, pending);
      if (!isSameMember()) return;
      applyReport(command, receipt.revision);
      if (isCurrent()) store.patch({ outcome: 'Отчёт подтверждён.' });
    } catch (error) {
      if (isCurrent()) await showRefusal(pending, error);
    } finally {
      store.patch({ isResending: false });
    }
  }

  /** One that was refused for good is gone: its marks go back into the form, over what the service has now. */
  async function showRefusal(refused: ReportCommand, error: unknown) {
    const isWaiting = await nativeReportDelivery.pending(userId).catch(() => refused);
    const workouts = store.get().entry?.detail.workouts ?? [];
    const workout = workouts.find(({ workout_id }) => workout_id === refused.workout_id);
    if (!isWaiting) {
      if (workout) restoreEntries(workout, refused);
      await load(true);
    }
    store.patch({ outcome: failureText(error, 'Повторите отправку.') });
  }

  /** A report was refused, because its workout has changed. That workout may stand on another day now. */
  async function reloadOutdated(workoutId: string) {
    await load(true);
    const { entry } = store.get();
    if (!entry || entry.detail.workouts.some(({ workout_id }) => workout_id === workoutId)) return;
    store.patch({ outcome: MOVED_TEXT });
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    hasWorkouts: () => workouts.length > 0,
    focus,
    blur,
    reload: () => load(true),
    reloadOutdated,
    resend,
    applyReport,
  };
}
