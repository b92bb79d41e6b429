/** Every log that is answered here goes into `heldDayLogs` too: the diary is the food log by another door. */
import { ApiError } from '@/lib/api/apiError';
import { type JsonRequest, requestJson } from '@/lib/api/requestJson';
import { SECOND_MS } from '@/lib/clock';
import type { Helping } from '@/lib/nutrition/confirmedMealEdit';
import {
  NUTRITION_LOG_SCOPE_RATION_BUILDER,
  type NutritionDayLog,
  type NutritionLogScope,
} from '@/lib/nutrition/dayLog';
import { awaitLogRead, awaitLogWrite } from '@/lib/nutrition/heldDayLogs';
import { invalidateNutritionWeekLogs } from '@/lib/nutrition/weekLogs';
import { readRecord } from '@/lib/read';

/**
 * Applies to the day read and to commands alike.
 */
const TIMEOUT_MS = 15 * SECOND_MS;
/**
 * Thrown as a plain Error with no status, so the delivery doesn't count it as a final refusal: the
 * command stays stored and can be sent again under the same id.
 */
const UNCHECKED_TEXT = 'Не удалось проверить ответ. Повторите проверку сохранения.';

export interface DiaryChange {
  action: 'add' | 'replace' | 'remove' | 'confirm';
  meal: string;
  item_id?: string;
  portion?: Helping;
}

export interface PersonalDiaryCommand extends DiaryChange {
  request_id: string;
  user_id: string;
  day: string;
  /**
   * The revision of the day that the change was made against. `sendCommand` takes it from the last
   * day it has read or been given.
   */
  base_revision: string;
}

export type DiaryDay = NutritionDayLog & { revision: string };

export interface DiaryReply {
  request_id: string;
  revision: string;
  /** The ration builder's rows only. */
  day_log: DiaryDay;
}

/**
 * Exactly 64 lower-case hex digits; capitals, spaces or a shorter text fail. The delivery puts a
 * command's `base_revision` through the same test before storing it.
 */
export const isRevision = (value: unknown): value is string =>
  typeof value === 'string' && /^[0-9a-f]{64}$/.test(value);

export async function readPersonalDay(
  userId: string,
  day: string,
  listScope?: NutritionLogScope,
): Promise<DiaryDay> {
  // Obtained before the request goes out. The function it returns takes the answer afterwards, so
  // a request that throws leaves nothing to hold.
  const hold = awaitLogRead(userId, listScope);
  const log = await request('day', { userId, query: { user_id: userId, day, list_scope: listScope } });
  await hold({ [day]: log });
  return log;
}

export async function sendPersonalCommand(command: PersonalDiaryCommand): Promise<DiaryReply> {
  const { user_id: userId, day, request_id } = command;
  const hold = awaitLogWrite({ user_id: userId, ymd: day, list_scope: NUTRITION_LOG_SCOPE_RATION_BUILDER });
  // Runs after a failure too: a command that timed out may still have been carried out, and the
  // week's logs would then be out of date.
  const reply = await request('command', { userId, body: command }).finally(() =>
    invalidateNutritionWeekLogs(userId, day),
  );
  const log = readRecord(reply.day_log);
  // A reply to another command, or one without rows, is refused before it can be held as the day.
  if (reply.ok !== true || reply.request_id !== request_id || !log.items) throw new Error(UNCHECKED_TEXT);

  // The next command is based on the log's revision, so the log must not be without one.
  const dayLog = { ...log, revision: isRevision(log.revision) ? log.revision : reply.revision };
  await hold(dayLog);
  return { request_id, revision: reply.revision, day_log: dayLog };
}

async function request(path: string, options: JsonRequest): Promise<DiaryDay> {
  const reply = await requestJson(`/nutrition/personal/${path}`, {
    ...options,
    timeoutMs: TIMEOUT_MS,
    refusal: (answer) =>
      new ApiError(
        answer,
        answer.status === 409
          ? 'Питание изменилось. Обновите экран и проверьте сохранённые записи.'
          : 'Не удалось подтвердить сохранение. Обновите экран, чтобы проверить результат.',
      ),
  });
  const { revision } = reply;
  // Both paths need a revision at the top level of the reply, since the next command is built on
  // it.
  if (!isRevision(revision)) throw new Error(UNCHECKED_TEXT);
  return { ...reply, revision };
}
