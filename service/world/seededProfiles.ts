/*
 * Turns short records about made-up people into full profiles. A record holds only what sets one
 * person apart, and `profileOf` merges it over fixed defaults for everything else. `seededProfile`
 * is the way in by account name: the guest yields null, and any other name gets a newly built
 * profile on each call, so the table itself stays constant.
 */
import type { AccountName } from './member';
import type { Profile } from './profile';

type Person = Pick<Profile, 'basic' | 'measurements'> & {
  /**
   * Given keys win over the defaults in `profileOf`. Leave a key out to keep its default: one that
   * is present with the value undefined would still overwrite it.
   */
  goal: Partial<Profile['goal']>;
  allergies?: string[];
};

/**
 * The key type makes the compiler demand an entry for each account name except the guest, which is
 * why `seededProfile` can index the table without a check once the guest is ruled out.
 */
const PEOPLE: Record<Exclude<AccountName, 'guest'>, Person> = {
  solo: {
    basic: { name: 'Алексей', gender: 'М', age: 34, height: 180, weight: 82 },
    goal: { goal: 'Рекомпозиция тела', experience: 'Средний (3–5 лет)' },
    measurements: { waist: 88, hips: 100, chest: 104, neck: 39, biceps: 36 },
  },
  ward: {
    basic: { name: 'Марина', gender: 'Ж', age: 29, height: 167, weight: 68 },
    goal: { goal: 'Похудение', experience: 'Новичок (1–2 года)' },
    measurements: { waist: 77, hips: 102, chest: 93, neck: 33, biceps: 29 },
  },
  /** Has a trainer as well, but allows nothing. */
  ward2: {
    basic: { name: 'Кирилл', gender: 'М', age: 24, height: 185, weight: 71 },
    goal: { goal: 'Набор массы', experience: 'Опыта нет' },
    measurements: { waist: 78, hips: 95, chest: 96, neck: 37, biceps: 31 },
  },
  trainer: {
    basic: { name: 'Дмитрий', gender: 'М', age: 38, height: 183, weight: 88 },
    goal: { goal: 'Набор массы', experience: 'Опытный (5+ лет)', training_days_pref: '0,2,3,5' },
    measurements: { waist: 85, hips: 102, chest: 112, neck: 41, biceps: 41 },
  },
  family: {
    basic: { name: 'Ольга', gender: 'Ж', age: 41, height: 165, weight: 64 },
    goal: { goal: 'Поддержание', experience: 'Новичок (1–2 года)', equipment: 'home_basic' },
    measurements: { waist: 74, hips: 99, chest: 91, neck: 32, biceps: 28 },
    // Each of the two avoids something that the other eats, so both have stand-ins in the family's meals.
    allergies: ['орехи'],
  },
  family2: {
    basic: { name: 'Сергей', gender: 'М', age: 43, height: 178, weight: 91 },
    goal: { goal: 'Похудение', experience: 'Опыта нет', equipment: 'none' },
    measurements: { waist: 101, hips: 106, chest: 108, neck: 42, biceps: 35 },
    allergies: ['рыба', 'морепродукты'],
  },
};

/**
 * For example, the trainer's '0,2,3,5' replaces the default '0,2,4', while their equipment stays
 * 'gym_basic' because the record names none.
 */
export function profileOf({ basic, goal, measurements, allergies = [] }: Person): Profile {
  // The nested objects and the allergy array are copied, so that a change to a returned profile
  // does not reach `PEOPLE` and the next profile built from it.
  return {
    basic: { ...basic },
    goal: {
      goal: null,
      experience: null,
      returning: 'none',
      activity: null,
      equipment: 'gym_basic',
      training_days_pref: '0,2,4',
      ...goal,
    },
    dietary: {
      lactoseFree: false,
      glutenFree: false,
      noPork: false,
      halal: false,
      kosher: false,
      vegetarian: false,
      allergies: [...allergies],
    },
    nutrition_preferences: { meals_per_day: 4, eating_window: null },
    measurements: { ...measurements },
    consent: { allowRawPhotos: false, allowDatasetUse: false },
  };
}

/** The guest has signed in but filled nothing in yet. */
export const seededProfile = (name: AccountName) => (name === 'guest' ? null : profileOf(PEOPLE[name]));
