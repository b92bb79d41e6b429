import { parseJson, readRecord, readText } from '@/lib/read';
import { createSerialQueue } from '@/lib/serialQueue';
import { onClear } from '@/lib/session/memberData';
import { keyValueStore } from '@/platform/keyValueStore';

/** The code of one order, whose id names its owner. It stays until the member takes the code away. */
export interface PromotionRecord {
  code: string;
  /** The same for all that is done with this order's code. */
  requestId: string;
  /** A payment may have been made with the code, so it can't be changed any more. */
  locked: boolean;
}

const keyOf = (enrollmentId: string) => `velmo.promotion.v1:${enrollmentId}`;

const writes = createSerialQueue();
onClear('promotions', writes.settled);

/** A damaged record counts as none. */
export async function readPromotionRecord(enrollmentId: string): Promise<PromotionRecord | null> {
  await writes.settled();
  const { code, requestId, locked } = readRecord(parseJson(await keyValueStore.get(keyOf(enrollmentId))));
  const record = { code: readText(code), requestId: readText(requestId), locked: locked === true };
  return record.code && record.requestId ? record : null;
}

export const writePromotionRecord = (enrollmentId: string, record: PromotionRecord) =>
  writes.run(() => keyValueStore.set(keyOf(enrollmentId), JSON.stringify(record)));

export const removePromotionRecord = (enrollmentId: string) =>
  writes.run(() => keyValueStore.remove(keyOf(enrollmentId)));
