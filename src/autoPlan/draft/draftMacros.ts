import { num, optionalPer100Value } from '@/lib/autoPlan/figures';
import { MACRO_FIELDS, macrosBy } from '@/lib/nutrition/macros';
import { type Macros, NUTRITION_OPTIONAL_PER100_KEYS, type NutritionPer100 } from '@/lib/nutrition/per100';
import { firstPresent, readRecord } from '@/lib/read';
import type { AutoPlanDraftItem } from './draftItem';

export const toTenths = (value: number) => Math.round(value * 10) / 10;

/** The four values under their long or short names, 0 for none. Unlike the plan's rule it reads a typed "7,5". */
export const readMacros = (record: unknown) =>
  macrosBy((name) => num(firstPresent(record, MACRO_FIELDS[name])));

/** Unlike everywhere else in the app, a micronutrient that the source lacks becomes 0. */
export function normalizeDraftPer100(source: unknown): NutritionPer100 {
  const per100: NutritionPer100 = readMacros(source);
  for (const key of NUTRITION_OPTIONAL_PER100_KEYS) {
    const value = optionalPer100Value(readRecord(source)[key]);
    if (value !== undefined) per100[key] = value;
  }
  return per100;
}

/** Calories as a whole number, the others to one decimal. */
export function macrosAt(per100: Macros, grams: number): Macros {
  return macrosBy((name) => (name === 'kcal' ? Math.round : toTenths)((per100[name] * grams) / 100));
}

/** What the item does not state is worked out from its macros. */
export function per100ForDraftItem(item: AutoPlanDraftItem): Macros {
  return macrosBy((name) => {
    const stated = num(item.per100?.[name]);
    if (stated > 0) return stated;
    return item.grams > 0 ? toTenths((item[name] * 100) / item.grams) : 0;
  });
}
