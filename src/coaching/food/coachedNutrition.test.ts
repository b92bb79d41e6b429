import { readWardDay } from '../clients/records/wardDay';
import { coachedNutrition } from './coachedNutrition';

const DAY = '2024-03-05';
const daily = { kcal: 2000, protein: 150, fat: 60, carbs: 220 };
const percentages = { kcal: 51.5, protein: 0, fat: null, carbs: 134.56 };
const assignment = { revision: 3, effective_day: '2024-03-01', source: 'trainer', daily };

const judge = (assigned: object, { ward = 'anna', day = DAY } = {}) =>
  coachedNutrition(
    readWardDay({
      ward_id: ward,
      day,
      assigned_nutrition: { version: 1, assignment, percentages, ...assigned },
    }),
    'anna',
    DAY,
  );

test("a sound assignment gives the trainer's targets and the service's own percentages", () => {
  expect(judge({})).toEqual({
    targets: daily,
    percentages,
    message: 'Цели тренера действуют с 01.03.2024.',
  });
});

test.each([
  ['another ward', {}, { ward: 'boris' }],
  ['another day', {}, { day: '2024-03-04' }],
  ['a later version', { version: 2 }],
  ['a start after the day', { assignment: { ...assignment, effective_day: '2024-03-06' } }],
  ['a start that no calendar has', { assignment: { ...assignment, effective_day: '2024-02-30' } }],
  ['no revision', { assignment: { ...assignment, revision: 0 } }],
  ['a target of nothing', { assignment: { ...assignment, daily: { ...daily, fat: 0 } } }],
  ['a negative percentage', { percentages: { ...percentages, fat: -1 } }],
  ['no percentages', { percentages: undefined }],
])('%s gives no targets', (_name, assigned: object, place?: { ward?: string; day?: string }) => {
  expect(judge(assigned, place)).toMatchObject({
    targets: null,
    percentages: { kcal: null },
    message: 'Назначение тренера пока недоступно. Обновите сводку.',
  });
});

test('what is not assigned yet, or not by the trainer, is said as such', () => {
  expect(judge({ assignment: null }).message).toBe('Цели тренера на этот день ещё не назначены.');
  const own = judge({ assignment: { ...assignment, source: 'self' } });
  expect(own).toMatchObject({ targets: null, message: 'Ожидается назначение целей тренером.' });
});
