/*
 * Lists, creates, changes and deletes the foods that a member keeps privately. The four calls
 * share `send`, which puts the label of the call on a refusal, and the two that return a food
 * unwrap it with `itemOf`. A repeated creation is recognised by its `request_id`, so a caller that
 * means to retry must keep that id.
 */
import { ApiError, labelledMessage } from '../api/apiError';
import type { Sender } from '../api/memberRequest';
import { pathSegment } from '../api/pathSegment';
import type { Answer } from '../api/readAnswer';
import { requestJson, type TimedRequest } from '../api/requestJson';
import { clock } from '../clock';
import { clamp } from '../numbers';
import { randomDigits } from '../random';
import { isRecord, type JsonRecord, readRecord, readRecords, readText } from '../read';
import type { UserFoodLibraryItem } from './libraryFood';
import type { NutritionPer100 } from './per100';

const LIBRARY = '/nutrition/food-library/mine';

interface UserFoodLibraryFields {
  title: string;
  per100: NutritionPer100;
  brand?: string | null;
  default_amount?: number | null;
  default_unit?: 'g' | 'ml' | 'pcs';
}

export interface NewUserFoodLibraryItem extends UserFoodLibraryFields {
  barcode?: string;
  source?: 'manual' | 'fooddb_copy' | 'supply_catalog_copy';
  source_food_id?: string | null;
  tags?: string[];
  /** The service makes one food per id, however often it is sent. */
  request_id?: string;
}

export async function listMyFoodLibrary(
  options: { q?: string | null; limit?: number; include_deleted?: boolean } = {},
): Promise<UserFoodLibraryItem[]> {
  // The default is applied before the clamp, so a limit of 0 asks for 100 foods and not for 1.
  const query = {
    q: readText(options.q) || undefined,
    limit: clamp(options.limit || 100, 1, 500),
    include_deleted: options.include_deleted ? 'true' : undefined,
  };
  return readRecords((await send('food library list', LIBRARY, { query })).items);
}

/** Null when the service accepts the food without describing it. */
export async function createMyFoodLibraryItem(
  item: NewUserFoodLibraryItem,
  sender: Sender = {},
): Promise<UserFoodLibraryItem | null> {
  // The spread comes first, so an empty unit, source or id gets its default, and the food is
  // private whatever `item` holds. An id made here is new on each call.
  const body = {
    ...item,
    default_unit: item.default_unit || 'g',
    source: item.source || 'manual',
    visibility: 'private',
    request_id: item.request_id || makeUserFoodLibraryRequestId(),
  };
  return itemOf(await send('food library create', LIBRARY, { ...sender, method: 'POST', body }));
}

export async function updateMyFoodLibraryItem(
  id: string,
  patch: Partial<UserFoodLibraryFields>,
): Promise<UserFoodLibraryItem | null> {
  return itemOf(
    await send('food library update', `${LIBRARY}/${pathSegment(id)}`, { method: 'PUT', body: patch }),
  );
}

export async function deleteMyFoodLibraryItem(id: string): Promise<void> {
  // `pathSegment` throws on an id such as '..'; in an async method this becomes a rejection,
  // before anything is sent.
  await send('food library delete', `${LIBRARY}/${pathSegment(id)}`, { method: 'DELETE' });
}

export function makeUserFoodLibraryRequestId(prefix = 'user_food'): string {
  return `${prefix}_${clock.now()}_${randomDigits(8, 16)}`;
}

function send(label: string, path: string, request: TimedRequest): Promise<JsonRecord> {
  return requestJson(path, { ...request, refusal: (answer) => errorFromResponse(label, answer) });
}

function errorFromResponse(label: string, answer: Answer): ApiError {
  // A `detail` that is plain text has no fields, so the code is empty and the message falls back
  // to label and status, as in `food library create 409`.
  const detail = readRecord(answer.detail);
  const code = readText(detail.code);
  return new ApiError(
    { ...answer, code },
    readText(detail.message) || labelledMessage(label, answer.status, code),
  );
}

function itemOf(reply: JsonRecord): UserFoodLibraryItem | null {
  // The food may come under `item` or be the reply itself; a reply without fields describes none.
  if (isRecord(reply.item)) return reply.item;
  return Object.keys(reply).length > 0 ? reply : null;
}
