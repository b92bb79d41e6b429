import { abortError } from '@/lib/api/deadline';
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { createNewestRun, type Run } from '@/lib/newestRun';
import { readRecord, readText } from '@/lib/read';
import { appState } from '@/platform/appState';
import { crypto } from '@/platform/crypto';
import type { TypedRecipient } from '../payment/deliveryRecipient';
import { openPaymentUrl } from '../payment/openPaymentUrl';
import { normalizePromotionCode } from '../payment/promotionOffer';
import { type CartParts, cartRecipient, type CartState, START } from './cartState';
import { createCartPayments } from './createCartPayments';
import { createCartQuotes } from './createCartQuotes';
import { COMMAND_FAILED, nativeCartCommand } from './nativeCartCommand';
import {
  KEPT_IDS,
  type NativeCartContext,
  type NativeCartPendingOrder,
  readCartOffer,
} from './nativeCartRecords';
import { pendingOrderOf } from './pendingOrders';

export type CartCheckout = ReturnType<typeof createCartCheckout>;

interface Cart {
  enrollmentId: string;
  userId: string;
  context: NativeCartContext;
}

/**
 * A quote that is over would be refused for ever, and an order that isn't one can't be cancelled. After any other
 * refusal there may be an order.
 */
const QUOTE_IS_OVER = ['checkout_quote_expired', 'checkout_selection_revision_conflict'];

/** An order that the service has never heard of can't be paid, nor cancelled. Any other failure is passed on. */
function isKnownDespite(error: unknown): false {
  const { status, code } = readRecord(error);
  // A gateway's 404 names no code of the service's.
  if (status === 404 && code !== '404') return false;
  throw error;
}

const termsOf = ({ orderId = '', code, ids }: NativeCartPendingOrder) => ({
  order_id: orderId,
  offer_request_id: ids.offer,
  requested_bonus_units: 0 as const,
  promo_code: code || null,
});

/** From the quantity to the paid order. What has been ordered is stored first, so that no step is ever done twice. */
export function createCartCheckout({ enrollmentId, userId, context }: Cart) {
  const start: CartState = { ...START, documents: context.documents };
  const store = createStore(start);
  const stored = pendingOrderOf(userId, enrollmentId);
  /** From one opening of the panel to its closing. */
  const lives = createNewestRun();
  let life: Run = lives.begin();
  let stopListening = () => {};

  function needLife(mine: Run) {
    if (!mine.isCurrent()) throw abortError();
  }

  const send: CartParts['send'] = async (operation, requestId) => {
    const mine = life;
    needLife(mine);
    const sender = { userId: userId || undefined, signal: mine.signal };
    const reply = await nativeCartCommand(operation, requestId, sender);
    needLife(mine);
    return reply;
  };

  const payments = createCartPayments({ store, send });
  const { requote, ...quotes } = createCartQuotes(
    { store, send },
    { enrollmentId, revisionId: context.revision_id },
  );

  /** One at a time. */
  async function act(steps: () => Promise<unknown>) {
    const mine = life;
    if (store.get().acting || !mine.isCurrent()) return;
    store.patch({ acting: true, error: '' });
    try {
      await steps();
    } catch (error) {
      if (mine.isCurrent()) store.patch({ error: failureText(error, COMMAND_FAILED) });
    }
    if (mine.isCurrent()) store.patch({ acting: false });
  }

  /** What is shown is what has been ordered, whatever was tapped while it was being stored. */
  function hold(pending: NativeCartPendingOrder) {
    const isNewOrder = pending.orderId !== store.get().pending?.orderId;
    store.patch({ pending, quantity: pending.quantity, code: pending.code });
    if (isNewOrder) void payments.follow();
  }

  async function keep(pending: NativeCartPendingOrder) {
    const mine = life;
    await stored.write(pending);
    needLife(mine);
    hold(pending);
    return pending;
  }

  async function letGo(changes: Partial<CartState> = {}) {
    const mine = life;
    await stored.remove();
    await quotes.refreshContext();
    needLife(mine);
    store.patch({ pending: null, offer: null, payment: null, accepted: false, ...changes });
    requote();
  }

  async function restore() {
    const mine = life;
    try {
      const pending = await stored.read();
      if (!mine.isCurrent()) return;
      if (pending) hold(pending);
      store.patch({ restoring: false });
      requote();
    } catch {
      // There may be an order, so none is begun beside it until the disk can be read.
      if (mine.isCurrent()) store.patch({ error: 'Не удалось восстановить оформление.' });
    }
  }

  async function beginOrder() {
    const { quote, quantity, code } = store.get();
    if (!quote || !cartRecipient(store.get())) {
      throw new Error('Дождитесь расчёта и проверьте получателя.');
    }
    const ids = Object.fromEntries(KEPT_IDS.map((name) => [name, crypto.randomUuid()]));
    const pending = await keep({
      ...{ quantity, intent: quote.intent, code: normalizePromotionCode(code) },
      ids: ids as NativeCartPendingOrder['ids'],
    });
    requote();
    return pending;
  }

  async function createOrder(pending: NativeCartPendingOrder) {
    const { intent, ids } = pending;
    try {
      const reply = await send({ action: 'create', enrollment_id: enrollmentId, intent }, ids.create);
      const orderId = readText(reply.order_id);
      if (!orderId) throw new Error(COMMAND_FAILED);
      return await keep({ ...pending, orderId });
    } catch (error) {
      if (QUOTE_IS_OVER.includes(readText(readRecord(error).code))) await letGo();
      throw error;
    }
  }

  async function previewOffer(pending: NativeCartPendingOrder) {
    const offer = readCartOffer(await send({ action: 'offer_preview', ...termsOf(pending) }));
    if (!offer) throw new Error('Сумма не подтверждена.');
    store.patch({ offer });
  }

  async function prepare() {
    const pending = store.get().pending ?? (await beginOrder());
    await previewOffer(pending.orderId ? pending : await createOrder(pending));
  }

  async function requestPayment() {
    const { pending, offer, accepted, documents } = store.get();
    if (!pending?.orderId || !offer || !accepted) throw new Error('Подтвердите условия участия.');
    const { orderId: order_id, ids } = pending;
    const { bundle_sha256 } = documents;
    const consent = { program_accepted: true, payment_accepted: false } as const;
    await send({ action: 'accept_documents', order_id, bundle_sha256, ...consent }, ids.accept);
    await send({ action: 'prepare', order_id }, ids.prepare);
    const { calculation_id } = offer;
    await send({ action: 'offer_confirm', ...termsOf(pending), calculation_id });
    return payments.create(order_id, ids.pay);
  }

  async function pay() {
    const { paid, payment_url } = await requestPayment().catch(async (error: unknown) => {
      const { code } = readRecord(error);
      // The offer on the screen can't be had any more. Without it the way leads to the next one.
      if (code === 'cart_offer_changed_refresh_required') store.patch({ offer: null });
      // Nobody has accepted what has never been shown to them.
      if (code === 'cart_document_revision_conflict') {
        store.patch({ accepted: false });
        await quotes.refreshContext();
      }
      throw error;
    });
    if (paid) return;
    if (!payment_url) throw new Error('Платёж проверяется. Нажмите «Проверить оплату».');
    // Whoever has left the screen meanwhile is not thrown out of another one.
    if (!payments.isInFront()) return;
    payments.expect();
    await openPaymentUrl(payment_url);
  }

  /** Whoever has paid and reads nothing begins again, and pays twice. */
  async function checkPayment() {
    const payment = await payments.readPayment();
    if (payment?.payment_status !== 'pending') return;
    throw new Error('Банк ещё не подтвердил оплату. Если деньги списаны, не платите второй раз.');
  }

  async function cancel() {
    const { pending } = store.get();
    if (!pending) return;
    const { orderId: order_id, ids } = pending;
    if (!order_id) throw new Error('Сначала повторите подготовку: предыдущий запрос мог завершиться.');
    const isKnown = await send({ action: 'cancel', order_id }, ids.cancel).then(() => true, isKnownDespite);
    const payment = isKnown ? await payments.readPayment() : null;
    if (payment?.paid) return;
    if (isKnown && payment?.payment_status !== 'expired') {
      throw new Error('Проверяем отмену оплаты. Повторите проверку немного позже.');
    }
    await letGo({ recipient: null });
  }

  const isFixed = () => !!store.get().pending || store.get().restoring || store.get().acting;

  return {
    get: store.get,
    subscribe: store.subscribe,

    /** When the panel appears, and when it goes for good. */
    open() {
      life = lives.begin();
      store.set(start);
      stopListening = appState.subscribe((active) => (active ? void payments.follow() : payments.stop()));
      void restore();
    },
    close() {
      stopListening();
      payments.stop();
      quotes.stop();
      lives.cancel();
    },

    /** Whenever the screen comes into view, and when it leaves it. */
    enter: payments.enter,
    leave: payments.leave,

    setQuantity(quantity: number) {
      if (isFixed() || quantity < 1 || quantity > context.maximum_quantity) return;
      store.patch({ quantity });
      requote();
    },
    onRecipient(recipient: TypedRecipient) {
      const before = JSON.stringify(cartRecipient(store.get()));
      store.patch({ recipient });
      if (JSON.stringify(cartRecipient(store.get())) !== before) requote();
    },
    setCode: (code: string) => void (isFixed() || store.patch({ code })),
    setAccepted: (accepted: boolean) => store.patch({ accepted }),

    retryQuote() {
      if (!store.get().restoring) return requote();
      store.patch({ error: '' });
      void restore();
    },
    prepare: () => act(prepare),
    pay: () => act(pay),
    cancel: () => act(cancel),
    checkPayment: () => act(checkPayment),
  };
}
