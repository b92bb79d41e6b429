/*
 * Builds test changes in layers: private builders assemble what purchases, family plan changes and
 * personal plan changes each have in common, and the exported ones complete them with payload and
 * effects. `newOperation` turns such an input into a pending operation, and the receipt and delta
 * are then read off that operation, so they match its request id, base revision and targets. The
 * only state kept between calls is the request counter.
 */
import type { FamilyMutationReceipt } from '../planMeals/mutationReceipt';
import type { PlanMealPatch } from '../planMeals/planMealPatch';
import { readRecords, readText, type JsonRecord } from '../read';
import { normalizeAcceptedFamilyMutationDelta } from './familyDelta';
import { familyMutationBaseRevision, familyMutationRevisionKind } from './familyStreams';
import { newOperation } from './newOperation';
import type { EnqueueMutationInput, MutationOperation } from './operation';
import type { PlanMealPatchEffect } from './optimisticEffect';

// Valid changes of every kind, made by the local service's "solo" unless `actor` says otherwise. A builder gives
// what `enqueueMutation` takes; `operationOf` and `acceptedOperationOf` turn that into a stored operation.
// Nothing here has state of the app, so it may be imported statically by tests that restart it.

export const ACTOR = { user_id: 'usr_solo', account_id: 'acc_solo' };
export const FAMILY_ID = 'fam_1';
/**
 * Scopes, payloads, effects, patches and deltas all take their week from here. A family list
 * matches these operations only if its `week_key` is the same text, and its `week_index` must
 * agree before an accepted one may leave.
 */
export const WEEK = { week_key: '2025-03-03', week_index: 2 };

type Options = { actor?: EnqueueMutationInput['actor']; requestId?: string };
/**
 * `base` is the revision that the change builds on. Left out, it is 12 for family changes and 10
 * for personal ones.
 */
type PlanOptions = Options & { base?: number };

/**
 * Counts on for as long as the module stays loaded, so a generated id depends on the builders
 * called before. A test that names an id in its expectations must pass `requestId`, which uses up
 * no number.
 */
let requests = 0;
const nextRequestId = () => `request_${++requests}`;

function purchase(
  itemKey: string,
  isPurchased: boolean,
  options: Options,
  family?: string,
): EnqueueMutationInput {
  const { actor = ACTOR, requestId = nextRequestId() } = options;
  const list = family ? 'family' : 'personal';
  // Without a family the empty part drops out: "shopping:personal:2025-03-03:oats" against
  // "shopping:family:fam_1:2025-03-03:oats". The purchase state is not part of the key, so marking
  // and unmarking an item share it and the newer can replace the older.
  const key = ['shopping', list, family, WEEK.week_key, itemKey].filter(Boolean).join(':');
  const owner = family ? { family_id: family, expected_family_id: family } : { user_id: actor.user_id };
  return {
    kind: `shopping.${list}.item.set-purchased.v1`,
    actor,
    scope: { ...(family && { family_id: family }), ...WEEK, list_scope: list, item_id: itemKey },
    semantic_key: key,
    request_id: requestId,
    payload: { ...owner, ...WEEK, item_key: itemKey, is_purchased: isPurchased, request_id: requestId },
    optimistic_effect: {
      effect: 'shopping_purchase_state',
      target: 'shopping_list_item',
      entity_key: key,
      is_purchased: isPurchased,
    },
  };
}

export const personalPurchase = (itemKey = 'oats', isPurchased = true, options: Options = {}) =>
  purchase(itemKey, isPurchased, options);

/**
 * Passing the family is what switches the kind, the key, the scope and the payload's owner to the
 * family list.
 */
export const familyPurchase = (itemKey = 'oats', isPurchased = true, options: Options = {}) =>
  purchase(itemKey, isPurchased, options, FAMILY_ID);

/** What the three family plan kinds share. */
function familyChange(action: string, itemKey: string, options: PlanOptions) {
  const { actor = ACTOR, requestId = nextRequestId(), base = 12 } = options;
  const week = { family_id: FAMILY_ID, ...WEEK };
  // The action keeps changes to the same food apart: removing milk gives
  // "plan:family:fam_1:2025-03-03:remove:milk", replacing it has "base-food" in that place.
  const key = `plan:family:${FAMILY_ID}:${WEEK.week_key}:${action}:${itemKey}`;
  // `input` still lacks its kind, payload and effect; callers spread the other two parts into
  // these. `as const` keeps `target` a literal, without which the result would not fit the
  // effect's type.
  return {
    input: {
      actor,
      scope: { ...week, plan_scope: 'family', base_revision: base, item_id: itemKey },
      semantic_key: key,
      request_id: requestId,
    },
    payload: {
      ...week,
      request_id: requestId,
      mutation_contract_version: 1,
      base_revision: base,
      expected_family_id: FAMILY_ID,
    },
    listEffect: {
      ...week,
      target: 'family_shopping_list_item',
      entity_key: key,
      target_item_key: itemKey,
    } as const,
  };
}

export function familyReplacement(
  foodId = 'oats',
  options: PlanOptions & { newFoodId?: string } = {},
): EnqueueMutationInput {
  const { input, payload, listEffect } = familyChange('base-food', foodId, options);
  // Goes into both the payload and the effect, so what is sent and what is drawn cannot differ.
  // They share one `targets` array; use `altered`, which copies deeply, to change just one side.
  const change = {
    target_item_key: foodId,
    old_food_id: foodId,
    old_visible_food_id: foodId,
    new_food_id: options.newFoodId ?? 'buckwheat',
    new_food_name: 'Гречка',
    targets: [0, 1].map((day_index) => ({ day_index, meal_index: 0, old_food_id: foodId })),
  };
  return {
    ...input,
    kind: 'plan.family.base_food.replace.v1',
    payload: { ...payload, ...change },
    optimistic_effect: { effect: 'family_base_food_replacement', ...listEffect, ...change },
  };
}

/** With `own`, the removal of the member's own restriction food, which is on the member stream. */
export function familyRemoval(
  foodId = 'milk',
  options: PlanOptions & { own?: boolean; remainingGrams?: number } = {},
): EnqueueMutationInput {
  const { input, payload, listEffect } = familyChange('remove', foodId, options);
  const { own = false, remainingGrams = 0 } = options;
  // The 400 g removed are the two targets' 200 g each. `remainingGrams` only sets what is left: 0
  // marks the whole row as removed, 150 makes it a partial removal.
  const change = {
    target_item_key: foodId,
    food_id: foodId,
    food_name: 'Молоко',
    target_scope: own ? ('member_restriction' as const) : ('family_base' as const),
    target_user_id: own ? input.actor.user_id : null,
    removed_visible_grams: 400,
    remaining_total_grams: remainingGrams,
    removal_all_visible: remainingGrams === 0,
    targets: [0, 1].map((day_index) => ({
      day_index,
      meal_index: 0,
      meal_slot: 'breakfast',
      item_index: 1,
      food_id: foodId,
      old_grams: 200,
      rebalance_other_unconfirmed_meals: false,
    })),
  };
  return {
    ...input,
    kind: 'plan.family.shopping_item.remove.v1',
    scope: { ...input.scope, revision_kind: own ? 'family_member_projection' : 'family_plan' },
    payload: { ...payload, ...change },
    optimistic_effect: { effect: 'family_shopping_item_removal', ...listEffect, ...change },
  };
}

/** A patch that leaves 120 g of rice in a meal of the week's second day. */
export function mealPatch(mealIndex = 1, memberId?: string): PlanMealPatch {
  const items = [{ food_id: 'rice', name: 'Рис', grams: 120, per100: { kcal: 130, p: 3, f: 0, c: 28 } }];
  // The meal index is also in the patch id and the fingerprint, so meals 1 and 2 give "patch_1"
  // and "patch_2", while two patches for the same meal share both values.
  return {
    patch_id: `patch_${mealIndex}`,
    patch_kind: 'rebalance_remaining_meal_portions',
    target: { ...WEEK, day_index: 1, meal_index: mealIndex, ...(memberId && { target_user_id: memberId }) },
    expected_before: { fingerprint: `fingerprint_${mealIndex}` },
    operations: [{ op: 'replace_meal_items', items }],
    materialized_items: items,
  };
}

function patchEffect(patch: PlanMealPatch, scope: 'personal' | 'family'): PlanMealPatchEffect {
  const { week_key, week_index, day_index, meal_index } = patch.target;
  const owner = scope === 'family' ? `family:${FAMILY_ID}` : scope;
  // The place is copied from the patch's own target, so effect and contract name the same meal.
  // The default patch gives "plan:personal:2025-03-03:1:1", or "plan:family:fam_1:2025-03-03:1:1"
  // for the family.
  return {
    effect: 'plan_meal_patch',
    target: 'plan_meal',
    entity_key: `plan:${owner}:${week_key}:${day_index}:${meal_index}`,
    plan_scope: scope,
    week_key,
    week_index,
    ymd: null,
    day_index,
    meal_index,
    meal_slot: null,
    meal_title: null,
    patch_contract: patch,
  };
}

/**
 * Renames the fingerprint to the field that the policies of single personal patches require in the
 * scope; the payloads carry the same pair.
 */
const patchReference = ({ patch_id, expected_before }: PlanMealPatch) => ({
  patch_id,
  expected_before_fingerprint: expected_before.fingerprint,
});

/** With `own`, a rebuild of the member's own portions: `base` is then the member stream's revision. */
export function familyRebuild(options: PlanOptions & { own?: boolean } = {}): EnqueueMutationInput {
  // A rebuild concerns no single row of the list, so "preview_1" fills the `item_id` that every
  // family plan scope must have.
  const { input, payload } = familyChange('inventory-rebuild', 'preview_1', options);
  const stream = options.own ? 'family_member_projection' : 'family_plan';
  const patches = [1, 2].map((meal) => mealPatch(meal, options.own ? input.actor.user_id : undefined));
  // The override has to follow `...payload`. With `own` and a base of 30, the scope keeps 30 and
  // the payload expects member revision 30, while its `base_revision` becomes 12. The marker
  // alters no shown value; the meals are drawn from the listed effects.
  return {
    ...input,
    kind: 'plan.family.inventory_today.rebuild.apply.v1',
    scope: { ...input.scope, revision_kind: stream },
    payload: {
      ...payload,
      ...(options.own && { base_revision: 12, expected_member_projection_revision: payload.base_revision }),
      mutation_stream: stream,
      targets: patches.map((patch) => ({
        ...patchReference(patch),
        day_index: patch.target.day_index,
        meal_index: patch.target.meal_index,
      })),
    },
    optimistic_effect: {
      effect: 'pending_marker',
      target: 'plan',
      entity_key: input.semantic_key,
      label: 'family_inventory_today_rebuild',
    },
    optimistic_effects: patches.map((patch) => patchEffect(patch, 'family')),
  };
}

/** What the three personal plan kinds share. */
function personalChange(kind: EnqueueMutationInput['kind'], patch: PlanMealPatch, options: PlanOptions) {
  const { actor = ACTOR, requestId = nextRequestId(), base = 10 } = options;
  const { week_key, week_index } = patch.target;
  // The request id in the key keeps separate changes from sharing one, as these kinds do not
  // coalesce. It is left out of the payload because single patches and batches carry it under
  // different names.
  return {
    kind,
    actor,
    scope: { plan_scope: 'personal', week_key, week_index, base_revision: base, ...patchReference(patch) },
    semantic_key: `${kind}:${requestId}`,
    request_id: requestId,
    payload: { user_id: actor.user_id, mutation_contract_version: 1, base_revision: base },
  };
}

const singlePatch =
  (kind: EnqueueMutationInput['kind']) =>
  (patch = mealPatch(), options: PlanOptions = {}): EnqueueMutationInput => {
    const input = personalChange(kind, patch, options);
    return {
      ...input,
      payload: { ...input.payload, request_id: input.request_id, ...patchReference(patch) },
      optimistic_effect: patchEffect(patch, 'personal'),
    };
  };

export const recipePatch = singlePatch('plan.recipe_patch.apply.v1');
export const mealRebalance = singlePatch('plan.remaining_meal.rebalance.apply.v1');

export function personalRebuild(
  patches = [mealPatch(1), mealPatch(2)],
  options: PlanOptions = {},
): EnqueueMutationInput {
  // The scope refers to the first patch only. An empty list still gets a week and a reference from
  // a default patch, but no mutations and no effects.
  const input = personalChange('plan.inventory_today.rebuild.apply.v1', patches[0] ?? mealPatch(), options);
  // Each patch has a request id of its own within the batch, such as "request_1:patch_1" and
  // "request_1:patch_2". Patches for the same meal would get equal ids.
  const mutations = patches.map((patch) => ({
    ...input.payload,
    request_id: `${input.request_id}:${patch.patch_id}`,
    ...patchReference(patch),
  }));
  return {
    ...input,
    payload: { ...input.payload, batch_request_id: input.request_id, mutations },
    optimistic_effects: patches.map((patch) => patchEffect(patch, 'personal')),
  };
}

/** The operation as it is queued now, with any fields replaced. */
export function operationOf(
  input: EnqueueMutationInput,
  fields: Partial<MutationOperation> = {},
): MutationOperation {
  const actor = { user_id: input.actor.user_id, account_id: input.actor.account_id ?? null, generation: 0 };
  // Replaces whole top-level fields. For a generation other than 0, pass a complete `actor`.
  return { ...newOperation(input, actor), ...fields };
}

/** The service's receipt for a family plan operation: one revision past its base. */
export function receiptFor(operation: MutationOperation): FamilyMutationReceipt {
  // A base of 12 gives new revision 13; an operation without a base counts from 0 and gives 1.
  const base = familyMutationBaseRevision(operation) ?? 0;
  return {
    request_id: readText(operation.request_id),
    mutation_kind: operation.kind,
    owner_scope: 'family',
    owner_id: FAMILY_ID,
    revision_kind: familyMutationRevisionKind(operation),
    base_revision: base,
    new_revision: base + 1,
    status: 'applied',
    idempotent_replay: false,
  };
}

/** The service's delta for a replacement or a removal. */
export function deltaFor({ kind, payload }: MutationOperation): JsonRecord {
  const targets = readRecords(payload.targets);
  const replaced = { new_food_id: payload.new_food_id, old_grams: 60, new_grams: 55 };
  // Every kind but the replacement takes the removal shape, even a rebuild coming from
  // `acceptedOperationOf`, where the normalizer decides what is kept.
  return {
    family_id: FAMILY_ID,
    ...WEEK,
    shopping_projection: 'noncanonical_pending',
    ...(kind === 'plan.family.base_food.replace.v1'
      ? {
          kind: 'family_base_food_replacement',
          replacements: targets.map((target) => ({ ...target, ...replaced })),
        }
      : { kind: 'family_shopping_item_remove', removals: targets }),
  };
}

/** A family plan operation whose receipt, and delta if its kind has one, have been accepted. */
export function acceptedOperationOf(input: EnqueueMutationInput, fields: Partial<MutationOperation> = {}) {
  const queued = operationOf(input);
  const receipt = receiptFor(queued);
  // Made anew from the same input, so its `op_id` may differ from that of `queued`; the receipt
  // still fits, as an id in the input is used both times.
  return operationOf(input, {
    status: 'receipt_accepted',
    attempt_count: 1,
    accepted_receipt: receipt,
    accepted_revision: receipt.new_revision,
    accepted_at_ms: queued.created_at_ms,
    accepted_delta: normalizeAcceptedFamilyMutationDelta(queued, deltaFor(queued), receipt),
    reconciliation_attempt_count: 0,
    ...fields,
  });
}

/** A deep copy with the values at dotted paths replaced, such as "payload.targets.0.day_index". */
export function altered<Value>(value: Value, changes: JsonRecord): Value {
  const copy = JSON.parse(JSON.stringify(value));
  for (const [path, replacement] of Object.entries(changes)) {
    const names = path.split('.');
    // Walks to the parent of the last name, then assigns there. "payload.targets.0.day_index"
    // stops at the first target, and a single name at the copy itself. A missing last name is
    // added, but a missing parent throws.
    names.slice(0, -1).reduce((inner, name) => inner[name], copy)[names.at(-1) ?? ''] = replacement;
  }
  return copy;
}
