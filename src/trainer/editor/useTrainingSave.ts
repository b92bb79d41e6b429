import type { TrainingCommand } from '@/coaching/clients/createWorkoutClient';
import { useQueuedCommand } from '@/coaching/commands/useQueuedCommand';
import { trainingDelivery } from './trainingDelivery';

/** One screen part's way to save. All of them share the one change that may wait for an answer. */
export function useTrainingSave(owner: string) {
  const { submit, message, ...save } = useQueuedCommand(owner, trainingDelivery);
  return {
    ...save,
    message: save.busy ? 'Сохраняем…' : message,
    /** True once confirmed, for a screen part that is still there. */
    submit: async (command: TrainingCommand) => (await submit(command)) !== null,
  };
}
