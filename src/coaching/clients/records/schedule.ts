/*
 * Rebuilds the service's schedule replies as typed records, for one day with its month and for the
 * history of an appointment. Both go through `readAppointment`, so a booking reads the same
 * wherever it appears. Nothing here throws on a bad field by its own check: minutes, counts and
 * revisions fall back to 0 and an unknown status to "planned".
 */
import { type JsonRecord, readRecord, readRecords, readText, readWholeNumber } from '@/lib/read';
import { type AppointmentStatus, appointmentStatus } from '../scheduleFormats';
import { readRevision } from './figures';

/** One booking of one ward. Times are minutes since midnight in the trainer's zone; an end may be 1440. */
export interface ScheduleAppointment {
  appointment_id: string;
  revision: number;
  ward_id: string;
  display_name: string;
  day: string;
  start_minute: number;
  /**
   * The end is not stored but follows from the start: 1380 and 60 give 1440, the midnight that
   * closes the day.
   */
  duration_minutes: number;
  /** The moment of the start, to compare with the page's `server_now`. */
  starts_at: string;
  timezone: string;
  status: AppointmentStatus;
  /** The ward's workout that belongs to it. */
  workout_id: string | null;
  /**
   * Null when the reply gives no readable revision; unlike the appointment's own `revision` it
   * doesn't become 0.
   */
  workout_revision: number | null;
  link_id: string;
}

export interface ScheduleDayPage {
  day: string;
  timezone: string;
  server_now: string;
  /**
   * The revision belongs to the hours and is separate from those of the appointments.
   */
  hours: { opens: number; closes: number; closed: boolean; revision: number };
  /** Of every status. */
  items: ScheduleAppointment[];
  free: { start_minute: number; end_minute: number }[];
  /** What stood on this day and was moved to another. */
  moved: {
    appointment_id: string;
    display_name: string;
    /**
     * The place on the day of this page, while `new_day` and `new_start_minute` say where the
     * appointment went.
     */
    start_minute: number;
    new_day: string;
    new_start_minute: number;
  }[];
  month: { day: string; count: number; attended: number }[];
}

/** An appointment as it stood after a change. */
export interface ScheduleHistoryEntry extends ScheduleAppointment {
  action: string;
  created_at: string;
}

/**
 * Lists keep the order in which the service sent them; nothing is sorted, and gaps aren't worked
 * out from the appointments.
 */
export function readScheduleDay(reply: JsonRecord): ScheduleDayPage {
  const hours = readRecord(reply.hours);
  return {
    day: readText(reply.day),
    timezone: readText(reply.timezone),
    server_now: readText(reply.server_now),
    hours: {
      opens: minutes(hours.opens),
      closes: minutes(hours.closes),
      closed: hours.closed === true,
      revision: readRevision(hours.revision),
    },
    items: readRecords(reply.items).map(readAppointment),
    free: readRecords(reply.free).map((gap) => ({
      start_minute: minutes(gap.start_minute),
      end_minute: minutes(gap.end_minute),
    })),
    moved: readRecords(reply.moved).map((move) => ({
      appointment_id: readText(move.appointment_id),
      display_name: readText(move.display_name),
      start_minute: minutes(move.start_minute),
      new_day: readText(move.new_day),
      new_start_minute: minutes(move.new_start_minute),
    })),
    month: readRecords(reply.month).map((entry) => ({
      day: readText(entry.day),
      count: readWholeNumber(entry.count) ?? 0,
      attended: readWholeNumber(entry.attended) ?? 0,
    })),
  };
}

/**
 * The entry is flat: the action and its time stand among the appointment's own fields, so the same
 * record is read twice.
 */
export const readScheduleHistoryEntry = (entry: JsonRecord): ScheduleHistoryEntry => ({
  ...readAppointment(entry),
  action: readText(entry.action),
  created_at: readText(entry.created_at),
});

/**
 * An unreadable start becomes 0 and then looks just like midnight, and an unreadable duration
 * looks like no time at all.
 */
const minutes = (value: unknown) => readWholeNumber(value) ?? 0;

/**
 * `Object.hasOwn` keeps out inherited names such as "toString", which `in` would accept. The type
 * test comes first because a key is turned into a string: the array ["planned"] would otherwise
 * pass as "planned".
 */
const isStatus = (value: unknown): value is AppointmentStatus =>
  typeof value === 'string' && Object.hasOwn(appointmentStatus, value);

/**
 * A status counts only if `appointmentStatus` has it as a key, so a new one must be added there or
 * it will read as "planned". An empty `workout_id` becomes null, while an empty `link_id` stays an
 * empty string.
 */
const readAppointment = (source: JsonRecord): ScheduleAppointment => ({
  appointment_id: readText(source.appointment_id),
  revision: readRevision(source.revision),
  ward_id: readText(source.ward_id),
  display_name: readText(source.display_name),
  day: readText(source.day),
  start_minute: minutes(source.start_minute),
  duration_minutes: minutes(source.duration_minutes),
  starts_at: readText(source.starts_at),
  timezone: readText(source.timezone),
  status: isStatus(source.status) ? source.status : 'planned',
  workout_id: readText(source.workout_id) || null,
  workout_revision: readWholeNumber(source.workout_revision),
  link_id: readText(source.link_id),
});
