/*
 * Drives the meal editor through its own actions and checks what follows in the editor's state, in
 * the requests the service received and in the food log the service keeps. Each test starts with a
 * service signed in by `beforeEach` and opens an editor on it. Where a test needs altered answers,
 * failures or late replies, it sets them up on the service with `tamper`, `fault` or `hold` before
 * the action that meets them. Edits are expected to stay in the draft until `confirmDraft`, and to
 * reach the log directly after it.
 */
import { readPath, readRecords } from '@/lib/read';
import { network } from '@/platform/http.memory';
import {
  lastRoute,
  openEditor,
  pass,
  signedIn,
  takeAlerts,
  TODAY,
  TOMORROW,
} from '@testing/autoPlan/openEditor';
import { eatMeals, offerPatch } from '@testing/planOffers';
import { signIn } from '@testing/signIn';
import type { TestService } from '@testing/startService';
import { draftItemAmountText } from '../draft/amountText';
import {
  CANDIDATES,
  chooseCottageCheese,
  chooseReplacement,
  CONFIRM,
  itemAt,
  loggedToday,
  shownNames,
} from './editing.fixture';

// Navigation is a stub that only records calls. It has nothing but `push`, so code under test that
// used another router method would fail here.
jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

/**
 * Set again before each test, so that tampering and faults are put on that test's own service. One
 * test below replaces it with a service signed in as a family member.
 */
let service: TestService;
beforeEach(async () => {
  service = await signedIn();
});

test('edits stay on the phone until the meal is confirmed, and are then logged as shown', async () => {
  const editor = await openEditor();
  const { actions } = editor;
  const [first, second] = shownNames(editor);
  const { name } = await chooseReplacement(editor, 0);
  await actions.applyReplacement();
  // This item was just replaced, so putting it back must bring back `replaced` and not `planned`.
  // `restoreDraftItem` can tell only by `beforeName`, because `removed` has overwritten the
  // earlier state.
  await actions.removeDraftItem(itemAt(editor, 0));
  actions.restoreDraftItem(itemAt(editor, 0).id);
  await actions.removeDraftItem(itemAt(editor, 1));
  await chooseCottageCheese(editor);
  await actions.applyAddProduct();

  // Taken before the confirmation on purpose: `activeItems` and `tank` are what the member saw,
  // and are compared below with what the log and the editor hold afterwards.
  const { shownItems, activeItems, tank, recountCardShown, otherOpenMeals } = editor.get();
  expect(shownItems.slice(0, 2)).toMatchObject([
    { name, beforeName: first, state: 'replaced' },
    { name: second, state: 'removed' },
  ]);
  expect(shownItems.at(-1)).toMatchObject({ name: 'Творог 5 %', grams: 100, state: 'added' });
  expect([recountCardShown, otherOpenMeals]).toEqual([true, ['Завтрак', 'Полдник', 'Ужин']]);
  expect(tank.contextLabel).toBe('Обед: если подтвердить');
  expect(loggedToday(service)).toEqual([]);

  // Three taps before anything has been answered. The second confirmation must not send a request,
  // and the removal must be dropped while the first is saving, so the log still has the first
  // item.
  await editor.run(
    Promise.all([actions.confirmDraft(), actions.confirmDraft(), actions.removeDraftItem(itemAt(editor, 0))]),
  );
  expect(service.requests(CONFIRM)).toHaveLength(1);
  expect(loggedToday(service)).toMatchObject(
    activeItems.map(({ name, grams }) => ({ name, grams, confirmed: true })),
  );
  expect(editor.get()).toMatchObject({ confirmedInPlanner: true, editable: true, recountCardShown: false });
  expect(Math.abs(editor.get().tank.previewTotals.kcal - tank.previewTotals.kcal)).toBeLessThan(2);
});

test('a quick replacement has the same figures in the editor, the plan tab and the log', async () => {
  // The piece count and the raw weight belong to the chicken. They are here to show that neither
  // passes to the egg that replaces it.
  const chicken = {
    food_id: 'chicken_breast_baked',
    name: 'Курица',
    grams: 150,
    planned_raw_grams: 205,
    display_pieces: 1,
  };
  // 250 / 1.5 is about 166.7 kcal per 100 g, so 150 g come to 250 kcal, with 46.5 g of protein and
  // 9 g of fat. That makes `foodsLike` pick the protein foods, where the boiled egg adds 10 kcal:
  // the 260 expected below.
  const per100 = { kcal: 250 / 1.5, protein: 31, fat: 6, carbs: 0 };
  // The plan is changed in place, which works only while `readRecords` hands back the plan's own
  // objects. The second meal is the lunch that the editor opens on, and it is cut down to the one
  // item.
  service.tamper('GET /plan', (plan) => {
    const today = readRecords(plan.week_plan).find(({ ymd }) => ymd === TODAY);
    Object.assign(readRecords(today?.meals)[1] ?? {}, { items: [{ ...chicken, per100 }], items_full: null });
  });
  // With an empty answer from the service, the sheet has to fall back on the candidates worked out
  // on the phone.
  service.tamper(CANDIDATES, () => ({ items: [] }));
  const editor = await openEditor();
  await chooseReplacement(editor, 0, 'Яйцо варёное');
  expect(editor.get().replacementSheet?.note).toBe('Точных вариантов нет, показываю быстрые замены.');
  await editor.actions.applyReplacement();
  expect(itemAt(editor, 0).kcal).toBeCloseTo(260);

  await editor.run(editor.actions.confirmDraft());
  await editor.tab.refocus();
  // 150 g times 0.75 is 112.5, rounded to 113 g. This is read after the confirmation and a
  // refocus, so the amount has to survive the way through the log.
  expect(draftItemAmountText(itemAt(editor, 0))).toBe('2 шт (≈ 113 г)');
  expect(editor.get().mealTotals.kcal).toBeCloseTo(260, 0);
  expect(editor.tab.get().daySummary.actual?.kcal).toBe(260);
  // The values per 100 g must be worked out from the replacement itself: 260 kcal in 113 g is
  // 230.1. The chicken's 166.7 would log about 188 kcal for the same portion.
  expect(service.requests(CONFIRM)).toMatchObject([
    { body: { items_snapshot: [{ per100: { kcal: 230.1 } }] } },
  ]);
  expect(loggedToday(service)).toMatchObject([
    { grams: 113, macros: { kcal: expect.closeTo(260, 0) }, per100: { kcal: expect.closeTo(230, 0) } },
  ]);
});

test('a breakfast from the ration builder counts in the day, and is locked here', async () => {
  const place = { user_id: 'usr_solo', ymd: TODAY, list_scope: 'ration_builder', meal_slot: 'breakfast' };
  const banana = { food_id: 'banana', name: 'Банан', grams: 200, source: 'manual_database', note: null };
  // Logged and then confirmed under the same `place`, whose `list_scope` is the ration builder's,
  // so the breakfast is already settled outside the planner when the editor opens.
  await service.call('solo', 'POST /nutrition/log/item', { ...place, ...banana });
  await service.call('solo', CONFIRM, place);
  const editor = await openEditor();
  const { actions } = editor;
  await editor.run(actions.confirmDraft());
  const logged = loggedToday(service).map(({ macros }) => macros.kcal);
  await editor.tab.refocus();
  // The one extra entry is the banana: the day's log holds the breakfast as well as the lunch that
  // was just confirmed.
  expect(logged).toHaveLength(shownNames(editor).length + 1);
  const eaten = logged.reduce((sum, kcal) => sum + kcal);
  expect(editor.get().tank.confirmedTotals?.kcal).toBeCloseTo(eaten);
  expect(editor.tab.get().daySummary.actual?.kcal).toBeCloseTo(eaten);

  await editor.run(actions.openMealSlot('breakfast'));
  // Counted once the breakfast is open, so that a request from any of the four actions below would
  // show up as a difference.
  const sent = service.requests().length;
  actions.openAddSheet();
  actions.openReplacementSheet(itemAt(editor, 0));
  await editor.run(Promise.all([actions.confirmDraft(), actions.removeDraftItem(itemAt(editor, 0))]));
  expect(editor.get()).toMatchObject({
    editable: false,
    slotConfirmed: true,
    replacementSheet: null,
    addSheet: { visible: false },
  });
  expect(shownNames(editor)).toEqual(['Банан']);
  expect(service.requests()).toHaveLength(sent);
});

describe('a confirmation', () => {
  // Each row has the fault, the alert's title and its message. The 409 has a title of its own and
  // the 422 is quoted in the service's words. The HTML page of the 502 has nothing to quote, so
  // the fallback text stands in.
  test.each([
    [{ status: 409, body: {} }, 'Нужно выбрать один вариант', expect.stringContaining('в ручной сборке')],
    [
      { status: 422, body: { detail: { code: 'other', message: 'Так нельзя.' } } },
      'Не удалось подтвердить приём',
      'Так нельзя.',
    ],
    [{ status: 502, body: '<html>Bad gateway</html>' }, 'Не удалось подтвердить приём', 'Попробуй ещё раз.'],
    [{ lose: 'request' as const }, 'Не удалось подтвердить приём', expect.stringContaining('Нет связи')],
  ])('that meets %j says so and keeps the edits', async (fault, title, message) => {
    const editor = await openEditor();
    await editor.actions.removeDraftItem(itemAt(editor, 0));
    service.fault(CONFIRM, fault);
    await editor.run(editor.actions.confirmDraft());
    // Coming back to the screen must neither lose the removal nor raise a second alert, which is
    // why the alerts are taken only after it.
    await editor.refocus();
    expect(await takeAlerts()).toEqual([[title, message]]);
    expect(editor.get()).toMatchObject({ saving: false, slotConfirmed: false, hasChanges: true });
  });

  test('whose answer is lost counts, and what is then taken out leaves the log', async () => {
    const editor = await openEditor();
    const [first, ...others] = shownNames(editor);
    // Unlike `lose: 'request'` above, the service has done its work here and only the reply goes
    // missing. The meal is in the log, so an alert about a failure would be wrong.
    service.fault(CONFIRM, { lose: 'answer' });
    await editor.run(editor.actions.confirmDraft());
    expect(await takeAlerts()).toEqual([]);
    expect(shownNames(editor)).toEqual([first, ...others]);
    // Had the editor still taken the meal for unconfirmed, this would change only the draft and
    // the log would keep the item.
    await editor.run(editor.actions.removeDraftItem(itemAt(editor, 0)));
    expect(loggedToday(service).map(({ name }) => name)).toEqual(others);
  });

  test('is refused for tomorrow, and not even sent for an emptied meal', async () => {
    const editor = await openEditor({ ymd: TOMORROW });
    await editor.run(editor.actions.confirmDraft());
    // The loop walks the list as it was at the start, while each removal replaces the draft. That
    // works because `withChanged` looks the item up again in the current list.
    for (const item of editor.get().shownItems) await editor.actions.removeDraftItem(item);
    await editor.run(editor.actions.confirmDraft());
    expect((await takeAlerts()).map(([title]) => title)).toEqual([
      'Это будущий день',
      'Пока нечего подтверждать',
    ]);
    // The single request is the first confirmation, the one for a meal with items. The emptied
    // meal got its alert without adding another.
    expect(service.requests(CONFIRM)).toHaveLength(1);
  });

  test('of the last meal leads on to the evening review', async () => {
    // With these three eaten, dinner is the only meal of the day still open.
    await eatMeals(service, ['breakfast', 'lunch', 'snack']);
    const editor = await openEditor({ slot: 'dinner' });
    await editor.run(editor.actions.confirmDraft());
    expect(await takeAlerts()).toMatchObject([['Разбор дня открыт', expect.any(String)]]);
    expect(editor.get().tank).toMatchObject({ mode: 'actual', contextLabel: 'Подтверждено за день' });
  });

  test('takes the offers away until the new plan is here, whatever the cache holds', async () => {
    await offerPatch(service, { slots: ['dinner'] });
    const editor = await openEditor();
    expect(editor.get().patchId).not.toBe('');
    // Holding the plan back stretches the moment between the confirmation and the new plan, in
    // which offers made for the old plan must not be shown.
    const plan = service.hold('GET /plan');
    // Not awaited, because the plan is released only further down and the state in between is what
    // matters here.
    void editor.actions.confirmDraft();
    await pass(1000);
    expect(editor.get()).toMatchObject({ slotConfirmed: true, saving: false, rebalanceContract: null });

    await editor.run(plan.release());
    expect(editor.get().patchId).not.toBe('');
  });

  test('is never sent for the next member of the phone', async () => {
    const editor = await openEditor();
    // The sign-in changes under an editor that is already open. Sending now would put one member's
    // meal into another member's log.
    await signIn(service, 'ward');
    await editor.run(editor.actions.confirmDraft());
    expect(service.attempts(CONFIRM)).toEqual([]);
  });

  test('in a family logs the member’s own portion and has the plan tab reload its week', async () => {
    await signIn(service, 'family2');
    const editor = await openEditor();
    const { activeItems } = editor.get();
    await editor.run(editor.actions.confirmDraft());
    const { getFamilyWeekPlanInvalidationMarker } = await import('@/lib/family/familyWeekInvalidation');

    expect(loggedToday(service, 'family2')).toMatchObject(
      editor.first.shownItems.map(({ grams }) => ({ grams })),
    );
    // Guards the check above: unless some item has a group total larger than the member's grams,
    // logging the whole family's amount would pass as well.
    expect(activeItems.some(({ grams, groupTotalGrams = 0 }) => groupTotalGrams > grams)).toBe(true);
    expect(await getFamilyWeekPlanInvalidationMarker()).toBeGreaterThan(0);
  });
});

describe('the replacement sheet', () => {
  test('shows only the answer for the item it is open on, and asks once for each until the profile changes', async () => {
    const editor = await openEditor();
    const late = service.hold(CANDIDATES);
    editor.actions.openReplacementSheet(itemAt(editor, 0));
    await pass(100);
    expect(editor.get().replacementSheet).toMatchObject({ loading: true, candidates: [] });
    // Closed while the answer is still on its way. When it arrives, it must not open the sheet
    // again.
    editor.actions.clearReplacement();
    await editor.run(late.release());
    expect(editor.get().replacementSheet).toBeNull();

    // These openings choose a candidate but never apply it, so each position keeps its food and
    // the list of requests can be compared by position.
    for (const position of [1, 1, 0]) await chooseReplacement(editor, position);
    const { notePlanChanged } = await import('@/lib/planStore/notePlanChanged');
    await editor.run(notePlanChanged({ userId: 'usr_solo' }));
    await chooseReplacement(editor, 0);
    const asked = service.requests(CANDIDATES).map(({ query }) => query.old_food_id);
    // In order: item 0 for the sheet closed too early, item 1 once for its two openings, item 0
    // again because the dropped answer was not kept, and item 0 once more after the plan change.
    expect(asked).toEqual([0, 1, 0, 0].map((position) => itemAt(editor, position).food_id));
  });

  test('has quick candidates without a network, and none that the member avoids', async () => {
    service = await signedIn('family2');
    const editor = await openEditor();
    // Cut off only after the editor has opened, so that the plan is there and just the candidates
    // are missing.
    network.online = false;
    await chooseReplacement(editor, 0);
    const { note, candidates } = editor.get().replacementSheet ?? {};
    expect(note).toBe('Показываю быстрые варианты. Точные варианты не загрузились.');
    // The protein foods in their table order, less the baked fish and the prawns, which
    // `FOODS_WITH` filters out for this member.
    expect(candidates?.map(({ name }) => name)).toEqual([
      'Индейка варёная',
      'Куриная грудка запечённая',
      'Творог 5%',
      'Яйцо варёное',
    ]);
  });

  test('keeps two items apart that were replaced by the same food', async () => {
    const tofu = { food_id: 'tofu', name: 'Тофу', per100: { kcal: 80 } };
    service.tamper(CANDIDATES, () => ({ items: [tofu] }), { times: 2 });
    const editor = await openEditor();
    for (const position of [0, 1]) {
      await chooseReplacement(editor, position);
      await editor.actions.applyReplacement();
    }
    // If both replacements had kept the same id, this removal could land on the first item instead
    // of the second.
    await editor.actions.removeDraftItem(itemAt(editor, 1));
    expect(editor.get().shownItems.slice(0, 2)).toMatchObject([{ state: 'replaced' }, { state: 'removed' }]);
  });
});

describe('the sheet for adding', () => {
  const SEARCH = 'GET /nutrition/foods/search';

  test('searches after a pause in the typing, and drops the answer to an older query', async () => {
    const { actions, get, run } = await openEditor();
    actions.openAddSheet();
    const late = service.hold(SEARCH);
    // One letter is too short to search for, even after 300 ms. The second query is overtaken
    // after 250 ms, before the pause is over. The last two wait long enough and are sent, the
    // final one without its trailing space.
    for (const [query, waitMs] of [
      ['р', 300],
      ['ри', 250],
      ['рис', 300],
      ['гречка ', 300],
    ] as const) {
      actions.setSearchQuery(query);
      await pass(waitMs);
    }
    await run(late.release());

    expect(service.requests(SEARCH).map(({ query }) => query.q)).toEqual(['рис', 'гречка']);
    const variants = get().addSheet.groups.flatMap((group) => group.variants);
    expect(variants.map(({ id }) => id)).toContain('buckwheat_boiled');
    expect(variants.map(({ id }) => id)).not.toContain('buckwheat_dry');

    // A default amount is rounded to whole grams, 149.6 to 150, and a typed amount may have a
    // space between its digits.
    actions.selectSearchFood({ id: 'x', default_amount: 149.6 });
    expect(get().addCandidate?.grams).toBe(150);
    actions.setSearchGrams('1 200');
    expect(get().addCandidate?.grams).toBe(1200);
    // Back at one letter, the results and the chosen food must go at once: no time passes before
    // the check.
    actions.setSearchQuery('г');
    expect(get()).toMatchObject({
      addCandidate: null,
      addSheet: { results: [], groups: [], searching: false },
    });
  });

  test('takes a typed food once, and the next time has its fields but not the search', async () => {
    const { actions, get } = await openEditor();
    actions.openAddSheet();
    actions.setSearchQuery('сырник');
    actions.setAddMode('manual');
    actions.setManualField('name', 'Сырник');
    actions.setManualField('kcal', '220');
    // A double tap. The first call runs through to closing the sheet before the second starts, and
    // the second then stops at the `visible` check in `applyAddProduct`.
    await Promise.all([actions.applyAddProduct(), actions.applyAddProduct()]);
    expect(get().shownItems.filter(({ state }) => state === 'added')).toMatchObject([
      { name: 'Сырник', kcal: 220 },
    ]);

    actions.openAddSheet();
    expect(get()).toMatchObject({
      addSheet: { mode: 'search', query: '' },
      manualFields: { name: 'Сырник' },
    });
  });
});

test('an item opens the meal’s detail at its place among the items that count', async () => {
  const editor = await openEditor();
  await editor.actions.removeDraftItem(itemAt(editor, 0));
  // Second among the shown items but first among the active ones, since the removed item no longer
  // counts. The index handed over is therefore 0.
  editor.actions.openMealDetailForItem(itemAt(editor, 1));
  const { pathname, params } = await lastRoute();
  const { getPlanMealDraftById } = await import('@/lib/planMeals/drafts/planMealDraftStore');

  expect(pathname).toBe('/plan/meal-detail');
  expect(params).toMatchObject({
    ...{
      user_id: 'usr_solo',
      ymd: TODAY,
      meal_title: 'Обед',
      meal_target_kcal: editor.route.meal_target_kcal,
    },
    ...{ initial_item_index: '0', initial_food_key: itemAt(editor, 1).food_id },
  });
  const handed = readRecords(JSON.parse(String(params.items_snapshot)));
  expect(handed.map((item) => readPath(item, 'name'))).toEqual(shownNames(editor));
  // The removal has made the stored draft differ from the plan, and the detail screen is given the
  // id of that very draft.
  expect(getPlanMealDraftById(String(params.draft_id))).toMatchObject({ dirty: true, meal_slot: 'lunch' });
});
