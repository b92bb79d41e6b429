/** The bodies with which an offer is taken. */
import { numberOrZero, plannerOf, text } from '@/lib/api/fields';
import { patchExpectedFingerprint, patchIdOf, targetOf } from '@/lib/autoPlan/patchContract';
import { normalizeFamilyDependencyFence, readCounter } from '@/lib/family/familyDependencyFence';
import { firstYmd } from '@/lib/plan/planDay';
import type { FamilyInventoryRebuild } from '@/lib/planMeals/familyPatchMutations';
import {
  makeInventoryTodayRebuildApplyRequestId,
  makeRemainingMealRebalanceApplyRequestId,
} from '@/lib/planMeals/patchRequestIds';
import { firstText, type JsonRecord, readRecord, readText } from '@/lib/read';
import { handedOnlyFields } from './applyContextFromPlan';

/**
 * Limits how many patch ids a family body lists: of 20 contracts, the first 16 are named.
 */
const MAX_OFFERED_IDS = 16;

export interface ActingMember {
  userId: string;
  weightKg: number;
}

type PatchWeek = ReturnType<typeof weekOf>;

/** What names a patch in every body. For a family's other portions it is the whole body. */
type PatchReference = ReturnType<typeof referenceOf>;

export type PersonalPlanPatchApplyRequest = ReturnType<typeof personalBody>;

/**
 * The contract's own target wins over the plan's context for the week. `??` keeps a week index of
 * 0, which `||` would pass over in favour of the context. The plan id comes from the context alone
 * and is null when empty.
 */
export function weekOf(contract: unknown, context: JsonRecord) {
  const target = targetOf(contract);
  return {
    plan_id: readText(context.plan_id) || null,
    week_key: firstYmd(target.week_key, context.week_key),
    week_index: numberOrZero(target.week_index ?? context.week_index),
    planner: plannerOf(context.planner),
  };
}

/**
 * The two kinds of offer share this shape and differ in the function that makes the request id.
 */
function referenceOf(
  contract: unknown,
  week: PatchWeek,
  makeId: typeof makeInventoryTodayRebuildApplyRequestId,
) {
  const { plan_id, week_index, planner } = week;
  const patch = {
    patch_id: patchIdOf(contract),
    expected_before_fingerprint: patchExpectedFingerprint(contract),
  };
  // The id is made from the whole week with the patch id and fingerprint. `week_key` therefore
  // enters the id, though the body itself does not carry it.
  return {
    request_id: makeId({ ...week, ...patch }),
    ...patch,
    idempotency_key: readText(readRecord(contract).idempotency_key) || null,
    plan_id,
    week_index,
    planner,
  };
}

/**
 * Derives the week from this very contract, unlike a rebuild, where the caller passes one week for
 * all of its meals.
 */
export function rebalanceReference(contract: unknown, context: JsonRecord): PatchReference {
  return referenceOf(contract, weekOf(contract, context), makeRemainingMealRebalanceApplyRequestId);
}

/** All meals of one rebuild go under the week of its first. */
export function rebuildReference(contract: unknown, week: PatchWeek): PatchReference {
  return referenceOf(contract, week, makeInventoryTodayRebuildApplyRequestId);
}

/**
 * The fields from `handedOnlyFields` are spread last, so they would win over a field of the same
 * name above.
 */
export function personalBody(reference: PatchReference, member: ActingMember, context: JsonRecord) {
  // Defaults differ by field: `auto_week` of 0 or not a number becomes 1, and `days_per_week` of 0
  // becomes null, but `ramp_in_weeks` keeps 0, because only a missing value turns into null there.
  return {
    user_id: member.userId,
    ...reference,
    goal: text(context.goal) || 'maintain',
    weight_kg: member.weightKg,
    auto_week: Number(context.auto_week) || 1,
    religion: context.religion || null,
    food_style: text(context.food_style) || 'standard',
    days_per_week: Number(context.days_per_week) || null,
    training_style: context.training_style || null,
    ramp_in_weeks: context.ramp_in_weeks ?? null,
    ...handedOnlyFields(context),
  };
}

/** The revision that the plan itself names for a rebuild, for when the plan store holds none. */
export function fallbackBaseRevision(context: JsonRecord): number | null {
  const { version, base_revision } = readRecord(context.personal_inventory_mutation_contract);
  // The revision counts only under version 1 of the contract; a missing or different version gives
  // null even when a revision is present.
  return Number(version) === 1 ? readCounter(base_revision) : null;
}

/**
 * `week` is meant to be that of the first contract, which also supplies the reference and the
 * target fields of the body.
 */
export interface FamilyOffer {
  contracts: readonly JsonRecord[];
  week: PatchWeek;
  previewId: string;
}

/** For the first of the contracts. The "client_" fields tell the service what the member was shown. */
export function familyRebuildBody({ contracts, week, previewId }: FamilyOffer, context: JsonRecord) {
  const target = targetOf(contracts[0]);
  // Keeps an index of 0, the first day or meal, which `||` would turn into null. A text "2"
  // becomes 2, and an undefined index becomes null.
  const indexOrNull = (index: unknown) => (Number.isFinite(Number(index)) ? Number(index) : null);
  // Only the first contract is described in full; the others appear just as ids in
  // `client_offered_patch_ids`. Empty texts are sent as null.
  return {
    ...rebuildReference(contracts[0], week),
    client_preview_id: previewId || null,
    client_contract_preview_id: readText(target.preview_id) || null,
    client_base_plan_revision_id: readText(context.base_plan_revision_id) || null,
    client_target_ymd: firstYmd(target.ymd) || null,
    client_target_day_index: indexOrNull(target.day_index),
    client_target_meal_index: indexOrNull(target.meal_index),
    client_target_meal_slot: firstText(target.meal_slot, target.slot) || null,
    client_offered_patch_ids: contracts.slice(0, MAX_OFFERED_IDS).map(patchIdOf),
  };
}

/** Null when a revision is missing: such a rebuild could not be checked after waiting, so it is not queued. */
export function familyRebuildBatch(offer: FamilyOffer, context: JsonRecord): FamilyInventoryRebuild | null {
  const familyId = readText(context.family_id);
  // The plan revision is spread last, so the one in the context replaces any that the fence record
  // carries itself.
  const fence = normalizeFamilyDependencyFence({
    ...readRecord(context.family_dependency_fence),
    family_plan_revision: context.family_plan_revision,
  });
  // Three things are required: a family id, a fence that could be normalised, and version 1 of the
  // family's contract. After this line the revisions below can be read from the fence without
  // further checks.
  if (!familyId || !fence || Number(context.family_mutation_contract_version) !== 1) return null;
  // The week's fields come from the offer, so the queued batch and the direct body speak of the
  // same week. Here the contracts go along whole and without the limit on ids.
  return {
    family_id: familyId,
    base_revision: fence.family_plan_revision,
    ...offer.week,
    preview_id: offer.previewId || null,
    expected_inventory_revision: fence.inventory_revision,
    expected_member_day_log_revision: fence.member_day_log_revision,
    expected_member_projection_revision: fence.member_projection_revision,
    expected_global_revision: fence.global_revision,
    contracts: offer.contracts,
  };
}
