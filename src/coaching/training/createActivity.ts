import { invalidateActivity } from '@/lib/coaching/activityInvalidation';
import { createStore } from '@/lib/createStore';
import { failureText, isRefusal, isWordedForMember } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { readRecord } from '@/lib/read';
import { watchMember } from '@/lib/session/memberTurn';
import { appEvents } from '@/platform/appEvents';
import { appState } from '@/platform/appState';
import { clearActivityCache, type CoachingActivityEntry, loadActivity } from '../activity/activityCache';
import type { ReportCommand } from '../clients/createWorkspaceClient';
import { nativeReportDelivery } from './reportDelivery';
import { restoreEntries, withReport } from './reportEntries';

export interface ActivityState {
  /** Null while it is being read, couldn't be, or the app is out of sight. */
  entry: CoachingActivityEntry | null;
  /** What is shown is from before: the service couldn't be asked, as the message says. */
  isOutdated: boolean;
  /** A report without an answer. */
  pending: ReportCommand | null;
  message: string;
  isResending: boolean;
}

const NOTHING = {
  entry: null,
  isOutdated: false,
  pending: null,
  message: '',
} satisfies Partial<ActivityState>;

/** A member's coaching workouts of one day, as one screen shows them. */
export function createActivity(userId: string, day: string) {
  const store = createStore<ActivityState>({ ...NOTHING, isResending: false });
  const loads = createNewestRun();
  let run = loads.begin();
  let lastEntry: CoachingActivityEntry | null = null;
  let isLoading = false;

  /** In a cellar gym the workout of a moment ago is still the one to train by. */
  async function readDay(force: boolean) {
    try {
      return { entry: await loadActivity(userId, day, force), isOutdated: false, message: '' };
    } catch (error) {
      if (!lastEntry || !isOutage(error)) throw error;
      return { entry: lastEntry, isOutdated: true, message: wordingOf(error) };
    }
  }

  async function load(force = false) {
    const { isCurrent } = (run = loads.begin());
    isLoading = true;
    try {
      const read = await readDay(force);
      const pending = await nativeReportDelivery.pending(userId);
      if (!isCurrent()) return;
      lastEntry = read.entry;
      store.patch({ ...read, pending });
    } catch (error) {
      if (!isCurrent()) return;
      lastEntry = null;
      store.patch({ entry: null, isOutdated: false, message: wordingOf(error) });
    }
    isLoading = false;
  }

  function cancel() {
    loads.cancel();
    isLoading = false;
  }

  function forget(message: string) {
    cancel();
    clearActivityCache();
    lastEntry = null;
    store.patch({ ...NOTHING, message });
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
        store.patch({ entry: null, isOutdated: false, message: '' });
        if (isActive) void load(true);
      }),
      appState.onConnectionBack(() => {
        const { entry, isOutdated } = store.get();
        if (!entry || isOutdated) void load(true);
      }),
      appEvents.listen('velmo.auth.session.invalidated', () => forget('Войдите в аккаунт заново.')),
    ];
    void load();
  }

  function applyReport(sent: ReportCommand, revision: number) {
    invalidateActivity(userId, day);
    const entry = store.get().entry ?? lastEntry;
    if (entry) {
      const workouts = entry.detail.workouts.map((workout) =>
        workout.workout_id === sent.workout_id ? withReport(workout, sent, revision) : workout,
      );
      lastEntry = { ...entry, detail: { ...entry.detail, workouts } };
    }
    store.patch({ entry: store.get().entry && lastEntry, pending: null });
    // The read on its way has just been made to fail, and may have begun before the report arrived.
    if (isLoading) void load(true);
  }

  async function resend() {
    const { pending, isResending } = store.get();
    if (!pending || isResending) return;
    const { isCurrent } = run;
    const isSameMember = watchMember();
    store.patch({ isResending: true });
    try {
      const { command, receipt } = await nativeReportDelivery.deliver(userId, pending);
      if (!isSameMember()) return;
      applyReport(command, receipt.revision);
      if (isCurrent()) store.patch({ message: 'Отчёт подтверждён.' });
    } catch (error) {
      if (!isCurrent()) return;
      const workout = store
        .get()
        .entry?.detail.workouts.find(({ workout_id }) => workout_id === pending.workout_id);
      const left = await nativeReportDelivery.pending(userId).catch(() => pending);
      if (workout && !left) restoreEntries(workout, pending);
      if (!left) await load(true);
      store.patch({ message: failureText(error, 'Повторите отправку.') });
    } finally {
      store.patch({ isResending: false });
    }
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    focus,
    blur,
    reload: () => load(true),
    resend,
    applyReport,
  };
}

const wordingOf = (error: unknown) => failureText(error, 'Тренировки недоступны.');

/** It says nothing against what was read before. */
const isOutage = (error: unknown) =>
  isRefusal(error) ? Number(readRecord(error).status) >= 500 : !isWordedForMember(error);
