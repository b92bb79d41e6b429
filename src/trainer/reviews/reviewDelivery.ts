/*
 * Sets up the one slot through which review commands are stored, sent and sent again, shared by
 * the forms of all trainers because it lives at module level.
 */
import type { TrainerReviewCommand } from '@/coaching/clients/createTrainerReviewClient';
import type { CoachingSaveReceipt } from '@/coaching/clients/records/receipts';
import { createCommandSlot, isSameCommand } from '@/coaching/commands/createCommandSlot';
import { coachingReviews } from '@/coaching/transport/coachingClients';

/** Keeps the owner's one review that may wait for an answer, whoever the trainer. Nothing takes its place. */
export const reviewDelivery = createCommandSlot<TrainerReviewCommand, CoachingSaveReceipt>({
  key: 'coaching.review.pending.v1.',
  isWrapped: true,
  maxChars: 12_000,
  // The form relies on trainer_id to decide whether a stored command belongs to its page, and a
  // repeat relies on request_id.
  isSound: ({ request_id, trainer_id }) => typeof request_id === 'string' && typeof trainer_id === 'string',
  standsFor: isSameCommand,
  finalStatuses: [400, 403, 404, 409, 422],
  // The slot hands over the command first, while the client takes the owner first.
  send: (command, owner) => coachingReviews.save(owner, command),
  texts: {
    busy: 'Публикация уже выполняется.',
    wrongOwner: 'Аккаунт изменился. Откройте раздел заново.',
    unreadable: 'Не удалось прочитать сохранённый отзыв.',
    conflict: 'Сначала проверьте предыдущую публикацию.',
    tooLarge: 'Отзыв слишком длинный.',
  },
});
