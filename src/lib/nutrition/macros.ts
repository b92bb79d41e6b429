import { roundTo } from '../numbers';
import { firstPresent, readLenientNumber } from '../read';
import type { Macros } from './per100';

/** All names under which a food's four values come. */
export const MACRO_FIELDS = {
  kcal: ['kcal', 'calories', 'energy_kcal'],
  protein: ['protein', 'protein_g', 'p'],
  fat: ['fat', 'fat_g', 'f'],
  carbs: ['carbs', 'carbs_g', 'c', 'carbohydrate'],
};

/** As the app abbreviates them, beside the calories. */
export const MACRO_LETTERS = [
  ['Б', 'protein'],
  ['Ж', 'fat'],
  ['У', 'carbs'],
] as const;

/** A figure of a planned or logged food; 0 for what is no number. */
export const numFood = (value: unknown) => readLenientNumber(value) ?? 0;

export function macrosBy(valueOf: (name: keyof Macros) => number): Macros {
  return { kcal: valueOf('kcal'), protein: valueOf('protein'), fat: valueOf('fat'), carbs: valueOf('carbs') };
}

/** The four values of a record, whatever it calls them; 0 where it has none. */
export const readMacros = (record: unknown) =>
  macrosBy((name) => Math.max(0, numFood(firstPresent(record, MACRO_FIELDS[name]))));

export const hasMacros = ({ kcal, protein, fat, carbs }: Macros) => Math.max(kcal, protein, fat, carbs) > 0;

/** Without the noise that decimals leave in a sum: 17.499999999999996 would be shown as 17 here and as 17,5 there. */
export function sumMacros(parts: readonly Macros[]): Macros {
  return macrosBy((name) =>
    roundTo(
      parts.reduce((total, part) => total + part[name], 0),
      6,
    ),
  );
}

/** As exact as the food log: what is being put together adds up to what it will be once eaten. */
export const macroForGrams = (per100: Macros, grams: number) =>
  macrosBy((name) => roundTo((per100[name] * grams) / 100, 2));

/** For showing. Figures are added up first, and rounded last. */
export const wholeMacros = (macros: Macros) => macrosBy((name) => Math.round(macros[name]));
