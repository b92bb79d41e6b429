import type { WorkoutDayPage } from '@/coaching/clients/createWorkoutClient';
import type { CoachingWorkout } from '@/coaching/clients/records/coachingWorkout';
import { localDay, monthStart } from '@/coaching/kit/monthDays';
import type { RegimeTab } from '@/coaching/kit/RegimeTabs';
import type { DayMarks } from '@/coaching/kit/TrainingCalendar';
import { coachingWorkouts } from '@/coaching/transport/coachingClients';
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import type { LocalDay } from '@/lib/localDay';
import { createNewestRun } from '@/lib/newestRun';
import { appEvents } from '@/platform/appEvents';
import { appState } from '@/platform/appState';
import { isRefused } from './isRefused';

export interface WorkoutManagerState {
  day: LocalDay;
  tab: RegimeTab;
  /** The day's workouts; null until they are read, and without access to them. */
  page: WorkoutDayPage | null;
  marks: DayMarks;
  /** The editor is open: on a workout, or with null on a new one. */
  editor: { original: CoachingWorkout | null } | null;
  isLoading: boolean;
  message: string;
  /** Off after a return to the app, until it is known whether the trainer may still see the workouts. */
  isVisible: boolean;
}

const FAILED = 'Тренировки недоступны.';

/** The service's day, which decides what may still be changed. */
export const serviceToday = (page: WorkoutDayPage) => page.today || localDay();

/** One ward's workouts, day by day, and the editor for them. */
export function createWorkoutManager(ward: string, initialDay: LocalDay) {
  const store = createStore<WorkoutManagerState>({
    day: initialDay,
    tab: 'nutrition',
    page: null,
    marks: {},
    editor: null,
    isLoading: false,
    message: '',
    isVisible: true,
  });
  const loads = createNewestRun();
  const months = createNewestRun();
  let isFocused = false;

  function clear() {
    loads.cancel();
    months.cancel();
    store.patch({ marks: {}, page: null, editor: null, isLoading: false });
  }

  async function loadMonth(day: LocalDay = store.get().day): Promise<void> {
    const { isCurrent } = months.begin();
    const page = await coachingWorkouts.calendar(day, ward).catch(() => null);
    if (!isCurrent()) return;
    store.patch({ marks: Object.fromEntries((page?.items ?? []).map((item) => [item.day, item.status])) });
  }

  async function load({ thenAdd = false } = {}): Promise<void> {
    const { isCurrent } = loads.begin();
    const { day } = store.get();
    store.patch({ isLoading: true, message: '' });
    try {
      const page = await coachingWorkouts.workouts(day, ward);
      if (!isCurrent()) return;
      const mayAdd = thenAdd && page.context.can_assign && day >= serviceToday(page);
      store.patch({
        page,
        isLoading: false,
        message: thenAdd && !page.context.can_assign ? 'Нет разрешения назначать тренировки.' : '',
        ...(mayAdd && { editor: { original: null } }),
      });
    } catch (error) {
      if (!isCurrent()) return;
      if (isRefused(error)) clear();
      store.patch({ isLoading: false, message: failureText(error, FAILED) });
    }
  }

  /** The trainer is back, perhaps with an open editor. */
  async function recheck(): Promise<void> {
    void loadMonth();
    const { page, day, message, tab } = store.get();
    if (!page) {
      store.patch({ isVisible: true });
      // It was on its way when the trainer left.
      if (!message && tab === 'training') void load();
      return;
    }
    const { isCurrent } = loads.begin();
    try {
      const fresh = await coachingWorkouts.workouts(day, ward);
      if (!isCurrent()) return;
      store.patch({ page: fresh, isVisible: true, message: '' });
      if (!fresh.context.can_assign) store.patch({ editor: null });
    } catch (error) {
      if (!isCurrent()) return;
      // Without a connection the trainer goes on with what was open.
      const isDenied = isRefused(error);
      if (isDenied) clear();
      const message = isDenied ? 'Доступ к тренировкам недоступен.' : failureText(error, FAILED);
      store.patch({ isVisible: true, message });
    }
  }

  function refresh() {
    // The check on the return must come to its end, or the page stays hidden.
    if (!store.get().isVisible) return void recheck();
    void loadMonth();
    if (store.get().tab === 'training') void load();
  }

  function showDay(day: LocalDay) {
    const hasMonthChanged = monthStart(day) !== monthStart(store.get().day);
    loads.cancel();
    store.patch({ day, page: null, isLoading: false, message: '' });
    if (hasMonthChanged) void loadMonth();
    if (store.get().tab === 'training') void load();
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    refresh,
    load: () => void load(),
    loadMonth: (day: LocalDay) => void loadMonth(day),
    showDay,

    showTab(tab: RegimeTab) {
      store.patch({ tab });
      if (tab === 'training') void load();
    },

    /** Asks the service first whether the ward still allows it. */
    add: () => void load({ thenAdd: true }),
    edit: (original: CoachingWorkout) => store.patch({ editor: { original } }),
    /** A change that was refused may have gone by a consent from before. */
    closeEditor() {
      store.patch({ editor: null });
      void load();
    },

    afterSave(savedDay: LocalDay = store.get().day) {
      store.patch({ editor: null });
      if (savedDay === store.get().day) void load();
      else showDay(savedDay);
      void loadMonth();
    },

    focus() {
      isFocused = true;
      refresh();
    },
    blur() {
      isFocused = false;
      clear();
    },

    /** For as long as the ward is open. */
    open(): () => void {
      const stops = [
        appState.subscribe((isActive) => {
          loads.cancel();
          months.cancel();
          store.patch({ marks: {}, isLoading: false, isVisible: false });
          if (isActive && isFocused) void recheck();
        }),
        appState.onConnectionBack(() => void (isFocused && store.get().message && load())),
        appEvents.listen('velmo.auth.session.invalidated', clear),
      ];
      return () => {
        loads.cancel();
        months.cancel();
        stops.forEach((stop) => stop());
      };
    },
  };
}
