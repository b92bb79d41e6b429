/*
 * Runs the taking of a portion offer through a whole editor, with a service and a network held in
 * memory. The offer turns the first item of the dinner from 80 into 55 grams, so 55 on screen
 * means taken and 80 means untouched or taken back. The first group sends the change in one
 * request, the second lets it wait in the outbox, and the third has the service refuse it later.
 * Alerts are compared as whole lists, so a message that is shown twice fails a test just as a
 * missing one does.
 */
import { readRecords } from '@/lib/read';
import { network } from '@/platform/http.memory';
import {
  handOver,
  openEditor,
  openEditorAt,
  openPlanTab,
  pass,
  restart,
  SETTLED_MS,
  signedIn,
  takeAlerts,
  TODAY,
} from '@testing/autoPlan/openEditor';
import { offerPatch } from '@testing/planOffers';
import { cardOf, editMeal, firstItem, recordFirstItem, revisit, startOutbox } from './offers.fixture';

// Replaces the router, so that a push from the code under test navigates nowhere.
jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

const APPLY = 'POST /plan/remaining-meal/rebalance/apply';
const FAMILY_APPLY = 'POST /family/nutrition/remaining-meal/rebalance/apply';
const QUEUED = ['Порции подстроены', 'Изменение показано сразу. Сохранение подтверждается в фоне.'];
const FAILED = ['Не удалось подстроить порции', 'Обнови экран и попробуй ещё раз.'];
const RELOADED = 'Я загрузил последний подтверждённый вариант. Попробуй действие ещё раз.';

/**
 * The offer has to exist before a plan tab or an editor is opened, since they load it with the
 * plan.
 */
async function withOffer(who = 'solo') {
  const service = await signedIn(who);
  const offer = await offerPatch(service, { who, slots: ['dinner'], from_grams: 80, to_grams: 55 });
  return { service, offer, outbox: await startOutbox() };
}

/** The offer is taken without a network, on a plan tab that is fresh from the snapshot endpoint. */
async function takenOffline() {
  const world = await withOffer();
  const tab = await openPlanTab();
  // The tab has loaded its plan by now, and the editor opens on what it hands over. Cutting the
  // network any earlier would leave the tab without a plan.
  network.online = false;
  const editor = await openEditorAt(await handOver(tab, 'lunch'));
  await editor.run(editor.actions.applyRemainingRebalance());
  // Reading the alerts here also clears them, so the tests that build on this see only what is
  // told later.
  expect(await takeAlerts()).toEqual([QUEUED]);
  return { ...world, tab, editor };
}

describe('sent at once', () => {
  test('the new portions are shown once and for good, and the offer is gone', async () => {
    const { service, offer, outbox } = await withOffer();
    const editor = await openEditor();
    expect(cardOf(editor)?.button.label).toBe('Подстроить ужин');
    const drawn = recordFirstItem(editor, 'dinner', 'grams');

    const { applyRemainingRebalance } = editor.actions;
    // Both calls start before either has finished. The second finds the first under way after its
    // own wait for the member, and so one alert and one request are expected.
    await editor.run(Promise.all([applyRemainingRebalance(), applyRemainingRebalance()]));

    // A third value would mean that a reload after the request had drawn the old portion again.
    expect(drawn).toEqual([80, 55]);
    expect(editor.get().selectedSlot).toBe('dinner');
    expect(cardOf(editor)).toBeNull();
    expect(await takeAlerts()).toEqual([
      ['Порции подстроены', 'Я изменил только граммы оставшегося приёма. Недельную закупку не трогал.'],
    ]);
    expect(service.requests(APPLY)).toMatchObject([
      { status: 200, body: { user_id: 'usr_solo', patch_id: offer.contract.patch_id, week_index: 2 } },
    ]);
    // An empty outbox shows that the change took the direct road and was not queued.
    expect(await outbox.statuses()).toEqual([]);
  });

  // The dinner is edited before the offer is taken. Afterwards it has the offered 55 grams and no
  // changes of its own, so the edit is gone and not merged.
  test.each(['solo', 'family2'])('they take the place of what %s had made of the meal', async (who) => {
    await withOffer(who);
    const editor = await openEditor();
    await editMeal(editor, 'dinner');

    await editor.run(editor.actions.applyRemainingRebalance());

    expect(await revisit(editor, 'dinner')).toMatchObject({ grams: 55, hasChanges: false });
  });

  test('a lost answer is a failure that can be tried again, under the same request id', async () => {
    const { service } = await withOffer();
    const editor = await openEditor();
    // The request arrives but its answer does not, so the editor can't know that the portions were
    // applied and goes on showing 80.
    service.fault(APPLY, { lose: 'answer' });

    await editor.run(editor.actions.applyRemainingRebalance());
    expect(await takeAlerts()).toEqual([FAILED]);
    expect(firstItem(editor, 'dinner')?.grams).toBe(80);
    await editor.run(editor.actions.applyRemainingRebalance());

    const [first, second] = service.requests(APPLY);
    // The whole body is compared with the first one. A new request id in it would make the repeat
    // look like another change.
    expect(second).toMatchObject({ status: 200, body: first?.body });
    expect(firstItem(editor, 'dinner')?.grams).toBe(55);
  });

  test('a 409 says that the plan has changed and leaves meal and offer', async () => {
    const { service } = await withOffer();
    const editor = await openEditor();
    service.fault(APPLY, { status: 409, code: 'expected_before_fingerprint_mismatch' });

    await editor.run(editor.actions.applyRemainingRebalance());

    expect(await takeAlerts()).toEqual([
      ['План уже изменился', 'Обнови экран, чтобы получить свежий безопасный пересчёт.'],
    ]);
    expect(firstItem(editor, 'dinner')?.grams).toBe(80);
    // The offer is marked as applied only after a successful request, and the busy flag is cleared
    // on failure too, so the button works again.
    expect(cardOf(editor)?.button.isEnabled).toBe(true);
  });

  test('portions that were applied stay when the reloads fail, also over a remembered plan', async () => {
    const { service } = await withOffer();
    const editor = await openEditor();
    // The request itself succeeds and only the reloads after it fail. The portions stay because
    // they are revealed before the reloads start; the failed reload still ends in the general
    // failure alert.
    service.fault('GET /nutrition/log/day', { status: 400, times: 2 });
    service.fault('GET /plan', { status: 400, times: 99 });

    await editor.run(editor.actions.applyRemainingRebalance());
    await editor.refocus();

    expect(await takeAlerts()).toEqual([FAILED]);
    expect(firstItem(editor, 'dinner')?.grams).toBe(55);
    expect(cardOf(editor)).toBeNull();
  });

  test('nothing is sent without a weight', async () => {
    const { service } = await withOffer();
    const route = await handOver(await openPlanTab());
    // A loaded plan would bring the profile's weight in place of the zero, as applyContextFromPlan
    // does, so the plan is kept from loading once the hand-off has been made.
    service.fault('GET /plan', { status: 400, times: 99 });
    const editor = await openEditorAt({ ...route, remaining_rebalance_context: '{"weight_kg":0}' });

    await editor.run(editor.actions.applyRemainingRebalance());

    expect(await takeAlerts()).toEqual([['Подстройка порций', 'Не хватает пользователя или веса профиля.']]);
    expect(service.attempts(APPLY)).toEqual([]);
  });

  test('a family member changes the own portion at the family address and marks the week as outdated', async () => {
    const { service, outbox } = await withOffer('family2');
    const editor = await openEditor();
    const drawn = recordFirstItem(editor, 'dinner', 'grams');

    await editor.run(editor.actions.applyRemainingRebalance());

    expect(drawn).toEqual([80, 55]);
    expect(await takeAlerts()).toEqual([
      ['Порции подстроены', 'Граммы оставшегося семейного приёма обновлены. Список покупок не изменился.'],
    ]);
    // The family's body has exactly seven fields; the member's id is passed beside the reference
    // and not through the larger personal body.
    expect(Object.keys(service.requests(FAMILY_APPLY)[0]?.body ?? {})).toHaveLength(7);
    expect(await outbox.statuses()).toEqual([]);
    const { getFamilyWeekPlanInvalidationMarker } = await import('@/lib/family/familyWeekInvalidation');
    expect(await getFamilyWeekPlanInvalidationMarker()).toBeGreaterThan(0);
  });
});

describe('queued', () => {
  test('portions taken offline outlive a restart, and a conflict takes them back with one alert', async () => {
    const { service, editor: before } = await takenOffline();
    expect(before.get().shownItems[0]?.grams).toBe(55);
    expect(cardOf(before)).toBeNull();

    // Everything held in memory is dropped here, so the 55 grams found afterwards must come from
    // what the outbox has stored.
    restart();
    const outbox = await startOutbox();
    const editor = await openEditor({ slot: 'dinner' });
    expect(editor.get().shownItems[0]?.grams).toBe(55);

    // Moves the plan's revision on at the service, so that the 409 comes from a real conflict and
    // not from an injected fault.
    await service.control('POST /__control/plan/revision', { email: 'solo' });
    network.online = true;
    await outbox.drain();

    expect(service.requests(APPLY)).toMatchObject([{ status: 409 }]);
    expect(editor.get().shownItems[0]?.grams).toBe(80);
    // The plan tab's own row has to be taken back as well; the dinner is its fourth meal.
    expect(readRecords(readRecords(editor.tab.row(TODAY).meals)[3]?.items)[0]?.grams).toBe(80);
    expect(await takeAlerts()).toEqual([['План уже изменился', RELOADED]]);
    expect(await outbox.statuses()).toEqual([]);
  });

  test('they never jump back while the change waits, nor when it is taken', async () => {
    const { service, editor, outbox } = await takenOffline();
    const drawn = recordFirstItem(editor, 'dinner', 'grams');
    // The network is back, but each attempt is lost on the way. The change therefore goes on
    // waiting while the refresh and the forced load bring in a plan that still says 80.
    service.fault(APPLY, { lose: 'request', times: 99 });
    network.online = true;

    await editor.run(editor.actions.refreshScreen());
    await editor.run(editor.core.loadPlanDay({ forceFresh: true }));
    expect(cardOf(editor)).toBeNull();
    service.clearFaults();
    await outbox.drain();
    await pass(600_000);

    // The recording began after the offer was taken, so a single 80 in between, or during the ten
    // minutes that follow, would show up here.
    expect(drawn).toEqual([55]);
    expect(await outbox.statuses()).toEqual([]);
    expect(await takeAlerts()).toEqual([]);
  });

  test('an editor opened anew from an old hand-off finds the waiting change at once and does not offer it again', async () => {
    const { editor: before } = await takenOffline();
    before.close();

    // This route was handed over before the offer was taken and still carries the old portions and
    // the offer. Only the waiting change can account for the 55 grams.
    const editor = await openEditorAt(before.route, 0);

    expect(firstItem(editor, 'dinner')?.grams).toBe(55);
    expect(cardOf(editor)).toBeNull();
  });

  test('an earlier edit gives way to them, and is back when they are refused', async () => {
    const { service, outbox } = await withOffer();
    const tab = await openPlanTab();
    network.online = false;
    const editor = await openEditorAt(await handOver(tab, 'lunch'));
    await editMeal(editor, 'dinner');
    await editor.run(editor.actions.applyRemainingRebalance());
    expect(await revisit(editor, 'dinner')).toMatchObject({ grams: 55, hasChanges: false });

    // The refusal comes from the service after the edit has already given way. The edit must have
    // been kept somewhere, since hasChanges is true again and the dinner is back at 80 grams.
    service.fault(APPLY, { status: 409, code: 'stale_base_revision' });
    network.online = true;
    await outbox.drain();

    expect(editor.get().hasChanges).toBe(true);
    expect(await revisit(editor, 'dinner')).toMatchObject({ grams: 80, hasChanges: true });
  });

  test('what the member makes of the meal meanwhile is neither overlaid nor taken back', async () => {
    const { service, editor, outbox } = await takenOffline();
    const [, second] = editor.get().shownItems;
    await editor.run(second && editor.actions.removeDraftItem(second));
    await editor.refocus();
    const edited = editor.get().shownItems;
    // The removal is made on top of the new portions: the first item keeps its 55 grams and the
    // second is marked as removed.
    expect(edited.slice(0, 2)).toMatchObject([{ grams: 55 }, { state: 'removed' }]);

    service.fault(APPLY, { status: 409, code: 'stale_base_revision' });
    network.online = true;
    await outbox.drain();
    // After the refusal the meal stays exactly as edited, 55 grams included. Restoring the earlier
    // meal would wipe out the member's removal.
    expect(editor.get().shownItems).toEqual(edited);
  });

  test('a change that the outbox refuses leaves the screen as it was', async () => {
    const { service, outbox } = await withOffer();
    const dish = await offerPatch(service, { kind: 'dish', slots: ['snack'] });
    const tab = await openPlanTab();
    network.online = false;
    // A dish for the snack already waits in the outbox. The portions are then refused by the
    // outbox itself, before any request, and nothing has been drawn yet because the screen changes
    // only after queueing.
    await (await import('@/lib/planMeals/personalPatchMutations')).enqueueRecipePatchToPlanMutation(dish);
    const editor = await openEditorAt(await handOver(tab));

    await editor.run(editor.actions.applyRemainingRebalance());

    expect(await takeAlerts()).toEqual([FAILED]);
    expect(editor.get().selectedSlot).toBe('lunch');
    expect(firstItem(editor, 'dinner')?.grams).toBe(80);
    // The one entry left is the dish that was queued first.
    expect(await outbox.statuses()).toHaveLength(1);
  });
});

describe('refused', () => {
  // The two wordings show who has spoken, the plan tab or the editor.
  const OF_TAB = ['Изменение не сохранено', 'Возвращаю актуальную версию плана.'];
  const OF_EDITOR = ['Изменение не применилось', RELOADED];

  // The editor speaks when it is in front or when there is no plan tab; otherwise the tab does. In
  // each case the portion goes back to 80 grams and the outbox ends empty.
  test.each([
    { front: 'the editor', told: OF_EDITOR, arrange: () => {} },
    {
      front: 'the plan tab',
      told: OF_TAB,
      arrange: ({ editor, tab }: Screens) => (editor.blur(), tab.focus()),
    },
    { front: 'another screen', told: OF_TAB, arrange: ({ editor }: Screens) => editor.blur() },
    {
      front: 'another screen, and no plan tab',
      told: OF_EDITOR,
      arrange: ({ editor, tab }: Screens) => (editor.blur(), tab.close()),
    },
  ])('with $front in front the member is told once', async ({ arrange, told }) => {
    const taken = await takenOffline();
    arrange(taken);
    taken.service.fault(APPLY, { status: 422, code: 'invalid' });
    network.online = true;
    await taken.outbox.drain();

    expect(await takeAlerts()).toEqual([told]);
    expect(firstItem(taken.editor, 'dinner')?.grams).toBe(80);
    expect(await taken.outbox.statuses()).toEqual([]);
  });

  test('the editor speaks also when the plan tab has cleared the change up before it', async () => {
    const { service, outbox } = await takenOffline();
    service.fault(APPLY, { status: 422, code: 'invalid' });
    // Slow day logs hold the editor back for three seconds a load, which lets the plan tab finish
    // first. The editor still has to tell the member, although the outbox no longer holds the
    // change.
    service.fault('GET /nutrition/log/day', { delayMs: 3000, times: 9 });
    network.online = true;
    await outbox.drain();

    expect(await takeAlerts()).toEqual([OF_EDITOR]);
  });

  test('without a plan the change is undone but kept, and the next focus clears it in silence', async () => {
    const { service, outbox, editor, tab } = await takenOffline();
    tab.close();
    service.fault(APPLY, { status: 409, code: 'stale_base_revision' });
    // Without a fresh plan the refusal can't be settled. The screen goes back to 80 grams, but the
    // operation stays in the outbox as a conflict and the offer stays hidden.
    service.fault('GET /plan', { status: 400, times: 99 });
    network.online = true;
    await outbox.drain();

    expect(await takeAlerts()).toEqual([
      ['Изменение ждёт сверки', expect.stringMatching(/^Я вернул предыдущий/)],
    ]);
    expect(firstItem(editor, 'dinner')?.grams).toBe(80);
    expect(cardOf(editor)).toBeNull();
    expect(await outbox.statuses()).toEqual(['conflict']);

    service.clearFaults();
    // The plan can be loaded again, so this focus settles the conflict. The member has been told
    // already and gets no second alert.
    await editor.refocus();
    await pass(SETTLED_MS);
    expect(await outbox.statuses()).toEqual([]);
    expect(await takeAlerts()).toEqual([]);
  });

  test('the editor of another day shows nothing of a waiting change', async () => {
    const { tab, editor: today } = await takenOffline();
    today.close();

    const editor = await openEditorAt(await handOver(tab, 'dinner', '2026-03-12'));

    // The comparison is with the editor's first state, so the waiting dinner must not have been
    // laid over this day's dinner at any later point either.
    expect(editor.get().shownItems).toEqual(editor.first.shownItems);
    expect(editor.get().rebalanceApplied).toBe(false);
  });
});

type Screens = Awaited<ReturnType<typeof takenOffline>>;
