/*
 * Sends one cart operation to the service and turns a refused answer into an ApiError with a text
 * for the member. The operation union fixes which fields go with which action. nativeCartCommand
 * posts the chosen operation under a request id and resolves to the plain JSON record, which
 * callers pass through the readers in nativeCartRecords. For a refusal it hands requestJson a
 * function that looks for a code and finds its text in REFUSALS.
 */
import { ApiError } from '@/lib/api/apiError';
import type { Sender } from '@/lib/api/memberRequest';
import type { Answer } from '@/lib/api/readAnswer';
import { requestJson } from '@/lib/api/requestJson';
import { SECOND_MS } from '@/lib/clock';
import { firstText, type JsonRecord, readPath } from '@/lib/read';
import { crypto } from '@/platform/crypto';

interface OfferTerms {
  order_id: string;
  offer_request_id: string;
  requested_bonus_units: 0;
  promo_code: string | null;
}

export type NativeCartOperation =
  | { action: 'context'; enrollment_id: string }
  | {
      action: 'quantity_quote';
      enrollment_id: string;
      quantity: number;
      /**
       * Has to be the latest revision known: createCartQuotes takes it from each quote's receipt,
       * and from a fresh context after a failure.
       */
      expected_revision_id: string;
      recipient_name: string;
      delivery_phone_e164: string;
    }
  | { action: 'create'; enrollment_id: string; intent: unknown }
  | ({ action: 'offer_preview' } & OfferTerms)
  | {
      action: 'accept_documents';
      order_id: string;
      bundle_sha256: string;
      program_accepted: true;
      payment_accepted: false;
    }
  | ({ action: 'offer_confirm'; calculation_id: string } & OfferTerms)
  | { action: 'prepare' | 'create_payment' | 'payment' | 'cancel'; order_id: string };

const TIMEOUT_MS = 30 * SECOND_MS;

export const COMMAND_FAILED = 'Не удалось завершить действие. Повторите попытку.';

const REFUSALS = new Map([
  ['checkout_selection_revision_conflict', 'Выбор изменился на другом устройстве. Обновите расчёт.'],
  ['checkout_quote_expired', 'Срок расчёта истёк. Обновите расчёт.'],
  ['cart_offer_order_expired', 'Срок оформления истёк. Закройте его и повторите расчёт.'],
  ['cart_offer_changed_refresh_required', 'Условия изменились. Обновите итог перед оплатой.'],
  ['cart_document_revision_conflict', 'Условия участия обновились. Откройте оформление заново.'],
  ['promotion_not_active', 'Промокод не найден или отключён.'],
  ['promotion_invalid_code', 'Проверьте промокод.'],
  ['promotion_account_limit_reached', 'Вы уже использовали этот промокод.'],
  ['native_cart_payment_already_started', 'Для этой заявки уже начата оплата.'],
  ['rate_limited', 'Подождите немного и повторите запрос.'],
]);

function refusal(answer: Answer): ApiError {
  const { payload, status } = answer;
  // The first text found wins, so a code in the body goes before the bare status. A body of {
  // detail: { code: 'rate_limited' } } gives 'rate_limited'.
  const code = firstText(payload.code, readPath(payload, 'detail.code'), payload.detail, status);
  // A code without an entry, such as a plain status, gets the general text, while the error still
  // carries the code itself.
  return new ApiError({ ...answer, code }, REFUSALS.get(code) ?? COMMAND_FAILED);
}

/** One step of the cart. Repeated under the same request id, it is done once. */
export function nativeCartCommand(
  operation: NativeCartOperation,
  requestId: string = crypto.randomUuid(),
  sender: Sender = {},
): Promise<JsonRecord> {
  // The sender is spread first, so it can add a signal but can't replace the timeout, body,
  // headers or refusal set below it. Without a requestId each call gets a new one, so a repeat of
  // the same step must pass the earlier id.
  return requestJson('/supply/cart/command', {
    ...sender,
    timeoutMs: TIMEOUT_MS,
    body: { operation },
    moreHeaders: { 'X-Request-ID': requestId },
    refusal,
  });
}
