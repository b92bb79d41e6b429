import { DAY_MS, MINUTE_MS } from '@/lib/clock';
import { readText } from '@/lib/read';
import { createSnapshotCache } from '@/supply/snapshots/createSnapshotCache';
import { wholeWithin } from './wholeWithin';

export const SUPPLY_PICKUP_PAGE_FRESH_MS = 15 * MINUTE_MS;

/** One page of the 5Post directory. */
interface SupplyPickupPageQuestion {
  city: string;
  query?: string;
  offset?: number;
  limit?: number;
  /** Names an area of the map. */
  viewport?: string;
}

export const {
  read: readSupplyPickupPage,
  write: writeSupplyPickupPage,
  focusAction: supplyPickupPageAction,
} = createSnapshotCache<SupplyPickupPageQuestion>('supplyPickupPages', {
  maxEntries: 16,
  maxEntryChars: 131_072,
  maxTotalChars: 786_432,
  maxAgeMs: DAY_MS,
  freshMs: SUPPLY_PICKUP_PAGE_FRESH_MS,
  identify({ city, query, offset, limit, viewport }) {
    const [town, street] = [city, query].map((text) => readText(text).toLowerCase());
    if (!town) return null;
    const page = [wholeWithin(offset, [0, Infinity], 0), wholeWithin(limit, [1, 100], 50)];
    return JSON.stringify([town, street, ...page, readText(viewport)]);
  },
});
