import { crypto } from '@/platform/crypto';
import type { DayFeedbackRecord, FeedbackCommand } from '../clients/createFeedbackClient';
import type { FeedbackReaction } from '../clients/feedbackReactions';
import type { WorkspaceReceipt } from '../clients/records/receipts';
import { createCommandSlot } from '../commands/createCommandSlot';
import { coachingFeedback } from '../transport/coachingClients';

export interface FeedbackForm {
  reaction: FeedbackReaction;
  comment: string;
}

/** Keeps a trainer's word on each day of a ward until the service has taken or refused it. */
export const feedbackDelivery = createCommandSlot<
  FeedbackCommand,
  WorkspaceReceipt,
  [ward: string, day: string]
>({
  key: 'coaching.feedback.',
  isSound: ({ request_id, ward_id, day }, _owner, ward, ownDay) =>
    typeof request_id === 'string' && ward_id === ward && day === ownDay,
  standsFor: (waiting, given) => waiting.request_id === given.request_id,
  finalStatuses: [400, 401, 403, 409, 422],
  send: coachingFeedback.save,
  texts: { unreadable: 'Неверный черновик.', saved: 'Сохранено. Подопечный видит обратную связь.' },
});

/** Nothing of the form can take the place of what says whose day it is. */
export const feedbackCommand = (
  { context, items }: DayFeedbackRecord,
  ward: string,
  day: string,
  { reaction, comment }: FeedbackForm,
): FeedbackCommand => ({
  request_id: crypto.randomUuid(),
  ward_id: ward,
  day,
  ...context,
  base_revision: items[0]?.revision ?? 0,
  reaction,
  comment,
});
