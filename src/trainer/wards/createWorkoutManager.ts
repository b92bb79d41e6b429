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
      const mayAssign = page.context.can_assign;
      const opensEditor = thenAdd && mayAssign && day >= serviceToday(page);
      store.patch({
        page,
        isLoading: false,
        isVisible: true,
        message: thenAdd && !mayAssign ? 'Нет разрешения назначать тренировки.' : '',
        ...(opensEditor && { editor: { original: null } }),
        ...(!mayAssign && { editor: null }),
      });
    } catch (error) {
      if (!isCurrent()) return;
      const { isVisible } = store.get();
      // What was read before a return is shown again only once the service has confirmed it.
      if (!isVisible || isRefused(error)) clear();
      store.patch({
        isLoading: false,
        isVisible: true,
        message: isVisible ? failureText(error, FAILED) : 'Доступ к тренировкам недоступен.',
      });
    }
  }

  /** Also when the trainer is back, perhaps with an open editor: what was read before stays hidden until the answer. */
  function refresh() {
    void loadMonth();
    const { page, tab } = store.get();
    if (!page) store.patch({ isVisible: true });
    if (page || tab === 'training') void load();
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
    /** The next one goes by what the ward allows by then. */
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
          if (isActive && isFocused) refresh();
        }),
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
