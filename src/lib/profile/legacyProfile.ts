/*
 * Brings profile data of older shapes into the sectioned version 2 form, along two paths. Stored
 * profiles pass through `upgradeStoredProfile`, which ends in `normalizeProfile` and yields a
 * whole profile. Patches pass through `adaptLegacyPatchToV2`, which yields only the sections that
 * the patch touches, so that absent fields are not mistaken for cleared ones.
 */
import { clamp } from '../numbers';
import { isPresent, isRecord, readList, readRecord, readText, type JsonRecord } from '../read';
import {
  BODY_KEYS,
  BODY_MEASUREMENT_KEYS,
  CONSENT_FLAGS,
  DIETARY_FLAGS,
  normalizeMealsPerDay,
  normalizeProfile,
  recordOf,
  toNum,
  type ProfileV2,
} from './profileRecord';

/** Older profiles were saved unchecked, so their numbers are brought within what a body can be. */
const BOUNDS = {
  age: [13, 80],
  height: [120, 230],
  weight: [35, 250],
  waist: [40, 200],
  hips: [40, 220],
  chest: [50, 220],
  neck: [20, 80],
  biceps: [15, 80],
} as const;

/**
 * Lets a section be spread over flat fields without its blank values hiding filled ones.
 */
function presentFields(record: JsonRecord): JsonRecord {
  return Object.fromEntries(Object.entries(record).filter(([, value]) => isPresent(value)));
}

/** A stored profile of any age as a current one. */
export function upgradeStoredProfile(stored: unknown): ProfileV2 {
  // The version number alone is not enough: without a `basic` section the profile is migrated like
  // an old one.
  const isCurrent = isRecord(stored) && stored.version === 2 && isRecord(stored.basic);
  return isCurrent ? normalizeProfile(stored) : migrateToV2(stored);
}

/** Older profiles are flat, or have sections under various names, or some of each. */
export function migrateToV2(stored: unknown): ProfileV2 {
  const flat = readRecord(stored);
  // Takes the first name that holds a record, else the flat profile itself. A plain `goal: 'x'` is
  // no record, so `goal.goal` below then reads that very value.
  const section = (...names: string[]) => names.map((name) => flat[name]).find(isRecord) ?? flat;
  const basic = { ...flat, ...presentFields(section('basic')) };
  const goal = section('goal');
  const dietary = section('dietary');
  const nutrition = section('nutrition_preferences', 'nutrition');
  const measurements = { ...flat, ...presentFields(section('measurements', 'measure', 'bodyMeasurements')) };

  // A name that is not text, or a gender other than the two letters, is left out. For meals, the
  // nutrition section goes before flat fields and those before the dietary section, with
  // `meals_per_day` ahead of `meal_count` in each.
  return normalizeProfile({
    basic: presentFields({
      user_id: basic.user_id,
      name: typeof basic.name === 'string' ? basic.name.trim() : undefined,
      gender: basic.gender === 'М' || basic.gender === 'Ж' ? basic.gender : undefined,
      ...recordOf(['age', 'height', 'weight'] as const, (key) => bounded(basic, key)),
    }),
    goal: presentFields({
      goal: goal.goal,
      experience: goal.experience ?? flat.experience,
      activity: goal.activity ?? flat.activity,
      returning:
        goal.returning ?? flat.returning ?? flat.training_returning ?? readRecord(flat.training).returning,
    }),
    dietary: { ...recordOf(DIETARY_FLAGS, (flag) => Boolean(dietary[flag])), allergies: dietary.allergies },
    nutrition_preferences: {
      meals_per_day: [nutrition, flat, dietary]
        .flatMap((source) => [source.meals_per_day, source.meal_count])
        .find(isPresent),
      eating_window: [nutrition.eating_window, flat.eating_window].find((value) => typeof value === 'string'),
    },
    measurements: presentFields(recordOf(BODY_MEASUREMENT_KEYS, (key) => bounded(measurements, key))),
    consent: recordOf(CONSENT_FLAGS, (flag) => Boolean(section('consent')[flag])),
    meta: section('meta'),
  });
}

/**
 * A weight of 20 becomes 35 and one of 300 becomes 250, but 0 counts as not given and is not
 * raised to the minimum.
 */
function bounded(source: JsonRecord, key: keyof typeof BOUNDS): number | undefined {
  const value = toNum(source[key]);
  const [lowest, highest] = BOUNDS[key];
  return value ? clamp(value, lowest, highest) : undefined;
}

/** Screens may save with flat keys, such as `{ weight: 80 }`; this sorts them into sections. */
export function adaptLegacyPatchToV2(patch: unknown): JsonRecord {
  if (!isRecord(patch)) return {};
  if (patch.version === 2) return patch;

  // Converts only keys that the patch has. Without the filter, `Boolean` would turn each flag left
  // unmentioned into false.
  const take = (keys: readonly string[], convert = (value: unknown) => value) =>
    recordOf(
      keys.filter((key) => isPresent(patch[key])),
      (key) => convert(patch[key]),
    );
  // `goal` may be a plain value or a section. An object is skipped here and merged as a section in
  // the loop below.
  const flatFields = {
    basic: { ...take(['user_id', ...BODY_KEYS]), ...take(['name'], readText) },
    goal: presentFields({
      goal: typeof patch.goal === 'object' ? undefined : patch.goal,
      ...take(['experience', 'activity']),
      returning: patch.training_returning ?? patch.returning,
    }),
    dietary: { ...take(DIETARY_FLAGS, Boolean), ...take(['allergies'], readList) },
    nutrition_preferences: mealPreferencesOf(patch),
    measurements: take(BODY_MEASUREMENT_KEYS),
    consent: take(CONSENT_FLAGS, Boolean),
  };

  const adapted: JsonRecord = { version: 2 };
  for (const [name, fields] of Object.entries(flatFields)) {
    // Flat fields win over the section: `{ experience: 2, goal: { experience: 1, activity: 3 } }`
    // gives a `goal` with experience 2 and activity 3.
    const section = { ...readRecord(patch[name]), ...fields };
    if (Object.keys(section).length > 0) adapted[name] = section;
  }
  return adapted;
}

/**
 * A flat meal count beats the section's: `meal_count: 4` beside a section with `meals_per_day: 3`
 * passes on 4. For the eating window it is the reverse, and the flat one serves only when the
 * section has none.
 */
function mealPreferencesOf(patch: JsonRecord): JsonRecord {
  const section = readRecord(patch.nutrition_preferences);
  const meals =
    patch.meals_per_day ??
    patch.meal_count ??
    patch.nutrition_meals_per_day ??
    section.meals_per_day ??
    section.meal_count;
  const takesFlatWindow = isPresent(patch.eating_window) && !isPresent(section.eating_window);
  return {
    ...(isPresent(meals) && { meals_per_day: normalizeMealsPerDay(meals) }),
    ...(takesFlatWindow && { eating_window: readText(patch.eating_window) || null }),
  };
}
