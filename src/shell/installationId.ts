import { keyValueStore } from '@/platform/keyValueStore';
import { clock } from '@/lib/clock';
import { randomDigits } from '@/lib/random';
import { readText } from '@/lib/read';
import { createSerialQueue } from '@/lib/serialQueue';

const INSTALLATION_ID_KEY = 'velmo.push.device_id';

// The version check and the push registration both ask at the first start, and must get the same id.
const turns = createSerialQueue();

/** Names this installation to the service until the app's data is cleared. Fails when the disk does. */
export function getOrCreateAppInstallationId(): Promise<string> {
  return turns.run(async () => {
    const stored = readText(await keyValueStore.get(INSTALLATION_ID_KEY));
    if (stored) return stored;
    const created = `appdev_${clock.now().toString(36)}_${randomDigits(13, 16)}`;
    await keyValueStore.set(INSTALLATION_ID_KEY, created);
    return created;
  });
}
