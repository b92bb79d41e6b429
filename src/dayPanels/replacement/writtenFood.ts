/** What the writers of a replacement share: how they read an answer's fields, and their way through a plan. */
import {
  hasAnyNutritionPer100Value,
  normalizeNutritionPer100,
  type NutritionPer100,
} from '@/lib/nutrition/per100';
import { isPresent, isRecord, type JsonRecord, readRecord, readText } from '@/lib/read';
import { foodIdOf } from '../day/itemFacts';

/** Passes over absent values and empty texts. A 0 and an empty record do count as given. */
export function firstGiven(...values: unknown[]): unknown {
  return values.find((value) => isPresent(value) && (typeof value !== 'string' || readText(value) !== ''));
}

export const givenText = (...values: unknown[]) => readText(firstGiven(...values));

/** 0 when the first value given is no number. */
export function givenNumber(...values: unknown[]): number {
  const number = Number(firstGiven(...values));
  return Number.isFinite(number) ? number : 0;
}

export function dayIndexOf(day: unknown, ...otherwise: unknown[]): number {
  const { day_index, day: index } = readRecord(day);
  return Number(firstGiven(day_index, index, ...otherwise));
}

/** Of the first source that says anything about the food. */
export function normalizeReplacementPer100(...sources: unknown[]): NutritionPer100 | null {
  const source = sources.find((value) => isRecord(value) && hasAnyNutritionPer100Value(value));
  return source ? normalizeNutritionPer100(source) : null;
}

/** While a new food's own values are unknown, the old food's must not pass for them. */
export function per100After(per100: NutritionPer100 | null, item: JsonRecord, newId: string): JsonRecord {
  if (per100) return { per100 };
  return newId && newId !== foodIdOf(item) ? { per100: undefined } : {};
}

type Change = (record: JsonRecord, position: number) => JsonRecord;

/** The same record when nothing in its lists has changed; what is no list, or no record in one, stays. */
export function changeLists<Changed extends JsonRecord>(
  record: Changed,
  names: readonly string[],
  change: Change,
): Changed {
  const changes: JsonRecord = {};
  for (const name of names) {
    const list = record[name];
    if (!Array.isArray(list)) continue;
    const changed = list.map((entry: unknown, at) => (isRecord(entry) ? change(entry, at) : entry));
    if (changed.some((entry, at) => entry !== list[at])) changes[name] = changed;
  }
  return Object.keys(changes).length > 0 ? { ...record, ...changes } : record;
}

/** In every list of days that a personal plan has. */
export function changeDays<Plan extends JsonRecord>(plan: Plan, change: Change): Plan {
  const written = changeLists(plan, ['week_plan', 'week'], change);
  if (!isRecord(plan.week_plan)) return written;
  const weekPlan = changeLists(plan.week_plan, ['days'], change);
  return weekPlan === plan.week_plan ? written : { ...written, week_plan: weekPlan };
}
