/*
 * Joins three things for a meal's screen: the meal's own state, the insights on its foods, and
 * which product is open. The meal loads on focus; its products decide the open row, and both are
 * then handed to the insights.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useOnFocus } from '@/ui/useOnFocus';
import { createMealInsights } from './createMealInsights';
import { createMealSource } from './createMealSource';
import type { MealAddress } from './mealAddress';
import { type Product, tappedProduct } from './mealItems';

/** For one address: another one needs another component. */
export function useMealDetail(address: MealAddress) {
  const { ymd, slot, title, source } = address;
  // Made in the initializer so that one source, with its subscribers, lasts through all renders.
  const [meal] = useState(() => createMealSource(address));
  const [reading] = useState(() => createMealInsights({ ymd, meal_slot: slot, meal_title: title, source }));
  const state = useSyncExternalStore(meal.subscribe, meal.get);
  const insights = useSyncExternalStore(reading.subscribe, reading.get);
  const { products } = state;

  // Until the member opens or closes a product, the one that was tapped on the screen before is open.
  const [chosenRow, setChosenRow] = useState<string>();
  const tapped = tappedProduct(products ?? [], address.initialFoodKey, address.initialItemIndex);
  // Looked up by row in the current products, so a chosen row that is gone after a reload leaves
  // nothing open.
  const open = chosenRow === undefined ? tapped : products?.find(({ rowKey }) => rowKey === chosenRow);
  const openKey = open?.key ?? '';

  useOnFocus(meal.load, meal.stop);
  useEffect(() => void meal.loadFamilySize(), [meal]);
  useEffect(() => reading.show(products ?? [], openKey), [reading, products, openKey]);
  // Returns `stop` as the cleanup, so it runs when the screen goes away.
  useEffect(() => reading.stop, [reading]);

  return {
    ...state,
    insights,
    openRow: open?.rowKey,
    rowToReveal: chosenRow === undefined ? tapped?.rowKey : undefined,
    // Closing stores a string and not undefined, which would open the tapped product again.
    toggle: ({ rowKey }: Product) => setChosenRow(rowKey === open?.rowKey ? '' : rowKey),
    reload: meal.load,
  };
}
