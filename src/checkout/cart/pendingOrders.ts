import { parseJson } from '@/lib/read';
import { createSerialQueue } from '@/lib/serialQueue';
import { onClear } from '@/lib/session/memberData';
import { keyValueStore } from '@/platform/keyValueStore';
import { type NativeCartPendingOrder, readPendingOrder } from './nativeCartRecords';

const writes = createSerialQueue();
onClear('nativeCarts', writes.settled);

/** Where an enrollment's order waits while the app is closed. A damaged one counts as none; the disk may fail. */
export function pendingOrderOf(userId: string, enrollmentId: string) {
  const key = `velmo.native-cart.v1:${userId}:${enrollmentId}`;
  return {
    async read(): Promise<NativeCartPendingOrder | null> {
      await writes.settled();
      return readPendingOrder(parseJson(await keyValueStore.get(key)));
    },
    write: (order: NativeCartPendingOrder) => writes.run(() => keyValueStore.set(key, JSON.stringify(order))),
    remove: () => writes.run(() => keyValueStore.remove(key)),
  };
}
