/*
 * Picks the add, correct and remove requests by the kind of list on screen and gives both kinds
 * the same shape, so a caller need not ask whose stock it changes.
 */
import {
  addFamilyFoodInventory,
  correctFamilyFoodInventory,
  removeFamilyFoodInventory,
} from '@/lib/family/familyInventoryClient';
import type { InventoryAmount, InventoryFood } from '@/lib/shopping/foodInventory';
import {
  addPersonalFoodInventory,
  correctPersonalFoodInventory,
  removePersonalFoodInventory,
} from '@/lib/shopping/foodInventoryClient';
import type { ListContext } from '../list/listState';

const FAMILY_WRITES = {
  add: addFamilyFoodInventory,
  correct: correctFamilyFoodInventory,
  remove: removeFamilyFoodInventory,
};

/** The requests that change the stock behind the shown list. */
export function stockWrites({ isFamilyList, userId: user_id }: ListContext) {
  if (isFamilyList) return FAMILY_WRITES;
  return {
    // The user_id is spread last in these three, so it wins over one that the body might carry.
    add: (body: InventoryAmount) => addPersonalFoodInventory({ ...body, user_id }),
    correct: (body: InventoryAmount) => correctPersonalFoodInventory({ ...body, user_id }),
    remove: (body: InventoryFood) => removePersonalFoodInventory({ ...body, user_id }),
  };
}
