import type { PlanMealPatchEffect } from '../mutationOutbox/optimisticEffect';
import {
  firstText,
  firstTextOrNull,
  type JsonRecord,
  readList,
  readRecord,
  readRecords,
  readText,
} from '../read';
import { ensure, jsonCopy, readPatchInteger } from './patchValues';
import { type PlanMealPatch, REPLACE_MEAL_ITEMS } from './planMealPatch';

const MIN_FINGERPRINT_LENGTH = 8;
const MAX_INDEX = { week_index: 520, day_index: 6, meal_index: 24 };

function readIndex(target: JsonRecord, field: keyof typeof MAX_INDEX): number {
  const index = readPatchInteger(target[field]);
  ensure(index !== null && index <= MAX_INDEX[field], 'plan_mutation_contract_target_invalid');
  return index;
}

/** Without their item lists: the outbox is small, and the materialised items say the same. */
function readOperations(patch: JsonRecord): PlanMealPatch['operations'] {
  const operations = readList(patch.operations).map(readRecord);
  ensure(
    operations.length > 0 && operations.every(({ op }) => readText(op) === REPLACE_MEAL_ITEMS),
    'plan_mutation_contract_operation_invalid',
  );
  return operations.map((operation) => ({ ...operation, op: REPLACE_MEAL_ITEMS, items: undefined }));
}

function readPatch(patch: JsonRecord): PlanMealPatch {
  const target = readRecord(patch.target);
  const expectedBefore = readRecord(patch.expected_before);
  const patch_id = readText(patch.patch_id);
  const patch_kind = readText(patch.patch_kind);
  const fingerprint = readText(expectedBefore.fingerprint);
  const week_key = readText(target.week_key);
  ensure(
    patch_id && patch_kind && fingerprint.length >= MIN_FINGERPRINT_LENGTH && week_key,
    'plan_mutation_contract_identity_invalid',
  );

  const place = {
    week_key,
    week_index: readIndex(target, 'week_index'),
    day_index: readIndex(target, 'day_index'),
    meal_index: readIndex(target, 'meal_index'),
  };
  const operations = readOperations(patch);
  const items = readRecords(patch.materialized_items);
  ensure(items.length > 0, 'plan_mutation_contract_materialized_items_required');

  return {
    patch_id,
    patch_kind,
    ...place,
    meal_title: firstTextOrNull(patch.meal_title, target.meal_title),
    recipe_id: firstTextOrNull(patch.recipe_id, target.recipe_id),
    recipe_title: firstTextOrNull(patch.recipe_title, target.recipe_title),
    idempotency_key: firstTextOrNull(patch.idempotency_key),
    target_fingerprint: firstTextOrNull(patch.target_fingerprint),
    target: { ...target, ...place },
    expected_before: { ...expectedBefore, fingerprint },
    operations,
    materialized_items: items,
    macro_delta: readRecord(patch.macro_delta),
  };
}

/** What screens draw over the plan while the patch is queued. Throws for a patch that could not be drawn. */
export function planMealPatchEffectFromContract(
  contract: unknown,
  scope: PlanMealPatchEffect['plan_scope'] = 'personal',
  familyId = '',
): PlanMealPatchEffect {
  const patch = jsonCopy(readPatch(readRecord(contract)), 'plan_mutation_contract_not_json');
  const { week_key, week_index, day_index, meal_index, ymd, meal_slot, slot, meal_title } = patch.target;
  const owner = scope === 'family' ? `family:${firstText(familyId, 'unknown')}` : 'personal';
  return {
    effect: 'plan_meal_patch',
    target: 'plan_meal',
    entity_key: `plan:${owner}:${week_key}:${day_index}:${meal_index}`,
    plan_scope: scope,
    week_key,
    week_index,
    day_index,
    meal_index,
    ymd: readText(ymd).slice(0, 10) || null,
    meal_slot: firstTextOrNull(meal_slot, slot),
    meal_title: firstTextOrNull(meal_title),
    patch_contract: patch,
  };
}

/** How a request names the patch of an effect. The service keeps the patches it has offered. */
export function patchReference({ patch_contract: patch }: PlanMealPatchEffect) {
  return { patch_id: patch.patch_id, expected_before_fingerprint: patch.expected_before.fingerprint };
}
