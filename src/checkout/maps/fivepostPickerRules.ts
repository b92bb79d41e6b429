/** What the 5Post directory and its screen agree on: which filter applies, and what goes back to the item. */
import { isRecord, type JsonRecord, parseJson, readList, readText } from '@/lib/read';
import type { FivepostMapViewport } from './fivepostMapProtocol';

export interface FivepostAppliedFilter {
  /** Empty for a search in the viewport. */
  city: string;
  street: string;
  viewport: FivepostMapViewport | null;
  /** The map alone drives the search. */
  viewportOnly: boolean;
}

/** Null when there is neither a city nor an area to search in. */
export function resolveFivepostAppliedFilter(
  cityDraft: string,
  streetDraft: string,
  viewport: FivepostMapViewport | null,
): FivepostAppliedFilter | null {
  const city = cityDraft.trim();
  if (!city && !viewport) return null;
  return { city, street: streetDraft.trim(), viewport: city ? null : viewport, viewportOnly: false };
}

interface TypedFilter {
  cityDraft: string;
  cityDraftValidated: boolean;
  streetDraft: string;
  appliedStreet: string;
  viewport: FivepostMapViewport | null;
}

/** Whether a street that has just been typed is searched for without a press. */
export function shouldAutoApplyFivepostStreet(typed: TypedFilter): boolean {
  if (typed.streetDraft.trim() === typed.appliedStreet.trim()) return false;
  return typed.cityDraft.trim() ? typed.cityDraftValidated : typed.viewport !== null;
}

/**
 * The point's share of the address with which the picker returns to the item. Of the retained points those of other
 * carriers stay.
 */
export function fivepostPickupReturnParams(point: object, retainedPickupPointsJson: string) {
  const field = (name: string) => readText((point as JsonRecord)[name]);
  const ofOthers = readList(parseJson(retainedPickupPointsJson)).filter(
    (each) => isRecord(each) && readText(each.carrier_code).toLowerCase() !== 'fivepost',
  );
  return {
    selectedPickupPointId: field('pickup_point_id'),
    selectedPickupPointTitle: field('title'),
    selectedPickupPointCity: field('city'),
    selectedPickupPointAddressLine: field('address_line'),
    selectedPickupPointCarrierCode: 'fivepost',
    selectedPickupPointProviderId: field('provider_point_id'),
    selectedPickupPointProviderCode: field('provider_point_code'),
    selectedPickupPointProviderType: field('provider_point_type'),
    retainedPickupPointsJson: JSON.stringify([...ofOthers, point]),
  };
}
