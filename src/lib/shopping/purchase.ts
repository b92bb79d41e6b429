import { gramsOrNull, text, textOrNull, type Unchecked } from '../api/fields';
import type { ShoppingPurchaseEffect } from '../mutationOutbox/optimisticEffect';

// What marking a row as bought is on the personal and on the family list alike.

export interface PurchaseItem {
  item_key: string;
  food_id?: string | null;
  /** What a mark puts into the stock. */
  planned_grams?: number | null;
}

interface PurchaseMark {
  week_key: string;
  week_index?: number | null;
  is_purchased: boolean;
  request_id?: string | null;
}

export type ItemPurchase = PurchaseMark & PurchaseItem;
export type ItemsPurchase = PurchaseMark & { items?: readonly PurchaseItem[] };

/** Both the queued mark's semantic key and the key under which screens draw it over its row. */
export const personalPurchaseKey = (weekKey: string, itemKey: string) =>
  `shopping:personal:${weekKey}:${itemKey}`;

export const familyPurchaseKey = (familyId: string, weekKey: string, itemKey: string) =>
  `shopping:family:${familyId}:${weekKey}:${itemKey}`;

export function itemPurchaseBody(purchase: Unchecked<ItemPurchase>) {
  return {
    week_key: text(purchase.week_key),
    week_index: purchase.week_index ?? null,
    item_key: text(purchase.item_key),
    food_id: textOrNull(purchase.food_id),
    is_purchased: Boolean(purchase.is_purchased),
    planned_grams: gramsOrNull(purchase.planned_grams),
    request_id: textOrNull(purchase.request_id),
  };
}

export function itemsPurchaseBody({ items = [], ...mark }: ItemsPurchase) {
  return {
    week_key: text(mark.week_key),
    week_index: mark.week_index ?? null,
    is_purchased: Boolean(mark.is_purchased),
    request_id: textOrNull(mark.request_id),
    items: items.map((item) => ({
      item_key: text(item.item_key),
      food_id: textOrNull(item.food_id),
      planned_grams: gramsOrNull(item.planned_grams),
    })),
  };
}

export function purchaseEffect(key: string, isPurchased: boolean): ShoppingPurchaseEffect {
  return {
    effect: 'shopping_purchase_state',
    target: 'shopping_list_item',
    entity_key: key,
    is_purchased: isPurchased,
  };
}
