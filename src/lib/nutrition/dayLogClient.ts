/** Every log that is answered here goes into `heldDayLogs` before the caller gets it. */
import { ApiError, quoted } from '../api/apiError';
import { type JsonRequest, requestJson } from '../api/requestJson';
import { SECOND_MS } from '../clock';
import { type JsonRecord, readRecord, readText } from '../read';
import type {
  NutritionDayLog,
  NutritionLogItemDeletion,
  NutritionLogItemRequest,
  NutritionLogPlace,
  NutritionLogScope,
  NutritionMealConfirmation,
} from './dayLog';
import { awaitLogRead, awaitLogWrite } from './heldDayLogs';
import { invalidateNutritionWeekLogs } from './weekLogs';

/** Generous. It only ends a write that has stalled, behind which every later edit of a meal would wait. */
const WRITE_TIMEOUT_MS = 30 * SECOND_MS;

/** Without a scope, the whole day. */
export async function getNutritionDayLog(
  userId: string,
  ymd: string,
  listScope?: NutritionLogScope | '' | null,
): Promise<NutritionDayLog> {
  const query = { user_id: userId, ymd, list_scope: listScope || undefined };
  const hold = awaitLogRead(userId, listScope);
  const log = await requestJson('/nutrition/log/day', { query, refusal: quoted('nutrition day log') });
  await hold({ [ymd]: log });
  return log;
}

/** Every call adds an item, so a failed one must not be repeated blindly. The reply has the new `day_log`. */
export async function addNutritionLogItem(item: NutritionLogItemRequest): Promise<JsonRecord> {
  return write('POST', '/nutrition/log/item', item, quoted('nutrition add item'));
}

export async function deleteNutritionLogItem(deletion: NutritionLogItemDeletion): Promise<JsonRecord> {
  return write('DELETE', '/nutrition/log/item', deletion, quoted('nutrition delete item'));
}

/** A refusal carries `status`, `code` and `detail`; its message is the service's own when it has one. */
export async function confirmNutritionMeal(confirmation: NutritionMealConfirmation): Promise<JsonRecord> {
  return write('POST', '/nutrition/log/meal/confirm', confirmation, (answer) => {
    const { code, message } = readRecord(answer.detail);
    return new ApiError(
      { ...answer, code: readText(code) },
      readText(message) || `nutrition confirm meal ${answer.status}`,
    );
  });
}

/** The day leaves the cache twice: a week read made while the write is out may have put the old log back. */
async function write(
  method: 'POST' | 'DELETE',
  path: string,
  body: NutritionLogPlace,
  refusal: JsonRequest['refusal'],
) {
  const { user_id: userId, ymd } = body;
  invalidateNutritionWeekLogs(userId, ymd);
  const hold = awaitLogWrite(body);
  const reply = await requestJson(path, { method, body, userId, refusal, timeoutMs: WRITE_TIMEOUT_MS });
  invalidateNutritionWeekLogs(userId, ymd);
  await hold(reply.day_log);
  return reply;
}
