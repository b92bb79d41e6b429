// Each validator gives the reply with its `delta_valid`, or null when it does not vouch for this very write.
// A wrong delta costs only the early display of the change; a wrong receipt is never an acknowledgement.
import { firstText, readList, readRecord, readText, type JsonRecord } from '../../read';
import { readFamilyReceipt } from '../familyReceipt';
import { familyMutationRevisionKind } from '../familyStreams';
import type { MutationOperation } from '../operation';
import { readPositive } from '../readNumber';
import { sameNumber, sameText, sameWeek } from '../validation/comparisons';

/**
 * Null makes the handler retry with its own invalid code, while an object is acknowledged as it
 * stands, with `delta_valid` inside it.
 */
export type ReplyValidator = (operation: MutationOperation, reply: JsonRecord) => JsonRecord | null;

/**
 * Keyed by the operation's revision kind. A rebuild in the mode of the other kind changed
 * different meals, so it must not pass for this one.
 */
const REBUILD_MODES = { family_plan: 'family_base', family_member_projection: 'family_member_portion' };

const familyIdOf = (payload: JsonRecord) => firstText(payload.expected_family_id, payload.family_id);

/**
 * Anything that is not a list is handed to readList first, so the checks below can work on the
 * entries without testing the shape again.
 */
const entriesOf = (list: unknown) => readList(list).map(readRecord);

/**
 * The base for all three validators. The receipt is read against the operation, and the reply must
 * then repeat the receipt's revisions and name the family the payload was meant for.
 */
function isReceipted(operation: MutationOperation, reply: JsonRecord): boolean {
  const receipt = readFamilyReceipt(operation, reply.mutation_receipt);
  return (
    reply.ok === true &&
    receipt !== null &&
    sameNumber(reply.base_revision, receipt.base_revision) &&
    sameNumber(reply.new_revision, receipt.new_revision) &&
    sameText(reply.family_id, familyIdOf(operation.payload))
  );
}

function isDeltaOf(payload: JsonRecord, kind: string, delta: JsonRecord): boolean {
  return (
    sameText(delta.kind, kind) && sameText(delta.family_id, familyIdOf(payload)) && sameWeek(delta, payload)
  );
}

/**
 * Equal size plus one-way membership is enough for sets: with {a, b} against {a, c} the sizes
 * agree, but b is not found.
 */
function sameMembers(one: Set<string>, other: Set<string>): boolean {
  return one.size === other.size && [...one].every((member) => other.has(member));
}

/** Whether the entries name every target once, in any order. */
function matchesTargets(payload: JsonRecord, entries: unknown, keyFields: string[]): boolean {
  // The chosen fields are joined into one key per entry, so day 1, meal 0 and food rice are
  // compared as a single value, such as 1:0:rice.
  const keysOf = (list: unknown) =>
    entriesOf(list).map((entry) => keyFields.map((field) => readText(entry[field])).join(':'));
  // Both raw lengths are held against the number of distinct wanted keys. With two targets, an
  // answer of A, B, A names the right set but has length 3 and fails; comparing sets alone would
  // let it through.
  const [wanted, named] = [keysOf(payload.targets), keysOf(entries)];
  const distinct = new Set(wanted);
  return (
    [wanted, named].every(({ length }) => length === distinct.size) && sameMembers(distinct, new Set(named))
  );
}

/**
 * Stands in for a delta that cannot be shown. It keeps the family and week from the payload, names
 * no replacements and asks for a refresh, so a reader gets the usual shape without wrong foods in
 * it.
 */
function placeholderDelta(payload: JsonRecord) {
  const pending = { canonical: false, status: 'pending_canonical_snapshot' };
  return {
    kind: 'family_base_food_replacement',
    family_id: familyIdOf(payload),
    week_key: payload.week_key,
    week_index: payload.week_index,
    ...pending,
    shopping: { contract: 'family_shopping_projection_v1', ...pending, refresh_required: true },
    replacements: [],
  };
}

/**
 * Only the receipt decides between null and an acknowledgement. Counts, targets, foods and grams
 * decide just whether the delta may be used.
 */
export const validateFamilyBaseFoodReplacementResponse: ReplyValidator = (operation, reply) => {
  if (!isReceipted(operation, reply)) return null;
  const { payload } = operation;
  const delta = readRecord(reply.delta);
  const count = readList(payload.targets).length;
  const isSound = ({ new_food_id, old_grams, new_grams }: JsonRecord) =>
    sameText(new_food_id, payload.new_food_id) && readPositive(old_grams) && readPositive(new_grams);

  const delta_valid =
    sameNumber(reply.replacements_count, count) &&
    readList(reply.replacements).length === count &&
    isDeltaOf(payload, 'family_base_food_replacement', delta) &&
    matchesTargets(payload, delta.replacements, ['day_index', 'meal_index', 'old_food_id']) &&
    entriesOf(delta.replacements).every(isSound);
  return { ...reply, delta_valid, delta: delta_valid ? delta : placeholderDelta(payload) };
};

/**
 * Here the week in the reply itself is part of the proof: another week gives null, whereas a wrong
 * week inside the delta only clears the flag.
 */
export const validateFamilyShoppingItemRemovalResponse: ReplyValidator = (operation, reply) => {
  const { payload } = operation;
  if (!isReceipted(operation, reply) || !sameWeek(reply, payload)) return null;
  const delta = readRecord(reply.delta);

  const delta_valid =
    sameNumber(reply.removals_count, readList(payload.targets).length) &&
    isDeltaOf(payload, 'family_shopping_item_remove', delta) &&
    matchesTargets(payload, delta.removals, ['day_index', 'meal_index', 'item_index', 'food_id']);
  return { ...reply, delta_valid };
};

/**
 * Stricter than its two neighbours: a mismatch in the delta refuses the whole reply, because there
 * is no later reconciliation that would fetch the canonical state for a rebuild.
 */
export const validateFamilyInventoryTodayRebuildBatchResponse: ReplyValidator = (operation, reply) => {
  const { payload } = operation;
  const delta = readRecord(reply.delta);
  const stream = familyMutationRevisionKind(operation);
  // A reply that leaves the stream out is accepted, since the fallback is the expected stream
  // itself. One that names a different stream is refused.
  const allowsStream = (named: unknown) => firstText(named, stream) === stream;
  // Empty ids are dropped and repeats collapse, so this comparison is about which patches are
  // named. How many there are is checked separately through `patches_count`.
  const patchIdsOf = (list: unknown) =>
    new Set(
      entriesOf(list)
        .map(({ patch_id }) => readText(patch_id))
        .filter(Boolean),
    );

  const vouches =
    isReceipted(operation, reply) &&
    sameWeek(reply, payload) &&
    reply.canonical === true &&
    sameText(reply.mode, REBUILD_MODES[stream]) &&
    sameText(delta.kind, 'family_inventory_today_rebuild') &&
    [reply.mutation_stream, delta.revision_kind].every(allowsStream) &&
    sameNumber(reply.patches_count, readList(payload.targets).length) &&
    [reply.patches, delta.patches].every((list) =>
      sameMembers(patchIdsOf(list), patchIdsOf(payload.targets)),
    );
  // The operation's own effects already show the new meals.
  return vouches ? { ...reply, delta_valid: false } : null;
};
