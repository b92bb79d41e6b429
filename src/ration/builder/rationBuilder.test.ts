/*
 * Drives the ration builder through its own actions against a test service, and compares what its
 * state shows with what the service has logged. Most tests open a builder, hold, fail or lose a
 * named request, act, and then read rows, alerts or logs. Each starts with a restarted app, a new
 * service and a signed-in member. A hold or fault has to be set before the action whose request it
 * should catch. App modules that hold state are imported inside functions, because a restart in
 * the middle of a test calls for new ones.
 */
import { restartApp } from '@testing/restartApp';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { ownFoodsOf } from '@service/world/ownFoods';
import { quotasOf } from '@service/world/quotas';
import { localToday } from '@/lib/localDay';
import { EMPTY_FORM } from './addForm';
import { loggedBy, openBuilder } from './ration.fixture';

// Keeps `push` from navigating and records its calls, so that a test can check the route.
jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

const ADD = 'POST /nutrition/log/item';
const CONFIRM = 'POST /nutrition/log/meal/confirm';

let service: TestService;

beforeEach(async () => {
  // A run that is killed leaves its requests' deadlines behind, and real ones would outlive the test.
  jest.useFakeTimers({ advanceTimers: 1, doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate'] });
  restartApp();
  service = startService();
  await signIn(service);
});

/**
 * Gives pending work 20 ms to go on. It does end under the fake clock, since `advanceTimers` moves
 * that clock along with real time.
 */
const pause = () => new Promise((resolve) => setTimeout(resolve, 20));

/**
 * Imported at each call, so that after a restart it reads the alerts of the app that is running
 * now.
 */
const currentAlert = async () => (await import('@/platform/alerts')).alerts.current();

/**
 * Two eggs are 110 g, and with 60 g of oats the meal has 170 g or 255 kcal. `eaten: false` leaves
 * it unconfirmed.
 */
async function withBreakfast({ eaten = true } = {}) {
  const builder = await openBuilder();
  await builder.add('Яйцо', '2');
  await builder.add('Овсянка', '60');
  if (eaten) await builder.confirmRationMeal();
  return builder;
}

/**
 * Restarts the app after saving, so a builder opened before is of no more use: open the next one
 * afterwards.
 */
async function mealsPerDay(count: number) {
  const { saveProfile } = await import('@/lib/profile/profileStore');
  await saveProfile({ nutrition_preferences: { meals_per_day: count } });
  restartApp();
}

test('a changed amount shows at once, keeps its place and stays eaten, here and for Today', async () => {
  const builder = await withBreakfast();
  const adding = service.hold(ADD, 'request');
  const saved = builder.plus(0);
  // The request is on its way but not yet answered, so what is checked next can come only from the
  // app's own state.
  await adding.arrived;
  expect(builder.rows()).toEqual(['Яйцо 165', 'Овсянка 60']);
  // 165 g and 60 g at 150 kcal per 100 g are 337.5, which the day shows rounded. The held log
  // below keeps the exact figure.
  expect(builder.get().day.totals.kcal).toBe(338);
  adding.release();
  await saved;
  await builder.load();

  expect(builder.rows()).toEqual(['Яйцо 165', 'Овсянка 60']);
  expect(builder.get().meal.isConfirmed).toBe(true);
  expect(loggedBy(service)).toEqual(['Овсянка 60 съедено', 'Яйцо 165 съедено']);
  expect(await currentAlert()).toBeNull();
  const { getHeldDayLog } = await import('@/lib/nutrition/heldDayLogs');
  expect(getHeldDayLog('usr_solo', localToday())?.totals).toMatchObject({ kcal: 337.5 });
});

// The third value is the mark that `loggedBy` puts after confirmed food, so the refused change
// must also leave the confirmation as it was.
test.each([
  ['eaten', true, ' съедено'],
  ['not yet eaten', false, ''],
])('a refused "+" leaves the food of a meal that is %s as it was', async (_, eaten, mark) => {
  const builder = await withBreakfast({ eaten });
  service.fault(ADD, { status: 500 });
  await builder.plus(0);

  expect(builder.get().error).toMatchObject({
    title: 'Не удалось изменить количество.',
    text: expect.stringMatching(/^nutrition add item 500/),
  });
  expect(builder.rows()).toEqual(['Яйцо 110', 'Овсянка 60']);
  expect(loggedBy(service)).toEqual([`Овсянка 60${mark}`, `Яйцо 110${mark}`]);
});

test('a connection that drops in the middle of a "+" takes no food out of sight', async () => {
  const { network } = await import('@/platform/http.memory');
  const builder = await withBreakfast();
  const adding = service.hold(ADD, 'request');
  const saved = builder.plus(0);
  await adding.arrived;
  // Cut before the request is lost, so the read that follows the failed save can't get through
  // either.
  network.online = false;
  adding.lose();
  await saved;
  // The service has already given up the old egg row and not received the new one, yet the builder
  // goes on showing the egg at its old amount.
  expect(loggedBy(service)).toEqual(['Овсянка 60 съедено']);
  expect(builder.rows()).toEqual(['Яйцо 110', 'Овсянка 60']);

  network.online = true;
  // This load puts the egg back at 110 g, still marked as eaten.
  await builder.load();
  expect(builder.rows()).toEqual(['Яйцо 110', 'Овсянка 60']);
  expect(loggedBy(service)).toEqual(['Овсянка 60 съедено', 'Яйцо 110 съедено']);
});

test('food added to a meal that was eaten on another phone counts as well, and a row changed there isn’t doubled', async () => {
  const builder = await withBreakfast({ eaten: false });
  const day = { user_id: 'usr_solo', ymd: builder.get().ymd, list_scope: 'ration_builder' };
  await service.call('solo', 'POST /nutrition/log/meal/confirm', { ...day, meal_slot: 'breakfast' });
  await builder.add('Сырник', '80');
  expect(loggedBy(service)).toEqual(['Овсянка 60 съедено', 'Сырник 80 съедено', 'Яйцо 110 съедено']);

  // Taken before the deletion, while the builder still lists the row. The "+" then acts on a row
  // that the service no longer has, and must not bring it back.
  const row = builder.get().meal.items[1]!;
  await service.call('solo', 'DELETE /nutrition/log/item', { ...day, item_id: row.id });
  await builder.plus(1);
  expect(loggedBy(service)).toEqual(['Сырник 80 съедено', 'Яйцо 110 съедено']);
});

test('food that has arrived without an answer is in the list once its form is cancelled', async () => {
  const builder = await withBreakfast({ eaten: false });
  service.fault(ADD, { lose: 'answer' });
  // The food is stored but its answer is lost, and nine failing reads keep the builder from
  // finding that out. Its list therefore still has two rows.
  service.fault('GET /nutrition/log', { status: 503, times: 9 });
  await builder.add('Сырник', '80');
  expect(builder.rows()).toHaveLength(2);
  service.clearFaults();
  builder.cancelAdd();
  // `cancelAdd` starts the load without returning its promise, so the test watches the loading
  // mark instead.
  while (builder.get().loading) await pause();
  expect(builder.rows()).toEqual(['Яйцо 110', 'Овсянка 60', 'Сырник 80']);
  builder.openAdd('breakfast');
  expect(builder.get().form).toEqual(EMPTY_FORM);
});

// The same name in the second case is on purpose: a later helping of the same food is a new row,
// not a repeat of the one that arrived.
test.each([
  ['Пирог', 'at once'],
  ['Сырник', 'once it is listed'],
])('food that has arrived without an answer stays when more is added (%s, %s)', async (next, when) => {
  const builder = await openBuilder();
  service.fault(ADD, { lose: 'answer' });
  service.fault('GET /nutrition/log/day', { lose: 'request', times: 99 });
  await builder.add('Сырник', '80');
  service.clearFaults();
  builder.cancelAdd();
  if (when !== 'at once') await builder.load();
  await builder.add(next, '90');
  expect(loggedBy(service)).toEqual([`${next} 90`, 'Сырник 80'].sort());
});

test.each([ADD, 'GET /nutrition/log/day'] as const)(
  'a "+" that the app did not survive counts once, with the micronutrients (%s)',
  async (step) => {
    const builder = await openBuilder();
    await builder.add('Мёд', '20');
    const held = service.hold(step, 'request');
    // Not awaited, because the restart comes while this change is still held.
    void builder.plus(0);
    await held.arrived;
    restartApp();

    const { meal } = (await openBuilder()).get();
    // One step takes 20 g of honey to 30 g. The new app must find one row, with the sugar value
    // that the saved food had.
    expect(meal.items).toMatchObject([{ name: 'Мёд', grams: 30, confirmed: false, per100: { sugar_g: 15 } }]);
  },
);

test.each([
  ['the confirmation fails', () => service.fault(CONFIRM, { status: 500, times: 9 })],
  [
    'the answer is lost and the log out of reach',
    () => {
      service.fault(ADD, { lose: 'answer' });
      service.fault('GET /nutrition/log', { status: 500, times: 9 });
    },
  ],
])('a second press adds neither food nor own food twice when %s', async (_, misbehave) => {
  const builder = await withBreakfast();
  builder.fill('Сырник', '80');
  builder.setSaveToMyFoods(true);
  // Makes the first press fail after the service has made the own food, so the second press must
  // get that one and not another.
  service.fault('POST /nutrition/food-library', { lose: 'answer' });
  await builder.submitFood();
  misbehave();
  await builder.submitFood();
  expect(builder.get()).toMatchObject({ isAdding: true, error: { of: 'write' } });

  service.clearFaults();
  // The amount is no part of what identifies an own food, so the copy already made still serves.
  // In the diary the 90 g must take the place of any 80 g that arrived.
  builder.setField('amount', '90');
  await builder.submitFood();
  expect(loggedBy(service)).toEqual(['Овсянка 60 съедено', 'Сырник 90 съедено', 'Яйцо 110 съедено']);
  const ownFoods = ownFoodsOf(service.member()).filter(({ title }) => title === 'Сырник');
  expect(ownFoods).toHaveLength(1);
  expect(builder.get().meal.items[2]).toMatchObject({
    food_id: ownFoods[0]?.library_food_id,
    source: 'user_food_library',
  });
});

test('a "+" during a confirmation waits for it, and is eaten too', async () => {
  const builder = await withBreakfast({ eaten: false });
  const confirming = service.hold(CONFIRM);
  // Both are started without waiting, in this order. The "+" takes the oats from 60 g to 70 g once
  // the confirmation is through, and the new row must be eaten as well.
  const done = [builder.confirmRationMeal(), builder.plus(1)];
  await confirming.arrived;
  confirming.release();
  await Promise.all(done);
  expect(loggedBy(service)).toEqual(['Овсянка 70 съедено', 'Яйцо 110 съедено']);
});

test('food that waits behind a confirmation does not become the next member’s own food', async () => {
  const builder = await withBreakfast({ eaten: false });
  const confirming = service.hold(CONFIRM);
  const confirmed = builder.confirmRationMeal();
  await confirming.arrived;
  builder.fill('Сырник', '80');
  builder.setSaveToMyFoods(true);
  const added = builder.submitFood();
  // The member changes while the food still waits its turn. When that turn comes, no own food may
  // be requested at all, for either member.
  await signIn(service, 'ward');
  confirming.release();
  await Promise.all([confirmed, added]);
  expect(service.attempts('POST /nutrition/food-library')).toEqual([]);
});

test('a meal that was confirmed in the plan meanwhile can neither be confirmed nor added to here', async () => {
  const builder = await withBreakfast({ eaten: false });
  // Confirms the meal on the service's side, so the builder still takes it for unconfirmed and
  // sends its own request.
  await service.control('POST /__control/confirm-meal', { email: 'solo', meal_slot: 'breakfast' });
  await builder.confirmRationMeal();
  expect(await currentAlert()).toMatchObject({
    title: 'Нужно выбрать один вариант',
    message: expect.stringContaining('в автоплане'),
  });
  // After the refusal the log is read again in the background, and this waits until the builder
  // knows that the meal is confirmed.
  while (!builder.get().meal.isConfirmed) await pause();
  await builder.add('Сырник', '80');
  expect(builder.error()).toContain('в автоплане');
  expect(builder.rows()).toEqual(['Яйцо 110', 'Овсянка 60']);
});

test('when four meals become two, breakfast is the first meal and dinner the second', async () => {
  // Saved under breakfast, the slot that opens when none is asked for.
  await (await openBuilder()).add('Овсянка', '60');
  await mealsPerDay(2);
  const builder = await openBuilder({ openSlot: 'dinner' });
  expect(builder.get().meal.title).toBe('Второй приём');

  // Breakfast no longer exists under its own name, so the oats logged there must be found in the
  // first main meal and confirmed with it.
  builder.toggleMeal('first_main_meal');
  await builder.confirmRationMeal();
  expect(loggedBy(service)).toEqual(['Овсянка 60 съедено']);
});

test('the meal that was asked for opens although only the real schedule has it', async () => {
  await mealsPerDay(5);
  expect((await openBuilder({ openSlot: 'pre_or_post_workout_meal' })).get().meal.title).toBe('Обед 2');
});

// No amount for a banana asks for pieces, while rice asks for grams. The space in "5 001" doesn't
// end the number: it is read as 5001 and refused as too large.
test.each([
  ['', '100', 'Укажи название продукта или выбери продукт из базы.'],
  ['Рис', '0', 'Укажи граммы продукта.'],
  ['Банан', '', 'Укажи количество в штуках.'],
  ['Рис', '5 001', 'Слишком большая порция.'],
])('"%s", amount "%s", is not sent', async (name, amount, message) => {
  await (await openBuilder()).add(name, amount);
  expect(await currentAlert()).toMatchObject({ message });
  expect(service.requests(ADD)).toEqual([]);
});

test('a search in which nothing was picked does not add the food that was typed by hand before', async () => {
  const builder = await openBuilder();
  builder.fill('Сырник', '80');
  // The name typed by hand is still in the form after the switch, and must go once the search text
  // changes.
  builder.setAddMode('search');
  builder.setSearchText('рис');
  await builder.submitFood();
  expect(await currentAlert()).toMatchObject({ message: expect.stringContaining('выбери продукт') });
  expect(service.requests(ADD)).toEqual([]);
});

test('an amount in grams does not turn into as many pieces of the next food', async () => {
  const builder = await openBuilder();
  builder.openAdd('lunch');
  builder.setSearchText('рис');
  builder.setField('amount', '150');
  builder.setSearchText('рисовая каша');
  // Both texts are measured in grams, so the 150 stays. An apple is counted in pieces, and there
  // the amount is emptied.
  expect(builder.get().form.amount).toBe('150');
  builder.setSearchText('яблоко');
  expect(builder.get().form.amount).toBe('');
});

test('the tip is asked for with the eaten food and the quotas, and a late one is dropped', async () => {
  const amounts = { protein_eq_g: 300 };
  const titles = { program_title: 'Белковый модуль', item_title: '', tier_title: '' };
  const ids = { enrollment_id: 'enr_1', program_id: 'protein_module', item_id: '' };
  quotasOf(service.member()).push({
    ...ids,
    ...titles,
    status: 'active',
    total: amounts,
    used: {},
    remain: amounts,
  });
  // Catches the very first request, made for the still empty day, so that its answer comes after
  // the tip for the full breakfast.
  const firstTip = service.hold('POST /nutrition/tips/next');
  const builder = await withBreakfast();
  while (builder.get().tipLoading) await pause();
  firstTip.release();
  // Gives the late answer time to arrive; without this the next check would pass before it could
  // do harm.
  await pause();

  expect(builder.get().tip?.id).toBe('on_track');
  expect(service.requests('POST /nutrition/tips/next').at(-1)?.body).toMatchObject({
    request_id: `rb:${localToday()}:2:255:17:9:26:breakfast:sugar_unknown:fiber_unknown`,
    context: { active_quotas: { protein_active: true, mass_active: false } },
  });
  // Breakfast has food, so the form opens for lunch, the first empty meal.
  builder.followTip();
  expect(builder.get()).toMatchObject({ isAdding: true, meal: { slot: 'lunch' } });
});

test('a hint opens the page of the product that it names', async () => {
  const builder = await openBuilder();
  // 600 g come to 2700 kcal and 360 g of carbs without any protein.
  builder.fill('Торт', '600', { kcal: '450', protein: '0', fat: '0', carbs: '60' });
  await builder.submitFood();
  await builder.confirmRationMeal();
  while (builder.get().tipLoading) await pause();
  builder.followTip();
  const { router } = await import('expo-router');
  expect(router.push).toHaveBeenLastCalledWith(
    expect.stringMatching(/^\/supply\/protein_module\/item\/whey_flavored_protein\?/),
  );
});

test('typing sends one search, which lists own foods beside the groups, and drops the picked food', async () => {
  const builder = await openBuilder();
  builder.fill('Рис по-домашнему', '100');
  builder.setSaveToMyFoods(true);
  await builder.submitFood();

  builder.openAdd('lunch');
  // The texts follow each other without a wait, well within the 250 ms pause before a search, so
  // just the last one is sent.
  for (const text of ['р', 'ри', 'рис']) builder.setSearchText(text);
  // `hits` is null while a search is pending, so the first value after that is its result.
  await new Promise((resolve) => builder.subscribe(() => builder.get().hits && resolve(null)));
  const { foods = [], groups = [] } = builder.get().hits ?? {};
  expect(service.requests('GET /nutrition/foods/search').map(({ query }) => query.q)).toEqual(['рис']);
  expect(foods.map(({ name }) => name)).toEqual(['Рис по-домашнему']);
  expect(groups[0]?.variants[0]).toMatchObject({ name: 'Рис отварной' });

  builder.pickFood(foods[0]!);
  // The new text drops the picked food together with its name, which leaves the title empty.
  builder.setSearchText('г');
  expect(builder.get().reading.title).toBe('');
});
