import { isFigure } from '../read';
import type { Macros } from './per100';

/** A figure of a planned or logged food; 0 for what is no number. */
export function numFood(value: unknown): number {
  const number = Number(value);
  return isFigure(number) ? number : 0;
}

export function macrosBy(valueOf: (name: keyof Macros) => number): Macros {
  return { kcal: valueOf('kcal'), protein: valueOf('protein'), fat: valueOf('fat'), carbs: valueOf('carbs') };
}

export function sumMacros(parts: readonly Macros[]): Macros {
  return macrosBy((name) => parts.reduce((total, part) => total + part[name], 0));
}
