import { createCommandSlot } from '@/coaching/commands/createCommandSlot';
import type { CoachingRole } from '@/coaching/mode/coachingRole';
import { type RoleCommand, saveCoaching } from '@/coaching/transport/ownCoaching';
import { readRecord } from '@/lib/read';

const ACTIONS: unknown[] = ['activate', 'connect', 'close', 'disconnect'] satisfies RoleCommand['action'][];

/**
 * Keeps one change of the owner's role until the service has it or refuses it for good. What waits goes in place of
 * anything newer, so read the slot again before a new command is built.
 */
export const roleDelivery = createCommandSlot<RoleCommand, CoachingRole>({
  key: 'coaching.role.pending.v1.',
  isSound: ({ action, request_id, base_revision }) =>
    ACTIONS.includes(action) && typeof request_id === 'string' && Number.isSafeInteger(base_revision),
  finalStatuses: [400, 401, 403, 404, 409, 412, 422],
  async send(command, owner) {
    const role = await saveCoaching(command, owner);
    if (readRecord(role).user_id !== owner) throw new Error('Аккаунт ответа не совпадает.');
    return role;
  },
  texts: {
    busy: 'Действие уже отправляется.',
    unreadable: 'Не удалось прочитать сохранённое действие.',
  },
});
