/** An edit of a meal that stands in the food log, and the note of it that is kept until it has come to an end. */
import { keyValueStore } from '@/platform/keyValueStore';
import { errorFields, log } from '../log';
import { isRecord, parseJson, readLenientNumber, readList, readRecord, readText } from '../read';
import { storageKey } from '../storageKey';
import type { NutritionLogItemRequest, NutritionLogPlace } from './dayLog';
import { macrosBy } from './macros';
import { normalizeNutritionPer100 } from './per100';

const KEY_PREFIX = 'dorvak.unsettledMealEdit.v1:';
const SCHEMA_VERSION = 1;

export interface MealPlace {
  userId: string;
  ymd: string;
  slot: string;
  /** The meal is of the ration builder's list, not of the plan's. */
  isRation?: boolean;
}

/** An amount of a food, with all that it takes to log it. */
export type Helping = Omit<NutritionLogItemRequest, keyof NutritionLogPlace | 'meal_slot'>;

/** With both `remove` and `add` it is a replacement. */
export interface ConfirmedMealEdit {
  meal: MealPlace;
  /** What the meal held before; any other item has come since. */
  knownIds: string[];
  remove?: { id: string; helping: Helping };
  add?: Helping;
  /** Only a meal of the ration builder is logged before it is eaten. The edit doesn't confirm it. */
  isUneaten?: boolean;
  /** `unsent`: the service has yet to be asked for the log, and has been sent no change. `failed`: the member knows. */
  stage?: 'unsent' | 'failed';
}

type Portion = Pick<Helping, 'name' | 'grams'> & { food_id?: string | null };

/** The same amount of the same food, whatever ids the two have been given. */
export function isSamePortion(one: Portion, other: Portion): boolean {
  const isSameFood = one.food_id && other.food_id ? one.food_id === other.food_id : one.name === other.name;
  return isSameFood && Math.round(one.grams) === Math.round(other.grams);
}

// By user. Memory is the truth, so that a full disk does not stop an edit.
const unsettled = new Map<string, ConfirmedMealEdit | null>();

/** As far as this run of the app has read or written it. */
export const knownUnsettledEdit = (userId: string) => unsettled.get(userId) ?? null;

export async function loadUnsettledEdit(userId: string): Promise<ConfirmedMealEdit | null> {
  if (!unsettled.has(userId)) {
    const stored = await keyValueStore.get(storageKey(KEY_PREFIX, userId)).catch(() => null);
    if (stored) unsettled.set(userId, readNote(userId, parseJson(stored)));
  }
  return knownUnsettledEdit(userId);
}

export async function noteUnsettledEdit(userId: string, edit: ConfirmedMealEdit | null) {
  unsettled.set(userId, edit);
  const key = storageKey(KEY_PREFIX, userId);
  const written = edit
    ? keyValueStore.set(key, JSON.stringify({ schema_version: SCHEMA_VERSION, ...edit }))
    : keyValueStore.remove(key);
  await written.catch((error: unknown) =>
    log.warn('A meal edit is noted in memory only', errorFields(error)),
  );
}

function readNote(userId: string, stored: unknown): ConfirmedMealEdit | null {
  const edit = readMealEdit(stored);
  return readRecord(stored).schema_version === SCHEMA_VERSION && edit.meal.userId === userId ? edit : null;
}

/** Of an edit that has been stored. */
function readMealEdit(stored: unknown): ConfirmedMealEdit {
  const { meal, knownIds, remove, add, isUneaten, stage } = readRecord(stored);
  const { userId, ymd, slot, isRation } = readRecord(meal);
  return {
    meal: { userId: readText(userId), ymd: readText(ymd), slot: readText(slot), isRation: isRation === true },
    knownIds: readList(knownIds).map(readText),
    remove: isRecord(remove)
      ? { id: readText(remove.id), helping: readNotedHelping(remove.helping) }
      : undefined,
    add: isRecord(add) ? readNotedHelping(add) : undefined,
    isUneaten: isUneaten === true,
    stage: stage === 'unsent' || stage === 'failed' ? stage : undefined,
  };
}

/** The ration builder's helpings also carry micronutrients. */
function readNotedHelping(value: unknown): Helping {
  return {
    ...readHelping(value),
    per100_override: normalizeNutritionPer100(readRecord(value).per100_override),
  };
}

export function readHelping(value: unknown): Helping {
  const { food_id, name, variant_id, grams, source, note, per100_override } = readRecord(value);
  return {
    food_id: readText(food_id) || null,
    name: readText(name),
    variant_id: readText(variant_id) || null,
    grams: readLenientNumber(grams) ?? 0,
    source: readText(source) || 'plan_day_fact_edit',
    note: readText(note) || null,
    per100_override: macrosBy((macro) => readLenientNumber(readRecord(per100_override)[macro]) ?? 0),
  };
}
