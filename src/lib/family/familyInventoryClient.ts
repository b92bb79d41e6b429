import { plannerOf } from '../api/fields';
import {
  COMPACT_VIEW,
  type InventoryAllocation,
  type InventoryAmount,
  type InventoryFood,
  type InventoryWeek,
  NOTHING_LEFT,
} from '../shopping/foodInventory';
import { type FamilyAnswer, familyRequest } from './familyRequest';

const WEEK_PATH = '/family/nutrition/food-inventory/week';

/** Here and in the next two, the first of the answer's `balances` is the changed food's. Only for the owner. */
export function addFamilyFoodInventory(body: InventoryAmount): Promise<FamilyAnswer> {
  return familyRequest(`${WEEK_PATH}/add`, { method: 'POST', body });
}

export function correctFamilyFoodInventory(body: InventoryAmount): Promise<FamilyAnswer> {
  return familyRequest(`${WEEK_PATH}/item`, { method: 'PUT', body });
}

export function removeFamilyFoodInventory(food: InventoryFood): Promise<FamilyAnswer> {
  return familyRequest(`${WEEK_PATH}/item`, { method: 'DELETE', body: { ...food, ...NOTHING_LEFT } });
}

/** Changes nothing. Its `apply_contracts` are what a family inventory rebuild queues. */
export function previewFamilyFoodInventoryWeek(week: InventoryWeek): Promise<FamilyAnswer> {
  const body = { ...week, planner: plannerOf(week.planner), ...COMPACT_VIEW };
  return familyRequest(`${WEEK_PATH}/preview`, { method: 'POST', body });
}

export function applyFamilyFoodInventoryWeek(allocation: InventoryAllocation): Promise<FamilyAnswer> {
  const body = { ...allocation, planner: plannerOf(allocation.planner) };
  return familyRequest(`${WEEK_PATH}/apply`, { method: 'POST', body });
}
