/*
 * Makes sure that a personal plan change agrees with its scope and with the meal patches shown for
 * it. The exported check settles version, base revision, plan scope and week, then requires one
 * patch for a single change or one patch per child for an inventory batch.
 */
import { isRecord, readList, readText, type JsonRecord } from '../../read';
import { ensure } from '../errors';
import { readCount } from '../readNumber';
import {
  areFilled,
  effectsNamed,
  firstSightings,
  isListUpTo,
  isTextOf,
  MAX_BATCH_PATCHES,
  sameNumber,
  sameText,
  sameWeek,
  showsPatchOf,
  type Candidate,
} from './comparisons';

function assertSinglePatch({ requestId, scope, payload }: Candidate, patches: JsonRecord[]) {
  ensure(patches.length === 1, 'plan_effect_required');
  ensure(
    sameText(payload.request_id, requestId) &&
      sameText(payload.patch_id, scope.patch_id) &&
      sameText(payload.expected_before_fingerprint, scope.expected_before_fingerprint) &&
      showsPatchOf(patches[0], payload),
    'plan_transport_scope_mismatch',
  );
}

function assertInventoryBatch({ userId, requestId, payload }: Candidate, patches: JsonRecord[]) {
  const children = readList(payload.mutations);
  ensure(sameText(payload.batch_request_id, requestId), 'inventory_batch_request_id_mismatch');
  ensure(isListUpTo(children, MAX_BATCH_PATCHES), 'inventory_batch_size_invalid');
  ensure(patches.length === children.length, 'inventory_effect_count_mismatch');

  const isNew = firstSightings();
  for (const [position, child] of children.entries()) {
    ensure(isRecord(child), 'inventory_batch_item_invalid');
    ensure(
      isTextOf(child.request_id, 8, 128) && isNew(readText(child.request_id)),
      'inventory_child_request_id_invalid',
    );
    // A child carries its own contract fields and must repeat the user and base revision of the
    // batch, so one batch cannot mix revisions.
    ensure(
      sameText(child.user_id, userId) &&
        child.mutation_contract_version === 1 &&
        sameNumber(child.base_revision, payload.base_revision) &&
        areFilled(child.patch_id) &&
        isTextOf(child.expected_before_fingerprint, 8),
      'inventory_child_contract_invalid',
    );
    // Children and patches are paired by position, so the same patches in another order are
    // refused.
    ensure(showsPatchOf(patches[position], child), 'inventory_child_effect_mismatch');
  }
}

export function assertPlanMutationPayload(candidate: Candidate) {
  const { kind, scope, payload } = candidate;
  const patches = effectsNamed(candidate, 'plan_meal_patch');
  ensure(payload.mutation_contract_version === 1, 'plan_contract_version_required');
  // An unreadable revision must be stopped here, since sameNumber would find two of them equal.
  ensure(readCount(payload.base_revision) !== null, 'plan_base_revision_invalid');
  ensure(sameNumber(scope.base_revision, payload.base_revision), 'plan_base_revision_scope_mismatch');
  ensure(sameText(scope.plan_scope, 'personal'), 'plan_scope_must_be_personal');
  // With no patches this passes; the count is checked by the rules for the kind below.
  ensure(
    patches.every((effect) => effect.plan_scope === 'personal' && sameWeek(effect, scope)),
    'plan_effect_scope_mismatch',
  );

  if (kind === 'plan.inventory_today.rebuild.apply.v1') assertInventoryBatch(candidate, patches);
  else assertSinglePatch(candidate, patches);
}
