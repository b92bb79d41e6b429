import type { TemplateCommand, WorkoutCommand } from '@/coaching/clients/createWorkoutClient';
import type { CoachingWorkout, WorkoutAssignContext } from '@/coaching/clients/records/coachingWorkout';
import { parseRest } from '@/coaching/kit/restTime';
import { isLocalDay } from '@/lib/localDay';
import { parseTypedNumber } from '@/lib/numbers';
import { type DraftRow, type DraftSet, MOST_ROWS, MOST_SETS } from './workoutDraft';

const TITLE_LENGTH = 160;
const MOST = { reps: 10_000, seconds: 86_400, weight: 10_000, rir: 10 };

interface WorkoutInput {
  owner: string;
  ward: string;
  original: CoachingWorkout | null;
  context: WorkoutAssignContext | null;
  day: string;
  title: string;
  rows: DraftRow[];
  requestId: string;
  /** For a new workout. */
  workoutId: string;
  cancelled: boolean;
}

/** Throws with words for the trainer when something is missing or wrong. */
export function workoutCommand(input: WorkoutInput): WorkoutCommand {
  const { owner, ward, original, context, day, cancelled } = input;
  if (owner !== ward && !context?.can_assign) throw new Error('Нет разрешения назначать тренировки.');
  if (original && original.author_id !== owner) throw new Error('Редактировать может автор тренировки.');
  if (!isLocalDay(day)) throw new Error('Укажите дату в формате ГГГГ-ММ-ДД.');
  return {
    request_id: input.requestId,
    workout_id: original?.workout_id ?? input.workoutId,
    base_revision: original?.revision ?? 0,
    ward_id: ward,
    link_id: context?.link_id ?? null,
    consent_revision: context?.consent_revision ?? null,
    day,
    ...trainingContent(input),
    cancelled,
  };
}

/** What a workout and a template have in common. */
export function trainingContent({
  title,
  rows,
}: {
  title: string;
  rows: DraftRow[];
}): Pick<TemplateCommand, 'title' | 'exercises'> {
  const name = title.trim();
  if (!name || name.length > TITLE_LENGTH) {
    throw new Error('Укажите название тренировки (до 160 символов).');
  }
  if (rows.length < 1 || rows.length > MOST_ROWS) throw new Error('Добавьте от 1 до 40 упражнений.');
  return { title: name, exercises: rows.map(commandExercise) };
}

function commandExercise({ exercise: { source, exercise_id, version }, note, sets }: DraftRow) {
  if (sets.length < 1 || sets.length > MOST_SETS) {
    throw new Error('В упражнении должно быть от 1 до 50 подходов.');
  }
  return { source, exercise_id, version, note, sets: sets.map(commandSet) };
}

const readers = {
  amount({ mode, amount }: DraftSet) {
    const count = readField('Повторы / секунды', amount, MOST[mode], { whole: true, required: true });
    if (count === 0) throw new Error('Количество повторов или секунд должно быть больше нуля.');
    return count;
  },
  weight: ({ weight }: DraftSet) => readField('Вес', weight, MOST.weight),
  rir: ({ rir }: DraftSet) => readField('RIR', rir, MOST.rir, { whole: true }),
  rest: ({ rest = '' }: DraftSet) => parseRest(rest),
};

export type SetField = keyof typeof readers;

/** For the eye: the first wrong field is named when the workout is saved, but not where it stands. */
export function isSoundField(set: DraftSet, field: SetField): boolean {
  try {
    readers[field](set);
    return true;
  } catch {
    return false;
  }
}

const commandSet = (set: DraftSet) => ({
  [set.mode]: readers.amount(set),
  load_kg: readers.weight(set),
  rir: readers.rir(set),
  rest_seconds: readers.rest(set),
});

function readField(name: string, text: string, most: number, { whole = false, required = false } = {}) {
  if (!text.trim()) {
    if (required) throw new Error(`Заполните: ${name}.`);
    return null;
  }
  const value = parseTypedNumber(text);
  if (value === null || value < 0 || value > most || (whole && !Number.isInteger(value))) {
    throw new Error(`Проверьте поле «${name}».`);
  }
  return value;
}
