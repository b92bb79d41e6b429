/*
 * Carries out the steps of a history on the app, the simulated phone and the local service.
 * `perform` waits for the passing of time and starts every other step through `begin`, which
 * handles the phone, network and session itself and passes the rest to `actOnScreens` if screens
 * are open. A step that asks for a change goes through `queue`, which enters it in the stage's
 * ledger and hands its tag to the app as the request's id. The invariants later match stored
 * operations and applied writes to the ledger by that id.
 */
import { endedByExpiry, hasEnded, type MutationOperation } from '@/lib/mutationOutbox/operation';
import { MUTATION_OUTBOX_TERMINAL_RETENTION_MS } from '@/lib/mutationOutbox/storage/snapshot';
import { readText } from '@/lib/read';
import { network } from '@/platform/http.memory';
import type { ListMode } from '@/shopping/list/listState';
import { foodById } from '@service/world/foods/foods';
import { offerPatches } from '../../planOffers';
import { editableSources, placeOf, removalOf, replacementOf } from '../listRows';
import type { OpenList, Screens, Who } from '../screens';
import { storedOperations } from './invariants';
import type { Stage } from './stage';
import type { Action } from './steps';

type Of<Name extends Action['do']> = Action & { do: Name };

/** Foods that the whole family may eat. */
const STAND_INS = ['buckwheat_boiled', 'banana', 'cottage_cheese_5'].map((id) => foodById(id).purchaseId);

/** Writes the change into the ledger, and then what the app says to it. */
async function queue(stage: Stage, kind: string, thing: string, enqueue: (tag: string) => Promise<unknown>) {
  // The change is recorded before the app is asked, so the ledger knows it even if the app is
  // killed before `enqueue` settles. The `thing` names what must keep its order: changes with the
  // same `thing` are compared by `checkOrder`.
  const { who } = stage;
  const change = stage.ledger.record({ who, kind, thing: `${who} ${thing}` });
  const state = await enqueue(change.tag).then(
    () => 'queued' as const,
    () => 'refused' as const,
  );
  // The change may have moved on while `enqueue` was still pending, for example to acknowledged,
  // and that later state must not be overwritten.
  if (change.state === 'asked') change.state = state;
}

const listOf = (screens: Screens, mode: ListMode) => screens.lists.find((list) => list.mode === mode);

/**
 * Positions wrap round the editable rows: position 5 among 3 rows gives index 2. With no list or
 * no editable row the remainder is NaN, so the result is undefined and callers must check for it.
 */
function editableRow(list: OpenList | undefined, position: number) {
  const editable = (list?.rows() ?? []).filter((row) => editableSources(row).length > 0);
  return editable[position % editable.length];
}

/** Past the check's questions and guards, which would spare the outbox, and under an id that the ledger knows. */
function mark(stage: Stage, screens: Screens, place: { list: ListMode; row: number }) {
  // Without a list of that mode the mark falls on the member's own list. The row is taken by its
  // exact position here, without wrapping, and nothing is queued if the list is shorter.
  const list = listOf(screens, place.list) ?? screens.mine;
  const row = list.rows()[place.row];
  if (!row) return;
  // The place is remembered, not the item, so `markAgain` flips whatever row stands there by then,
  // from the state it shows at that moment.
  stage.lastMark = { list: place.list, row: place.row };
  const { app } = stage;
  const [itemKey, isPurchased] = [readText(row.item_key), !row.is_purchased];
  const purchase = { ...placeOf(list.shown()), item_key: itemKey, is_purchased: isPurchased };
  return queue(stage, `${list.mode} mark`, `${list.mode} ${purchase.week_key} ${itemKey}`, (request_id) =>
    list.queueMark({ itemKey, isPurchased }, () =>
      list.mode === 'family'
        ? app.enqueueFamilyNutritionShoppingListItemPurchased({ ...purchase, request_id })
        : app.enqueueNutritionShoppingListItemPurchased({ ...purchase, request_id, user_id: screens.userId }),
    ),
  );
}

/**
 * The row number also picks the substitute: row 1 starts at the second of `STAND_INS` and moves to
 * the third if the row already holds the second. If none is left, as for row 2 when it already
 * holds the third, nothing is queued.
 */
function replace(stage: Stage, screens: Screens, action: Of<'replace'>) {
  const row = editableRow(listOf(screens, 'family'), action.row);
  const newFoodId = STAND_INS.find((id, at) => at >= action.row && id !== row?.food_id);
  if (!row || !newFoodId) return;
  const replacement = replacementOf(screens.family.shown(), row, newFoodId);
  return queue(stage, 'replacement', 'family meals', (request_id) =>
    stage.app.enqueueFamilyBaseFoodReplacementBatch({ ...replacement, request_id }),
  );
}

/**
 * For the family list the `thing` is "family meals", the same as for replacements and rebuilds, so
 * their order among each other is checked too. Removals from the member's own list form a separate
 * sequence.
 */
function remove(stage: Stage, screens: Screens, action: Of<'remove'>) {
  const list = listOf(screens, action.list);
  const row = editableRow(list, action.row);
  if (!list || !row) return;
  const removal = removalOf(list.shown(), list.mode, row);
  return queue(stage, `${list.mode} removal`, `${list.mode} meals`, (request_id) =>
    stage.app.enqueueFamilyShoppingItemRemovalBatch({ ...removal, request_id }),
  );
}

/**
 * The `kind` of the step is not used: a family member's patch is a stock rebuild of the one slot.
 * The list is read before the offer is awaited, so place and revision are those shown when the
 * step began, and the ledger's tag travels as `preview_id`.
 */
async function rebuildFamilyMeal(stage: Stage, { family }: Screens, { slot }: Of<'patch'>) {
  const list = family.shown();
  const { contracts } = await offerPatches(stage.service, { who: 'family', kind: 'stock', slots: [slot] });
  const rebuild = { ...placeOf(list), base_revision: Number(list.family_plan_revision), contracts };
  return queue(stage, 'family rebuild', 'family meals', (preview_id) =>
    stage.app.enqueueFamilyInventoryTodayRebuildMutation({ ...rebuild, preview_id }),
  );
}

/**
 * Without a base revision no change can be made, so the step loads the plan instead and the ledger
 * stays untouched. A stock patch covers breakfast and dinner whatever the slot, which gives the
 * batch more than one meal.
 */
async function patch(stage: Stage, screens: Screens, { kind, slot }: Of<'patch'>) {
  const { app, service } = stage;
  const { baseRevision: base_revision } = app.getPersonalPlanMutationCapability(screens);
  if (base_revision === null) return screens.loadPlan();
  const { contracts, payloads } = await offerPatches(service, {
    who: screens.who,
    kind,
    slots: kind === 'stock' ? ['breakfast', 'dinner'] : [slot],
  });

  // Each payload gets the tag followed by its position, so two payloads under tag T are sent as T0
  // and T1. That keeps the ids distinct while both still begin with the tag of the one recorded
  // change.
  return queue(stage, `${kind} patch`, 'plan', async (tag) => {
    const tagged = payloads.map((payload, at) => ({ ...payload, request_id: `${tag}${at}` }));
    const [payload] = tagged;
    if (kind === 'stock' || !payload) {
      return app.enqueueInventoryTodayRebuildToPlanMutationBatch({
        contracts,
        payloads: tagged,
        base_revision,
      });
    }
    const enqueue =
      kind === 'dish'
        ? app.enqueueRecipePatchToPlanMutation
        : app.enqueueRemainingMealRebalanceToPlanMutation;
    return enqueue({ contract: contracts[0], payload, base_revision });
  });
}

/** Counts as done unless the app says no: it may be killed before it says yes. */
export async function cancel(stage: Stage, screens: Screens, operation: MutationOperation) {
  // The count goes up before the app is asked and comes down again if it answers false or throws.
  // An operation that the ledger does not know is left alone.
  const change = stage.ledger.find(operation.request_id);
  if (!change) return;
  change.cancellations += 1;
  if (!(await screens.cancel(operation).catch(() => false))) change.cancellations -= 1;
}

function actOnScreens(stage: Stage, screens: Screens, action: Action) {
  const { app } = stage;
  switch (action.do) {
    case 'mark':
      return mark(stage, screens, action);
    case 'markAgain':
      return stage.lastMark && mark(stage, screens, stage.lastMark);
    case 'replace':
      return replace(stage, screens, action);
    case 'remove':
      return remove(stage, screens, { ...action, do: 'remove' });
    case 'patch':
      return (screens.who === 'family' ? rebuildFamilyMeal : patch)(stage, screens, action);
    case 'holdPlanWithoutRevision': {
      // As the plan tab does with an answer of GET /plan.
      const { plan } = screens.planState();
      // A missing plan or one shown with an error is not published. The plan is copied, so the
      // store receives a new object, and no revision is passed along with it.
      if (!plan || screens.planState().error) return;
      return app.publishPlanStoreSnapshot({ query: screens, plan: { ...plan } });
    }
    case 'cancel':
    case 'retry': {
      // The number wraps round the operations shown, so 7 among 3 means index 1. With none shown
      // the index is NaN and the step does nothing.
      const operation = screens.operations()[action.operation % screens.operations().length];
      if (!operation) return;
      return action.do === 'retry'
        ? app.retryMutationOperation(operation.op_id)
        : cancel(stage, screens, operation);
    }
  }
}

/**
 * The stage and the ledger change hands before the app applies the account, so whatever the app
 * does during the switch is already judged against the new member.
 */
export function signIn(stage: Stage, who: Who) {
  return stage.handOver(() => {
    stage.who = who;
    stage.ledger.leaveBehind(who);
    const { account, auth } = stage.service.signIn(who);
    return stage.app.applyLoggedInAccount(account, auth);
  });
}

function signOut(stage: Stage) {
  return stage.handOver(async () => {
    stage.ledger.leaveBehind();
    await stage.app.clearAuthSession();
    await stage.app.detachProfileFromAccount();
  });
}

function begin(stage: Stage, action: Action): unknown {
  const { app, phone, service, screens } = stage;
  switch (action.do) {
    case 'goOffline':
      return (network.online = false);
    case 'comeBack':
      network.online = true;
      return app.reportConnectionBack();
    case 'toForeground':
      return app.setAppActive(true);
    case 'signIn':
      return signIn(stage, action.who);
    case 'signOut':
      return signOut(stage);
    case 'endSession':
      service.refuseTokens(stage.who, 'token_expired');
      return app.validateStoredAuthSession({ force: true });
    case 'kill':
      // Zero needs its own branch, because the counter holds one less than the number asked for:
      // `afterWrites: 2` is stored as 1, and 0 would become -1.
      return action.afterWrites === 0
        ? (phone.isDead = true)
        : (phone.writesUntilKill = action.afterWrites - 1);
    case 'setClock':
      // The jump is measured against the old offset, so this must come before the assignment.
      // Going from a year behind to 0 is a jump of 365 days; going back gives a negative jump,
      // which `noteLapsing` ignores.
      noteLapsing(stage, action.offMs - phone.clockOffMs);
      return (phone.clockOffMs = action.offMs);
    case 'failStorage':
      return (phone.storageFault = { ...action });
    case 'answer':
      return (phone.mishaps = Array(action.times).fill(action.with));
    default:
      return screens && actOnScreens(stage, screens, action);
  }
}

/** A refusal is kept for a day. If the clock jumps further before a screen has shown it, nobody hears of it. */
export function noteLapsing({ ledger }: Stage, jumpMs: number) {
  if (jumpMs < MUTATION_OUTBOX_TERMINAL_RETENTION_MS) return;
  const stored = (['solo', 'family'] as const).flatMap(storedOperations);
  // Operations ended by expiry are left out, and `??=` keeps an ending that the ledger already
  // has.
  for (const operation of stored.filter((each) => hasEnded(each) && !endedByExpiry(each))) {
    const change = ledger.find(operation.request_id);
    if (change) change.ending ??= 'lapsed unseen';
  }
}

/** Only the passing of time is waited for. What a member's action throws, the member is told. */
export async function perform(stage: Stage, action: Action) {
  // Other steps are started but not awaited, so the next step can overtake one that is still
  // running, as two quick taps would. Rejections are swallowed here, since the invariants judge
  // the outcome.
  if (action.do === 'wait') await stage.live(action.ms);
  else if (action.do === 'stayClosed') {
    // The stored operations have to be looked at before the restart, while they are still as the
    // closing app left them.
    noteLapsing(stage, action.ms);
    await stage.restart(action.ms);
  } else Promise.resolve(begin(stage, action)).catch(() => {});
}
