import { DAY_MS, MINUTE_MS } from '@/lib/clock';
import { createSnapshotCache } from '@/supply/snapshots/createSnapshotCache';
import { normalizeOzonCityQuery } from '../ozon/normalizeOzonCityQuery';
import { wholeWithin } from './wholeWithin';

export const SUPPLY_OZON_CITY_SUGGESTIONS_FRESH_MS = 15 * MINUTE_MS;

export const {
  read: readSupplyOzonCitySuggestions,
  write: writeSupplyOzonCitySuggestions,
  focusAction: supplyOzonCitySuggestionAction,
} = createSnapshotCache<{ query: string; limit?: number }>('supplyOzonCitySuggestions', {
  maxEntries: 20,
  maxEntryChars: 16_384,
  maxTotalChars: 163_840,
  maxAgeMs: DAY_MS,
  freshMs: SUPPLY_OZON_CITY_SUGGESTIONS_FRESH_MS,
  identify({ query, limit }) {
    const name = normalizeOzonCityQuery(query);
    return name.length < 2 ? null : JSON.stringify([name, wholeWithin(limit, [1, 50], 20)]);
  },
});
