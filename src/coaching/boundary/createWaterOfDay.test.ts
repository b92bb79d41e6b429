/*
 * Runs the water store against the in-memory disk, to show when a press counts, in what order
 * totals are written and what a refused write leaves behind.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { createWaterOfDay } from './createWaterOfDay';

const DAY = '2026-03-11';
const KEY = `velmo_water_ml_by_ymd:${DAY}`;

test('quick presses add up, in order, and a failed one says so', async () => {
  disk.entries.set(KEY, '1000');
  const water = createWaterOfDay(DAY);
  // Dropped, since the total hasn't been read yet.
  await water.add(250);
  expect(water.get().ml).toBeNull();

  await water.read();
  await Promise.all([water.add(250), water.add(250), water.add(250)]);
  expect([water.get().ml, disk.entries.get(KEY)]).toEqual([1750, '1750']);

  disk.before = ({ kind }) => (kind === 'set' ? Promise.reject(new Error('disk is full')) : undefined);
  await water.add(-250);
  // 1750 - 250 = 1500 stays in the store, though the disk refused it.
  expect(water.get()).toEqual({ ml: 1500, message: 'Вода не сохранена. Повторите отметку.' });
});
