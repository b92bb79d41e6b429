/** Readers of the editor's route. A link can reach it too, so none of them trusts a value or throws. */
import { addressJson, addressText } from '../addressValues';
import { MEAL_SLOTS } from '../nutrition/mealSchedule';
import { isRecord, type JsonRecord, readList, readText } from '../read';

const SLOT_BY_WORDING: [RegExp, string][] = [
  [/завтрак/, 'breakfast'],
  [/обед/, 'lunch'],
  [/ужин/, 'dinner'],
  [/перекус|полдник/, 'snack'],
];

export const hasParamText = (value: unknown) => addressText(value) !== '';

export const parseJsonArrayParam = (value: unknown): unknown[] => readList(addressJson(value));

export function parseJsonObjectParam(value: unknown): JsonRecord | null {
  const parsed = addressJson(value);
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

/** A slot that the food log takes: a meal of any other name is an extra one. No slot stays empty. */
export function readSlotParam(value: unknown): string {
  const slot = normalizeMealSlot(value);
  return slot === '' || MEAL_SLOTS.includes(slot) ? slot : 'extra';
}
