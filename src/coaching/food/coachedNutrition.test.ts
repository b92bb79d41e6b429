/*
 * Checks when a trainer's assignment counts as the targets of a day and which message stands in
 * when it does not. Each case starts from one sound assignment and changes a part of it, then goes
 * through the real record reader before being judged.
 */
import { readWardDay } from '../clients/records/wardDay';
import { coachedNutrition } from './coachedNutrition';

const DAY = '2024-03-05';
const daily = { kcal: 2000, protein: 150, fat: 60, carbs: 220 };
/**
 * Nothing eaten, an unknown figure and more than 100 percent are all sound, so the base case
 * covers them together.
 */
const percentages = { kcal: 51.5, protein: 0, fat: null, carbs: 134.56 };
const assignment = { revision: 3, effective_day: '2024-03-01', source: 'trainer', daily };

/**
 * The judged owner and day stay fixed at 'anna' and DAY, so another ward or day in the record
 * creates the mismatch. Overrides are spread last, which lets an explicit undefined remove the
 * percentages.
 */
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

// Each row breaks one condition only, so a failure points to its check. The later start fails by a
// single day, 2024-03-06 against 2024-03-05, and 2024-02-30 has the right shape but is not in the
// calendar.
test.each<{ but: string; assigned?: object; place?: { ward?: string; day?: string } }>([
  { but: 'of another ward', place: { ward: 'boris' } },
  { but: 'of another day', place: { day: '2024-03-04' } },
  { but: 'of a later version', assigned: { version: 2 } },
  { but: 'that begins later', assigned: { assignment: { ...assignment, effective_day: '2024-03-06' } } },
  { but: 'of no real day', assigned: { assignment: { ...assignment, effective_day: '2024-02-30' } } },
  { but: 'without a revision', assigned: { assignment: { ...assignment, revision: 0 } } },
  { but: 'of 0 g', assigned: { assignment: { ...assignment, daily: { ...daily, fat: 0 } } } },
  { but: 'with a figure of three hundred digits', assigned: { percentages: { ...percentages, fat: 1e300 } } },
  { but: 'with less than nothing eaten', assigned: { percentages: { ...percentages, fat: -1 } } },
  { but: 'without percentages', assigned: { percentages: undefined } },
])('an assignment $but gives no targets', ({ assigned = {}, place }) => {
  expect(judge(assigned, place)).toMatchObject({
    targets: null,
    percentages: { kcal: null },
    message: 'Назначение тренера пока недоступно. Обновите сводку.',
  });
});

test('what is not assigned yet, or not by the trainer, is said as such', () => {
  // A null assignment is an answer in itself and does not count as unsound.
  expect(judge({ assignment: null }).message).toBe('Цели тренера на этот день ещё не назначены.');
  // Sound in every other respect, so only its source keeps the targets back.
  const own = judge({ assignment: { ...assignment, source: 'self' } });
  expect(own).toMatchObject({ targets: null, message: 'Ожидается назначение целей тренером.' });
});
