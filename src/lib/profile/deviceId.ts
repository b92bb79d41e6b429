import { keyValueStore } from '@/platform/keyValueStore';
import { clock } from '../clock';
import { randomDigits } from '../random';
import { createSerialQueue } from '../serialQueue';

const DEVICE_ID_KEY = 'velmo.deviceId';

// Two first callers must not end up with an id each.
const turns = createSerialQueue();

function readDeviceId(): Promise<string | null> {
  return keyValueStore.get(DEVICE_ID_KEY);
}

/** The guest's user id. */
export function getOrCreateDeviceId(): Promise<string> {
  return turns.run(async () => {
    const stored = await readDeviceId();
    if (stored) return stored;
    const created = `u_${clock.now().toString(36)}_${randomDigits(6, 36)}`;
    await keyValueStore.set(DEVICE_ID_KEY, created);
    return created;
  });
}
