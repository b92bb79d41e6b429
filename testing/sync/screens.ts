import type { MutationOutboxEvent } from '@/lib/mutationOutbox/events';
import { isFamilyPlanMutationKind, isPersonalPlanMutationKind } from '@/lib/mutationOutbox/mutationKinds';
import { hasEnded, type MutationOperation } from '@/lib/mutationOutbox/operation';
import { projectPersonalPlanWithOutbox } from '@/lib/mutationOutbox/projection/personalPlan';
import { rowsOf } from '@/lib/shopping/shoppingRows.fixture';
import type { ShoppingItem } from '@/lib/shopping/shoppingWeek';
import { familyMutationCanonicalRevision } from '@/shopping/list/canonicalList';
import type { ListMode } from '@/shopping/list/listState';
import type { App } from './app';

export type Who = 'solo' | 'family';
export type Screens = ReturnType<typeof openScreens>;

export type OpenList = ReturnType<typeof openList>;

/** The real list, opened from the plan tab and switched to that mode. */
function openList(app: App, who: Who, mode: ListMode) {
  const family = who === 'family' ? { family_active: '1', family_id: 'fam_1' } : { family_active: '0' };
  const list = app.createShoppingList({
    user_id: `usr_${who}`,
    weight_kg: '80',
    goal: 'maintain',
    ...family,
  });
  const close = list.open();
  list.switchMode(mode);
  const stock = { openInventorySheet: () => {} };

  return {
    ...list,
    mode,
    close,
    shown() {
      const shown = list.get().list;
      if (!shown) throw new Error('No list is shown');
      return shown;
    },
    rows: () => rowsOf(list.get().list),
    /** The screen shows an error, and offers to load the list again. */
    isStale: () => list.get().loadError !== '',
    toggle: (row: ShoppingItem) => app.togglePurchase({ list, stock }, row),
  };
}

/**
 * A member's shopping lists and a stand-in for their plan, all open at once. `onShown` gets every list of
 * operations that they draw.
 */
export function openScreens(
  app: App,
  who: Who,
  onShown: (operations: MutationOperation[]) => void = () => {},
) {
  const userId = `usr_${who}`;
  const events: MutationOutboxEvent[] = [];
  const lists = (who === 'family' ? (['mine', 'family'] as const) : (['mine'] as const)).map((mode) =>
    openList(app, who, mode),
  );
  const [mine, family = mine] = lists as [OpenList, OpenList?];
  const operations = () => mine.get().operations;
  mine.subscribe(() => onShown(operations()));

  const planState = () => app.getPlanStoreState({ userId });
  const loadPlan = () => app.refreshPlanSnapshot({ userId }, { force: true });

  /** What "Отменить" does. A refused family change leaves only once the family's own list is back. */
  async function cancel(operation: MutationOperation): Promise<boolean> {
    const isFamilyRefusal = hasEnded(operation) && isFamilyPlanMutationKind(operation.kind);
    const isGone = await (isFamilyRefusal
      ? reconcile(operation)
      : app.cancelMutationOperation(operation.op_id));
    await Promise.all([loadPlan(), ...lists.map((list) => list.reload())]);
    return isGone;
  }

  async function reconcile(operation: MutationOperation): Promise<boolean> {
    const revision = familyMutationCanonicalRevision(await family.forceReload(), operation);
    return revision !== null && app.reconcileFamilyMutationOperation(operation.op_id, revision);
  }

  /** As the plan tab does: the service may have carried out a change whose answers were all lost. */
  async function rebuildPlanWithout({ op_id }: MutationOperation) {
    const { outcome } = await app.refreshPlanSnapshotAnew({ userId });
    if (outcome === 'fresh' || outcome === 'not_modified') await app.cancelMutationOperation(op_id);
  }

  const unsubscribe = app.subscribeMutationOutbox((event) => {
    if (event.user_id !== userId) return;
    events.push(event);
    const isRefusal = event.type === 'conflict' || event.type === 'failed';
    if (isRefusal && isPersonalPlanMutationKind(event.operation.kind)) {
      rebuildPlanWithout(event.operation).catch(() => {});
    }
  });

  return {
    who,
    userId,
    mine,
    family,
    lists,
    events,
    operations,
    planState,
    plan: () => projectPersonalPlanWithOutbox(planState().plan, operations()),
    loadPlan,
    cancel,
    close() {
      unsubscribe();
      for (const list of lists) list.close();
    },
  };
}
