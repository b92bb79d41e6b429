/*
 * Builds the linked stores of the screen in order of need: the list from the route, stock on top
 * of list and view, then the edits on all three. Each store holds the earlier ones by reference,
 * so they act on the same state.
 */
import type { ShoppingItem } from '@/lib/shopping/shoppingWeek';
import { createAllocation } from './allocation/createAllocation';
import { createProductEdits } from './edits/createProductEdits';
import { createGroupPanel } from './group/createGroupPanel';
import { createShoppingList } from './list/createShoppingList';
import { togglePurchase } from './list/togglePurchase';
import { createListView } from './listView';
import { createStock } from './stock/createStock';

export type Shopping = ReturnType<typeof createShopping>;

/** The stores of one visit to the shopping screen. Nothing runs before `list.open()`. */
export function createShopping(route: Record<string, unknown>) {
  const list = createShoppingList(route);
  const view = createListView();
  const stock = createStock({ list, view });
  return {
    list,
    view,
    stock,
    edits: createProductEdits({ list, view, stock }),
    allocation: createAllocation({ list }),
    group: createGroupPanel({ list }),
    // Binds the list and the stock here, so a row has to pass only its item.
    togglePurchase: (item: ShoppingItem) => togglePurchase({ list, stock }, item),
  };
}
