import { plannedMeals } from '@service/world/plan/planWeeks';
import { eatMeals, offerPatch, offerPatches } from '@testing/planOffers';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { addFamilyFoodInventory, previewFamilyFoodInventoryWeek } from '../family/familyInventoryClient';
import { readList } from '../read';
import { NOW, PANTRY, THIS_WEEK } from '../shopping/shoppingRows.fixture';
import { enqueueFamilyInventoryTodayRebuildMutation } from './familyPatchMutations';
import {
  applyFamilyInventoryTodayRebuildBatchToPlan,
  applyFamilyInventoryTodayRebuildToPlan,
  applyFamilyRemainingMealRebalanceToPlan,
  applyInventoryTodayRebuildBatchToPlan,
  applyInventoryTodayRebuildToPlan,
  applyMealItemGramsEditToPlan,
  applyMealItemRemoveToPlan,
  applyRecipePatchToPlan,
  applyRemainingMealRebalanceToPlan,
} from './patchApplyClient';
import { makeMealItemGramsEditApplyRequestId, makeMealItemRemoveApplyRequestId } from './patchRequestIds';
import {
  enqueueInventoryTodayRebuildToPlanMutationBatch,
  enqueueRecipePatchToPlanMutation,
  enqueueRemainingMealRebalanceToPlanMutation,
} from './personalPatchMutations';
import { assertPersonalPlanMutationReceiptResponse } from './personalReceiptCheck';

let service: TestService;

beforeEach(async () => {
  jest.useFakeTimers({ now: NOW });
  service = startService();
  await signIn(service);
});
afterEach(signOut);

const lunchItems = () =>
  plannedMeals(service.member(), service.world.clock.today()).find(({ slot }) => slot === 'lunch')?.items ??
  [];

test.each([
  ['dish', enqueueRecipePatchToPlanMutation, applyRecipePatchToPlan],
  ['portions', enqueueRemainingMealRebalanceToPlanMutation, applyRemainingMealRebalanceToPlan],
] as const)(
  'a queued patch (%s) sent again after a lost answer gets a receipt that passes',
  async (kind, enqueue, apply) => {
    const offer = await offerPatch(service, { kind });
    const { payload, ...operation } = await enqueue(offer);
    service.fault('POST /plan', { lose: 'answer' });
    await expect(apply(payload)).rejects.toThrow('Network request failed');

    const reply = await apply(payload);
    const { user_id, request_id, patch_id, base_revision } = payload;
    const sent = { kind: operation.kind, user_id, request_id, patch_id, base_revision };
    expect(assertPersonalPlanMutationReceiptResponse(reply, sent)).toMatchObject({
      idempotent_replay: true,
      new_revision: service.member().personalRevision,
    });
    expect(lunchItems().map((item) => item.grams)).toEqual(
      offer.contract.materialized_items.map((item) => item.grams),
    );
  },
);

test('the service takes the meals of a queued rebuild as one write', async () => {
  const offers = await offerPatches(service, { kind: 'stock', slots: ['lunch', 'dinner'] });
  const { payload, request_id } = await enqueueInventoryTodayRebuildToPlanMutationBatch(offers);
  expect(await applyInventoryTodayRebuildBatchToPlan({ ...payload, request_id })).toMatchObject({
    mutation_receipt: { request_id, base_revision: offers.base_revision },
    delta: { patches: offers.contracts.map(({ patch_id }) => ({ patch_id })) },
  });
});

test('a direct rebuild answers with the applied patch', async () => {
  const { payload } = await offerPatch(service, { kind: 'stock' });
  expect(await applyInventoryTodayRebuildToPlan(payload)).toMatchObject({
    patch: { patch_id: payload.patch_id },
  });
});

test('grams set back and forth end as last set, although the first and third edit share an id', async () => {
  const { contract, payload } = await offerPatch(service, { from_grams: 150, to_grams: 120 });
  const { week_key, ymd, day_index, meal_index, meal_slot } = contract.target;
  const { user_id, plan_id, week_index } = payload;
  const food_id = lunchItems()[0]?.foodId;
  const place = { plan_id, week_index, ymd, day_index, meal_index, meal_slot, item_index: 0, food_id };
  const item = { ...place, user_id, rebalance_other_unconfirmed_meals: false };

  for (const [old_grams, new_grams] of [
    [150, 120],
    [120, 150],
    [150, 120],
  ]) {
    const request_id = makeMealItemGramsEditApplyRequestId({ ...place, week_key, old_grams, new_grams });
    await applyMealItemGramsEditToPlan({ ...item, request_id, old_grams, new_grams });
    expect(lunchItems()[0]).toMatchObject({ foodId: food_id, grams: new_grams });
  }

  const request_id = makeMealItemRemoveApplyRequestId({ ...place, week_key, old_grams: 120 });
  await applyMealItemRemoveToPlan({ ...item, request_id, old_grams: 120 });
  expect(lunchItems().map(({ foodId }) => foodId)).not.toContain(food_id);
});

test('a refusal carries its status and code, and names the call', async () => {
  const { payload } = await offerPatch(service);
  await eatMeals(service, ['lunch']);
  await expect(applyRemainingMealRebalanceToPlan(payload)).rejects.toMatchObject({
    message: 'remaining meal rebalance apply 409: meal_already_confirmed',
    status: 409,
    code: 'meal_already_confirmed',
    payload: { detail: { code: 'meal_already_confirmed' } },
  });

  service.fault('POST /plan', { status: 500, body: '<html>' });
  await expect(applyRecipePatchToPlan(payload)).rejects.toMatchObject({
    message: 'recipe patch apply 500',
    code: '',
    payload: { _raw: '<html>' },
  });
});

describe('in a family', () => {
  beforeEach(() => signIn(service, 'family'));

  test.each([
    ['portions', applyFamilyRemainingMealRebalanceToPlan],
    ['stock', applyFamilyInventoryTodayRebuildToPlan],
  ] as const)('a direct patch (%s) is applied', async (kind, apply) => {
    const { payload } = await offerPatch(service, { who: 'family', kind });
    expect(await apply(payload)).toMatchObject({ patch: { patch_id: payload.patch_id } });
  });

  test("the patches of the stock's preview are queued and applied as one write", async () => {
    for (const food_id of PANTRY) {
      await addFamilyFoodInventory({
        ...THIS_WEEK,
        food_id,
        quantity: 9,
        unit: 'kg',
        request_id: `stock_${food_id}`,
      });
    }
    const preview = await previewFamilyFoodInventoryWeek({ week_index: THIS_WEEK.week_index });
    const contracts = readList(preview?.apply_contracts);
    const { payload, request_id } = await enqueueFamilyInventoryTodayRebuildMutation({
      family_id: 'fam_1',
      ...THIS_WEEK,
      base_revision: Number(preview?.base_revision),
      preview_id: String(preview?.preview_id),
      contracts,
    });

    expect(await applyFamilyInventoryTodayRebuildBatchToPlan(payload)).toMatchObject({
      patches_count: contracts.length,
      mutation_receipt: { request_id },
    });
  });
});
