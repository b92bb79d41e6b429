import { apiFetch } from '@/lib/api/apiAccess';
import { ApiError } from '@/lib/api/apiError';
import { pathSegment } from '@/lib/api/pathSegment';
import { requestAnswer, requestJson } from '@/lib/api/requestJson';
import { clock, SECOND_MS } from '@/lib/clock';
import { log } from '@/lib/log';
import { firstText, isRecord, readLenientNumber, readRecord, readText } from '@/lib/read';
import { endingDeadSession } from '@/lib/session/endingDeadSession';
import { readSupplyEnrollment, type SupplyEnrollment } from '@/supply/records/supplyEnrollment';
import { formatSupplyApiError, readSupplyApiJson } from '@/supply/supplyRefusal';
import type { DeliveryRecipient } from './deliveryRecipient';

const pathOf = (enrollmentId: string, rest = '') => `/supply/enrollments/${pathSegment(enrollmentId)}${rest}`;

export async function fetchEnrollment(
  userId: string,
  enrollmentId: string,
  signal?: AbortSignal,
  whenUnreadable = 'Некорректный ответ по заявке',
): Promise<SupplyEnrollment> {
  if (!userId) throw new Error('Для оформления участия и оплаты войдите по email.');
  const answer = await requestJson(pathOf(enrollmentId), {
    userId,
    signal,
    query: { t: clock.now() },
    through: endingDeadSession(apiFetch),
    refusal: ({ status }) => `HTTP ${status}`,
  });
  const enrollment = answer.ok === true && readSupplyEnrollment(answer.enrollment);
  if (!enrollment) throw new Error(whenUnreadable);
  return enrollment;
}

/** Maps from a metric such as "protein_eq_g" to its amount. */
export interface EnrollmentQuota {
  totals: Record<string, unknown>;
  remain: Record<string, unknown>;
  used: Record<string, unknown>;
}

/** Null when there is none, for whatever reason: the order is complete without it. */
export async function fetchEnrollmentQuota(
  userId: string,
  enrollmentId: string,
): Promise<EnrollmentQuota | null> {
  const answer = await requestJson(pathOf(enrollmentId, '/quota'), {
    userId,
    query: { t: clock.now() },
    accept: ({ ok, quota }) => ok === true && isRecord(quota),
  }).catch(() => null);
  if (!answer) return null;
  const { totals, remain, used } = readRecord(answer.quota);
  return { totals: readRecord(totals), remain: readRecord(remain), used: readRecord(used) };
}

/** The service asks the bank first. Each of these may be the one that brings the money's arrival. */
const CHECK_TIMEOUT_MS = 20 * SECOND_MS;

export async function fetchPaymentStatus(userId: string, enrollmentId: string, reason: string) {
  try {
    const answer = await requestAnswer(pathOf(enrollmentId, '/refresh-payment-status'), {
      userId,
      method: 'POST',
      timeoutMs: CHECK_TIMEOUT_MS,
    });
    const { ok, enrollment, payment, detail } = readRecord(readSupplyApiJson(answer));
    const record = readSupplyEnrollment(enrollment);
    const paymentStatus = readText(readRecord(payment).status);
    log.info('SUPPLY_PAYMENT_REFRESH', {
      reason,
      status: answer.status,
      ok: ok === true,
      paymentStatus,
      enrollmentStatus: record?.status,
    });
    if (!answer.ok || ok !== true) {
      const text = formatSupplyApiError(detail, 'Не удалось проверить оплату. Попробуйте ещё раз.');
      throw new ApiError(answer, text);
    }
    return { enrollment: record, isPaid: record?.status === 'active' || paymentStatus === 'paid' };
  } catch (error) {
    const { name, status, message } = readRecord(error);
    log.warn('SUPPLY_PAYMENT_REFRESH_FAILED', { reason, name, status, message });
    return null;
  }
}

export interface PaymentIntent extends DeliveryRecipient {
  /** The total that the member has agreed to, before any discount. */
  expected_total_payable_rub?: number;
  promo_code?: string;
  promotion_calculation_id?: string;
  promotion_request_id?: string;
}

/** The delivery has become dearer or cheaper since the member saw the total. Nothing has been paid. */
export class PriceChangedError extends Error {
  constructor(readonly totalRub: number) {
    super('delivery_price_changed');
  }
}

/** Gives the payment's link. An `ApiError` or a `PriceChangedError` means that no payment was made under the id. */
export async function createPaymentIntent(
  userId: string,
  enrollmentId: string,
  requestId: string,
  intent: PaymentIntent,
): Promise<string> {
  const answer = await requestAnswer(pathOf(enrollmentId, '/payment-intent'), {
    userId,
    through: endingDeadSession(apiFetch),
    body: intent,
    moreHeaders: { 'X-Request-ID': requestId },
  });
  const { ok, request_id, payment, detail } = readRecord(readSupplyApiJson(answer));
  const { code, total_payable_rub } = readRecord(detail);
  log.info('SUPPLY_PAYMENT_INTENT_RESPONSE', {
    status: answer.status,
    ok: ok === true,
    code: readText(code),
    requestId: firstText(request_id, requestId),
  });
  if (answer.status === 409 && code === 'delivery_price_changed') {
    const totalRub = readLenientNumber(total_payable_rub) ?? 0;
    if (totalRub <= 0) throw new ApiError(answer, 'Не удалось подтвердить стоимость');
    throw new PriceChangedError(totalRub);
  }
  const { payment_url } = readRecord(payment);
  if (!answer.ok || ok !== true || !payment_url) {
    const text = formatSupplyApiError(detail, 'Не удалось подготовить оплату. Попробуйте ещё раз.');
    // The service speaks JSON. Behind a gateway's page or empty answer it may have made the payment.
    throw answer.json === undefined ? new Error(text) : new ApiError(answer, text);
  }
  const link = readText(payment_url);
  if (!link) throw new ApiError(answer, 'Платёжная ссылка не получена');
  return link;
}

/** For whatever the order holds, as an old screen pays it. */
export async function createStoredPayment(userId: string, enrollmentId: string): Promise<string> {
  const { payment } = await requestJson(pathOf(enrollmentId, '/payment-intent'), {
    userId,
    method: 'POST',
    through: endingDeadSession(apiFetch),
    accept: (answer) => answer.ok === true && readRecord(answer.payment).payment_url,
    refusal: ({ payload }) =>
      typeof payload.detail === 'string' ? payload.detail : 'Не удалось подготовить оплату',
  });
  const link = readText(readRecord(payment).payment_url);
  if (!link) throw new Error('Платёжная ссылка не получена');
  return link;
}
