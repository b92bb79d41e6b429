/*
 * Describes one offer as a patch contract: the meal it aims at, the items that go there and what
 * that does to the macros. The offer brings the place, both item lists and the audit, while the
 * sheet settles the user, the week key, the item payloads and whether the contract is blocked.
 * Nothing is written here.
 */
import { itemsTotals, SLOT_TITLES, totalsAsMacros } from '../plan/meal';
import { weekKeyOf } from '../plan/planCalendar';
import { eachMacro } from './dayBalance';
import type { MealSheet } from './mealSheet';
import { idempotencyKeyOf, PATCH_KINDS, type Offer } from './offer';

export type PatchPayload = ReturnType<typeof patchPayload>;

/** An offer as it goes out, in a plan as well as in the answer to its application. */
export function patchPayload(sheet: MealSheet, offer: Offer) {
  const { place, meal, items } = offer;
  // Both totals come from the offer, not from the plan as it stands now, so the delta stays the
  // same after the offer is applied: 30 g of protein before and 36 g after give +6.
  const before = totalsAsMacros(itemsTotals(meal.items));
  const after = totalsAsMacros(itemsTotals(items));
  // The day panels would send a family's portions to the personal address; this blocker keeps them off.
  const needsFamilyAddress = offer.kind === 'portions' && sheet.stream !== 'personal_plan';
  // Status and blockers follow the same flag and must agree. The audit goes out under one of two
  // keys, by kind, and the other stays undefined.
  return {
    patch_id: offer.id,
    patch_kind: PATCH_KINDS[offer.kind],
    user_id: sheet.member.userId,
    status: needsFamilyAddress
      ? ('patch_contract_blocked_shadow' as const)
      : ('patch_contract_ready_shadow' as const),
    apply_gate: { blockers: needsFamilyAddress ? ['family_member_portion_patch_store_required'] : [] },
    target: {
      week_key: weekKeyOf(sheet.calendar, place.weekIndex),
      week_index: place.weekIndex,
      day_index: place.dayIndex,
      meal_index: place.mealIndex,
      ymd: offer.day,
      meal_slot: meal.slot,
      meal_title: SLOT_TITLES[meal.slot],
      ...offer.recipe,
      preview_id: offer.previewId,
      target_user_id: sheet.stream === 'family_member_projection' ? sheet.member.userId : undefined,
    },
    ...offer.recipe,
    expected_before: { fingerprint: offer.fingerprint },
    idempotency_key: idempotencyKeyOf(offer),
    operations: [{ op: 'replace_meal_items' as const }],
    materialized_items: sheet.itemsPayload(offer),
    macro_delta: eachMacro((key) => after[key] - before[key]),
    macro_audit: offer.kind === 'stock' ? undefined : offer.audit,
    day_macro_audit: offer.kind === 'stock' ? offer.audit : undefined,
    created_at: offer.createdAt,
  };
}
