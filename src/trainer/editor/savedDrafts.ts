import type { TrainingCommand } from '@/coaching/clients/createWorkoutClient';
import { isSameCommand } from '@/coaching/commands/createCommandSlot';
import { forgetSaved, type FormPlace } from '@/coaching/commands/keptForms';
import { typedTexts } from '@/coaching/commands/typedForms';
import { isLocalDay, localToday } from '@/lib/localDay';
import { errorFields, log } from '@/lib/log';
import { parseJson, readRecord } from '@/lib/read';
import { keyValueStore } from '@/platform/keyValueStore';
import { trainingContent } from './workoutCommand';
import { isBlank, readWorkoutDraft, type WorkoutDraft } from './workoutDraft';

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
  onDisk: typedTexts,
});

/** Once saved, a draft that is still there would be saved again as something new. Never fails. */
export async function forgetDraftsOf(command: TrainingCommand, owner: string) {
  if ('exercise_id' in command) {
    return forgetSaved(ownExerciseForm(owner, command.exercise_id, command.base_revision));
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

function partsOf(key: string) {
  const [revision = '', object = '', ...place] = key.split('.').reverse();
  return { place: place.join(), object, revision: Number(revision) };
}

/** The draft and what was written for earlier revisions of the same thing. */
export async function forgetDraft(key: string): Promise<void> {
  const { place, object, revision } = partsOf(key);
  const earlier = (await keyValueStore.keys()).filter((stored) => {
    const other = partsOf(stored);
    return other.place === place && other.object === object && other.revision < revision;
  });
  await keyValueStore.removeMany([key, ...earlier]);
}

export interface EarlierDraft {
  key: string;
  value: WorkoutDraft;
}

/**
 * What no editor would open with any more: the workout has got another revision meanwhile, as it does when its
 * appointment is moved, or the day has passed that a new one was begun for. Null when it says no more than the present
 * draft.
 */
export async function findEarlierDraft(key: string, present: WorkoutDraft): Promise<EarlierDraft | null> {
  const { place, object, revision } = partsOf(key);
  const isOutOfReach = (stored: string) => {
    const other = partsOf(stored);
    if (other.place !== place) return false;
    if (revision > 0) return other.object === object && other.revision < revision;
    return isLocalDay(object) && isLocalDay(other.object) && other.object < localToday();
  };
  const keys = (await keyValueStore.keys()).filter(isOutOfReach).sort(latestFirst);
  const texts = await keyValueStore.getMany(keys);
  const says = contentText(present);
  for (const [at, earlier] of keys.entries()) {
    const value = readWorkoutDraft(readRecord(parseJson(texts[at])), present.date);
    if (value && !isBlank(value) && contentText(value) !== says) return { key: earlier, value };
  }
  return null;
}

function latestFirst(one: string, other: string): number {
  const [a, b] = [partsOf(one), partsOf(other)];
  return b.revision - a.revision || b.object.localeCompare(a.object);
}

/** A workout that can't be saved yet has a content too. */
function contentText(draft: WorkoutDraft): string {
  try {
    return JSON.stringify(trainingContent(draft));
  } catch {
    return JSON.stringify([draft.title, draft.rows]);
  }
}
