/*
 * Checks that the marker grows with every change of one run, and what survives a restart.
 * `relaunch` loads the module anew, so its memory starts at 0 while the disk keeps its entries.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { restartApp } from '@testing/restartApp';

const NOW = Date.parse('2026-03-11T10:00:00Z');
const KEY = 'dorvak.familyWeekPlan.invalidateAt';

async function relaunch() {
  restartApp();
  const marker = await import('./familyWeekInvalidation');
  return { raise: marker.invalidateFamilyWeekPlan, read: marker.getFamilyWeekPlanInvalidationMarker };
}

beforeEach(() => void jest.useFakeTimers({ now: NOW }));

test('every change raises the marker, within one millisecond and with the clock set back', async () => {
  const { raise, read } = await relaunch();
  expect(await read()).toBe(0);
  expect(await Promise.all([raise(), raise()])).toEqual([NOW, NOW + 1]);

  jest.setSystemTime(NOW - 5000);
  // The clock gives NOW - 5000, so the last marker plus one wins: NOW + 1 + 1.
  expect(await raise()).toBe(NOW + 2);
  expect(await (await relaunch()).read()).toBe(NOW + 2);
});

test('after a restart a change starts from the clock, unless the stored marker was read first', async () => {
  disk.entries.set(KEY, String(NOW + 100));
  const app = await relaunch();
  await app.read();
  // The read took NOW + 100 into memory, so the change gives NOW + 101; the next run changes
  // without reading and starts from the clock.
  expect(await app.raise()).toBe(NOW + 101);
  expect(await (await relaunch()).raise()).toBe(NOW);
});

test('the marker lives on in memory when the disk holds nonsense or fails', async () => {
  const { raise, read } = await relaunch();
  disk.entries.set(KEY, 'soon');
  expect(await read()).toBe(0);

  // Reads and writes both fail from here on.
  disk.before = () => Promise.reject(new Error('I/O error'));
  expect(await raise()).toBe(NOW);
  expect(await read()).toBe(NOW);
});
