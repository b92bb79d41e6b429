import type { TrainingCommand } from '@/coaching/clients/createWorkoutClient';
import type { CoachingWorkout, WorkoutTemplate } from '@/coaching/clients/records/coachingWorkout';
import { isSameCommand } from '@/coaching/commands/createCommandSlot';
import { trainingContent } from './workoutCommand';
import type { WorkoutDraft } from './workoutDraft';

interface Written {
  ward: string;
  original: CoachingWorkout | null;
  template: WorkoutTemplate | null;
  templateMode: boolean;
  draft: WorkoutDraft;
}

/**
 * Whether a waiting change is the very one that an editor holds. Only then its draft may go once the change is
 * confirmed: one that another editor left there says nothing about what is written here.
 */
export function isWrittenHere(command: TrainingCommand, written: Written): boolean {
  const { ward, original, template, templateMode, draft } = written;
  if ('workout_id' in command) {
    const isSameWorkout = original
      ? command.workout_id === original.workout_id && command.base_revision === original.revision
      : command.base_revision === 0;
    if (templateMode || command.ward_id !== ward || !isSameWorkout) return false;
    return command.cancelled || (command.day === draft.date && holdsSame(command, draft));
  }
  if (!templateMode || !('template_id' in command)) return false;
  const isSameTemplate = template?.template_id
    ? command.template_id === template.template_id
    : command.base_revision === 0;
  return isSameTemplate && holdsSame(command, draft);
}

function holdsSame({ title, exercises }: ReturnType<typeof trainingContent>, draft: WorkoutDraft) {
  try {
    return isSameCommand({ title, exercises }, trainingContent(draft));
  } catch {
    return false;
  }
}
