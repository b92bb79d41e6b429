/** A message may quote a whole answer of the service. */
const MAX_QUOTE_LENGTH = 160;
const NO_CONNECTION = /failed to fetch|fetch failed|network|load failed|timed? ?out/i;

/** Our own messages speak to the member. The network's and the service's are in English, and need a word first. */
export function failureWording(message: string): string {
  if (/^[А-ЯЁ]/.test(message)) return message;
  if (NO_CONNECTION.test(message)) return 'Нет связи с сервером. Проверь подключение к интернету.';
  const quote = message.length > MAX_QUOTE_LENGTH ? `${message.slice(0, MAX_QUOTE_LENGTH)}…` : message;
  return `Не удалось выполнить запрос.\n${quote}`;
}
