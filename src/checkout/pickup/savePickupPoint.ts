import { type JsonRequest, requestJson } from '@/lib/api/requestJson';
import { firstTextAt } from '@/lib/read';
import { getAuthHeaders } from '@/lib/session/authHeaders';
import { type Carrier, readPickupPoints, type SavedPickupPoint } from '@/supply/item/returnParams';

/** A point of a carrier's directory, as the delivery profile takes it. What the directory doesn't say is null. */
export interface PickupPlace {
  carrier_code: Carrier;
  provider_code: string;
  /** The carrier's id of the point. */
  external_id: string;
  /** Of the directory that named the point. */
  revision: string | null;
  status: string;
  title: string;
  country: string;
  region: string | null;
  city: string;
  address_line: string;
  provider_point_id: string;
  provider_point_code: string;
  provider_point_type: string | null;
  description: string | null;
  human_label: string | null;
  fee_rub?: number | null;
  eta_min_days?: number | null;
  eta_max_days?: number | null;
  lat?: number | null;
  lng?: number | null;
}

/**
 * Keeps the point in the member's delivery profile, as the one that its carrier delivers to from now on. Null for a
 * guest, who has no profile.
 */
export async function savePickupPoint(
  userId: string,
  place: PickupPlace,
  request: Pick<JsonRequest, 'refusal' | 'timeoutMs'> = {},
): Promise<SavedPickupPoint | null> {
  if (!userId || !(await getAuthHeaders()).Authorization) return null;
  const { item } = await requestJson('/supply/profile/pickup-points', {
    userId,
    body: { user_id: userId, ...place, is_default: true },
    accept: (saved) => saved.ok === true && firstTextAt(saved, 'item.pickup_point_id'),
    ...request,
  });
  return readPickupPoints([item])[0] ?? null;
}
