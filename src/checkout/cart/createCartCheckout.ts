import { abortError } from '@/lib/api/deadline';
import { SECOND_MS } from '@/lib/clock';
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { createNewestRun, type Run } from '@/lib/newestRun';
import { type JsonRecord, readRecord, readText } from '@/lib/read';
import { createSerialQueue } from '@/lib/serialQueue';
import { appState } from '@/platform/appState';
import { crypto } from '@/platform/crypto';
import { createPaymentWatch } from '../payment/createPaymentWatch';
import {
  type DeliveryRecipient,
  deliveryRecipientRequest,
  type TypedRecipient,
} from '../payment/deliveryRecipient';
import { openPaymentUrl } from '../payment/openPaymentUrl';
import { normalizePromotionCode } from '../payment/promotionOffer';
import { COMMAND_FAILED, nativeCartCommand, type NativeCartOperation } from './nativeCartCommand';
import {
  KEPT_IDS,
  type NativeCartContext,
  type NativeCartOffer,
  type NativeCartPayment,
  type NativeCartPendingOrder,
  type NativeCartQuote,
  readCartContext,
  readCartOffer,
  readCartPayment,
  readCartQuote,
} from './nativeCartRecords';
import { pendingOrderOf } from './pendingOrders';

export interface CartState {
  quantity: number;
  /** As typed, null while nobody has: the card then begins with what the enrollment knows. */
  recipient: TypedRecipient | null;
  /** The promotion code as typed. */
  code: string;
  /** Always of the quantity and the recipient above. */
  quote: NativeCartQuote | null;
  pending: NativeCartPendingOrder | null;
  offer: NativeCartOffer | null;
  /** Whether the member accepts the documents. */
  accepted: boolean;
  payment: NativeCartPayment | null;
  restoring: boolean;
  quoting: boolean;
  /** One of the member's actions is under way. */
  acting: boolean;
  error: string;
}

export type CartCheckout = ReturnType<typeof createCartCheckout>;

const START: CartState = {
  ...{ quantity: 1, recipient: null, code: '' },
  ...{ quote: null, pending: null, offer: null, accepted: false, payment: null },
  ...{ restoring: true, quoting: false, acting: false, error: '' },
};

/** Taps on «+» and typed letters come in a row. */
const QUOTE_DELAY_MS = 300;
const CHECK_AGAIN_MS = 5 * SECOND_MS;

/** Says that there is no order under the request's id, and that there won't be one. */
const isFinalRefusal = (error: unknown) => [404, 409, 422].includes(Number(readRecord(error).status));

/** An order that the service has never heard of can't be paid, nor cancelled. Any other failure is passed on. */
function isKnownDespite(error: unknown): false {
  if (readRecord(error).status === 404) return false;
  throw error;
}

export const cartRecipient = ({ recipient }: CartState) => deliveryRecipientRequest(recipient ?? {});

interface Cart {
  enrollmentId: string;
  userId: string;
  context: NativeCartContext;
}

/** From the quantity to the paid order. What has been ordered is stored first, so that no step is ever done twice. */
export function createCartCheckout({ enrollmentId, userId, context }: Cart) {
  const store = createStore(START);
  const stored = pendingOrderOf(userId, enrollmentId);
  /** From one opening of the panel to its closing. */
  const lives = createNewestRun();
  const quotes = createNewestRun();
  const paymentReads = createNewestRun();
  const quoteSteps = createSerialQueue();
  let life: Run = lives.begin();
  let quoteTimer: ReturnType<typeof setTimeout> | undefined;
  let revisionId = context.revision_id;
  let isInFront = false;
  let stopListening = () => {};

  const watch = createPaymentWatch({
    isAwaited() {
      const { payment } = store.get();
      const canCome = payment?.payment_url || payment?.payment_status === 'pending';
      return isInFront && appState.isActive() && !!canCome && !payment.paid;
    },
    check: () => readPayment().catch(() => {}),
  });

  function needLife(mine: Run) {
    if (!mine.isCurrent()) throw abortError();
  }

  /** Nothing that began in an earlier life goes on in this one. */
  async function send(operation: NativeCartOperation, requestId?: string): Promise<JsonRecord> {
    const mine = life;
    needLife(mine);
    const reply = await nativeCartCommand(operation, requestId, {
      userId: userId || undefined,
      signal: mine.signal,
    });
    needLife(mine);
    return reply;
  }

  async function refreshRevision() {
    const reply = await send({ action: 'context', enrollment_id: enrollmentId }).catch(() => null);
    if (reply) revisionId = readCartContext(reply).revision_id;
  }

  /** For whenever something has changed that the quote rests on. */
  function requote() {
    const run = quotes.begin();
    clearTimeout(quoteTimer);
    store.patch({ quote: null, quoting: false, error: '' });
    const { restoring, pending } = store.get();
    const recipient = cartRecipient(store.get());
    if (restoring || pending || !recipient) return;
    quoteTimer = setTimeout(() => void quoteSteps.run(() => quote(recipient, run)), QUOTE_DELAY_MS);
  }

  /** A quote that has been overtaken is heard out: it moves the revision, which the next one must name. */
  async function quote({ recipient_full_name, recipient_phone_e164 }: DeliveryRecipient, run: Run) {
    if (!run.isCurrent()) return;
    store.patch({ quoting: true });
    try {
      const reply = await send({
        action: 'quantity_quote',
        enrollment_id: enrollmentId,
        quantity: store.get().quantity,
        expected_revision_id: revisionId,
        recipient_name: recipient_full_name,
        delivery_phone_e164: recipient_phone_e164,
      });
      revisionId = readText(readRecord(reply.selection_receipt).revision_id) || revisionId;
      if (!run.isCurrent()) return;
      const ready = readCartQuote(reply);
      if (!ready) throw new Error('Не удалось рассчитать доставку. Повторите расчёт.');
      store.patch({ quote: ready });
    } catch (error) {
      await refreshRevision();
      if (run.isCurrent()) store.patch({ error: failureText(error, COMMAND_FAILED) });
    }
    if (run.isCurrent()) store.patch({ quoting: false });
  }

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
    if (isNewOrder) void followPayment();
  }

  async function keep(pending: NativeCartPendingOrder) {
    const mine = life;
    await stored.write(pending);
    needLife(mine);
    hold(pending);
    return pending;
  }

  async function letGo(changes: Partial<CartState>) {
    const mine = life;
    await stored.remove();
    await refreshRevision();
    needLife(mine);
    store.patch({ pending: null, offer: null, payment: null, accepted: false, ...changes });
    requote();
  }

  async function beginOrder() {
    const { quote: ready, quantity, code } = store.get();
    if (!ready || !cartRecipient(store.get())) {
      throw new Error('Дождитесь расчёта и проверьте получателя.');
    }
    const ids = Object.fromEntries(KEPT_IDS.map((name) => [name, crypto.randomUuid()]));
    const pending = await keep({
      ...{ quantity, intent: ready.intent, code: normalizePromotionCode(code) },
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
      // Most often the quote has run out. It would be refused for ever, and an order that isn't one can't be cancelled.
      if (isFinalRefusal(error)) await letGo({});
      throw error;
    }
  }

  const termsOf = ({ orderId = '', code, ids }: NativeCartPendingOrder) => ({
    order_id: orderId,
    offer_request_id: ids.offer,
    requested_bonus_units: 0 as const,
    promo_code: code || null,
  });

  async function prepare() {
    let pending = store.get().pending ?? (await beginOrder());
    if (!pending.orderId) pending = await createOrder(pending);
    const offer = readCartOffer(await send({ action: 'offer_preview', ...termsOf(pending) }));
    if (!offer) throw new Error('Сумма не подтверждена.');
    store.patch({ offer });
  }

  async function pay() {
    const { pending, offer, accepted } = store.get();
    if (!pending?.orderId || !offer || !accepted) throw new Error('Подтвердите условия участия.');
    const { orderId: order_id, ids } = pending;
    const { bundle_sha256 } = context.documents;
    const consent = { program_accepted: true, payment_accepted: false } as const;
    await send({ action: 'accept_documents', order_id, bundle_sha256, ...consent }, ids.accept);
    await send({ action: 'prepare', order_id }, ids.prepare);
    const { calculation_id } = offer;
    await send({ action: 'offer_confirm', ...termsOf(pending), calculation_id });
    const read = paymentReads.begin();
    const payment = readCartPayment(await send({ action: 'create_payment', order_id }, ids.pay));
    showPayment(order_id, payment, read);
    if (payment.paid) return;
    if (!payment.payment_url) throw new Error('Платёж проверяется. Нажмите «Проверить оплату».');
    // Whoever has left the screen meanwhile is not thrown out of another one.
    if (!isInFront) return;
    watch.begin('after_payment_link_opened', CHECK_AGAIN_MS);
    await openPaymentUrl(payment.payment_url);
  }

  /** The offer on the screen can't be had any more. Without it the way leads to the next one. */
  async function payOrRenew() {
    try {
      await pay();
    } catch (error) {
      if (readRecord(error).code === 'cart_offer_changed_refresh_required') store.patch({ offer: null });
      throw error;
    }
  }

  async function cancel() {
    const { pending } = store.get();
    if (!pending) return;
    const { orderId: order_id, ids } = pending;
    if (!order_id) throw new Error('Сначала повторите подготовку: предыдущий запрос мог завершиться.');
    const isKnown = await send({ action: 'cancel', order_id }, ids.cancel).then(() => true, isKnownDespite);
    const payment = isKnown ? await readPayment() : null;
    if (payment?.paid) return;
    if (isKnown && payment?.payment_status !== 'expired') {
      throw new Error('Проверяем отмену оплаты. Повторите проверку немного позже.');
    }
    await letGo({ recipient: null });
  }

  /** Answers may overtake each other, and may come for an order that is gone. That it is paid stays true. */
  function showPayment(orderId: string, payment: NativeCartPayment, read: Run) {
    const { pending, payment: known } = store.get();
    if (pending?.orderId !== orderId || known?.paid) return;
    if (read.isCurrent() || payment.paid) store.patch({ payment });
  }

  async function readPayment(): Promise<NativeCartPayment | null> {
    const orderId = store.get().pending?.orderId;
    if (!orderId) return null;
    const read = paymentReads.begin();
    const payment = readCartPayment(await send({ action: 'payment', order_id: orderId }));
    showPayment(orderId, payment, read);
    return payment;
  }

  /** Never fails: the next reason to look comes soon enough. */
  async function followPayment() {
    await readPayment().catch(() => {});
    watch.begin('visible_awaiting_payment', CHECK_AGAIN_MS);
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

  const isFixed = () => !!store.get().pending || store.get().restoring || store.get().acting;

  return {
    get: store.get,
    subscribe: store.subscribe,

    /** When the panel appears, and when it goes for good. */
    open() {
      life = lives.begin();
      store.set(START);
      stopListening = appState.subscribe((active) => (active ? void followPayment() : watch.stop()));
      void restore();
    },
    close() {
      stopListening();
      watch.stop();
      clearTimeout(quoteTimer);
      quotes.cancel();
      lives.cancel();
    },

    /** Whenever the screen comes into view, and when it leaves it. */
    enter() {
      isInFront = true;
      void followPayment();
    },
    leave() {
      isInFront = false;
      watch.stop();
    },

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
    pay: () => act(payOrRenew),
    cancel: () => act(cancel),
    checkPayment: () => act(readPayment),
  };
}
