/*
 * Compares what the app stored, showed and sent with what the service holds and what the ledger
 * says was asked for. The `check…` functions look at the state of the moment and throw through
 * `ensure` at the first broken promise. The `watch…` functions must be called before the events
 * they observe: they hook into the phone or the stage, collect what goes wrong, and return a check
 * to be run later. Operations are read from the memory disk and tied to the ledger's changes by
 * request id.
 */
import { HOUR_MS } from '@/lib/clock';
import { familyMutationRevisionKind, familyPlanStreamKey } from '@/lib/mutationOutbox/familyStreams';
import { isPersonalPlanMutationKind } from '@/lib/mutationOutbox/mutationKinds';
import { hasEnded, isAccepted, type MutationOperation } from '@/lib/mutationOutbox/operation';
import type { ProjectedShoppingItem } from '@/lib/mutationOutbox/projection/projectedItem';
import { snapshotKeyPrefixOf } from '@/lib/planStore/planStorageKeys';
import { type JsonRecord, parseJson, readPath, readRecord, readRecords, readWholeNumber } from '@/lib/read';
import { rowsOf } from '@/lib/shopping/shoppingRows.fixture';
import type { ShoppingItem } from '@/lib/shopping/shoppingWeek';
import { INDEX_KEY } from '@/lib/shoppingListStore/listIndex';
import { disk } from '@/platform/keyValueStore.memory';
import { appliedWrites } from '@service/frame/once';
import { activeFamilyOf } from '@service/world/family/family';
import { planToday } from '@service/world/plan/planCalendar';
import { weekMeals } from '@service/world/plan/planWeeks';
import { familyList, personalList } from '@service/world/shopping/shoppingLists';
import type { Screens, Who } from '../screens';
import type { Change } from './ledger';
import type { Stage } from './stage';

function ensure(holds: unknown, invariant: string, evidence: unknown): asserts holds {
  if (!holds) throw new Error(`${invariant}: ${JSON.stringify(evidence)}`);
}

/**
 * Order and repetition count, but the evidence lists just the lines that one side lacks
 * altogether. If `[a, b]` is drawn and `[b, a]` is held, the check fails with both evidence lists
 * empty, which points to a difference in order or number.
 */
function ensureEqual(drawn: string[], held: string[], what: string) {
  const only = (one: string[], other: string[]) => one.filter((line) => !other.includes(line));
  const evidence = { drawn: only(drawn, held), held: only(held, drawn) };
  ensure(drawn.join() === held.join(), `${what} is not what the service holds`, evidence);
}

/** From the disk itself, so that no mistake of the app's own reading can hide an operation. */
export function storedOperations(who: Who): MutationOperation[] {
  // A member without an outbox on the disk has no operations; text that is not valid JSON makes
  // the check throw.
  return JSON.parse(disk.entries.get(`dorvak:mutation-outbox:v1:usr_${who}`) ?? '{}').operations ?? [];
}

const brief = ({ request_id, status, last_error }: MutationOperation) => ({ request_id, status, last_error });

/** The changes that the service has carried out, in that order. */
export function appliedChanges({ service, ledger }: Stage): Change[] {
  // One entry per applied write, so a change that was carried out twice appears twice.
  // `checkAppliedOnceOrEnded` relies on this to count them.
  return appliedWrites(service.world).map(({ requestId }) => {
    const change = ledger.find(requestId);
    ensure(change, 'The service applied a change that nobody made', requestId);
    return change;
  });
}

export function checkAppliedOnceOrEnded(stage: Stage) {
  const applied = appliedChanges(stage);
  // A change still in the state "asked" may have been applied or not, because the app can die
  // before it answers. A refused one must not have been applied, an acknowledged one must have
  // been, and a queued one that was not applied needs an ending in the ledger.
  for (const change of stage.ledger.changes) {
    const times = applied.filter((other) => other === change).length;
    ensure(times <= 1, 'A change was applied twice', change);
    ensure(times === 0 || change.state !== 'refused', 'A change that was turned down was applied', change);
    ensure(times === 1 || change.state !== 'acknowledged', 'An acknowledged change was not applied', change);
    ensure(
      times === 1 || change.state !== 'queued' || stage.ledger.endingOf(change),
      'A change was lost',
      change,
    );
  }
}

export function checkOrder(stage: Stage) {
  const applied = appliedChanges(stage);
  for (const { thing } of applied) {
    const arrived = applied.filter((change) => change.thing === thing);
    // Changes that did not arrive are left out before comparing. If A, B and C were made and A and
    // C arrived, the order holds; C before A fails. A change applied twice fails as well, since
    // `made` holds it once.
    const made = stage.ledger.changes.filter((change) => arrived.includes(change));
    ensure(
      arrived.every((change, at) => change === made[at]),
      'Changes of one thing arrived out of order',
      arrived,
    );
  }
}

/** A row that is only stock comes and goes with its mark, which no list learns of before its next load. */
function rowLines(rows: ShoppingItem[]): string[] {
  return rows
    .filter((row) => readRecords(row.sources).length > 0)
    .map((row) => JSON.stringify([row.food_id, row.total_grams, row.is_purchased, row.mutation_outbox]));
}

export function checkScreens({ service }: Stage, screens: Screens) {
  const member = service.member(screens.who);
  const family = activeFamilyOf(member);
  for (const list of screens.lists) {
    // The week is taken from the list on the screen, so the service is asked for the same week
    // even if today lies in another.
    const week = Number(list.shown().week_index);
    const held = family
      ? familyList(family, member, week, list.mode === 'family' ? 'family' : 'own')
      : personalList(member, week);
    ensureEqual(rowLines(list.rows()), rowLines(held.items), `The list "${list.mode}"`);
  }

  // Each meal becomes one line of foods and grams, so an item in the wrong meal is noticed, not
  // just a wrong total. Without a plan on the screen nothing is drawn, while the service is asked
  // for today's week, so the check fails if that week has meals.
  const drawn = readRecords(screens.plan()?.week_plan).flatMap((day) =>
    readRecords(day.meals).map((meal) => readRecords(meal.items).map((item) => [item.food_id, item.grams])),
  );
  const held = weekMeals(member, Number(screens.plan()?.week_index ?? planToday(member).weekIndex))
    .flat()
    .map((meal) => meal.items.map((item) => [item.foodId, item.grams]));
  ensureEqual(drawn.map(String), held.map(String), 'The plan');
}

/** Gives the check of all requests from now on. A screen's own reads are not the outbox's to answer for. */
export function watchTokens({ service, phone, ledger }: Stage): () => void {
  // Findings are collected and thrown by the returned check, not inside the request, where the app
  // could take the error for a failed connection and survive it.
  const foreign: object[] = [];
  phone.onRequest = ({ url, headers }, body) => {
    const sender = service.world.sessions.get(headers.get('Authorization')?.split(' ')[1] ?? '')?.member
      .userId;
    const sent = readRecord(parseJson(body));
    // The ledger recognises the maker by the tag inside the body. Reads that carry
    // `reconciliation_week_key` have no such tag and are counted as the family member's.
    const maker = ledger.find(body)?.who ?? (url.includes('reconciliation_week_key') && 'family');
    const owners = [maker && `usr_${maker}`, sent.user_id, readPath(sent, 'profile.basic.user_id')];
    // Requests whose token belongs to no session are passed over, as are owners that the request
    // does not name. A body with a change of "family" sent under solo's token is caught, because
    // `usr_family` differs from `usr_solo`.
    if (sender && owners.some((owner) => owner && owner !== sender)) foreign.push({ sender, url, body });
  };
  return () => ensure(foreign.length === 0, "Something of one member was sent with another's token", foreign);
}

/** Once every timer has had its turn, what is left must wait for something that the member is asked to do. */
export function checkNothingStranded(screens: Screens) {
  const stored = storedOperations(screens.who);
  const shown = screens.operations().map(({ op_id }) => op_id);
  // One operation blocked on sign-in excuses all that wait in this outbox, since the member is
  // then being asked to act.
  const waitsForSignIn = stored.some(({ status }) => status === 'auth_blocked');

  stored.forEach((operation, at) => {
    if (hasEnded(operation)) return;
    const stream = familyPlanStreamKey(operation);
    // Just the operations stored earlier count, and they must have ended and belong to the same
    // family stream. An operation without a stream cannot be excused this way.
    const waitsForRefusal = stored
      .slice(0, at)
      .some((earlier) => hasEnded(earlier) && stream && familyPlanStreamKey(earlier) === stream);
    // The distance is absolute because the clock may have been set back: an attempt 30 minutes
    // ahead of now still counts, one a year ahead does not. An operation that was never tried
    // counts from 0 and so is not being tried.
    const isBeingTried = Math.abs(Date.now() - (operation.last_attempt_at_ms ?? 0)) < HOUR_MS;
    const hasTrigger = isBeingTried || waitsForSignIn || (waitsForRefusal && !isAccepted(operation));
    ensure(hasTrigger, 'Work is pending that nothing will take up', brief(operation));
    ensure(shown.includes(operation.op_id), 'A waiting change is not shown', brief(operation));
  });
}

/**
 * Stricter than `checkNothingStranded`: no excuse is accepted, and the screens must show no
 * operation at all, not even an ended one.
 */
export function checkNothingLeft(screens: Screens) {
  const left = [
    ...storedOperations(screens.who).filter((operation) => !hasEnded(operation)),
    ...screens.operations(),
  ];
  ensure(left.length === 0, 'The outbox does not come to rest', left.map(brief));
}

const storedAt = (key: string) => readRecord(parseJson(disk.entries.get(key)));
const storedUnder = (prefix: string) =>
  [...disk.entries.keys()].filter((key) => key.startsWith(prefix)).map(storedAt);

/** A list that a kill has left out of the index is never drawn. */
const indexedLists = () =>
  readRecords(storedAt(INDEX_KEY).entries).map(({ storage_key }) => storedAt(String(storage_key)));

/** What a start without a connection would draw for the operation, were the app killed now. */
function keptCopiesLack(operation: MutationOperation, response: unknown): boolean {
  const { kind, scope, payload, actor } = operation;
  // Once a session has ended nothing is drawn, and the next sign-in clears what is still there.
  if (!disk.entries.has('velmo.auth.session')) return false;
  if (isPersonalPlanMutationKind(kind)) {
    // A kept plan at revision 4 lacks a change whose answer names 5. Copies without a revision are
    // passed over, and with no copy kept nothing outdated could be drawn.
    const revisions = storedUnder(snapshotKeyPrefixOf(actor.user_id)).map((kept) =>
      readWholeNumber(readPath(kept, 'metadata.personalRevision')),
    );
    return revisions.some((kept) => kept !== null && kept < Number(readRecord(response).new_revision));
  }

  const lists = indexedLists().filter(
    (kept) => kept.user_id === actor.user_id && kept.week_key === scope.week_key,
  );
  const rowsNamed = (kept: JsonRecord, itemKey: unknown): ProjectedShoppingItem[] =>
    rowsOf(readRecord(kept.data)).filter((row) => row.item_key === itemKey);
  // A mark is compared by its value, not by a revision: a kept row of that item must already show
  // the state asked for. A list without the row does not count as lacking the change.
  if (kind.startsWith('shopping.')) {
    return lists
      .filter((kept) => (kept.context === 'family') === kind.startsWith('shopping.family'))
      .flatMap((kept) => rowsNamed(kept, payload.item_key))
      .some((row) => row.is_purchased !== payload.is_purchased);
  }

  if (!isAccepted(operation)) return false;
  const stream =
    familyMutationRevisionKind(operation) === 'family_plan'
      ? 'family_plan_revision'
      : 'member_projection_revision';
  // A kept list at revision 6 is behind a change accepted at 7, which is allowed as long as the
  // row is still flagged as pending removal or replacement. Without either flag a start from this
  // copy would draw the row as if nothing had been changed.
  return lists
    .filter((kept) => Number(readRecord(kept.data)[stream]) < Number(operation.accepted_revision))
    .flatMap((kept) => rowsNamed(kept, payload.target_item_key))
    .some((row) => !row.family_removal_pending && !row.family_replacement_pending);
}

/** Gives the check that no change has left the outbox before the kept list or plan had it. */
export function watchKeptCopies(stage: Stage): () => void {
  const lost: object[] = [];
  stage.onAcknowledged = (operation, response) => {
    // This looks at the disk at the moment of acknowledgement, since a later write would hide the
    // gap. After a disk failure the kept copies may rightly be behind, so nothing is held against
    // the app from then on.
    if (!stage.phone.hasDiskFailed && keptCopiesLack(operation, response)) lost.push(brief(operation));
  };
  return () => ensure(lost.length === 0, 'A confirmed change would be gone after a kill', lost);
}
