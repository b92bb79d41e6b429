import { keyValueStore } from '@/platform/keyValueStore';
import { clock } from '../clock';
import { randomDigits } from '../random';
import { createSerialQueue } from '../serialQueue';

const DEVICE_ID_KEY = 'velmo.deviceId';

// Two first callers must not end up with an id each.
const turns = createSerialQueue();

/** The guest's user id. The account that they register takes it over. */
export function getOrCreateDeviceId(): Promise<string> {
  return turns.run(async () => {
    const stored = await keyValueStore.get(DEVICE_ID_KEY);
    if (stored) return stored;
    const created = `u_${clock.now().toString(36)}_${randomDigits(6, 36)}`;
    await keyValueStore.set(DEVICE_ID_KEY, created);
    return created;
  });
}

/** For the end of a session: the next guest is somebody else. */
export const forgetDeviceId = () => turns.run(() => keyValueStore.remove(DEVICE_ID_KEY));
