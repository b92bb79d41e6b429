import { itemGrams } from '../autoPlan/mealItems';
import { firstPresent, readList } from '../read';
import { hasMacros, MACRO_FIELDS, macrosBy, macrosInTenths, numFood, sumMacros, wholeMacros } from './macros';
import { type Macros, per100Of } from './per100';

/** The four values of a record under their long or short names; 0 where it has none. */
export const readMacros = (record: unknown) =>
  macrosBy((macro) => numFood(firstPresent(record, MACRO_FIELDS[macro])));

/** Whole numbers, of a plan or a log item. */
export const getItemMacros = (item: unknown) => wholeMacros(exactMacros(item));

/** To be rounded once, where it is shown, so that a meal has the same figures everywhere and after it was eaten. */
export const itemsMacros = (items: unknown) =>
  sumMacros(readList(items).map((item) => macrosInTenths(exactMacros(item))));

export const mealKcal = (items: unknown) => Math.round(itemsMacros(items).kcal);

/** Values per 100 g win over stated ones, which may be for other grams. */
function exactMacros(item: unknown): Macros {
  const grams = itemGrams(item);
  const per100 = per100Of(item);
  const stated = statedMacros(item);
  const goesByWeight = grams > 0 && (hasMacros(readMacros(per100)) || !hasMacros(stated));

  return macrosBy((macro) => {
    const in100Grams = goesByWeight ? firstPresent(per100, MACRO_FIELDS[macro]) : undefined;
    return in100Grams === undefined ? stated[macro] : (numFood(in100Grams) * grams) / 100;
  });
}

function statedMacros(item: unknown): Macros {
  const macros = firstPresent(item, ['macros', 'macro']);
  return macrosBy((macro) => {
    const ownNames = macro === 'kcal' ? MACRO_FIELDS.kcal : [macro];
    return numFood(firstPresent(macros, MACRO_FIELDS[macro]) ?? firstPresent(item, ownNames));
  });
}
