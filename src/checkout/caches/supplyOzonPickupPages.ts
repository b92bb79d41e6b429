import { DAY_MS, MINUTE_MS } from '@/lib/clock';
import { roundTo } from '@/lib/numbers';
import { createSnapshotCache } from '@/supply/snapshots/createSnapshotCache';
import { isPlace, type Place } from '../ozon/place';
import { wholeWithin } from './wholeWithin';

export const SUPPLY_OZON_PICKUP_PAGE_FRESH_MS = 15 * MINUTE_MS;

interface SupplyOzonPickupPageQuestion extends Place {
  radiusKm?: number;
  limit?: number;
}

/** Searches from places some hundred metres apart share an answer. */
export const {
  read: readSupplyOzonPickupPage,
  write: writeSupplyOzonPickupPage,
  focusAction: supplyOzonPickupPageAction,
} = createSnapshotCache<SupplyOzonPickupPageQuestion>('supplyOzonPickupPages', {
  maxEntries: 12,
  maxEntryChars: 196_608,
  maxTotalChars: 786_432,
  maxAgeMs: DAY_MS,
  freshMs: SUPPLY_OZON_PICKUP_PAGE_FRESH_MS,
  identify({ latitude, longitude, radiusKm, limit }) {
    if (!isPlace({ latitude, longitude })) return null;
    return JSON.stringify([
      roundTo(latitude, 3),
      roundTo(longitude, 3),
      wholeWithin(radiusKm, [5, 100], 50, Math.round),
      wholeWithin(limit, [1, 100], 100, Math.round),
    ]);
  },
});
