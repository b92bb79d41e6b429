/*
 * Runs the state behind the single-day page against a test service, with nothing rendered. openDay
 * signs a member in, opens a day and passes time; the object it gives back adds short ways to read
 * meals, foods and hand-added items out of the current state. A test bends the service's answers
 * before the step that sends the request, then judges by state, by recorded requests or by alerts.
 * Time is taken over before each test, so waiting means calling pass.
 */
import { takeAlerts } from '@testing/alerts';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { pass, takeOverTime } from '@testing/sync/time';
import { type JsonRecord, readRecords } from '@/lib/read';
import { createFormerDay } from './createFormerDay';
import { manualItemsForMeal } from './createManualFoods';
import { readDayAddress } from './formerDayState';

/**
 * Passed after a step, so that the state is read only once the work that step set going has come
 * to rest.
 */
const SETTLED_MS = 5000;
const TODAY = { day: '2' };
/**
 * A place in the order shown, not a slot name. The log calls in the tests pair it with the slot
 * 'lunch'.
 */
const LUNCH = 1;

let service: TestService;

// The variable is set anew here, and openDay and planDays read it when called, so they always
// reach the current test's service.
beforeEach(() => {
  takeOverTime();
  service = startService();
});

/**
 * May be called more than once in a test: each call signs in as `who` and builds a new day, which
 * is how the family test looks at two members in turn. The address goes through readDayAddress, so
 * tests give it as raw text.
 */
async function openDay(who = 'solo', address: JsonRecord = TODAY) {
  await signIn(service, who);
  const day = createFormerDay(readDayAddress(address));
  day.open();
  await pass(SETTLED_MS);
  // Reads the state at each call. A meal kept in a variable before an action stays as it was then.
  const mealAt = (index: number) => day.get().meals[index]!;
  return {
    ...day,
    mealAt,
    foodsAt: (index: number) => mealAt(index).items.map(({ food_id }) => food_id),
    added: (index: number) =>
      manualItemsForMeal(day.get().dayLog, mealAt(index).slot).map(({ name, grams }) => `${name} ${grams}`),
    // The action is already running when it gets here, as the caller's expression started it. Its
    // promise is awaited first, then time is passed for what it left behind. Steps whose answer is
    // being held use `void` and pass() instead, since waiting for them here could stall.
    async do(action: unknown) {
      await Promise.resolve(action);
      await pass(SETTLED_MS);
    },
    // The cast lets any key through the type, so the compiler won't catch a misspelt field name.
    fill(fields: Record<string, string>) {
      for (const [name, text] of Object.entries(fields)) day.actions.setField(name as 'name', text);
    },
  };
}

/** Puts those days in place of the plan's. */
const planDays = (week_plan: object[]) =>
  service.tamper('GET /plan', (plan) => ({ ...plan, week_plan }), { times: 9 });

// The first request asks for week 0, and the dates in its answer choose the second: 6 to 20
// January is 14 days, so week 2. A start after today, or none, gives week 0, and a date that can't
// be read leaves the week out. Only the first answer is changed.
test.each([
  [{ plan_start_ymd: '2025-01-06', server_today_ymd: '2025-01-20' }, '2'],
  [{ plan_start_ymd: '2025-01-20', server_today_ymd: '2025-01-06' }, '0'],
  [{ plan_start_ymd: null }, '0'],
  [{ plan_start_ymd: 'скоро' }, undefined],
])('after an answer with %j the plan is asked for week %s', async (dates, weekIndex) => {
  service.tamper('GET /plan', (plan) => ({ ...plan, ...dates }), { times: 1 });
  await openDay();
  expect(service.requests('GET /plan').map(({ query }) => query.week_index)).toEqual(['0', weekIndex]);
});

// Row one names no week, so 16 = 2 * 7 + 2 takes week 2 from the plan. In row two displayDay wins,
// though it is 0. Row three has no day, so 1 * 7 + 0 = 7. A section opens its own card only;
// without one both are open.
test.each([
  [{ day: '2', section: 'Workout' }, 16, [false, true]],
  [{ day: '-1', displayDay: '0', section: 'nutrition' }, 0, [true, false]],
  [{ week_index: '1', ymd: '2026-03-12T08:00' }, 7, [true, true]],
])('the address %j gives day %i', async (address, dayNumber, open) => {
  const { get } = await openDay('solo', address);
  expect(get()).toMatchObject({ dayNumber, isNutritionOpen: open[0], isTrainingOpen: open[1] });
});

// The lunch box has a name that fits no slot, so it goes behind supper. There its place, 2, gives
// it the slot and with it the title of the afternoon snack.
test('meals stand in the order they are eaten, and one of an unknown name comes last', async () => {
  const named = (...titles: string[]) => ({ meals: titles.map((title) => ({ title })) });
  planDays([named('Ужин', 'Завтрак', 'Обед'), named('Завтрак', 'Ланч-бокс', 'Ужин')]);
  const { get, do: settle, actions } = await openDay('solo', { day: '0' });
  const titles = () => get().meals.map(({ meal, title }) => `${String(meal.title)}: ${title}`);
  expect(titles()).toEqual(['Завтрак: Завтрак', 'Обед: Обед', 'Ужин: Ужин']);
  await settle(actions.setAddress(readDayAddress({ day: '1' })));
  expect(titles()).toEqual(['Завтрак: Завтрак', 'Ужин: Ужин', 'Ланч-бокс: Полдник']);
});

// The refusal is repeated, so asking again doesn't get past it. A 401 becomes advice to the
// member, while another status is shown as it came.
test.each([
  [401, 'Чтобы открыть питание и тренировки, нужно авторизовать почту в профиле.'],
  [503, 'Plan API failed: 503'],
])('a plan refused with %i says so', async (status, error) => {
  service.fault('GET /plan', { status, times: 9 });
  expect((await openDay()).get()).toMatchObject({ loading: false, error });
});

test('in a family the member sees and replaces their own portion, and the others keep theirs', async () => {
  const partner = await openDay('family2');
  const theirs = partner.foodsAt(LUNCH);
  const day = await openDay('family');
  const [first, ...others] = day.foodsAt(LUNCH);
  // Both members must have this food at first. Otherwise the last check, that the partner's lunch
  // is unchanged, would prove little.
  expect(theirs).toContain(first);

  const { meal, mealIndex, items } = day.mealAt(LUNCH);
  await day.do(day.actions.handleFoodReplacementPress({ meal, mealIndex, item: items[0]!, itemIndex: 0 }));
  const chosen = day.get().foodReplacementSearchResults[0]!;
  await day.do(day.actions.submitFoodReplacement(chosen));

  // The new weight has to start with a digit from 1 to 9, so a portion of zero fails here.
  expect(takeAlerts()).toEqual([
    expect.stringMatching(/^Продукт заменён: .+ → .+\nНовая граммовка: [1-9]\d* г$/),
  ]);
  expect(day.get()).toMatchObject({ foodReplacementTarget: null, loading: false });
  expect(day.foodsAt(LUNCH)).toEqual([chosen.id, ...others]);
  expect((await openDay('family2')).foodsAt(LUNCH)).toEqual(theirs);
});

test('a replacement that is refused leaves the choice open, and the list of an earlier row does not fill it', async () => {
  const day = await openDay();
  const { meal, mealIndex, items } = day.mealAt(LUNCH);
  const press = (itemIndex: number) =>
    day.actions.handleFoodReplacementPress({ meal, mealIndex, item: items[itemIndex]!, itemIndex });
  // Row 0's candidates are held until row 3's have come. Released afterwards, they would take over
  // the list if whichever answer came last won.
  const late = service.hold('GET /nutrition/replacement-candidates');
  void press(0);
  await pass();
  await day.do(press(3));
  const offered = day.get().foodReplacementSearchResults;
  late.release();
  await pass(SETTLED_MS);
  // Without this, two empty lists would count as equal below.
  expect(offered.length).toBeGreaterThan(0);
  expect(day.get().foodReplacementSearchResults).toEqual(offered);

  service.fault('POST /nutrition/replace-food', { status: 500 });
  day.actions.onSelectReplacement(offered[0]!);
  await day.do(day.actions.submitFoodReplacement(offered[0]!));
  const { foodReplacementErr, foodReplacementSelectedFood, foodReplacementPosting } = day.get();
  // The choice outlives the refusal and posting is over, so the member can send it again.
  expect([foodReplacementSelectedFood, foodReplacementPosting]).toEqual([offered[0], false]);
  expect(takeAlerts()).toEqual([`Ошибка замены: ${foodReplacementErr}`]);
});

test('food is added by hand to its meal and removed; what was eaten from the plan is not listed with it', async () => {
  await service.control('POST /__control/plan/day', { email: 'solo', week_index: 2, day_index: 2 });
  const day = await openDay();
  const { ymd, memberId } = day.get();
  // Puts the plan's own lunch into the log, so that the check on manualItemsForMeal has something
  // to leave out.
  await service.call('solo', 'POST /nutrition/log/meal/confirm', {
    user_id: memberId,
    ymd,
    list_scope: 'plan_day',
    meal_slot: 'lunch',
  });

  day.actions.openAddNutritionForMeal(day.mealAt(LUNCH));
  // A decimal comma and a portion over the limit: this submit has to end in the alert about the
  // amount, with the form kept.
  day.fill({ name: 'Яйцо', grams: '5000,5', kcal: '155' });
  await day.do(day.actions.submitNutritionItem());
  day.fill({ grams: '110,5' });
  // The second submit has a good amount but is refused by the service. That failure shows in
  // listError, not as an alert, so one alert is all that three submits leave.
  service.fault('POST /nutrition/log/item', { status: 500 });
  await day.do(day.actions.submitNutritionItem());
  expect(day.get()).toMatchObject({ openSlot: 'lunch', form: { name: 'Яйцо' }, busy: false });
  expect(day.get().listError).not.toBe('');

  await day.do(day.actions.submitNutritionItem());
  expect(takeAlerts()).toEqual(['Проверь количество: Слишком большая порция.']);
  expect(day.get()).toMatchObject({ openSlot: null, form: { name: '' }, listError: '' });
  expect(readRecords(day.get().dayLog?.items).length).toBeGreaterThan(1);
  // The typed '110,5' is logged as 110.5, under lunch and not under breakfast.
  expect([day.added(LUNCH), day.added(0)]).toEqual([['Яйцо 110.5'], []]);

  const [egg] = manualItemsForMeal(day.get().dayLog, 'lunch');
  await day.do(day.actions.removeNutritionItem(egg!));
  expect(day.added(LUNCH)).toEqual([]);
});

test.each([
  ['its answer was lost', undefined],
  ['a gateway answered in time-out', new Response('<html>', { status: 504 })],
])('a food that arrived although %s is seen before it can be added again', async (_, answer) => {
  const day = await openDay();
  day.actions.openAddNutritionForMeal(day.mealAt(LUNCH));
  day.fill({ name: 'Яблоко', grams: '140', kcal: '47' });
  const sent = service.hold('POST /nutrition/log/item');
  void day.actions.submitNutritionItem();
  await pass();
  // Either way the page can't tell from the answer that the food was stored. The log has to show
  // it while the form stays open and filled, so that the member doesn't add it twice.
  if (answer) sent.release(answer);
  else sent.lose();
  await pass(SETTLED_MS);
  expect(day.added(LUNCH)).toEqual(['Яблоко 140']);
  expect(day.get()).toMatchObject({ openSlot: 'lunch', form: { name: 'Яблоко' } });
});

test('a picked food keeps its id under another name, and typing a new search lets it go', async () => {
  const day = await openDay();
  day.actions.openAddNutritionForMeal(day.mealAt(LUNCH));
  const sentFood = () => service.requests('POST /nutrition/log/item').at(-1)?.body;
  // Picks the first food found and sets only the grams.
  const pick = async () => {
    day.actions.setSearchText('рис');
    await pass(SETTLED_MS);
    day.actions.pickFoodForLog(day.get().searchResults[0]!);
    day.actions.setField('grams', '50');
  };

  await pick();
  const { id } = day.get().form.pickedFood!;
  day.actions.setField('name', 'Рис из дома');
  await day.do(day.actions.submitNutritionItem());
  // Changing the name alone leaves the tie to the picked food, so its id is still sent.
  expect(sentFood()).toMatchObject({ food_id: id, name: 'Рис из дома', source: 'manual_database' });

  day.actions.openAddNutritionForMeal(day.mealAt(LUNCH));
  await pick();
  // The new search text drops the picked food and becomes the name of a food without an id.
  day.actions.setSearchText('Плов');
  await day.do(day.actions.submitNutritionItem());
  expect(sentFood()).toMatchObject({ food_id: null, name: 'Плов', source: 'manual_custom' });
});
