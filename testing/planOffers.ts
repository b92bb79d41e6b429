import type { Slot } from '@service/world/foodLog';
import type { OfferOrder } from '@service/world/offers/stagedOffers';
import type { PatchPayload } from '@service/world/offers/patchPayload';
import type { TestService } from './startService';

type Order = Partial<OfferOrder> & { who?: string };

/** What a screen sends to take an offer directly, and hands to the outbox to have it queued. */
export function applyBodyFor(contract: PatchPayload) {
  return {
    user_id: contract.user_id,
    request_id: `apply:${contract.patch_id}`,
    patch_id: contract.patch_id,
    expected_before_fingerprint: contract.expected_before.fingerprint,
    idempotency_key: contract.idempotency_key,
    plan_id: `plan_${contract.user_id}`,
    week_index: contract.target.week_index,
    planner: 'v2',
  };
}

/** Has the service make an offer for each of the meals: other portions for today's lunch, unless ordered otherwise. */
export async function offerPatches(
  service: TestService,
  { who = 'solo', kind = 'portions', ...order }: Order = {},
) {
  const answer: { patch_contracts: PatchPayload[]; base_revision: number } = await service.control(
    'POST /__control/plan/offer',
    { email: who, kind, ...order },
  );
  const contracts = answer.patch_contracts;
  return { contracts, payloads: contracts.map(applyBodyFor), base_revision: answer.base_revision };
}

/** `offerPatch(service, { from_grams: 150, to_grams: 120 })`: the first item of lunch, from 150 to 120 g. */
export async function offerPatch(service: TestService, order: Order = {}) {
  const { contracts, base_revision } = await offerPatches(service, order);
  const [contract] = contracts;
  if (!contract) throw new Error('The service made no offer');
  return { contract, payload: applyBodyFor(contract), base_revision };
}

/** Confirms today's planned meals as if on another phone, with that share of every amount. */
export async function eatMeals(service: TestService, slots: Slot[], { who = 'solo', share = 1 } = {}) {
  for (const slot of slots) {
    await service.control('POST /__control/confirm-meal', { email: who, meal_slot: slot, share });
  }
}
