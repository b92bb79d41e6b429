/*
 * Turns the service's untyped delta of a family replacement or removal into a checked
 * `FamilyMutationDelta`, or null. The receipt is first checked against the operation, then family
 * and week are compared, and `readChange` matches the entries one to one with the operation's own
 * targets. Ids and revisions in the result come from the checked receipt and the week from the
 * operation, so only the changed entries are taken from the delta.
 */
import { firstText, readList, readRecord, readText, type JsonRecord } from '../read';
import { readFamilyReceipt } from './familyReceipt';
import type { MutationOperation } from './operation';
import { readCount, readPositive } from './readNumber';

/**
 * Day, meal and old food locate the target and must match the operation; the other fields are the
 * service's answer.
 */
export type FamilyReplacement = {
  day_index: number;
  meal_index: number;
  old_food_id: string;
  new_food_id: string;
  old_grams: number;
  new_grams: number;
};

/**
 * `item_index` belongs to the place, so one food listed twice in a meal makes two targets.
 */
type FamilyRemoval = {
  day_index: number;
  meal_index: number;
  item_index: number;
  food_id: string;
  old_grams: number;
};

/**
 * `mutation_kind` and `kind` always go in pairs, so a test of either one tells which list is
 * present.
 */
type FamilyChange =
  | {
      mutation_kind: 'plan.family.base_food.replace.v1';
      kind: 'family_base_food_replacement';
      replacements: FamilyReplacement[];
    }
  | {
      mutation_kind: 'plan.family.shopping_item.remove.v1';
      kind: 'family_shopping_item_remove';
      removals: FamilyRemoval[];
    };

/** What an accepted replacement or removal changed, for screens to show until the family's list catches up. */
export type FamilyMutationDelta = {
  contract: 'family_mutation_delta.v1';
  request_id: string;
  family_id: string;
  week_key: string;
  week_index: number;
  base_revision: number;
  new_revision: number;
  shopping_projection: 'noncanonical_pending';
} & FamilyChange;

/**
 * The limit is inclusive: 64 targets pass, 65 give null.
 */
export const MAX_FAMILY_TARGETS = 64;

/**
 * Index 0 is valid, so the indexes are compared with null and not tested for truth, while an empty
 * food id is refused.
 */
function readReplacedPlace(entry: JsonRecord) {
  const day_index = readCount(entry.day_index);
  const meal_index = readCount(entry.meal_index);
  const old_food_id = readText(entry.old_food_id);
  return day_index !== null && meal_index !== null && old_food_id
    ? { day_index, meal_index, old_food_id }
    : null;
}

function readRemovedPlace(entry: JsonRecord) {
  const day_index = readCount(entry.day_index);
  const meal_index = readCount(entry.meal_index);
  const item_index = readCount(entry.item_index);
  const food_id = readText(entry.food_id);
  const isWhole = day_index !== null && meal_index !== null && item_index !== null && food_id;
  return isWhole ? { day_index, meal_index, item_index, food_id } : null;
}

/** The service's entries in its own order; null unless they are sound and name each target exactly once. */
function readOnePerTarget<Place extends object, Detail extends object>(
  targets: unknown,
  entries: unknown,
  readPlace: (entry: JsonRecord) => Place | null,
  readDetail: (entry: JsonRecord) => Detail | null,
): (Place & Detail)[] | null {
  // Joins the values in the order in which the reader wrote them: day 1, meal 0, milk gives
  // "1:0:milk". Targets and entries go through the same reader, so a day sent as '1' and one sent
  // as 1 get the same key.
  const keyOf = (place: Place | null) => place && Object.values(place).join(':');
  const targetKeys = readList(targets).map((target) => keyOf(readPlace(readRecord(target))));
  // Without the check for zero, no targets and no entries would count as a complete match.
  if (targetKeys.length === 0 || targetKeys.length > MAX_FAMILY_TARGETS) return null;

  // Each entry strikes its target off this set. A second entry for the same place, or one for a
  // place that was not asked for, finds nothing to delete and voids the whole delta.
  const unanswered = new Set(targetKeys);
  const answers: (Place & Detail)[] = [];
  for (const entry of readList(entries).map(readRecord)) {
    const place = readPlace(entry);
    const detail = readDetail(entry);
    if (!place || !detail || !unanswered.delete(keyOf(place))) return null;
    answers.push({ ...place, ...detail });
  }
  // The count is that of the target list, not of the set. A target left without an entry therefore
  // gives null, and so do two equal targets, since their single key can be struck off only once.
  return answers.length === targetKeys.length ? answers : null;
}

function readChange({ kind, payload }: MutationOperation, delta: JsonRecord): FamilyChange | null {
  const deltaKind = readText(delta.kind);

  if (kind === 'plan.family.base_food.replace.v1' && deltaKind === 'family_base_food_replacement') {
    const replacements = readOnePerTarget(payload.targets, delta.replacements, readReplacedPlace, (entry) => {
      const new_food_id = readText(entry.new_food_id);
      const old_grams = readPositive(entry.old_grams);
      const new_grams = readPositive(entry.new_grams);
      // The new food must be the one that the operation asked for. The grams are compared with
      // nothing in the operation; they only have to be positive.
      const isChosenFood = new_food_id && new_food_id === readText(payload.new_food_id);
      return isChosenFood && old_grams && new_grams ? { new_food_id, old_grams, new_grams } : null;
    });
    return replacements && { mutation_kind: kind, kind: deltaKind, replacements };
  }

  if (kind === 'plan.family.shopping_item.remove.v1' && deltaKind === 'family_shopping_item_remove') {
    const removals = readOnePerTarget(payload.targets, delta.removals, readRemovedPlace, (entry) => {
      const old_grams = readPositive(entry.old_grams);
      return old_grams ? { old_grams } : null;
    });
    return removals && { mutation_kind: kind, kind: deltaKind, removals };
  }

  return null;
}

/**
 * Takes either the flat field, which a normalised delta also carries, or the nested object with
 * all four of its fields. The two flags are compared strictly, so a missing flag fails.
 */
function saysListIsBehind(delta: JsonRecord): boolean {
  const shopping = readRecord(delta.shopping);
  return (
    readText(delta.shopping_projection) === 'noncanonical_pending' ||
    (readText(shopping.contract) === 'family_shopping_projection_v1' &&
      shopping.canonical === false &&
      readText(shopping.status) === 'pending_canonical_snapshot' &&
      shopping.refresh_required === true)
  );
}

/** Null unless the delta agrees with the operation and its receipt. A result, passed in again, comes out equal. */
export function normalizeAcceptedFamilyMutationDelta(
  operation: MutationOperation,
  sentDelta: unknown,
  sentReceipt?: unknown,
): FamilyMutationDelta | null {
  const { scope, payload } = operation;
  const delta = readRecord(sentDelta);
  // Only a null or undefined argument falls back to the stored receipt; an unsound one that was
  // passed in gives null.
  const receipt = readFamilyReceipt(operation, sentReceipt ?? operation.accepted_receipt);
  const week_key = firstText(scope.week_key, payload.week_key);
  const week_index = readCount(scope.week_index ?? payload.week_index);
  if (!receipt || !week_key || week_index === null) return null;

  const isSameWeek =
    readText(delta.family_id) === receipt.owner_id &&
    readText(delta.week_key) === week_key &&
    readCount(delta.week_index) === week_index;
  const change = readChange(operation, delta);
  if (!isSameWeek || !saysListIsBehind(delta) || !change) return null;

  return {
    contract: 'family_mutation_delta.v1',
    request_id: receipt.request_id,
    family_id: receipt.owner_id,
    week_key,
    week_index,
    base_revision: receipt.base_revision,
    new_revision: receipt.new_revision,
    shopping_projection: 'noncanonical_pending',
    ...change,
  };
}
