import { formatNumber } from '@/lib/numbers';
import type { Exercise } from '../exercises/exercises';
import { loadField, type Level, type StrengthExerciseId } from '../strength';
import { exerciseFacts, restFields } from './sessions';
import type { StrengthFocus, StrengthSet, WorkoutItem } from './workout';

const SETS = 3;
const USUAL_REPS = 5;
const REST = restFields(180);

/** Share of the working load, and repetitions. */
const WARMUP_STEPS = [
  [0.5, 8],
  [0.75, 4],
] as const;

/** The goal's exercise on one day: as an item of the workout, and as the strength screens read it. */
export interface StrengthTask {
  item: WorkoutItem;
  focus: StrengthFocus;
}

export const RECOVERY_FOCUS: StrengthFocus = {
  enabled: true,
  day_type: 'recovery',
  day_type_label: 'Восстановление',
  preview: { today_label: 'Сегодня без силовой' },
};

type LoadField = ReturnType<typeof loadField>;

const loadOf = (field: LoadField, kg: number) => (field ? { [field]: kg } : {});

function strengthSet(field: LoadField, kg: number, reps: number, at: number): StrengthSet {
  const loadLabel =
    kg > 0 ? `${field === 'extra_weight_kg' ? '+' : ''}${formatNumber(kg, 2)} кг` : 'свой вес';
  return {
    set_number: at + 1,
    ...loadOf(field, kg),
    reps,
    load_label: loadLabel,
    label: `${loadLabel} × ${formatNumber(reps)}`,
  };
}

function task(exercise: Exercise, reps: string, rir: string) {
  return {
    item: { ...exerciseFacts(exercise), ...REST, sets: SETS, reps, rir, source: 'strength_focus' },
    focus: {
      enabled: true,
      exercise_id: exercise.id,
      exercise_title: exercise.name,
      rest_seconds: REST.rest,
      hint_text: `${exercise.cue}.`,
      safety_text: 'Не работай до отказа. При боли остановись.',
    },
  } as const;
}

export function trainingTask(exercise: Exercise, exerciseId: StrengthExerciseId, level: Level): StrengthTask {
  const field = loadField(exerciseId);
  const kg = (field && level[field]) ?? 0;
  const reps = level.reps ?? USUAL_REPS;
  const { item, focus } = task(exercise, formatNumber(reps), '1–2');
  const warmups = kg > 0 ? WARMUP_STEPS : [];
  const lightest = exercise.gear === 'barbell' ? Math.min(20, kg) : 0;
  const warmupKg = (share: number) => Math.max(lightest, 2.5 * Math.round((kg * share) / 2.5));
  const volume = `${SETS} × ${formatNumber(reps)}`;
  return {
    item: { ...item, ...loadOf(field, kg) },
    focus: {
      ...focus,
      day_type: 'training',
      day_type_label: 'Рабочий день',
      warmup_sets: warmups.map(([share, count], at) => strengthSet(field, warmupKg(share), count, at)),
      work_sets: Array.from({ length: SETS }, (_, at) => strengthSet(field, kg, reps, at)),
      preview: {
        today_label: kg > 0 ? `${volume} по ${strengthSet(field, kg, reps, 0).load_label}` : volume,
        sets_label: `${SETS} рабочих подхода`,
        rest: REST.rest,
      },
    },
  };
}

export function assessmentTask(exercise: Exercise): StrengthTask {
  const { item, focus } = task(exercise, String(USUAL_REPS), '1–2');
  return {
    item,
    focus: {
      ...focus,
      day_type: 'assessment',
      day_type_label: 'Проверка уровня',
      preview: { today_label: 'Проверка уровня', sets_label: `${SETS} ровных подхода`, rest: REST.rest },
    },
  };
}
