/** What a day's confirmed food adds up to: one count, so that Today and the ration builder agree. */
import { firstPresent, type JsonRecord } from '../read';
import { confirmedItemsOf } from './dayLog';
import { MACRO_FIELDS, macrosBy, numFood, sumMacros, wholeMacros } from './macros';
import type { Macros } from './per100';

export function todayActualNutritionTotals(log: unknown): Macros {
  return sumMacros(confirmedItemsOf(log).map(todayLogItemMacros));
}

/** What the service counted comes first; the weight fills in each value that it left at 0. */
function todayLogItemMacros(item: JsonRecord): Macros {
  const byWeight = wholeMacros(macrosByWeight(item, item.per100 || item.per_100 || item.nutrition_per_100g));
  return macrosBy((name) => {
    const onItem = name === 'kcal' ? (item.kcal ?? item.calories) : item[name];
    return numFood(firstPresent(item.macros || item.macro, MACRO_FIELDS[name]) ?? onItem) || byWeight[name];
  });
}

function macrosByWeight(item: JsonRecord, per100: unknown): Macros {
  const grams = Math.max(0, numFood(item.grams ?? item.amount_g ?? item.amount));
  return macrosBy((name) => (numFood(firstPresent(per100, MACRO_FIELDS[name])) * grams) / 100);
}
