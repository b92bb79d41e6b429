/*
 * Checks the workout rules from input to visible text: rest parsing, the order and kinds of
 * collected items, their summary lines, the advised weight, and how typed sets become a saved
 * result. The tables hold loosely written values, so each row pins down one way of reading them.
 */
import { formatExerciseResultSummary } from '../sets/exerciseResults';
import { EMPTY_DRAFT, exerciseResultPayload } from '../sets/setDrafts';
import { collectWorkoutItems, isReplaceableTrainingExercise, itemMeta, itemTitle } from './items';
import { itemRestSeconds } from './rest';
import { strengthWorkWeightLine } from './workoutTexts';

// 5 and "20 мин" (1200 seconds) show the limits of 15 and 900. Zero and a text without digits give
// null, not the default rest.
test.each([
  [90, 90],
  ['60-90 сек', 75],
  ['1,5 мин', 90],
  ['1:30', 90],
  [5, 15],
  ['20 мин', 900],
  ['0', null],
  ['вволю', null],
])('a rest of %j lasts %j seconds', (rest, seconds) => expect(itemRestSeconds({ rest })).toBe(seconds));

test('lists come before blocks, and only exercises with an id have sets', () => {
  const items = collectWorkoutItems({
    blocks: [{ type: 'Warmup', items: [{ id: 'Махи' }] }],
    warmup: [{ id: 'Круги' }],
    main: [{ id: 'Жим' }, null, { id: 'Бег', type: 'cardio' }, { id: 'Cool down' }, 'Шаги'],
  });
  expect(items.map(itemTitle)).toEqual(['Жим', 'Бег', 'Cool down', 'Шаги', 'Круги', 'Махи']);
  // "Шаги" is a bare string without an id, and "Бег" has one but is cardio. "Cool down" has an id
  // and no type, yet is left out as well.
  expect(items.filter(isReplaceableTrainingExercise).map(itemTitle)).toEqual(['Жим']);
});

test.each([
  [{ sets: 3, reps: '8-10', rir: 2, rest: 90 }, '3 x 8-10 · RIR 2 · 90 сек отдых'],
  [{ name: 'Боковая планка', sets: 2, rest: '2 мин' }, '2 x — · 2 мин отдых'],
  [
    { name: 'Планка', target: '3 х 30', duration_seconds_min: 30, duration_seconds_max: 45 },
    '3 подхода · удержание 30–45 сек · собственный вес · 60 сек отдых',
  ],
])('%j reads "%s"', (item, line) => expect(itemMeta(item)).toBe(line));

test('without planned weights the advice starts from the maximum', () => {
  expect(strengthWorkWeightLine({ estimated_1rm_kg: 102 }, [])).toContain('66,5–76,5 кг');
});

// The first row drops "/40" for its missing count but keeps a typed 0, and the numbers 1, 3, 4
// still tell the original places. Its fourth set exceeds the three planned, hence "+1 доп.". For a
// timed hold a 0 is dropped instead.
test.each([
  ['Жим', ['8.5/42.25', '/40', '0', '5/42.3'], [1, 3, 4], '9 / 0 / 5 · 42.3 кг · +1 доп.'],
  ['Жим', ['10/40', '8/42.5', '1.2.3'], [1, 2], '10 / 8 · разный вес'],
  ['Планка', ['45', '0', '40'], [1, 3], '45 / 40 сек · собственный вес'],
])('%s typed as %j keeps the sets %j', (name, typed, numbers, summary) => {
  const item = { name, sets: 3 };
  const drafts = typed.map((text) => {
    const [count = '', weight_kg = ''] = text.split('/');
    // The count goes into both fields, so the item alone decides whether it is read as repetitions
    // or seconds.
    return { ...EMPTY_DRAFT, actual_reps: count, actual_duration_seconds: count, weight_kg };
  });
  const result = exerciseResultPayload(item, 0, drafts);
  expect(result.sets.map((set) => set.set_number)).toEqual(numbers);
  expect(formatExerciseResultSummary(result, item)).toBe(summary);
});
