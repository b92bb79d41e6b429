/*
 * Drives a real editor against a test service to check that edits of a confirmed lunch take effect
 * once, whatever happens to the connection, the app or another phone. confirmLunchOf must run
 * first, since it fills the service, editor and names that the helpers share. A test then disturbs
 * chosen requests by a fault, a hold or an interceptor, and compares the log with the screen.
 * Position matters in these comparisons: a food that is added or put back goes to the end.
 */
import { network } from '@/platform/http.memory';
import {
  connectionComesBack,
  openEditor,
  pass,
  restart,
  signedIn,
  startUp,
  takeAlerts,
  TODAY,
} from '@testing/autoPlan/openEditor';
import type { TestService } from '@testing/startService';
import {
  chooseCottageCheese,
  chooseReplacement,
  CONFIRM,
  itemAt,
  LOG_ITEM,
  loggedToday,
  shownNames,
} from './editing.fixture';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

const READ_LOG = 'GET /nutrition/log/day';
const ADD = `POST ${LOG_ITEM}` as const;
const DELETE = `DELETE ${LOG_ITEM}` as const;
const NO_CONNECTION = 'Нет связи с сервером. Проверь подключение к интернету.';

let service: TestService;
let editor: Awaited<ReturnType<typeof openEditor>>;
let before: string[];

/**
 * The surplus items are removed while the lunch is still a draft, so these removals do not count
 * as edits of a confirmed meal. The names are taken after the confirmation, as the state from
 * which a test starts.
 */
async function confirmLunchOf(count: number) {
  service = await signedIn();
  editor = await openEditor();
  for (const item of editor.get().shownItems.slice(count)) await editor.actions.removeDraftItem(item);
  await editor.run(editor.actions.confirmDraft());
  before = shownNames(editor);
  expect(before).toHaveLength(count);
}

/**
 * Compares names, order and confirmation at once, so a doubled food or one left unconfirmed fails
 * as surely as a missing one.
 */
function expectLogged(names: string[]) {
  expect(loggedToday(service).map(({ name, confirmed }) => [name, confirmed])).toEqual(
    names.map((name) => [name, true]),
  );
}

/** In the log, all of them confirmed, and on the screen. */
function expectMeal(names: string[]) {
  expectLogged(names);
  expect(shownNames(editor)).toEqual(names);
}

/** On another phone. */
const removeElsewhere = ({ id: item_id }: { id: string }) =>
  service.call('solo', DELETE, { user_id: 'usr_solo', ymd: TODAY, list_scope: 'plan_day', item_id });

/** Editor, plan tab and log. */
async function expectSameCalories() {
  // The tab has to come back into focus before its total is compared with the other two. The sums
  // are of fractions, hence the comparison by closeness.
  await editor.tab.refocus();
  const eaten = loggedToday(service).reduce((sum, { macros }) => sum + macros.kcal, 0);
  expect(editor.get().mealTotals.kcal).toBeCloseTo(eaten);
  expect(editor.get().tank.confirmedTotals?.kcal).toBeCloseTo(eaten);
  expect(editor.tab.get().daySummary.actual?.kcal).toBeCloseTo(eaten);
}

/** As the contract allows: an added item counts only after the next confirmation. */
function leaveAdditionsUnconfirmed() {
  // The service first logs the food as usual, and the newest entry is then stripped of its
  // confirmation. With this in place the meal is complete only if a confirmation follows the
  // addition.
  service.intercept(ADD, (proceed) => {
    const response = proceed();
    Object.assign(loggedToday(service).at(-1) ?? {}, { confirmed: false, consumption_status: undefined });
    return response;
  });
}

describe('adding to a confirmed lunch', () => {
  const CHEESE = 'Творог 5 %';
  beforeEach(async () => {
    await confirmLunchOf(3);
    await chooseCottageCheese(editor);
  });

  test('logs the food once, also on a double tap, and confirms the meal again', async () => {
    // Both calls start before either can finish, so the second has to be stopped by state that the
    // first sets at once.
    await editor.run(Promise.all([editor.actions.applyAddProduct(), editor.actions.applyAddProduct()]));

    expectMeal([...before, CHEESE]);
    expect(service.requests(ADD)).toMatchObject([
      {
        body: {
          food_id: 'cottage_cheese_5',
          grams: 100,
          list_scope: 'plan_day',
          source: 'plan_day_fact_edit',
        },
      },
    ]);
    // Takes the last confirmation, because the set-up has already sent one. The request id is made
    // of the member, day and meal, with nothing that varies from one try to the next.
    expect(service.requests(CONFIRM).at(-1)?.body).toEqual({
      ...{ user_id: 'usr_solo', ymd: TODAY, list_scope: 'plan_day', meal_slot: 'lunch' },
      request_id: `meal_confirm:usr_solo:${TODAY}:lunch`,
    });
    expect(editor.get()).toMatchObject({ saving: false, addSheet: { visible: false } });
  });

  test.each([
    ['the confirmation’s answer', () => service.fault(CONFIRM, { lose: 'answer' })],
    ['the addition’s answer', () => service.fault(ADD, { lose: 'answer' })],
    [
      'the confirmation itself',
      () => (leaveAdditionsUnconfirmed(), service.fault(CONFIRM, { lose: 'request' })),
    ],
  ])('succeeds although %s is lost', async (_, lose) => {
    lose();
    await editor.run(editor.actions.applyAddProduct());
    expect(await takeAlerts()).toEqual([]);
    // The first call has succeeded, so this one must add nothing; a second cheese would show in
    // the list below.
    await editor.run(editor.actions.applyAddProduct());

    expectMeal([...before, CHEESE]);
    await expectSameCalories();
  });

  test.each([
    ['confirmed', () => {}],
    ['unconfirmed', leaveAdditionsUnconfirmed],
  ])(
    'counts once when the line goes dead with the food %s, and the member tries again',
    async (_, prepare) => {
      prepare();
      service.fault(CONFIRM, { lose: 'request' });
      // With the log unreadable too, the editor cannot find out whether the food arrived. It has
      // to report failure twice and still remember the addition, so that the third try finds the
      // food instead of logging another.
      service.fault(READ_LOG, { lose: 'request', times: 99 });
      await editor.run(editor.actions.applyAddProduct());
      await editor.run(editor.actions.applyAddProduct());
      expect(await takeAlerts()).toEqual(Array(2).fill(['Не удалось добавить продукт', NO_CONNECTION]));

      service.clearFaults();
      await editor.run(editor.actions.applyAddProduct());
      expectMeal([...before, CHEESE]);
      await expectSameCalories();
    },
  );

  test('closes the sheet when the returning connection completes it, so that it is not sent again', async () => {
    await startUp();
    // The line is cut as the addition passes, so the food reaches the log but the confirmation
    // after it cannot.
    service.intercept(ADD, (proceed) => ((network.online = false), proceed()));
    await editor.run(editor.actions.applyAddProduct());
    expect(editor.get().addSheet.visible).toBe(true);

    network.online = true;
    await connectionComesBack();
    // The work was finished in the background, so a tap now must not log the cheese again.
    await editor.run(editor.actions.applyAddProduct());
    expectMeal([...before, CHEESE]);
  });

  test('confirms the food that an earlier visit left unconfirmed', async () => {
    leaveAdditionsUnconfirmed();
    service.fault(CONFIRM, { status: 503, times: 2 });
    await editor.run(editor.actions.applyAddProduct());
    editor.close();

    // No action is called after opening: loading the day has to confirm the leftover food by
    // itself.
    editor = await openEditor();
    expectMeal([...before, CHEESE]);
  });

  test('takes a second helping for what it is', async () => {
    await editor.run(editor.actions.applyAddProduct());
    await chooseCottageCheese(editor);
    // The log already holds the same cheese from the first helping. This refusal must therefore be
    // reported as a failure, and not be taken for a lost answer because a matching food is found.
    service.fault(ADD, { status: 500, body: { detail: 'сбой' } });
    await editor.run(editor.actions.applyAddProduct());
    expect(await takeAlerts()).toEqual([
      ['Не удалось добавить продукт', 'nutrition add item 500: {"detail":"сбой"}'],
    ]);

    await editor.run(editor.actions.applyAddProduct());
    expectMeal([...before, CHEESE, CHEESE]);
  });

  test('is not undone by a read of the log that was answered before it', async () => {
    // The return to the editor starts a read whose answer is held back while the food is added.
    // That answer describes the lunch without the cheese.
    const read = service.hold(READ_LOG);
    editor.blur();
    editor.focus();
    await pass(100);
    void editor.actions.applyAddProduct();
    await pass(100);
    // Later reads fail, so the outdated answer is the last word the editor gets from the log and
    // nothing newer can cover up a mistake.
    service.fault(READ_LOG, { lose: 'request', times: 99 });
    read.release();
    await pass(100);
    expectMeal([...before, CHEESE]);
  });
});

describe('removing from a confirmed lunch', () => {
  test('succeeds although the answer is lost, and fails when the request is', async () => {
    await confirmLunchOf(3);
    service.fault(DELETE, { lose: 'answer' });
    await editor.run(editor.actions.removeDraftItem(itemAt(editor, 0)));
    service.fault(DELETE, { lose: 'request' });
    // The first item is gone by now, so this is a different food, and it has to stay in the meal.
    await editor.run(editor.actions.removeDraftItem(itemAt(editor, 0)));

    expectMeal(before.slice(1));
    expect(await takeAlerts()).toEqual([['Не удалось удалить продукт', NO_CONNECTION]]);
  });

  test('opens the meal again with its last item', async () => {
    await confirmLunchOf(1);
    await editor.run(editor.actions.removeDraftItem(itemAt(editor, 0)));
    expect(editor.get()).toMatchObject({ slotConfirmed: false, tank: { confirmedTotals: { kcal: 0 } } });
    // With nothing left in the log the slot shows the plan as it was first opened, including the
    // items that the set-up had removed.
    expect(shownNames(editor)).toEqual(editor.first.shownItems.map(({ name }) => name));
  });
});

// With a single item, the deletion halfway through a replacement leaves the lunch empty, which
// would otherwise open it again. The same promises have to hold there.
describe.each([3, 1])('replacing in a confirmed lunch of %d', (count) => {
  let replaced: string[];
  let putBack: string[];
  beforeEach(async () => {
    await confirmLunchOf(count);
    replaced = [...before.slice(1), (await chooseReplacement(editor, 0)).name];
    // The old food is deleted before the new one is added, so putting it back means adding it
    // anew, behind the others.
    putBack = [...before.slice(1), ...before.slice(0, 1)];
  });

  /** The deletion gets through, and nothing after it. */
  async function replaceUntilCutOff() {
    service.intercept(DELETE, (proceed) => ((network.online = false), proceed()));
    await editor.run(editor.actions.applyReplacement());
    network.online = true;
    expect(loggedToday(service)).toHaveLength(count - 1);
  }

  test('puts the old food back when the new one is refused, and a second try replaces that', async () => {
    const { kcal } = editor.get().mealTotals;
    // The fault strikes once: the new food is refused, and the next addition, which returns the
    // old one, gets through.
    service.fault(ADD, { status: 500 });
    await editor.run(editor.actions.applyReplacement());
    expect(await takeAlerts()).toMatchObject([['Не удалось заменить продукт', expect.any(String)]]);
    expectMeal(putBack);
    expect(editor.get().mealTotals.kcal).toBeCloseTo(kcal);

    // The food to be replaced is now the entry that was put back, not the one for which the sheet
    // was opened.
    await editor.run(editor.actions.applyReplacement());
    expectMeal(replaced);
    expect(editor.get().replacementSheet).toBeNull();
    await expectSameCalories();
  });

  test('shows the loss when the old food cannot be put back either, and a second try mends it', async () => {
    // Two faults stop both the new food and the return of the old one. The total on the screen
    // must then admit the gap instead of showing the meal as it was.
    service.fault(ADD, { status: 500, times: 2 });
    await editor.run(editor.actions.applyReplacement());
    expect(editor.get().tank.confirmedTotals?.kcal).toBeCloseTo(
      loggedToday(service).reduce((kcal, { macros }) => kcal + macros.kcal, 0),
    );

    await editor.run(editor.actions.applyReplacement());
    expectMeal(replaced);
  });

  test('brings the old food back after a gateway’s page in place of the new one and of the log', async () => {
    const page = { status: 403, body: '<html>Forbidden</html>' };
    service.fault(ADD, page);
    // The first read of the log passes and the second gets the page. The edit therefore ends with
    // the food missing, and the next visit has to repair it.
    service.fault(READ_LOG, { ...page, skip: 1 });
    await editor.run(editor.actions.applyReplacement());
    expect(loggedToday(service)).toHaveLength(count - 1);
    await editor.refocus();
    expectMeal(putBack);
  });

  test('brings the old food back with the next load, when the line went dead and the member gave up', async () => {
    await replaceUntilCutOff();
    // Giving up on the new food must not give up the old one, which is already deleted.
    editor.actions.clearReplacement();
    await editor.refocus();
    expectMeal(putBack);
  });

  test('brings it back when the connection returns, although the editor has been closed', async () => {
    // Repair after a lost connection also has to work without an open editor, so the app's
    // start-up is run first. With the editor closed, the log alone can be checked.
    await startUp();
    await replaceUntilCutOff();
    editor.close();
    await connectionComesBack();
    expectLogged(putBack);
  });

  test('brings it back once, as it was, when the app is closed after the failure', async () => {
    // Kept from before the deletion, because the food has to return with the macros it was logged
    // with and not with recalculated ones.
    const [{ macros } = { macros: null }] = loggedToday(service);
    await replaceUntilCutOff();
    restart();
    await startUp();
    // Start-up and the returning connection are two occasions for the repair, and together they
    // may put the food back once.
    await connectionComesBack();
    expectLogged(putBack);
    expect(loggedToday(service).at(-1)?.macros).toEqual(macros);
  });

  test.each([
    [READ_LOG, 'request'],
    [DELETE, 'request'],
    [DELETE, 'answer'],
    [ADD, 'request'],
    [ADD, 'answer'],
  ] as const)('is carried out once when the app is killed at %s, before its %s', async (step, part) => {
    // Held at its request, a step has not reached the service; held at its answer, it has been
    // carried out without the app knowing. After the restart both must lead to the same meal, with
    // no step done twice.
    service.hold(step, part);
    void editor.actions.applyReplacement();
    await pass(100);
    restart();
    await startUp();
    await connectionComesBack();
    expectLogged(replaced);
  });

  test('is undone once when the app is killed as the old food comes back', async () => {
    service.fault(ADD, { status: 500 });
    // The new food is turned down, so the answer that is held belongs to the return of the old
    // one. The restarted app has to notice that the food is already back.
    service.hold(ADD, 'answer');
    void editor.actions.applyReplacement();
    await pass(100);
    restart();
    await startUp();
    await connectionComesBack();
    expectLogged(putBack);
  });

  test('leaves a lunch alone that another phone has opened again while the app was closed', async () => {
    service.hold(READ_LOG, 'request');
    void editor.actions.applyReplacement();
    await pass(100);
    restart();
    // Emptying the lunch elsewhere opens it again. The replacement kept from before the restart no
    // longer has a confirmed meal to apply to and must add nothing.
    await Promise.all(loggedToday(service).map(removeElsewhere));
    await startUp();
    expectLogged([]);
  });

  test('gives up on an addition that stalls, and puts the old food back', async () => {
    service.hold(ADD, 'request');
    void editor.actions.applyReplacement();
    // A minute is long enough for the held addition to be given up. The old food's return is a
    // separate request and is not held.
    await pass(60_000);
    expect(await takeAlerts()).toEqual([['Не удалось заменить продукт', NO_CONNECTION]]);
    expectMeal(putBack);
  });

  test('is not disturbed by a return to the app between its two requests', async () => {
    await startUp();
    const deletion = service.hold(DELETE);
    void editor.actions.applyReplacement();
    await pass(100);
    // The returning connection would normally resume unfinished work, but this replacement is
    // still running. Resuming it here could carry it out a second time.
    await connectionComesBack();
    await editor.run(deletion.release());
    expectMeal(replaced);
  });
});

test('a food that another phone has taken out of the lunch is not replaced, and the other edits are kept', async () => {
  await confirmLunchOf(3);
  await chooseReplacement(editor, 0);
  await removeElsewhere(itemAt(editor, 0));
  await editor.run(editor.actions.applyReplacement());
  expect(await takeAlerts()).toMatchObject([['Не удалось заменить продукт', expect.any(String)]]);
  // The replacement stands for a food that is gone, so adding it would enlarge the meal. The
  // remaining foods stay as they were.
  expectMeal(before.slice(1));
});

test('the lost food of a lunch is not put into the lunch that has been confirmed in its place', async () => {
  await confirmLunchOf(1);
  await chooseReplacement(editor, 0);
  // Both additions fail, so the old food is still waiting to be put back when the lunch is
  // confirmed anew.
  service.fault(ADD, { status: 500, times: 2 });
  await editor.run(editor.actions.applyReplacement());
  await service.control('POST /__control/confirm-meal', { email: 'solo', meal_slot: 'lunch', share: 2 });
  // Taken before the editor looks again, so that a food wrongly put back on the refocus shows up
  // as a difference.
  const confirmedAnew = loggedToday(service).map(({ name }) => name);

  await editor.refocus();
  expectMeal(confirmedAnew);
});
