/*
 * Drives a stored order's payment from the press to its outcome. Both tests sign in, load the
 * enrollment, replace the service's answer to the payment request and call `handlePay`. The links
 * opened in other apps, the requests sent and the alerts shown then tell what happened.
 */
import { otherApps } from '@/platform/links.memory';
import { takeAlerts } from '@testing/alerts';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { createStoredOrder } from './createStoredOrder';

const INTENT = 'POST /supply/enrollments/enr_solo_ozon/payment-intent';

async function open() {
  jest.spyOn(console, 'info').mockImplementation();
  const service = startService();
  await signIn(service);
  const order = createStoredOrder('enr_solo_ozon');
  await order.enrollment.load();
  return { service, order };
}

test('a stored order is paid once, also by two presses', async () => {
  const { service, order } = await open();
  // The blanks around the link must be gone by the time it is opened.
  const payment = { payment_url: ' https://bank.example/1 ' };
  service.fault(INTENT, { status: 200, body: { ok: true, payment } });
  // The first call sets `paying` before it awaits anything, so the second finds it set and returns
  // without a request.
  await Promise.all([order.handlePay(), order.handlePay()]);
  expect(otherApps.opened).toEqual(['https://bank.example/1']);
  expect(service.requests(INTENT)).toHaveLength(1);
});

test.each([
  [{ ok: false, detail: { code: 'payment_intent_in_progress' } }, 'Не удалось подготовить оплату'],
  [{ ok: false, detail: 'Укажите получателя.' }, 'Укажите получателя.'],
  [{ ok: true, payment: { payment_url: '  ' } }, 'Платёжная ссылка не получена'],
])('the answer %j opens nothing and says why', async (answer, text) => {
  const { service, order } = await open();
  // Status 200 throughout, so the body alone has to stop the payment. The blank link passes
  // `accept`, being a non-empty string, and fails only once it is read as text.
  service.fault(INTENT, { status: 200, body: answer });
  await order.handlePay();
  expect(takeAlerts()).toEqual([`Не удалось перейти к оплате: ${text}`]);
  expect([otherApps.opened, order.paying.get()]).toEqual([[], false]);
});
