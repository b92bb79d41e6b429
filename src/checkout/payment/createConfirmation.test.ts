import { alerts } from '@/platform/alerts';
import { setAppActive } from '@/platform/appState.memory';
import { otherApps } from '@/platform/links.memory';
import { vault } from '@/platform/secureStore.memory';
import { answerAlert, takeAlerts } from '@testing/alerts';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { pass as passTime, takeOverTime } from '@testing/sync/time';
import { type Confirmation, createConfirmation, paymentStateIn } from './createConfirmation';

const ORDER = 'enr_solo_ozon';
const INTENT = `POST /supply/enrollments/${ORDER}/payment-intent` as const;
const REFRESH = `POST /supply/enrollments/${ORDER}/refresh-payment-status` as const;
const PREVIEW = `POST /supply/enrollments/${ORDER}/promotion-preview` as const;
const RECIPIENT = { fullName: 'Анна Иванова', phone: '+7 999 123-45-67' };

const pass = (durationMs = 200) => passTime(durationMs);
const openShipments = jest.fn();
const visits: (() => void)[] = [];
let service: TestService;

beforeEach(async () => {
  takeOverTime();
  jest.spyOn(console, 'info').mockImplementation();
  jest.spyOn(console, 'warn').mockImplementation();
  service = startService();
  openShipments.mockReset();
  await signIn(service);
});
afterEach(() => {
  visits.splice(0).forEach((leave) => leave());
  alerts.clear();
});

async function open(id = ORDER): Promise<Confirmation> {
  const order = createConfirmation(id, { openShipments });
  visits.push(
    order.subscribe(() => {}),
    order.close,
  );
  order.enter();
  void order.loadEnrollment();
  await pass();
  order.changeRecipient(RECIPIENT);
  return order;
}

async function pay(order: Confirmation) {
  order.handlePay();
  await pass();
}

function shownTotal(order: Confirmation) {
  const { offer } = order.promotion.get();
  const { totalPayableRub } = paymentStateIn(order.get());
  return offer ? offer.amount_minor / 100 : totalPayableRub;
}

async function apply(order: Confirmation, code: string) {
  void order.promotion.apply(code);
  await pass();
}

const bank = (reports_after_s: number) => service.control('POST /__control/bank', { reports_after_s });
const makeDearer = (fee_rub: number) =>
  service.control('POST /__control/supply/delivery-fee', { carrier_code: 'ozon', fee_rub });

async function payments(): Promise<{ amount_minor: number; status: string }[]> {
  return (await service.control('GET /__control/world?email=solo@velmolab.example')).payments;
}

/** At the bank's page that was opened last. The app is in the background meanwhile. */
async function atBank(choice: 'pay' | 'refuse') {
  setAppActive(false);
  const { pathname } = new URL(otherApps.opened.at(-1) ?? '');
  await service.call(null, `POST ${pathname as '/'}/${choice}`);
  await pass(10_000);
  setAppActive(true);
  await pass();
}

test('what is paid at the bank shows as paid on the return, for the sum and the recipient shown', async () => {
  const order = await open();
  expect(shownTotal(order)).toBe(3190);
  await pay(order);
  expect(order.get().content).toMatchObject({
    enrollment: {
      status: 'awaiting_payment',
      delivery_pickup_point_snapshot: { phone_e164: '+79991234567' },
    },
  });
  await atBank('pay');
  expect(openShipments).toHaveBeenCalledTimes(1);
  expect(await payments()).toMatchObject([{ amount_minor: 319_000, status: 'paid' }]);
});

test('a slow bank is asked every five seconds, and paying again meanwhile makes no second payment', async () => {
  await bank(22);
  const order = await open();
  await pay(order);
  await atBank('pay');
  expect(openShipments).not.toHaveBeenCalled();
  await pay(order);
  expect(otherApps.opened[1]).toBe(otherApps.opened[0]);
  service.fault(INTENT, { status: 503, body: { detail: 'Bank is asleep' } });
  await pay(order);
  expect(takeAlerts()).toEqual(['Не удалось перейти к оплате: Bank is asleep']);
  await pass(17_000);
  expect(openShipments).toHaveBeenCalledTimes(1);
  expect(await payments()).toHaveLength(1);
  const times = service.requests(REFRESH).map(({ time }) => Date.parse(time));
  const gaps = times.slice(1).map((time, index) => time - (times[index] ?? 0));
  expect(Math.min(...gaps)).toBeGreaterThanOrEqual(5000);
});

test('after two minutes the bank is left alone, until the member returns', async () => {
  const order = await open();
  await pay(order);
  await pass(3 * 60_000);
  const asked = service.requests(REFRESH).length;
  expect(asked).toBeGreaterThan(20);
  await pass(60_000);
  expect(service.requests(REFRESH)).toHaveLength(asked);
  await atBank('pay');
  expect(openShipments).toHaveBeenCalledTimes(1);
});

test('money that has come before the first check opens the shipments too', async () => {
  const order = await open();
  otherApps.canOpen = () => {
    const settled = { email: 'solo@velmolab.example', status: 'paid' };
    void service.control('POST /__control/supply/payment', settled);
    return true;
  };
  await pay(order);
  expect([openShipments.mock.calls.length, service.requests(REFRESH)]).toEqual([1, []]);
});

test('whoever is on another screen when the money arrives stays there, and is taken on when they come back', async () => {
  const order = await open();
  await pay(order);
  const check = service.hold(REFRESH);
  await pass(5000);
  await service.control('POST /__control/supply/payment', { email: 'solo@velmolab.example', status: 'paid' });
  order.leave();
  check.release(Response.json({ ok: true, enrollment: { status: 'active' }, payment: { status: 'paid' } }));
  await pass(20_000);
  expect(openShipments).not.toHaveBeenCalled();
  order.enter();
  expect(openShipments).toHaveBeenCalledTimes(1);
});

test.each([
  ['a lost answer', { lose: 'answer' }, 'Нет связи с сервером. Проверь подключение к интернету.', true],
  [
    'a gateway’s page',
    { status: 504, body: '<html>Gateway Timeout</html>' },
    'Сервис временно недоступен. Попробуйте ещё раз.',
    true,
  ],
  [
    'a gateway’s empty answer',
    { status: 502, body: '' },
    'Не удалось подготовить оплату. Попробуйте ещё раз.',
    true,
  ],
  [
    'a refusal',
    { status: 502, code: 'tochka_sbp_qr_timeout' },
    'Банк отвечает слишком долго. Попробуйте ещё раз.',
    false,
  ],
] as const)('after %s the payment is tried again, and there is one', async (_, fault, text, isRepeat) => {
  const order = await open();
  service.fault(INTENT, fault);
  await pay(order);
  expect(takeAlerts()).toEqual([`Не удалось перейти к оплате: ${text}`]);
  await pay(order);
  await pay(order);
  const [first, second, third] = service.requests(INTENT).map(({ headers }) => headers['x-request-id']);
  expect(first === second).toBe(isRepeat);
  expect(third).toBe(second);
  expect(await payments()).toHaveLength(1);
});

test('a link that can’t be opened can be tried again', async () => {
  const order = await open();
  otherApps.canOpen = () => false;
  service.tamper(INTENT, (answer: { payment: object }) => {
    answer.payment = { payment_url: 'bank-app://pay/1' };
  });
  await pay(order);
  expect(takeAlerts()[0]).toMatch(/^Не удалось перейти к оплате: Не удалось открыть платёжную страницу/);
  otherApps.canOpen = () => true;
  await pay(order);
  expect(otherApps.opened).toHaveLength(1);
});

test('a new delivery price is asked about once, shown, and charged only when agreed to', async () => {
  const order = await open();
  await makeDearer(290);
  await pay(order);
  answerAlert('Отмена');
  expect([shownTotal(order), await payments()]).toEqual([3290, []]);

  await makeDearer(390);
  await pay(order);
  expect(alerts.current()?.message).toBe('Новый итог: 3390 ₽. Перейти к оплате этой суммы?');
  answerAlert('Оплатить 3390 ₽');
  await pass();
  expect(alerts.current()).toBeNull();
  expect(shownTotal(order)).toBe(3390);
  expect(await payments()).toMatchObject([{ amount_minor: 339_000 }]);
});

test('with a code the new price has a new discount, and the sum asked about is the sum charged', async () => {
  const order = await open();
  await apply(order, ' velmo10 ');
  expect(shownTotal(order)).toBe(2890);
  await makeDearer(290);
  await pay(order);
  answerAlert('Оплатить 2990 ₽');
  await pass();
  expect(alerts.current()).toBeNull();
  expect(shownTotal(order)).toBe(2990);
  expect(await payments()).toMatchObject([{ amount_minor: 299_000 }]);
});

test('a code that ends together with the old price is named as the reason, and nothing is paid', async () => {
  const order = await open();
  await apply(order, 'VELMO10');
  await makeDearer(290);
  await service.control('POST /__control/supply/promotion', {
    ...{ code: 'VELMO10', refused_with: 'promotion_total_limit_reached' },
  });
  await pay(order);
  expect(takeAlerts()).toEqual(['Не удалось перейти к оплате: Лимит промокода исчерпан.']);
  await pay(order);
  expect([order.promotion.get().blocked, await payments()]).toEqual([true, []]);
});

test('a code that was wiped by hand can be taken away, and the full sum is paid', async () => {
  const order = await open();
  await apply(order, 'VELMO10');
  order.promotion.type('');
  await pay(order);
  expect(service.requests(INTENT)).toEqual([]);
  await apply(order, '');
  expect(shownTotal(order)).toBe(3190);
  await pay(order);
  expect(await payments()).toMatchObject([{ amount_minor: 319_000 }]);
});

test('a code outlives a killed app, and once a payment may have it, it stays', async () => {
  await apply(await open(), 'VELMO10');
  const second = await open();
  expect(second.promotion.get()).toMatchObject({ text: 'VELMO10', locked: false, blocked: false });
  service.fault(INTENT, { lose: 'answer' });
  await pay(second);
  takeAlerts();

  const third = await open();
  expect(third.promotion.get()).toMatchObject({ locked: true, blocked: false });
  expect(third.promotion.get().requestId).toBe(second.promotion.get().requestId);
  await pay(third);
  expect(await payments()).toMatchObject([{ amount_minor: 289_000 }]);
});

test.each([
  ['AB1', /^Проверьте промокод/],
  ['-ABC', /^Проверьте промокод/],
  ['ПРОМО', /^Проверьте промокод/],
  ['FIRST100', /^Лимит промокода исчерпан/],
  ['NOBODY', /^Промокод не найден/],
])(
  'the code %s is refused with its reason, and blocks the payment until it is cleared',
  async (code, reason) => {
    const order = await open();
    await apply(order, code);
    expect(order.promotion.get()).toMatchObject({ blocked: true, error: expect.stringMatching(reason) });
    order.promotion.type('');
    expect(order.promotion.get().blocked).toBe(false);
  },
);

test.each([
  { enrollment_id: 'enr_other' },
  { amount_minor: 1 },
  { amount_minor: 0, benefit_minor: 319_000 },
  { calculation_id: 'F'.repeat(64) },
])('an offer with %j is not paid', async (change) => {
  const order = await open();
  service.tamper(PREVIEW, ({ offer }: { offer: object }) => void Object.assign(offer, change));
  await apply(order, 'VELMO10');
  expect(order.promotion.get()).toMatchObject({
    blocked: true,
    error: 'Сумма не подтверждена.',
    offer: null,
  });
});

test('whoever leaves while the payment is being prepared is not thrown out to the bank', async () => {
  const order = await open();
  const answer = service.hold(INTENT);
  order.handlePay();
  order.handlePay();
  await pass();
  order.leave();
  answer.release();
  await pass();
  expect([otherApps.opened, service.requests(INTENT).length]).toEqual([[], 1]);
  order.enter();
  await pay(order);
  expect([otherApps.opened.length, (await payments()).length]).toEqual([1, 1]);
});

test('an order that could not be reloaded behind the bank’s page is there again with the next check', async () => {
  const order = await open();
  service.fault('GET /supply/enrollments', { status: 500, times: 1 });
  await pay(order);
  expect(order.get().content).toEqual({ kind: 'failed', text: 'HTTP 500' });
  await pass(5000);
  expect(order.get().content).toMatchObject({ kind: 'ready' });
});

test('an order is reloaded and paid although one reading of the session fails', async () => {
  const order = await open();
  vault.before = () => {
    vault.before = () => {};
    throw new Error('disk I/O error');
  };
  void order.loadEnrollment();
  await pass();
  await pay(order);
  expect(otherApps.opened).toHaveLength(1);
});

test('an order whose answer got lost behind the bank’s page is asked for again on the return', async () => {
  const order = await open();
  const reload = service.hold('GET /supply/enrollments');
  await pay(order);
  await reload.arrived;
  setAppActive(false);
  setAppActive(true);
  await pass();
  expect(order.get()).toMatchObject({ content: { kind: 'ready' }, paying: false });
});

test('nobody sees another’s order', async () => {
  const order = await open();
  const reload = service.hold('GET /supply/enrollments');
  void order.loadEnrollment();
  await reload.arrived;
  await signIn(service, 'ward');
  reload.release();
  await pass();
  expect(order.get().content.kind).toBe('loading');
  expect((await open()).get().content).toEqual({ kind: 'failed', text: 'HTTP 404' });
  await signOut();
  expect((await open()).get().content).toMatchObject({
    kind: 'failed',
    text: expect.stringMatching(/^Для оформления.*войдите/),
  });
  expect((await open('')).get().content).toEqual({ kind: 'failed', text: 'Не передан номер заявки' });
});
