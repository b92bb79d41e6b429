/*
 * Gives a trainer's calendar by day, the wards to book, the history of an appointment, and a way
 * to change appointments or hours. Reads share one helper that names the owner as the expected
 * user and are turned into typed records here. Changes differ: their reply is handed back unread,
 * so a resolved `save` isn't yet a confirmed one.
 */
import { isRecord, readRecord, readRecords, readText } from '@/lib/read';
import { type CoachingSend, soundReply, withQuery } from './coachingSend';
import {
  readScheduleDay,
  readScheduleHistoryEntry,
  type ScheduleDayPage,
  type ScheduleHistoryEntry,
} from './records/schedule';

interface ScheduleWardsPage {
  /** Wards who may be booked. */
  items: { user_id: string; display_name: string }[];
  /** Empty on the last page. */
  next_cursor: string;
}

/**
 * To go further back, `next_before` is passed to `history` as `before`.
 */
interface ScheduleHistoryPage {
  /** Newest first. */
  items: ScheduleHistoryEntry[];
  /** Empty when nothing is older. */
  next_before: string;
}

/**
 * What both kinds of command have in common.
 */
interface CommandEnvelope {
  request_id: string;
  base_revision: number;
  day: string;
}

export interface AppointmentCommand extends CommandEnvelope {
  appointment_id: string;
  ward_id: string;
  action: 'book' | 'move' | 'attended' | 'missed' | 'planned' | 'cancel';
  start_minute: number;
  duration_minutes: number;
  workout_id: string | null;
  workout_revision: number | null;
  link_id: string;
  consent_revision: number | null;
}

/** Of one date. */
interface HoursCommand extends CommandEnvelope {
  opens: number;
  closes: number;
  closed: boolean;
}

/**
 * `save` tells the two apart by the key `appointment_id`, whatever its value. The hours command
 * must stay without that key, or it would be sent to the appointments.
 */
export type ScheduleCommand = AppointmentCommand | HoursCommand;

/** The trainer's calendar of appointments. The owner is the trainer, and every request goes out with their token. */
export function createScheduleClient(send: CoachingSend) {
  // No body, so it goes out as a GET; the owner has to be the third argument.
  const get = (owner: string, path: string, values: Record<string, string>) =>
    send(withQuery(path, values), undefined, owner);

  return {
    async day(owner: string, day: string): Promise<ScheduleDayPage> {
      // The date must match the one requested, and both lists must be there even when they are
      // empty. A day without bookings is thus told apart from a reply that has lost them.
      return readScheduleDay(
        soundReply(
          await get(owner, 'schedule/day', { day }),
          (reply) =>
            reply.day === day &&
            Array.isArray(reply.items) &&
            Array.isArray(reply.free) &&
            isRecord(reply.hours),
          'Неверный ответ расписания.',
        ),
      );
    },

    async wards(owner: string, q = '', after = ''): Promise<ScheduleWardsPage> {
      // `next_cursor` of one page is the `after` of the next. An empty `after` or `q` is still
      // sent as a key.
      const { items, next_cursor } = readRecord(await get(owner, 'schedule/wards', { q, after }));
      return {
        items: readRecords(items).map((ward) => ({
          user_id: readText(ward.user_id),
          display_name: readText(ward.display_name),
        })),
        next_cursor: readText(next_cursor),
      };
    },

    async history(owner: string, appointmentId: string, before = ''): Promise<ScheduleHistoryPage> {
      // An empty `before` is left out altogether: `'' && …` gives the empty string, and spreading
      // that adds no keys. With "x" the query gains `before=x`.
      const values = { appointment_id: appointmentId, ...(before && { before }) };
      const { items, next_before } = readRecord(await get(owner, 'schedule/history', values));
      return {
        items: readRecords(items).map(readScheduleHistoryEntry),
        next_before: readText(next_before),
      };
    },

    /** The reply as received: whoever delivers the command judges it. */
    save: (owner: string, command: ScheduleCommand) =>
      send('appointment_id' in command ? 'schedule/appointments' : 'schedule/hours', command, owner),
  };
}
