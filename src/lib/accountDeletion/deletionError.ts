/** Each way a deletion can stall: its code, and the text that the member reads. */
const FAILURES = {
  signInNeeded: ['auth_required', 'Нужно подтвердить email удаляемого профиля, чтобы завершить удаление.'],
  signInTooOld: ['recent_auth_required', 'Подтвердите email кодом из письма, чтобы завершить удаление.'],
  accessClosed: [
    'completion_unverifiable',
    'Сервер уже закрыл доступ к профилю, но в старом запросе нет доказательства завершения. Локальные данные сохранены — обратитесь в поддержку.',
  ],
  oldRequestRefused: [
    'completion_unverifiable',
    'Статус старого запроса нельзя безопасно подтвердить после закрытия доступа. Локальные данные сохранены — обратитесь в поддержку.',
  ],
  requestUnanswered: [
    'network_unavailable',
    'Нет связи с сервером. Локальные данные сохранены — повторите попытку при наличии сети.',
  ],
  requestUnsupported: [
    'server_rejected',
    'Сервер пока не поддерживает удаление профиля. Запрос сохранён — повторите позже.',
  ],
  requestPostponed: [
    'server_rejected',
    'Сервер временно не завершил удаление. Запрос сохранён — повторите позже.',
  ],
  requestRefused: [
    'server_rejected',
    'Сервер не принял запрос на удаление. Профиль не удалён, локальные данные сохранены.',
  ],
  receiptInvalid: [
    'receipt_invalid',
    'Сервер не подтвердил безопасное удаление. Локальные данные сохранены.',
  ],
  statusNotAskable: [
    'status_unavailable',
    'В сохранённом запросе нет безопасного подтверждения статуса. Локальные данные сохранены.',
  ],
  statusUnanswered: [
    'network_unavailable',
    'Нет связи с сервером. Локальные данные сохранены — проверьте статус при наличии сети.',
  ],
  statusUnknown: [
    'status_unavailable',
    'Сервер не подтвердил статус удаления. Локальные данные сохранены — повторите проверку или обратитесь в поддержку.',
  ],
  statusRefused: ['server_rejected', 'Не удалось проверить статус удаления. Локальные данные сохранены.'],
  statusInvalid: ['receipt_invalid', 'Сервер вернул неподтверждённый статус. Локальные данные сохранены.'],
  onHold: [
    'manual_hold',
    'Удаление ожидает безопасной проверки администратором. Локальные данные пока сохранены.',
  ],
  failed: [
    'server_failed',
    'Сервер не завершил удаление. Запрос сохранён для повторной обработки администратором, локальные данные пока сохранены.',
  ],
  stillProcessing: [
    'server_processing',
    'Сервер продолжает удаление профиля. Локальные данные будут очищены только после подтверждения завершения.',
  ],
} as const;

/**
 * Callers name a failure by its key, so a misspelt one doesn't compile and code and text can't be
 * mixed up.
 */
export type DeletionFailure = keyof typeof FAILURES;

/**
 * Carries a failure to the caller in two forms: a code to branch on and a message to show. Several
 * failures share a code, for example `completion_unverifiable` for both refusals after
 * confirmation, so the code alone doesn't tell which one occurred.
 */
export class AccountDeletionRecoveryError extends Error {
  override readonly name = 'AccountDeletionRecoveryError';
  /**
   * The union of the first entries in the table. It relies on `as const` there; without it the
   * type would widen to string.
   */
  readonly code: (typeof FAILURES)[DeletionFailure][0];
  /**
   * Absent when there was no answer to take it from, as with `requestUnanswered`. It isn't proof
   * of an answer either: missing sign-in headers are reported as 401 before anything is sent.
   */
  readonly httpStatus?: number;

  constructor(failure: DeletionFailure, httpStatus?: number) {
    // Looked up before `super`, which needs the message; this is allowed because it doesn't touch
    // `this`.
    const [code, message] = FAILURES[failure];
    super(message);
    this.code = code;
    this.httpStatus = httpStatus;
  }
}
