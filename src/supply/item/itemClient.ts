import { apiFetch } from '@/lib/api/apiAccess';
import { pathSegment } from '@/lib/api/pathSegment';
import { requestJson } from '@/lib/api/requestJson';
import { clock } from '@/lib/clock';
import { type ProfileV2, profileOwner, toNum } from '@/lib/profile/profileRecord';
import { firstTextAt, isFigure, isPresent } from '@/lib/read';
import { getAuthHeadersForUser } from '@/lib/session/authHeaders';
import { endingDeadSession } from '@/lib/session/endingDeadSession';
import { readSupplyItemDetail, type SupplyItemDetail } from '../records/supplyItemDetail';
import { supplyRefusal } from '../supplyRefusal';
import { formatSupplyApiError } from './formatSupplyApiError';
import { normalizeExperienceForApi, normalizeGoalForApi, supplyProfileQuery } from './profileQuery';
import { type Carrier, readPickupPoints, type SavedPickupPoint } from './returnParams';

/** Open to guests: whoever's profile this is, only their own token goes with it. */
export async function fetchSupplyItem(
  { programId, itemId }: { programId: string; itemId: string },
  profile: ProfileV2,
  signal?: AbortSignal,
): Promise<SupplyItemDetail> {
  const path = `/supply/programs/${pathSegment(programId)}/items/${pathSegment(itemId)}`;
  const answer = await requestJson(path, {
    signal,
    headers: await getAuthHeadersForUser(profileOwner(profile)).catch(() => ({})),
    query: { ...supplyProfileQuery(profile), t: clock.now() },
    refusal: ({ status }) => `HTTP ${status}`,
  });
  const detail = readSupplyItemDetail(answer);
  if (!detail) throw new Error('Некорректный ответ варианта');
  return detail;
}

export async function fetchPickupPoints(userId: string): Promise<SavedPickupPoint[]> {
  const answer = await requestJson('/supply/profile/pickup-points', {
    userId,
    query: { user_id: userId, t: clock.now() },
    through: endingDeadSession(apiFetch),
    accept: ({ ok, items }) => ok === true && Array.isArray(items),
  });
  return readPickupPoints(answer.items);
}

/** What is priced, and then ordered. */
export interface SupplyParcel {
  program_id: string;
  item_id: string;
  tier_id: string;
  flavor_id: string | null;
}

const TARIFF_PATHS = {
  ozon: '/supply/delivery/ozon/preview-pickup-tariff',
  fivepost: '/supply/delivery/fivepost/c2c/preview-pickup-tariff',
} satisfies Record<Carrier, string>;

export async function previewTariff(
  carrier: Carrier,
  body: SupplyParcel,
  signal: AbortSignal,
): Promise<{ feeRub: number; totalRub: number | null }> {
  const { delivery_fee_rub, total_payable_rub } = await requestJson(TARIFF_PATHS[carrier], {
    signal,
    headers: {},
    body,
    accept: (answer) => answer.ok === true && isPresent(answer.quote) && isFigure(answer.delivery_fee_rub),
  });
  return {
    feeRub: Number(delivery_fee_rub),
    totalRub: isFigure(total_payable_rub) ? total_payable_rub : null,
  };
}

/** Gives the id that the point has from now on. */
export async function saveFivepostPoint(userId: string, point: SavedPickupPoint): Promise<string> {
  const { pickup_point_id: _ours, ...place } = point;
  const answer = await requestJson('/supply/profile/pickup-points', {
    userId,
    body: { ...place, user_id: userId, carrier_code: 'fivepost', is_default: true },
    accept: (saved) => saved.ok === true && firstTextAt(saved, 'item.pickup_point_id'),
    refusal: supplyRefusal('Не удалось сохранить выбранный ПВЗ 5Post', formatSupplyApiError),
  });
  return firstTextAt(answer, 'item.pickup_point_id');
}

/** The choice, and what the profile says of the member. The service takes the rest from the profile it holds. */
export function buildEnrollmentDraft(
  choice: SupplyParcel & { delivery_option_id: string; payment_option_id: string; rules_version: string },
  profile: ProfileV2,
) {
  return {
    ...choice,
    user_id: profileOwner(profile),
    weight_kg: toNum(profile.basic.weight) ?? null,
    goal: normalizeGoalForApi(profile.goal.goal),
    experience: normalizeExperienceForApi(profile.goal.experience),
    ...{ allergies: [], religion: null, days_per_week: null, equipment: null, training_style: null },
    ...{ ramp_in_weeks: null, targets_per_day: null, macros: null, energy: null },
  };
}

export type EnrollmentDraft = ReturnType<typeof buildEnrollmentDraft>;

/** Gives the new enrollment's id. A draft books nothing, so one that is left behind does no harm. */
export async function createEnrollmentDraft(draft: EnrollmentDraft): Promise<string> {
  const answer = await requestJson('/supply/enrollments/draft', {
    userId: draft.user_id,
    body: draft,
    accept: (created) => created.ok === true && firstTextAt(created, 'enrollment.enrollment_id'),
    refusal: supplyRefusal('Не удалось создать черновик участия', formatSupplyApiError),
  });
  return firstTextAt(answer, 'enrollment.enrollment_id');
}

/** For Ozon the carrier's own id of the point, for 5Post that of the delivery profile. */
export async function attachPickupPoint(
  enrollmentId: string,
  userId: string,
  point: { map_point_id: string } | { pickup_point_id: string },
): Promise<void> {
  const carrier: Carrier = 'map_point_id' in point ? 'ozon' : 'fivepost';
  await requestJson(`/supply/enrollments/${pathSegment(enrollmentId)}/select-${carrier}-pickup-point`, {
    userId,
    body: { user_id: userId, ...point },
    accept: ({ ok }) => ok === true,
    refusal: supplyRefusal('Не удалось привязать ПВЗ', formatSupplyApiError),
  });
}
