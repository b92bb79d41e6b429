/*
 * Asks the service what a promotion code would do to an order and lets only a consistent answer
 * through. `previewPromotion` turns refusals into text for the member, then `readPromotionOffer`
 * checks that the answer belongs to this order and code and that its sums agree. The helpers for
 * code and amount serve the input before the request and the display after it.
 */
import { pathSegment } from '@/lib/api/pathSegment';
import { requestJson } from '@/lib/api/requestJson';
import { formatGrouped } from '@/lib/numbers';
import { isRecord, readRecord } from '@/lib/read';

/** What a code does to one order. Amounts are whole kopecks. */
export type PromotionOffer = NonNullable<ReturnType<typeof readPromotionOffer>>;

const REFUSALS = new Map([
  ['promotion_account_limit_reached', 'Вы уже использовали этот промокод.'],
  ['promotion_total_limit_reached', 'Лимит промокода исчерпан.'],
  ['promotion_outside_period', 'Промокод сейчас не действует.'],
  ['promotion_no_eligible_amount', 'Промокод не подходит к выбранной позиции.'],
  ['promotion_not_active', 'Промокод не найден или отключён.'],
  ['promotion_reservation_closed', 'Предыдущее оформление закрыто. Создайте новую заявку.'],
  ['promotion_payment_already_started', 'Оплата уже создана. Промокод можно применить в новом оформлении.'],
]);

/**
 * Comes before `isPromotionCode`, which accepts capitals only: " ab-12 " becomes "AB-12" and
 * passes.
 */
export const normalizePromotionCode = (text: string) => text.trim().toUpperCase();

/**
 * 4 to 32 characters, of which the first is a letter or digit. Letters outside A–Z fail, even
 * those that look the same.
 */
export const isPromotionCode = (code: string) => /^[A-Z0-9][A-Z0-9_-]{3,31}$/.test(code);

/** "2 490 ₽", "123,4 ₽". */
export const formatPromotionAmount = (kopecks: number) => `${formatGrouped(kopecks / 100, 2)}\u00a0₽`;

/**
 * Refuses fractions and numbers sent as text. Zero and negatives pass, so signs need a check of
 * their own.
 */
const isKopecks = (value: unknown): value is number => Number.isSafeInteger(value);

/** Null for sums that don't add up, or are another order's or another code's: they must not be paid. */
function readPromotionOffer(value: unknown, enrollmentId: string, code: string) {
  if (!isRecord(value)) return null;
  const { gross_minor, benefit_minor, amount_minor, calculation_id } = value;
  const promotion = readRecord(value.promotion);
  // Compared exactly: `code` must be spelled as the service sends it back, capitals included.
  const isFor = value.enrollment_id === enrollmentId && promotion.code === code;
  if (!isFor || !isKopecks(gross_minor) || !isKopecks(benefit_minor) || !isKopecks(amount_minor)) return null;
  // 300000 less 50000 must be charged as 250000; 249900 gives null. So does a discount that leaves
  // nothing to pay.
  if (amount_minor <= 0 || gross_minor - benefit_minor !== amount_minor) return null;
  if (typeof calculation_id !== 'string' || !/^[0-9a-f]{64}$/.test(calculation_id)) return null;
  // The two partial discounts fall back to 0 when unreadable, as the sum check doesn't use them.
  return {
    code,
    discount_minor: isKopecks(promotion.amount_minor) ? promotion.amount_minor : 0,
    personal_benefit_minor: isKopecks(value.personal_benefit_minor) ? value.personal_benefit_minor : 0,
    /** Before the discounts. */
    gross_minor,
    /** What is charged. */
    amount_minor,
    calculation_id,
    /** The code is bound to a payment. */
    confirmed: value.confirmed === true,
  };
}

interface PreviewRequest {
  userId: string;
  enrollmentId: string;
  code: string;
  signal?: AbortSignal;
}

/** Binds nothing. Its failures are worded for the member. */
export async function previewPromotion({ userId, enrollmentId, code, signal }: PreviewRequest) {
  const answer = await requestJson(`/supply/enrollments/${pathSegment(enrollmentId)}/promotion-preview`, {
    userId,
    signal,
    body: { promo_code: code },
    accept: ({ ok }) => ok === true,
    refusal: (refused) => REFUSALS.get(refused.code) ?? 'Не удалось проверить промокод. Повторите запрос.',
  });
  const offer = readPromotionOffer(answer.offer, enrollmentId, code);
  if (!offer) throw new Error('Сумма не подтверждена.');
  return offer;
}
