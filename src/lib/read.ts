/** Readers for values that come from outside: the service, the disk, an address. None of them throws. */

export type JsonRecord = Record<string, unknown>;

export function isRecord(value: unknown): value is JsonRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** Neither absent nor null; 0, false and the empty text are present. */
export function isPresent(value: unknown): boolean {
  return value !== undefined && value !== null;
}

/** The record, or an empty one, so that fields can be read without a test at every level. */
export function readRecord(value: unknown): JsonRecord {
  return isRecord(value) ? value : {};
}

export function readList(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [];
}

/** The records of a list; its other entries are left out. */
export function readRecords(value: unknown): JsonRecord[] {
  return readList(value).filter(isRecord);
}

/** The filled texts of a list, trimmed. */
export function readTexts(value: unknown): string[] {
  return readList(value).map(readText).filter(Boolean);
}

/** Trimmed text. Absent and null give the empty text, and so does a record; a figure gives its decimal form. */
export function readText(value: unknown): string {
  if (Array.isArray(value)) return value.map(readText).filter(Boolean).join(',');
  if (typeof value === 'number' && !isFigure(value)) return '';
  return typeof value === 'object' ? '' : String(value ?? '').trim();
}

/** Those fields of a record as trimmed texts, empty where it has none. */
export function readTextFields<Name extends string>(value: unknown, ...names: Name[]) {
  const record = readRecord(value);
  return Object.fromEntries(names.map((name) => [name, readText(record[name])])) as Record<Name, string>;
}

/** The first of the values that reads as a non-empty text. */
export function firstText(...values: unknown[]): string {
  return values.map(readText).find(Boolean) ?? '';
}

/** As `firstText`, but null where there is none. */
export const firstTextOrNull = (...values: unknown[]) => firstText(...values) || null;

/** As `firstText`, but what is no text to begin with is passed over. */
export function firstString(...values: unknown[]): string {
  return firstText(...values.filter((value) => typeof value === 'string'));
}

/** Sums of figures as large as 1e308 are endless, and nothing has that size. */
export const isFigure = (value: unknown): value is number =>
  typeof value === 'number' && Math.abs(value) < 1e18;

/** A figure, or a text that is one with a decimal point or comma. Blank text is no number. */
export function readLenientNumber(value: unknown): number | null {
  const number = typeof value === 'string' && value.trim() ? Number(value.replace(',', '.')) : value;
  return isFigure(number) ? number : null;
}

/** A safe integer from 0 up, given as a number or as decimal digits. */
export function readWholeNumber(value: unknown): number | null {
  const number = typeof value === 'string' && /^\s*\d+\s*$/.test(value) ? Number(value) : value;
  return typeof number === 'number' && Number.isSafeInteger(number) && number >= 0 ? number : null;
}

/** As `JSON.parse`, but what is written as 1e+300 is no figure and counts as null, so that no screen shows it. */
export function parseJsonOrThrow(text: string): unknown {
  const nullIfAbsurd = (_: string, value: unknown) =>
    typeof value === 'number' && !isFigure(value) ? null : value;
  return JSON.parse(text, text.includes('e+') ? nullIfAbsurd : undefined);
}

/** The parsed value; undefined when there is no text or it is not JSON. */
export function parseJson(text: string | null | undefined): unknown {
  try {
    return parseJsonOrThrow(text ?? '');
  } catch {
    return undefined;
  }
}

/** The value at a dotted path such as "basic.weight". Only records are entered, lists are not. */
export function readPath(value: unknown, path: string): unknown {
  return path.split('.').reduce((inner, name) => readRecord(inner)[name], value);
}

/** The first of the record's fields that is neither absent nor null, even when it is 0 or empty. */
export function firstPresent(record: unknown, names: readonly string[]): unknown {
  const fields = readRecord(record);
  return names.map((name) => fields[name]).find(isPresent);
}

export function valuesAt(value: unknown, paths: readonly string[]): unknown[] {
  return paths.map((path) => readPath(value, path));
}

/** As `firstPresent`, by dotted paths. */
export function firstPresentAt(value: unknown, paths: readonly string[]): unknown {
  return valuesAt(value, paths).find(isPresent);
}

export function firstTextAt(value: unknown, ...paths: string[]): string {
  return firstText(...valuesAt(value, paths));
}
