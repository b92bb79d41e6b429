import type { CoachingExercise } from '@/coaching/clients/records/coachingExercise';
import type { LocalDay } from '@/lib/localDay';
import { workoutCommand } from './workoutCommand';
import { type DraftSet, emptySet, toggleExercise } from './workoutDraft';

const exercise = (id: string): CoachingExercise => ({
  source: 'catalog',
  exercise_id: id,
  version: 3,
  name: 'Присед',
  description: '',
  muscle_groups: [],
});

const rowOf = (...sets: Partial<DraftSet>[]) => ({
  exercise: exercise('squat'),
  note: '',
  sets: sets.map((set) => ({ ...emptySet(), ...set })),
});

const input = {
  owner: 'trainer',
  ward: 'ward',
  original: null,
  context: { can_assign: true, link_id: 'link', consent_revision: 4 },
  day: '2026-03-11',
  title: ' Ноги ',
  rows: [rowOf({})],
  requestId: 'request',
  workoutId: 'workout',
  cancelled: false,
};

test('what was typed becomes numbers, and what was left empty stays unknown', () => {
  const rows = [
    rowOf(
      { amount: '12', weight: '102,5', rir: '0', rest: '2,30' },
      { mode: 'seconds', amount: '86400', weight: ' ' },
    ),
  ];
  expect(workoutCommand({ ...input, rows })).toMatchObject({
    workout_id: 'workout',
    base_revision: 0,
    link_id: 'link',
    consent_revision: 4,
    title: 'Ноги',
    exercises: [
      {
        version: 3,
        sets: [
          { reps: 12, load_kg: 102.5, rir: 0, rest_seconds: 150 },
          { seconds: 86_400, load_kg: null, rir: null, rest_seconds: null },
        ],
      },
    ],
  });
});

test.each([
  ['Нет разрешения назначать тренировки.', { context: null }],
  ['Укажите дату в формате ГГГГ-ММ-ДД.', { day: '2026-02-30' as LocalDay }],
  ['Укажите название тренировки (до 160 символов).', { title: 'я'.repeat(161) }],
  ['Добавьте от 1 до 40 упражнений.', { rows: [] }],
  ['В упражнении должно быть от 1 до 50 подходов.', { rows: [rowOf()] }],
  ['Заполните: Повторы / секунды.', { rows: [rowOf({ amount: ' ' })] }],
  ['Количество повторов или секунд должно быть больше нуля.', { rows: [rowOf({ amount: '0' })] }],
  ['Проверьте поле «Повторы / секунды».', { rows: [rowOf({ amount: '12,5' })] }],
  ['Проверьте поле «Повторы / секунды».', { rows: [rowOf({ amount: '10001' })] }],
  ['Проверьте поле «Вес».', { rows: [rowOf({ weight: '-1' })] }],
  ['Проверьте поле «RIR».', { rows: [rowOf({}, { rir: '11' })] }],
  ['Отдых — не больше 60:00.', { rows: [rowOf({ rest: '61:00' })] }],
])('refuses with "%s"', (words, fields) => {
  expect(() => workoutCommand({ ...input, ...fields })).toThrow(words);
});

test('a workout takes 40 exercises, each once', () => {
  const full = Array.from({ length: 40 }, (_, at) => exercise(`e${at}`)).reduce(toggleExercise, []);
  expect(toggleExercise(full, exercise('one more'))).toBe(full);
  expect(toggleExercise(full, exercise('e7'))).toHaveLength(39);
});
