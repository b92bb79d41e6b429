/*
 * Makes sure that the scope, payload and optimistic effects of a family plan change all describe
 * the same change. The exported check first settles what all kinds share: contract version, base
 * revision, revision stream, family, week and request id. It then branches by kind to the rules
 * for a replacement, a removal or, for any remaining kind, an inventory rebuild. Those rules pick
 * the matching effects from the candidate and compare them with the payload, field by field.
 */
import { readList, readRecord, readText, type JsonRecord } from '../../read';
import { ensure } from '../errors';
import { MAX_FAMILY_TARGETS } from '../familyDelta';
import { familyMutationBaseRevision, familyMutationRevisionKind } from '../familyStreams';
import { readCount } from '../readNumber';
import {
  areFilled,
  effectsNamed,
  firstSightings,
  isListUpTo,
  MAX_BATCH_PATCHES,
  namesRemovalScope,
  patchOf,
  sameMeal,
  sameNumber,
  sameText,
  sameWeek,
  showsPatchOf,
  type Candidate,
} from './comparisons';

const REPLACEMENT = 'family_base_food_replacement';
const REMOVAL = 'family_shopping_item_removal';

/** The one effect that changes the shopping list, provided it has the given name and there is no other. */
function soleListEffect(candidate: Candidate, name: string): JsonRecord | undefined {
  // Both names go into one list, so a removal beside a replacement counts as a second effect and
  // yields undefined. Effects with other names are not counted.
  const [effect, ...others] = [...effectsNamed(candidate, REPLACEMENT), ...effectsNamed(candidate, REMOVAL)];
  return others.length === 0 && effect?.effect === name ? effect : undefined;
}

/**
 * Targets that are not the same array are compared as JSON text, so their order and the order of
 * keys within each target matter: equal values under reordered keys count as a mismatch.
 */
function showsWhatIsSent(effect: JsonRecord, { scope, payload }: Candidate): boolean {
  return (
    sameText(effect.family_id, scope.family_id) &&
    sameWeek(effect, scope) &&
    sameText(effect.target_item_key, scope.item_id) &&
    (effect.targets === payload.targets || JSON.stringify(effect.targets) === JSON.stringify(payload.targets))
  );
}

function assertReplacement(candidate: Candidate) {
  const { payload } = candidate;
  const effect = soleListEffect(candidate, REPLACEMENT);
  // The effect closes the condition so that an absent one is refused here, before the next check
  // reads its fields.
  ensure(
    areFilled(payload.new_food_id) && isListUpTo(payload.targets, MAX_FAMILY_TARGETS) && effect,
    'family_replacement_contract_invalid',
  );
  ensure(
    showsWhatIsSent(effect, candidate) && sameText(effect.new_food_id, payload.new_food_id),
    'family_replacement_effect_mismatch',
  );
}

function assertRemoval(candidate: Candidate) {
  const { payload } = candidate;
  const effect = soleListEffect(candidate, REMOVAL);
  ensure(
    namesRemovalScope(payload) &&
      areFilled(payload.target_item_key, payload.food_id) &&
      isListUpTo(payload.targets, MAX_FAMILY_TARGETS) &&
      effect,
    'family_removal_contract_invalid',
  );
  // The item key is tied at both ends: the effect must match the payload here and the scope's
  // item_id in showsWhatIsSent. For a whole-family removal the member may be missing on both
  // sides, which compares as equal.
  const texts = ['target_item_key', 'food_id', 'target_scope', 'target_user_id'];
  const amounts = ['removed_visible_grams', 'remaining_total_grams'];
  ensure(
    showsWhatIsSent(effect, candidate) &&
      texts.every((field) => sameText(effect[field], payload[field])) &&
      amounts.every((field) => sameNumber(effect[field], payload[field])) &&
      effect.removal_all_visible === payload.removal_all_visible,
    'family_removal_effect_mismatch',
  );
}

/**
 * Gives an empty text when the patch names no member.
 */
const patchedMember = (effect: JsonRecord) => readText(readRecord(patchOf(effect).target).target_user_id);

function assertInventoryRebuild(candidate: Candidate) {
  const { payload, effects, userId } = candidate;
  const stream = familyMutationRevisionKind(candidate);
  const isForOneMember = stream === 'family_member_projection';
  const targets = readList(payload.targets).map(readRecord);
  const patches = effectsNamed(candidate, 'plan_meal_patch');
  // The effects must be one pending marker and one patch per target, with nothing else: 2 targets
  // need exactly 3 effects. The payload may leave out its stream, but may not name another. On the
  // member stream every patch names a member; on any other stream none does.
  ensure(
    ['', stream].includes(readText(payload.mutation_stream)) &&
      isListUpTo(targets, MAX_BATCH_PATCHES) &&
      effectsNamed(candidate, 'pending_marker').length === 1 &&
      patches.length === targets.length &&
      effects.length === patches.length + 1 &&
      patches.every((effect) => areFilled(patchedMember(effect)) === isForOneMember),
    'family_inventory_rebuild_contract_invalid',
  );

  const isNew = firstSightings();
  for (const target of targets) {
    ensure(
      areFilled(target.patch_id, target.expected_before_fingerprint) &&
        readCount(target.day_index, 520) !== null &&
        readCount(target.meal_index, 32) !== null &&
        isNew(readText(target.patch_id)),
      'family_inventory_rebuild_target_invalid',
    );
    // The patch is found by id and fingerprint, not by position. As the target ids are unique and
    // the counts equal, no patch can be left without a target.
    const effect = patches.find((patch) => showsPatchOf(patch, target));
    // A target with no matching patch fails on the first condition, because undefined has no
    // plan_scope. On the member stream the patch must also name the acting user, not just some
    // member.
    ensure(
      effect?.plan_scope === 'family' &&
        (!isForOneMember || patchedMember(effect) === userId) &&
        sameWeek(effect, payload) &&
        sameMeal(effect, target),
      'family_inventory_rebuild_effect_mismatch',
    );
  }
}

export function assertFamilyPlanMutationPayload(candidate: Candidate) {
  const { kind, scope, payload } = candidate;
  const base = familyMutationBaseRevision(candidate);
  ensure(payload.mutation_contract_version === 1, 'family_contract_version_required');
  // Both the payload's own revision and the base of the change's stream must be readable. The
  // scope has to carry the latter, and two nulls would compare as equal if this did not come
  // first.
  ensure(readCount(payload.base_revision) !== null && base !== null, 'family_base_revision_invalid');
  ensure(sameNumber(scope.base_revision, base), 'family_base_revision_scope_mismatch');
  // The scope may omit its revision kind; one that is present must be that of the change's stream.
  ensure(
    ['', familyMutationRevisionKind(candidate)].includes(readText(scope.revision_kind)),
    'family_revision_kind_scope_mismatch',
  );
  ensure(sameText(scope.plan_scope, 'family'), 'family_plan_scope_invalid');
  ensure(
    sameText(payload.request_id, candidate.requestId) &&
      sameText(payload.family_id, scope.family_id) &&
      sameText(payload.expected_family_id, scope.family_id) &&
      sameWeek(payload, scope),
    'family_transport_scope_mismatch',
  );

  if (kind === 'plan.family.base_food.replace.v1') assertReplacement(candidate);
  else if (kind === 'plan.family.shopping_item.remove.v1') assertRemoval(candidate);
  else assertInventoryRebuild(candidate);
}
