import type { DayRow } from '../../state/planTabState';
import { activityWindowOf } from './activityWindow';

const SQUAT = { type: 'exercise', name: 'Присед', sets: 3, reps: '8–10' };
const LEGS = { kind: 'strength', title: 'Ноги', steps: '8000', items: [SQUAT, { ...SQUAT, name: 'Выпад' }] };

const rowsOf = (day: DayRow) => activityWindowOf(day).rows.map(({ title, value }) => `${title}: ${value}`);

test.each([
  ['strength', LEGS, ['Ходьба: 8000 шагов', 'Силовая: Ноги', 'Силовая: по плану', 'Присед: 3×8–10']],
  [
    'a strength goal after a warm-up block',
    {
      kind: 'strength',
      style: 'heavy',
      strength_focus: { exercise_title: 'Жим' },
      blocks: [{ items: [{ type: 'warmup', name: 'Разминка' }] }, { items: [SQUAT] }],
    },
    ['Ходьба: по режиму', 'Силовая: Жим', 'Тяжёлая силовая: лёгкий день', 'Разминка: детали'],
  ],
  ['a walk', { kind: 'walk', activity: { steps: 6999.6 } }, ['Ходьба: 7000 шагов', 'Ходьба: лёгкий день']],
  ['no workout', undefined, ['Ходьба: по режиму', 'Тренинг: лёгкий день']],
])('the rows of a day with %s', (_, workout, rows) => {
  expect(rowsOf({ workout })).toEqual(rows);
});

test.each([
  [{ future_training_unavailable: true }, 'Открыть'],
  [{ scheduled_next_week: true }, 'План следующей недели'],
  [{ scheduled_next_week: true, conservative_strategy_preview: true }, 'Предпросмотр'],
])('a day marked %j ends with "%s"', (marks, openLine) => {
  expect(activityWindowOf({ workout: LEGS, ...marks }).openLine).toBe(openLine);
});

test('a coming day whose training is not settled shows none of it', () => {
  const day = { workout: LEGS, scheduled_next_week: true, future_training_unavailable: true };
  expect(rowsOf(day)).toEqual(['Будущая активность: ещё рассчитывается']);
  expect(activityWindowOf(day).openLine).toBe('Появится после фиксации силовой стратегии');
});
