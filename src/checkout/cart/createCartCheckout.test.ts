import { setAppActive } from '@/platform/appState.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { otherApps } from '@/platform/links.memory';
import { legalEditionOf } from '@service/world/membership/legalBundle';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { pass as passTime, takeOverTime } from '@testing/sync/time';
import { cartSteps } from './cartSteps';
import { type CartCheckout, createCartCheckout } from './createCartCheckout';
import { findCart } from './useNativeCartCapability';

const ORDER = 'enr_solo_fivepost';
const EMAIL = 'solo@velmolab.example';
const COMMAND = 'POST /supply/cart/command';
const RECIPIENT = { fullName: ' Анна   Иванова', phone: '+7 999 123-45-67' };

const pass = (durationMs = 400) => passTime(durationMs);
let service: TestService;
let close = () => {};

beforeEach(async () => {
  takeOverTime();
  service = startService();
  await signIn(service);
});
afterEach(() => close());

/** As the panel does. A new one after a killed app knows only what is stored. */
async function open(): Promise<CartCheckout> {
  close();
  const { context } = await findCart(ORDER);
  if (!context) throw new Error('The cart is not available');
  const cart = createCartCheckout({ enrollmentId: ORDER, userId: 'usr_solo', context });
  cart.open();
  cart.enter();
  close = cart.close;
  await pass();
  if (!cartSteps(cart.get()).isLocked) cart.onRecipient(RECIPIENT);
  await pass();
  return cart;
}

async function press(cart: CartCheckout, name: 'prepare' | 'pay' | 'cancel' | 'checkPayment') {
  void cart[name]();
  await pass();
}

async function goToBank(cart: CartCheckout) {
  await press(cart, 'prepare');
  cart.setAccepted(true);
  await press(cart, 'pay');
}

const bankPage = () => new URL(otherApps.opened.at(-1) ?? '').pathname as '/';

const sent = (action: string) =>
  service
    .attempts(COMMAND)
    .filter(({ body }) => (body as { operation: { action: string } }).operation.action === action);
const loseAnswerTo = (action: string) => service.fault(COMMAND, { body_has: `"${action}"`, lose: 'answer' });
const runOut = (what: 'quotes' | 'orders') =>
  service.control('POST /__control/supply/cart/run-out', { email: EMAIL, what });
const world = () => service.control(`GET /__control/world?email=${EMAIL}`);

test('an order of two, cut off while it was made, is continued as one order of two and paid once', async () => {
  let cart = await open();
  cart.setQuantity(2);
  cart.setCode(' velmo10 ');
  await pass();
  loseAnswerTo('create');
  await press(cart, 'prepare');
  expect(cart.get()).toMatchObject({ pending: { quantity: 2, code: 'VELMO10' }, offer: null });
  await press(cart, 'cancel');
  expect(cart.get().error).toBe('Сначала повторите подготовку: предыдущий запрос мог завершиться.');

  cart = await open();
  expect(cart.get()).toMatchObject({ quantity: 2, code: 'VELMO10' });
  await goToBank(cart);
  const shown = cart.get().offer?.amount_minor;
  setAppActive(false);
  await service.control('POST /__control/bank', { reports_after_s: 12 });
  await service.call(null, `POST ${bankPage()}/pay`);
  setAppActive(true);
  await pass();
  await press(cart, 'checkPayment');
  expect(cart.get().error).not.toBe('');
  expect(cartSteps(cart.get()).isPaid).toBe(false);
  await pass(15_000);
  expect(cartSteps(cart.get()).isPaid).toBe(true);

  const { cart_orders, payments } = await world();
  expect(cart_orders).toMatchObject([{ quantity: 2 }]);
  expect(payments).toMatchObject([{ amount_minor: shown, status: 'paid' }]);
  expect(new Set(sent('create').map(({ headers }) => headers['x-request-id'])).size).toBe(1);
});

test('a quote that has run out is replaced, with the quantity and the recipient as they were', async () => {
  const cart = await open();
  cart.setQuantity(3);
  await pass();
  await runOut('quotes');
  await press(cart, 'prepare');
  expect(cart.get()).toMatchObject({
    ...{ pending: null, quantity: 3, recipient: RECIPIENT },
    error: 'Срок расчёта истёк. Обновите расчёт.',
  });
  await pass();
  expect(cartSteps(cart.get()).canPrepare).toBe(true);
  expect(disk.entries.has(`velmo.native-cart.v1:usr_solo:${ORDER}`)).toBe(false);
  await press(cart, 'prepare');
  expect(cart.get()).toMatchObject({ offer: expect.any(Object), error: '' });
});

test('an order whose repeat is refused for the moment is not forgotten', async () => {
  const cart = await open();
  loseAnswerTo('create');
  await press(cart, 'prepare');
  service.fault(COMMAND, { body_has: '"create"', status: 409, code: 'request_in_progress' });
  await press(cart, 'prepare');
  await press(cart, 'prepare');
  expect(cart.get().offer).not.toBeNull();
  expect((await world()).cart_orders).toHaveLength(1);
});

test('an offer that has changed makes way for the new one, which is the sum charged', async () => {
  const cart = await open();
  await press(cart, 'prepare');
  const before = cart.get().offer?.amount_minor ?? 0;
  await service.control('POST /__control/supply/delivery-fee', { carrier_code: 'fivepost', fee_rub: 350 });
  cart.setAccepted(true);
  await press(cart, 'pay');
  expect(cart.get()).toMatchObject({
    offer: null,
    error: 'Условия изменились. Обновите итог перед оплатой.',
  });
  await goToBank(cart);
  expect((await world()).payments).toMatchObject([{ amount_minor: before + 10_000 }]);
});

test('documents that have changed are shown and accepted anew, and the order goes on', async () => {
  const cart = await open();
  const before = cart.get().documents.bundle_sha256;
  legalEditionOf(service.world).number = 2;
  await goToBank(cart);
  expect(cart.get()).toMatchObject({
    accepted: false,
    error: 'Условия участия обновились. Откройте оформление заново.',
  });
  expect(cart.get().documents.bundle_sha256).not.toBe(before);
  cart.setAccepted(true);
  await press(cart, 'pay');
  expect(otherApps.opened).toHaveLength(1);
});

test('an order is cancelled when the bank has given its payment up, and not before', async () => {
  const cart = await open();
  cart.setQuantity(2);
  await pass();
  await goToBank(cart);
  await service.control('POST /__control/bank', { reports_after_s: 20 });
  await press(cart, 'cancel');
  expect(cart.get()).toMatchObject({
    pending: { orderId: expect.any(String) },
    error: 'Проверяем отмену оплаты. Повторите проверку немного позже.',
  });
  await pass(20_000);
  await press(cart, 'cancel');
  expect(cart.get()).toMatchObject({ pending: null, offer: null, accepted: false, quantity: 2 });
  cart.onRecipient(RECIPIENT);
  cart.setQuantity(1);
  await pass();
  expect(cartSteps(cart.get()).canPrepare).toBe(true);
});

test('an order goes when the service doesn’t know it, and stays after a gateway’s 404', async () => {
  const cart = await open();
  await press(cart, 'prepare');
  const refuseWith = async (answer: { body: string } | { code: string }) => {
    service.fault(COMMAND, { body_has: '"cancel"', status: 404, ...answer });
    await press(cart, 'cancel');
    return cart.get().pending;
  };
  expect(await refuseWith({ body: '<h1>Not found</h1>' })).not.toBeNull();
  expect(await refuseWith({ body: '' })).not.toBeNull();
  expect(await refuseWith({ code: 'cart_order_not_found' })).toBeNull();
});

test('quick taps make one quote, and one that was overtaken still moves the revision', async () => {
  const cart = await open();
  const before = sent('quantity_quote').length;
  cart.setQuantity(2);
  cart.setQuantity(3);
  await pass();
  expect(sent('quantity_quote')).toHaveLength(before + 1);

  const slow = service.hold(COMMAND);
  cart.setQuantity(4);
  await pass();
  expect(cartSteps(cart.get()).busy).toBe(true);
  cart.onRecipient({ ...RECIPIENT, phone: '+7 999 1' });
  expect(cartSteps(cart.get())).toMatchObject({ busy: false, canRetryQuote: true, canChangeDelivery: true });
  slow.release();
  await pass();
  cart.onRecipient(RECIPIENT);
  await pass();
  expect(cart.get()).toMatchObject({ quote: expect.any(Object), error: '' });
});
