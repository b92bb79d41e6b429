/*
 * Runs the rebuild of a family's lunch and dinner through an opened editor against a test service,
 * and checks the requests, the alerts and the foods shown. The first group covers the queued
 * batch: the meals appear at once, the outbox sends them, and a refusal puts the planned meals
 * back. The second removes a revision from the week, which forces the direct way, where patches go
 * out one by one with a fresh load between them. The network, the disk and the service's answers
 * are bent per test to reach the failure paths.
 */
import { inventoryRebuildPreviewOf } from '@/lib/autoPlan/inventoryRebuild';
import { type JsonRecord, readPath, readRecord, readRecords } from '@/lib/read';
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import {
  handOver,
  type OpenEditor,
  openEditor,
  openEditorAt,
  openPlanTab,
  restart,
  signedIn,
  takeAlerts,
  TOMORROW,
} from '@testing/autoPlan/openEditor';
import { eatMeals, offerPatches } from '@testing/planOffers';
import type { TestService } from '@testing/startService';
import {
  cardOf,
  editMeal,
  firstFoodOf,
  firstItem,
  press,
  recordFirstItem,
  startOutbox,
} from './offers.fixture';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

/**
 * The same key picks out recorded requests and marks the route on which faults, intercepts and
 * altered answers are set.
 */
const APPLY = 'POST /family/nutrition/inventory-today/rebuild/apply';
const SLOTS = ['lunch', 'dinner'] as const;
const QUEUED = ['Приёмы подстроены', 'Обед, Ужин показаны сразу. Сохранение выполняется в фоне.'];
const REFUSED = [
  'План уже изменился',
  'Я вернул актуальный семейный рацион. Пересборку можно запустить ещё раз.',
];
const GO_ON = 'Обнови План, чтобы продолжить со свежим вариантом.';

/**
 * The foods come in the order of SLOTS, lunch and then dinner, so the result can be compared
 * directly with `offered`, which follows the order of the contracts.
 */
const shownFoods = (editor: OpenEditor) => SLOTS.map((slot) => firstItem(editor, slot)?.food_id);

/**
 * `order` is spread last and can therefore override the defaults, such as the day. The outbox
 * starts after sign-in and after the offer is in place.
 */
async function withOffer(who = 'family', order = {}) {
  const service = await signedIn(who);
  const { contracts } = await offerPatches(service, { who, kind: 'stock', slots: [...SLOTS], ...order });
  return { service, contracts, offered: contracts.map(firstFoodOf), outbox: await startOutbox() };
}

/**
 * The action only puts the question; nothing is rebuilt until the button is pressed. The result
 * holds the question's title and message, so a test can check the wording as well.
 */
async function rebuild(editor: OpenEditor, button = 'Пересобрать') {
  await editor.actions.applyInventoryTodayRebuild();
  return press(button);
}

describe('as one batch', () => {
  test('the head is asked first, and the rebuilt meals then stay through the answer and the next load', async () => {
    const { service, offered, outbox } = await withOffer();
    const editor = await openEditor({ slot: 'breakfast' });
    // Records each first food that dinner shows, so that a brief return to the old meal would be
    // noticed and not just a wrong final state.
    const drawn = recordFirstItem(editor, 'dinner', 'food_id');

    expect(await rebuild(editor, 'Отмена')).toEqual([
      'Пересобрать для семьи?',
      expect.stringMatching(/^Обновлю общие семейные приёмы «Обед, Ужин» из купленных/),
    ]);
    expect(service.attempts(APPLY)).toEqual([]);
    // Together with the call inside the helper this makes a double tap. The second call finds the
    // question already open by its title and returns, and so one request is expected below.
    await editor.actions.applyInventoryTodayRebuild();
    await rebuild(editor);
    await editor.refocus();

    // The first entry is the planned food. Exactly one change may follow it: neither the
    // acknowledgement nor the reload on focus may draw the old dinner in between.
    expect(drawn.slice(1)).toEqual([offered[1]]);
    // The editor was opened at breakfast, which is not part of the offer, so the selection has to
    // move to the first rebuilt meal.
    expect(editor.get().selectedSlot).toBe('lunch');
    expect(cardOf(editor)).toBeNull();
    expect(await takeAlerts()).toEqual([QUEUED]);
    expect(service.requests(APPLY)).toMatchObject([
      { status: 200, body: { mutation_stream: 'family_plan' } },
    ]);
    expect(await outbox.statuses()).toEqual([]);
  });

  test('taken offline it outlives a restart', async () => {
    const { service, offered } = await withOffer();
    const before = await openEditor();
    network.online = false;
    await rebuild(before);

    // After the restart the outbox has to be started again. The network is still off, so the
    // rebuilt foods below can come only from the stored operation, laid over the plan as a waiting
    // change.
    restart();
    const outbox = await startOutbox();
    const editor = await openEditor();
    expect(shownFoods(editor)).toEqual(offered);
    expect(cardOf(editor)).toBeNull();

    network.online = true;
    await outbox.drain();
    expect(service.requests(APPLY)).toMatchObject([{ status: 200 }]);
    expect(shownFoods(editor)).toEqual(offered);
  });

  test('when it cannot be stored, the meals and the offer come back', async () => {
    const { service } = await withOffer();
    const editor = await openEditor();
    const planned = shownFoods(editor);
    // Every write to the disk fails from here on, so enqueueing rejects and the editor has to undo
    // what it has already shown. The offer must be usable again and nothing may have been sent.
    disk.before = ({ kind }) => {
      if (kind === 'set') throw new Error('I/O error');
    };

    await rebuild(editor);

    expect(await takeAlerts()).toEqual([
      ['Не удалось сохранить пересборку', 'Изменения на экране отменены. Попробуй ещё раз.'],
    ]);
    expect(shownFoods(editor)).toEqual(planned);
    expect(cardOf(editor)?.button.isEnabled).toBe(true);
    expect(service.attempts(APPLY)).toEqual([]);
  });

  test('after a conflict the menu is back, and the second try goes on the newer revision', async () => {
    const { service, offered, outbox } = await withOffer();
    const editor = await openEditor();
    const planned = shownFoods(editor);
    // The revision moves on after the editor has read the week, so the batch carries an outdated
    // one and is answered with 409.
    await service.control('POST /__control/family/revision', { email: 'family' });

    await rebuild(editor);
    expect(await takeAlerts()).toEqual([QUEUED, REFUSED]);
    expect(shownFoods(editor)).toEqual(planned);
    expect(await outbox.statuses()).toEqual([]);

    await rebuild(editor);
    expect(await takeAlerts()).toEqual([QUEUED]);
    // The order and the number of requests both count: one refused, then one accepted. The second
    // can succeed because the refusal made the editor load the newer week.
    expect(service.requests(APPLY)).toMatchObject([{ status: 409 }, { status: 200 }]);
    expect(shownFoods(editor)).toEqual(offered);
  });

  test('a refusal is told once, also when the week cannot be read again', async () => {
    const { service, outbox } = await withOffer();
    const editor = await openEditor();
    const planned = shownFoods(editor);
    service.fault(APPLY, { status: 409, code: 'stale_base_revision' });
    // Both sources of the week fail, so the refusal cannot be cleared up by loading the current
    // plan. The planned meals still return, but the alert speaks of a change that awaits checking.
    service.fault('GET /v2/plan/snapshot', { status: 400, times: 99 });
    service.fault('GET /family/nutrition/week-plan', { status: 400, times: 99 });

    await rebuild(editor);
    expect(await takeAlerts()).toEqual([QUEUED, ['Изменение ждёт сверки', expect.any(String)]]);
    expect(shownFoods(editor)).toEqual(planned);

    service.clearFaults();
    await editor.refocus();
    // The refocus finds the refused operation again and clears it up, this time with a readable
    // week. Its id is already among those told, so no second alert appears.
    expect(await takeAlerts()).toEqual([]);
    expect(await outbox.statuses()).toEqual([]);
  });

  test('a refusal that comes when the editor is closed is told at its next opening', async () => {
    const { service, outbox } = await withOffer();
    const before = await openEditor();
    const planned = shownFoods(before);
    network.online = false;
    await rebuild(before);
    before.close();
    service.fault(APPLY, { status: 409, code: 'stale_base_revision' });
    network.online = true;
    // The refusal arrives while no editor is open. The next opening finds it in the outbox,
    // restores the meals and tells of it, since nobody else speaks of a family's change.
    await outbox.drain();

    expect(shownFoods(await openEditor())).toEqual(planned);
    expect(await takeAlerts()).toEqual([QUEUED, REFUSED]);
  });

  test('a member whose hand-off names the head still hears of a refusal and sees it undone', async () => {
    const { service, outbox } = await withOffer('family2');
    const route = await handOver(await openPlanTab());
    // Only the user id in the handed-over context is swapped for the head's. The signed-in member
    // remains family2, and the outbox event must still be recognised as theirs.
    const context = { ...JSON.parse(String(route.remaining_rebalance_context)), user_id: 'usr_family' };
    const editor = await openEditorAt({ ...route, remaining_rebalance_context: JSON.stringify(context) });
    const planned = shownFoods(editor);
    service.fault(APPLY, { status: 409, code: 'stale_base_revision' });

    const [question] = await rebuild(editor, 'Подстроить');

    expect(question).toBe('Подстроить оставшиеся приёмы?');
    // A member's own portions go in a different stream from the head's shared meals, which are
    // sent as family_plan in the first test.
    expect(service.requests(APPLY)).toMatchObject([
      { body: { mutation_stream: 'family_member_projection' } },
    ]);
    expect(await takeAlerts()).toEqual([QUEUED, REFUSED]);
    expect(shownFoods(editor)).toEqual(planned);
    expect(await outbox.statuses()).toEqual([]);
  });

  test('tomorrow is rebuilt once today is eaten', async () => {
    const { service, offered } = await withOffer('family', { ymd: TOMORROW });
    // The offer is for tomorrow, and all four of today's meals are eaten before the editor opens
    // on that day.
    await eatMeals(service, ['breakfast', 'lunch', 'snack', 'dinner'], { who: 'family' });
    const editor = await openEditor({ ymd: TOMORROW });
    expect(cardOf(editor)?.button.label).toBe('Собрать на завтра: обед, ужин');

    const [question] = await rebuild(editor);

    expect(question).toBe('Собрать завтрашний рацион?');
    expect(service.requests(APPLY)).toMatchObject([{ status: 200 }]);
    expect(shownFoods(editor)).toEqual(offered);
  });
});

describe('meal by meal, when the week lacks a revision', () => {
  async function openWithoutFence(order = {}) {
    const world = await withOffer('family', order);
    // Without this revision no batch can be formed, and the rebuild takes the direct way. The
    // switch has to come before the editor opens, because opening reads the week.
    await world.service.control('POST /__control/family/switches', {
      email: 'family',
      fence_without: 'member_projection_revision',
    });
    return { ...world, editor: await openEditor() };
  }

  /** Every read of the week offers the same meal under a new patch id, and every patch is taken. */
  function offerForEver(service: TestService, contract: object) {
    let count = 0;
    service.intercept(APPLY, () => Response.json({ ok: true }), { times: 99 });
    const renew = (week: JsonRecord) => {
      for (const day of readRecords(readPath(week, 'remaining_day_plan_shadow.days'))) {
        // A new id on each read gets past the check for repeated patches, leaving the limit on
        // requests as the thing that ends the run.
        readRecord(inventoryRebuildPreviewOf(day)).patch_contracts = [
          { ...contract, patch_id: `patch_${++count}` },
        ];
      }
    };
    // The snapshot answers 404, so that the day is read from the week plan, the route whose answer
    // is altered below.
    service.fault('GET /v2/plan/snapshot', { status: 404, times: 99 });
    service.tamper('GET /family/nutrition/week-plan', renew, { times: 99 });
  }

  test('it goes on with what the service offers next, until nothing is left', async () => {
    const { service, contracts, offered, editor, outbox } = await openWithoutFence();
    const ids = contracts.map(({ patch_id }) => patch_id);
    // A draft on dinner would hide the rebuilt food. The test passes only if the draft is dropped
    // once dinner's patch is applied.
    await editMeal(editor, 'dinner');

    await rebuild(editor);

    // The first request names both patches as offered, the second just the one left, because the
    // offer is read again in between.
    expect(service.requests(APPLY)).toMatchObject([
      {
        status: 200,
        body: { patch_id: ids[0], client_offered_patch_ids: ids, client_target_meal_slot: 'lunch' },
      },
      { status: 200, body: { patch_id: ids[1], client_offered_patch_ids: [ids[1]] } },
    ]);
    expect(shownFoods(editor)).toEqual(offered);
    expect(cardOf(editor)).toBeNull();
    expect(await takeAlerts()).toEqual([['Семейный рацион обновлён', expect.any(String)]]);
    expect(await outbox.statuses()).toEqual([]);
  });

  test('a day that still misses its targets is called partly rebuilt', async () => {
    const { service, editor } = await openWithoutFence();
    const audit = { status: 'partial_macro_balance' };
    // Both answers carry the partial audit, one for lunch and one for dinner, so the last one says
    // that the day misses its targets.
    service.tamper(APPLY, () => ({ patch: { contract_snapshot: { day_macro_audit: audit } } }), { times: 2 });

    await rebuild(editor);

    expect(await takeAlerts()).toEqual([
      ['Семейный рацион обновлён', expect.stringMatching(/подстроены частично|^После пересборки останется/)],
    ]);
  });

  test('a patch that is offered again ends it', async () => {
    const { service, editor } = await openWithoutFence({ returns: true });

    await rebuild(editor);

    // The service offers lunch's patch again after taking it. Its id has already been sent, so the
    // run stops before a second request, and lunch is named both as updated and as the meal that
    // stopped.
    expect(service.requests(APPLY)).toHaveLength(1);
    expect(await takeAlerts()).toEqual([
      [
        'Рацион обновлён частично',
        `Уже обновлены: Обед. Для приёма «Обед» пересборка остановилась. ${GO_ON}`,
      ],
    ]);
    expect(cardOf(editor)).toBeNull();
  });

  test('so does the twelfth request', async () => {
    const { service, contracts, editor } = await openWithoutFence();
    // The offer changes only after the editor has opened. Lunch therefore goes first from the
    // original offer, followed by eleven dinners, 12 requests in all; the next dinner is stopped
    // before it is sent.
    offerForEver(service, contracts[1] ?? {});

    await rebuild(editor);

    expect(service.requests(APPLY)).toHaveLength(12);
    expect(await takeAlerts()).toEqual([
      [
        'Рацион обновлён частично',
        `Уже обновлены: Обед, Ужин. Для приёма «Ужин» пересборка остановилась. ${GO_ON}`,
      ],
    ]);
  });

  test('and a week that cannot be read again', async () => {
    const { service, editor } = await openWithoutFence();
    service.fault('GET /v2/plan/snapshot', { status: 400, times: 99 });
    service.fault('GET /family/nutrition/week-plan', { status: 400, times: 99 });

    await rebuild(editor);

    // Lunch is applied, but the load after it fails. The run must end as partly done instead of
    // taking the unread week for one with nothing left to offer.
    expect(service.requests(APPLY)).toHaveLength(1);
    expect(await takeAlerts()).toEqual([
      ['Рацион обновлён частично', expect.stringMatching(/^Уже обновлены: Обед\./)],
    ]);
    expect(editor.get().inventoryApplying).toBe(false);
  });

  // For isEnabled, undefined means that the card is gone, false that it stays with a disabled
  // button, and true that the offer can be tried again.
  test.each([
    { code: 'patch_contract_not_found', title: 'План уже изменился', isEnabled: undefined },
    { code: 'bad_inventory_contract', title: 'Нужна безопасная замена', isEnabled: false },
    { code: 'family_busy', title: 'Не удалось пересобрать семейный приём', isEnabled: true },
  ])('a first request refused with $code gives «$title»', async ({ code, title, isEnabled }) => {
    const { service, editor } = await openWithoutFence();
    service.fault(APPLY, { status: 409, code });
    service.fault('GET /v2/plan/snapshot', { status: 400, times: 99 });
    service.fault('GET /family/nutrition/week-plan', { status: 400, times: 99 });

    await rebuild(editor);

    expect(await takeAlerts()).toEqual([[title, expect.any(String)]]);
    expect(cardOf(editor)?.button.isEnabled).toBe(isEnabled);
  });
});
