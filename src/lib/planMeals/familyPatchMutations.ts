import { plannerOf } from '../api/fields';
import { actorOf } from '../mutationOutbox/actor';
import type { MutationOperation } from '../mutationOutbox/operation';
import type { PlanMealPatchEffect } from '../mutationOutbox/optimisticEffect';
import { enqueueMutation } from '../mutationOutbox/runtime';
import { isListUpTo, MAX_BATCH_PATCHES } from '../mutationOutbox/validation/comparisons';
import { boundedMutationRequestId } from '../mutationRequestId';
import { readPath, readText } from '../read';
import { patchReference, planMealPatchEffectFromContract } from './patchEffect';
import { areDistinct, ensure, jsonCopy, readPatchInteger } from './patchValues';

export interface FamilyInventoryRebuild {
  family_id: string;
  /** Always the family plan's revision, even when the patches are on the member stream. */
  base_revision: number;
  plan_id?: string | null;
  week_key: string;
  week_index: number;
  planner?: string | null;
  preview_id?: string | null;
  expected_inventory_revision?: number | null;
  expected_member_day_log_revision?: number | null;
  /** The base of a rebuild of the member's own portions. */
  expected_member_projection_revision?: number | null;
  expected_global_revision?: number | null;
  /** The patches as the service offered them: all for the shared meals, or all for the member's portions. */
  contracts: readonly unknown[];
}

const numberOrNull = (value: unknown) => (value === undefined ? null : Number(value));

function streamOf({ contracts, base_revision, expected_member_projection_revision }: FamilyInventoryRebuild) {
  const portions = contracts.filter((contract) => readText(readPath(contract, 'target.target_user_id')));
  const isForOneMember = portions.length > 0;
  ensure(
    !isForOneMember || portions.length === contracts.length,
    'family_inventory_rebuild_mixed_streams_not_supported',
  );

  const base = readPatchInteger(isForOneMember ? expected_member_projection_revision : base_revision);
  ensure(base !== null, 'family_inventory_rebuild_stream_base_revision_invalid');
  return { base_revision: base, revision_kind: isForOneMember ? 'family_member_projection' : 'family_plan' };
}

function targetOf(effect: PlanMealPatchEffect) {
  const { patch_contract: patch, day_index, meal_index, meal_slot } = effect;
  return {
    ...patchReference(effect),
    idempotency_key: patch.idempotency_key ?? null,
    contract_preview_id: readText(patch.target.preview_id) || null,
    day_index,
    meal_index,
    meal_slot,
  };
}

/** The same offer makes the same request id, so a second tap gets the operation that the first one queued. */
export async function enqueueFamilyInventoryTodayRebuildMutation(
  rebuild: FamilyInventoryRebuild,
): Promise<MutationOperation> {
  ensure(isListUpTo(rebuild.contracts, MAX_BATCH_PATCHES), 'family_inventory_rebuild_contracts_invalid');
  const family_id = readText(rebuild.family_id);
  const previewId = readText(rebuild.preview_id);
  const plan = {
    plan_id: rebuild.plan_id || null,
    week_key: readText(rebuild.week_key),
    week_index: Number(rebuild.week_index),
  };
  const stream = streamOf(rebuild);
  const effects = rebuild.contracts.map((contract) =>
    planMealPatchEffectFromContract(contract, 'family', family_id),
  );
  const targets = effects.map(targetOf);
  const patchIds = targets.map((target) => target.patch_id);
  ensure(areDistinct(patchIds), 'family_inventory_rebuild_patch_id_reused');

  const idParts = [family_id, plan.week_key, previewId || 'preview', ...patchIds];
  const request_id = boundedMutationRequestId('family_inventory_rebuild_batch', idParts.join(':'));
  const item_id = previewId || patchIds[0];
  const key = `plan:family:${family_id}:${plan.week_key}:inventory-rebuild:${item_id}`;
  const payload = {
    request_id,
    mutation_contract_version: 1,
    base_revision: Number(rebuild.base_revision),
    mutation_stream: stream.revision_kind,
    family_id,
    expected_family_id: family_id,
    ...plan,
    planner: plannerOf(rebuild.planner),
    preview_id: previewId || null,
    expected_inventory_revision: numberOrNull(rebuild.expected_inventory_revision),
    expected_member_day_log_revision: numberOrNull(rebuild.expected_member_day_log_revision),
    expected_member_projection_revision: numberOrNull(rebuild.expected_member_projection_revision),
    expected_global_revision: numberOrNull(rebuild.expected_global_revision),
    targets,
  };

  return enqueueMutation({
    kind: 'plan.family.inventory_today.rebuild.apply.v1',
    actor: await actorOf(),
    scope: { family_id, plan_scope: 'family', ...plan, ...stream, item_id },
    semantic_key: key,
    request_id,
    payload: jsonCopy(payload, 'family_inventory_rebuild_payload_not_json'),
    optimistic_effect: {
      effect: 'pending_marker',
      target: 'plan',
      entity_key: key,
      label: 'family_inventory_today_rebuild',
    },
    optimistic_effects: effects,
  });
}
