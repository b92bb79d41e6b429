/*
 * Checks which refusals keep the client's own wording and which are replaced by the fallback or by
 * the call to sign in.
 */
import { refusalText } from './failureText';

test.each([
  ['the client’s words', 500, { detail: 'x' }, 'add item 500: x'],
  ['no gateway’s page', 502, { _raw: '<html>' }, 'Не удалось.'],
  ['a call to sign in', 401, {}, expect.stringContaining('авторизовать почту')],
])('a refusal is shown with %s', (_, status, payload, text) => {
  expect(refusalText({ status, payload, message: `add item ${status}: x` }, 'Не удалось.')).toEqual(text);
});
