/*
 * Checks the shared snapshot of a member's day: publishing it, telling its listeners, refusing a
 * log that belongs elsewhere, and refreshing it through a loader the caller passes in. The module
 * is imported anew after each restart, so no snapshot or listener carries over between tests.
 */
import { restartApp } from '@testing/restartApp';

const DAY = { userId: 'anna', ymd: '2025-03-12' };
let bus: typeof import('./nutritionDaySnapshot');

beforeEach(async () => {
  jest.useFakeTimers();
  restartApp();
  bus = await import('./nutritionDaySnapshot');
});

test('a published day reaches its own listeners, with usable targets', () => {
  const [own, other, gone] = [jest.fn(), jest.fn(), jest.fn()];
  bus.subscribeNutritionDaySnapshot('anna', '2025-03-12', own);
  bus.subscribeNutritionDaySnapshot('boris', '2025-03-12', other);
  // Subscribing returns the function that ends it, called here at once, so `gone` must hear
  // nothing.
  bus.subscribeNutritionDaySnapshot('anna', '2025-03-12', gone)();

  // A log date with a time still matches its day. Targets become numbers: '1800' is read as 1800,
  // while -5 and the missing ones become 0.
  bus.publishNutritionDaySnapshot({
    ...DAY,
    log: { ymd: '2025-03-12T08:00' },
    macroTargets: { kcal: '1800', protein: -5 },
  });

  expect([own, other, gone].map(({ mock }) => mock.calls.length)).toEqual([1, 0, 0]);
  expect(bus.getNutritionDaySnapshot(' anna ', '2025-03-12')?.macroTargets).toEqual({
    kcal: 1800,
    protein: 0,
    fat: 0,
    carbs: 0,
  });
});

test.each([
  [{ userId: ' ' }, 'identity_required'],
  [{ ymd: '' }, 'identity_required'],
  [{ log: { user_id: 'boris' } }, 'user_mismatch'],
  [{ log: { ymd: '2025-03-11' } }, 'date_mismatch'],
])('a day with %j is refused', (change, code) => {
  expect(() => bus.publishNutritionDaySnapshot({ ...DAY, log: {}, ...change })).toThrow(
    `nutrition_day_snapshot_${code}`,
  );
  expect(bus.getNutritionDaySnapshot(DAY.userId, DAY.ymd)).toBeNull();
});

test('a day is fresh for a minute, then loaded once for all who ask, and keeps its targets', async () => {
  const held = bus.publishNutritionDaySnapshot({ ...DAY, log: {}, macroTargets: { kcal: 1800 } });
  const load = jest.fn(async () => ({ revision: 2 }));
  // At exactly 60,000 ms the day still counts as fresh and the held object itself comes back; one
  // millisecond more makes it stale.
  jest.advanceTimersByTime(60_000);
  expect(await bus.refreshNutritionDaySnapshot({ ...DAY, load })).toBe(held);

  jest.advanceTimersByTime(1);
  // Both calls start before the load ends, so even the forced one shares it.
  const [loaded] = await Promise.all(
    [false, true].map((force) => bus.refreshNutritionDaySnapshot({ ...DAY, load, force })),
  );
  expect(load).toHaveBeenCalledTimes(1);
  expect(loaded).toMatchObject({ log: { revision: 2 }, macroTargets: { kcal: 1800 } });
});

// `force` is needed because the day was published just now and would otherwise be given back
// without a load.
test('a failed load leaves the held day and does not block the next', async () => {
  const held = bus.publishNutritionDaySnapshot({ ...DAY, log: {} });
  const refresh = (load: () => Promise<{ revision: number }>) =>
    bus.refreshNutritionDaySnapshot({ ...DAY, load, force: true });
  await expect(refresh(() => Promise.reject(new Error('offline')))).rejects.toThrow('offline');
  expect(bus.getNutritionDaySnapshot(DAY.userId, DAY.ymd)).toBe(held);
  expect((await refresh(async () => ({ revision: 2 }))).log).toEqual({ revision: 2 });
});
