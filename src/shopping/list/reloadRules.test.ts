/*
 * Checks the two reload rules as tables: which outbox events call for loading the list again, and
 * when a kept list is too old to do without a full fetch. Both rules are plain functions, so each
 * row states only what differs from a default input.
 */
import { HOUR_MS, MINUTE_MS } from '@/lib/clock';
import { familySnapshotMissNeedsFullFetch, shoppingMutationEventNeedsFullReload } from './reloadRules';

test.each<[Partial<Parameters<typeof shoppingMutationEventNeedsFullReload>[0]>, boolean]>([
  [{ eventType: 'conflict' }, true],
  [{ eventType: 'failed' }, true],
  [{ eventType: 'failed', affectsActiveScope: false }, false],
  [{ eventType: 'retry', isShoppingMutation: true }, false],
  [{ isFamilyPlanMutation: true }, true],
  [{ isFamilyPlanMutation: true, hasFamilyCanonicalShopping: true }, false],
  [{ isFamilyPlanMutation: true, hasAcceptedFamilyReceipt: true }, false],
  [{ isShoppingMutation: true }, true],
  [{ isShoppingMutation: true, hasValidatedPurchaseAck: true }, false],
  [{}, false],
])('after an acknowledgement, or the event named, with %j the list is loaded again: %s', (flags, reloads) => {
  // The flags are spread last and replace the defaults; the row {} is therefore a bare
  // acknowledgement in the active scope.
  const event = { affectsActiveScope: true, eventType: 'ack', ...flags } as const;
  expect(shoppingMutationEventNeedsFullReload(event)).toBe(reloads);
});

const now = Date.parse('2026-03-11T10:00:00Z');

// The age limit itself already counts as too old: 23 hours pass, exactly 24 don't.
test.each([
  ['is 23 hours old', { cachedStoredAt: now - 23 * HOUR_MS }, false],
  ['is 24 hours old', { cachedStoredAt: now - 24 * HOUR_MS }, true],
  ['lies 5 minutes ahead', { cachedStoredAt: now + 5 * MINUTE_MS }, false],
  ['lies 10 minutes ahead', { cachedStoredAt: now + 10 * MINUTE_MS }, true],
  ['has no time', { cachedStoredAt: NaN }, true],
  ['is missing', { hasCachedList: false }, true],
  ['must be refreshed', { forceFullRefresh: true }, true],
])('with no family list ready, a kept one that %s decides on a full fetch', (_name, kept, fetches) => {
  // The default time is fresh, so in the last two rows only the flag can cause the fetch.
  const miss = { hasCachedList: true, cachedStoredAt: now, now, ...kept };
  expect(familySnapshotMissNeedsFullFetch(miss)).toBe(fetches);
});
