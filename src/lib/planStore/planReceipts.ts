/**
 * Takes the service's answers to plan writes into the held plan without waiting for the next snapshot. Each
 * gives the state that reflects the answer, or null, with the store untouched, when the answer does not fit.
 */
import { clock } from '../clock';
import { MUTATION_RECEIPT_SCHEMA_VERSION } from '../planMeals/mutationReceipt';
import { isRecord, readRecord, readRecords, readText, type JsonRecord } from '../read';
import { noteConfirmedChange } from './confirmedChanges';
import { heldScope, type HeldScope } from './heldPlans';
import { projectPlanWithServerPreparedPatches } from './planPatchProjection';
import type { PlanPayload } from './planPayload';
import { reachesRevision, safeRevision, type PlanSnapshotMetadata } from './planSnapshotMetadata';
import { holdAndPersist } from './planStorage';
import { getPersonalPlanMutationCapability } from './planStore';
import { normalizeQuery, type PlanStoreQuery } from './planStoreQuery';
import { readyState, type PlanStoreState, type StateWithPlan } from './planStoreState';

const INVENTORY_WEEK_KIND = 'plan.personal.inventory_week.apply.v1';
const TRAINING_PUBLISH_KIND = 'plan.training_compiler.atomic_publish.v1';
/**
 * The inventory week is listed here as well, so on an editable plan its answer also passes the
 * general check. On a read-only plan only its own function takes it.
 */
const MEAL_PATCH_KINDS = [
  'plan.recipe_patch.apply.v1',
  'plan.remaining_meal.rebalance.apply.v1',
  'plan.inventory_today.rebuild.apply.v1',
  INVENTORY_WEEK_KIND,
];
/**
 * A larger batch is refused as a whole, not cut down to this number.
 */
const MAX_INVENTORY_WEEK_PATCHES = 32;
const WEEK_TRANSITION_SOURCE = 'week_transition_resolver';
/**
 * Capitals do not match, and there is no conversion to lower case beforehand.
 */
const SHA_256 = /^[0-9a-f]{64}$/;

interface Confirmation {
  query: PlanStoreQuery;
  response: unknown;
}

/**
 * `plan` and `metadata` are what was held when the call began, and `held` is the live scope that
 * the result is written to. There is no await between reading and writing; adding one would let a
 * newer state be overwritten.
 */
interface PersonalPlan extends Pick<StateWithPlan, 'plan' | 'metadata'> {
  held: HeldScope;
}

/**
 * Comes only from `readAppliedWrite`, so `newRevision` is greater than `baseRevision` and the
 * receipt agrees with both.
 */
interface AppliedWrite {
  baseRevision: number;
  newRevision: number;
  receipt: JsonRecord;
  delta: JsonRecord;
}

export function confirmPersonalPlanMutationReceipt({ query, response }: Confirmation): PlanStoreState | null {
  const target = heldPersonalPlan(query);
  // Asked before the answer is read: a plan that is held read-only takes in no ordinary meal
  // change.
  if (!target || !getPersonalPlanMutationCapability(query).enabled) return null;

  const write = readAppliedWrite(response, target, MEAL_PATCH_KINDS);
  if (!write || !advancesPersonalPlan(write)) return null;
  // Both ids must be there, though neither is kept.
  if (!readText(write.receipt.receipt_id) || !readText(write.receipt.request_id)) return null;

  // A single `patch` is treated as a batch of one. If the delta has neither field, the batch holds
  // undefined and is refused by the check that follows, as is any batch with an entry that is no
  // record.
  const patches: unknown[] = Array.isArray(write.delta.patches) ? write.delta.patches : [write.delta.patch];
  return patches.every(isRecord) ? takeInPatches(target, write, patches) : null;
}

/** Needs no capability and grants it: a plan that came without revisions is editable on the new one. */
export function confirmPersonalInventoryWeekMutationReceipt({
  query,
  response,
  expectedBaseRevision,
}: Confirmation & { expectedBaseRevision: unknown }): PlanStoreState | null {
  const target = heldPersonalPlan(query);
  const write = target && readAppliedWrite(response, target, [INVENTORY_WEEK_KIND]);
  // An expected revision that cannot be read is null here, which equals no base, so the answer is
  // refused.
  if (!write || write.baseRevision !== safeRevision(expectedBaseRevision)) return null;

  // Unlike for a meal change, entries that are no records are dropped. If none are left,
  // `takeInPatches` refuses the empty batch.
  const patches = readRecords(write.delta.patches);
  if (patches.length > MAX_INVENTORY_WEEK_PATCHES) return null;
  // Sets the contract version along with the new revision; a meal change leaves the version as it
  // was.
  return takeInPatches(target, write, patches, { mutationContractVersion: 1 });
}

/** The answer carries no plan, so the held one stays, read-only until the new revision's snapshot arrives. */
export function confirmTrainingCompilerPublishReceipt({
  query,
  response,
}: Confirmation): PlanStoreState | null {
  const target = heldPersonalPlan(query);
  const write = target && readAppliedWrite(response, target, [TRAINING_PUBLISH_KIND]);
  if (!write || !advancesPersonalPlan(write) || !isTrainingPublish(readRecord(response), write)) return null;

  const heldRevision = safeRevision(target.metadata.personalRevision);
  const awaitedRevision = safeRevision(target.metadata.minimumPersonalRevision);
  // The same answer may come twice. Until the snapshot arrives, the new revision is the awaited
  // one, and afterwards it is the held one. This has to come before the base check, which would
  // refuse the repeat once the held revision has moved on.
  if ([heldRevision, awaitedRevision].includes(write.newRevision)) return target.held.state;
  // A plan without a revision is refused here as well, while `takeInPatches` would accept it.
  if (heldRevision !== write.baseRevision) return null;

  // The held revision stays at the base because the plan's contents have not changed. After an
  // answer from 10 to 11 the metadata says 10 and awaits 11.
  const awaiting = { minimumPersonalRevision: String(write.newRevision) };
  return holdRewritten(target, awaiting, 'training_compiler_snapshot_pending');
}

/** `response` is the `plan_sync` of a saved weekly check-in. */
export function applyWeeklyCheckinPlanSync({ query, response }: Confirmation): PlanStoreState | null {
  const target = heldPersonalPlan(query);
  const sync = readRecord(response);
  if (!target || !isWeeklyPlanSync(sync, target.metadata.userId)) return null;

  const revision = safeRevision(sync.personal_revision);
  // Keeps a late answer from turning the plan back: with 10 held, 12 goes on and 9 is refused. An
  // answer that names no revision passes.
  if (revision !== null && !reachesRevision(revision, target.metadata.personalRevision)) return null;

  const delta = readRecord(sync.plan_delta);
  // The weekly status is merged, so fields that the answer leaves out survive: a held status
  // 'stall' with streak 3 becomes 'progress' with streak 3. Next week's plan and preview are
  // emptied, and the flags become true only for a literal true.
  const plan = {
    ...target.plan,
    week_transition: delta.week_transition,
    needs_weekly_checkin: delta.needs_weekly_checkin === true,
    weekly_status: { ...readRecord(target.plan.weekly_status), ...readRecord(delta.weekly_status) },
    next_week_preview: null,
    next_week_preview_lazy: delta.next_week_preview_lazy === true,
    next_week_plan: null,
    next_week_plan_lazy: delta.next_week_plan_lazy === true,
  };
  return holdRewritten({ ...target, plan }, revision === null ? {} : { personalRevision: String(revision) });
}

/** For a confirmed write outside the meals, whose answer carries no plan. The plan stays as editable as it was. */
export function rewriteHeldPlan(query: PlanStoreQuery, rewrite: (plan: PlanPayload) => PlanPayload) {
  // Noted first, because the write is confirmed even when no plan is held that could be rewritten.
  noteConfirmedChange();
  const target = heldPersonalPlan(query);
  const plan = target && rewrite(target.plan);
  // `rewrite` has to return a new object for a change and the same one for none. A plan altered in
  // place would be neither announced to listeners nor stored.
  if (target && plan && plan !== target.plan) holdRewritten({ ...target, plan }, {});
}

/** After a change that the store could not take in: the plan stays, but the next refresh is not skipped. */
export function invalidatePlanStoreMutationContracts(
  query: PlanStoreQuery,
  error = 'plan_snapshot_invalidated_by_mutation',
): PlanStoreState {
  // Works for a scope of any kind, while the functions above go through `heldPersonalPlan` and
  // leave other scopes alone.
  const held = heldScope(normalizeQuery(query));
  const { plan, metadata } = held.state;
  return plan ? holdAndPersist(held, readyState(plan, { ...metadata, validatedAt: 0 }, error)) : held.state;
}

/**
 * `heldScope` creates an empty entry for a scope it does not know, so an unknown query ends in
 * null by way of the missing plan.
 */
function heldPersonalPlan(query: PlanStoreQuery): PersonalPlan | null {
  const held = heldScope(normalizeQuery(query));
  const { plan, metadata } = held.state;
  return plan && held.scope.scope === 'personal' ? { held, plan, metadata } : null;
}

function takeInPatches(
  target: PersonalPlan,
  { baseRevision, newRevision }: AppliedWrite,
  patches: JsonRecord[],
  changes: Partial<PlanSnapshotMetadata> = {},
): PlanStoreState | null {
  // A patch that names no member counts as the member's own. One that names somebody else refuses
  // the whole batch.
  const isOwn = (patch: JsonRecord) => ['', target.metadata.userId].includes(readText(patch.user_id));
  if (patches.length === 0 || !patches.every(isOwn)) return null;
  // The service has applied it, whether or not it fits the plan that is held.
  noteConfirmedChange();

  const heldRevision = safeRevision(target.metadata.personalRevision);
  // Answered before the base check: with 11 held, a repeated answer from 10 to 11 would fail that
  // check although its change is already in the plan.
  const isReplay = heldRevision === newRevision;
  if (isReplay) return target.held.state;
  // A plan without a revision has nothing to compare, so it takes patches on whatever base the
  // answer names.
  if (heldRevision !== null && heldRevision !== baseRevision) return null;

  const plan = projectPlanWithServerPreparedPatches(target.plan, patches);
  // The same object means that no patch fitted. Going on would put the new revision on a plan that
  // still has the old meals.
  if (plan === target.plan) return null;
  return holdRewritten({ ...target, plan }, { ...changes, personalRevision: String(newRevision) });
}

/** Without a validation time and an entity tag, the next refresh is sure to fetch the service's whole plan. */
function holdRewritten(
  { held, plan, metadata }: PersonalPlan,
  changes: Partial<PlanSnapshotMetadata>,
  error = '',
): PlanStoreState {
  // Spread last in the next line, so no caller's `changes` can keep the old tag or validation
  // time.
  const rewritten = { etag: '', storedAt: clock.now(), validatedAt: 0, source: 'mutation_receipt' } as const;
  return holdAndPersist(held, readyState(plan, { ...metadata, ...changes, ...rewritten }, error));
}

/** What every answer to an applied personal write has, whatever its kind. */
function readAppliedWrite(
  response: unknown,
  { metadata }: PersonalPlan,
  kinds: string[],
): AppliedWrite | null {
  const answer = readRecord(response);
  const receipt = readRecord(answer.mutation_receipt);
  const baseRevision = safeRevision(answer.base_revision);
  const newRevision = safeRevision(answer.new_revision);
  // `ok` must be the boolean, not the text 'true'. With both revisions known to be numbers, the
  // last comparison also refuses a write that did not raise the revision.
  if (answer.ok !== true || baseRevision === null || newRevision === null || newRevision <= baseRevision)
    return null;

  // The receipt has to repeat the answer's own two revisions and name the plan's member, so an
  // answer that contradicts itself is refused before its delta is used.
  const isItsReceipt =
    hasTexts(receipt, {
      schema_version: MUTATION_RECEIPT_SCHEMA_VERSION,
      status: 'applied',
      owner_scope: 'personal',
      owner_id: metadata.userId,
    }) &&
    kinds.includes(readText(receipt.mutation_kind)) &&
    safeRevision(receipt.base_revision) === baseRevision &&
    safeRevision(receipt.new_revision) === newRevision;
  return isItsReceipt ? { baseRevision, newRevision, receipt, delta: readRecord(answer.delta) } : null;
}

/**
 * The revision pair is stated once more in the receipt's maps and must match there too. The
 * inventory week is taken in without this check.
 */
function advancesPersonalPlan({ receipt, baseRevision, newRevision }: AppliedWrite): boolean {
  return (
    readText(receipt.revision_kind) === 'personal_plan' &&
    safeRevision(readRecord(receipt.base_revisions).personal_revision) === baseRevision &&
    safeRevision(readRecord(receipt.new_revisions).personal_revision) === newRevision
  );
}

/**
 * The digest's form is tested as well as its agreement with the delta, since two missing digests
 * would agree with each other.
 */
function isTrainingPublish(answer: JsonRecord, { delta }: AppliedWrite): boolean {
  const digest = readText(answer.final_training_plan_sha256);
  return (
    hasTexts(answer, {
      version: 'training_compiler_publish_commit_service_v1',
      source: 'training_compiler_atomic_publish',
    }) &&
    SHA_256.test(digest) &&
    delta.requires_canonical_snapshot === true &&
    hasTexts(delta, {
      revision_kind: 'personal_plan',
      target_plan_revision_id: readText(answer.target_plan_revision_id),
      final_training_plan_sha256: digest,
    })
  );
}

/**
 * The source is required both on the answer and on the transition inside it. The weekly status
 * must be a record because it is merged into the held one.
 */
function isWeeklyPlanSync(sync: JsonRecord, userId: string): boolean {
  const delta = readRecord(sync.plan_delta);
  const transition = readRecord(delta.week_transition);
  return (
    hasTexts(sync, {
      version: 'weekly_checkin_plan_sync_v1',
      source: WEEK_TRANSITION_SOURCE,
      user_id: userId,
    }) &&
    sync.applied === true &&
    readText(transition.source) === WEEK_TRANSITION_SOURCE &&
    safeRevision(transition.checkin_state_contract_version) === 1 &&
    isRecord(delta.weekly_status)
  );
}

/**
 * One field that differs is enough to fail; fields that `expected` does not name are ignored.
 */
function hasTexts(record: JsonRecord, expected: Record<string, string>): boolean {
  return Object.entries(expected).every(([field, text]) => readText(record[field]) === text);
}
