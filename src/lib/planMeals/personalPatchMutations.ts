/*
 * Turns personal patch writes into outbox operations, either one patch or a batch for today's
 * meals. Both ways pass through normalizedV1Payload, which checks the body against its contract,
 * gives it an id tied to the plan's revision and makes a JSON copy. The single way then queues
 * that payload with its meal as scope, while the batch way first makes sure that the children
 * differ in id and share one stream. These checks run before the actor is looked up and anything
 * is queued, so a patch they refuse leaves no operation behind.
 */
import { actorOf } from '../mutationOutbox/actor';
import type { PersonalPlanMutationKind } from '../mutationOutbox/mutationKinds';
import type { MutationOperation } from '../mutationOutbox/operation';
import { enqueueMutation } from '../mutationOutbox/runtime';
import { MAX_BATCH_PATCHES } from '../mutationOutbox/validation/comparisons';
import { boundedMutationRequestId } from '../mutationRequestId';
import { type JsonRecord, readText } from '../read';
import { patchReference, planMealPatchEffectFromContract } from './patchEffect';
import { INVENTORY_REBUILD_PREFIX, REBALANCE_PREFIX, RECIPE_PATCH_PREFIX } from './patchRequestIds';
import { areDistinct, ensure, jsonCopy, readPatchInteger } from './patchValues';

/** The body of a direct write. Screens add the plan's profile parameters. */
export type PatchApplyBody = JsonRecord & {
  user_id: string;
  /** From the matching builder in patchRequestIds. */
  request_id: string;
  patch_id: string;
  expected_before_fingerprint: string;
  idempotency_key?: string | null;
  plan_id?: string | null;
  /**
   * Absent or null counts as week 0 when it is compared with the contract's week.
   */
  week_index?: number | null;
};

interface PersonalPatch {
  payload: PatchApplyBody;
  /** The patch as the service offered it. */
  contract: unknown;
  /** The personal revision of the plan that it was offered with. */
  base_revision: number;
}

export interface PersonalPatchBatch {
  payloads: readonly PatchApplyBody[];
  /** In the order of `payloads`. */
  contracts: readonly unknown[];
  base_revision: number;
}

const BATCH_PREFIX = 'inventory_today_rebuild_batch';

/**
 * The base revision is part of each request id, so the same patch offered on base 12 and on base
 * 13 gets two keys, while a second tap on one base repeats the key.
 */
function mutationSemanticKey(kind: PersonalPlanMutationKind, requestIds: string[]): string {
  return `${kind}:${boundedMutationRequestId('plan_semantic', requestIds.join(':'))}`;
}

/** Turns a direct write into one that is fenced by the plan's revision and answered with a receipt. */
function normalizedV1Payload(
  prefix: string,
  { payload: body, contract, base_revision: givenBase }: PersonalPatch,
) {
  // The text `12` passes as 12; a fraction, a negative number or NaN gives null and is refused on
  // the next line.
  const base_revision = readPatchInteger(givenBase);
  ensure(base_revision !== null, 'plan_mutation_base_revision_required');
  const effect = planMealPatchEffectFromContract(contract);
  const { patch_id, expected_before_fingerprint } = patchReference(effect);
  ensure(
    readText(body.patch_id) === patch_id &&
      readText(body.expected_before_fingerprint) === expected_before_fingerprint,
    'plan_mutation_payload_contract_mismatch',
  );
  ensure(Number(body.week_index ?? 0) === effect.week_index, 'plan_mutation_payload_week_mismatch');

  // Under its plain id the service might replay a direct write's answer, or a receipt for another base.
  const request_id = boundedMutationRequestId(
    prefix,
    `${prefix}:receipt_v1:${base_revision}:${readText(body.request_id)}`,
  );
  // The new fields follow `...body`, so they win over the body's own request_id and over a base it
  // may carry.
  const payload = jsonCopy(
    { ...body, request_id, mutation_contract_version: 1, base_revision },
    'plan_mutation_payload_not_json',
  );
  const { week_key, week_index } = effect;
  // What all patches of one batch must have in common; the queued operation takes it over into its
  // scope.
  const stream = {
    plan_scope: 'personal',
    plan_id: readText(body.plan_id) || null,
    base_revision,
    week_key,
    week_index,
  };
  return { userId: readText(body.user_id), payload, effect, stream };
}

async function enqueueSinglePersonalPlanMutation(
  kind: PersonalPlanMutationKind,
  prefix: string,
  patch: PersonalPatch,
) {
  const { userId, payload, effect, stream } = normalizedV1Payload(prefix, patch);
  const { ymd, day_index, meal_index, meal_slot } = effect;
  return enqueueMutation({
    kind,
    actor: await actorOf(userId),
    scope: { ...stream, ymd, day_index, meal_index, meal_slot, ...patchReference(effect) },
    semantic_key: mutationSemanticKey(kind, [payload.request_id]),
    request_id: payload.request_id,
    idempotency_key: readText(payload.idempotency_key) || null,
    payload,
    optimistic_effect: effect,
  });
}

export function enqueueRecipePatchToPlanMutation(patch: PersonalPatch): Promise<MutationOperation> {
  return enqueueSinglePersonalPlanMutation('plan.recipe_patch.apply.v1', RECIPE_PATCH_PREFIX, patch);
}

export function enqueueRemainingMealRebalanceToPlanMutation(
  patch: PersonalPatch,
): Promise<MutationOperation> {
  return enqueueSinglePersonalPlanMutation('plan.remaining_meal.rebalance.apply.v1', REBALANCE_PREFIX, patch);
}

/** One operation for all the meals, so that the day is rebuilt whole or not at all. */
export async function enqueueInventoryTodayRebuildToPlanMutationBatch(
  batch: PersonalPatchBatch,
): Promise<MutationOperation> {
  const { first, children, requestIds } = normalizedChildren(batch);
  const kind = 'plan.inventory_today.rebuild.apply.v1';
  // Built from the child ids in order, so the same meals on the same base give the same id, and
  // another order gives another.
  const requestId = boundedMutationRequestId(BATCH_PREFIX, [BATCH_PREFIX, ...requestIds].join(':'));
  const payload = {
    user_id: first.userId,
    mutation_contract_version: 1,
    base_revision: first.stream.base_revision,
    batch_request_id: requestId,
    mutations: children.map((child) => child.payload),
  };
  // The scope has no day or meal, as the batch can cover several; the patch it names is the first.
  // Idempotency keys stay inside the children.
  return enqueueMutation({
    kind,
    actor: await actorOf(first.userId),
    scope: { ...first.stream, ...patchReference(first.effect) },
    semantic_key: mutationSemanticKey(kind, requestIds),
    request_id: requestId,
    payload: jsonCopy(payload, 'inventory_plan_mutation_batch_not_json'),
    optimistic_effects: children.map((child) => child.effect),
  });
}

function normalizedChildren({ payloads, contracts, base_revision }: PersonalPatchBatch) {
  // Comes before the lengths are read, which would fail with a TypeError on a missing list.
  ensure([payloads, contracts].every(Array.isArray), 'inventory_plan_mutation_batch_required');
  const sizeInvalid = 'inventory_plan_mutation_batch_size_invalid';
  ensure(payloads.length <= MAX_BATCH_PATCHES && payloads.length === contracts.length, sizeInvalid);
  const children = payloads.map((payload, position) =>
    normalizedV1Payload(INVENTORY_REBUILD_PREFIX, { payload, contract: contracts[position], base_revision }),
  );
  const [first] = children;
  // An empty batch gets through the length check, as 0 equals 0, and is refused here.
  ensure(first, sizeInvalid);

  const requestIds = children.map(({ payload }) => payload.request_id);
  ensure(areDistinct(requestIds), 'inventory_plan_mutation_child_request_id_reused');
  // As text, equal streams collapse to one entry; as objects, each would count by itself. Plans
  // `plan_1` and `plan_2` leave two entries, and the batch is refused.
  const streams = new Set(children.map(({ userId, stream }) => JSON.stringify([userId, stream])));
  ensure(streams.size === 1, 'inventory_plan_mutation_batch_stream_mismatch');
  return { first, children, requestIds };
}
