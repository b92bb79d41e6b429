import { createCommandSlot } from '@/coaching/commands/createCommandSlot';
import { localDay } from '@/coaching/kit/monthDays';
import type { CoachingRole } from '@/coaching/mode/coachingRole';
import { coachingWorkspace } from '@/coaching/transport/coachingClients';
import { removeCoachingWard, type WardTerminationCommand } from '@/coaching/transport/ownCoaching';
import { readRecord, readText } from '@/lib/read';
import { crypto } from '@/platform/crypto';
import { keyValueStore } from '@/platform/keyValueStore';

const KEY = 'coaching.end.pending.v1.';
export const REASON_LENGTH = 500;
const SHORTEST_REASON = 3;

export const isReason = (text: string) => text.trim().length >= SHORTEST_REASON;

export const wardTerminationDelivery = createCommandSlot<
  WardTerminationCommand,
  CoachingRole,
  [ward: string]
>({
  key: KEY,
  maxChars: 2000,
  isSound: ({ action, request_id, base_revision, reason }) =>
    action === 'disconnect' &&
    typeof request_id === 'string' &&
    Number.isSafeInteger(base_revision) &&
    Number(base_revision) >= 0 &&
    isReason(readText(reason)) &&
    readText(reason).length <= REASON_LENGTH,
  finalStatuses: [400, 401, 403, 404, 409, 412, 422],
  async send(command, owner, ward) {
    const role = await removeCoachingWard(ward, command, owner);
    if (readRecord(role).user_id !== owner || !Number.isInteger(role.revision)) {
      throw new Error('Результат не подтверждён. Повторите тот же запрос.');
    }
    return role;
  },
  texts: {
    busy: 'Подтверждение уже выполняется.',
    unreadable: 'Некорректное сохранённое действие.',
    unread: 'Не удалось прочитать предыдущее действие. Переоткройте профиль.',
    unconfirmed: 'Результат не подтверждён.',
  },
});

export const terminationCommand = (revision: number, reason: string): WardTerminationCommand => ({
  action: 'disconnect',
  request_id: crypto.randomUuid(),
  base_revision: revision,
  reason: reason.trim(),
});

/**
 * After a lost answer the ward may have left the roster, where nobody can check the end any more. Should they come back
 * one day, it would stand in the way of another.
 */
export async function forgetSettledEnds(owner: string) {
  const start = `${KEY}${owner}.`;
  const keys = (await keyValueStore.keys()).filter((key) => key.startsWith(start));
  for (const key of keys) {
    const isOver = await coachingWorkspace.detail(key.slice(start.length), localDay(), owner).then(
      () => false,
      (error: unknown) => [403, 404].includes(Number(readRecord(error).status)),
    );
    if (isOver) await keyValueStore.remove(key);
  }
}
