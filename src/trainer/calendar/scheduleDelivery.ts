/*
 * Sets up the slot through which calendar changes are sent, with the rules for what counts as a
 * sound command, a final refusal and a confirmed save. The calendar store delivers its commands
 * through it and asks it for the one still pending.
 */
import type { ScheduleCommand } from '@/coaching/clients/createScheduleClient';
import { createCommandSlot, isSameCommand } from '@/coaching/commands/createCommandSlot';
import { coachingSchedule } from '@/coaching/transport/coachingClients';
import { readRecord } from '@/lib/read';

/**
 * Also read by the calendar store, which reports any other failure, such as a 500, as an
 * unconfirmed save.
 */
export const FINAL_STATUSES = [400, 403, 404, 409, 422];

/** Each trainer's one change of their calendar that the service hasn't answered yet. */
export const scheduleDelivery = createCommandSlot<ScheduleCommand, { revision: number }>({
  key: 'coaching.schedule.pending.v1.',
  isWrapped: true,
  isBusyByOwner: true,
  maxChars: 6000,
  isSound: ({ request_id, day }) => typeof request_id === 'string' && typeof day === 'string',
  // A booking must never go out in place of another one.
  standsFor: isSameCommand,
  finalStatuses: FINAL_STATUSES,
  async send(command, owner) {
    const { revision } = readRecord(await coachingSchedule.save(owner, command));
    // An answer without a whole revision number is no confirmation, so it is thrown as a failure.
    if (!Number.isInteger(revision)) throw new Error('Не удалось подтвердить запись. Повторите проверку.');
    return { revision: Number(revision) };
  },
  texts: {
    busy: 'Запись уже сохраняется.',
    conflict: 'Сначала проверьте предыдущую запись.',
    tooLarge: 'Слишком большая запись.',
    wrongOwner: 'Аккаунт изменился. Откройте раздел заново.',
    unreadable: 'Не удалось прочитать запись.',
  },
});
