import type { TrainingCommand } from '@/coaching/clients/createWorkoutClient';
import { isSameCommand } from '@/coaching/commands/createCommandSlot';
import { localToday } from '@/lib/localDay';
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

/** Once saved, a draft that is still there would be saved again as something new. Never fails. */
export async function forgetDraftsOf(command: TrainingCommand, owner: string) {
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

const revisionOf = (key: string) => Number(key.slice(key.lastIndexOf('.') + 1));

/** Of drafts for earlier revisions of the same thing, the latest first. What is new has none. */
export async function earlierDraftKeys(key: string): Promise<string[]> {
  const thing = key.slice(0, key.lastIndexOf('.') + 1);
  const isEarlier = (other: string) =>
    other.startsWith(thing) && revisionOf(other) > 0 && revisionOf(other) < revisionOf(key);
  return (await keyValueStore.keys())
    .filter(isEarlier)
    .sort((one, other) => revisionOf(other) - revisionOf(one));
}

/**
 * What was being written when the workout changed otherwise, as it does when its appointment is moved. Null when it
 * says no more than the present draft.
 */
export async function readEarlierDraft(key: string, present: WorkoutDraft): Promise<WorkoutDraft | null> {
  const texts = await keyValueStore.getMany(await earlierDraftKeys(key));
  const drafts = texts.map((text) => readWorkoutDraft(readRecord(parseJson(text)), present.date));
  const says = contentText(present);
  return drafts.find((draft) => draft && !isBlank(draft) && contentText(draft) !== says) ?? null;
}

/** A workout that can't be saved yet has a content too. */
function contentText(draft: WorkoutDraft): string {
  try {
    return JSON.stringify(trainingContent(draft));
  } catch {
    return JSON.stringify([draft.title, draft.rows]);
  }
}
