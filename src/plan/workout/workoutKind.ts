/*
 * Sorts a workout by its kind and title, and words the outcome in Russian. Kind and title are
 * lower-cased before they are compared, so the exact comparisons and the patterns without an i
 * flag rely on kindOf and titleOf.
 */
import { firstText, readRecord, readText } from '@/lib/read';

const KIND_LABELS = new Map([
  ['strength', 'Силовая'],
  ['recovery', 'Восстановление'],
  ['cardio', 'Кардио'],
  ['walk', 'Ходьба'],
  ['rest', 'Отдых'],
]);

/**
 * The first match wins. The anchors make "medium" count only as the whole text, so "medium-hard"
 * falls through to the hard label.
 */
const INTENSITY_LABELS: [RegExp, string][] = [
  [/easy/i, 'лёгкий день'],
  [/^medium$|moderate/i, 'средняя нагрузка'],
  [/hard/i, 'тяжёлый день'],
];

export const lowerText = (...values: unknown[]) => firstText(...values).toLowerCase();

/**
 * The type steps in when there is no kind, so { type: 'Cardio' } counts as "cardio".
 */
const kindOf = (workout: unknown) => lowerText(readRecord(workout).kind, readRecord(workout).type);
const titleOf = (workout: unknown) => lowerText(readRecord(workout).title, readRecord(workout).name);

/** Any other text, such as a note on repetitions in reserve, is shown as it came. */
export function workoutIntensityRu(intensity: unknown): string {
  const text = readText(intensity);
  return INTENSITY_LABELS.find(([wording]) => wording.test(text))?.[1] ?? text;
}

export function workoutKindRu(workout: unknown): string {
  const { type, style, is_light } = readRecord(workout);
  const kind = kindOf(workout);
  // Light is asked before heavy: a workout with is_light set and the style "heavy" is still a
  // light one.
  if (kind === 'strength' && (is_light || lowerText(style) === 'light')) return 'Лёгкая силовая';
  if (kind === 'strength' && lowerText(style) === 'heavy') return 'Тяжёлая силовая';
  if (kind === 'recovery' && lowerText(type) === 'mobility') return 'Восстановление / мобилити';
  if (kind === 'recovery' && lowerText(type) === 'walk') return 'Восстановительная ходьба';
  // An unlisted kind gives an empty text, which lets workoutSections fall back on its own title.
  return KIND_LABELS.get(kind) ?? '';
}

/**
 * The title can decide against the kind: a strength workout called "Прогулка в парке" counts as a
 * walk.
 */
export function isWalkOrRecoveryWorkout(workout: unknown): boolean {
  return (
    ['walk', 'rest', 'recovery', 'mobility'].includes(kindOf(workout)) ||
    /отдых|восстанов|мобилити|растяж|ходьб|прогул/.test(titleOf(workout))
  );
}

/** Whether the day can be ticked off as trained. */
export function isPlannedTrainingAction(workout: unknown): boolean {
  return kindOf(workout) !== '' && !isWalkOrRecoveryWorkout(workout);
}

/** Whether the items hold an exercise with a prescription, on a day that is not meant for recovery. */
export function isRealTrainingWorkout(workout: unknown, items: readonly unknown[]): boolean {
  // Cardio is turned away here although isPlannedTrainingAction accepts it. A workout with no kind
  // passes, and its items decide.
  if (/rest|recovery|cardio|mobility|stretch/.test(kindOf(workout))) return false;
  if (/восстанов|растяж|прогул|отдых/.test(titleOf(workout))) return false;
  return items
    .map(readRecord)
    .some(
      ({ type, sets, reps, rest, restSec }) =>
        lowerText(type) === 'exercise' && (sets || reps || rest || restSec),
    );
}

/** The button beside "Еда". */
export function dayActivityTabLabel(day: unknown): string {
  const { workout } = readRecord(day);
  // Walks have to be asked about first, since isWalkOrRecoveryWorkout matches them too and would
  // give the broader label.
  if (kindOf(workout) === 'walk' || /ходьб|прогул/.test(titleOf(workout))) return 'Ходьба';
  return isWalkOrRecoveryWorkout(workout) ? 'Активность' : 'Тренинг';
}
