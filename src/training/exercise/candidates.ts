import { isRecord, type JsonRecord, readText } from '@/lib/read';
import { field, joinParts, textsOf } from '../workout/fields';
import { collectWorkoutItems, itemExerciseId, TITLE_FIELDS, type WorkoutItem } from '../workout/items';
import type { ExerciseDetail } from './exerciseDetail';

const MAX_SHOWN = 4;

export interface SubstitutionCandidate {
  /** What the service knows it by. */
  key: string;
  title: string;
  meta: string;
  /** For its own page. */
  item: WorkoutItem;
}

/** Leaves out the exercise itself and what the workout has already. */
export function shownCandidates(offered: unknown[], { item, index, workout }: ExerciseDetail) {
  const others = collectWorkoutItems(workout).filter((_, at) => at !== index);
  const taken = new Set([item, ...others].flatMap(exerciseIdentityKeys));
  return offered
    .map(readCandidate)
    .filter((candidate) => !exerciseIdentityKeys(candidate.item).some((key) => taken.has(key)))
    .slice(0, MAX_SHOWN);
}

function readCandidate(offered: unknown): SubstitutionCandidate {
  const fields: JsonRecord = isRecord(offered) ? offered : { name: readText(offered) };
  return {
    key: candidateExerciseKey(fields),
    title: substitutionTitle(fields),
    meta: substitutionMeta(fields),
    item: candidateExerciseItem(fields),
  };
}

const candidateExerciseKey = (fields: JsonRecord) =>
  field(fields, 'exercise_id', 'id', 'name', 'exercise_name');

const substitutionTitle = (fields: JsonRecord) =>
  field(fields, 'name', 'exercise_name', 'exercise_id') || 'Замена';

const substitutionMeta = (fields: JsonRecord) =>
  joinParts(field(fields, 'reason'), ...textsOf(fields.primary_muscles_ru));

function candidateExerciseItem(fields: JsonRecord): WorkoutItem {
  const title = substitutionTitle(fields);
  return { ...fields, name: title, exercise_name: title, exercise_id: itemExerciseId(fields) || title };
}

const normalizeExerciseIdentity = (text: string) =>
  text.toLowerCase().replace(/ё/g, 'е').replace(/\s+/g, ' ');

const exerciseIdentityKeys = (item: WorkoutItem) =>
  ['exercise_id', ...TITLE_FIELDS]
    .map((name) => normalizeExerciseIdentity(field(item, name)))
    .filter(Boolean);
