/*
 * Runs the plan tab in an in-memory router against a test service, with the clock stopped at a
 * fixed morning. A test prepares the service, opens the tab through `open`, presses what a member
 * would press, and reads the screen or the resulting route. Time moves only when `pass` moves it,
 * directly or inside the helpers. Faults and held requests have to be set before the step that
 * sends the request.
 */
import { router, Stack, useLocalSearchParams } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { invalidateNutritionWeekLogs } from '@/lib/nutrition/weekLogs';
import { network } from '@/platform/http.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { eatMeals } from '@testing/planOffers';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { PlanTab } from './PlanTab';

const COMPLETE = 'Отметить тренировку выполненной';
const FAMILY_CHECK = 'Проверяю семейный режим…';

/**
 * `service` is new for each test, while `app` is set by `open` and means nothing before that call.
 */
let service: TestService;
let app: ReturnType<typeof renderRouter>;

// The names of days in the tests, such as «Д16, 11.03, сегодня», depend on this date. Wednesday 11
// March lies in the week with the key 2026-03-09.
beforeEach(async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
  setReducedMotion(true);
  await signOut();
  // Drops the logs kept for this member and week, so that food eaten in one test does not show in
  // the next.
  invalidateNutritionWeekLogs('usr_solo', '2026-03-11');
});

/**
 * The async form lets promises settle between timers, so answers of the service arrive as well.
 * The default of 3 seconds outlasts the delay before the family check is shown.
 */
const pass = (durationMs = 3000) => act(() => jest.advanceTimersByTimeAsync(durationMs));
const button = (name: string | RegExp) => screen.getByRole('button', { name });

/**
 * Waits after the press, so it suits tests of the outcome. A test of what shows at once uses
 * `fireEvent.press` itself.
 */
async function press(element: ReturnType<typeof button>) {
  fireEvent.press(element);
  await pass();
}

/**
 * Pass null to open the tab without signing anyone in here. The catch-all route draws nothing, but
 * lets links lead somewhere, so that the path and parameters can be read.
 */
async function open(who: string | null, query = '') {
  if (who) await signIn(service, who);
  const Plan = () => <PlanTab link={useLocalSearchParams()} />;
  app = renderRouter(
    { _layout: () => <Stack />, 'plan/index': Plan, '[...elsewhere]': () => null },
    { initialUrl: `/plan${query}` },
  );
  await pass();
}

/**
 * Without an argument `pass` falls back to its 3 seconds. A shorter time catches the screen while
 * the checks of the new visit are still running.
 */
async function leaveAndReturn(afterMs?: number) {
  act(() => router.push('/progress'));
  act(() => router.back());
  await pass(afterMs);
}

test('today is open with what was eaten; a tap closes it, and the next day opens in the mode last seen', async () => {
  await eatMeals(service, ['breakfast']);
  await open('solo');
  expect(button(/^Д16, 11\.03, сегодня/)).toBeExpanded();
  expect(screen.getByLabelText(/^Завтрак, \d+ ккал, съедено$/)).toBeOnTheScreen();
  expect(screen.getByLabelText(/^Белки: [1-9]\d* из \d+ г$/)).toBeOnTheScreen();

  await press(screen.getByRole('radio', { name: 'Тренинг' }));
  // Д20 is four days after today. It opens in the training mode chosen on Д16, and nothing has
  // been eaten on it yet.
  await press(button(/^Д20/));
  expect(screen.getByText('лёгкий день')).toBeOnTheScreen();
  expect(screen.getByLabelText(/^Белки: 0 из/)).toBeOnTheScreen();

  await press(button(/^Д20/));
  // The mode switch belongs to an open day, so no radio means that no day is open.
  expect(screen.queryByRole('radio')).toBeNull();
});

test('the tick completes the training without opening the day, and stays while that fails', async () => {
  await open('solo');
  // Opening Д17 first leaves today's row closed. The collapsed Д16 at the end then proves that the
  // tick did not open it.
  await press(button(/^Д17/));
  network.online = false;
  await press(button(COMPLETE));
  expect(screen.getByText('Нет связи с сервером. Проверь подключение к интернету.')).toBeOnTheScreen();
  expect(screen.queryByText('Открыть профиль и войти')).toBeNull();

  network.online = true;
  // Holding the answer keeps the request under way long enough to see the button disabled.
  const sending = service.hold('POST /training/complete');
  await press(button(COMPLETE));
  expect(button(COMPLETE)).toBeDisabled();
  sending.release();
  await pass();

  expect(button('Д16, 11.03, сегодня, тренировка выполнена')).toBeCollapsed();
  expect(screen.queryByRole('button', { name: COMPLETE })).toBeNull();
  expect(screen.queryByText(/Нет связи/)).toBeNull();
});

test('a failure that asks for a sign-in leads to the profile', async () => {
  await open('solo');
  service.fault('POST /training/complete', { status: 403, code: 'auth_required' });
  await press(button(COMPLETE));
  await press(screen.getByRole('link', { name: 'Открыть профиль для авторизации' }));
  expect(app.getPathname()).toBe('/profile');
});

test('with motion reduced, the strategy is shown and gone without any time passing', async () => {
  await open('solo');
  // Pressed without `press`, whose 3 seconds would hide an animation that still runs.
  fireEvent.press(screen.getByText('стратегия недели'));
  expect(screen.getByText('Питание держим по фактам недели.')).toBeOnTheScreen();
  fireEvent.press(screen.getByText('стратегия недели'));
  expect(screen.queryByText('Питание держим по фактам недели.')).toBeNull();
});

test('a failed family check shows no meals until a retry succeeds', async () => {
  // The sign-in is done before the fault is set, so that the failure falls on the tab's own check;
  // `open(null)` then keeps this member.
  await signIn(service, 'family');
  service.fault('GET /family/me', { status: 400 });
  await open(null);
  expect(screen.getByText('Не удалось проверить семейный режим')).toBeOnTheScreen();
  expect(screen.queryByText('Завтрак')).toBeNull();
  expect(button('AI ждёт рацион')).toBeDisabled();

  await press(button('Повторить'));
  expect(screen.queryByText(/семейный режим/)).toBeNull();
  expect(screen.getByText('Завтрак')).toBeOnTheScreen();
});

test('the family check of each visit moves nothing on the screen unless it takes long', async () => {
  await open('solo');
  // Set after the first visit has loaded, so only the check of the return visit hangs. The notice
  // is absent after 1 second and present after 2.
  const check = service.hold('GET /family/me');
  await leaveAndReturn(1000);
  expect(screen.queryByText(FAMILY_CHECK)).toBeNull();
  expect(button('AI план')).toBeEnabled();

  await pass(1000);
  expect(screen.getByText(FAMILY_CHECK)).toBeOnTheScreen();
  check.release();
  await pass();
  expect(screen.queryByText(FAMILY_CHECK)).toBeNull();

  // A new visit starts the wait afresh: a notice shown on the visit before does not make this one
  // appear sooner.
  service.hold('GET /family/me');
  await leaveAndReturn(1000);
  expect(screen.queryByText(FAMILY_CHECK)).toBeNull();
});

test('a day of the next week stays open while the logs reload, and can only be looked at', async () => {
  // Puts today at the last day of its week, 2 × 7 + 6 = 20, so that tomorrow, Д21, already belongs
  // to the next one.
  await service.control('POST /__control/plan/day', { email: 'solo', week_index: 2, day_index: 6 });
  await open('solo');
  await press(button('Д21, 12.03, превью'));
  await leaveAndReturn();
  expect(screen.getByText('Продолжается текущая стратегия')).toBeOnTheScreen();
  expect(screen.getByText('предпросмотр дня')).toBeOnTheScreen();
  expect(screen.queryByText('AI план')).toBeNull();

  // The unchecked radio is the other mode, so the preview is pressed there too, and the path shows
  // that it leads nowhere.
  await press(screen.getByRole('radio', { checked: false }));
  await press(screen.getByText('Предпросмотр'));
  expect(app.getPathname()).toBe('/plan');
});

test('without any days the card says that they are on their way', async () => {
  // Both addresses of the plan have to fail, and several times over, or a later request would
  // bring days.
  service.fault('GET /v2/plan', { status: 400, times: 9 });
  service.fault('GET /plan', { status: 400, times: 9 });
  await open('family');
  expect(screen.getByText('Собираю семейный рацион…')).toBeOnTheScreen();
  expect(screen.queryByLabelText('Стратегия недели')).toBeNull();
});

/**
 * Route parameters are text, hence the strings. The weight must begin with a digit from 1 to 9,
 * which rules out the "0" of a profile without a weight.
 */
const WEEK = {
  week_index: '2',
  planner: 'v2',
  weight_kg: expect.stringMatching(/^[1-9]/),
  goal: expect.any(String),
};

// `toMatchObject` checks only the parameters listed, so a link may carry more, and the empty
// object checks the path alone.
test.each([
  ['solo', 'Моя кухня', '/plan/food-library', { ...WEEK, user_id: 'usr_solo', week_key: '2026-03-09' }],
  ['solo', 'Закупка', '/plan/shopping-week', { ...WEEK, family_active: '0', shopping_mode: 'mine' }],
  [
    'family',
    'Закупка',
    '/plan/shopping-week',
    { family_id: 'fam_1', family_active: '1', shopping_mode: 'mine' },
  ],
  ['solo', /силов/i, '/strength-setup', { return_to: 'plan' }],
  ['trainer', /Жим/, '/plan/strength', {}],
  ['solo', 'AI план', '/plan/auto-plan', { ymd: '2026-03-11', meal_slot: 'breakfast' }],
  ['solo', 'Собрать приём', '/plan/ration-builder', { ymd: '2026-03-11', open_slot: 'breakfast' }],
])('for %s, %s opens %s', async (who, name, pathname, params) => {
  await open(who);
  await press(button(name));
  expect(app.getPathname()).toBe(pathname);
  expect(app.getSearchParams()).toMatchObject(params);
});

test("a member whose own weeks begin on another day is led through the family's", async () => {
  // The member's own plan stands at week 1, day 4, yet the screen shows Д16 and the link carries
  // week 2.
  await service.control('POST /__control/plan/day', { email: 'family2', week_index: 1, day_index: 4 });
  await open('family2');
  expect(button(/^Д16, 11\.03, сегодня/)).toBeOnTheScreen();
  await press(button('Моя кухня'));
  expect(app.getSearchParams()).toMatchObject({ week_index: '2', week_key: '2026-03-09' });
});

test('a link with nonsense in it opens its day at the food', async () => {
  // The date has a time attached, `%25` decodes to a bare percent sign, the index is no number,
  // and the slot given twice arrives as an array. The day is still found, and the meal falls back
  // to breakfast.
  await open(
    'solo',
    '?openYmd=2026-03-13T10:00&openMode=%25&openMealIndex=abc&openMealSlot=a&openMealSlot=b',
  );
  expect(button(/^Д18/)).toBeExpanded();
  await press(button('AI план'));
  expect(app.getSearchParams()).toMatchObject({ ymd: '2026-03-13', meal_slot: 'breakfast' });
});
