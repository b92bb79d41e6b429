/*
 * Takes every cart action through a single POST command, told apart by its action field. The usual
 * path is a quote, an order made from it, an offer shown, documents accepted, the offer confirmed
 * and a payment created; the order object carries the state from one step to the next. carryOut
 * deals first with actions that name an enrollment, then with those that name an order. Refusals
 * pass through a rewording step on their way out. Control routes change the carriers and make
 * quotes or orders run out.
 */
import { z } from 'zod';
import { readPath, readText } from '@/lib/read';
import { refusal } from '../../frame/answer';
import { DONE } from '../../frame/controls';
import { text } from '../../frame/fields';
import { openRoute, rewordingRefusals, route, type Area } from '../../frame/route';
import { memberByEmail } from '../../world/accounts';
import type { Member } from '../../world/member';
import {
  cancelOrder,
  cartContext,
  cartDocuments,
  cartOf,
  cartSettingsOf,
  createOrder,
  findOrder,
  letRunOut,
  orderPaymentStatus,
  payOrder,
  quoteQuantity,
  reckonOffer,
  refuseWhenOver,
  type Order,
} from '../../world/supply/cart';
import { findEnrollment } from '../../world/supply/enrollments';
import { askBank } from '../../world/supply/settlement';
import { needMembership } from './needMembership';
import { paymentUrl, returnAddress } from './payments';

const ofEnrollment = { enrollment_id: text };
const ofOrder = { order_id: text };
/**
 * Shared by preview and confirmation, so both accept the same terms. The only number of bonus
 * units accepted is zero.
 */
const offer = {
  ...ofOrder,
  offer_request_id: z.uuidv4(),
  requested_bonus_units: z.literal(0),
  promo_code: text.nullable(),
};

/**
 * Each action names either an enrollment or an order, never both, and carryOut relies on this to
 * divide them. The objects are strict, so a field of another action is refused. A phone number is
 * +7 and exactly ten digits, such as +79991234567.
 */
const operationSchema = z.discriminatedUnion('action', [
  z.strictObject({ action: z.literal('context'), ...ofEnrollment }),
  z.strictObject({
    action: z.literal('quantity_quote'),
    ...ofEnrollment,
    quantity: z.int().min(1),
    expected_revision_id: text,
    recipient_name: text.min(2),
    delivery_phone_e164: z.string().regex(/^\+7\d{10}$/),
  }),
  z.strictObject({ action: z.literal('create'), ...ofEnrollment, intent: z.strictObject({ quote: text }) }),
  z.strictObject({ action: z.literal('offer_preview'), ...offer }),
  z.strictObject({
    action: z.literal('accept_documents'),
    ...ofOrder,
    bundle_sha256: text,
    program_accepted: z.literal(true),
    payment_accepted: z.literal(false),
  }),
  z.strictObject({ action: z.literal('prepare'), ...ofOrder }),
  z.strictObject({ action: z.literal('offer_confirm'), ...offer, calculation_id: text }),
  z.strictObject({ action: z.literal('create_payment'), ...ofOrder }),
  z.strictObject({ action: z.literal('payment'), ...ofOrder }),
  z.strictObject({ action: z.literal('cancel'), ...ofOrder }),
]);

type Operation = z.output<typeof operationSchema>;

interface Call {
  requestId: string;
  returnTo: string;
  host: string;
}

const command = route(
  'POST /supply/cart/command',
  {
    headers: { 'x-request-id': z.uuidv4(), host: text.default('service'), origin: text.optional() },
    body: z.strictObject({ operation: operationSchema }),
  },
  ({ member, headers, body: { operation } }) => {
    // Comes before the command, so that carryOut starts from what the bank has to report by now.
    askBank(member);
    return carryOut(member, operation, {
      requestId: headers['x-request-id'],
      returnTo: returnAddress(headers.origin),
      host: headers.host,
    });
  },
);

function carryOut(member: Member, operation: Operation, { requestId, returnTo, host }: Call): object {
  // The presence of the key narrows the type to the three enrollment actions; each of them returns
  // inside this block.
  if ('enrollment_id' in operation) {
    const enrollment = findEnrollment(member, operation.enrollment_id);
    // Answered before the membership check, so the context can be read without a membership, while
    // a quote or an order cannot be made without one.
    if (operation.action === 'context') return cartContext(member, enrollment);
    needMembership(member);
    if (operation.action === 'create') {
      // The request id goes along so that a repeated request finds the order it has already made.
      return { order_id: createOrder(member, enrollment, requestId, operation.intent.quote).id };
    }
    return quoteQuantity(member, enrollment, {
      quantity: operation.quantity,
      recipient: { name: operation.recipient_name, phone: operation.delivery_phone_e164 },
      expectedRevision: operation.expected_revision_id,
    });
  }

  const order = findOrder(member, operation.order_id);
  switch (operation.action) {
    case 'offer_preview': {
      // Remembered on the order as the offer last shown; offer_confirm compares against it. A new
      // preview thus replaces the earlier one.
      const price = (order.offer = reckonOffer(member, order, operation.promo_code));
      return {
        amount_minor: price.amountMinor,
        benefit_minor: price.grossMinor - price.amountMinor,
        calculation_id: price.calculationId,
      };
    }
    case 'accept_documents':
      refuseWhenOver(member, order);
      // Accepted once, they hold for the order, whatever edition has come since.
      if (
        !order.hasAcceptedDocuments &&
        operation.bundle_sha256 !== cartDocuments(member.world).bundle_sha256
      ) {
        throw refusal(409, 'cart_document_revision_conflict');
      }
      order.hasAcceptedDocuments = true;
      return {};
    // Changes nothing: it only tells the app whether the order can still go on.
    case 'prepare':
      refuseWhenOver(member, order);
      return {};
    case 'offer_confirm': {
      // Reckoned anew, because the price may have moved since the preview.
      const price = reckonOffer(member, order, operation.promo_code);
      const isLatest = order.offer?.calculationId === operation.calculation_id;
      // Two things must hold: the id is that of the latest preview, and the same terms still give
      // that id now. After previews A and B, confirming A fails the first test; after preview B
      // and a new delivery fee, confirming B fails the second.
      if (!isLatest || price.calculationId !== operation.calculation_id) {
        throw refusal(409, 'cart_offer_changed_refresh_required');
      }
      // Keeps the freshly reckoned price, which by now has the same calculation id as the one
      // shown.
      order.confirmed = price;
      return {};
    }
    case 'create_payment': {
      const payment = payOrder(member, order, returnTo);
      // A paid order gets no address, so a repeated press cannot lead back to the bank.
      if (payment.status === 'paid') return { paid: true };
      return { payment_url: paymentUrl(host, payment), paid: false, payment_status: payment.status };
    }
    case 'payment':
      // An order without a payment is simply not paid; the lookup does not fail.
      return { paid: order.payment?.status === 'paid', payment_status: orderPaymentStatus(order) };
    case 'cancel':
      cancelOrder(member, order);
      return {};
  }
}

/** The cart has fewer words for a refused promotion than the ordinary payment. */
const IN_CART_WORDS: Record<string, string> = {
  promotion_outside_period: 'promotion_not_active',
  promotion_total_limit_reached: 'promotion_not_active',
  promotion_no_eligible_amount: 'promotion_not_active',
};

/**
 * Only the code changes, the status stays. A code outside the table passes through untouched, so
 * three different promotion refusals reach the app as one.
 */
const commandInCartWords = rewordingRefusals(command, (refused) => {
  const { status, body } = refused.answer;
  const code = IN_CART_WORDS[readText(readPath(body, 'detail.code'))];
  return code ? refusal(status, code) : refused;
});

const setCart = openRoute(
  'POST /__control/supply/cart',
  { body: z.strictObject({ carriers: z.array(z.enum(['ozon', 'fivepost'])) }) },
  ({ world, body }) => {
    // Replaces the whole list, and for the world rather than for one member.
    cartSettingsOf(world).carriers = body.carriers;
    return DONE;
  },
);

const runOut = openRoute(
  'POST /__control/supply/cart/run-out',
  { body: z.strictObject({ email: text, what: z.enum(['quotes', 'orders']) }) },
  ({ world, body }) => {
    letRunOut(memberByEmail(world, body.email), body.what);
    return DONE;
  },
);

const orderRecord = (order: Order) => ({
  order_id: order.id,
  enrollment_id: order.enrollment.id,
  quantity: order.quantity,
  is_cancelled: order.isCancelled,
  payment_status: orderPaymentStatus(order),
});

export const supplyCartArea: Area = {
  routes: [commandInCartWords],
  controls: [setCart, runOut],
  // Shows cancelled orders as well, marked by is_cancelled.
  describe: (member) => ({ cart_orders: cartOf(member).orders.map(orderRecord) }),
};
