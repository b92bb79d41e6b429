/*
 * Runs the routes that apply offered plan patches, and the direct edits of a meal item, against a
 * service started afresh for each test. A test has the service make offers, sends a returned
 * payload back through `send`, and compares the answer with the plan as read again. `queued` adds
 * the contract version and a base revision; without it the same payload is a direct write.
 * Refusals are told apart by `detail.code`, so the order in which the service makes its checks is
 * pinned down here too.
 */
import { projectPlanWithServerPreparedPatches } from '@/lib/planStore/planPatchProjection';
import { eatMeals, offerPatch, offerPatches } from '@testing/planOffers';
import { startService, type TestService } from '@testing/startService';
import { timesApplied } from '../frame/once';
import { NOW, readPlan } from './plan.fixture';

const ADDRESSES = {
  portions: 'POST /plan/remaining-meal/rebalance/apply',
  dish: 'POST /plan/recipe-patch/apply',
  stock: 'POST /plan/inventory-today/rebuild/apply',
} as const;

let service: TestService;
beforeEach(() => {
  service = startService({ now: NOW });
});

/**
 * Callers pass the revision that came with the offer, not the current one, so a revision raised in
 * between makes the request stale.
 */
const queued = (payload: object, base: number) => ({
  ...payload,
  mutation_contract_version: 1,
  base_revision: base,
});
const send = (body: object, kind: keyof typeof ADDRESSES = 'portions') =>
  service.call('solo', ADDRESSES[kind], body);
/**
 * Takes the answer still pending, so a call can be wrapped as it stands. A success has no `detail`
 * and gives undefined, which fails the comparison instead of throwing.
 */
const codeOf = async (answer: ReturnType<typeof send>) => (await answer).body.detail?.code;
const raiseRevision = () => service.control('POST /__control/plan/revision', { email: 'solo' });
/**
 * The day that the direct edits below name with `day_index: 2`.
 */
const today = async () => (await readPlan(service)).week_plan[2];

test.each(['portions', 'dish', 'stock'] as const)(
  'after an offer of %s the plan is what the phone has made of it from the answer',
  async (kind) => {
    const { payload, base_revision: base } = await offerPatch(service, { kind });
    const before = await readPlan(service);
    const { body } = await send(queued(payload, base), kind);

    const after = await readPlan(service);
    expect(body.mutation_receipt).toMatchObject({
      base_revision: base,
      new_revision: after.current_revision,
    });
    // Without this an offer that changes nothing would pass the projection check below.
    expect(after.week_plan[2]?.totals).not.toEqual(before.week_plan[2]?.totals);
    // The match runs one way: what the service's plan holds must be on the phone, while the
    // projection may hold more.
    const onPhone = projectPlanWithServerPreparedPatches(before, [body.delta.patch]);
    expect(onPhone.week_plan).toMatchObject(after.week_plan);
  },
);

test('a repeat gets the first receipt however far the plan has moved, but only with the same base', async () => {
  const { payload, base_revision: base } = await offerPatch(service, { from_grams: 150, to_grams: 120 });
  const first = await send(queued(payload, base));
  await raiseRevision();
  await eatMeals(service, ['lunch']);

  // As a new request this would be refused, for a stale base and an eaten lunch. The known id has
  // to be found before either is looked at.
  const again = await send(queued(payload, base));
  expect(again.body.mutation_receipt).toEqual({ ...first.body.mutation_receipt, idempotent_replay: true });
  expect(timesApplied(service.world, payload.request_id)).toBe(1);
  expect(await codeOf(send(queued(payload, base + 2)))).toBe('mutation_request_id_reused');
});

test('a direct write needs no revision, and a queued one cannot take its id over', async () => {
  const { payload, base_revision: base } = await offerPatch(service, { from_grams: 150, to_grams: 120 });
  await raiseRevision();
  // Refused before the id is put to use, so the direct write on the next line can still have it.
  expect(await codeOf(send({ ...payload, mutation_contract_version: 1 }))).toBe('base_revision_required');
  expect((await send(payload)).body.patch.materialized_items[0].grams).toBe(120);
  expect(await codeOf(send(queued(payload, base)))).toBe('legacy_mutation_receipt_missing');
});

test('of several reasons to refuse an offer, the weightiest is named', async () => {
  const { payload, base_revision: base } = await offerPatch(service, { from_grams: 150, to_grams: 120 });
  // With the old id this would be a repeat, and none of the reasons below would come up.
  const later = { ...payload, request_id: 'another_request' };
  await send(payload);
  // From here each step brings in a weightier reason: an active patch, a changed meal, a stale
  // base, an eaten meal, and at last an offer of portions sent to the address for dishes.
  await offerPatch(service, { from_grams: 150 });
  expect(await codeOf(send(later))).toBe('active_plan_patch_for_meal_exists');
  await offerPatch(service, { from_grams: 140 });
  expect(await codeOf(send(later))).toBe('expected_before_fingerprint_mismatch');
  expect(await codeOf(send(queued(later, base)))).toBe('stale_base_revision');
  await eatMeals(service, ['lunch']);
  expect(await codeOf(send(queued(later, base)))).toBe('meal_already_confirmed');
  expect(await codeOf(send(queued(later, base), 'dish'))).toBe('patch_contract_not_found');
});

test('a batch is applied whole in one revision, or not at all', async () => {
  const { payloads, base_revision: base } = await offerPatches(service, {
    kind: 'stock',
    slots: ['lunch', 'snack', 'dinner'],
  });
  // The children keep their own ids, but the write as a whole goes under `the_batch`.
  const sendBatch = (children: object[]) =>
    service.call('solo', 'POST /plan/inventory-today/rebuild/apply/batch', {
      ...queued({ user_id: 'usr_solo', request_id: 'the_batch' }, base),
      mutations: children.map((child) => queued(child, base)),
    });
  await eatMeals(service, ['dinner']);
  const before = await today();
  // The eaten dinner alone spoils the batch; lunch and snack must stay as they were.
  expect(await codeOf(sendBatch(payloads))).toBe('meal_already_confirmed');
  expect(await today()).toEqual(before);

  const { body } = await sendBatch(payloads.slice(0, 2));
  // Two patches cost one revision, and the refused batch before them cost none.
  expect(body).toMatchObject({ new_revision: base + 1, delta: { patches: { length: 2 } } });
});

describe('direct edits of an item', () => {
  // The id is built from the edit itself: the same grams for the same meal give the same id, other
  // grams a new one. `fields` comes last, so a test can replace a default such as `item_index`.
  function edit(action: 'grams' | 'remove', mealIndex: number, fields: object) {
    return service.call('solo', `POST /plan/meal-item/${action}/apply`, {
      user_id: 'usr_solo',
      request_id: JSON.stringify([action, mealIndex, fields]),
      plan_id: 'mobile_week_plan',
      week_index: 2,
      ymd: '2025-03-19',
      day_index: 2,
      meal_index: mealIndex,
      meal_slot: null,
      item_index: 0,
      food_id: 'buckwheat_boiled',
      rebalance_other_unconfirmed_meals: true,
      ...fields,
    });
  }
  const setLunch = (from: number, to: number) => edit('grams', 1, { old_grams: from, new_grams: to });
  beforeEach(() =>
    offerPatches(service, { slots: ['lunch', 'dinner'], food_id: 'buckwheat_boiled', from_grams: 150 }),
  );

  test('an id that comes again is a repeat only while its result still stands', async () => {
    await setLunch(150, 120);
    expect((await setLunch(150, 120)).body.idempotent_replay).toBe(true);
    // Back at 150 g, the result of the first edit is gone, so its id is applied anew and lunch is
    // at 120 g again. An edit that still expects 150 g is then refused.
    await setLunch(120, 150);
    await setLunch(150, 120);
    expect((await today())?.meals[1]?.items[0]?.grams).toBe(120);
    expect(await codeOf(setLunch(150, 100))).toBe('grams_edit_item_grams_changed');
  });

  test('the meals still to be eaten make up for an edit', async () => {
    await eatMeals(service, ['breakfast']);
    const before = await today();
    await setLunch(150, 500);
    const after = await today();
    const lunchGain = Number(after?.meals[1]?.totals.kcal) - Number(before?.meals[1]?.totals.kcal);
    // Lunch grows by 350 g. The day may grow by less than half of that gain, so the other open
    // meals must give back the rest; the eaten breakfast stays out of it.
    expect(Number(after?.totals.kcal) - Number(before?.totals.kcal)).toBeLessThan(lunchGain / 2);
    expect(after?.meals[0]).toEqual(before?.meals[0]);
  });

  test('a removal may name the grams from before the last rebalance, but never another food', async () => {
    // Taking the item out of dinner rebalances lunch, so the 150 g named for lunch below are out
    // of date.
    await edit('remove', 3, { old_grams: 150 });
    expect((await today())?.meals[1]?.items[0]?.grams).not.toBe(150);
    expect(await codeOf(edit('remove', 1, { old_grams: 150, item_index: 1 }))).toBe('remove_item_changed');
    expect((await edit('remove', 1, { old_grams: 150 })).status).toBe(200);
  });
});
