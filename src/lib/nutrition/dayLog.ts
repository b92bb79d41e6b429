import { type JsonRecord, readRecord, readRecords, readText } from '../read';
import type { NutritionPer100 } from './per100';

/** Items eaten from the plan and confirmed there. */
export const NUTRITION_LOG_SCOPE_PLAN_DAY = 'plan_day';
/** Items entered by hand in the ration builder. */
export const NUTRITION_LOG_SCOPE_RATION_BUILDER = 'ration_builder';

export type NutritionLogScope =
  typeof NUTRITION_LOG_SCOPE_PLAN_DAY | typeof NUTRITION_LOG_SCOPE_RATION_BUILDER;

/** One member's food log of one day (`user_id`, `ymd`, `items`), as the service sent it. */
export type NutritionDayLog = JsonRecord;

export function isConfirmedNutritionLogItem(item: unknown): boolean {
  const { confirmed, consumption_status } = readRecord(item);
  return confirmed === true || readText(consumption_status).toLowerCase() === 'confirmed';
}

/** What counts as eaten on Today and on the plan tab. */
export function confirmedItemsOf(dayLog: unknown): JsonRecord[] {
  return readRecords(readRecord(dayLog).items).filter(isConfirmedNutritionLogItem);
}

/** The list that a write goes to. */
export interface NutritionLogPlace {
  user_id: string;
  ymd: string;
  list_scope: NutritionLogScope;
}

export interface NutritionLogItemRequest extends NutritionLogPlace {
  food_id: string | null;
  name: string;
  variant_id?: string | null;
  variant_group_id?: string | null;
  method?: string | null;
  state?: string | null;
  grams: number;
  source: string;
  meal_slot: string;
  note: string | null;
  per100_override?: NutritionPer100 | null;
}

export interface NutritionLogItemDeletion extends NutritionLogPlace {
  item_id: string;
}

export interface NutritionMealConfirmation extends NutritionLogPlace {
  meal_slot: string;
  /** The planned items to log as eaten; without them the slot is confirmed as it stands. */
  items_snapshot?: readonly object[];
  request_id?: string;
}
