/*
 * Pins the texts, minutes, sections and yes-or-no answers that are derived from a workout. Most
 * cases are table rows that pass a loose record to one or more functions and compare the result;
 * the rows also settle which field wins when several are given.
 */
import type { JsonRecord } from '@/lib/read';
import { displayDayNumber } from './planWeekIndex';
import { _minutesRangeFromText, workoutMinutesLabel, workoutSubtitleFromWorkout } from './workoutDuration';
import { getDayWorkoutItems, workoutItemMeta, workoutSections } from './workoutItems';
import { dayActivityTabLabel, isPlannedTrainingAction, isRealTrainingWorkout } from './workoutKind';

const STRENGTH = { kind: 'strength' };
/**
 * Carries a full prescription; cases spread it and override the one field they are about.
 */
const PRESS = { type: 'exercise', sets: 3, reps: '8–12', rest: '60–90 сек' };

// The first row sets a light flag against a heavy style, and the flag wins. The rest row shows
// that its 30 minutes are left out of the text, and the last row gives the wording for a workout
// from which no label comes.
test.each<[JsonRecord, string]>([
  [
    { ...STRENGTH, is_light: 1, style: 'heavy', intensity: 'Very Easy', minutes: 45 },
    'Лёгкая силовая • лёгкий день • 45 мин',
  ],
  [{ ...STRENGTH, style: 'Heavy', intensity: ' RIR 2 ' }, 'Тяжёлая силовая • RIR 2'],
  [
    { kind: 'recovery', type: 'walk', intensity: 'medium' },
    'Восстановительная ходьба • средняя нагрузка • 20–30 мин',
  ],
  [{ kind: 'cardio', intensity: 'hard', minutes: '15' }, 'Кардио • тяжёлый день • 15 мин'],
  [{ kind: 'rest', minutes: 30 }, 'Отдых'],
  [{ kind: 'mobility' }, 'Упражнения + объяснение подходов/повторов'],
])('%j reads %p', (workout, subtitle) => {
  // No items are passed, so the 20–30 minutes of the recovery walk come neither from exercises nor
  // from the record, which names no minutes.
  expect(workoutSubtitleFromWorkout(workout, [])).toBe(subtitle);
});

test.each<[string, JsonRecord[], string]>([
  ['one exercise', [PRESS], '5 мин'],
  [
    'four exercises and a warm-up',
    [{ type: 'warmup', target: '5–10 мин' }, PRESS, PRESS, PRESS, PRESS],
    '18–36 мин',
  ],
  ['a plank, counted in seconds', [{ type: 'exercise', name: 'Планка', reps: '30–45 сек' }], '2 мин'],
  ['a rest given as a number of seconds', [{ ...PRESS, rest: 90 }], '5 мин'],
])('a strength workout of %s', (_name, items, label) => {
  // The 99 minutes must not show up in any label: for these strength workouts the estimate from
  // the items wins.
  expect(workoutMinutesLabel({ ...STRENGTH, minutes: 99 }, items)).toBe(label);
});

// Seconds are turned into minutes, so 60–90 becomes 1 to 1.5. Bounds in the wrong order are
// swapped, a decimal comma is understood, and a text without numbers gives zeros.
test.each([
  ['60-90 сек', 1, 1.5],
  ['12 — 8 мин с паузой', 8, 12],
  ['1,5', 1.5, 1.5],
  ['по желанию', 0, 0],
])('%p lasts %p to %p minutes', (text, min, max) => {
  expect(_minutesRangeFromText(text)).toEqual({ min, max });
});

// The cardio row shows that a day can be ticked off without being real training. The empty workout
// shows the reverse: it has no kind to tick off, yet nothing rules it out as training once PRESS
// is among its items.
test.each<[JsonRecord, string, boolean, boolean]>([
  [STRENGTH, 'Тренинг', true, true],
  [{ type: 'Cardio' }, 'Тренинг', true, false],
  [{ ...STRENGTH, title: 'Прогулка в парке' }, 'Ходьба', false, false],
  [{ kind: 'rest' }, 'Активность', false, false],
  [{}, 'Тренинг', false, true],
])('%j is a %p; to be ticked off: %p; real training: %p', (workout, label, isPlanned, isReal) => {
  expect(dayActivityTabLabel({ workout })).toBe(label);
  expect(isPlannedTrainingAction(workout)).toBe(isPlanned);
  expect(isRealTrainingWorkout(workout, [PRESS])).toBe(isReal);
});

// The first item fails because zero sets count as none, the second because of its type despite a
// full prescription.
test('exercises without sets, repetitions or rest are no real training', () => {
  expect(
    isRealTrainingWorkout(STRENGTH, [
      { type: 'exercise', sets: 0 },
      { ...PRESS, type: 'warmup' },
    ]),
  ).toBe(false);
});

test('blocks become sections, and a workout without any is one section', () => {
  // The second block has a blank title and keeps its items under exercises, so it tests both
  // fallbacks: the name made from its position and the other list.
  const workout = {
    blocks: [
      { name: 'Верх', items: ['a'] },
      { title: ' ', exercises: ['b'] },
    ],
  };
  expect(getDayWorkoutItems({ workout })).toEqual(['a', 'b']);
  expect(workoutSections({ workout })).toEqual([
    { key: 'block_0_верх', title: 'Верх', items: ['a'] },
    { key: 'block_1_блок 2', title: 'Блок 2', items: ['b'] },
  ]);
  expect(workoutSections({ workout: { exercises: ['c'] } })).toEqual([
    { key: 'plan', title: 'План', items: ['c'] },
  ]);
});

// In the second row the blank rest is passed over for rest_sec, whose bare number gains the unit.
test.each([
  [{ ...PRESS, hint: ' Без рывка ' }, '3×8–12 · отдых 60–90 сек · Без рывка'],
  [{ reps: 10, rest: '', rest_sec: 45 }, '10 · отдых 45 сек'],
  [{}, ''],
])('the details of %j are %p', (item, meta) => {
  expect(workoutItemMeta(item)).toBe(meta);
});

test('days count from 0 through the whole plan', () => {
  // Week 2, day 3 is 2 × 7 + 3 = 17. A negative week counts as week 0, and a day that is not a
  // number as 0.
  expect([
    displayDayNumber({ week_index: 2 }, 3),
    displayDayNumber(-1, 3),
    displayDayNumber(null, NaN),
  ]).toEqual([17, 3, 0]);
});
