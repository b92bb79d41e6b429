/*
 * Pins down which field blocks a save, how old spellings are read into the form, and which edits
 * count as a change. The cases start from one form that passes the checks and override a few
 * fields, so a failure points at the override.
 */
import { normalizeProfile } from '@/lib/profile/profileRecord';
import { findFault } from './findFault';
import { emptyForm, type FormChanges, formOfProfile, profileFormFingerprint } from './profileForm';

const VALID = {
  ...emptyForm(),
  name: 'Иванова Анна',
  phone: '+7 900 123-45-67',
  birthDate: '12.03.1990',
  gender: 'Ж',
  height: '168',
  weight: '64,5',
};

// Rows with two faults fix the order of the checks: a blank name is reported ahead of a missing
// gender.
test.each<[FormChanges, string | undefined]>([
  [{}, undefined],
  [{ name: ' ', gender: '' }, 'name'],
  [{ gender: '', trainingDaysPref: [1] }, 'gender'],
  [{ trainingDaysPref: [1, 3], birthDate: '' }, 'trainingDaysPref'],
  [{ birthDate: '31.02.2000' }, 'birthDate'],
  [{ birthDate: '10.03.2009' }, undefined],
  [{ birthDate: '11.03.2009' }, 'birthDate'],
  [{ height: '178,5' }, 'height'],
  [{ height: '230', weight: '35' }, undefined],
  [{ weight: '250,1', phone: '+7' }, 'weight'],
  [{ phone: '+7 900 123-45-6' }, 'phone'],
])('with %j a save stops at %s', (changes, field) => {
  // Ages are counted from 10 March 2025, so 10.03.2009 is exactly 16 and 11.03.2009 is one day
  // short.
  jest.useFakeTimers({ now: new Date(2025, 2, 10, 12) });
  expect(findFault({ ...VALID, ...changes })?.field).toBe(field);
});

test('the spellings of older profiles are understood', () => {
  const goal = { returning: '2–4 недели назад', equipment: 'gym', training_days_pref: '3,1,3,7,0' };
  // The second 3 and the out-of-range 7 drop out, and age 0 becomes an empty text.
  expect(formOfProfile(normalizeProfile({ goal, basic: { age: 0 } }))).toMatchObject({
    returning: '2_4w',
    equipmentMode: 'gym_basic',
    trainingDaysPref: [0, 1, 3],
    age: '',
  });
});

test('a comma or another order of allergies is no change', () => {
  const fingerprint = (changes: FormChanges) => profileFormFingerprint({ ...VALID, ...changes });
  const stored = fingerprint({ weight: '64.5', allergies: ['Орехи', 'Яйца'] });
  expect(fingerprint({ allergies: ['Яйца', 'Орехи', 'Яйца'] })).toBe(stored);
  expect(fingerprint({ allergies: ['Яйца'] })).not.toBe(stored);
});
