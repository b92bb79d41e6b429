/*
 * Table test of the advice: the free day it names, or null, and a piece of its text.
 */
import { buildTrainingRecoveryHint } from './trainingRecoveryHint';

test.each([
  [[], null, 'выберет адаптация'],
  [[0, 1, 2, 3, 4, 5, 6], null, 'Все 7 дней'],
  [[7, -1, 2.5, 'x', 3, 3], null, 'Выбранный день станет силовым.'],
  [[0, 2, 4, 6], null, 'сохраняйте 1–2 дня'],
  [[0, 1, 2, 3], 1, 'сделать день 1 дополнительным'],
  [[1, 2, 3, 4, 5, 6], 3, 'сделать Ср дополнительным'],
  [[0, 1, 2, 4, 5, 6], 0, 'сделать день 0 дополнительным'],
])('of the days %j, %s is to be kept free', (days, free, words) => {
  // The label is empty except for day 3, so the other named days show the fallback with the
  // number.
  expect(buildTrainingRecoveryHint(days, (day) => (day === 3 ? 'Ср' : ''))).toEqual({
    recommendedRecoveryDay: free,
    text: expect.stringContaining(words),
  });
});
