import type { ReportCommand } from '../clients/createWorkspaceClient';
import type { WorkspaceReceipt } from '../clients/records/receipts';
import { createCommandSlot } from '../commands/createCommandSlot';
import { coachingWorkspace } from '../transport/coachingClients';

/** Keeps one report of each member until the service has taken it, or refused it with 409 or 422. */
export function reportDelivery(post: (command: ReportCommand) => Promise<WorkspaceReceipt>) {
  const slot = createCommandSlot<ReportCommand, WorkspaceReceipt>({
    key: 'coaching.report.pending.v1.',
    isSound: ({ kind, ward_id, request_id }, ward) =>
      kind === 'report' && ward_id === ward && typeof request_id === 'string',
    standsFor: (waiting, given) => waiting.workout_id === given.workout_id,
    finalStatuses: [409, 422],
    send: post,
    texts: {
      busy: 'Отчёт уже отправляется.',
      wrongOwner: 'Войдите в свой аккаунт.',
      unreadable: 'Некорректный сохранённый отчёт.',
      conflict: 'Сначала подтвердите предыдущий отчёт.',
    },
  });

  return {
    slot,
    pending: (ward: string) => slot.pending(ward),

    /** Another report of the same workout may be waiting, and then goes in place of the given one. */
    async deliver(ward: string, given: ReportCommand) {
      if (given.ward_id !== ward) throw new Error('Отчёт принадлежит другому аккаунту.');
      const { reply: receipt, command } = await slot.deliver(ward, given);
      return { receipt, command };
    },
  };
}

export const nativeReportDelivery = reportDelivery(coachingWorkspace.save);
