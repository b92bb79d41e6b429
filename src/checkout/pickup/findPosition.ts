import { withDeadline } from '@/lib/api/deadline';
import { SECOND_MS } from '@/lib/clock';
import { position } from '@/platform/position';

/** Between thick walls a phone can look for satellites for ever. */
const TIMEOUT_MS = 20 * SECOND_MS;

/** Where the member is. Fails with `refusalText` if they don't allow it. */
export async function findPosition(refusalText: string) {
  if (!(await position.requestPermission())) throw new Error(refusalText);
  return withDeadline({ timeoutMs: TIMEOUT_MS }, position.get);
}
