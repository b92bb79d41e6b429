import { JSON_CONTENT } from '@/lib/api/memberRequest';
import type { Answer } from '@/lib/api/readAnswer';
import { requestAnswer } from '@/lib/api/requestJson';
import { SECOND_MS } from '@/lib/clock';
import { coachingEnabled } from '@/lib/coaching/coachingEnabled';
import { type JsonRecord, readText } from '@/lib/read';
import { type AuthHeaders, loadAuthSession, signedInUserId } from '@/lib/session/authSession';

const TIME_LIMIT_MS = 15 * SECOND_MS;

/** With these the service refuses for good. After anything else the same request may still succeed. */
export const FINAL_STATUSES: readonly number[] = [400, 401, 403, 404, 409, 422];

const MESSAGES = new Map([
  ['coaching_inquiry_already_pending', 'Вы уже отправили запрос этому тренеру.'],
  [
    'coaching_public_text_profanity',
    'Уберите ненормативную лексику из имени или текста. После этого можно сохранить.',
  ],
  ['coaching_directory_revision_conflict', 'Данные изменились. Обновите экран перед новой попыткой.'],
  ['coaching_access_denied', 'Действие недоступно. Проверьте подключение и доступ к тренерскому разделу.'],
  ['coaching_inquiry_already_resolved', 'Этот запрос уже обработан.'],
  ['coaching_photo_daily_limit', 'Лимит фотографий на сегодня исчерпан.'],
  ['coaching_photo_invalid', 'Не удалось прочитать фото. Выберите другое изображение.'],
]);

/** Its message is for the member. */
export class DirectoryError extends Error {
  readonly definitive: boolean;

  constructor(
    message: string,
    /** 0 when the service has given none. */
    readonly status = 0,
    readonly payload: JsonRecord = {},
  ) {
    super(message);
    this.definitive = FINAL_STATUSES.includes(status);
  }
}

/** Fails with a status, as the service does when it finds the token to be another member's. */
export async function directoryHeaders(owner: string): Promise<AuthHeaders> {
  const session = await loadAuthSession();
  const token = readText(session?.access_token);
  if (!coachingEnabled || !owner || signedInUserId(session) !== owner || !token) {
    throw new DirectoryError('Аккаунт изменился. Откройте раздел заново.', 401);
  }
  return { Authorization: `Bearer ${token}` };
}

/** POST with a body, else GET. A lost answer and a time-out are no `DirectoryError`: the request may have arrived. */
export async function directoryRequest(owner: string, path: string, body?: object): Promise<JsonRecord> {
  const headers = await directoryHeaders(owner);
  const answer = await requestAnswer(`/coaching/directory${path}`, {
    headers,
    moreHeaders: JSON_CONTENT,
    body,
    timeoutMs: TIME_LIMIT_MS,
  });
  if (!answer.ok) throw new DirectoryError(refusalOf(answer), answer.status, answer.payload);
  // What has come for somebody who left meanwhile is shown to nobody.
  await directoryHeaders(owner);
  return answer.payload;
}

function refusalOf({ status, payload }: Answer): string {
  const message = MESSAGES.get(readText(payload.error));
  if (message) return message;
  return status === 422
    ? 'Проверьте имя, текст и фотографию карточки. Данные не прошли проверку.'
    : `Запрос не подтверждён (${status}). Черновик сохранён.`;
}
