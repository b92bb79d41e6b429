/*
 * Waits for a family change that the server has accepted to appear in the family's shopping list,
 * and only then acknowledges it. The awaited family, week and revision are worked out from the
 * stored operation, the list is fetched with them, and the answer is compared with them. A list
 * that lags behind becomes a timed retry, so the waiting is spread over separate runs of the
 * handler and progress is read from the operation's own count of attempts. A list that has caught
 * up is written to the shopping list store before the acknowledgement is returned.
 */
import { plannerOf } from '../../api/fields';
import type { Sender } from '../../api/memberRequest';
import {
  FAMILY_WEEK_SHOPPING_MOBILE_COMPACT_CONTRACT,
  getFamilyNutritionShoppingListWeek,
} from '../../family/familyShoppingClient';
import { errorFields, log } from '../../log';
import { firstText } from '../../read';
import { accountKeyOf } from '../../session/accountKey';
import { shoppingWeekKey, type FamilyShoppingWeek } from '../../shopping/shoppingWeek';
import {
  readShoppingListSnapshot,
  writeShoppingListSnapshot,
} from '../../shoppingListStore/shoppingListStore';
import type { MutationHandlerOutcome } from '../decision';
import { familyMutationRevisionKind } from '../familyStreams';
import { isAccepted, type MutationOperation } from '../operation';
import { readCount } from '../readNumber';
import { errorCode } from '../thrownError';
import { sameNumber, sameText } from '../validation/comparisons';
import { ack, type Handler } from './handler';

export const SNAPSHOT_NOT_READY = 'family_snapshot_not_ready';

/** After the first, second, … look. Quick at first: the list is usually ready within seconds, and edits wait for it. */
const DELAYS_MS = [750, 1500, 2500, 3000, 3000, 5000, 10_000, 30_000, 120_000, 600_000];

/**
 * The attempt count picks the pause, and a missing or zero count is taken as the first look. Count
 * 3 gives 2500 ms; from the tenth look on, the cap keeps the pause at ten minutes, so the index
 * cannot run past the table.
 */
function lookAgain(operation: MutationOperation, status: number, code: string): MutationHandlerOutcome {
  const looks = Math.min(operation.reconciliation_attempt_count || 1, DELAYS_MS.length);
  return { outcome: 'retry', status, code, retry_after_ms: DELAYS_MS[looks - 1] };
}

/** The list that would show the accepted change. */
function awaitedWeekOf(operation: MutationOperation) {
  // Scope wins over payload for family and week, and the operation's own revision wins over the
  // one in its receipt. Null means there is nothing definite to wait for; only the week index has
  // a fallback, namely 0.
  const { scope, payload, accepted_revision, accepted_receipt } = operation;
  const familyId = firstText(scope.family_id, payload.family_id);
  const weekKey = firstText(scope.week_key, payload.week_key);
  const revision = readCount(accepted_revision ?? accepted_receipt?.new_revision);
  if (!isAccepted(operation) || !familyId || !weekKey || revision === null) return null;
  const weekIndex = readCount(scope.week_index ?? payload.week_index) ?? 0;
  return { familyId, weekKey, weekIndex, revision, planner: plannerOf(payload.planner) };
}

type AwaitedWeek = NonNullable<ReturnType<typeof awaitedWeekOf>>;

/**
 * The minimum revision and the week key go along with the request, but the answer is not taken on
 * faith: the caller still puts it through hasCaughtUp.
 */
function readCanonicalWeek(awaited: AwaitedWeek, sender: Sender) {
  const params = {
    week_index: awaited.weekIndex,
    planner: awaited.planner,
    snapshot_only: 1,
    response_contract: FAMILY_WEEK_SHOPPING_MOBILE_COMPACT_CONTRACT,
    min_family_plan_revision: awaited.revision,
    reconciliation_week_key: awaited.weekKey,
  };
  return getFamilyNutritionShoppingListWeek(params, sender);
}

/**
 * The revision may be newer than the awaited one, because later changes can already be in the
 * list. If 7 is awaited, 7 and 9 pass and 6 does not; an unreadable revision counts as -1. A
 * missing week index is accepted, whereas the family and the week key have to match.
 */
function hasCaughtUp(week: FamilyShoppingWeek, awaited: AwaitedWeek): boolean {
  return (
    week.ok === true &&
    sameNumber(week.mutation_contract_version, 1) &&
    sameText(week.family_id, awaited.familyId) &&
    shoppingWeekKey(week) === awaited.weekKey &&
    sameNumber(week.week_index ?? awaited.weekIndex, awaited.weekIndex) &&
    (readCount(week.family_plan_revision) ?? -1) >= awaited.revision
  );
}

/**
 * Storing is a bonus here. A failure is logged and swallowed, so it cannot hold back the
 * acknowledgement of a change that is already in the list.
 */
async function keepForNextVisit(
  { actor }: MutationOperation,
  awaited: AwaitedWeek,
  data: FamilyShoppingWeek,
) {
  const query = {
    accountId: accountKeyOf(actor),
    userId: actor.user_id,
    context: 'family',
    mode: 'family',
    familyId: awaited.familyId,
    requestedWeekIndex: awaited.weekIndex,
    autoWeek: false,
    planner: awaited.planner,
  } as const;
  try {
    // A read drops a stored copy that is no longer valid, and that would keep refusing newer ones.
    if (!(await writeShoppingListSnapshot({ query, data }))) await readShoppingListSnapshot(query);
  } catch (error) {
    log.warn('A reconciled family list was not stored', errorFields(error));
  }
}

/** Ends an accepted replacement or removal once the family's own list shows it. */
export const reconcileAcceptedFamilyMutation: Handler = async (operation, sender) => {
  // An operation that lacks its family, week or revision is retried on the same schedule and makes
  // no request.
  const awaited = awaitedWeekOf(operation);
  if (!awaited) return lookAgain(operation, 202, 'family_receipt_reconciliation_contract_invalid');

  const accepted = {
    ok: true,
    family_id: awaited.familyId,
    base_revision: operation.accepted_receipt?.base_revision,
    new_revision: awaited.revision,
    mutation_receipt: operation.accepted_receipt,
    reconciliation_only: true,
  };
  // One member's own portions have no prepared list to wait for.
  if (familyMutationRevisionKind(operation) === 'family_member_projection') {
    return ack({
      ...accepted,
      delta: operation.accepted_delta ?? null,
      canonical_cache_persist_scheduled: false,
    });
  }

  let week: FamilyShoppingWeek | null;
  try {
    week = await readCanonicalWeek(awaited, sender);
  } catch (error) {
    // This code means that the list is still being prepared, so it joins the slow schedule. Other
    // errors go on to the caller, which keeps their own status and code.
    if (errorCode(error) === SNAPSHOT_NOT_READY) return lookAgain(operation, 409, SNAPSHOT_NOT_READY);
    throw error;
  }
  // An empty answer and a list of an older revision are treated alike: both lead to another look
  // later.
  if (!week || !hasCaughtUp(week, awaited)) {
    return lookAgain(operation, 202, 'family_receipt_canonical_snapshot_pending');
  }

  await keepForNextVisit(operation, awaited, week);
  return ack({
    ...accepted,
    canonical_revision: readCount(week.family_plan_revision),
    canonical_shopping: week,
    canonical_cache_persist_scheduled: true,
  });
};
