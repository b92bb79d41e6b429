/*
 * Holds the number readers that the record readers share. A figure that can't be read stays null
 * in the macros and measured fields, while a revision falls back to 0.
 */
import type { Macros } from '@/lib/nutrition/per100';
import { type JsonRecord, readLenientNumber, readRecord, readWholeNumber } from '@/lib/read';

/** Amounts or percentages of which each may be unknown. */
export type KnownMacros = Record<keyof Macros, number | null>;

export function readKnownMacros(value: unknown): KnownMacros {
  const { kcal, protein, fat, carbs } = readRecord(value);
  return {
    kcal: readLenientNumber(kcal),
    protein: readLenientNumber(protein),
    fat: readLenientNumber(fat),
    carbs: readLenientNumber(carbs),
  };
}

/** Null unless all four are known. */
export function readMacros(value: unknown): Macros | null {
  const macros = readKnownMacros(value);
  return areKnown(macros) ? macros : null;
}

/**
 * Only null counts as unknown, so a figure of 0 g keeps the macros whole.
 */
const areKnown = (macros: KnownMacros): macros is Macros =>
  Object.values(macros).every((figure) => figure !== null);

/** What is new has revision 0. */
export const readRevision = (value: unknown) => readWholeNumber(value) ?? 0;

/**
 * The result has a key for every given name, even one the source lacks. The cast restores the
 * names, which `Object.fromEntries` widens to plain strings.
 */
export const readMeasuredFields = <Name extends string>(names: readonly Name[], source: JsonRecord) =>
  Object.fromEntries(names.map((name) => [name, readLenientNumber(source[name])])) as Record<
    Name,
    number | null
  >;
