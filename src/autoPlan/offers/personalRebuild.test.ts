/*
 * Drives a rebuild from stock through an open editor against a fake service, for a member who acts
 * alone. One group takes the road where the whole offer is queued as one batch on a known
 * revision, the other the road where no revision is named and each meal is a request of its own.
 * What the editor shows is compared with what the stored snapshot holds, by the food id of the
 * first item in a meal. The batch tests hold back the answer or cut the network, so that the state
 * between tap and answer can be checked before the outbox is drained.
 */
import { readText } from '@/lib/read';
import { network } from '@/platform/http.memory';
import {
  handOver,
  type OpenEditor,
  openEditor,
  openEditorAt,
  openPlanTab,
  signedIn,
  takeAlerts,
} from '@testing/autoPlan/openEditor';
import { offerPatches } from '@testing/planOffers';
import { parseDayMealsSnapshot } from '../draft/dayDrafts';
import { cardOf, editMeal, firstFoodOf, firstItem, recordFirstItem, startOutbox } from './offers.fixture';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

/**
 * The key catches the batch path as well: the first test finds its request under this name and
 * then checks that the path ends in "batch".
 */
const APPLY = 'POST /plan/inventory-today/rebuild/apply';
/**
 * In the order of the offer, so that shown, stored and offered foods can be compared index by
 * index: 0 is lunch, 2 is dinner.
 */
const SLOTS = ['lunch', 'snack', 'dinner'] as const;

const shownFoods = (editor: OpenEditor) => SLOTS.map((slot) => firstItem(editor, slot)?.food_id);

/**
 * Reads the stored snapshot under the key of the editor's route and parses it afresh, which proves
 * what was written and not merely what the editor holds in memory.
 */
async function storedFoods({ route }: OpenEditor) {
  const { openAutoPlanSnapshot } = await import('@/lib/autoPlan/snapshotCache');
  const snapshot = await openAutoPlanSnapshot(readText(route.snapshot_key));
  const { draftBySlot } = parseDayMealsSnapshot(JSON.stringify(snapshot?.day_meals_snapshot));
  return SLOTS.map((slot) => draftBySlot.get(slot)?.[0]?.food_id);
}

/**
 * Has to run before the editor is opened, since the plan that the editor loads must already carry
 * the offer.
 */
async function withOffer() {
  const service = await signedIn();
  const offer = await offerPatches(service, { kind: 'stock', slots: [...SLOTS] });
  return { service, offer, offered: offer.contracts.map(firstFoodOf), outbox: await startOutbox() };
}

/** The editor's own plan names no revision, so every meal goes by itself. */
async function openWithoutRevision() {
  // The contract is blanked for up to 99 loads of the plan, so that a reload in the middle of a
  // test does not bring a revision back.
  const world = await withOffer();
  world.service.tamper('GET /plan', (plan) => ({ ...plan, personal_inventory_mutation_contract: null }), {
    times: 99,
  });
  // Breakfast is not part of the offer, so a later turn to lunch can only come from the rebuild.
  const editor = await openEditor({ slot: 'breakfast' });
  return { ...world, editor, planned: shownFoods(editor) };
}

describe('as one batch', () => {
  test('online it is queued on the revision that the plan names, shown at once and stored when it is taken', async () => {
    const { service, offer, offered, outbox } = await withOffer();
    const editor = await openEditor({ slot: 'breakfast' });
    expect(cardOf(editor)?.button.label).toBe('Применить пересборку: обед, полдник, ужин');
    const drawn = recordFirstItem(editor, 'dinner', 'food_id');
    // Until the release the service has not answered, so the checks before it see what the editor
    // shows on its own account.
    const answer = service.hold(APPLY);

    const { applyInventoryTodayRebuild } = editor.actions;
    // Two taps at once. Both get past the check of the member, then the second finds
    // `inventoryApplying` set and gives up, which is why a single request is expected below.
    await editor.run(Promise.all([applyInventoryTodayRebuild(), applyInventoryTodayRebuild()]));
    expect(shownFoods(editor)).toEqual(offered);
    expect(editor.get().selectedSlot).toBe('lunch');
    expect(cardOf(editor)).toBeNull();
    answer.release();
    await outbox.drain();

    // An array given to `toMatchObject` must also agree in length, so this fails on a second
    // request.
    expect(service.requests(APPLY)).toMatchObject([
      { path: expect.stringMatching(/batch$/), status: 200, body: { base_revision: offer.base_revision } },
    ]);
    // Without the first entry only the changes are left: dinner went to the offered food once and
    // did not flicker when the answer came.
    expect(drawn.slice(1)).toEqual([offered[2]]);
    expect(await storedFoods(editor)).toEqual(offered);
    expect(await takeAlerts()).toEqual([
      ['Приёмы пересобраны', 'Изменения показаны сразу. Сохранение подтверждается в фоне.'],
    ]);
  });

  test('an edit made while it waited is still there when it has been taken', async () => {
    const { service, outbox } = await withOffer();
    const editor = await openEditor();
    const answer = service.hold(APPLY);
    await editor.run(editor.actions.applyInventoryTodayRebuild());
    // The rebuild has turned the editor to its first meal, so this item belongs to the offer and
    // not to the plan. Removing it makes an edit on top of the offer.
    const [first] = editor.get().shownItems;
    await editor.run(first && editor.actions.removeDraftItem(first));

    answer.release();
    await outbox.drain();

    // An empty outbox shows that the change has been settled, so the edit below has outlived the
    // settling and is not just waiting for it.
    expect(await outbox.statuses()).toEqual([]);
    expect(editor.get().shownItems[0]).toEqual({ ...first, state: 'removed' });
  });

  test('taken offline and refused later, all its meals come back', async () => {
    const { service, offered, outbox } = await withOffer();
    // The tab is opened while there is still a network, as the editor later starts offline from
    // what the tab hands over.
    const tab = await openPlanTab();
    network.online = false;
    const editor = await openEditorAt(await handOver(tab));
    const planned = shownFoods(editor);
    await editor.run(editor.actions.applyInventoryTodayRebuild());
    expect(shownFoods(editor)).toEqual(offered);
    // Takes away the alert of the tap, so that the last check sees only what the refusal says.
    await takeAlerts();

    // The plan moves on while the change waits, so the base revision it was queued with is out of
    // date when the network returns.
    await service.control('POST /__control/plan/revision', { email: 'solo' });
    network.online = true;
    await outbox.drain();

    expect(shownFoods(editor)).toEqual(planned);
    expect(await storedFoods(editor)).toEqual(planned);
    expect(await takeAlerts()).toEqual([['План уже изменился', expect.any(String)]]);
    expect(await outbox.statuses()).toEqual([]);
  });
});

describe('meal by meal', () => {
  test('the meals go in the order offered, and each is stored on top of the one before', async () => {
    const { service, offer, offered, editor } = await openWithoutRevision();
    const drawn = recordFirstItem(editor, 'lunch', 'food_id');
    // Slow answers leave time between the meals in which lunch could be redrawn; `drawn` tells
    // whether it was.
    service.fault(APPLY, { delayMs: 1000, times: 3 });

    await editor.run(editor.actions.applyInventoryTodayRebuild());

    // The requests are compared in order, so this checks the sequence of the meals as well as
    // their number.
    expect(service.requests(APPLY)).toMatchObject(
      offer.contracts.map(({ patch_id }) => ({ status: 200, body: { patch_id } })),
    );
    expect(drawn.slice(1)).toEqual([offered[0]]);
    expect(shownFoods(editor)).toEqual(offered);
    expect(await storedFoods(editor)).toEqual(offered);
    // The view turns for the first applied meal alone. If it turned for each, it would end on
    // dinner.
    expect(editor.get().selectedSlot).toBe('lunch');
    expect(cardOf(editor)).toBeNull();
    expect(await takeAlerts()).toEqual([
      ['Приёмы пересобраны', expect.stringMatching(/^Безопасные несъеденные/)],
    ]);
  });

  test('a rebuilt meal takes the place of an earlier edit', async () => {
    const { offered, editor } = await openWithoutRevision();
    await editMeal(editor, 'lunch');
    // Collects the first food of lunch at each notice that finds lunch in view. One value at the
    // end means that neither the planned food nor the earlier edit was seen there.
    const drawn = new Set<unknown>();
    editor.subscribe(
      () => editor.get().selectedSlot === 'lunch' && drawn.add(editor.get().shownItems[0]?.food_id),
    );

    await editor.run(editor.actions.applyInventoryTodayRebuild());

    expect([...drawn]).toEqual([offered[0]]);
  });

  test('a stop half way keeps what was done and names the meal', async () => {
    const { service, offered, planned, editor } = await openWithoutRevision();
    // Lets the first request through and refuses the second: lunch is applied, the snack stops.
    service.fault(APPLY, { skip: 1, status: 409, code: 'bad_inventory_contract' });

    await editor.run(editor.actions.applyInventoryTodayRebuild());

    expect(shownFoods(editor)).toEqual([offered[0], ...planned.slice(1)]);
    // Two and not three, because the refusal leaves the loop before dinner is sent.
    expect(service.requests(APPLY)).toHaveLength(2);
    // The code alone would count as unsafe, but once a meal has been applied the message about a
    // partial update takes precedence.
    expect(await takeAlerts()).toEqual([
      [
        'Рацион обновлён частично',
        'Уже обновлены: Обед. Для приёма «Полдник» пересборка остановилась. Обнови План, чтобы продолжить со свежим вариантом.',
      ],
    ]);
  });

  // A stale offer is withdrawn with its card, so there is no button left to read.
  const STALE = { title: 'План уже изменился', button: undefined };
  const OTHER = {
    title: 'Не удалось пересобрать приём',
    button: 'Применить пересборку: обед, полдник, ужин',
  };
  // A 404 is stale whatever its code, and so is a 409 that has no code. A 409 with a code outside
  // the stale list, such as `stale_base_revision`, leaves the offer open for another try, as does
  // a request that got lost.
  test.each([
    { fault: { status: 409, code: 'inventory_today_rebuild_not_today' }, ...STALE },
    { fault: { status: 409, body: {} }, ...STALE },
    { fault: { status: 404, code: 'anything' }, ...STALE },
    {
      fault: { status: 409, code: 'bad_inventory_contract' },
      title: 'Нужна безопасная замена',
      button: 'Нет безопасной пересборки',
    },
    { fault: { status: 409, code: 'stale_base_revision' }, ...OTHER },
    { fault: { lose: 'request' as const }, ...OTHER },
  ])('a first request that ends in $fault gives «$title»', async ({ fault, title, button }) => {
    const { service, editor, planned } = await openWithoutRevision();
    service.clearFaults();
    service.fault(APPLY, fault);
    // The service has not withdrawn its offer, and only a remembered plan could bring it back now.
    service.fault('GET /plan', { status: 400, times: 99 });

    await editor.run(editor.actions.applyInventoryTodayRebuild());

    expect(await takeAlerts()).toEqual([[title, expect.any(String)]]);
    expect(cardOf(editor)?.button.label).toBe(button);
    // No meal had been applied, so the planned foods must still be on the screen whichever way the
    // failure was sorted.
    expect(shownFoods(editor)).toEqual(planned);
  });
});
