import { DAY_MS, MINUTE_MS } from '@/lib/clock';
import { readText } from '@/lib/read';
import { createSnapshotCache } from './createSnapshotCache';

export const SUPPLY_PROGRAM_FRESH_MS = 2 * MINUTE_MS;

export interface SupplyProgramQuestion {
  /** "guest" when the profile has none. */
  userId: string;
  programId: string;
  /** Whatever of the member changes the answer. */
  queryKey: string;
}

export const {
  read: readSupplyProgramSnapshot,
  write: writeSupplyProgramSnapshot,
  focusAction: supplyProgramFocusAction,
} = createSnapshotCache<SupplyProgramQuestion>('supplyPrograms', {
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
