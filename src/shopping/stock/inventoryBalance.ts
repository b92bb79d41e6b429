import { formatNumber } from '@/lib/numbers';
import { type JsonRecord, readList, readPath, readRecords, readText } from '@/lib/read';
import type { FamilyShoppingWeek, ShoppingItem } from '@/lib/shopping/shoppingWeek';
import { mapRows } from '../list/rows';
import { fmtAmount } from '../rowTexts';
import { readGrams } from './stockProduct';

const NEARLY_WHOLE_PIECE = 0.051;

export function inventoryAvailableDisplay(item: ShoppingItem, grams: number): string {
  const pieceGrams = readGrams(readPath(item, 'inventory_unit_contract.piece_grams'));
  if (!pieceGrams) return fmtAmount(grams);
  const pieces = grams / pieceGrams;
  const isWhole = Math.abs(pieces - Math.round(pieces)) <= NEARLY_WHOLE_PIECE;
  return `${formatNumber(pieces, isWhole ? 0 : 1)} шт`;
}

/** Shows a food's new balance in its rows, without waiting for the list to be read again. */
export function patchInventoryBalance(list: FamilyShoppingWeek, foodId: string, balance: JsonRecord) {
  const availableGrams = readGrams(balance.available_grams);
  const patched = mapRows(list, (row) => {
    if (readText(row.food_id) !== foodId) return row;
    if (row.manual_stock && !availableGrams) return null;
    return {
      ...row,
      inventory_purchased_grams: readGrams(balance.purchased_grams),
      inventory_consumed_grams: readGrams(balance.consumed_grams),
      inventory_available_grams: availableGrams,
      inventory_shortage_grams: readGrams(balance.shortage_grams),
      inventory_available_display: inventoryAvailableDisplay(row, availableGrams),
      is_purchased: availableGrams > 0,
    };
  });
  return {
    ...patched,
    groups: readRecords(patched.groups).filter(({ items }) => readList(items).length > 0),
  };
}
