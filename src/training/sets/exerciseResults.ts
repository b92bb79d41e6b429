/*
 * Looks up the exercise results a plan holds for one day, puts a new result into a copy of the
 * plan, and turns a result into a short line of text. Results and workout items meet through a key
 * of exercise index and exercise id, which is built from the same list of fields on both sides.
 * withExerciseResult reads the day through activityPlanExerciseResults before it writes, so a
 * result it stores is found again by the same reader. The functions keep no state, and the plan
 * passed in is never changed in place.
 */
import { roundTo } from '@/lib/numbers';
import { firstYmd, planDayIndex, planDayYmd, todayGetWeek } from '@/lib/plan/planDay';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import {
  isRecord,
  type JsonRecord,
  readLenientNumber,
  readPath,
  readRecord,
  readRecords,
  readText,
  valuesAt,
} from '@/lib/read';
import { field, joinParts } from '../workout/fields';
import { isDurationPlank, plannedSetCount, type WorkoutItem } from '../workout/items';
import type { ExerciseResult } from './setDrafts';

export type ExerciseResultIndex = Map<string, JsonRecord>;

/**
 * Tried in this order, and the first path that holds a value is used whole; facts from several
 * paths are not merged.
 */
const FACTS_PATHS = ['training_state.completed_meta', 'training.completed_meta', 'completed_meta'];

export function activityPlanExerciseResults(plan: unknown, day: JsonRecord, dayIndex: number): JsonRecord[] {
  const facts = readRecord(readRecord(valuesAt(plan, FACTS_PATHS).find(Boolean))[dayIndex]);
  // An index comes round every week, so facts that name another date are not this day's.
  const [factsYmd, ymd] = [firstYmd(facts.ymd), planDayYmd(day)];
  // The facts are ruled out only when both dates are known and differ; if either is missing, the
  // day index alone decides. An empty list in the facts still counts as an answer, so the day's
  // own results are not consulted then.
  const ofThisDay = !factsYmd || !ymd || factsYmd === ymd ? facts.exercise_results : null;
  return readRecords(
    ofThisDay || day.exercise_results || readPath(day, 'training_log.fact.exercise_results'),
  );
}

/** The plan with that result in place of the exercise's former one; as it was when it lacks the day. */
export function withExerciseResult(plan: PlanPayload, ymd: string, result: ExerciseResult): PlanPayload {
  const state = readRecord(plan.training_state);
  const day = todayGetWeek(plan).find((planDay) => planDayYmd(planDay) === ymd);
  const dayIndex = planDayIndex(day);
  // Results are written under training_state alone, so without a record there the same plan object
  // goes back. Day index 0 is valid, hence the comparison with null.
  if (!isRecord(state.completed_meta) || dayIndex === null) return plan;

  // Read the same way as for display, so results that so far stood only in the day itself move
  // into the facts. Without that they would vanish, because facts win over the day's own results.
  const others = activityPlanExerciseResults(plan, readRecord(day), dayIndex).filter(
    (other) => activityExerciseResultKey(other) !== activityExerciseResultKey(result),
  );
  // The date is what keeps these facts from being taken for the day with the same index in another
  // week.
  const facts = { ymd, exercise_results: [...others, result] };
  return {
    ...plan,
    training_state: { ...state, completed_meta: { ...state.completed_meta, [dayIndex]: facts } },
  };
}

/**
 * Ids come before names, and the first field that is set wins. Results and items both pass through
 * here, so a change of the order changes the keys on both sides.
 */
const exerciseIdOf = (record: JsonRecord) =>
  field(
    record,
    'exercise_id',
    'reported_exercise_id',
    'id',
    'exercise_name',
    'reported_exercise_name',
    'name',
  );

/**
 * A result with index 2 and id 'squat' gives '2:squat'; one without a readable index counts as
 * index 0.
 */
function activityExerciseResultKey(result: JsonRecord): string {
  const index = readLenientNumber(result.exercise_index ?? result.reported_exercise_index) ?? 0;
  return `${index}:${exerciseIdOf(result)}`;
}

/**
 * Each result is filed under its place and id and, when it has an id or name, under that alone. Of
 * two results with the same key the later one wins.
 */
export function indexActivityExerciseResults(results: JsonRecord[]): ExerciseResultIndex {
  const index: ExerciseResultIndex = new Map();
  for (const result of results) {
    index.set(activityExerciseResultKey(result), result);
    // Without this check nameless results would share the key 'id:' and be found for every
    // nameless item.
    if (exerciseIdOf(result)) index.set(`id:${exerciseIdOf(result)}`, result);
  }
  return index;
}

/** By place and id, then by id alone: a rebuilt workout may have moved the exercise. */
export function findActivityExerciseResult(results: ExerciseResultIndex, item: WorkoutItem, index: number) {
  // A squat that moved from index 2 to 3 misses '3:squat' and is still found as 'id:squat'.
  return results.get(`${index}:${exerciseIdOf(item)}`) ?? results.get(`id:${exerciseIdOf(item)}`);
}

/** "10 / 8 / 8 · 40 кг · +1 доп."; empty when nothing was measured. */
export function formatExerciseResultSummary(result: JsonRecord | undefined, item: WorkoutItem): string {
  const sets = readRecords(result?.sets);
  const measured = isDurationPlank(item) ? holdsText(sets) : repetitionsText(sets);
  // The count stored with the result goes first, so a plan that changed later does not alter which
  // sets were extra; 0 or a missing count falls back to the item.
  const planned = readLenientNumber(result?.planned_sets) || plannedSetCount(item);
  const extra = sets.filter((set, at) => isExtra(set, at, planned)).length;
  // With nothing measured the text stays empty, even if there are extra sets.
  return measured && joinParts(measured, extra > 0 ? `+${extra} доп.` : '');
}

/**
 * An explicit scope decides; otherwise the set's number does, or its position when it has none.
 * With 3 planned sets, sets numbered 1, 2 and 4 contain one extra, although there are only three
 * of them.
 */
function isExtra(set: JsonRecord, at: number, planned: number): boolean {
  const scope = field(set, 'set_scope').toLowerCase();
  return (
    scope === 'unplanned' || (scope !== 'planned' && (readLenientNumber(set.set_number) || at + 1) > planned)
  );
}

const series = (values: unknown[]) => values.map(readText).filter(Boolean).join(' / ');

function holdsText(sets: JsonRecord[]): string {
  // A hold may have been stored as repetitions, so those stand in when the seconds are missing or
  // null.
  const seconds = series(sets.map((set) => set.actual_duration_seconds ?? set.actual_reps));
  return seconds && `${seconds} сек · собственный вес`;
}

function repetitionsText(sets: JsonRecord[]): string {
  // Weights are taken from these sets only, so a weight without repetitions is not shown.
  const done = sets.filter((set) => readText(set.actual_reps));
  const loads = done.map((set) => readLenientNumber(set.weight_kg) ?? 0).filter((kg) => kg > 0);
  // Compared as rounded texts, so 40 and 40.04 count as one weight. Sets without a weight were
  // dropped before, so 0 and 40 show as one weight as well.
  const weights = [...new Set(loads.map((kg) => `${roundTo(kg, 1)} кг`))];
  return joinParts(
    series(done.map((set) => set.actual_reps)),
    weights.length > 1 ? 'разный вес' : (weights[0] ?? ''),
  );
}
