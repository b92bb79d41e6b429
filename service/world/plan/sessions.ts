import { fnv1a } from '@/lib/hash';
import { exercisesOf, type Exercise, type Gear, type Movement } from '../exercises/exercises';
import type { PlanSettings } from './planSettings';
import type { Workout, WorkoutItem } from './workout';

interface StrengthSession {
  title: string;
  movements: Movement[];
}

export type Session = StrengthSession | 'cardio' | 'mobility';

const session = (title: string, ...movements: Movement[]) => ({ title, movements });

const FULL_A = session('Ноги и грудь', 'squat', 'chestPress', 'row', 'triceps', 'hold');
const FULL_B = session('Спина и плечи', 'hinge', 'pulldown', 'overheadPress', 'lunge', 'abs');
const FULL_C = session('Всё тело', 'squat', 'chestPress', 'pulldown', 'biceps', 'hold');
const UPPER_A = session('Грудь и спина', 'chestPress', 'row', 'pulldown', 'triceps', 'hold');
const UPPER_B = session('Верх тела', 'overheadPress', 'pulldown', 'chestPress', 'biceps', 'abs');
const LOWER_A = session('Ноги', 'squat', 'lunge', 'calves', 'abs');
const LOWER_B = session('Ноги и ягодицы', 'hinge', 'squat', 'lunge', 'hold');

/** The week's sessions in order, for one to seven training days. Four of them at most are heavy. */
const PROGRAMMES: Session[][] = [
  [FULL_C],
  [FULL_A, FULL_B],
  [FULL_A, FULL_B, FULL_C],
  [UPPER_A, LOWER_A, UPPER_B, LOWER_B],
  [UPPER_A, LOWER_A, 'cardio', UPPER_B, LOWER_B],
  [UPPER_A, LOWER_A, 'cardio', UPPER_B, LOWER_B, 'mobility'],
  [UPPER_A, LOWER_A, 'mobility', UPPER_B, LOWER_B, 'cardio', 'mobility'],
];

const GEAR: Record<PlanSettings['equipment'], Gear[]> = {
  gym: ['barbell', 'machine', 'dumbbell'],
  home_basic: ['dumbbell', 'band', 'body'],
  none: ['body'],
};

const LOAD_FACTORS = { beginner: 0.85, intermediate: 1.25, advanced: 1.55 };
const RAMP_IN_WEEKS = { none: 0, '2_4w': 1, '1_3m': 2, '3m_plus': 3 };
const SMALL_MOVEMENTS: Movement[] = ['biceps', 'triceps', 'calves', 'abs'];
const SET_SECONDS = 40;
const WARMUP_AND_COOLDOWN_MINUTES = 11;

/** By day index. */
export function weekSessions(trainingDays: number[]): Map<number, Session> {
  const programme = PROGRAMMES[trainingDays.length - 1] ?? [];
  return new Map(trainingDays.map((dayIndex, at) => [dayIndex, programme[at] ?? 'mobility']));
}

/** After a break the first weeks are lighter. */
export const rampInWeeks = (settings: PlanSettings) => RAMP_IN_WEEKS[settings.returning];

function loadKg(exercise: Exercise, settings: PlanSettings, weekIndex: number): number | undefined {
  if (exercise.loadShare === 0) return undefined;
  const strength = LOAD_FACTORS[settings.experience] * (settings.isMale ? 1 : 0.65);
  const progress = weekIndex < rampInWeeks(settings) ? 0.8 : 1 + 0.015 * Math.min(weekIndex, 12);
  const kg = exercise.loadShare * Math.min(settings.weightKg, 90) * strength * progress;
  const stepKg = exercise.gear === 'dumbbell' ? 1 : 2.5;
  return Math.max(exercise.gear === 'barbell' ? 10 : 2 * stepKg, Math.round(kg / stepKg) * stepKg);
}

export const restFields = (seconds: number) => ({ rest: `${seconds} сек`, rest_seconds: seconds });

/** What an exercise's item says whatever is prescribed. */
export function exerciseFacts(exercise: Exercise): WorkoutItem {
  const [primary, ...secondary] = exercise.muscles;
  return {
    type: 'exercise',
    exercise_id: exercise.id,
    name: exercise.name,
    measurement_type: exercise.isHold ? 'duration_seconds' : 'repetitions',
    pattern: exercise.pattern,
    primary_muscles: [primary],
    secondary_muscles: secondary,
    note: exercise.cue,
    purpose_hint: exercise.purpose,
  };
}

export function exerciseItem(exercise: Exercise, settings: PlanSettings, weekIndex: number): WorkoutItem {
  const isLight = weekIndex < rampInWeeks(settings);
  const isSmall = SMALL_MOVEMENTS.includes(exercise.movement) || exercise.loadShare < 0.1;
  const fullSets = settings.experience === 'advanced' && !isSmall ? 4 : 3;
  const item = { ...exerciseFacts(exercise), sets: isLight ? fullSets - 1 : fullSets };
  if (exercise.isHold) {
    const hold = { duration_seconds_min: 30, duration_seconds_max: 45 };
    return { ...item, ...hold, ...restFields(60), reps: '30–45', load_semantics: 'bodyweight_duration' };
  }
  const isHeavy = exercise.gear === 'barbell';
  return {
    ...item,
    ...restFields(isSmall ? 60 : isHeavy ? 120 : 90),
    reps: isSmall ? '12–15' : isHeavy ? '6–8' : '10–12',
    rir: isLight ? '3–4' : '2–3',
    weight_kg: loadKg(exercise, settings, weekIndex),
  };
}

export const isAtHand = ({ gear }: Exercise, settings: PlanSettings) =>
  GEAR[settings.equipment].includes(gear);

/** The same from week to week, so that progress shows; another one in each session of the week. */
export function pickExercise(
  movement: Movement,
  settings: PlanSettings,
  seed: string,
  turn: number,
): Exercise {
  const all = exercisesOf(movement);
  const atHand = all.filter((exercise) => isAtHand(exercise, settings));
  const options = (atHand.length > 0 ? atHand : all).slice(0, 3);
  const exercise = options[(fnv1a(seed + movement) + turn) % options.length];
  if (!exercise) throw new Error(`No exercise for ${movement}`);
  return exercise;
}

function timed(type: WorkoutItem['type'], name: string, minutes: string): WorkoutItem {
  return { type, name, target: `${minutes} мин`, minutes };
}

export function strengthWorkout(title: string, exercises: WorkoutItem[], isLight: boolean): Workout {
  const seconds = exercises.reduce(
    (sum, { sets = 0, rest_seconds: rest = 0 }) => sum + sets * (SET_SECONDS + rest),
    0,
  );
  const reserve = isLight ? '3–4' : '2–3';
  return {
    kind: 'strength',
    title,
    style: isLight ? 'light' : 'base',
    is_light: isLight,
    intensity: `RIR ${reserve}`,
    minutes: 5 * Math.round((WARMUP_AND_COOLDOWN_MINUTES + seconds / 60) / 5),
    steps: 7000,
    strategy_note: `${isLight ? 'Втягиваемся после перерыва' : 'Работаем ровно'}: в каждом подходе оставляй ${reserve} повторения в запасе.`,
    items: [
      { ...timed('warmup', 'Разминка', '5–7'), note: 'Суставы и лёгкое кардио' },
      ...exercises,
      timed('cooldown', 'Заминка: спокойная растяжка', '5'),
    ],
  };
}

export const EASY_WORKOUTS = {
  cardio: {
    kind: 'cardio',
    title: 'Кардио в ровном темпе',
    intensity: 'средняя нагрузка',
    minutes: 35,
    steps: 8000,
    strategy_note: 'Держи темп, в котором можешь говорить короткими фразами.',
    items: [
      timed('warmup', 'Разминка: спокойный шаг', '5'),
      timed('task', 'Быстрая ходьба, велосипед или эллипс', '25'),
      timed('cooldown', 'Заминка: дыхание и растяжка', '5'),
    ],
  },
  mobility: {
    kind: 'mobility',
    title: 'Подвижность и растяжка',
    intensity: 'лёгкая нагрузка',
    minutes: 20,
    steps: 8000,
    strategy_note: 'Мягкие движения помогают восстановиться между силовыми.',
    items: [
      timed('task', 'Плечи и грудной отдел', '7'),
      timed('task', 'Таз и задняя сторона бёдер', '8'),
      timed('task', 'Голеностоп и стопы', '5'),
    ],
  },
  walk: {
    kind: 'walk',
    title: 'Прогулка',
    intensity: 'лёгкая нагрузка',
    minutes: 40,
    steps: 9000,
    strategy_note: 'Спокойная ходьба добавляет движения и не мешает восстановлению.',
    items: [],
  },
  rest: {
    kind: 'rest',
    title: 'День отдыха',
    minutes: 0,
    steps: 6000,
    strategy_note: 'Сегодня важнее всего сон и обычные дела.',
    items: [],
  },
} satisfies Record<string, Workout>;
