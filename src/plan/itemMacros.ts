import { itemGrams } from '@/lib/autoPlan/mealItems';
import { macrosBy, numFood, sumMacros } from '@/lib/nutrition/macros';
import type { Macros } from '@/lib/nutrition/per100';
import { firstPresent, readList } from '@/lib/read';

const MACRO_NAMES = {
  kcal: ['kcal', 'calories'],
  protein: ['protein', 'p'],
  fat: ['fat', 'f'],
  carbs: ['carbs', 'c'],
};

const anyAboveZero = (macros: Macros) => Object.values(macros).some((value) => value > 0);

export const itemPer100 = (item: unknown) => firstPresent(item, ['per100', 'per_100', 'nutrition_per_100g']);

/** The four values of a record under their long or short names; 0 where it has none. */
export const readMacros = (record: unknown) =>
  macrosBy((macro) => numFood(firstPresent(record, MACRO_NAMES[macro])));

/** Whole numbers, of a plan or a log item. Values per 100 g win over stated ones, which may be for other grams. */
export function getItemMacros(item: unknown): Macros {
  const grams = itemGrams(item);
  const per100 = itemPer100(item);
  const stated = statedMacros(item);
  const goesByWeight = grams > 0 && (anyAboveZero(readMacros(per100)) || !anyAboveZero(stated));

  return macrosBy((macro) => {
    const in100Grams = goesByWeight ? firstPresent(per100, MACRO_NAMES[macro]) : undefined;
    return Math.round(in100Grams === undefined ? stated[macro] : (numFood(in100Grams) * grams) / 100);
  });
}

const sumMealMacros = (items: unknown) => sumMacros(readList(items).map(getItemMacros));

export const mealKcal = (items: unknown) => sumMealMacros(items).kcal;

function statedMacros(item: unknown): Macros {
  const macros = firstPresent(item, ['macros', 'macro']);
  return macrosBy((macro) => {
    const ownNames = macro === 'kcal' ? MACRO_NAMES.kcal : [macro];
    return numFood(firstPresent(macros, MACRO_NAMES[macro]) ?? firstPresent(item, ownNames));
  });
}
