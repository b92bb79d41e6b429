import { _isTrainingDoneForDay } from './trainingDone';

test.each([
  [{ completed_days: ['2'] }, true],
  [{ completed_day_indices: { 2: true }, completed_meta: { 2: { ymd: '2026-03-11T08:00' } } }, true],
  [
    { completed_days: [2], completed_meta: { 2: { ymd: '2026-03-04' } }, last_completed_ymd: '2026-03-11' },
    false,
  ],
  [{ completed_days: [1], last_completed_ymd: '2026-03-11' }, true],
  [{ done_map: { '2026-03-11': 1 } }, true],
  [{ completed_days: [1], completed_map: { '2026-03-10': true } }, false],
  [null, false],
])('with %j the training of day 2 is done: %p', (state, isDone) => {
  expect(_isTrainingDoneForDay(state, 2, '2026-03-11')).toBe(isDone);
});
