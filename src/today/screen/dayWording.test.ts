import { todayNutritionSummary } from '../todayNutrition';
import { focusMealOf } from './focusMeal';
import { stepsGoal } from './steps';
import { dayModeLabel, workoutSummary } from './workoutSummary';

const TODAY = '2026-03-11';
const summaryOf = (workout: unknown) => workoutSummary({ workout }, '7 000');

test.each([
  [undefined, 'Тренировочный день', 'Тренировка', []],
  [{ kind: 'Walk' }, 'Ходьба на сегодня', 'Тренировка', ['Walk']],
  [{ kind: 'rest', title: ' ' }, 'День восстановления', 'Отдых', ['rest']],
  [{ kind: 'recovery', title: 'Растяжка ' }, 'Восстановление', 'Растяжка', ['Растяжка']],
  [
    {
      kind: 'cardio',
      blocks: [
        { items: [{ name: ' ' }, { name: 'Бег', target: '10 мин' }] },
        { items: [{ name: 'Берпи', sets: 3, reps: 8, restSec: 45 }, { name: 'Заминка' }] },
      ],
    },
    'Тренировочный день',
    'Кардио',
    ['Бег — 10 мин', 'Берпи • 3x • 8 • отдых 45с'],
  ],
])('the workout %j reads "%s", "%s"', (workout, mode, title, previewLines) => {
  expect(dayModeLabel({}, { workout })).toBe(mode);
  expect(summaryOf(workout)).toMatchObject({ title, previewLines, meta: 'Ходьба · 7 000 шагов' });
});

test('a day of walking only is called so whatever the workout', () => {
  const plan = { daily_checkin_context: { training_mode: 'WALK_ONLY' } };
  expect(dayModeLabel(plan, { workout: { kind: 'rest' } })).toBe('Ходьба на сегодня');
});

test.each([
  [{ kind: 'walk', strength_focus: {} }, true],
  [{ kind: 'strength', title: 'Ходьба с весом' }, false],
  [{ name: 'Full Body A' }, true],
  [{ items: [{ type: 'exercise', exercise_name: 'Жим лёжа', rep_range: '6–8' }] }, true],
  [
    {
      items: [
        { type: 'exercise', name: 'Жим лёжа' },
        { type: 'exercise', name: 'Планка', sets: 3 },
      ],
    },
    false,
  ],
])('%j is a strength day: %s', (workout, expected) => {
  expect(summaryOf(workout).strengthDay).toBe(expected);
});

test.each([
  [{ slot: 'second_main_meal', title: 'Поздний ОБЕД' }, 'пора обедать'],
  [{ slot: 'dinner', title: 'Вечером' }, 'пора ужинать'],
  [{ slot: 'snack', title: 'Полдник' }, 'время лёгкого приёма'],
  [{ slot: 'first_main_meal' }, 'пора завтракать'],
])('the meal %j comes with "%s"', (meal, nudge) => {
  const day = { meals: [meal] };
  expect(focusMealOf({}, day, todayNutritionSummary(day, 12))).toMatchObject({ nudge });
});

test.each([
  [undefined, 10_000, '10 000'],
  [0, 10_000, '10 000'],
  ['много', 10_000, '10 000'],
  ['7500.6', 7500.6, '7 501'],
])('a steps target of %j is %d, written "%s"', (target_steps, target, targetLabel) => {
  const plan = { daily_checkin_context: { walking: { target_steps } } };
  expect(stepsGoal(plan, [], TODAY)).toEqual({ count: null, target, targetLabel });
});

test.each([
  [{ steps: 0, payload: { steps: 9 } }, 0],
  [{ steps: null, answers: { steps: '4200' } }, 4200],
  [{ daily: { steps: null } }, 0],
  [{ steps: null }, null],
  [{ steps: -1 }, null],
  [{ steps: 500, kind: 'weekly' }, null],
  [{ steps: 500, date: '2026-03-10' }, null],
])('the check-in %j gives %j steps', (fields, count) => {
  const checkin = { kind: 'daily', date: `${TODAY}T21:00:00`, ...fields };
  expect(stepsGoal({}, [checkin], TODAY).count).toBe(count);
});
