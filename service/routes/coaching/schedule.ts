import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { revision, text, ymd } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { accessWith, refuseOtherConsent, refuseStale } from '../../world/coaching/access';
import { consentOf, isInForce, linksOfTrainer, newRevision } from '../../world/coaching/links';
import {
  appointmentPayload,
  calendarOf,
  changeAppointment,
  DAY_MINUTES,
  heldAppointments,
  hoursOn,
  instantOf,
  scheduleDay,
  wardName,
  type Appointment,
} from '../../world/coaching/schedule';
import { workoutsOf } from '../../world/coaching/workouts';
import type { Member } from '../../world/member';
import { applyOnce, coachingRoutes, folded, requestId } from './coachingRoutes';

const PAGE = 20;

const appointmentSchema = z.strictObject({
  request_id: requestId,
  appointment_id: text,
  base_revision: revision,
  ward_id: text,
  action: z.enum(['book', 'move', 'attended', 'missed', 'planned', 'cancel']),
  day: ymd,
  start_minute: z.int(),
  duration_minutes: z.int(),
  workout_id: text.nullable(),
  workout_revision: revision.nullable(),
  link_id: text,
  consent_revision: revision.nullable(),
});

type Command = z.output<typeof appointmentSchema>;

/** The trainer reads a text of their own for each of these codes. */
const conflict = (what: string) => refusal(409, `coaching_schedule_${what}`);

function refuseUnfitTime(trainer: Member, { day, start_minute: start, duration_minutes: minutes }: Command) {
  const end = start + minutes;
  if (minutes < 15 || minutes > 360 || start < 0 || end > DAY_MINUTES) {
    throw refusal(422, 'coaching_schedule_time_invalid');
  }
  const { opens, closes, closed } = hoursOn(trainer, day);
  if (closed || start < opens || end > closes) throw conflict('outside_hours');
  if (instantOf(day, start).getTime() < trainer.world.clock.now()) throw conflict('past');
}

function refuseClash(trainer: Member, ward: Member, command: Command) {
  const others = heldAppointments(trainer).filter(({ id }) => id !== command.appointment_id);
  const end = command.start_minute + command.duration_minutes;
  const overlaps = others.some(
    (other) =>
      other.ward === ward &&
      other.day === command.day &&
      other.start < end &&
      command.start_minute < other.start + other.minutes,
  );
  if (overlaps) throw conflict('ward_overlap');
  if (command.workout_id && others.some(({ workoutId }) => workoutId === command.workout_id)) {
    throw conflict('workout_already_booked');
  }
}

/** The linked workout comes along to the new day. */
function takeWorkoutAlong(ward: Member, command: Command) {
  if (!command.workout_id) return;
  const workout = workoutsOf(ward).get(command.workout_id);
  refuseStale(command.workout_revision, workout?.revision);
  if (!workout || workout.day === command.day) return;
  if (workout.report) throw conflict('workout_reported');
  Object.assign(workout, { day: command.day, revision: newRevision(ward) });
}

function place(trainer: Member, command: Command, existing?: Appointment) {
  const access = accessWith(trainer, command.ward_id, 'training.assign');
  refuseOtherConsent(access, command);
  const { ward } = access;
  if (existing && existing.ward !== ward) refuseStale(command.ward_id, existing.ward.userId);
  if (existing && existing.status !== 'planned') throw conflict('attendance_locked');
  refuseUnfitTime(trainer, command);
  refuseClash(trainer, ward, command);
  takeWorkoutAlong(ward, command);
  const appointment: Appointment = {
    id: command.appointment_id,
    revision: 0,
    ward,
    linkId: command.link_id,
    day: command.day,
    start: command.start_minute,
    minutes: command.duration_minutes,
    status: 'planned',
    workoutId: command.workout_id,
  };
  changeAppointment(trainer, appointment, existing ? 'move' : 'book');
  return appointment.revision;
}

function mark(trainer: Member, action: 'attended' | 'missed' | 'planned' | 'cancel', existing: Appointment) {
  if (existing.status === 'cancelled') throw refusal(409, 'coaching_revision_conflict');
  const hasBegun = instantOf(existing.day, existing.start).getTime() <= trainer.world.clock.now();
  if (!hasBegun && (action === 'attended' || action === 'missed')) throw conflict('attendance_future');
  if (action === 'cancel' && existing.status !== 'planned') throw conflict('attendance_locked');
  existing.status = action === 'cancel' ? 'cancelled' : action;
  changeAppointment(trainer, existing, action);
  return existing.revision;
}

function carryOut(trainer: Member, command: Command): number {
  const existing = calendarOf(trainer).appointments.get(command.appointment_id);
  refuseStale(command.base_revision, existing?.revision ?? 0);
  const { action } = command;
  if (action === 'book' || action === 'move') {
    if ((action === 'move') !== Boolean(existing)) throw refusal(409, 'coaching_revision_conflict');
    return place(trainer, command, existing);
  }
  if (!existing) throw refusal(409, 'coaching_revision_conflict');
  return mark(trainer, action, existing);
}

const readDay = route('GET /coaching/schedule/day', { query: { day: ymd } }, ({ member, query }) =>
  scheduleDay(member, query.day),
);

const listWards = route(
  'GET /coaching/schedule/wards',
  { query: { q: z.string(), after: z.string().regex(/^\d*$/) } },
  ({ member, query }) => {
    const asked = folded(query.q.trim());
    const wards = linksOfTrainer(member)
      .filter((link) => isInForce(link) && consentOf(link.ward).scopes.includes('training.assign'))
      .map(({ ward }) => ({ user_id: ward.userId, display_name: wardName(member, ward) }))
      .filter(({ display_name: name }) => folded(name).includes(asked));
    const end = Number(query.after) + PAGE;
    return { items: wards.slice(end - PAGE, end), next_cursor: end < wards.length ? String(end) : null };
  },
);

const readHistory = route(
  'GET /coaching/schedule/history',
  { query: { appointment_id: text, before: z.string().regex(/^\d+$/).optional() } },
  ({ member, query }) => {
    const entries = calendarOf(member)
      .history.filter(({ appointment_id: id }) => id === query.appointment_id)
      .reverse();
    const start = Number(query.before ?? 0);
    const end = start + PAGE;
    return { items: entries.slice(start, end), next_before: end < entries.length ? String(end) : null };
  },
);

const changeBooking = route(
  'POST /coaching/schedule/appointments',
  { body: appointmentSchema },
  ({ member, body }) => applyOnce(member, body, () => ({ revision: carryOut(member, body) })),
);

const changeHours = route(
  'POST /coaching/schedule/hours',
  {
    body: z.strictObject({
      request_id: requestId,
      base_revision: revision,
      day: ymd,
      opens: z.int(),
      closes: z.int(),
      closed: z.boolean(),
    }),
  },
  ({ member, body }) =>
    applyOnce(member, body, () => {
      const { day, opens, closes, closed } = body;
      refuseStale(body.base_revision, hoursOn(member, day).revision);
      if (!closed && (opens < 0 || opens >= closes || closes > DAY_MINUTES)) {
        throw refusal(422, 'coaching_schedule_hours_invalid');
      }
      const isOutside = heldAppointments(member).some(
        (held) => held.day === day && (closed || held.start < opens || held.start + held.minutes > closes),
      );
      if (isOutside) throw conflict('hours_has_bookings');
      const hours = { opens, closes, closed, revision: newRevision(member) };
      calendarOf(member).hours.set(day, hours);
      return { revision: hours.revision };
    }),
);

export const coachingScheduleArea: Area = {
  routes: coachingRoutes([readDay, listWards, readHistory, changeBooking, changeHours]),
  describe: (member) => ({
    appointments: heldAppointments(member).map((held) => appointmentPayload(member, held)),
  }),
};
