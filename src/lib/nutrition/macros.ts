import { roundTo } from '../numbers';
import { isFigure } from '../read';
import type { Macros } from './per100';

/** The long and short names under which a food's four values come. */
export const MACRO_FIELDS = {
  kcal: ['kcal', 'calories'],
  protein: ['protein', 'p'],
  fat: ['fat', 'f'],
  carbs: ['carbs', 'c'],
};

/** The same, with the names that some endpoints have of their own. */
export const PER100_MACRO_FIELDS = {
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
export function numFood(value: unknown): number {
  const number = Number(value);
  return isFigure(number) ? number : 0;
}

export function macrosBy(valueOf: (name: keyof Macros) => number): Macros {
  return { kcal: valueOf('kcal'), protein: valueOf('protein'), fat: valueOf('fat'), carbs: valueOf('carbs') };
}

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

/** As a food's figures are logged, so that a planned meal adds up to what it will be once eaten. */
export const macrosInHundredths = (macros: Macros) => macrosBy((name) => roundTo(macros[name], 2));

export const wholeMacros = (macros: Macros) => macrosBy((name) => Math.round(macros[name]));
