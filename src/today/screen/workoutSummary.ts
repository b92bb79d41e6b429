/*
 * Turns a loosely typed plan day into the short texts of a workout card and a label for the kind
 * of day. Fields are read through tolerant readers, and each text has a fallback, so a day without
 * a workout still yields a title and a meta line. Whether it is a strength day is judged from the
 * wording first and from the exercises last.
 */
import { firstText, isRecord, type JsonRecord, readPath, readRecord, readText } from '@/lib/read';
import { workoutItemsFromDay } from '../todayTraining';

const TITLES = new Map([
  ['rest', 'Отдых'],
  ['recovery', 'Восстановление'],
  ['cardio', 'Кардио'],
]);

const MODES = new Map([
  ['walk', 'Ходьба на сегодня'],
  ['rest', 'День восстановления'],
  ['recovery', 'Восстановление'],
]);

/**
 * Stems, not whole words, so that Russian endings match; the text is put into lower case before
 * the test.
 */
const EASY_DAY = /walk|ходьб|rest|recovery|отдых|восстанов/;
const STRENGTH_DAY = /strength|силов|full body/;
const STRENGTH_EXERCISE =
  /жим|тяга|присед|выпад|подтяг|отжим|сгибан|разгибан|гантел|штанг|тренаж|блок|кроссовер|pallof/;

export interface WorkoutSummary {
  title: string;
  meta: string;
  previewLines: string[];
  strengthDay: boolean;
}

const workoutOf = (day: unknown) => readRecord(readRecord(day).workout);
const kindOf = (day: unknown) => readText(workoutOf(day).kind).toLowerCase();

export function workoutSummary(day: unknown, stepsTargetLabel: string): WorkoutSummary {
  return {
    title: workoutTitleFromDay(day),
    meta: firstText(workoutOf(day).intensity, `Ходьба · ${stepsTargetLabel} шагов`),
    previewLines: workoutPreviewLines(day).slice(0, 2),
    strengthDay: isStrengthWorkoutDay(day),
  };
}

export function dayModeLabel(plan: unknown, day: unknown): string {
  const walksOnly =
    readText(readPath(plan, 'daily_checkin_context.training_mode')).toLowerCase() === 'walk_only';
  // A walk-only plan overrides the kind of the day, so even a rest day is then labelled «Ходьба на
  // сегодня».
  return MODES.get(walksOnly ? 'walk' : kindOf(day)) ?? 'Тренировочный день';
}

function workoutTitleFromDay(day: unknown): string {
  return firstText(workoutOf(day).title, TITLES.get(kindOf(day)), 'Тренировка');
}

function workoutPreviewLines(day: unknown): string[] {
  const { title, kind } = workoutOf(day);
  const lines = workoutItemsFromDay(day).map(itemLine).filter(Boolean);
  // With no usable item the title, or else the kind, is the single line; with neither the list is
  // empty.
  return lines.length > 0 ? lines : [firstText(title, kind)].filter(Boolean);
}

function itemLine({ type, name, sets, reps, rest, target }: JsonRecord): string {
  // Empty parts are dropped before joining, so no separator is left dangling: a name and 3 sets
  // without reps or rest give «name • 3x».
  const join = (parts: unknown[], between: string) =>
    parts.filter(Boolean).map(readText).filter(Boolean).join(between);
  return type === 'exercise'
    ? join([name, sets && `${sets}x`, reps, rest && `отдых ${rest}`], ' • ')
    : join([name, target && `— ${target}`], ' ');
}

function isStrengthWorkoutDay(day: unknown): boolean {
  const { strength_focus, kind, type, title, name } = workoutOf(day);
  // A strength_focus record settles the matter before any wording is looked at.
  if (isRecord(strength_focus)) return true;
  const wording = `${firstText(kind, type)} ${firstText(title, name)}`.toLowerCase();
  // Must come before the strength test: a day of kind "recovery" titled «Силовая» is not a
  // strength day.
  if (EASY_DAY.test(wording)) return false;
  return STRENGTH_DAY.test(wording) || workoutItemsFromDay(day).some(isStrengthExercise);
}

function isStrengthExercise({
  type,
  sets,
  reps,
  rep_range,
  name,
  title,
  exercise_name,
}: JsonRecord): boolean {
  return (
    type === 'exercise' &&
    Boolean(sets || reps || rep_range) &&
    STRENGTH_EXERCISE.test(firstText(name, title, exercise_name).toLowerCase())
  );
}
