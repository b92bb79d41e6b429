import { clock } from '../clock';
import { clamp } from '../numbers';
import { isRecord, readList, readRecord, readText, type JsonRecord } from '../read';

export const BODY_MEASUREMENT_KEYS = ['waist', 'hips', 'chest', 'neck', 'biceps'] as const;
export const BODY_KEYS = ['name', 'gender', 'age', 'height', 'weight'] as const;
export const GOAL_KEYS = [
  'goal',
  'experience',
  'returning',
  'activity',
  'equipment',
  'training_days_pref',
] as const;
export const DIETARY_FLAGS = [
  'lactoseFree',
  'glutenFree',
  'noPork',
  'halal',
  'kosher',
  'vegetarian',
] as const;
export const CONSENT_FLAGS = ['allowRawPhotos', 'allowDatasetUse'] as const;

/** What a newcomer is told wherever a plan is needed. */
export const NO_WEIGHT_TEXT = 'В профиле не найден корректный вес.';

export type BodyMeasurementKey = (typeof BODY_MEASUREMENT_KEYS)[number];

/** Kept as it was saved or received, so it may be a text such as "82,5". Read it before calculating. */
type ProfileNumber = number | string | null;

export interface ProfileV2 {
  version: 2;
  basic: {
    /** The owner: the member's user id, or a guest's device id. */
    user_id?: string;
    name?: string | null;
    /** "М" or "Ж", in Cyrillic. */
    gender?: string | null;
    age?: ProfileNumber;
    /** In cm. */
    height?: ProfileNumber;
    /** In kg. */
    weight?: ProfileNumber;
  };
  goal: Partial<Record<(typeof GOAL_KEYS)[number], string | null>>;
  dietary: Record<(typeof DIETARY_FLAGS)[number], boolean> & { allergies: string[] };
  nutrition_preferences: { meals_per_day: number; eating_window: string | null };
  /** In cm. */
  measurements: Partial<Record<BodyMeasurementKey, ProfileNumber>>;
  consent: Record<(typeof CONSENT_FLAGS)[number], boolean>;
  meta: { createdAt: string; updatedAt: string };
  /** The service's record of the measurements at the start of the current plan. */
  plan_baseline_state?: unknown;
  /** On the device only: the member who signed out and left these answers behind. */
  detached_from?: string;
  /** The service may add fields; they are carried along for the screens that know them. */
  [field: string]: unknown;
}

/** A record with the given keys, each with its value. */
export function recordOf<Key extends string, Value>(keys: readonly Key[], valueOf: (key: Key) => Value) {
  return Object.fromEntries(keys.map((key) => [key, valueOf(key)])) as Record<Key, Value>;
}

/** Null and blank text read as 0, a decimal comma as no number. */
function numericReading(value: unknown): number | undefined {
  const isScalar = value === null || ['number', 'string', 'boolean'].includes(typeof value);
  return isScalar && Number.isFinite(Number(value)) ? Number(value) : undefined;
}

export function toNum(value: unknown): number | undefined {
  return value === null || value === '' ? undefined : numericReading(value);
}

export function normalizeMealsPerDay(value: unknown, fallback = 4): number {
  const count = numericReading(value);
  return count === undefined ? fallback : Math.round(clamp(count, 2, 5));
}

export function profileOwner(profile: ProfileV2): string {
  return readText(profile.basic.user_id);
}

/** Whose answers they are. It differs from the owner while a member's profile serves as the guest's. */
export function profileAuthor(profile: ProfileV2): string {
  return readText(profile.detached_from) || profileOwner(profile);
}

/** The profile as this user's own, whoever left it behind. */
export function claimedBy({ detached_from: _former, ...profile }: ProfileV2, userId: string): ProfileV2 {
  return withUserId(profile, userId);
}

export function defaultProfileV2(): ProfileV2 {
  return normalizeProfile({});
}

/** Fills in what is missing. Apart from the meal preferences, values are neither converted nor bounded. */
export function normalizeProfile(profile: unknown): ProfileV2 {
  const given = readRecord(profile);
  const dietary = readRecord(given.dietary);
  const nutrition = readRecord(given.nutrition_preferences);
  return {
    ...given,
    version: 2,
    basic: { ...readRecord(given.basic) },
    goal: { ...readRecord(given.goal) },
    dietary: {
      ...recordOf(DIETARY_FLAGS, () => false),
      ...dietary,
      allergies: readList(dietary.allergies).filter((allergy) => typeof allergy === 'string'),
    },
    nutrition_preferences: {
      ...nutrition,
      meals_per_day: normalizeMealsPerDay(nutrition.meals_per_day),
      eating_window: typeof nutrition.eating_window === 'string' ? nutrition.eating_window : null,
    },
    measurements: { ...readRecord(given.measurements) },
    consent: { ...recordOf(CONSENT_FLAGS, () => false), ...readRecord(given.consent) },
    meta: touchedMeta(readRecord(given.meta).createdAt),
  };
}

export function withUserId(profile: ProfileV2, userId: string): ProfileV2 {
  return {
    ...profile,
    basic: { ...profile.basic, user_id: userId },
    meta: touchedMeta(profile.meta.createdAt),
  };
}

function touchedMeta(createdAt: unknown): ProfileV2['meta'] {
  const now = clock.nowIso();
  return { createdAt: typeof createdAt === 'string' && createdAt ? createdAt : now, updatedAt: now };
}

/** Records merge, everything else replaces; null and absent values of the patch erase nothing. */
export function deepMerge(base: JsonRecord, patch: JsonRecord): JsonRecord {
  const merged = { ...base };
  for (const [key, value] of Object.entries(patch)) {
    if (value === null || value === undefined) continue;
    const held = base[key];
    merged[key] = isRecord(value) && isRecord(held) ? deepMerge(held, value) : value;
  }
  return merged;
}

/** Whether the member has entered anything that is worth keeping or sending. */
export function hasMeaningfulProfileData(profile: ProfileV2 | null | undefined): boolean {
  if (!profile) return false;
  const { basic, goal, dietary, measurements, consent } = profile;
  const { waist, hips, chest, neck } = measurements;
  return (
    [basic.name, basic.gender, ...GOAL_KEYS.map((key) => goal[key])].some(readText) ||
    [basic.age, basic.height, basic.weight, waist, hips, chest, neck].some(
      (value) => toNum(value) !== undefined,
    ) ||
    dietary.allergies.length > 0 ||
    DIETARY_FLAGS.some((flag) => dietary[flag]) ||
    CONSENT_FLAGS.some((flag) => consent[flag])
  );
}
