import { keyValueStore } from '@/platform/keyValueStore';
import { secureStore } from '@/platform/secureStore';

const FITNESS_KEY = 'velmo.profile.registration.fitness.v1';
/** In the secure store; in the plain one only on a phone that has none. */
const PRIVATE_KEY = 'velmo.profile.registration.private.v1';

/** Removes what a guest has typed into the profile form. */
export async function clearProfileRegistrationDraft(): Promise<void> {
  await Promise.all([
    keyValueStore.removeMany([FITNESS_KEY, PRIVATE_KEY]),
    secureStore.isAvailable().then((available) => (available ? secureStore.remove(PRIVATE_KEY) : undefined)),
  ]);
}
