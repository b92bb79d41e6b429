/*
 * Connects both edit sheets to the edits store and tells the replacement sheet whether a removal
 * has to wait for the list.
 */
import { useSyncExternalStore } from 'react';
import type { ShoppingList } from '../list/createShoppingList';
import type { ProductEdits } from './createProductEdits';
import { ProductActionsSheet } from './ProductActionsSheet';
import { mustRemovalWait } from './productRemoval';
import { ReplacementSheet } from './ReplacementSheet';

export function ProductSheets({ shopping }: { shopping: { list: ShoppingList; edits: ProductEdits } }) {
  const { list, edits } = shopping;
  const state = useSyncExternalStore(edits.subscribe, edits.get);
  // Follows the list as well, because the answer can change while the sheet is open. The snapshot
  // is a boolean, so list changes that leave it the same cause no render.
  const isRemovalBlocked = useSyncExternalStore(
    list.subscribe,
    () => !!state.target && mustRemovalWait(state.target, list.get()),
  );
  return (
    <>
      <ProductActionsSheet item={state.actionsItem} edits={edits} />
      <ReplacementSheet state={state} isRemovalBlocked={isRemovalBlocked} edits={edits} />
    </>
  );
}
