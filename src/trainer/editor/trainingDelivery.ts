import type { TrainingCommand } from '@/coaching/clients/createWorkoutClient';
import type { CoachingSaveReceipt } from '@/coaching/clients/records/receipts';
import { createCommandSlot, isSameCommand } from '@/coaching/commands/createCommandSlot';
import { coachingWorkouts } from '@/coaching/transport/coachingClients';
import { forgetDraftsOf } from './savedDrafts';

/**
 * Keeps one change of a trainer's workouts, templates and exercises until the service has it or refuses it for good.
 * Nothing else is sent before.
 */
export const trainingDelivery = createCommandSlot<TrainingCommand, CoachingSaveReceipt>({
  key: 'coaching.training.pending.v1.',
  isWrapped: true,
  maxChars: 500_000,
  isSound: ({ request_id, base_revision, workout_id, template_id, exercise_id }) =>
    typeof request_id === 'string' &&
    Number.isInteger(base_revision) &&
    !!(workout_id || template_id || exercise_id),
  standsFor: isSameCommand,
  finalStatuses: [400, 403, 404, 409, 412, 422],
  outdatedBy: [403, 409, 412],
  async send(command, owner) {
    const receipt = await coachingWorkouts.save(command);
    // First of all: should the app die here, the command is sent and its draft forgotten once more.
    await forgetDraftsOf(command, owner);
    return receipt;
  },
  texts: {
    busy: 'Сохранение уже выполняется.',
    wrongOwner: 'Войдите в свой аккаунт.',
    unreadable: 'Не удалось прочитать незавершённое сохранение.',
    unread: 'Не удалось прочитать незавершённое сохранение.',
    unconfirmed: 'Повторите проверку сохранения.',
    conflict: 'Сначала проверьте предыдущее сохранение.',
    tooLarge: 'Тренировка слишком велика.',
    refusals: {
      403: 'Доступ к изменению закрыт. Обновите раздел.',
      409: 'Тренировка или упражнение изменились. Закройте редактор и обновите данные.',
    },
  },
});
