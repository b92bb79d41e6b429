import { readList, readRecord, readText } from '@/lib/read';

/** The first value that is set. In a workout 0 and false stand for "none", as a missing value does. */
export const firstSet = (...values: unknown[]): string =>
  values.map((value) => readText(value || '')).find(Boolean) ?? '';

/** Plans name one thing in several ways: the first of these fields that is set. */
export function field(record: unknown, ...names: string[]): string {
  const fields = readRecord(record);
  return firstSet(...names.map((name) => fields[name]));
}

/** The parts that aren't empty, as one line. */
export const joinParts = (...parts: string[]) => parts.filter(Boolean).join(' · ');

/** The entries of a list that are set. */
export const textsOf = (list: unknown) =>
  readList(list)
    .map((entry) => firstSet(entry))
    .filter(Boolean);
