import { plannerOf, text } from '../api/fields';
import { makeMutationRequestId } from '../mutationRequestId';
import { clamp } from '../numbers';
import { type JsonRecord, readRecords } from '../read';
import {
  COMPACT_VIEW,
  type InventoryAllocation,
  type InventoryAmount,
  type InventoryFood,
  type InventoryWeek,
  NOTHING_LEFT,
} from './foodInventory';
import { foodInventoryRequest } from './shoppingRequest';

const DEFAULT_SEARCH_LIMIT = 30;
const MAX_SEARCH_LIMIT = 50;

type Own<Body> = Body & { user_id: string };

/** The catalogue serves the family's stock too. */
export async function searchFoodInventoryCatalog(search: string, limit?: number): Promise<JsonRecord[]> {
  const query = { q: text(search), limit: clamp(limit || DEFAULT_SEARCH_LIMIT, 1, MAX_SEARCH_LIMIT) };
  return readRecords((await foodInventoryRequest('/nutrition/food-inventory/catalog', { query })).items);
}

/** Here and in the next two, the first of the answer's `balances` is the changed food's. */
export function addPersonalFoodInventory(body: Own<InventoryAmount>): Promise<JsonRecord> {
  return foodInventoryRequest('/nutrition/food-inventory/week/add', { method: 'POST', body });
}

export function correctPersonalFoodInventory(body: Own<InventoryAmount>): Promise<JsonRecord> {
  return foodInventoryRequest('/nutrition/food-inventory/week/item', { method: 'PUT', body });
}

export function removePersonalFoodInventory(food: Own<InventoryFood>): Promise<JsonRecord> {
  return foodInventoryRequest('/nutrition/food-inventory/week/item', {
    method: 'DELETE',
    body: { ...food, ...NOTHING_LEFT },
  });
}

/** How the week's meals would change to use up the stock. Changes nothing. */
export function previewPersonalFoodInventoryWeek(week: Own<InventoryWeek>): Promise<JsonRecord> {
  const request_id =
    week.request_id || makeMutationRequestId('inventory_preview', [week.user_id, week.week_index]);
  const body = { ...week, planner: plannerOf(week.planner), ...COMPACT_VIEW, request_id };
  return foodInventoryRequest('/nutrition/food-inventory/week/preview', { method: 'POST', body });
}

/** The answer is a receipt for the plan store to take in. */
export function applyPersonalFoodInventoryWeek(allocation: Own<InventoryAllocation>): Promise<JsonRecord> {
  const body = { ...allocation, planner: plannerOf(allocation.planner), ...COMPACT_VIEW };
  return foodInventoryRequest('/nutrition/food-inventory/week/apply', { method: 'POST', body });
}
