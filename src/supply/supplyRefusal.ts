import type { Answer } from '@/lib/api/readAnswer';
import { readRecord, readText } from '@/lib/read';

const PAYMENT_UNAVAILABLE = 'Оплата временно недоступна. Попробуйте немного позже.';

const TEXTS = new Map([
  ['invalid_server_response', 'Сервис временно недоступен. Попробуйте ещё раз.'],
  ['membership_required_for_supply', 'Оплата доступна только после оформления членства.'],
  ['payment_legal_regime_acceptance_required', 'Нужно подтвердить условия участия.'],
  ['payment_provider_temporarily_unavailable', PAYMENT_UNAVAILABLE],
  ['tochka_config_invalid', PAYMENT_UNAVAILABLE],
  ['tochka_create_payment_failed', 'Банк не смог подготовить платёж. Попробуйте ещё раз немного позже.'],
  [
    'tochka_sbp_qr_register_failed',
    'Банк не смог подготовить оплату через СБП. Попробуйте ещё раз немного позже.',
  ],
  ['tochka_sbp_qr_timeout', 'Банк отвечает слишком долго. Попробуйте ещё раз.'],
  [
    'tochka_sbp_qr_network_error',
    'Не удалось связаться с банком. Проверьте соединение и попробуйте ещё раз.',
  ],
  ['payment_intent_in_progress', 'Платёж уже подготавливается. Подождите несколько секунд.'],
]);

const isBareIdentifier = (text: string) => /^\w+$/.test(text);

/** The body, whatever it is: an empty one is an empty record, and one that is not JSON names a code of ours. */
export function readSupplyApiJson({ text, json }: Pick<Answer, 'text' | 'json'>): unknown {
  if (!text.trim()) return {};
  return json === undefined ? { detail: { code: 'invalid_server_response' } } : json;
}

/** A code that we know in our words, else a sentence of the service's, else the caller's text. */
export function formatSupplyApiError(detail: unknown, otherwise: string): string {
  if (!detail) return otherwise;
  if (typeof detail === 'string') {
    const isForMachines = detail === 'Internal Server Error' || isBareIdentifier(detail);
    return TEXTS.get(detail) ?? (isForMachines ? otherwise : detail);
  }
  const { code, reason, message } = readRecord(detail);
  const sentence = readText(message);
  return (
    TEXTS.get(readText(code)) ??
    TEXTS.get(readText(reason)) ??
    (sentence && !isBareIdentifier(sentence) ? sentence : otherwise)
  );
}

/** For `requestJson`. The item's screen has a wording of its own. */
export const supplyRefusal =
  (otherwise: string, format = formatSupplyApiError) =>
  (answer: Answer): string => {
    const body = readSupplyApiJson(answer);
    return format(readRecord(body).detail ?? body, otherwise);
  };
