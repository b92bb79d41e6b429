/** Readers of the editor's route. A link can reach it too, so none of them trusts a value or throws. */
import { isRecord, type JsonRecord, parseJson, readList, readText } from '../read';

const SLOT_BY_WORDING: [RegExp, string][] = [
  [/завтрак/, 'breakfast'],
  [/обед/, 'lunch'],
  [/ужин/, 'dinner'],
  [/перекус|полдник/, 'snack'],
];

/** The router gives a list for a parameter that is repeated. */
const paramText = (value: unknown) => readText(Array.isArray(value) ? value[0] : value);

export const hasParamText = (value: unknown) => paramText(value) !== '';

export const parseJsonArrayParam = (value: unknown): unknown[] => readList(parseJsonParam(value));

export function parseJsonObjectParam(value: unknown): JsonRecord | null {
  const parsed = parseJsonParam(value);
  return isRecord(parsed) ? parsed : null;
}

/** A field of the stored hand-off in the form it has in the route. */
export function snapshotCacheParam(snapshot: JsonRecord | null, field: string): string | undefined {
  const value = snapshot?.[field];
  if (value === undefined || value === null) return undefined;
  return typeof value === 'string' ? value : JSON.stringify(value);
}

/** For the editor. Unlike the log's rule of this name it translates only Russian titles; no slot stays empty. */
export function normalizeMealSlot(value: unknown): string {
  const text = readText(value).toLowerCase().replaceAll('ё', 'е');
  return SLOT_BY_WORDING.find(([wording]) => wording.test(text))?.[1] ?? text;
}

/** The plain text is tried first: decoding would break on the "%" of "Творог 5%". */
function parseJsonParam(value: unknown): unknown {
  const text = paramText(value);
  const parsed = parseJson(text);
  if (parsed !== undefined) return parsed;
  try {
    return parseJson(decodeURIComponent(text));
  } catch {
    return undefined;
  }
}
