import { recordOrQuotedError } from '../api/answer';
import { memberRequest } from '../api/memberRequest';
import { isRecord, type JsonRecord, parseJson, readRecord, readText } from '../read';
import { getAuthHeaders } from '../session/authSessionService';
import type {
  NutritionDayLog,
  NutritionLogItemDeletion,
  NutritionLogItemRequest,
  NutritionLogPlace,
  NutritionLogScope,
  NutritionMealConfirmation,
} from './dayLog';
import { invalidateNutritionWeekLogs } from './weekLogs';

/** Without a scope, the whole day. */
export async function getNutritionDayLog(
  userId: string,
  ymd: string,
  listScope?: NutritionLogScope | '' | null,
): Promise<NutritionDayLog> {
  const query = { user_id: userId, ymd, list_scope: listScope || undefined };
  return recordOrQuotedError('nutrition day log', await memberRequest('/nutrition/log/day', { query }));
}

/** Every call adds an item, so a failed one must not be repeated blindly. The reply has the new `day_log`. */
export async function addNutritionLogItem(item: NutritionLogItemRequest): Promise<JsonRecord> {
  return recordOrQuotedError('nutrition add item', await write('POST', '/nutrition/log/item', item));
}

export async function deleteNutritionLogItem(deletion: NutritionLogItemDeletion): Promise<JsonRecord> {
  return recordOrQuotedError('nutrition delete item', await write('DELETE', '/nutrition/log/item', deletion));
}

/** A refusal carries `status`, `code` and `detail`; its message is the service's own when it has one. */
export async function confirmNutritionMeal(confirmation: NutritionMealConfirmation): Promise<JsonRecord> {
  const response = await write('POST', '/nutrition/log/meal/confirm', confirmation);
  if (response.ok) return readRecord(await response.json());

  const { status } = response;
  const body = parseJson(await response.text().catch(() => ''));
  const detail = (isRecord(body) && body.detail) || body;
  const { code, message } = readRecord(detail);
  const error = new Error(readText(message) || `nutrition confirm meal ${status}`);
  throw Object.assign(error, { status, code: readText(code), detail });
}

/** The day leaves the cache twice: a week read made while the write is out may have put the old log back. */
async function write(method: 'POST' | 'DELETE', path: string, body: NutritionLogPlace): Promise<Response> {
  const headers = await getAuthHeaders();
  invalidateNutritionWeekLogs(body.user_id, body.ymd);
  const response = await memberRequest(path, { method, body, headers });
  if (response.ok) invalidateNutritionWeekLogs(body.user_id, body.ymd);
  return response;
}
