/*
 * Refuses optimistic effects that a change's policy does not list or whose fields are missing or
 * out of range. The list check bounds the number of effects and hands each entry to the single
 * check, which looks up the name in the policy, runs the rules for that name and then walks the
 * whole effect for values unfit for JSON. The first broken rule ends the check with its own code.
 * Only the effect itself is judged here; the contract checks compare it with the scope and
 * payload.
 */
import { REPLACE_MEAL_ITEMS } from '../../planMeals/planMealPatch';
import { readList, readRecord, readText, type JsonRecord } from '../../read';
import { ensure } from '../errors';
import { MAX_FAMILY_TARGETS } from '../familyDelta';
import type { MutationPolicy } from '../mutationKinds';
import { isCount, readCount, readNumber, readPositive } from '../readNumber';
import {
  areFilled,
  firstSightings,
  isListUpTo,
  isTextOf,
  namesRemovalScope,
  patchOf,
  sameMeal,
  sameText,
  sameWeek,
} from './comparisons';
import { assertJsonSafe } from './jsonSafety';

const MAX_EFFECTS = 200;
const MAX_WEEK_INDEX = 520;

function assertPlanMealPatch(effect: JsonRecord) {
  const patch = patchOf(effect);
  const target = readRecord(patch.target);
  ensure(effect.plan_scope === 'personal' || effect.plan_scope === 'family', 'plan_effect_scope_invalid');
  ensure(isTextOf(effect.week_key, 1, 32), 'plan_effect_week_key_invalid');
  ensure(isCount(effect.week_index, MAX_WEEK_INDEX), 'plan_effect_week_index_invalid');
  // Indexes start at 0 and the bound is included, so 6 is the last day and 7 is refused.
  ensure(isCount(effect.day_index, 6), 'plan_effect_day_index_invalid');
  ensure(isCount(effect.meal_index, 24), 'plan_effect_meal_index_invalid');
  ensure(areFilled(patch.patch_id, patch.patch_kind), 'plan_effect_contract_invalid');
  ensure(isTextOf(readRecord(patch.expected_before).fingerprint, 8, 128), 'plan_effect_fingerprint_invalid');
  // The patch repeats the week and meal of its effect. The range checks have to come first,
  // because two missing values would compare as equal.
  ensure(sameWeek(target, effect) && sameMeal(target, effect), 'plan_effect_target_mismatch');
  ensure(isListUpTo(patch.operations, 8), 'plan_effect_operations_invalid');
  ensure(isListUpTo(patch.materialized_items, 100), 'plan_effect_items_invalid');
  ensure(
    readList(patch.operations).every((operation) => sameText(readRecord(operation).op, REPLACE_MEAL_ITEMS)),
    'plan_effect_operation_not_supported',
  );
}

/** `placeInMeal` says what the target touches within its meal, or null when the target is unsound. */
function assertFamilyTargets(
  effect: JsonRecord,
  change: 'replacement' | 'removal',
  placeInMeal: (target: JsonRecord) => string | null,
) {
  // The change name becomes part of each code, as in family_removal_effect_target_duplicate.
  const rule = `family_${change}_effect`;
  // A numeric text such as '2' is refused here, while readCount below accepts one inside a target.
  ensure(isCount(effect.week_index, MAX_WEEK_INDEX), `${rule}_week_index_invalid`);
  ensure(isListUpTo(effect.targets, MAX_FAMILY_TARGETS), `${rule}_targets_invalid`);

  const isNew = firstSightings();
  for (const target of readList(effect.targets).map(readRecord)) {
    const place = [readCount(target.day_index, 3650), readCount(target.meal_index, 20), placeInMeal(target)];
    // A null part must be caught before the join, which would turn it into an empty text and hide
    // it.
    ensure(!place.includes(null), `${rule}_target_invalid`);
    // Day 0, meal 1 and food oats give the key 0:1:oats. A day of '0' gives the same key, so
    // writing a number as text does not hide a duplicate.
    ensure(isNew(place.join(':')), `${rule}_target_duplicate`);
  }
}

function assertFamilyReplacement(effect: JsonRecord) {
  ensure(
    areFilled(effect.family_id, effect.week_key, effect.target_item_key) &&
      areFilled(effect.old_food_id, effect.old_visible_food_id, effect.new_food_id, effect.new_food_name),
    'family_replacement_effect_invalid',
  );
  // One meal may appear twice if the replaced foods differ, since the food is part of the key.
  assertFamilyTargets(effect, 'replacement', (target) => readText(target.old_food_id) || null);
}

/**
 * The item index and food together mark the place. The old grams may be absent, but if they are
 * readable they must be above 0; a missing rebalance flag counts as false, while a text is
 * refused.
 */
function removedPlace(target: JsonRecord): string | null {
  const itemIndex = readCount(target.item_index, 200);
  const grams = readNumber(target.old_grams);
  const isSound =
    itemIndex !== null &&
    areFilled(target.food_id) &&
    isTextOf(target.meal_slot, 0, 80) &&
    (grams === null || grams > 0) &&
    typeof (target.rebalance_other_unconfirmed_meals ?? false) === 'boolean';
  return isSound ? `${itemIndex}:${readText(target.food_id)}` : null;
}

/**
 * The flag has to agree with the amount: 0 grams remaining requires true, 40 requires false, and a
 * missing flag fails in both cases.
 */
function assertFamilyRemoval(effect: JsonRecord) {
  const remainingGrams = readNumber(effect.remaining_total_grams);
  ensure(
    areFilled(effect.family_id, effect.week_key, effect.target_item_key, effect.food_id) &&
      namesRemovalScope(effect) &&
      readPositive(effect.removed_visible_grams) &&
      remainingGrams !== null &&
      remainingGrams >= 0 &&
      effect.removal_all_visible === (remainingGrams === 0),
    'family_removal_effect_invalid',
  );
  assertFamilyTargets(effect, 'removal', removedPlace);
}

export function assertEffectAllowed(policy: MutationPolicy, value: unknown) {
  if (value == null) return;
  const effect = readRecord(value);
  const name = policy.allowed_effects.find((allowed) => allowed === effect.effect);
  // An effect without a name ends here too, as the policy lookup finds nothing for it.
  ensure(name, `effect_not_allowed:${policy.kind}:${readText(effect.effect)}`);
  ensure(areFilled(effect.entity_key), 'effect_entity_key_required');

  if (name === 'plan_meal_patch') assertPlanMealPatch(effect);
  if (name === 'family_base_food_replacement') assertFamilyReplacement(effect);
  if (name === 'family_shopping_item_removal') assertFamilyRemoval(effect);
  // This runs for every allowed effect, including those with no shape rules above.
  assertJsonSafe(effect, 'optimistic_effect');
}

export function assertEffectsAllowed(policy: MutationPolicy, effects: unknown) {
  if (effects == null) return;
  ensure(Array.isArray(effects), 'effects_must_be_array');
  // The count is tested before any entry is looked at, so 201 empty objects are refused for their
  // number.
  ensure(effects.length <= MAX_EFFECTS, 'effects_limit_exceeded');
  for (const effect of effects) assertEffectAllowed(policy, effect);
}
