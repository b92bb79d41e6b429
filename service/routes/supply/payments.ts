import { z } from 'zod';
import { SECOND_MS } from '@/lib/clock';
import { readPath, readText } from '@/lib/read';
import { Refusal, refusal, textRefusal } from '../../frame/answer';
import { DONE } from '../../frame/controls';
import { text } from '../../frame/fields';
import { openRoute, rewordingRefusals, route, type Area, type Route } from '../../frame/route';
import { memberByEmail } from '../../world/accounts';
import type { Member } from '../../world/member';
import { bankOf } from '../../world/supply/bank';
import { openOrderOf } from '../../world/supply/cart';
import {
  enrollmentRecord,
  findEnrollment,
  renewedDelivery,
  type Enrollment,
} from '../../world/supply/enrollments';
import {
  APP_LINK,
  paymentsOf,
  pricedParts,
  runningPayment,
  startPayment,
  type SupplyPayment,
} from '../../world/supply/payments';
import { fullPrice, toMinor } from '../../world/supply/price';
import { discountedPrice, promotionsOf } from '../../world/supply/promotions';
import { askBank } from '../../world/supply/settlement';
import { needMembership } from './needMembership';
import { withSignInMessage } from './withSignInMessage';

const enrollmentPath = { params: { id: text } };
const promoCode = z.string().regex(/^[A-Z0-9][A-Z0-9_-]{3,31}$/);

const refresh = route(
  'POST /supply/enrollments/:id/refresh-payment-status',
  enrollmentPath,
  ({ member, params }) => {
    const enrollment = findEnrollment(member, params.id);
    askBank(member);
    const latest = paymentsOf(member).findLast((each) => each.enrollment === enrollment);
    return {
      ok: true,
      enrollment: enrollmentRecord(member, enrollment),
      payment: { status: latest?.status ?? 'pending' },
    };
  },
);

const isPayable = ({ status }: Enrollment) =>
  status === 'draft' || status === 'awaiting_payment' || status === 'payment_expired';

const previewPromotion = route(
  'POST /supply/enrollments/:id/promotion-preview',
  { ...enrollmentPath, body: z.strictObject({ promo_code: promoCode }) },
  ({ member, params, body: { promo_code } }) => {
    const enrollment = findEnrollment(member, params.id);
    askBank(member);
    if (!isPayable(enrollment)) throw refusal(409, 'promotion_reservation_closed');
    const running = runningPayment(member, enrollment);
    if ((running && running.price.code !== promo_code) || openOrderOf(member, enrollment)) {
      throw refusal(409, 'promotion_payment_already_started');
    }
    const price = running?.price ?? discountedPrice(member, pricedParts(enrollment), promo_code);
    return {
      ok: true,
      offer: {
        enrollment_id: enrollment.id,
        promotion: { code: promo_code, amount_minor: price.promotionMinor },
        personal_benefit_minor: price.personalMinor,
        gross_minor: price.grossMinor,
        benefit_minor: price.grossMinor - price.amountMinor,
        amount_minor: price.amountMinor,
        calculation_id: price.calculationId,
        confirmed: Boolean(running),
      },
    };
  },
);

const recipientSchema = z.strictObject({
  recipient_full_name: text.min(2),
  recipient_phone_e164: z.string().regex(/^\+7\d{10}$/),
  expected_total_payable_rub: z.number().positive().optional(),
});

const intentSchema = z.union([
  recipientSchema,
  recipientSchema.extend({
    promo_code: promoCode,
    promotion_calculation_id: z.string().regex(/^[0-9a-f]{64}$/),
    promotion_request_id: z.uuidv4(),
  }),
]);

interface Agreed {
  totalRub?: number;
  promotion?: { code: string; calculationId: string };
}

const PROMOTION_ENDED = 'Промокод больше не действует. Создайте новую заявку.';

function preparePayment(member: Member, enrollment: Enrollment, agreed: Agreed, returnTo: string) {
  if (!isPayable(enrollment)) {
    throw refusal(409, 'supply_enrollment_closed', 'Эта заявка уже закрыта или оплачена.');
  }
  if (openOrderOf(member, enrollment)) throw refusal(409, 'payment_intent_in_progress');
  const running = runningPayment(member, enrollment);
  if (running) {
    const isOther = agreed.promotion && agreed.promotion.code !== running.price.code;
    if (isOther) throw refusal(409, 'payment_intent_in_progress');
    return running;
  }

  enrollment.delivery = renewedDelivery(member, enrollment);
  const { totalRub } = enrollment.delivery;
  if (agreed.totalRub !== undefined && toMinor(agreed.totalRub) !== toMinor(totalRub)) {
    throw refusal(409, 'delivery_price_changed', undefined, { total_payable_rub: totalRub });
  }
  const price = agreed.promotion
    ? agreedDiscount(member, enrollment, agreed.promotion)
    : fullPrice(pricedParts(enrollment));
  const payment = startPayment(member, { enrollment, quantity: 1, price }, returnTo);
  enrollment.status = 'awaiting_payment';
  return payment;
}

function agreedDiscount(
  member: Member,
  enrollment: Enrollment,
  { code, calculationId }: NonNullable<Agreed['promotion']>,
) {
  try {
    const price = discountedPrice(member, pricedParts(enrollment), code);
    if (price.calculationId === calculationId) return price;
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    throw refusal(409, readText(readPath(error.answer.body, 'detail.code')), PROMOTION_ENDED);
  }
  throw refusal(409, 'promotion_offer_changed', 'Скидка изменилась. Примените промокод ещё раз.');
}

/** Both are missing when the call doesn't come over HTTP, or not from a browser. */
const callerHeaders = { host: text.default('service'), origin: text.optional() };

export const returnAddress = (origin: string | undefined) =>
  origin ? `${origin}/supply/payment-result` : APP_LINK;

export const paymentUrl = (host: string, { bank }: SupplyPayment) =>
  `http://${host}/bank/payments/${bank.id}`;

const INTENT = 'POST /supply/enrollments/:id/payment-intent';

const payWithRecipient = route(
  INTENT,
  {
    ...enrollmentPath,
    headers: {
      ...callerHeaders,
      'x-request-id': z.string().regex(/^supply_payment_.+_\d+_[0-9a-z]{8}$/),
    },
    body: intentSchema,
  },
  ({ member, params, headers, body }) => {
    needMembership(member);
    const enrollment = findEnrollment(member, params.id);
    askBank(member);
    const promotion =
      'promo_code' in body
        ? { code: body.promo_code, calculationId: body.promotion_calculation_id }
        : undefined;
    const agreed = { totalRub: body.expected_total_payable_rub, promotion };
    const payment = preparePayment(member, enrollment, agreed, returnAddress(headers.origin));
    enrollment.recipient = { name: body.recipient_full_name, phone: body.recipient_phone_e164 };
    return {
      ok: true,
      request_id: headers['x-request-id'],
      payment: { payment_url: paymentUrl(headers.host, payment) },
    };
  },
);

/** An old screen pays for whatever the enrollment has, and reads nothing but a text from a refusal. */
const payAsStored = rewordingRefusals(
  route(INTENT, { ...enrollmentPath, headers: callerHeaders }, ({ member, params, headers }) => {
    needMembership(member);
    const enrollment = findEnrollment(member, params.id);
    askBank(member);
    if (!enrollment.recipient) throw textRefusal(409, 'Укажите получателя в новой форме оплаты.');
    const payment = preparePayment(member, enrollment, {}, returnAddress(headers.origin));
    return { ok: true, payment: { payment_url: paymentUrl(headers.host, payment) } };
  }),
  (refused) => {
    const { status, body } = refused.answer;
    const message = readText(readPath(body, 'detail.message'));
    return message ? textRefusal(status, message) : refused;
  },
);

const payment: Route = {
  ...payWithRecipient,
  check: (request, params) =>
    (request.body === undefined ? payAsStored : payWithRecipient).check(request, params),
};

/** Settles the member's latest payment, or that of one enrollment, whatever the bank's page was told. */
const settle = openRoute(
  'POST /__control/supply/payment',
  {
    body: z.strictObject({
      email: text,
      enrollment_id: text.optional(),
      status: z.enum(['paid', 'expired', 'cancelled', 'failed']),
    }),
  },
  ({ world, body }) => {
    const member = memberByEmail(world, body.email);
    const latest = paymentsOf(member).findLast(
      ({ enrollment, status }) =>
        status === 'pending' && (!body.enrollment_id || enrollment.id === body.enrollment_id),
    );
    if (!latest) throw refusal(404, 'no_running_payment');
    latest.bank.outcome = { status: body.status, knownFromMs: world.clock.now() };
    return DONE;
  },
);

const setBank = openRoute(
  'POST /__control/bank',
  { body: z.strictObject({ reports_after_s: z.number().min(0).nullable() }) },
  ({ world, body: { reports_after_s } }) => {
    bankOf(world).reportsAfterMs = reports_after_s === null ? Infinity : reports_after_s * SECOND_MS;
    return DONE;
  },
);

const setPromotion = openRoute(
  'POST /__control/supply/promotion',
  {
    body: z.strictObject({
      code: promoCode,
      percent: z.number().min(0).max(100).optional(),
      rub: z.number().min(0).optional(),
      refused_with: text.startsWith('promotion_').optional(),
    }),
  },
  ({ world, body: { code, ...promotion } }) => {
    promotionsOf(world).set(code, promotion);
    return DONE;
  },
);

export const supplyPaymentsArea: Area = {
  routes: [refresh, previewPromotion, withSignInMessage(payment)],
  controls: [settle, setBank, setPromotion],
  describe: (member) => ({
    payments: paymentsOf(member).map(({ bank, enrollment, quantity, price, status }) => ({
      payment_id: bank.id,
      enrollment_id: enrollment.id,
      quantity,
      amount_minor: price.amountMinor,
      status,
    })),
  }),
};
