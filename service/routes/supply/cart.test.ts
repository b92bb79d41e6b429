/*
 * Drives the cart through its commands, as the app would, from quote and order to confirmation,
 * payment and cancelling. Control calls bring about what a client cannot: a lost answer, quotes
 * that have run out, a slow bank, a new delivery fee. Every test starts a service of its own at
 * the same fixed moment, and time moves only when the test advances it.
 */
import { randomUUID } from 'node:crypto';
import { startService, type TestService } from '@testing/startService';

let service: TestService;
beforeEach(() => {
  // Set before the service starts, so that it runs on the fixed clock from the beginning.
  jest.useFakeTimers({ now: new Date('2025-03-12T09:00:00Z') });
  service = startService();
});

const ENROLLMENT = { enrollment_id: 'enr_solo_fivepost' };

/**
 * Gives the body on success and the bare refusal code otherwise, so a test can compare either
 * directly. The request id is new for each call unless one is passed; passing the same one again
 * plays a repeated press.
 */
async function command(action: string, fields: object, requestId: string = randomUUID()) {
  const operation = { action, ...fields };
  const { status, body } = await service.call(
    'solo',
    'POST /supply/cart/command',
    { operation },
    {
      'X-Request-ID': requestId,
    },
  );
  return status === 200 ? body : body.detail.code;
}

async function quote(quantity: number) {
  // A quote has to name the revision it is based on, so the context is read just before.
  const { revision_id } = await command('context', ENROLLMENT);
  return command('quantity_quote', {
    ...{ ...ENROLLMENT, quantity, expected_revision_id: revision_id },
    ...{ recipient_name: 'Алексей Смирнов', delivery_phone_e164: '+79991234567' },
  });
}

const terms = { offer_request_id: randomUUID(), requested_bonus_units: 0, promo_code: null };

/** What «Оплатить» sends, with the ids that an order keeps. */
function createCheckout(order_id: string) {
  // Made once for each order, outside the returned function: a second press repeats the ids for
  // accepting, preparing and paying, while the confirmation gets a new one.
  const ids = { accept: randomUUID(), prepare: randomUUID(), pay: randomUUID() };
  return async (calculation_id: string) => {
    const { documents } = await command('context', ENROLLMENT);
    const accepted = { program_accepted: true, payment_accepted: false };
    const { bundle_sha256 } = documents;
    expect(await command('accept_documents', { order_id, bundle_sha256, ...accepted }, ids.accept)).toEqual(
      {},
    );
    expect(await command('prepare', { order_id }, ids.prepare)).toEqual({});
    const confirmed = await command('offer_confirm', { order_id, ...terms, calculation_id });
    // A string is a refusal code. It is returned as it is, and no payment is asked for.
    return typeof confirmed === 'string' ? confirmed : command('create_payment', { order_id }, ids.pay);
  };
}

const settle = (status: string) =>
  service.control('POST /__control/supply/payment', { email: 'solo@velmolab.example', status });
const world = () => service.control('GET /__control/world?email=solo@velmolab.example');

test('an order of two whose answer was lost is found again, paid once and counted twice', async () => {
  const { intent, preview } = await quote(2);
  const requestId = randomUUID();
  const create = () => command('create', { ...ENROLLMENT, intent }, requestId);
  // The service carries the command out but its answer never arrives, so the call rejects although
  // the order exists.
  service.fault('POST /supply/cart', { body_has: '"create"', lose: 'answer' });
  await expect(create()).rejects.toThrow();
  // With the quotes run out, no new order could come from this intent. The id received below must
  // therefore belong to the order made by the lost call.
  await service.control('POST /__control/supply/cart/run-out', {
    ...{ email: 'solo@velmolab.example', what: 'quotes' },
  });
  const { order_id } = await create();

  const pay = createCheckout(order_id);
  const { amount_minor, calculation_id } = await command('offer_preview', { order_id, ...terms });
  expect(amount_minor).toBe(preview.totals.total_payable_minor);
  const { payment_url } = await pay(calculation_id);
  // Pressing again while the payment is open leads to the same payment, not to a second one.
  expect((await pay(calculation_id)).payment_url).toBe(payment_url);
  expect((await command('context', ENROLLMENT)).available).toBe(true);

  await settle('paid');
  expect(await command('payment', { order_id })).toEqual({ paid: true, payment_status: 'paid' });
  // Going through all the steps again after payment is harmless: each of them still answers, and
  // the last reports the order as paid without an address.
  expect(await pay(calculation_id)).toEqual({ paid: true });
  const { payments, quotas, shipments } = await world();
  expect(payments).toMatchObject([{ quantity: 2, amount_minor, status: 'paid' }]);
  // Two units of 760 g each, 1520 g in all, in one quota and, below, one shipment.
  expect(quotas).toMatchObject([{ total: { protein_eq_g: 2 * 760 } }]);
  expect(shipments).toHaveLength(1);
});

test('a refused creation makes no order, and a new quote leads on', async () => {
  // The second quote replaces this one, so creating from it is refused even though its time has
  // not run out.
  const old = await quote(1);
  const { intent } = await quote(2);
  const create = (from: unknown) => command('create', { ...ENROLLMENT, intent: from });
  expect(await create(old.intent)).toBe('checkout_selection_revision_conflict');
  // Fifteen minutes are enough for the newer quote to expire.
  jest.advanceTimersByTime(15 * 60_000);
  expect(await create(intent)).toBe('checkout_quote_expired');
  // Neither refusal has left an order behind.
  expect((await world()).cart_orders).toEqual([]);
  expect(await create((await quote(1)).intent)).toEqual({ order_id: expect.any(String) });
  // An order now stands, and it blocks further quotes.
  expect(await quote(1)).toBe('native_cart_payment_already_started');
});

test('a cancelled order is given up at the pace of the bank, and then makes way', async () => {
  const order = async () => {
    const { intent } = await quote(1);
    return (await command('create', { ...ENROLLMENT, intent })).order_id;
  };
  const statusAfterCancel = async (order_id: string) => {
    expect(await command('cancel', { order_id })).toEqual({});
    return (await command('payment', { order_id })).payment_status;
  };
  // No payment was ever created here, so there is no bank to wait for and cancelling takes effect
  // at once.
  const unpaid = await order();
  expect((await command('payment', { order_id: unpaid })).payment_status).toBe('none');
  expect(await statusAfterCancel(unpaid)).toBe('expired');

  const order_id = await order();
  await createCheckout(order_id)((await command('offer_preview', { order_id, ...terms })).calculation_id);
  // The bank now reports 20 seconds late, so the cancelled payment stays pending until that time
  // has passed.
  await service.control('POST /__control/bank', { reports_after_s: 20 });
  expect(await statusAfterCancel(order_id)).toBe('pending');
  jest.advanceTimersByTime(20_000);
  // This cancels the same order a second time, which must be accepted like the first.
  expect(await statusAfterCancel(order_id)).toBe('expired');
  // A new quote and order succeed only because the cancelled one no longer stands in the way.
  expect(await order()).not.toBe(order_id);
});

test('an offer that has changed since it was shown cannot be confirmed', async () => {
  const { intent } = await quote(1);
  const { order_id } = await command('create', { ...ENROLLMENT, intent });
  const shown = await command('offer_preview', { order_id, ...terms });
  // Changes the price between showing the offer and confirming it.
  await service.control('POST /__control/supply/delivery-fee', { carrier_code: 'fivepost', fee_rub: 350 });
  const pay = createCheckout(order_id);
  expect(await pay(shown.calculation_id)).toBe('cart_offer_changed_refresh_required');
  const renewed = await command('offer_preview', { order_id, ...terms });
  // The new fee of 350 roubles is 100 more than before, which makes 10,000 in minor units.
  expect(renewed.amount_minor).toBe(shown.amount_minor + 10_000);
  expect(await pay(renewed.calculation_id)).toMatchObject({ payment_url: expect.any(String) });
});
