import { readAnswer } from '@/lib/api/readAnswer';
import { supplyRefusal } from './supplyRefusal';

const OTHERWISE = 'Не удалось подготовить оплату';

test.each([
  ['nothing', '', OTHERWISE],
  ['an HTML page', '<html>502</html>', 'Сервис временно недоступен. Попробуйте ещё раз.'],
  ['a list', '[]', OTHERWISE],
  ['null', 'null', OTHERWISE],
  [
    'a known code as text',
    { detail: 'membership_required_for_supply' },
    'Оплата доступна только после оформления членства.',
  ],
  ['an unknown code as text', { detail: 'supply_stock_not_enough' }, OTHERWISE],
  ['the words of a crashed server', { detail: 'Internal Server Error' }, OTHERWISE],
  ['a sentence', { detail: 'Пункт закрыт до мая.' }, 'Пункт закрыт до мая.'],
  [
    'a known code with blanks',
    { detail: { code: ' tochka_sbp_qr_timeout ', message: 'Timeout' } },
    'Банк отвечает слишком долго. Попробуйте ещё раз.',
  ],
  [
    'a known reason',
    { detail: { code: 'conflict', reason: 'payment_intent_in_progress' } },
    'Платёж уже подготавливается. Подождите несколько секунд.',
  ],
  ['a message', { detail: { code: 'price', message: 'Цена изменилась.' } }, 'Цена изменилась.'],
  ['a message that is a code', { detail: { code: 'price', message: 'delivery_price_changed' } }, OTHERWISE],
  ['a message without a detail', { ok: false, message: 'Цена изменилась.' }, 'Цена изменилась.'],
  ['failed checks of fields', { detail: [{ loc: ['body'], msg: 'Field required' }] }, OTHERWISE],
])('a refusal with %s is worded for the member', async (_, body, expected) => {
  const text = typeof body === 'string' ? body : JSON.stringify(body);
  const answer = await readAnswer(new Response(text, { status: 409 }));
  expect(supplyRefusal(OTHERWISE)(answer)).toBe(expected);
});
