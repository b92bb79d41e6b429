import { readRecord } from '../read';

/** Too slow, too early, too many: the request itself hasn't been looked at. */
const PUT_OFF = [408, 425, 429];

/**
 * Whether the service itself has refused. Any other failure decides nothing, be it silence, an outage or a gateway's
 * page: a read leaves true what was known, and a write may have been carried out. Takes an error or an `Answer`.
 */
export function hasDecided(failure: unknown): boolean {
  const { status, payload } = readRecord(failure);
  if (typeof status !== 'number' || status >= 500 || PUT_OFF.includes(status)) return false;
  // The service speaks JSON.
  return !('_raw' in readRecord(payload));
}
