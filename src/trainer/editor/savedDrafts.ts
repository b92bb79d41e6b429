import type { TrainingCommand } from '@/coaching/clients/createWorkoutClient';
import { isSameCommand } from '@/coaching/commands/createCommandSlot';
import { forgetForm, type FormPlace } from '@/coaching/commands/keptForms';
import { localToday } from '@/lib/localDay';
import { errorFields, log } from '@/lib/log';
import { parseJson, readRecord } from '@/lib/read';
import { keyValueStore } from '@/platform/keyValueStore';
import { trainingContent } from './workoutCommand';
import { readWorkoutDraft, type WorkoutDraft } from './workoutDraft';

const PREFIX = 'coaching.draft.v1.';

/** `place` is a ward or "template"; `object` is an id, and of something new the day it is for, or "new". */
export const draftKey = (owner: string, place: string, object: string, revision: number) =>
  PREFIX + [owner, place, object, revision].join('.');

/** Whether the change is what that draft was written for. Something new has no id yet: its content tells. */
export function isDraftOf(command: TrainingCommand, owner: string, key: string, draft: WorkoutDraft) {
  const isWorkout = 'workout_id' in command;
  if (!isWorkout && !('template_id' in command)) return false;
  const place = isWorkout ? command.ward_id : 'template';
  const id = isWorkout ? command.workout_id : command.template_id;
  const { base_revision: revision, title, exercises } = command;
  if (revision > 0) return key === draftKey(owner, place, id, revision);
  if (!key.startsWith(`${PREFIX}${owner}.${place}.`) || !key.endsWith('.0')) return false;
  if (isWorkout && command.day !== draft.date) return false;
  try {
    return isSameCommand({ title, exercises }, trainingContent(draft));
  } catch {
    return false;
  }
}

/** Something new has no id before it is sent, so there is one form for it. */
export const ownExerciseForm = (owner: string, id: string, revision: number): FormPlace => ({
  owner,
  object: `own exercise ${revision ? id : 'new'}`,
  revision,
});

/** Once saved, a draft that is still there would be saved again as something new. Never fails. */
export async function forgetDraftsOf(command: TrainingCommand, owner: string) {
  if ('exercise_id' in command) {
    return forgetForm(ownExerciseForm(owner, command.exercise_id, command.base_revision));
  }
  try {
    const keys = (await keyValueStore.keys()).filter((key) => key.startsWith(`${PREFIX}${owner}.`));
    const texts = await keyValueStore.getMany(keys);
    const done = keys.filter((key, at) => {
      const draft = readWorkoutDraft(readRecord(parseJson(texts[at])), localToday());
      return draft && isDraftOf(command, owner, key, draft);
    });
    await keyValueStore.removeMany(done);
  } catch (error) {
    log.warn('A saved draft stays on the phone', errorFields(error));
  }
}
