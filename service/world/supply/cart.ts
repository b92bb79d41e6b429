/*
 * Takes a draft enrollment from a quote to a payment. quoteQuantity prices a quantity and hands
 * out an intent with a new revision; createOrder turns that intent into an order; reckonOffer
 * prices the order, and payOrder charges the confirmed price once the documents are accepted.
 * Quotes, orders and revisions are kept per member. Nothing is removed when its time is over:
 * expiry is judged against the world's clock whenever an entry is used.
 */
import { createHash } from 'node:crypto';
import { HOUR_MS, MINUTE_MS } from '@/lib/clock';
import { refusal } from '../../frame/answer';
import { legalEditionOf } from '../membership/legalBundle';
import { memberPart, type Member } from '../member';
import { worldPart, type World } from '../world';
import { decideAtBank } from './bank';
import { renewedDelivery, type Enrollment, type Recipient } from './enrollments';
import { pricedParts, runningPayment, startPayment, type SupplyPayment } from './payments';
import type { Price } from './price';
import { discountedPrice } from './promotions';
import type { CarrierCode } from './tiers';

const QUOTE_LASTS_MS = 15 * MINUTE_MS;
const ORDER_LASTS_MS = HOUR_MS;
const MOST_PACKAGES = 5;

/** The carriers whose orders the cart takes; all others are paid for directly. */
export const cartSettingsOf = worldPart('cart', () => ({ carriers: ['fivepost'] as CarrierCode[] }));

interface Quote {
  /** What the app hands back to order from this quote. */
  intent: string;
  enrollment: Enrollment;
  quantity: number;
  recipient: Recipient;
  /**
   * The revision this quote brought about. createOrder compares it with the current one, so only
   * the latest quote of an enrollment can be ordered.
   */
  revisionId: string;
  expiresAtMs: number;
}

export interface Order {
  id: string;
  /** The id of the request that made it: the same request always means this order. */
  requestId: string;
  /**
   * Compared by identity, here and in quotes, so callers must pass the very object from the
   * member's list; an equal copy would find no order.
   */
  enrollment: Enrollment;
  quantity: number;
  recipient: Recipient;
  /**
   * Limits the order only while no payment is pending or paid.
   */
  expiresAtMs: number;
  isCancelled: boolean;
  hasAcceptedDocuments: boolean;
  /** The latest one; only that can be confirmed. */
  offer?: Price;
  /**
   * What payOrder charges; `offer` alone is not enough to pay.
   */
  confirmed?: Price;
  /**
   * Replaced by payOrder when the last one is neither pending nor paid.
   */
  payment?: SupplyPayment;
}

export const cartOf = memberPart('cart', () => ({
  quotes: [] as Quote[],
  orders: [] as Order[],
  /** Of the member's selection, by enrollment. */
  revisions: new Map<string, string>(),
}));

/** Neither paid nor given up, or still in the bank's hands. */
function isOpen({ clock }: World, { payment, isCancelled, expiresAtMs }: Order): boolean {
  // This comes first on purpose: while the payment is pending, even a cancelled or expired order
  // stays open, so no second order can start beside money that may still be taken.
  if (payment?.status === 'pending') return true;
  return payment?.status !== 'paid' && !isCancelled && clock.now() < expiresAtMs;
}

export const openOrderOf = (member: Member, enrollment: Enrollment) =>
  cartOf(member).orders.find((order) => order.enrollment === enrollment && isOpen(member.world, order));

export function cartDocuments(world: World) {
  const edition = legalEditionOf(world).number;
  const documents = [
    {
      version: `participation-${edition}`,
      title: 'Условия участия в целевой программе',
      content:
        'Целевой взнос идёт на закупку выбранного продукта для участника. Упаковка передаётся в доставку после оплаты, а её объём учитывается в квоте на 30 дней.',
    },
    {
      version: `delivery-${edition}`,
      title: 'Условия доставки',
      content:
        'Заказ ждёт в пункте выдачи 7 дней. Получатель предъявляет документ или код из сообщения перевозчика.',
    },
  ];
  // The hash covers versions as well as texts, so a new legal edition changes it even when the
  // wording stays the same. The order of keys and documents counts too.
  return {
    bundle_sha256: createHash('sha256').update(JSON.stringify(documents)).digest('hex'),
    documents,
    refund_information: {
      content: 'До передачи в доставку заказ можно отменить. Взнос вернётся тем же способом за 10 дней.',
    },
  };
}

function revisionOf(member: Member, { id }: Enrollment): string {
  const { revisions } = cartOf(member);
  // Until the first quote the revision follows from the id, such as `enr_solo_ozon-r0`, so it is
  // the same at every call without being stored.
  return revisions.get(id) ?? `${id}-r0`;
}

export function cartContext(member: Member, enrollment: Enrollment) {
  const { world } = member;
  const carrier = enrollment.delivery?.point.carrier_code;
  // An enrollment without a chosen pickup point has no carrier and is not offered the cart.
  const isOffered = carrier !== undefined && cartSettingsOf(world).carriers.includes(carrier);
  return {
    // Whoever has an order must find it again, also when the cart has been closed meanwhile.
    available: enrollment.status === 'draft' && (isOffered || Boolean(openOrderOf(member, enrollment))),
    revision_id: revisionOf(member, enrollment),
    maximum_quantity: MOST_PACKAGES,
    documents: cartDocuments(world),
  };
}

/**
 * Keeps an enrollment to one open order at a time, and to none once it has left the draft state.
 * Both quoting and ordering pass through here.
 */
function refuseSecondOrder(member: Member, enrollment: Enrollment) {
  if (enrollment.status !== 'draft' || openOrderOf(member, enrollment)) {
    throw refusal(409, 'native_cart_payment_already_started');
  }
}

export function quoteQuantity(
  member: Member,
  enrollment: Enrollment,
  {
    quantity,
    recipient,
    expectedRevision,
  }: { quantity: number; recipient: Recipient; expectedRevision: string },
) {
  refuseSecondOrder(member, enrollment);
  if (quantity > MOST_PACKAGES) throw refusal(422, 'cart_quantity_not_available');
  // The app must name the revision it last saw. Each successful quote replaces it, so repeating
  // the same call with the old revision is refused.
  if (expectedRevision !== revisionOf(member, enrollment)) {
    throw refusal(409, 'checkout_selection_revision_conflict');
  }
  const { world } = member;
  // Priced for the whole quantity and put into a copy, so the delivery stored in the enrollment
  // stays as it was. Throws when no pickup point has been chosen.
  const delivery = renewedDelivery(member, enrollment, quantity);
  const parts = pricedParts({ ...enrollment, delivery }, quantity);
  const quote: Quote = {
    ...{ enrollment, quantity, recipient },
    intent: world.newId('int_'),
    revisionId: world.newId('rev_'),
    expiresAtMs: world.clock.now() + QUOTE_LASTS_MS,
  };
  cartOf(member).quotes.push(quote);
  // From here on earlier quotes of this enrollment can no longer be ordered, even if their 15
  // minutes are not over.
  cartOf(member).revisions.set(enrollment.id, quote.revisionId);
  return {
    selection_receipt: { revision_id: quote.revisionId },
    intent: { quote: quote.intent },
    preview: {
      status: 'ready',
      totals: {
        total_payable_minor: parts.contributionMinor + parts.feeMinor,
        customer_fee_minor: parts.feeMinor,
      },
    },
  };
}

/** The request's id counts before anything else: an order whose answer was lost is found however late. */
export function createOrder(
  member: Member,
  enrollment: Enrollment,
  requestId: string,
  intent: string,
): Order {
  const { orders, quotes } = cartOf(member);
  // Must come before refuseSecondOrder: a repeated request would otherwise be refused because of
  // the very order it made the first time.
  const known = orders.find((order) => order.requestId === requestId);
  if (known) return known;
  refuseSecondOrder(member, enrollment);
  const { world } = member;
  const quote = quotes.find((each) => each.intent === intent && each.enrollment === enrollment);
  // The last moment is excluded: a quote made at 12:00 is already expired at exactly 12:15.
  if (!quote || world.clock.now() >= quote.expiresAtMs) throw refusal(409, 'checkout_quote_expired');
  if (quote.revisionId !== revisionOf(member, enrollment)) {
    throw refusal(409, 'checkout_selection_revision_conflict');
  }
  // The order gets a full hour of its own, counted from now and not from the quote.
  const order: Order = {
    id: world.newId('ord_'),
    ...{ requestId, enrollment, quantity: quote.quantity, recipient: quote.recipient },
    expiresAtMs: world.clock.now() + ORDER_LASTS_MS,
    ...{ isCancelled: false, hasAcceptedDocuments: false },
  };
  // Copied to the enrollment as well, since enrollmentRecord takes the name and phone from there.
  enrollment.recipient = quote.recipient;
  orders.push(order);
  return order;
}

export function findOrder(member: Member, id: string): Order {
  const order = cartOf(member).orders.find((each) => each.id === id);
  if (!order) throw refusal(404, 'cart_order_not_found');
  return order;
}

/**
 * A paid order is no longer open but still passes. Refused are orders that were cancelled or ran
 * out with no payment pending or paid.
 */
export function refuseWhenOver({ world }: Member, order: Order) {
  if (!isOpen(world, order) && order.payment?.status !== 'paid')
    throw refusal(409, 'cart_offer_order_expired');
}

/**
 * In these two states a payment fixes the order's price and stands in the way of another one.
 */
const holdsPrice = ({ status }: SupplyPayment) => status === 'pending' || status === 'paid';

/** At today's delivery price, unless a payment already holds another. */
export function reckonOffer(member: Member, order: Order, code: string | null): Price {
  refuseWhenOver(member, order);
  if (order.payment && holdsPrice(order.payment)) return order.payment.price;
  const { enrollment, quantity } = order;
  const delivery = renewedDelivery(member, enrollment, quantity);
  return discountedPrice(member, pricedParts({ ...enrollment, delivery }, quantity), code);
}

/** The payment that can be made now; a new one only when the last has run out. */
export function payOrder(member: Member, order: Order, returnTo: string): SupplyPayment {
  refuseWhenOver(member, order);
  const { enrollment, quantity, confirmed, payment } = order;
  if (payment && holdsPrice(payment)) return payment;
  // Checked only after a held payment has been returned, so asking again for a running payment
  // does not depend on the confirmation.
  if (!confirmed || !order.hasAcceptedDocuments) throw refusal(409, 'cart_offer_changed_refresh_required');
  if (runningPayment(member, enrollment)) throw refusal(409, 'native_cart_payment_already_started');
  order.payment = startPayment(member, { enrollment, quantity, price: confirmed }, returnTo);
  return order.payment;
}

/** The bank is asked to give the payment up, and may take its time. */
export function cancelOrder({ world }: Member, order: Order) {
  // A paid order is left untouched, and the caller gets no error.
  if (order.payment?.status === 'paid') return;
  order.isCancelled = true;
  // Only asks: decideAtBank ignores this if the bank has already told an outcome or holds the
  // payment as paid. As long as the payment is pending, isOpen still counts the order as open.
  if (order.payment) decideAtBank(world, order.payment.bank, 'expired');
}

/**
 * A pending or paid payment outweighs the cancellation, since money may have moved. After that the
 * cancellation outweighs the rest: a cancelled order whose payment failed is shown as expired, not
 * failed.
 */
export function orderPaymentStatus({ payment, isCancelled }: Order) {
  if (payment?.status === 'paid' || payment?.status === 'pending') return payment.status;
  if (isCancelled) return 'expired';
  return payment?.status ?? 'none';
}

export function letRunOut(member: Member, what: 'quotes' | 'orders') {
  // Zero is earlier than the present, so every entry is over at once, except that orders with a
  // pending payment stay open and paid ones stay paid.
  for (const each of cartOf(member)[what]) each.expiresAtMs = 0;
}
