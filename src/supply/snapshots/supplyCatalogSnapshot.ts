import { MINUTE_MS } from '@/lib/clock';
import { createSnapshotCache } from './createSnapshotCache';

export const SUPPLY_CATALOG_FRESH_MS = 15 * MINUTE_MS;

const MAX_CHARS = 524_288;

/** Everybody gets the same catalogue. An old one is better than none, so it has no last day. */
const catalog = createSnapshotCache('supplyCatalog', {
  maxEntries: 1,
  maxEntryChars: MAX_CHARS,
  maxTotalChars: MAX_CHARS,
  freshMs: SUPPLY_CATALOG_FRESH_MS,
  identify: () => 'catalog',
});

export const readSupplyCatalogSnapshot = () => catalog.read();
export const writeSupplyCatalogSnapshot = (payload: object) => catalog.write(undefined, payload);
export const supplyCatalogFocusAction = catalog.focusAction;
