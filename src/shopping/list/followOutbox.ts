import type { MutationOutboxEvent } from '@/lib/mutationOutbox/events';
import { readFamilyReceipt } from '@/lib/mutationOutbox/familyReceipt';
import { beforeConfirmedChangeLeaves } from '@/lib/mutationOutbox/keepers';
import { isPersonalPlanMutationKind } from '@/lib/mutationOutbox/mutationKinds';
import { isAccepted, type MutationOperation } from '@/lib/mutationOutbox/operation';
import { subscribeMutationOutbox } from '@/lib/mutationOutbox/runtime';
import { isAheadOf } from '@/lib/mutationOutbox/storage/familyProgress';
import { readRecord } from '@/lib/read';
import { acknowledgedShoppingPurchaseDelta } from '@/lib/shoppingListStore/keepAcknowledgedPurchases';
import { shoppingMutationEventNeedsFullReload } from './reloadRules';
import {
  familyMutationCanonicalRevision,
  familyReplacementCanonicalShopping,
  isOlderList,
} from './canonicalList';
import type { HeldOperations } from './heldOperations';
import type { ListCore } from './listCore';
import type { ListLoader } from './listLoader';
import { belongsToList, isFamilyPlanMutationOperation } from './listOperations';
import { reconcileAll } from './reconciliation';
import { withMark } from './rows';

const DRAINED_RELOAD_DELAY_MS = 150;
const UNCONFIRMED =
  'Не удалось подтвердить одно из изменений закупки. Состояние списка может быть устаревшим.';
const UNRECONCILED =
  'Замена не подтверждена, но контрольный семейный список пока не загрузился. Операция сохранена для безопасного разбора.';

function rejectionText({ kind, status }: MutationOperation): string {
  const isRemoval = kind === 'plan.family.shopping_item.remove.v1';
  return status === 'conflict'
    ? `Семейный рацион уже изменился. ${isRemoval ? 'Удаление' : 'Замена'} отменено, список обновлён.`
    : `Сервер не принял ${isRemoval ? 'удаление' : 'семейную замену'}. Локальное изменение отменено.`;
}

/** A changed meal changes the amounts. A refusal counts too: an earlier attempt may have been applied unanswered. */
function endsPersonalPlanChange({ type, operation }: MutationOutboxEvent): boolean {
  const isEnd = type === 'ack' || type === 'conflict' || type === 'failed';
  return isEnd && isPersonalPlanMutationKind(operation.kind);
}

/** Keeps the list in step with the outbox, and asks the service only when an event leaves no other way. */
export function followOutbox(core: ListCore, held: HeldOperations, loader: ListLoader): () => void {
  let needsReload = false;
  let rejected: MutationOperation[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;

  const heldWithout = ({ op_id }: MutationOperation) =>
    core.facts().operations.filter((other) => other.op_id !== op_id);

  /** In the same step as the kept list, so that an older answer can't be stored over it without the mark. */
  function takeInMark(operation: MutationOperation, response: unknown) {
    const mark = acknowledgedShoppingPurchaseDelta(operation, response);
    const { context } = core.get();
    if (!mark || operation.actor.user_id !== context.userId) return;
    const { served } = core.facts();
    loader.noteAcknowledged(operation, mark);
    if (!served || !belongsToList(operation, context)) return;
    core.noteEdit();
    core.set({ served: withMark(served, mark) });
  }

  /** Whether the family's list came along with the end of the change, and is the one on screen. */
  function takeInFinished(operation: MutationOperation, response: unknown, isShown: boolean): boolean {
    const { served, finished } = core.facts();
    const operations = heldWithout(operation);
    const canonical =
      isShown && core.get().context.isFamilyList && familyReplacementCanonicalShopping(response);
    if (!canonical) {
      core.set({ operations, finished: [...finished, operation] });
      return false;
    }
    if (isOlderList(canonical, served)) return true;
    core.set({ operations, served: canonical });
    void loader.keep(canonical);
    return true;
  }

  /** Another open list has let the accepted change go, and this one does not contain it yet. */
  function wasEndedElsewhere(operation: MutationOperation): boolean {
    return isAheadOf(operation, familyMutationCanonicalRevision(core.facts().served, operation) ?? -1);
  }

  function hearOf(operation: MutationOperation, { type, response }: MutationOutboxEvent) {
    const isShown = belongsToList(operation, core.get().context);
    const isFamilyChange = isFamilyPlanMutationOperation(operation);
    const isAck = type === 'ack' || (type === 'changed' && wasEndedElsewhere(operation));
    const isEnd = isAck && isAccepted(operation);
    if (isShown) core.noteEdit();

    const hasValidatedPurchaseAck = isAck && acknowledgedShoppingPurchaseDelta(operation, response) !== null;
    if (hasValidatedPurchaseAck) core.set({ operations: heldWithout(operation) });
    const hasFamilyCanonicalShopping = isEnd && takeInFinished(operation, response, isShown);
    if (isShown && (type === 'conflict' || type === 'failed')) {
      if (isFamilyChange) rejected.push(operation);
      core.set({ operations: [...heldWithout(operation), operation], loadError: UNCONFIRMED });
    }
    needsReload ||= shoppingMutationEventNeedsFullReload({
      // A list that is still on its way may have been read before the change.
      affectsActiveScope: isShown || (isEnd && !core.facts().served),
      eventType: isAck ? 'ack' : type,
      isFamilyPlanMutation: isFamilyChange,
      isShoppingMutation: !isFamilyChange,
      hasValidatedPurchaseAck,
      hasFamilyCanonicalShopping,
      // A receipt promises a list that is still to come; at the end of the change it promises nothing more.
      hasAcceptedFamilyReceipt:
        !isEnd && readFamilyReceipt(operation, readRecord(response).mutation_receipt) !== null,
    });
  }

  async function reloadAfterDrain() {
    const refused = rejected.filter((operation) => belongsToList(operation, core.get().context));
    rejected = [];
    const list = await loader.reload({ isForced: refused.length > 0 });
    const last = refused.at(-1);
    if (last)
      core.set({ loadError: (await reconcileAll(refused, list)) ? rejectionText(last) : UNRECONCILED });
  }

  const stopTakingMarks = beforeConfirmedChangeLeaves(takeInMark);
  const unsubscribe = subscribeMutationOutbox((event) => {
    if (event.user_id && event.user_id !== core.get().context.userId) return;
    if (event.operation) hearOf(event.operation, event);
    needsReload ||= endsPersonalPlanChange(event);
    void held.read();
    if (event.type !== 'drained' || !needsReload) return;
    needsReload = false;
    clearTimeout(timer);
    timer = setTimeout(reloadAfterDrain, DRAINED_RELOAD_DELAY_MS);
  });

  return () => {
    stopTakingMarks();
    unsubscribe();
    clearTimeout(timer);
  };
}
