import { clock, DAY_MS, MINUTE_MS } from '@/lib/clock';
import { readText } from '@/lib/read';
import { createSnapshotCache, type SnapshotCacheEntry } from './createSnapshotCache';

export const SUPPLY_PROGRAM_FRESH_MS = 2 * MINUTE_MS;

export interface SupplyProgramQuestion {
  /** "guest" when the profile has none. */
  userId: string;
  programId: string;
  /** Whatever of the member changes the answer. */
  queryKey: string;
}

const programs = createSnapshotCache<SupplyProgramQuestion>('supplyPrograms', {
  maxEntries: 12,
  maxEntryChars: 262_144,
  maxTotalChars: 1_048_576,
  maxAgeMs: 7 * DAY_MS,
  freshMs: SUPPLY_PROGRAM_FRESH_MS,
  identify({ userId, programId, queryKey }) {
    const parts = [userId, programId.toLowerCase(), queryKey].map(readText);
    return parts.every(Boolean) ? JSON.stringify(parts) : null;
  },
});

export const { read: readSupplyProgramSnapshot, write: writeSupplyProgramSnapshot } = programs;

/** The app may have been closed at the bank, so nothing from before its start counts as new. */
let outdatedAt = clock.now();

/** For when an order has been paid: it opens a quota, of which no answer from before knows. */
export const outdateSupplyPrograms = () => void (outdatedAt = clock.now());

export function supplyProgramFocusAction(entry: SnapshotCacheEntry | null, now?: number) {
  const action = programs.focusAction(entry, now);
  const isOutdated = !!entry && entry.storedAt < outdatedAt;
  return action === 'render_cached' && isOutdated ? 'render_cached_and_refresh' : action;
}
