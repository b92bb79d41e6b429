import { requestList } from '@/lib/api/requestJson';
import { failureText, isRefusal, messageOf } from '@/lib/failureText';
import { getOrCreateDeviceId } from '@/lib/profile/deviceId';
import type { JsonRecord } from '@/lib/read';
import { type Asker, createResource } from '@/lib/resource';

/** How the cooperative's records are asked for. A guest asks by the device's id, and hears the refusal. */
export async function recordsRequest({ userId, signal }: Asker) {
  return {
    query: { user_id: userId || (await getOrCreateDeviceId()) },
    signal,
    refusal: ({ status }: { status: number }) => `HTTP ${status}`,
  };
}

/** One of the member's lists, in the service's order. */
export const createMemberRows = <Row>(path: string, readRow: (record: JsonRecord) => Row) =>
  createResource(async (asker) =>
    (await requestList(`/connections/${path}`, await recordsRequest(asker))).map(readRow),
  );

export const rowsFailure = (error: unknown) =>
  isRefusal(error) ? messageOf(error) : failureText(error, 'Ошибка загрузки');
