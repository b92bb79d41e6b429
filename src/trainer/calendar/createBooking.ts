import type { CoachingWorkout, WorkoutAssignContext } from '@/coaching/clients/records/coachingWorkout';
import type { ScheduleAppointment } from '@/coaching/clients/records/schedule';
import { coachingSchedule, coachingWorkouts } from '@/coaching/transport/coachingClients';
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import type { LocalDay } from '@/lib/localDay';
import { createNewestRun } from '@/lib/newestRun';
import { WORKOUT_CHANGED } from './scheduleBookingLink';

export interface BookingWard {
  user_id: string;
  display_name: string;
}

interface BookingState {
  /** Who can be booked, as far as the list has been read. */
  candidates: BookingWard[];
  /** Empty on the last page. */
  cursor: string;
  ward: (BookingWard & WorkoutAssignContext) | null;
  /** The ward's, of the day. */
  workouts: CoachingWorkout[];
  workout: CoachingWorkout | null;
  /** The day's appointments, in which the workout may have one already. */
  appointments: ScheduleAppointment[];
  checking: boolean;
  message: string;
}

const NO_LIST = 'Не удалось загрузить подопечных.';
const NOBODY = { ward: null, workouts: [], workout: null, appointments: [] };

/** Whom a sheet books, and what for. `moved` is the appointment that it moves. */
export function createBooking(owner: string, moved: ScheduleAppointment | null) {
  const store = createStore<BookingState>({
    ...NOBODY,
    candidates: [],
    cursor: '',
    checking: false,
    message: '',
  });
  const lists = createNewestRun();
  const tests = createNewestRun();

  async function list(search: string, cursor = ''): Promise<void> {
    const { isCurrent } = lists.begin();
    try {
      const page = await coachingSchedule.wards(owner, search, cursor);
      if (!isCurrent()) return;
      const before = cursor ? store.get().candidates : [];
      const { message } = store.get();
      store.patch({
        candidates: [...before, ...page.items],
        cursor: page.next_cursor,
        message: message === NO_LIST ? '' : message,
      });
    } catch {
      if (isCurrent()) store.patch({ message: NO_LIST });
    }
  }

  function workoutOf(workouts: CoachingWorkout[]): CoachingWorkout | null {
    if (!moved) return workouts.length === 1 ? (workouts[0] ?? null) : null;
    if (!moved.workout_id) return null;
    const linked = workouts.find(({ workout_id }) => workout_id === moved.workout_id);
    if (linked?.revision !== moved.workout_revision) throw new Error(WORKOUT_CHANGED);
    return linked ?? null;
  }

  /** Asks whether the ward may be booked on that day, and what they are to train. */
  async function choose({ user_id, display_name }: BookingWard, day: LocalDay): Promise<void> {
    const { isCurrent } = tests.begin();
    store.patch({ ...NOBODY, checking: true, message: '' });
    try {
      const [{ items, context }, page] = await Promise.all([
        coachingWorkouts.workouts(moved?.workout_id ? moved.day : day, user_id),
        moved ? null : coachingSchedule.day(owner, day),
      ]);
      if (!isCurrent()) return;
      if (!context.can_assign) throw new Error('Подопечный должен разрешить назначение тренировок.');
      const workouts = items.filter(({ cancelled }) => !cancelled);
      store.patch({
        workout: workoutOf(workouts),
        workouts,
        ward: { user_id, display_name: display_name || 'Подопечный', ...context },
        appointments: page?.items ?? [],
        checking: false,
      });
    } catch (error) {
      if (isCurrent())
        store.patch({ checking: false, message: failureText(error, 'Тренировки недоступны.') });
    }
  }

  function chooseNobody() {
    tests.cancel();
    store.patch({ ...NOBODY, checking: false });
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    list: (search: string, cursor?: string) => void list(search, cursor),
    /** For a search that has changed: a late answer would bring the former wards, and their next page. */
    dropList: lists.cancel,
    choose: (ward: BookingWard, day: LocalDay) => void choose(ward, day),
    chooseNobody,
    chooseWorkout: (workout: CoachingWorkout | null) => store.patch({ workout }),
    say: (message: string) => store.patch({ message }),
    close() {
      lists.cancel();
      tests.cancel();
    },
  };
}
