/*
 * Runs the editor against an in-memory network and disk and a test service, and checks what it
 * shows after opening, loading, focusing and restarting. Most cases open the plan tab, make a
 * hand-off from it and open the editor on that route or on a part of it. The state at the first
 * moment is compared with the state after loading, which separates what was handed over from what
 * was fetched. Cutting the network or holding back an answer fixes the order in which sources can
 * arrive.
 */
import { addDays, localToday } from '@/lib/localDay';
import { readPath } from '@/lib/read';
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import {
  handOver,
  openEditor,
  openEditorAt,
  openPlanTab,
  pass,
  restart,
  signedIn,
  takeAlerts,
  TODAY,
  TOMORROW,
} from '@testing/autoPlan/openEditor';
import { offerPatch } from '@testing/planOffers';
import { signIn, signOut } from '@testing/signIn';
import type { TestService } from '@testing/startService';
import { parseDayMealsSnapshot } from '../draft/dayDrafts';
import { draft } from '../draft/draftItem.fixture';
import { chooseReplacement, itemAt, shownNames } from '../editing/editing.fixture';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

const READ_LOG = 'GET /nutrition/log/day';

/**
 * Parses each snapshot on the disk, whatever its key ends in, so comparing the whole list also
 * catches one too many.
 */
const storedSnapshots = () =>
  [...disk.entries]
    .filter(([key]) => key.startsWith('dorvak.autoPlanSnapshot'))
    .map(([, text]) => JSON.parse(text));

let service: TestService;
// Groups that need another member sign in again on top of this one.
beforeEach(async () => {
  service = await signedIn();
});

describe('the hand-off', () => {
  test('is shown at once, and is all that the editor needs without a network', async () => {
    // The hand-off is made online and the network cut afterwards, so the editor has nothing newer
    // than the route and the disk.
    const route = await handOver(await openPlanTab(), 'dinner');
    network.online = false;
    const editor = await openEditorAt(route);

    expect(editor.first).toMatchObject({
      mealTitle: 'Ужин',
      tank: { targets: { kcal: Number(route.day_target_kcal) } },
    });
    expect(editor.first.shownItems).not.toEqual([]);
    // The same reference, not just equal items: the failed loads must not have replaced the list.
    expect(editor.get().shownItems).toBe(editor.first.shownItems);
    expect(await takeAlerts()).toEqual([]);

    // Opening offline stays silent, but a pull that the member asked for has to report its failure
    // and still end the refreshing state.
    await editor.run(editor.actions.refreshScreen());
    expect(await takeAlerts()).toEqual([['Не удалось обновить', 'Проверь подключение и попробуй ещё раз.']]);
    expect(editor.get().refreshing).toBe(false);
  });

  test('is taken field by field from the route, else from the stored snapshot', async () => {
    const { snapshot_key } = await handOver(await openPlanTab(), 'dinner');
    // A target of 0 is a given value and must not fall back to a default. The fat target comes
    // from the route alone, to show that one field can replace the snapshot's.
    const bare = await openEditorAt({ snapshot_key, meal_target_kcal: '0', day_target_fat: '1' });
    // Before the stored snapshot has been read, the slot falls back to breakfast and the list is
    // empty. The snapshot then brings dinner.
    expect(bare.first).toMatchObject({ selectedSlot: 'breakfast', snapshotLoading: true, shownItems: [] });
    expect(bare.get()).toMatchObject({
      selectedSlot: 'dinner',
      ymd: TODAY,
      snapshotLoading: false,
      mealTargetKcal: 0,
    });
    expect(bare.get()).toMatchObject({ dayLog: { ymd: TODAY }, tank: { targets: { fat: 1 } } });

    const selectedFor = async (meal_slot: string) =>
      (await openEditorAt({ snapshot_key, meal_slot })).get().selectedSlot;
    // Plain objects inherit the name "constructor", so a careless lookup in a slot table would
    // find something. It has to end at breakfast like any unknown slot.
    expect([await selectedFor('Полдник'), await selectedFor('constructor')]).toEqual(['snack', 'breakfast']);
  });

  test('of one meal is completed from the plan, also under an open replacement sheet', async () => {
    const tab = await openPlanTab();
    const { ymd, meal_slot, items_snapshot } = await handOver(tab);
    // Holding the plan back lets a replacement be chosen first, so the plan arrives under an open
    // sheet. The choice must still land on the second item.
    const plan = service.hold('GET /plan');
    const editor = await openEditorAt({ ymd, meal_slot, items_snapshot, day_target_kcal: '900' }, 100);
    const { name } = await chooseReplacement(editor, 1);
    await editor.run(plan.release());
    await editor.actions.applyReplacement();
    expect(shownNames(editor)[1]).toBe(name);
    // The tank ends with the plan tab's targets, although the hand-off named 900 kcal.
    expect(editor.get().tank.targets).toEqual(tab.get().daySummary.target);

    editor.actions.openMealSlot('dinner');
    // 620 is the derivation's default for dinner, as this hand-off names no target for that slot.
    expect(editor.get()).toMatchObject({ mealTitle: 'Ужин', mealTargetKcal: 620 });
    expect(shownNames(editor)).not.toEqual([]);
  });

  test('without targets has those of the stored plan when there is no network', async () => {
    const tab = await openPlanTab();
    network.online = false;
    const editor = await openEditorAt({ ymd: TODAY });
    expect(editor.get().tank.targets).toEqual(tab.get().daySummary.target);
  });

  test('of one meal has the others from the stored plan when there is no network', async () => {
    const { ymd, meal_slot, items_snapshot, day_meals_snapshot } = await handOver(await openPlanTab());
    network.online = false;
    const editor = await openEditorAt({ ymd, meal_slot, items_snapshot });
    expect(editor.get().shownItems).toBe(editor.first.shownItems);

    editor.actions.openMealSlot('dinner');
    // The expected dinner is parsed from the very field that was left out of the route, so the
    // editor can only have found it in the stored plan.
    const dinner = parseDayMealsSnapshot(day_meals_snapshot).draftBySlot.get('dinner') ?? [];
    expect(editor.get().shownItems).toMatchObject(dinner.map(({ food_id, grams }) => ({ food_id, grams })));

    // With a snapshot required, the stored plan must not fill the gap, and the meal stays empty.
    const ofFamily = await openEditorAt({ ymd, require_snapshot: '1' });
    expect(ofFamily.get().shownItems).toEqual([]);
  });

  test('is not overruled by the plan that an earlier visit has seen', async () => {
    const earlier = await openEditor();
    earlier.close();
    // The offer changes the plan after the first visit, and only the tab is pulled. Offline, the
    // new hand-off's 333 grams then compete with whatever the earlier visit left behind.
    await offerPatch(service, { from_grams: 333 });
    await earlier.tab.pull();
    network.online = false;
    expect(itemAt(await openEditorAt(await handOver(earlier.tab)), 0).grams).toBe(333);
  });

  // A projected meal without calories does not replace the handed one when the same route is
  // opened again; one with 90 kcal does.
  test.each([
    [0, false],
    [90, true],
  ])('gives way to a meal with %d kcal that was projected over it: %s', async (kcal, givesWay) => {
    const earlier = await openEditor();
    network.online = false;
    const soup = draft({ name: 'Суп', kcal, protein: 0, fat: 0, carbs: 0 });
    await earlier.core.projectSlotIntoSnapshot('lunch', [soup]);
    earlier.close();
    expect(shownNames(await openEditorAt(earlier.route)).includes('Суп')).toBe(givesWay);
  });

  test('has its targets overruled by those of a rebuild', async () => {
    const targets = { kcal: 1800, p: 120, f: 60, c: 190 };
    const route = await handOver(await openPlanTab());
    const remaining_day_hint = JSON.stringify({ inventory_rebuild_macro_audit: { targets } });
    const { first } = await openEditorAt({ ...route, remaining_day_hint });
    // Checked on the first state, before any load could bring targets. The audit's short keys p, f
    // and c come out as protein, fat and carbs.
    expect(first.tank.targets).toEqual({ kcal: 1800, protein: 120, fat: 60, carbs: 190 });
  });
});

describe.each(['solo', 'family2'])('the edits of %s', (who) => {
  beforeEach(() => signIn(service, who));

  test('outlive a reload and a restart, also when another meal is opened first', async () => {
    const editor = await openEditor();
    await editor.actions.removeDraftItem(itemAt(editor, 0));
    const edited = editor.get().shownItems;
    await editor.run(editor.actions.refreshScreen());
    expect(editor.get().shownItems).toEqual(edited);

    restart();
    // Opening dinner first means lunch is not the opened slot, so its edit has to be found again
    // on the switch.
    const reopened = await openEditor({ slot: 'dinner' });
    await reopened.run(reopened.actions.openMealSlot('lunch'));
    expect(reopened.get().shownItems).toEqual(edited);
  });

  test('give way to the plan when a new restriction has cleared them, also under an open editor', async () => {
    const editor = await openEditor();
    await editor.actions.removeDraftItem(itemAt(editor, 0));
    const { clearAllPlanMealDrafts } = await import('@/lib/planMeals/drafts/planMealDraftStore');
    await editor.run(clearAllPlanMealDrafts(editor.get().currentUserId));
    // Clearing the store leaves the open editor as it is; the edit disappears with the next focus.
    expect(editor.get().hasChanges).toBe(true);
    await editor.refocus();
    expect(editor.get().hasChanges).toBe(false);
  });

  test('are dropped once the meal has been confirmed elsewhere', async () => {
    const editor = await openEditor();
    await editor.actions.removeDraftItem(itemAt(editor, 0));
    // The meal is confirmed at the service, past the editor, which learns of it when it is focused
    // again.
    await service.control('POST /__control/confirm-meal', { email: who, meal_slot: 'lunch' });
    await editor.refocus();
    expect(editor.get()).toMatchObject({ slotConfirmed: true, hasChanges: false });
    // Hiding the edit is not enough: no entry on the disk may still be marked dirty.
    expect([...disk.entries.values()].filter((text) => text.includes('"dirty":true'))).toEqual([]);
  });
});

test('a pull brings a changed meal, and an unchanged one is not drawn again', async () => {
  const editor = await openEditor();
  const { shownItems, tank } = editor.get();
  await editor.run(editor.actions.refreshScreen());
  // Identity is what spares a redraw, so equal but newly built values would fail here.
  expect(editor.get().shownItems).toBe(shownItems);
  expect(editor.get().tank).toBe(tank);

  await offerPatch(service, { from_grams: 333 });
  await editor.run(editor.actions.refreshScreen());
  expect(itemAt(editor, 0).grams).toBe(333);
});

test("the day's targets follow a goal that was changed while the editor waited in its tab", async () => {
  const editor = await openEditor();
  const { kcal } = editor.get().tank.targets;
  // Leaving and returning makes the next focus a second visit, and from then on the targets loader
  // no longer relies on those handed over.
  editor.blur();
  const { saveProfile } = await import('@/lib/profile/profileStore');
  const { notePlanChanged } = await import('@/lib/planStore/notePlanChanged');
  await editor.run(
    saveProfile({ goal: { goal: 'Набор массы' } }).then(() => notePlanChanged({ userId: 'usr_solo' })),
  );
  await editor.refocus();
  await editor.tab.refocus();
  expect(editor.get().tank.targets).toEqual(editor.tab.get().daySummary.target);
  // Without this, the comparison with the tab would also pass if neither had taken up the new
  // goal.
  expect(editor.get().tank.targets.kcal).toBeGreaterThan(kcal);
});

test('a slow plan from before a change does not replace the one after it', async () => {
  const slow = service.hold('GET /plan');
  const editor = await openEditor({ waitMs: 100 });
  await offerPatch(service, { from_grams: 333 });
  void editor.core.loadPlanDay({ forceFresh: true });
  await pass(100);
  // Collects the grams shown at the start and after each change of state, so even a brief flash of
  // the old plan would leave a second number in the set.
  const shownGrams = new Set([itemAt(editor, 0).grams]);
  editor.subscribe(() => shownGrams.add(itemAt(editor, 0).grams));
  await editor.run(slow.release());
  expect([...shownGrams]).toEqual([333]);
});

test('a switch of the meal reads the log again and shares the plan; the last step runs offline too', async () => {
  const editor = await openEditor();
  const lastStep = jest.fn(async () => {});
  editor.core.afterLoad(lastStep);
  const counts = () => [service.requests(READ_LOG).length, service.requests('GET /plan').length];
  const [logs = 0, plans] = counts();
  await editor.run(editor.actions.openMealSlot('dinner'));
  // One more read of the log and none of the plan.
  expect(counts()).toEqual([logs + 1, plans]);

  editor.blur();
  await editor.run(editor.actions.openMealSlot('lunch'));
  // The step was added after the first load, so the one run belongs to the switch to dinner. The
  // switch to lunch while blurred has not run it.
  expect(lastStep).toHaveBeenCalledTimes(1);
  network.online = false;
  await editor.refocus();
  expect(lastStep).toHaveBeenCalledTimes(2);
});

test('a load that brings another offer is followed by one more, and no further', async () => {
  const editor = await openEditor();
  await offerPatch(service);
  const before = service.requests(READ_LOG).length;
  await editor.run(editor.core.loadPlanDay({ forceFresh: true }));
  // Exactly one more read: none would mean the new offer was not followed up, and two that the
  // follow-up load had started another.
  expect(service.requests(READ_LOG)).toHaveLength(before + 1);
});

test('the plan is asked for with the strength goal, just as the plan tab asks for it', async () => {
  await signIn(service, 'trainer');
  const tab = await openPlanTab();
  await tab.pull();
  await openEditorAt(await handOver(tab));

  // The field t is taken out of both queries; the remaining fields have to be equal.
  const [ofTab, ofEditor] = service.requests('GET /plan').map(({ query: { t, ...query } }) => query);
  expect(ofEditor).toMatchObject({ strength_focus_enabled: 'true' });
  expect(ofEditor).toEqual(ofTab);
});

describe('in a family', () => {
  beforeEach(() => signIn(service, 'family2'));

  test('the editor acts for the member, although the hand-off names the head', async () => {
    const route = await handOver(await openPlanTab());
    // The context is rewritten to name the head, while the signed-in member is another. The user
    // and the kept draft must both belong to the member.
    const context = { ...JSON.parse(String(route.remaining_rebalance_context)), user_id: 'usr_family' };
    const editor = await openEditorAt({ ...route, remaining_rebalance_context: JSON.stringify(context) });
    await editor.actions.removeDraftItem(itemAt(editor, 0));
    await pass();

    const drafts = [...disk.entries].filter(([key]) => key.startsWith('dorvak.planMealDraft'));
    expect(editor.get().currentUserId).toBe('usr_family2');
    expect(drafts.map(([, text]) => JSON.parse(text).user_id)).toEqual(['usr_family2']);
  });

  test('tomorrow’s rebuild is found on the last day of a week too', async () => {
    // Today is put at day 6 of week 2, so tomorrow belongs to week 3, which is the week that the
    // context below names.
    await service.control('POST /__control/family/day', { email: 'family', week_index: 2, day_index: 6 });
    await signIn(service, 'family');
    for (const meal_slot of ['breakfast', 'lunch', 'snack', 'dinner'])
      await service.control('POST /__control/confirm-meal', { email: 'family', meal_slot });
    const { contract } = await offerPatch(service, {
      who: 'family',
      kind: 'stock',
      ymd: addDays(localToday(), 1),
    });

    const remaining_rebalance_context = JSON.stringify({ family_id: 'fam_1', week_index: 3, auto_week: 1 });
    const editor = await openEditorAt({ ymd: TOMORROW, require_snapshot: '1', remaining_rebalance_context });
    expect(editor.get().remainingDayHint).toMatchObject({
      inventory_rebuild_contract: { patch_id: contract.patch_id },
    });
    expect(shownNames(editor)).not.toEqual([]);
  });
});

describe('an offer', () => {
  test('that the loaded plan no longer has is gone, whatever the route says', async () => {
    const route = await handOver(await openPlanTab());
    const editor = await openEditorAt({ ...route, remaining_rebalance_contract: '{"patch_id":"old"}' });
    // The old contract shows at first, since nothing is loaded yet. The loaded plan has none, and
    // that null beats the route.
    expect([editor.first.patchId, editor.get().rebalanceContract]).toEqual(['old', null]);
  });

  test('that was taken stays hidden while the same one comes back, and no longer', async () => {
    await offerPatch(service, { to_grams: 120 });
    const editor = await openEditor();
    // Both flags are set, but only the patch offer comes back unchanged, so only its flag survives
    // the pull. Other grams then make it a different offer, and it is shown again.
    editor.core.set({ rebalanceApplied: true, inventoryApplied: true });
    await editor.run(editor.actions.refreshScreen());
    expect(editor.get()).toMatchObject({ rebalanceApplied: true, inventoryApplied: false });

    await offerPatch(service, { from_grams: 150, to_grams: 90 });
    await editor.run(editor.actions.refreshScreen());
    expect(editor.get().rebalanceApplied).toBe(false);
  });

  test('that was applied is written into the stored snapshot, meal upon meal', async () => {
    await offerPatch(service);
    const editor = await openEditor();
    network.online = false;
    const { projectSlotIntoSnapshot } = editor.core;
    await projectSlotIntoSnapshot('lunch', [draft({ name: 'Суп' })]);
    // The second projection must build on the snapshot left by the first; starting from the
    // original one would lose the soup.
    await projectSlotIntoSnapshot('dinner', [draft({ name: 'Рагу' })]);
    expect(editor.get()).toMatchObject({ selectedSlot: 'lunch', rebalanceContract: null });

    restart();
    const reopened = await openEditorAt({ snapshot_key: editor.route.snapshot_key });
    // Only the key is handed over and the network was cut, so all of this comes from the disk. The
    // snapshot opens at dinner, the meal projected last, while the running editor had stayed at
    // lunch.
    expect(reopened.get()).toMatchObject({
      selectedSlot: 'dinner',
      rebalanceContract: null,
      shownItems: [{ name: 'Рагу' }],
    });
    expect(reopened.get().dayMeals.draftBySlot.get('lunch')).toMatchObject([{ name: 'Суп' }]);
    expect(reopened.get().mealSchedule).toHaveLength(4);
  });

  // Both marks empty the contracts. The stale one also hides the offer and ends the rebuild for
  // today; the unsafe one leaves both as they were.
  test.each([
    [
      'markInventoryOfferStale',
      true,
      { inventory_rebuild_today: false, stale_inventory_rebuild_contract: true },
    ],
    [
      'markInventoryOfferUnsafe',
      false,
      { inventory_rebuild_today: true, unsafe_inventory_rebuild_contract: true },
    ],
  ] as const)('loses its contracts through %s', async (mark, inventoryApplied, marks) => {
    await offerPatch(service, { kind: 'stock' });
    const editor = await openEditor();
    // Makes sure that a contract is stored beforehand, as the empty list expected later would
    // otherwise prove nothing.
    expect(readPath(storedSnapshots()[0], 'remaining_day_hint.inventory_rebuild_contracts')).toHaveLength(1);
    network.online = false;
    await editor.run(editor.core[mark]());

    const remainingDayHint = { ...marks, inventory_rebuild_contract: null, inventory_rebuild_contracts: [] };
    expect(editor.get()).toMatchObject({ inventoryApplied, remainingDayHint });
    expect(storedSnapshots()).toMatchObject([{ ymd: TODAY, remaining_day_hint: remainingDayHint }]);
  });

  test('that is withdrawn after a sign-out does not put the snapshot back on the phone', async () => {
    const editor = await openEditor();
    await signOut();
    // The editor still holds the snapshot in memory after the sign-out, so marking the offer must
    // not write it to the disk again.
    await editor.run(editor.core.markInventoryOfferStale());
    expect(storedSnapshots()).toEqual([]);
  });
});
