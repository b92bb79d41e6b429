/** The trainer's calendar: appointments with wards, working hours, and what has become of each appointment. */
import { addDays, type LocalDay } from '@/lib/localDay';
import { memberPart, type Member } from '../member';
import { linksOf, linksOfTrainer, newRevision } from './links';
import { workoutsOf, type CoachingWorkout } from './workouts';

export interface Appointment {
  id: string;
  /**
   * Renewed with each change that goes through changeAppointment.
   */
  revision: number;
  ward: Member;
  linkId: string;
  day: LocalDay;
  /**
   * Minutes after local midnight, so 18:00 is 1080.
   */
  start: number;
  minutes: number;
  status: 'planned' | 'attended' | 'missed' | 'cancelled';
  /**
   * Null for a visit without a workout, and again once its workout is cancelled.
   */
  workoutId: string | null;
}

type ScheduleAction = 'book' | 'move' | 'attended' | 'missed' | 'planned' | 'cancel';
/**
 * The two extra actions come from followWorkout, when the workout changes and not the appointment
 * itself.
 */
type HistoryAction = ScheduleAction | 'workout_updated' | 'workout_cancelled';

interface Hours {
  opens: number;
  closes: number;
  closed: boolean;
  revision: number;
}

/**
 * Stands in for a day without hours of its own; revision 0 marks that nothing was saved for it.
 */
const USUAL_HOURS: Hours = { opens: 9 * 60, closes: 21 * 60, closed: false, revision: 0 };
export const DAY_MINUTES = 24 * 60;

const scheduleTimezone = () => Intl.DateTimeFormat().resolvedOptions().timeZone;

/** Members live in the machine's time zone. */
export function instantOf(day: LocalDay, minute: number): Date {
  const [year = 0, month = 1, date = 1] = day.split('-').map(Number);
  // Date carries surplus minutes over into hours, so minute 1170 becomes 19:30. Parsing the day as
  // an ISO string instead would give midnight in UTC.
  return new Date(year, month - 1, date, 0, minute);
}

interface Calendar {
  appointments: Map<string, Appointment>;
  hours: Map<LocalDay, Hours>;
  /** Oldest first. */
  history: ReturnType<typeof historyEntry>[];
}

/**
 * Joined with || and not ??, so that an empty alias or profile name also falls through to the next
 * choice.
 */
export const wardName = (trainer: Member, ward: Member) =>
  linksOf(trainer.world).find((link) => link.trainer === trainer && link.ward === ward)?.alias.name ||
  ward.profile?.basic.name ||
  'Подопечный';

/**
 * Reads the ward's name and the workout's revision at the moment of the call, so the same
 * appointment may give a different payload later.
 */
export function appointmentPayload(trainer: Member, appointment: Appointment) {
  const { id, revision, ward, linkId, day, start, minutes, status, workoutId } = appointment;
  return {
    appointment_id: id,
    revision,
    ward_id: ward.userId,
    display_name: wardName(trainer, ward),
    link_id: linkId,
    day,
    start_minute: start,
    duration_minutes: minutes,
    starts_at: instantOf(day, start).toISOString(),
    timezone: scheduleTimezone(),
    status,
    workout_id: workoutId,
    workout_revision: (workoutId && workoutsOf(ward).get(workoutId)?.revision) || null,
  };
}

/**
 * A snapshot: the payload is copied into a new object, and later changes to the appointment do not
 * reach entries already written. movedAway relies on this to find the former day.
 */
function historyEntry(trainer: Member, appointment: Appointment, action: HistoryAction, createdAt: string) {
  return { ...appointmentPayload(trainer, appointment), created_at: createdAt, action };
}

/** Of the other wards: when, who, and whether they came. */
const OTHER_VISITS: [days: number, start: number, account: string, status: Appointment['status']][] = [
  [-1, 10 * 60, 'ward4', 'attended'],
  [-1, 11 * 60 + 30, 'ward3', 'missed'],
  [-1, 19 * 60, 'ward8', 'attended'],
  [0, 19 * 60 + 30, 'ward5', 'planned'],
  [1, 9 * 60, 'ward23', 'planned'],
  [1, 10 * 60 + 30, 'ward12', 'planned'],
  [1, 12 * 60, 'ward7', 'planned'],
  [1, 18 * 60, 'ward18', 'cancelled'],
];

function addOtherVisits(trainer: Member, calendar: Calendar) {
  const booked = `${trainer.createdAt.slice(0, 10)}T10:30:00.000Z`;
  for (const [days, start, account, status] of OTHER_VISITS) {
    const link = linksOf(trainer.world).find(({ id }) => id === `link_${account}`);
    // A visit whose link is not in the world is left out.
    if (!link) continue;
    const appointment: Appointment = {
      id: `visit_${account}`,
      revision: newRevision(trainer),
      ward: link.ward,
      linkId: link.id,
      day: addDays(trainer.world.firstDay, days),
      start,
      minutes: 60,
      status: 'planned',
      workoutId: null,
    };
    // Written while the status is still "planned", so that the booking entry shows the state
    // before the outcome.
    calendar.history.push(historyEntry(trainer, appointment, 'book', booked));
    if (status !== 'planned') {
      Object.assign(appointment, { status, revision: newRevision(trainer) });
      // The change is dated 20:00 on the visit's day or on the day before the first one, whichever
      // is earlier. The cancelled visit of day 1 thus gets day -1, which keeps its change out of
      // the future.
      const changed = instantOf(addDays(trainer.world.firstDay, Math.min(days, -1)), 20 * 60).toISOString();
      const action = status === 'cancelled' ? 'cancel' : status;
      calendar.history.push(historyEntry(trainer, appointment, action, changed));
    }
    calendar.appointments.set(appointment.id, appointment);
  }
}

/** "ward" trains in the evening of each workout day, and has come to all but the one that was skipped. */
function seededCalendar(trainer: Member): Calendar {
  const calendar: Calendar = { appointments: new Map(), hours: new Map(), history: [] };
  // Anybody else gets an empty calendar, so callers need no check of the role.
  if (trainer.role !== 'trainer') return calendar;
  // Only the account with the role "ward" gets visits from its workouts; the other wards come from
  // OTHER_VISITS.
  for (const { ward, id: linkId } of linksOfTrainer(trainer).filter((link) => link.ward.role === 'ward')) {
    for (const workout of workoutsOf(ward).values()) {
      const appointment: Appointment = {
        id: `visit_${workout.day}`,
        revision: newRevision(trainer),
        ward,
        linkId,
        day: workout.day,
        start: 18 * 60,
        minutes: 60,
        status: 'planned',
        workoutId: workout.workout_id,
      };
      const booked = `${trainer.createdAt.slice(0, 10)}T10:00:00.000Z`;
      calendar.history.push(historyEntry(trainer, appointment, 'book', booked));
      // A workout without a report leaves its visit planned. A partial one counts as attended,
      // since only "skipped" means that the ward did not come.
      if (workout.report) {
        appointment.status = workout.report.status === 'skipped' ? 'missed' : 'attended';
        appointment.revision = newRevision(trainer);
        // Five minutes after the visit ends: 18:00 and 60 minutes make 19:00, and the mark is set
        // at 19:05.
        const marked = instantOf(workout.day, 19 * 60 + 5).toISOString();
        calendar.history.push(historyEntry(trainer, appointment, appointment.status, marked));
      }
      calendar.appointments.set(appointment.id, appointment);
    }
  }
  addOtherVisits(trainer, calendar);
  return calendar;
}

export const calendarOf = memberPart('coachingSchedule', seededCalendar);

export const hoursOn = (trainer: Member, day: LocalDay) => calendarOf(trainer).hours.get(day) ?? USUAL_HOURS;

/** Ascending by time. */
export const heldAppointments = (trainer: Member) =>
  [...calendarOf(trainer).appointments.values()]
    .filter(({ status }) => status !== 'cancelled')
    .sort((a, b) => a.day.localeCompare(b.day) || a.start - b.start);

/**
 * Callers set the new day, time or status first and then call this. The revision is renewed before
 * the history entry is written, so that the entry carries the new one.
 */
export function changeAppointment(trainer: Member, appointment: Appointment, action: HistoryAction) {
  const { appointments, history } = calendarOf(trainer);
  appointment.revision = newRevision(trainer);
  appointments.set(appointment.id, appointment);
  history.push(historyEntry(trainer, appointment, action, trainer.world.clock.iso()));
}

export function cancelLaterAppointments(trainer: Member, ward: Member) {
  const now = trainer.world.clock.now();
  // heldAppointments returns a fresh array, so cancelling during the loop does not disturb it.
  for (const appointment of heldAppointments(trainer)) {
    // Compared with the start: at 18:30 a visit that began at 18:00 is no longer later and stays
    // as it is.
    const isLater = instantOf(appointment.day, appointment.start).getTime() > now;
    if (appointment.ward !== ward || !isLater || appointment.status !== 'planned') continue;
    appointment.status = 'cancelled';
    changeAppointment(trainer, appointment, 'cancel');
  }
}

/** Called when a workout was saved; its appointment shows the same day and exercises. */
export function followWorkout(trainer: Member, workout: CoachingWorkout) {
  const linked = heldAppointments(trainer).find(({ workoutId }) => workoutId === workout.workout_id);
  if (!linked) return;
  // Only the day follows the workout; the start minute stays.
  linked.day = workout.day;
  // Cleared before changeAppointment, so the history entry already shows no workout. The
  // appointment itself stays held, and later saves of that workout no longer find it.
  if (workout.cancelled) linked.workoutId = null;
  changeAppointment(trainer, linked, workout.cancelled ? 'workout_cancelled' : 'workout_updated');
}

/** Where the day's hours have room; different wards may share a time, so this is a hint and no limit. */
function freeTime(trainer: Member, day: LocalDay) {
  const { opens, closes, closed } = hoursOn(trainer, day);
  if (closed) return [];
  const free: { start_minute: number; end_minute: number }[] = [];
  let from = opens;
  // Relies on the ascending order of heldAppointments. With hours from 540 to 1260 and visits at
  // 600 and 1080 of 60 minutes each, the gaps are 540–600, 660–1080 and 1140–1260.
  for (const held of heldAppointments(trainer).filter((each) => each.day === day)) {
    if (held.start > from) free.push({ start_minute: from, end_minute: Math.min(held.start, closes) });
    // The maximum matters when visits overlap: a short one inside a long one must not pull the
    // free time back.
    from = Math.max(from, held.start + held.minutes);
  }
  return from < closes ? [...free, { start_minute: from, end_minute: closes }] : free;
}

/** Appointments that once stood on that day and now stand on another. */
function movedAway(trainer: Member, day: LocalDay) {
  const { history } = calendarOf(trainer);
  return heldAppointments(trainer).flatMap((held) => {
    // The last entry for that day gives the time at which the visit stood there before it left. A
    // visit that moved away and came back is dropped by the next line.
    const left = history.findLast((entry) => entry.appointment_id === held.id && entry.day === day);
    if (!left || held.day === day) return [];
    return [
      {
        appointment_id: held.id,
        display_name: wardName(trainer, held.ward),
        start_minute: left.start_minute,
        new_day: held.day,
        new_start_minute: held.start,
      },
    ];
  });
}

function monthOverview(trainer: Member, day: LocalDay) {
  // The first seven characters of a day are its year and month.
  const ofMonth = heldAppointments(trainer).filter((held) => held.day.startsWith(day.slice(0, 7)));
  // A Set keeps the order of insertion, so the days stay ascending. Days without a held visit are
  // absent rather than counted as 0.
  return [...new Set(ofMonth.map((held) => held.day))].map((each) => {
    const held = ofMonth.filter((appointment) => appointment.day === each);
    return {
      day: each,
      count: held.length,
      attended: held.filter(({ status }) => status === 'attended').length,
    };
  });
}

export function scheduleDay(trainer: Member, day: LocalDay) {
  // Reads the map directly, because the day's list also shows cancelled visits, which
  // heldAppointments leaves out.
  const items = [...calendarOf(trainer).appointments.values()]
    .filter((appointment) => appointment.day === day)
    .sort((a, b) => a.start - b.start)
    .map((appointment) => appointmentPayload(trainer, appointment));
  return {
    day,
    timezone: scheduleTimezone(),
    server_now: trainer.world.clock.iso(),
    hours: hoursOn(trainer, day),
    items,
    free: freeTime(trainer, day),
    moved: movedAway(trainer, day),
    month: monthOverview(trainer, day),
  };
}
