import { type JsonRecord, readRecord, readRecords, readText, readTexts, readWholeNumber } from '@/lib/read';
import { readRevision } from './figures';

export interface CoachingExercise {
  /** "custom" for the trainer's own; `source` and `exercise_id` together name an exercise. */
  source: string;
  exercise_id: string;
  /** Of an own exercise, the revision. */
  version: number;
  name: string;
  description: string;
  muscle_groups: string[];
}

export interface ExerciseGroup {
  id: string;
  label: string;
}

export interface ExercisePage {
  items: CoachingExercise[];
  next_offset: number | null;
  /** How many matches each group holds, whichever group was asked for. */
  facets: (ExerciseGroup & { count: number })[];
  /** Only the first of the own exercises were searched. */
  truncated: boolean;
}

export function readCoachingExercise(value: unknown): CoachingExercise {
  const source = readRecord(value);
  return {
    source: readText(source.source),
    exercise_id: readText(source.exercise_id),
    version: readRevision(source.version),
    name: readText(source.name),
    description: readText(source.description),
    muscle_groups: readTexts(source.muscle_groups),
  };
}

export const readExerciseGroup = ({ id, label }: JsonRecord): ExerciseGroup => ({
  id: readText(id),
  label: readText(label),
});

export function readExercisePage(reply: JsonRecord): ExercisePage {
  return {
    items: readRecords(reply.items).map(readCoachingExercise),
    next_offset: readWholeNumber(reply.next_offset),
    facets: readRecords(reply.facets).map((facet) => ({
      ...readExerciseGroup(facet),
      count: readWholeNumber(facet.count) ?? 0,
    })),
    truncated: reply.truncated === true,
  };
}
