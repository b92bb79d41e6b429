/*
 * Drives a day from createNutritionDay against a test service that counts requests and can fail or
 * alter its answers. Each loading test opens the day through open(), which starts it and lets the
 * timers run, and then reads its state with get(). A snapshot handed over beforehand decides
 * whether opening needs a request. The tables at the end need no service or clock: they pin the
 * wording and rounding of the day's figures.
 */
import { addNutritionLogItem, confirmNutritionMeal, getNutritionDayLog } from '@/lib/nutrition/dayLogClient';
import { pieOn, TODAY } from '@/lib/nutrition/foodLog.fixture';
import { getHeldDayLog } from '@/lib/nutrition/heldDayLogs';
import { publishNutritionDaySnapshot } from '@/lib/nutrition/nutritionDaySnapshot';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { createNutritionDay } from './createNutritionDay';
import {
  contributionsOf,
  macroStateText,
  nutrientLinesOf,
  nutrientStateText,
  nutrientSummariesOf,
} from './dayFigures';

const LOG = 'GET /nutrition/log/day';
/**
 * Differ from the 1800 kcal of handOver(), so a test can tell whether the targets came from the
 * link or from the snapshot.
 */
const ROUTE_TARGETS = { kcal: 2000, protein: 150, fat: 60, carbs: 200 };

describe('loading', () => {
  let service: TestService;
  // Does nothing until open() replaces it, so afterEach can call it even if a test fails before
  // opening a day.
  let stop = () => {};

  // The clock is fake, so a real wait would never end; the async form also lets promises run
  // between timers.
  const settle = () => jest.advanceTimersByTimeAsync(1000);
  // Needs a held log, so the tests read the day first.
  const handOver = () =>
    publishNutritionDaySnapshot({
      userId: 'usr_solo',
      ymd: TODAY,
      log: getHeldDayLog('usr_solo', TODAY)!,
      macroTargets: { kcal: 1800 },
    });

  async function open(userId = 'usr_solo') {
    const day = createNutritionDay(userId, TODAY, ROUTE_TARGETS);
    stop = day.start();
    await settle();
    return day;
  }

  beforeEach(async () => {
    jest.useFakeTimers({ now: new Date(`${TODAY}T12:00:00`) });
    service = startService();
    await signOut();
    await signIn(service);
  });
  afterEach(() => stop());

  // The first request is the test's own read, so a count of 1 after opening means that opening
  // sent none.
  test('a day from Today costs no request; a pull sends one, and its failure is told beside the day', async () => {
    await getNutritionDayLog('usr_solo', TODAY);
    handOver();
    const day = await open();
    expect(service.requests(LOG)).toHaveLength(1);

    service.fault(LOG, { status: 404 });
    await day.load(true);
    expect(service.requests(LOG)).toHaveLength(2);
    expect(day.get()).toMatchObject({ refresh: 'failed', snapshot: { macroTargets: { kcal: 1800 } } });
    await day.load(true);
    expect(day.get()).toMatchObject({ refresh: 'idle' });
  });

  test('a day that has lost its nutrient summaries to a confirmation is read again', async () => {
    await getNutritionDayLog('usr_solo', TODAY);
    await addNutritionLogItem(pieOn(TODAY));
    await confirmNutritionMeal({
      user_id: 'usr_solo',
      ymd: TODAY,
      list_scope: 'ration_builder',
      meal_slot: 'lunch',
    });
    // Handed over after the confirmation, so the snapshot carries the log as the confirmation left
    // it.
    handOver();
    const state = (await open()).get();
    expect(nutrientSummariesOf(state.kind === 'ready' ? state.snapshot.log : undefined)).toHaveLength(6);
  });

  test("an answer for another day is a failure, which a pull mends with the link's targets", async () => {
    // Only one answer is altered, so the pull below gets a true one.
    service.tamper(LOG, (log) => ({ ...log, ymd: '2025-01-01' }), { times: 1 });
    const day = await open();
    expect(day.get()).toMatchObject({ kind: 'failed', text: expect.stringContaining('Потяни экран вниз') });
    await day.load(true);
    expect(day.get()).toMatchObject({ kind: 'ready', snapshot: { macroTargets: ROUTE_TARGETS } });
  });

  test('the day goes with its member, and is not asked for with the next one', async () => {
    const day = await open();
    await signIn(service, 'ward');
    await settle();
    // Even a forced load sends nothing here: the one request counted below is from the opening.
    await day.load(true);
    expect(day.get()).toEqual({ kind: 'failed', text: 'Открой разбор заново из экрана «Сегодня».' });
    expect(service.requests(LOG)).toHaveLength(1);
  });
});

// Both ends of the 10% band belong to it: 90 and 110 of 100 are within, 89.5 still has 10.5 to go,
// and 111 is over by 11%.
test.each([
  [50, 0, 'цель не задана'],
  [89.5, 100, 'осталось 10,5'],
  [90, 100, 'в пределах нормы ±10%'],
  [110, 100, 'в пределах нормы ±10%'],
  [111, 100, 'выше цели на 11%'],
])('%p of %p is "%s"', (current, target, text) => expect(macroStateText(current, target)).toBe(text));

// A missing total counts as 0, so all 50 is left, but a null percent with a known ratio of 0 means
// no data. Of 50, 42.54 leaves 7.46, shown as 7. A ratio of 0.42 gives 42 and a null one gives 0,
// while 0.999 or no ratio gives null.
test.each([
  [{ nutrient_id: 'sugar_g', unit: 'г', total: 50.5 }, 'выше ориентира на 0,5 г', null],
  [{ nutrient_id: 'sugar_g', unit: 'г', total: 50, known_ratio: 0.42 }, 'в пределах ориентира', 42],
  [{ nutrient_id: 'fiber_g', unit: 'г', total: 80, known_ratio: null }, 'дневной ориентир закрыт', 0],
  [{ nutrient_id: 'iron_mg', unit: 'мг', total: 42.54, known_ratio: 0.999 }, 'осталось 7 мг', null],
  [{ nutrient_id: 'iron_mg', unit: 'мг' }, 'осталось 50 мг', null],
  [{ nutrient_id: 'iron_mg', total: 3, percent: null, known_ratio: 0 }, 'нет данных по составу', null],
])('%j against 50 is "%s"', (summary, text, knownPercent) => {
  // The zinc entry has no target and must yield no line, as just one is expected.
  const lines = nutrientLinesOf([{ nutrient_id: 'zinc_mg' }, { target: 50, ...summary }]);
  expect(lines.map((line) => [nutrientStateText(line), line.knownPercent])).toEqual([[text, knownPercent]]);
});

// 3 g per 100 g in 250 g is 7.5 g, a quarter of the 30 g norm. Calcium comes to 25.25, shown as
// 25, and has no line to take a share of.
test('a food contributes what it is known to hold, as a share where the day has a norm', () => {
  const lines = nutrientLinesOf([{ nutrient_id: 'fiber_g', unit: 'г', target: 30 }]);
  const item = { total_grams: 250, per100: { fiber_g: 3, calcium_mg: 10.1 } };
  expect(contributionsOf(item, lines).map(({ text }) => text)).toEqual(['7,5 г · 25% нормы', '25 мг']);
});
