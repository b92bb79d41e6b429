/** What food adds up to, planned or eaten: one count, so that a meal has the same figures on every screen. */
import { itemGrams } from '../autoPlan/mealItems';
import { firstPresent, readList } from '../read';
import { confirmedItemsOf } from './dayLog';
import {
  hasMacros,
  MACRO_FIELDS,
  macrosBy,
  macrosInHundredths,
  numFood,
  sumMacros,
  wholeMacros,
} from './macros';
import { type Macros, per100Of } from './per100';

/** The four values of a record under their long or short names; 0 where it has none. */
export const readMacros = (record: unknown) =>
  macrosBy((macro) => numFood(firstPresent(record, MACRO_FIELDS[macro])));

/** Whole numbers, of a plan or a log item. */
export const getItemMacros = (item: unknown) => wholeMacros(plannedMacros(item));

/** As exact as the plan: to be added up first, and rounded once, where it is shown. */
export const exactItemMacros = (item: unknown) => macrosInHundredths(plannedMacros(item));

export const itemsMacros = (items: unknown) => sumMacros(readList(items).map(exactItemMacros));

export const mealKcal = (items: unknown) => Math.round(itemsMacros(items).kcal);

export const todayActualNutritionTotals = (log: unknown) => sumMacros(confirmedItemsOf(log).map(eatenMacros));

/** Values per 100 g win over stated ones, which may be for other grams. */
function plannedMacros(item: unknown): Macros {
  const per100 = per100Of(item);
  const stated = statedMacros(item);
  const goesByWeight = itemGrams(item) > 0 && (hasMacros(readMacros(per100)) || !hasMacros(stated));
  if (!goesByWeight) return stated;

  const byWeight = macrosByWeight(item);
  return macrosBy((macro) =>
    firstPresent(per100, MACRO_FIELDS[macro]) === undefined ? stated[macro] : byWeight[macro],
  );
}

/** What the service counted comes first; the weight fills in each value that it left at 0. */
function eatenMacros(item: unknown): Macros {
  const stated = statedMacros(item);
  const byWeight = wholeMacros(macrosByWeight(item));
  return macrosBy((macro) => stated[macro] || byWeight[macro]);
}

function statedMacros(item: unknown): Macros {
  const macros = firstPresent(item, ['macros', 'macro']);
  return macrosBy((macro) => {
    const ownNames = macro === 'kcal' ? MACRO_FIELDS.kcal : [macro];
    return numFood(firstPresent(macros, MACRO_FIELDS[macro]) ?? firstPresent(item, ownNames));
  });
}

function macrosByWeight(item: unknown): Macros {
  const per100 = readMacros(per100Of(item));
  const grams = Math.max(0, itemGrams(item));
  return macrosBy((macro) => (per100[macro] * grams) / 100);
}
