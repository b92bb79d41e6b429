/** An independent member's saves take several requests, so they go the way that mends an edit which broke off. */
import { type ConfirmedMealEdit, type Helping, readHelping } from '@/lib/nutrition/confirmedMealEdit';
import { findArrived, settleMealEdit } from '@/lib/nutrition/confirmedMealWrites';
import type { NutritionDayLog, NutritionLogItemRequest, NutritionLogPlace } from '@/lib/nutrition/dayLog';
import { getNutritionDayLog } from '@/lib/nutrition/dayLogClient';
import { getHeldDayLog } from '@/lib/nutrition/heldDayLogs';
import { confirmationSlotOf } from '@/lib/nutrition/loggedItems';
import { type JsonRecord, readText } from '@/lib/read';
import { normalizePer100 } from '../values/foodValues';
import { idOf, isMealConfirmed, itemsOf, rationItemsOf } from '../values/mealSlots';
import { ITEM_CHANGED_TEXT } from './dayLogChanges';

const EATEN_IN_PLAN_TEXT =
  'Этот приём пищи уже подтверждён в автоплане. Редактировать его нужно там, где он был подтверждён.';

export function portionOf(request: NutritionLogItemRequest): Helping {
  const { user_id: _user, ymd: _day, list_scope: _list, meal_slot: _slot, ...portion } = request;
  return portion;
}

const helpingOf = (item: JsonRecord): Helping => ({
  ...readHelping({ ...item, source: readText(item.source) || 'manual_adjusted' }),
  per100_override: normalizePer100(item.per100),
});

/**
 * The day, once an edit that broke off has been brought to its end. Every write starts from here. It is asked for anew:
 * on another phone the meal may have been eaten, or the row changed.
 */
export async function settledDayLog(place: NutritionLogPlace): Promise<NutritionDayLog> {
  await settleMealEdit(place.user_id);
  return currentDayLog(place);
}

export function currentDayLog({ user_id: userId, ymd }: NutritionLogPlace): Promise<NutritionDayLog> {
  return getNutritionDayLog(userId, ymd).catch((error: unknown) => {
    const held = getHeldDayLog(userId, ymd);
    if (held) return held;
    throw error;
  });
}

/** The row that a failed save has left after all: its food, or the one it replaced, put back. */
export function rowLeftBy(failed: ConfirmedMealEdit | null, log: unknown): JsonRecord | undefined {
  if (!failed) return undefined;
  const left = [failed.add, failed.remove?.helping].map(
    (helping) => helping && findArrived(failed, helping, log),
  );
  return left.find(Boolean);
}

/** The row that stands for that id now, which after a failed save may be a new one. */
export function findRow(id: string, log: unknown, failed: ConfirmedMealEdit | null): JsonRecord {
  const row =
    rationItemsOf(log).find((each) => idOf(each) === id) ??
    (failed?.remove?.id === id && rowLeftBy(failed, log));
  if (!row) throw new Error(ITEM_CHANGED_TEXT);
  return row;
}

const removalOf = (row: JsonRecord) => ({ id: idOf(row), helping: helpingOf(row) });

/** The service would take food for such a meal but refuse to confirm it, and no day would ever count it. */
export function refuseEatenInPlan(log: unknown, slot: string) {
  if (isMealConfirmed(log, slot) && !isMealConfirmed({ items: rationItemsOf(log) }, slot)) {
    throw new Error(EATEN_IN_PLAN_TEXT);
  }
}

/** Adds the food, in place of `replaced` if given. So it is noted before the log is asked for. */
export function intendedEdit(request: NutritionLogItemRequest, replaced?: JsonRecord): ConfirmedMealEdit {
  const { user_id: userId, ymd, meal_slot: slot } = request;
  return {
    meal: { userId, ymd, slot, isRation: true },
    knownIds: [],
    remove: replaced && removalOf(replaced),
    add: portionOf(request),
  };
}

/** The same for that log. It confirms again a meal that was eaten. */
export function editFor(
  request: NutritionLogItemRequest,
  log: unknown,
  replaced?: JsonRecord,
): ConfirmedMealEdit {
  const { meal_slot: slot } = request;
  refuseEatenInPlan(log, slot);
  const isUneaten = !isMealConfirmed(log, slot);
  return { ...intendedEdit(request, replaced), knownIds: itemsOf(log).map(idOf), isUneaten };
}

export function deletionOf({ user_id: userId, ymd }: NutritionLogPlace, row: JsonRecord): ConfirmedMealEdit {
  return {
    meal: { userId, ymd, slot: confirmationSlotOf(row), isRation: true },
    knownIds: [],
    remove: removalOf(row),
  };
}
