const MESSAGES: Partial<Record<number, string>> = {
  401: 'Войдите в аккаунт заново.',
  403: 'Профиль недоступен. Подопечный должен разрешить доступ действующему тренеру.',
  409: 'Данные изменились. Обновите раздел и подтвердите выбор заново.',
};

/** A refused coaching request, worded by its status. Those of the schedule are a `ScheduleError`. */
export class DataError extends Error {
  constructor(readonly status: number) {
    super(MESSAGES[status] ?? 'Не удалось подтвердить результат. Повторите запрос.');
  }
}
