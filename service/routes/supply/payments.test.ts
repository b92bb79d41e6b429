import { randomUUID } from 'node:crypto';
import { DAY_MS } from '@/lib/clock';
import { startService, type TestService } from '@testing/startService';

let service: TestService;
beforeEach(() => {
  jest.useFakeTimers({ now: new Date('2025-03-12T09:00:00Z') });
  service = startService();
});

const OZON = '/supply/enrollments/enr_solo_ozon';
const RECIPIENT = { recipient_full_name: 'Алексей Смирнов', recipient_phone_e164: '+79991234567' };

const pay = (agreed: object, who = 'solo') =>
  service.call(
    who,
    `POST ${OZON}/payment-intent`,
    { ...RECIPIENT, ...agreed },
    {
      'X-Request-ID': 'supply_payment_enr_solo_ozon_1741770000000_0a1b2c3d',
    },
  );
const preview = (promo_code: string) =>
  service.call('solo', `POST ${OZON}/promotion-preview`, { promo_code });
const refresh = async () => (await service.call('solo', `POST ${OZON}/refresh-payment-status`)).body;
const get = async (path: `/${string}`) => (await service.call('solo', `GET ${path}?user_id=usr_solo`)).body;
const world = () => service.control('GET /__control/world?email=solo@velmolab.example');

async function atBank(url: string, choice: 'pay' | 'refuse' | 'later') {
  const { status, headers } = await service.call(null, `POST ${new URL(url).pathname as '/'}/${choice}`);
  return [status, headers.get('Location')];
}

test('a paid order is accepted everywhere, under the name and for the sum that were shown', async () => {
  const { body } = await pay({ expected_total_payable_rub: 3190 });
  expect(await refresh()).toMatchObject({
    ...{ payment: { status: 'pending' }, enrollment: { status: 'awaiting_payment' } },
  });
  expect(await get('/connections/shipments')).toEqual([]);
  expect(await atBank(body.payment.payment_url, 'pay')).toEqual([
    303,
    'velmolab://supply/payment-result?status=success',
  ]);

  expect(await refresh()).toMatchObject({ payment: { status: 'paid' }, enrollment: { status: 'active' } });
  expect(await get('/connections/shipments')).toMatchObject([
    {
      ...{ status: 'paid', paid_at: expect.any(String), carrier_code: 'ozon' },
      ...{ recipient_full_name: 'Алексей Смирнов', recipient_phone: '+79991234567' },
    },
  ]);
  const history = await get('/connections/history');
  expect(history.map(({ category }: { category: string }) => category).sort()).toEqual([
    'enrollment',
    'payment_paid',
  ]);
  expect(await get('/connections/summary')).toEqual({ history_events_count: history.length });
  expect(await get('/connections/acceptances')).toMatchObject([{ payment_status: 'paid' }]);
  const [quota] = await get('/connections/quotas');
  expect((await service.call('solo', `GET ${OZON}/quota`)).body.quota.totals).toEqual(quota.total);
  expect(await world()).toMatchObject({
    payments: [{ amount_minor: 319_000 }],
    pushes: [{ event_type: 'order_accepted', target_type: 'shipment' }],
  });
  expect((await pay({ expected_total_payable_rub: 3190 })).status).toBe(409);

  await service.control('POST /__control/membership', { email: 'solo', state: 'guest' });
  expect(await get('/connections/acceptances')).toMatchObject([{ member_number: '101' }]);
  jest.advanceTimersByTime(30 * DAY_MS);
  expect(await get('/connections/quotas')).toMatchObject([{ status: 'expired' }]);
});

test('while the bank is slow to tell, paying again leads to the same payment', async () => {
  await service.control('POST /__control/bank', { reports_after_s: 12 });
  const first = (await pay({ expected_total_payable_rub: 3190 })).body.payment.payment_url;
  await atBank(first, 'pay');
  jest.advanceTimersByTime(11_000);
  expect((await refresh()).payment.status).toBe('pending');
  expect((await pay({ expected_total_payable_rub: 3190 })).body.payment.payment_url).toBe(first);
  jest.advanceTimersByTime(1000);
  expect((await refresh()).payment.status).toBe('paid');
  expect((await world()).payments).toHaveLength(1);
});

test('a payment that was refused or has run out makes way for a new one', async () => {
  const links = new Set();
  for (const end of ['refuse', 'later'] as const) {
    const { payment_url } = (await pay({ expected_total_payable_rub: 3190 })).body.payment;
    links.add(payment_url);
    await atBank(payment_url, end);
    jest.advanceTimersByTime(end === 'later' ? 60 * 60_000 : 0);
    expect((await refresh()).enrollment.status).toBe('payment_expired');
  }
  links.add((await pay({ expected_total_payable_rub: 3190 })).body.payment.payment_url);
  expect(links.size).toBe(3);
});

test('a delivery that has become dearer is agreed to again, with the discount reckoned anew', async () => {
  const { offer } = (await preview('VELMO10')).body;
  expect(offer).toMatchObject({ gross_minor: 319_000, benefit_minor: 30_000, amount_minor: 289_000 });
  const promised = ({ promotion, calculation_id, gross_minor }: typeof offer) => ({
    promo_code: promotion.code,
    promotion_calculation_id: calculation_id,
    promotion_request_id: randomUUID(),
    expected_total_payable_rub: gross_minor / 100,
  });
  await service.control('POST /__control/supply/delivery-fee', { carrier_code: 'ozon', fee_rub: 290 });
  expect(await pay(promised(offer))).toMatchObject({
    ...{ status: 409, body: { detail: { code: 'delivery_price_changed', total_payable_rub: 3290 } } },
  });

  const renewed = (await preview('VELMO10')).body.offer;
  expect(renewed).toMatchObject({ amount_minor: 299_000, confirmed: false });
  expect((await pay(promised(renewed))).status).toBe(200);
  expect((await world()).payments).toMatchObject([{ amount_minor: 299_000 }]);
  expect((await preview('VELMO10')).body.offer).toEqual({ ...renewed, confirmed: true });
  expect((await preview('MINUS300')).body.detail.code).toBe('promotion_payment_already_started');
});

test('a promotion that runs out between preview and payment charges nothing', async () => {
  const { offer } = (await preview('MINUS300')).body;
  await service.control('POST /__control/supply/promotion', {
    ...{ code: 'MINUS300', refused_with: 'promotion_total_limit_reached' },
  });
  const refused = await pay({
    ...{ promo_code: 'MINUS300', promotion_calculation_id: offer.calculation_id },
    ...{ promotion_request_id: randomUUID(), expected_total_payable_rub: 3190 },
  });
  expect(refused.body.detail).toMatchObject({
    ...{ code: 'promotion_total_limit_reached', message: expect.stringContaining('Промокод') },
  });
  expect((await world()).payments).toEqual([]);
});
