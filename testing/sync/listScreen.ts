/*
 * Holds one shopping list as the store last gave it, and keeps it up to date from the outbox's
 * events. Each change to it takes a turn in one serial queue: the change is written to the store,
 * the snapshot is read back, and the stale flag is set. An acknowledgement is folded in where it
 * carries enough, and otherwise the list is loaded again. Rows are drawn by laying the operations
 * still held over that list, so a toggle has only to queue its mark.
 */
import type { MutationOutboxEvent } from '@/lib/mutationOutbox/events';
import { isFamilyPlanMutationKind } from '@/lib/mutationOutbox/mutationKinds';
import { isAccepted, type MutationOperation } from '@/lib/mutationOutbox/operation';
import { readRecord, readText } from '@/lib/read';
import { createSerialQueue } from '@/lib/serialQueue';
import { shoppingItemKey, type FamilyShoppingWeek, type ShoppingItem } from '@/lib/shopping/shoppingWeek';
import { applyAcknowledgedShoppingPurchaseToCanonical } from '@/lib/shoppingListStore/acknowledgedPurchase';
import type { ShoppingListQuery } from '@/lib/shoppingListStore/shoppingListQuery';
import type { App } from './app';
import { placeOf, rowsUnderOutbox, type ListMode } from './listRows';

export type Viewer = { userId: string; accountId: string; familyId?: string };
export type ListScreen = ReturnType<typeof createListScreen>;

/**
 * What a shopping screen does with the clients, the store and the outbox's events. It draws only what the store
 * gives back, and asks the service only when an event leaves it no other way: a reload would hide any mistake.
 */
export function createListScreen(app: App, viewer: Viewer, mode: ListMode, held: () => MutationOperation[]) {
  const ownContext = viewer.familyId ? 'family_member' : 'personal';
  // This one query addresses the snapshot in every read and write below, and its context also
  // picks the service call, so the list that is fetched and the place where it is kept cannot
  // drift apart.
  const query: ShoppingListQuery = { ...viewer, mode, context: mode === 'family' ? 'family' : ownContext };
  const turns = createSerialQueue();
  let list: FamilyShoppingWeek | null = null;
  let isStale = true;

  function request() {
    if (query.context === 'personal') return app.getNutritionShoppingListWeek({ user_id: viewer.userId });
    if (query.context === 'family_member') return app.getFamilyNutritionMyShoppingListWeek();
    const response_contract = app.FAMILY_WEEK_SHOPPING_MOBILE_COMPACT_CONTRACT;
    return app.getFamilyNutritionShoppingListWeek({ response_contract });
  }

  /** `isWhole`: the change brings the whole list, so it makes up for earlier ones that failed. */
  function store(change: () => Promise<unknown>, isWhole: boolean) {
    // Without turns, a slow read begun for an earlier change could finish last and put older data
    // back into `list`.
    return turns.run(async () => {
      const isStored = await change().catch(() => false);
      const kept = await app.readShoppingListSnapshot(query);
      list = kept?.data ?? list;
      // After a failed load the flag is true, and a mark stored next leaves it so, because one
      // mark does not bring the rows that were missed. A whole list stored later clears it.
      isStale = !isStored || !kept || (isStale && !isWhole);
    });
  }

  // The request is made inside the turn, so a mark acknowledged meanwhile waits and is applied on
  // top of the loaded list instead of being overwritten by it.
  const load = () => store(async () => app.writeShoppingListSnapshot({ query, data: await request() }), true);

  function takeInMark({ payload }: MutationOperation) {
    const mark = {
      weekKey: readText(payload.week_key),
      itemKey: readText(payload.item_key),
      isPurchased: payload.is_purchased === true,
    };
    const update = (data: FamilyShoppingWeek) =>
      applyAcknowledgedShoppingPurchaseToCanonical({ data, ...mark });
    return store(() => app.updateShoppingListSnapshot({ query, update }), false);
  }

  function takeInAck(operation: MutationOperation, response: unknown) {
    if (operation.kind.startsWith('shopping.')) {
      // Both lists hear every event. A mark made on the other list is dropped here, and any scope
      // other than 'family' counts as the member's own.
      return (operation.scope.list_scope === 'family') === (mode === 'family') && takeInMark(operation);
    }
    if (isFamilyPlanMutationKind(operation.kind) && !isAccepted(operation)) return;
    const data = readRecord(response).canonical_shopping;
    // The list in a receipt is used only by the family screen, and only for the week it shows. The
    // member's own list, or another week, has to be loaded.
    const isShownWeek = mode === 'family' && operation.scope.week_key === list?.week_key;
    return data && isShownWeek ? store(() => app.writeShoppingListSnapshot({ query, data }), true) : load();
  }

  function shown(): FamilyShoppingWeek {
    if (!list) throw new Error('No list is shown');
    return list;
  }

  return {
    mode,
    load,
    shown,
    rows: () => (list ? rowsUnderOutbox(list, mode, held()) : []),
    /** The screen says that the list may be out of date, and offers to load it again. */
    isStale: () => isStale,

    hear({ type, operation, response }: MutationOutboxEvent) {
      if (type === 'ack') void takeInAck(operation, response);
      if (type === 'conflict' || type === 'failed') void load();
    },

    toggle(row: ShoppingItem, request_id?: string) {
      // The mark is the opposite of what the row shows, so the row should come from `rows()`: one
      // already queued as bought shows as bought, and a second toggle then queues false.
      const mark = { ...placeOf(shown()), item_key: shoppingItemKey(row), is_purchased: !row.is_purchased };
      return mode === 'family'
        ? app.enqueueFamilyNutritionShoppingListItemPurchased({ ...mark, request_id })
        : app.enqueueNutritionShoppingListItemPurchased({ ...mark, request_id, user_id: viewer.userId });
    },
  };
}
