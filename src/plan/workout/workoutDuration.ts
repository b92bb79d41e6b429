/*
 * Turns a workout into a short label with its kind, intensity and length. For strength, the length
 * is summed from the items as a range in minutes: warm-up, cool-down and tasks by their target
 * text, exercises by sets, reps and rest, plus the gaps between exercises. Texts are first read as
 * plain number ranges and then converted to minutes, so the unit has to be settled before anything
 * is added.
 */
import { type JsonRecord, readLenientNumber, readRecord, readText } from '@/lib/read';
import { restText } from './workoutItems';
import { lowerText, workoutIntensityRu, workoutKindRu } from './workoutKind';

interface Range {
  min: number;
  max: number;
}

const NONE: Range = { min: 0, max: 0 };
const SECONDS_PER_REP: Range = { min: 2, max: 4 };
const SECONDS_PER_HELD_SECOND: Range = { min: 1, max: 1 };
const MINUTES_BETWEEN_EXERCISES: Range = { min: 0.75, max: 1.5 };
const DEFAULT_SETS = 3;
/** A narrower estimate is shown as one number. */
const WIDEST_SINGLE_FIGURE_MINUTES = 3;

const plus = (one: Range, other: Range) => ({ min: one.min + other.min, max: one.max + other.max });
const times = ({ min, max }: Range, factor: number) => ({ min: min * factor, max: max * factor });
const inMinutes = ({ min, max }: Range) => ({ min: min / 60, max: max / 60 });

/** "Силовая • средняя нагрузка • 35–50 мин" */
export function workoutSubtitleFromWorkout(workout: unknown, items: readonly unknown[]): string {
  const intensity = workoutIntensityRu(readRecord(workout).intensity);
  const labels = [workoutKindRu(workout), intensity, workoutMinutesLabel(workout, items)];
  return labels.filter(Boolean).join(' • ') || 'Упражнения + объяснение подходов/повторов';
}

/** A strength workout is estimated from its items; any other goes by the minutes it states. */
export function workoutMinutesLabel(workout: unknown, items: readonly unknown[]): string {
  const fields = readRecord(workout);
  const kind = lowerText(fields.kind, fields.type);
  // Zero, negative or unreadable minutes leave the stated label empty.
  const minutes = readLenientNumber(fields.minutes) ?? 0;
  const stated = minutes > 0 ? `${minutes} мин` : '';
  if (kind === 'rest') return '';
  if (['recovery', 'cardio', 'walk'].includes(kind)) return stated || '20–30 мин';
  if (kind !== 'strength') return stated;

  const estimate = estimateMinutes(items.map(readRecord));
  const low = Math.round(estimate.min);
  const high = Math.round(estimate.max);
  // The items gave less than half a minute, so the workout's own figure is used if it has one.
  if (high === 0) return stated;
  // 35 to 38 is shown as "38 мин", and 35 to 39 as "35–39 мин".
  return high - low <= WIDEST_SINGLE_FIGURE_MINUTES ? `${high} мин` : `${low}–${high} мин`;
}

/** "8–12", with any dash and in either order; else the first number in the text. */
function _numRangeFromText(value: unknown): Range | null {
  const text = readText(value).replaceAll(',', '.');
  const found = /(\d+(?:\.\d+)?)\s*[–—-]\s*(\d+(?:\.\d+)?)/.exec(text) ?? /(\d+(?:\.\d+)?)/.exec(text);
  if (!found) return null;
  // One captured number serves as both ends; "12-8" becomes 8 to 12.
  const ends = found.slice(1).map(Number);
  return { min: Math.min(...ends), max: Math.max(...ends) };
}

export function _minutesRangeFromText(value: unknown): Range {
  const text = lowerText(value);
  const range = _numRangeFromText(text) ?? NONE;
  // "60–90 сек" becomes 1 to 1.5. A number without a unit is taken as minutes.
  return /с|sec/.test(text) && !text.includes('мин') ? inMinutes(range) : range;
}

/** For a hold, such as a plank, they are seconds. */
function _avgRepsForExercise(exercise: JsonRecord): Range {
  return _numRangeFromText(exercise.reps) ?? (isHold(exercise) ? { min: 30, max: 45 } : { min: 8, max: 12 });
}

/**
 * Decides both the default reps and the pace. For a hold, the number in reps is counted as
 * seconds.
 */
function isHold({ name, pattern }: JsonRecord): boolean {
  return lowerText(name).includes('планк') || lowerText(pattern).includes('core');
}

/**
 * Items of other types add nothing. The gaps entry is always in the list, so reduce has a first
 * value even with no items, and Math.max keeps the gaps from going below zero.
 */
function estimateMinutes(items: JsonRecord[]): Range {
  const ofType = (...types: string[]) => items.filter(({ type }) => types.includes(lowerText(type)));
  const exercises = ofType('exercise');
  return [
    ...ofType('warmup', 'cooldown', 'task').map(({ target }) => _minutesRangeFromText(target)),
    ...exercises.map(exerciseMinutes),
    times(MINUTES_BETWEEN_EXERCISES, Math.max(0, exercises.length - 1)),
  ].reduce(plus);
}

/**
 * Three sets of 8–12 reps with 60–90 seconds of rest: 16–48 seconds a set make 0.8–2.4 minutes of
 * work, two rests add 2–3, in total 2.8–5.4 minutes.
 */
function exerciseMinutes(exercise: JsonRecord): Range {
  // Zero or unreadable sets become 3 and negative ones 1, so the count of rests, sets - 1, is
  // never negative.
  const sets = Math.max(1, readLenientNumber(exercise.sets) || DEFAULT_SETS);
  const reps = _avgRepsForExercise(exercise);
  const pace = isHold(exercise) ? SECONDS_PER_HELD_SECOND : SECONDS_PER_REP;
  const work = inMinutes({ min: reps.min * pace.min, max: reps.max * pace.max });
  return plus(times(work, sets), times(_minutesRangeFromText(restText(exercise.rest)), sets - 1));
}
