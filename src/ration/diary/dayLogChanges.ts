import { roundTo } from '@/lib/numbers';
import { NUTRITION_LOG_SCOPE_PLAN_DAY, type NutritionDayLog } from '@/lib/nutrition/dayLog';
import { macrosBy, numFood, sumMacros } from '@/lib/nutrition/macros';
import { mealSlotsEquivalent } from '@/lib/nutrition/mealSchedule';
import { type JsonRecord, readRecord, readText } from '@/lib/read';
import { getMealSlot, idOf, itemsOf } from '../values/mealSlots';

export const ITEM_CHANGED_TEXT = 'Запись изменилась. Обновите питание.';

const totalsOf = (items: JsonRecord[]) =>
  sumMacros(items.map(({ macros }) => macrosBy((name) => numFood(readRecord(macros)[name]))));

/** The log as it will be with that amount of the item. */
export function previewPortion(
  log: NutritionDayLog | null,
  item: JsonRecord,
  grams: number,
): NutritionDayLog | null {
  if (!log) return log;
  const macros = {
    ...readRecord(item.macros),
    ...macrosBy((name) => roundTo((numFood(readRecord(item.per100)[name]) * grams) / 100, 1)),
  };
  const items = itemsOf(log).map((row) => (row.id === item.id ? { ...row, grams, macros } : row));
  const sums = totalsOf(items);
  return {
    ...log,
    items,
    totals: { ...readRecord(log.totals), ...macrosBy((name) => roundTo(sums[name], 1)) },
  };
}

/** A command is answered with the builder's rows alone; the plan's stay as they were. */
export function mergeRationReceipt(
  previous: NutritionDayLog | null,
  receipt: NutritionDayLog,
): NutritionDayLog {
  if (!previous || previous.user_id !== receipt.user_id || previous.ymd !== receipt.ymd) return receipt;
  const planned = itemsOf(previous).filter((item) => item.list_scope === NUTRITION_LOG_SCOPE_PLAN_DAY);
  const items = [...planned, ...itemsOf(receipt)];
  return { ...receipt, items, totals: totalsOf(items) };
}

function isSameFoodOfMeal(row: JsonRecord, edited: JsonRecord) {
  const field = readText(edited.food_id) ? 'food_id' : 'name';
  return (
    readText(row[field]) === readText(edited[field]) &&
    mealSlotsEquivalent(getMealSlot(row), getMealSlot(edited))
  );
}

/** An edited item comes back as a new row at the end. This gives it the place of the row that has gone. */
export function keepEditedItemOrder(items: JsonRecord[], shown: JsonRecord[]): JsonRecord[] {
  const shownIds = shown.map(idOf);
  const byId = new Map(items.map((item) => [idOf(item), item]));
  const newRows = items.filter((item) => !shownIds.includes(idOf(item)));
  const inPlace = shown.flatMap((old) => {
    const kept = byId.get(idOf(old));
    if (kept) return [kept];
    const place = newRows.map((row) => isSameFoodOfMeal(row, old)).lastIndexOf(true);
    return place < 0 ? [] : newRows.splice(place, 1);
  });
  return [...inPlace, ...newRows];
}
