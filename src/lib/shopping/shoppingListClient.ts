/*
 * Reads the personal shopping list of a week and marks its rows as bought. Loosely typed profile
 * fields and purchases are first brought into the shape that is sent, then go through one shared
 * request function, with a label that shows up in the message of a refusal.
 */
import { numberOrZero, plannerOf, text, type Unchecked } from '../api/fields';
import type { Sender } from '../api/memberRequest';
import { clock } from '../clock';
import type { JsonRecord } from '../read';
import { type ItemPurchase, itemPurchaseBody, type ItemsPurchase, itemsPurchaseBody } from './purchase';
import { shoppingListRequest } from './shoppingRequest';
import type { ShoppingWeek } from './shoppingWeek';

type Word =
  | 'goal'
  | 'planner'
  | 'religion'
  | 'food_style'
  | 'experience'
  | 'equipment'
  | 'returning'
  | 'training_days_pref'
  | 'training_style';
type Figure = 'weight_kg' | 'week_index' | 'auto_week' | 'days_per_week' | 'ramp_in_weeks';

export type ShoppingWeekParams = { user_id: string } & Partial<
  Record<Word, string | null> &
    Record<Figure, number | string | null> &
    Record<'allergies' | 'avoid_foods', readonly string[] | null>
>;

export type PersonalItemPurchase = ItemPurchase & { user_id: string };

/**
 * ' nuts ' becomes 'nuts' and a blank entry is dropped; null gives an empty list.
 */
const entries = (list: readonly string[] | null | undefined) => (list ?? []).map(text).filter(Boolean);
const ifGiven = (word: string | null | undefined) => word || undefined;
/**
 * Unlike `ifGiven`, this keeps zero: 0 days per week is sent as 0, and only null or undefined
 * leaves the field out.
 */
const ifPresent = (figure: unknown) => (figure == null ? undefined : numberOrZero(figure));

export function getNutritionShoppingListWeek(params: ShoppingWeekParams): Promise<ShoppingWeek> {
  // `auto_week` falls back to 1 for 0, null and anything that is not a number. `t` carries the
  // current time, so the same profile gives a different query at another moment.
  const query = {
    user_id: text(params.user_id),
    goal: ifGiven(params.goal),
    weight_kg: text(params.weight_kg),
    week_index: numberOrZero(params.week_index),
    auto_week: Number(params.auto_week) || 1,
    planner: plannerOf(params.planner),
    allergies: entries(params.allergies),
    religion: ifGiven(params.religion),
    avoid_foods: entries(params.avoid_foods),
    food_style: ifGiven(params.food_style),
    days_per_week: ifPresent(params.days_per_week),
    experience: ifGiven(params.experience),
    equipment: ifGiven(params.equipment),
    returning: ifGiven(params.returning),
    training_days_pref: ifGiven(params.training_days_pref),
    training_style: ifGiven(params.training_style),
    ramp_in_weeks: ifPresent(params.ramp_in_weeks),
    t: clock.now(),
  };
  return shoppingListRequest('shopping list week', '/nutrition/shopping-list/week', { query });
}

/** Also marks the rows of a member's own part of a family list. */
export function setNutritionShoppingListItemPurchased(
  purchase: Unchecked<PersonalItemPurchase>,
  sender?: Sender,
): Promise<JsonRecord> {
  const body = { user_id: text(purchase.user_id), ...itemPurchaseBody(purchase) };
  // `sender` is spread last, so any field it shares with the method or the body wins.
  return shoppingListRequest('shopping item state', '/nutrition/shopping-list/week/item', {
    method: 'PUT',
    body,
    ...sender,
  });
}

export function setNutritionShoppingListItemsPurchased(
  purchase: ItemsPurchase & { user_id: string },
): Promise<JsonRecord> {
  const body = { user_id: text(purchase.user_id), ...itemsPurchaseBody(purchase) };
  return shoppingListRequest('shopping items state', '/nutrition/shopping-list/week/items', {
    method: 'PUT',
    body,
  });
}
