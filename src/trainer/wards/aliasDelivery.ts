import type { AliasCommand } from '@/coaching/clients/createWorkspaceClient';
import type { WorkspaceReceipt } from '@/coaching/clients/records/receipts';
import type { WardDayDetail } from '@/coaching/clients/records/wardDay';
import { createCommandSlot } from '@/coaching/commands/createCommandSlot';
import { coachingWorkspace } from '@/coaching/transport/coachingClients';
import { crypto } from '@/platform/crypto';

export const aliasDelivery = createCommandSlot<AliasCommand, WorkspaceReceipt, [ward: string]>({
  key: 'coaching.alias.pending.v1.',
  isSound: ({ kind, ward_id, request_id, base_revision }, _owner, ward) =>
    kind === 'alias' &&
    ward_id === ward &&
    typeof request_id === 'string' &&
    Number.isSafeInteger(base_revision),
  finalStatuses: [400, 401, 403, 404, 409, 412, 422],
  send: (command) => coachingWorkspace.save(command),
  texts: {
    busy: 'Сохранение уже выполняется.',
    unreadable: 'Не удалось прочитать сохранённое действие.',
    unread: 'Не удалось прочитать незавершённое сохранение.',
    unconfirmed: 'Не удалось подтвердить сохранение.',
  },
});

export const aliasCommand = (
  { ward_id, alias_revision, access }: WardDayDetail,
  { alias, icon }: { alias: string; icon: string },
): AliasCommand => ({
  kind: 'alias',
  request_id: crypto.randomUuid(),
  ward_id,
  base_revision: alias_revision,
  link_id: access.link_id,
  alias: alias.trim(),
  icon,
});
