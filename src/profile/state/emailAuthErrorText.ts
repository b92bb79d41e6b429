const TEXTS = {
  email_already_in_use: 'Этот email уже привязан к другому аккаунту.',
  invalid_code: 'Неверный код подтверждения.',
  code_expired: 'Срок действия кода истёк. Запросите новый код.',
  attempts_exhausted: 'Превышено число попыток. Запросите новый код.',
  code_not_found: 'Код не найден. Запросите новый код.',
  already_confirmed: 'Этот код уже был подтверждён.',
  email_invalid: 'Введите корректный email.',
  email_required: 'Введите email.',
  invalid_purpose: 'Ошибка назначения запроса.',
  cooldown: 'Подождите немного перед повторной отправкой кода.',
  resend_too_early: 'Код уже отправлен. Подождите немного перед повторной отправкой.',
  email_delivery_failed: 'Не удалось отправить письмо. Попробуйте позже.',
  email_request_failed: 'Не удалось отправить код.',
  email_confirm_failed: 'Не удалось подтвердить код.',
};

/** The first code that the message contains decides; any other message stands as it is. */
export function emailAuthErrorText(message: string): string {
  const known = Object.entries(TEXTS).find(([code]) => message.includes(code));
  return known?.[1] ?? (message.trim() || 'Неизвестная ошибка.');
}
