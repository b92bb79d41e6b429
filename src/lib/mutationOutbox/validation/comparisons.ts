import { readList, readRecord, readText, type JsonRecord } from '../../read';
import { readNumber } from '../readNumber';

/** An input as the contracts of the plan kinds see it: its parts are found, but not yet checked. */
export type Candidate = {
  kind: string;
  userId: string;
  requestId: string;
  scope: JsonRecord;
  payload: JsonRecord;
  effects: JsonRecord[];
};

/** The most patches that the service takes in one write. */
export const MAX_BATCH_PATCHES = 12;

export const sameText = (one: unknown, other: unknown) => readText(one) === readText(other);

export const sameNumber = (one: unknown, other: unknown) => readNumber(one) === readNumber(other);

export const sameWeek = (one: JsonRecord, other: JsonRecord) =>
  sameText(one.week_key, other.week_key) && sameNumber(one.week_index, other.week_index);

export const sameMeal = (one: JsonRecord, other: JsonRecord) =>
  sameNumber(one.day_index, other.day_index) && sameNumber(one.meal_index, other.meal_index);

export const areFilled = (...values: unknown[]) => values.every((value) => readText(value) !== '');

export function isTextOf(value: unknown, minLength: number, maxLength = Infinity): boolean {
  const { length } = readText(value);
  return length >= minLength && length <= maxLength;
}

export function isListUpTo(value: unknown, maxLength: number): boolean {
  const { length } = readList(value);
  return length >= 1 && length <= maxLength;
}

/** A test that is true for each key the first time only. */
export function firstSightings(): (key: string) => boolean {
  const seen = new Set<string>();
  return (key) => !seen.has(key) && Boolean(seen.add(key));
}

export const effectsNamed = ({ effects }: Candidate, name: string) =>
  effects.filter(({ effect }) => effect === name);

export const patchOf = (effect: JsonRecord | undefined) => readRecord(effect?.patch_contract);

/** Whether the effect shows the very patch that the request asks the service to apply. */
export function showsPatchOf(effect: JsonRecord | undefined, request: JsonRecord): boolean {
  const { patch_id, expected_before } = patchOf(effect);
  return (
    sameText(patch_id, request.patch_id) &&
    sameText(readRecord(expected_before).fingerprint, request.expected_before_fingerprint)
  );
}

/** A removal is for the whole family, or for one member whom it names. */
export function namesRemovalScope({ target_scope, target_user_id }: JsonRecord): boolean {
  const scope = readText(target_scope);
  return scope === 'family_base' || (scope === 'member_restriction' && areFilled(target_user_id));
}
