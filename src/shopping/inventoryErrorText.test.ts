/*
 * Checks that a known fragment is looked for in the failure's code, that the message counts only
 * when the code is empty, and that the rest get the general text.
 */
import { inventoryErrorText } from './inventoryErrorText';

const GENERAL = 'Не удалось выполнить действие. Попробуй ещё раз.';

test.each([
  [{ code: '', message: 'remove 409: meal_already_confirmed' }, 'Этот приём уже подтверждён'],
  [{ code: 'stale_base_revision:inventory_week_preview_stale' }, 'Запас или рацион изменились.'],
  [{ code: 'HTTP_500', message: 'meal_already_confirmed' }, GENERAL],
  [new TypeError('Network request failed'), GENERAL],
  [undefined, GENERAL],
])('the failure %p reads "%s"', (error, text) => {
  expect(inventoryErrorText(error)).toContain(text);
});
