/**
 * What food adds up to: planned, eaten, or being put together. It is the app's one count, so that a food has the same
 * figures on every screen. Nothing is rounded before it is shown.
 */
import { itemGrams } from '../autoPlan/mealItems';
import { firstPresent, readList } from '../read';
import { confirmedItemsOf } from './dayLog';
import {
  hasMacros,
  MACRO_FIELDS,
  macroForGrams,
  macrosBy,
  numFood,
  readMacros,
  sumMacros,
  wholeMacros,
} from './macros';
import { type Macros, per100Of } from './per100';

/** Values per 100 g win over stated ones, which may be for other grams. What they leave out is as stated. */
export function nutritionMacrosForItem(item: unknown): Macros {
  const per100 = per100Of(item);
  const stated = statedMacros(item);
  const grams = itemGrams(item);
  const goesByWeight = grams > 0 && (hasMacros(readMacros(per100)) || !hasMacros(stated));
  if (!goesByWeight) return stated;

  const byWeight = macroForGrams(readMacros(per100), grams);
  return macrosBy((macro) =>
    firstPresent(per100, MACRO_FIELDS[macro]) === undefined ? stated[macro] : byWeight[macro],
  );
}

function statedMacros(item: unknown): Macros {
  const macros = firstPresent(item, ['macros', 'macro']);
  return macrosBy((macro) => {
    const ownNames = macro === 'kcal' ? MACRO_FIELDS.kcal : [macro];
    const stated = firstPresent(macros, MACRO_FIELDS[macro]) ?? firstPresent(item, ownNames);
    return Math.max(0, numFood(stated));
  });
}

/** Whole numbers, to be shown. */
export const getItemMacros = (item: unknown) => wholeMacros(nutritionMacrosForItem(item));

export const nutritionMacroTotals = (items: unknown) =>
  sumMacros(readList(items).map(nutritionMacrosForItem));

export const mealKcal = (items: unknown) => Math.round(nutritionMacroTotals(items).kcal);

export const todayActualNutritionTotals = (log: unknown) => nutritionMacroTotals(confirmedItemsOf(log));
