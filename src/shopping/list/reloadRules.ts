import { clock, DAY_MS } from '@/lib/clock';
import type { MutationOutboxEvent } from '@/lib/mutationOutbox/events';
import { isFutureDated } from '@/lib/shoppingListStore/storedList';

/** Whether the list on screen can be put right only by loading it again. */
export function shoppingMutationEventNeedsFullReload(event: {
  affectsActiveScope: boolean;
  eventType: MutationOutboxEvent['type'];
  isFamilyPlanMutation?: boolean;
  hasFamilyCanonicalShopping?: boolean;
  hasAcceptedFamilyReceipt?: boolean;
  isShoppingMutation?: boolean;
  hasValidatedPurchaseAck?: boolean;
}): boolean {
  if (!event.affectsActiveScope) return false;
  if (event.eventType !== 'ack') return event.eventType === 'conflict' || event.eventType === 'failed';
  if (event.isFamilyPlanMutation) return !event.hasFamilyCanonicalShopping && !event.hasAcceptedFamilyReceipt;
  return Boolean(event.isShoppingMutation) && !event.hasValidatedPurchaseAck;
}

/** While the service has no ready family list, a kept one of the last day spares it the building of a whole one. */
export function familySnapshotMissNeedsFullFetch(miss: {
  hasCachedList: boolean;
  forceFullRefresh?: boolean;
  cachedStoredAt?: number | null;
  now?: number;
}): boolean {
  const { cachedStoredAt, now = clock.now() } = miss;
  if (!miss.hasCachedList || miss.forceFullRefresh || !cachedStoredAt) return true;
  return isFutureDated(cachedStoredAt, now) || now - cachedStoredAt >= DAY_MS;
}
