import { adaptLegacyPatchToV2, migrateToV2 } from './legacyProfile';
import { getPlanBaselineMeasurementStatus } from './planBaseline';
import {
  BODY_MEASUREMENT_KEYS,
  deepMerge,
  hasMeaningfulProfileData,
  normalizeProfile,
} from './profileRecord';

test('a flat old profile is sorted into sections, with its numbers brought within bounds', () => {
  const profile = migrateToV2({
    ...{ user_id: '42', name: ' Анна ', gender: 'Ж', age: 12, height: 250, weight: '61' },
    ...{ goal: 'Похудение', training: { returning: '2_4w' }, equipment: 'gym_basic' },
    ...{ halal: 1, allergies: 'орехи', meal_count: 3, waist: 0, neck: 95, allowRawPhotos: 'да' },
    ...{ createdAt: '2020-01-01T00:00:00.000Z', plan_baseline_state: { locked: true } },
  });

  expect(profile.basic).toEqual({
    user_id: '42',
    name: 'Анна',
    gender: 'Ж',
    age: 13,
    height: 230,
    weight: 61,
  });
  expect(profile.goal).toEqual({ goal: 'Похудение', returning: '2_4w' });
  expect(profile.measurements).toEqual({ neck: 80 });
  expect(profile).toMatchObject({
    dietary: { halal: true, kosher: false, allergies: [] },
    nutrition_preferences: { meals_per_day: 3, eating_window: null },
    consent: { allowRawPhotos: true, allowDatasetUse: false },
    meta: { createdAt: '2020-01-01T00:00:00.000Z' },
  });
  expect(profile.plan_baseline_state).toBeUndefined();
});

test('an old profile with sections falls back on its flat fields, except for restrictions', () => {
  const profile = migrateToV2({
    ...{ basic: { gender: 'M', age: 30, height: null }, age: 50, height: 170 },
    ...{ dietary: { kosher: true, meal_count: 5 }, halal: true },
    ...{ bodyMeasurements: { waist: 70 }, hips: 95, nutrition: { eating_window: '10-18' } },
  });

  expect(profile.basic).toEqual({ age: 30, height: 170 });
  expect(profile.measurements).toEqual({ waist: 70, hips: 95 });
  expect(profile.dietary).toMatchObject({ kosher: true, halal: false });
  expect(profile.nutrition_preferences).toEqual({ meals_per_day: 5, eating_window: '10-18' });
});

test('a current profile keeps its values as they are, and the fields the app does not know', () => {
  const given = { basic: { weight: '82,5', age: 5 }, contact: { city: 'Тверь' } };
  expect(normalizeProfile(given)).toMatchObject(given);
});

test.each([
  [6, 5],
  [3.5, 4],
  [' 3 ', 3],
  [null, 2],
  ['', 2],
  ['2,5', 4],
  [undefined, 4],
])('%j meals a day reads as %d', (given, meals) => {
  const profile = normalizeProfile({ nutrition_preferences: { meals_per_day: given } });
  expect(profile.nutrition_preferences.meals_per_day).toBe(meals);
});

test.each([
  [{ training_returning: '1_3m', returning: 'none' }, { goal: { returning: '1_3m' } }],
  [{ goal: 'Похудение', meta: {}, other: 1 }, { goal: { goal: 'Похудение' } }],
  [{ goal: { equipment: 'none' }, activity: 'low' }, { goal: { equipment: 'none', activity: 'low' } }],
  [
    { basic: { age: 30, weight: 70 }, name: ' Анна ', age: null },
    { basic: { age: 30, weight: 70, name: 'Анна' } },
  ],
  [{ halal: 0, allergies: 'орехи' }, { dietary: { halal: false, allergies: [] } }],
  [
    { meal_count: 9, eating_window: ' ' },
    { nutrition_preferences: { meals_per_day: 5, eating_window: null } },
  ],
  [
    { waist: '70', allowDatasetUse: 1 },
    { measurements: { waist: '70' }, consent: { allowDatasetUse: true } },
  ],
])('the flat patch %j changes %j and nothing else', (patch, sections) => {
  expect(adaptLegacyPatchToV2(patch)).toStrictEqual({ version: 2, ...sections });
});

test('in a merge null erases nothing, while an empty list and false do replace', () => {
  const base = {
    goal: { equipment: 'gym_basic' },
    dietary: { halal: true, kosher: true, allergies: ['рыба'] },
  };
  expect(deepMerge(base, { goal: { equipment: null }, dietary: { kosher: false, allergies: [] } })).toEqual({
    goal: { equipment: 'gym_basic' },
    dietary: { halal: true, kosher: false, allergies: [] },
  });
  expect(base.dietary.kosher).toBe(true);
});

test.each([
  [{ basic: { user_id: '42', name: ' ', age: null, weight: '' } }, false],
  [{ measurements: { biceps: 35 }, nutrition_preferences: { meals_per_day: 3 } }, false],
  [{ basic: { age: 0 } }, true],
  [{ goal: { training_days_pref: '0' } }, true],
  [{ dietary: { allergies: ['рыба'] } }, true],
  [{ dietary: { noPork: true } }, true],
  [{ consent: { allowDatasetUse: true } }, true],
])('whether %j is worth keeping: %s', (given, meaningful) => {
  expect(hasMeaningfulProfileData(normalizeProfile(given))).toBe(meaningful);
});

describe('the plan baseline', () => {
  const allFive = { waist: 80, hips: 100, chest: 95, neck: 38, biceps: 33 };
  const statusWith = (state?: object) =>
    getPlanBaselineMeasurementStatus(
      normalizeProfile({ measurements: { waist: 75, hips: 98 }, plan_baseline_state: state }),
    );

  test('freezes only the measurements it holds', () => {
    expect(statusWith({ locked: true, baseline: { measurements: { waist: 80, hips: 0 } } })).toEqual({
      planLocked: true,
      complete: false,
      missing: ['hips', 'chest', 'neck', 'biceps'],
      lockedFields: { waist: true, hips: false, chest: false, neck: false, biceps: false },
      values: { waist: 80, hips: 98 },
    });
  });

  test.each([
    [undefined, false, BODY_MEASUREMENT_KEYS],
    [{ locked: false, baseline: { measurements: allFive } }, false, []],
    [{ locked: true, baseline: { measurements: allFive } }, true, []],
    [{ locked: true, measurements_complete: false, baseline: { measurements: allFive } }, false, []],
    [{ locked: true, measurements_complete: true }, true, []],
  ])('%j is complete: %s', (state, complete, missing) => {
    expect(statusWith(state)).toMatchObject({ complete, missing });
  });
});
