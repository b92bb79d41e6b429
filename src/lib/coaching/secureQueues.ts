import { secureStore } from '@/platform/secureStore';

/** Commands that wait to be sent and must not be readable while the phone is locked. */
const SLOTS = ['food.v1', 'research.v1', 'bank.v1', 'return.v1'] as const;

/** The owner is written in hexadecimal, because the secure store takes few characters in a key. */
function secureQueueKey(slot: (typeof SLOTS)[number], owner: string): string {
  const digits = Array.from(owner, (character) => character.charCodeAt(0).toString(16).padStart(4, '0'));
  return `coaching.${slot}.${digits.join('')}`;
}

export async function clearSecureCoachingQueues(owner: string): Promise<void> {
  if (!(await secureStore.isAvailable())) return;
  await Promise.all(SLOTS.map((slot) => secureStore.remove(secureQueueKey(slot, owner))));
}
