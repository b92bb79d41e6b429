/*
 * Checks the daily water log against an in-memory disk, and the daily water target for various
 * bodies, goals and workouts. Amounts are kept per date as text, in whole millilitres between 0
 * and 8000. The target cases need no storage.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { addWaterMlForDay, calcWaterTargetMl, getWaterMlForDay, setWaterMlForDay } from './waterLog';

const DAY = '2025-03-07';
const KEY = `velmo_water_ml_by_ymd:${DAY}`;

// A time of day is dropped from the key, and neither the empty day nor reading another date leaves
// an entry behind.
test('glasses add up within their day and stay between empty and eight litres', async () => {
  expect(await addWaterMlForDay(`${DAY}T10:00:00`, 100)).toBe(100);
  expect(await addWaterMlForDay(DAY, 250)).toBe(350);
  expect(await getWaterMlForDay('2025-03-08')).toBe(0);
  expect(await addWaterMlForDay(DAY, -500)).toBe(0);
  expect(await addWaterMlForDay(DAY, 9000)).toBe(8000);
  expect(await addWaterMlForDay('', 250)).toBe(0);
  expect([...disk.entries]).toEqual([[KEY, '8000']]);
});

// The raw amount is written straight to the disk to prove that reading corrects it as well.
test.each([
  [12.5, 13],
  [-100, 0],
  [NaN, 0],
])('an amount of %d counts as %d, whether it is set or found on the disk', async (amount, counted) => {
  expect(await setWaterMlForDay(DAY, amount)).toBe(counted);
  disk.entries.set(KEY, String(amount));
  expect(await getWaterMlForDay(DAY)).toBe(counted);
});

test('a glass that could not be stored is not reported as stored', async () => {
  disk.before = ({ kind }) => (kind === 'set' ? Promise.reject(new Error('disk is full')) : undefined);
  await expect(addWaterMlForDay(DAY, 250)).rejects.toThrow('disk is full');
});

// With no usable weight the base is 2000; a goal that names both a cut and a gain gets the cut's
// 100 more, not the gain's 150.
test.each([
  [{ basic: { weight: 80 } }, 1900],
  [{ basic: { weight: '82,5' }, goal: { goal: 'Сушка' } }, 2100],
  [{ weight: 130 }, 3000],
  [{ weight: 55 }, 1600],
  [{ weight: -1, goal: 'набор массы' }, 2150],
  [{ goal: 'cut, then gain' }, 2100],
  [null, 2000],
])('the target of %j on a day of rest is %d ml', (profile, targetMl) => {
  expect(calcWaterTargetMl(profile)).toBe(targetMl);
});

// For cardio, 40 minutes earn 300 and 39 earn 200, even in a heavy style.
test.each([
  [{ kind: 'strength', minutes: 60 }, 300],
  [{ kind: 'Strength', minutes: 35, style: 'light', is_light: true }, 150],
  [{ kind: 'strength', style: 'heavy', is_light: true }, 200],
  [{ kind: 'cardio', minutes: 40 }, 300],
  [{ kind: 'cardio', minutes: 39, style: 'heavy' }, 200],
  [{ kind: 'recovery' }, 50],
  [{ kind: 'walk', minutes: 90 }, 0],
])('the workout %j adds %d ml', (workout, extraMl) => {
  expect(calcWaterTargetMl({}, workout)).toBe(2000 + extraMl);
});
