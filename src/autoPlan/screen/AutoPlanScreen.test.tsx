/*
 * Drives the whole editor screen through its visible text and roles, against a test service and
 * inside a test router. Before each test the clock is frozen, a new service is started and the
 * solo user signed in; a test then draws the screen from URL parameters, presses or types, and
 * lets time run before it looks. Requests can be held, failed or altered at the service, which is
 * how the states in between are caught. Most of the meal tests hand the food over in the URL,
 * while some let the service's plan or log supply it.
 */
import { useLocalSearchParams } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { Keyboard } from 'react-native';
import type { AutoPlanRouteParams } from '@/lib/autoPlan/handOff';
import type { Macros } from '@/lib/nutrition/per100';
import { clearAllPlanMealDrafts } from '@/lib/planMeals/drafts/planMealDraftStore';
import { alerts } from '@/platform/alerts';
import { setAppActive } from '@/platform/appState.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { offerPatch } from '@testing/planOffers';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { AutoPlanScreen } from './AutoPlanScreen';

/**
 * At 08:00 UTC the local date is also the 11th in time zones from UTC-8 eastwards, so it agrees
 * with TODAY there.
 */
const NOW = Date.parse('2026-03-11T08:00:00Z');
const TODAY = '2026-03-11';
const CONFIRM = 'POST /nutrition/log/meal/confirm';
const SEARCH = 'GET /nutrition/foods/search';

/**
 * The portion is exactly 100 g, so the same macros serve as the portion's own and as the values
 * per 100 g, with nothing to scale. The food's id doubles as the id of the row.
 */
const hundredGrams = (id: string, name: string, macros: Macros) => ({
  id,
  food_id: id,
  name,
  grams: 100,
  per100: macros,
  macros,
});
/**
 * Together the two foods give 125 + 115 = 240 kcal and 2.5 + 24 = 26.5 g of protein. The 27.96 g
 * of carbs is there to be rounded to 28 on screen.
 */
const RICE = hundredGrams('rice_boiled', 'Рис', { kcal: 125, protein: 2.5, fat: 0, carbs: 27.96 });
const WHEY = hundredGrams('whey', 'Протеин', { kcal: 115, protein: 24, fat: 0, carbs: 0 });

let service: TestService;
let app: ReturnType<typeof renderRouter>;

// The fake clock comes first, so that whatever the service and the sign-in schedule or date
// already runs on it. The session and the meal drafts are emptied before signing in, or one test's
// edits could turn up in the next.
beforeEach(async () => {
  jest.useFakeTimers({ now: NOW });
  service = startService();
  setReducedMotion(true);
  await signOut();
  await clearAllPlanMealDrafts();
  await signIn(service, 'solo');
});

/**
 * Runs three seconds of fake time and lets promises settle between the timers, so delays and
 * answers that follow each other are all worked off. The clock itself moves on by the same three
 * seconds.
 */
const pass = () => act(() => jest.advanceTimersByTimeAsync(3000));
const button = (name: string | RegExp) => screen.getByRole('button', { name });
/**
 * Only radios with calories in their name count, which leaves out the meal switch, whose options
 * are radios too. It throws if there are none.
 */
const choices = () => screen.getAllByRole('radio', { name: /ккал/ });
/** What can be done to a food, apart from opening it. */
const controlsOf = (name: string) =>
  screen
    .queryAllByLabelText(new RegExp(`: ${name}$`))
    .map(({ props }) => props.accessibilityLabel.split(':')[0]);

/**
 * By the time this returns, the answer to a request has normally arrived as well. To look at a
 * state in between, hold the request at the service before pressing.
 */
async function press(element: ReturnType<typeof button>) {
  fireEvent.press(element);
  await pass();
}

async function type(placeholder: string, text: string) {
  fireEvent.changeText(screen.getByPlaceholderText(placeholder), text);
  await pass();
}

/**
 * The parameters travel through a real URL, so the screen reads them as strings just as it would
 * after a navigation. Every other path draws nothing, and tests tell where a press led from the
 * pathname alone.
 */
function draw(params: AutoPlanRouteParams) {
  const Editor = () => <AutoPlanScreen route={useLocalSearchParams()} />;
  app = renderRouter(
    { index: Editor, '[...elsewhere]': () => null },
    { initialUrl: `/?${new URLSearchParams(params)}` },
  );
  // Rendering a router starts the fake clock anew.
  jest.setSystemTime(NOW);
}

/** Without a plan from the service, the meal stays as it was handed over. */
async function openLunch(items: unknown[] = [RICE, WHEY]) {
  // The fault has to be in place before drawing, as the plan may be asked for as soon as the
  // screen mounts. It holds for 99 requests, so a repeated load within a test does not bring a
  // plan either.
  service.fault('GET /plan', { status: 400, times: 99 });
  draw({ ymd: TODAY, meal_slot: 'lunch', items_snapshot: JSON.stringify(items) });
  await pass();
}

describe('the meal', () => {
  // Goes from two foods to one, to none and back to one, because the count, the totals and the
  // confirm buttons follow the foods that are still active and not the rows on show.
  test('a removed food stays in the list to be restored, and leaves the meal and the day', async () => {
    await openLunch();
    expect(screen.getByText('Обед · 2026-03-11 · AI-сборка приема еды')).toBeVisible();
    expect(screen.getByText('240 ккал · Б 26,5 · Ж 0 · У 28')).toBeVisible();
    // The protein has a supply page, so its row offers that in place of a replacement.
    expect([controlsOf('Рис'), controlsOf('Протеин')]).toEqual([
      ['Заменить', 'Убрать'],
      ['Снабжение', 'Убрать'],
    ]);

    await press(button('Убрать: Протеин'));
    // Once removed, even a food with a supply page has only its restore button.
    expect(controlsOf('Протеин')).toEqual(['Вернуть']);
    expect(button(/100 г · убрано/)).toBeDisabled();
    expect(screen.getByText('1 поз.')).toBeVisible();
    // The day counts this meal in: without the protein's 115 kcal, 240 falls to 125.
    expect(screen.getByRole('progressbar', { name: /^Калории: 125 из/ })).toBeVisible();

    await press(button('Убрать: Рис'));
    // With both foods removed there is nothing to confirm, though both rows are still listed. A
    // string name has to match in full, so this line and the next find two different buttons.
    expect(button('Подтвердить')).toBeDisabled();
    expect(button('Подтвердить обед')).toBeDisabled();
    await press(button('Вернуть: Рис'));
    expect(button('Подтвердить')).toBeEnabled();
  });

  // The held answer keeps the save under way for as long as the checks need. Without the hold, the
  // wait inside the press would run past it.
  test('takes no edit while it is being confirmed, and can be edited afterwards', async () => {
    await openLunch([RICE]);
    const answer = service.hold(CONFIRM);
    await press(button('Подтвердить'));
    for (const name of ['Фиксирую', 'Заменить: Рис', 'Убрать: Рис', 'Добавить продукт']) {
      expect(button(name)).toBeDisabled();
    }

    answer.release();
    await pass();
    expect(button('Готово')).toBeDisabled();
    expect(screen.getByText('Подтверждено за день')).toBeVisible();
    // Confirming here does not lock the meal. That happens only to one confirmed in another mode,
    // as the next test shows.
    for (const name of ['Заменить: Рис', 'Убрать: Рис', 'Добавить продукт'])
      expect(button(name)).toBeEnabled();
  });

  // The foods are logged and confirmed straight at the service under the ration builder's scope,
  // before the screen is drawn. The hand-over is empty, so the rows can only come from that log.
  test('confirmed in the ration builder, it keeps only its locks and supply buttons', async () => {
    const list = { user_id: 'usr_solo', ymd: TODAY, list_scope: 'ration_builder', meal_slot: 'lunch' };
    for (const { food_id, name, grams, per100 } of [RICE, WHEY]) {
      const item = {
        food_id,
        name,
        grams,
        per100_override: per100,
        source: 'manual',
        variant_id: null,
        note: null,
      };
      await service.call('solo', 'POST /nutrition/log/item', { ...list, ...item });
    }
    await service.call('solo', CONFIRM, list);
    await openLunch([]);

    // The supply button needs no right to edit and stays, but loses the remove button beside it.
    // The rice has no supply page and gets the lock.
    expect([controlsOf('Рис'), controlsOf('Протеин')]).toEqual([['Почему нельзя изменить'], ['Снабжение']]);
    for (const name of ['Готово', 'Добавить продукт', 'Блюдо']) expect(button(name)).toBeDisabled();
    await press(button('Почему нельзя изменить: Рис'));
    expect(alerts.current()?.title).toBe('Приём подтверждён в другом режиме');
  });

  // The first name is a pattern because a row's name goes on with its weight and macros. The
  // anchor matters: the buttons that replace and remove the rice have its name in their labels
  // too.
  test.each([
    [/^Рис/, '/plan/meal-detail'],
    ['Снабжение: Протеин', '/supply/protein_module'],
    ['Ручная сборка', '/plan/ration-builder'],
  ])('%s leads to %s', async (name, pathname) => {
    await openLunch();
    await press(button(name));
    expect(app.getPathname()).toBe(pathname);
  });

  // No food is handed over, so the service's plan fills the meal. The notice belongs to the screen
  // and not to the meal, which is why switching to supper leaves it standing.
  test('the notice about dishes outlasts a change of meal and leads to the recipes', async () => {
    draw({ ymd: TODAY, meal_slot: 'lunch' });
    await pass();
    await press(button('Блюдо'));
    await press(screen.getByRole('radio', { name: 'Ужин' }));
    expect(screen.getByText('Ужин: если подтвердить')).toBeVisible();
    await press(button('Добавьте рецепт'));
    expect(app.getPathnameWithParams()).toBe('/plan/food-library?tab=recipes');
  });

  // An empty list still counts as a hand-over and gets the text about the template, while no list
  // at all gets the one about demo food. A snapshot key that leads nowhere ends in that second
  // text too, under the family title.
  test.each([
    [{}, 'Приём ещё не загрузился', /демо-еду/],
    [{ items_snapshot: '[]' }, 'Приём ещё не загрузился', /шаблон вместо рациона/],
    [{ require_snapshot: '1', snapshot_key: 'gone:1' }, 'Семейный приём ещё подтягивается', /демо-еду/],
  ] as const)('opened with %j and no food, it says "%s"', async (params, title, text) => {
    draw(params);
    // Checked before any time passes, because the loading message is gone after the wait. It shows
    // only when there is a snapshot key to look up.
    expect(!!screen.queryByText('Поднимаю сохранённый приём')).toBe('snapshot_key' in params);
    await pass();
    // No date was handed over, so the subtitle leaves it out and keeps no empty separator.
    expect(screen.getByText('Завтрак · AI-сборка приема еды')).toBeVisible();
    expect(screen.getByText(title)).toBeVisible();
    expect(screen.getByText(text)).toBeVisible();
    expect(button('Подтвердить')).toBeDisabled();
    expect(screen.queryByText('Добавить продукт')).toBeNull();
  });

  // The offer to cut the banana from 150 g to 120 g is put at the service before drawing, so that
  // it is there when the screen loads. The plan must not be made to fail here, unlike in the tests
  // that open lunch by hand-over.
  test('an offer is busy while it is applied, and gone afterwards', async () => {
    await offerPatch(service, { food_id: 'banana', from_grams: 150, to_grams: 120 });
    draw({ ymd: TODAY, meal_slot: 'lunch' });
    await pass();
    const answer = service.hold('POST /plan/remaining-meal/rebalance/apply');
    await press(button('Подстроить обед'));
    expect(button('Пересчитываю')).toBeBusy();

    answer.release();
    await pass();
    expect(button(/^Банан/)).toHaveTextContent(/120 г/);
    expect(screen.queryByText('Пересчитываю')).toBeNull();
  });
});

// Each product stands for one case: beef has its own amount of 150 g and a raw factor, pasta a
// fixed raw weight and no amount, cheese neither. All have 200 kcal and 10 g of protein per 100 g,
// so differences in the results come from the grams.
describe('adding a product', () => {
  const per100 = { kcal: 200, protein: 10 };
  const BEEF = {
    id: 'beef',
    name: 'Говядина',
    per100,
    default_amount: 150,
    raw_equivalent: { raw_per_ready_factor: 2 },
  };
  const PASTA = { id: 'pasta', name: 'Паста', per100, raw_equivalent: { raw_grams: 40 } };
  const CHEESE = { id: 'cheese', name: 'Брынза', per100 };

  // Runs after the outer setup, so every test here starts with 100 g of rice, 125 kcal, in the
  // meal and the sheet open.
  beforeEach(async () => {
    await openLunch([RICE]);
    await press(button('Добавить продукт'));
  });

  // The answer is the same whatever is typed. Beef is both a plain result and a group variant, to
  // show that it is listed once.
  async function find() {
    const groups = [{ group_id: 'more', title: 'Ещё', variants: [BEEF, PASTA, CHEESE] }];
    service.tamper(SEARCH, () => ({ items: [BEEF], groups }));
    await type('Найти продукт', 'еда');
  }

  // With the grams field emptied, beef falls back to its own 150 g: 200 × 1.5 = 300 kcal, 15 g of
  // protein and 150 × 2 = 300 g raw. Pasta has no amount of its own and falls back to 100 g.
  test('plain results come before the groups, each food once, at the grams typed or else at its own amount', async () => {
    await find();
    await type('г', '');
    // Taking the choices by position checks the order, and a second beef would land in the pasta's
    // place.
    const [beef, pasta, cheese] = choices();
    expect(beef).toHaveTextContent('Говядина150 г · +300 ккал · Б 15 · Ж 0 · У 0 сырой экв. 300 г');
    expect(pasta).toHaveTextContent(/^Паста100 г .* сырой экв. 40 г$/);
    expect(cheese).toHaveTextContent(/У 0$/);
    expect(button('Добавить')).toBeDisabled();

    await press(screen.getByText('Говядина'));
    // The typed grams now win over the 150: 50 g of beef adds 100 kcal to the 125 of the rice,
    // hence the 225 below. Changing them must not undo the choice.
    await type('г', '50');
    expect(screen.getByRole('radio', { name: /^Говядина/ })).toBeChecked();
    expect(screen.getByText('225 ккал')).toBeVisible();
    await press(button('Добавить'));
    expect(button(/^Говядина/)).toHaveTextContent(/добавлено/);
    expect(screen.queryByText('Поиск')).toBeNull();
  });

  // The keyboard counts as up until it is dismissed, and dismissing it flips the mock. So the same
  // tap made twice meets first a raised keyboard, then a lowered one.
  test('with the keyboard up, the first tap on a result only hides it', async () => {
    await find();
    const isVisible = jest.spyOn(Keyboard, 'isVisible').mockReturnValue(true);
    jest.spyOn(Keyboard, 'dismiss').mockImplementation(() => isVisible.mockReturnValue(false));
    await press(screen.getByText('Говядина'));
    expect(button('Добавить')).toBeDisabled();
    await press(screen.getByText('Говядина'));
    expect(button('Добавить')).toBeEnabled();
  });

  // Three searches in one sheet: none yet, one that fails with a 400, and one that finds nothing.
  test('a search is shown as running, failed or fruitless, and then leads to the manual form', async () => {
    expect(screen.getByText('Начните вводить название продукта.')).toBeVisible();
    const answer = service.hold(SEARCH);
    await type('Найти продукт', 'щщ');
    expect(screen.getByText('Ищу продукты')).toBeVisible();
    answer.release(new Response('{}', { status: 400 }));
    await pass();
    expect(screen.getByText(/400/)).toBeVisible();
    // A failed search does not offer the manual form, since it says nothing about whether the
    // product exists. Only an empty result does.
    expect(screen.queryByText('Ввести вручную')).toBeNull();

    await type('Найти продукт', 'щщщ');
    expect(screen.getByText('Ничего не найдено. Можно ввести своё.')).toBeVisible();
    await press(button('Ввести вручную'));
    // The comma is read as a decimal point: 52.5 kcal per 100 g at 200 g makes the 105 kcal
    // expected below. Calories alone are not enough to add the product.
    await type('Ккал / 100 г', '52,5');
    expect(button('Добавить')).toBeDisabled();
    await type('Название продукта', 'Яблоко');
    await type('Граммы', '200');
    expect(screen.getByText('Добавится: 105 ккал · Б 0 · Ж 0 · У 0')).toBeVisible();
    expect(button('Добавить')).toBeEnabled();
  });
});

// The names tell the two buttons apart: the one in the row carries the food's name, the one in the
// sheet is the bare verb. That one stays disabled after the candidates arrive, until one is
// picked.
test('a food is replaced only once the candidates have come and one is chosen', async () => {
  await openLunch([RICE]);
  const answer = service.hold('GET /nutrition/replacement-candidates');
  await press(button('Заменить: Рис'));
  expect(screen.getByText('Уточняю варианты приготовления…')).toBeVisible();
  answer.release();
  await pass();
  expect(button('Заменить')).toBeDisabled();

  await press(screen.getByRole('radio', { name: /^Булгур/ }));
  await press(button('Заменить'));
  expect(button(/^Булгур/)).toHaveTextContent(/ · замена/);
  // The replacement takes the row over instead of adding one, so no control is left for the rice.
  expect(controlsOf('Рис')).toEqual([]);
});

// The same open screen lives through both returns in turn. Half past midnight is already the next
// date, yet the editor stays, so a new date alone is not enough to leave.
test('left open overnight, it gives way to the plan in the morning, though not over a late supper', async () => {
  await openLunch([RICE]);
  for (const [time, path] of [
    ['00:30', '/'],
    ['07:30', '/plan'],
  ] as const) {
    // The clock is moved while the app is in the background, so the return to the foreground is
    // what notices the new time. The times carry no zone and are read as local, which is what
    // night and morning depend on.
    act(() => setAppActive(false));
    jest.setSystemTime(new Date(`2026-03-12T${time}`));
    act(() => setAppActive(true));
    await pass();
    expect(app.getPathname()).toBe(path);
  }
});
