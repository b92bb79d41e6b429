/*
 * Converts between stored exercise results and the texts in the input fields, in both directions.
 * What is typed stays text while it is edited, and exerciseResultPayload parses it into numbers. A
 * draft has no number of its own: its position in the array is its identity, and position 0
 * becomes set 1. isDurationPlank decides in both directions whether a set is measured in seconds
 * or in repetitions and weight.
 */
import { type JsonRecord, readLenientNumber, readRecords, readText } from '@/lib/read';
import { field } from '../workout/fields';
import {
  isDurationPlank,
  itemExerciseId,
  itemTitle,
  plannedSetCount,
  type WorkoutItem,
} from '../workout/items';

export const MAX_SET_DRAFTS = 50;
const MAX_TYPED_LENGTH = 6;

/** One set as it was typed. */
export type SetDraft = { actual_reps: string; weight_kg: string; actual_duration_seconds: string };

/**
 * This one object fills every empty place in a list of drafts, so a draft must be replaced by a
 * copy and never changed in place.
 */
export const EMPTY_DRAFT: SetDraft = { actual_reps: '', weight_kg: '', actual_duration_seconds: '' };

/**
 * A typed "0" counts as filled; only empty texts do not.
 */
export const isFilled = (drafts: SetDraft[]) =>
  drafts.some((draft) => Object.values(draft).some((typed) => typed !== ''));

export type ExerciseResult = ReturnType<typeof exerciseResultPayload>;

/**
 * The comma is turned into a point before the other characters go: "12,5 кг" becomes "12.5",
 * whereas the reverse order would give "125".
 */
export const cleanNumberText = (typed: unknown) =>
  readText(typed)
    .replace(',', '.')
    .replace(/[^\d.]/g, '')
    .slice(0, MAX_TYPED_LENGTH);

const setDraftsForItem = (count: number) => Array.from({ length: count }, () => EMPTY_DRAFT);

/** Without a result, as many empty drafts as sets are planned. */
export function draftsFromExerciseResult(result: JsonRecord | undefined, item: WorkoutItem): SetDraft[] {
  const stored = readRecords(result?.sets).map((set) =>
    isDurationPlank(item)
      ? { ...EMPTY_DRAFT, actual_duration_seconds: readText(set.actual_duration_seconds ?? set.actual_reps) }
      : { ...EMPTY_DRAFT, actual_reps: readText(set.actual_reps), weight_kg: readText(set.weight_kg) },
  );
  // With 3 planned sets and 1 stored, two empty drafts follow. With more stored than planned the
  // length is negative, which Array.from treats as 0, so the extra sets stay.
  return [...stored, ...setDraftsForItem(plannedSetCount(item) - stored.length)].slice(0, MAX_SET_DRAFTS);
}

/** Sets keep the numbers of their drafts, so an empty one in the middle leaves a gap. */
export function exerciseResultPayload(item: WorkoutItem, index: number, drafts: SetDraft[]) {
  const isPlank = isDurationPlank(item);
  // A set is kept only when it has repetitions or, for a plank, seconds. A weight typed ahead is
  // therefore left out until its repetitions follow.
  return {
    exercise_index: index,
    exercise_instance_id: field(item, 'exercise_instance_id') || undefined,
    exercise_id: itemExerciseId(item),
    exercise_name: itemTitle(item),
    planned_sets: plannedSetCount(item),
    planned_reps: field(item, 'reps', 'rep_range', 'target'),
    target_rir: field(item, 'rir', 'target_rir', 'target'),
    measurement_type: isPlank ? 'duration_seconds' : 'repetitions',
    sets: drafts
      .map((draft, at) => ({ set_number: at + 1, ...measuresOf(draft, isPlank) }))
      .filter((set) => (set.actual_reps ?? set.actual_duration_seconds) !== null),
  };
}

function measuresOf(draft: SetDraft, isPlank: boolean) {
  // Cleaned again here because drafts made from a stored result have not been through
  // cleanNumberText.
  const typed = (name: keyof SetDraft) => readLenientNumber(cleanNumberText(draft[name]));
  const [reps, seconds] = [typed('actual_reps'), typed('actual_duration_seconds')];
  // Zero repetitions are kept as a result, while zero seconds or a zero weight become null.
  // Repetitions and seconds are rounded, the weight is not.
  return {
    actual_reps: isPlank || reps === null ? null : Math.round(reps),
    actual_duration_seconds: isPlank && seconds ? Math.round(seconds) : null,
    weight_kg: isPlank ? null : typed('weight_kg') || null,
  };
}
