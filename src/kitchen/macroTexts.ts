/*
 * Keeps one text per macro, under the macro's own name.
 */
import type { Macros } from '@/lib/nutrition/per100';

export const MACRO_NAMES = ['kcal', 'protein', 'fat', 'carbs'] as const;

export type MacroTexts = Record<keyof Macros, string>;

/**
 * `Object.fromEntries` loses the key names, hence the cast.
 */
export const macroTextsBy = (textOf: (name: keyof Macros) => string) =>
  Object.fromEntries(MACRO_NAMES.map((name) => [name, textOf(name)])) as MacroTexts;
