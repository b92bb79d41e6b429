import { refreshPlanSnapshot } from '@/lib/planStore/planRefresh';
import { getPlanStoreState } from '@/lib/planStore/planStore';
import { PANTRY, THIS_WEEK } from '@/lib/shopping/shoppingRows.fixture';
import { answerAlert, openShopping, type OpenShopping, pass } from '../shopping.fixture';

const PREVIEW = 'POST /nutrition/food-inventory/week/preview';
const APPLY = 'POST /nutrition/food-inventory/week/apply';
const CURRENT_PLAN = { userId: 'usr_solo' };

async function openWithStock(who: 'solo' | 'family' = 'solo') {
  const shopping = await openShopping(who, { week_index: String(THIS_WEEK.week_index) });
  for (const food_id of PANTRY) {
    const entry = { ...THIS_WEEK, food_id, quantity: 5, unit: 'kg', request_id: `stock_${food_id}` };
    await (who === 'solo'
      ? shopping.service.call(who, 'POST /nutrition/food-inventory/week/add', {
          ...entry,
          user_id: 'usr_solo',
        })
      : shopping.service.call(who, 'POST /family/nutrition/food-inventory/week/add', entry));
  }
  return shopping;
}

async function preview({ allocation }: OpenShopping) {
  void allocation.previewAllocation();
  await pass();
}

async function apply({ allocation }: OpenShopping) {
  void allocation.applyAllocation();
  return answerAlert();
}

const plannedGrams = ({ rows }: OpenShopping) => rows().map((row) => [row.food_id, row.total_grams]);

test('an allocation changes the list and the plan that Today and the plan tab show', async () => {
  const shopping = await openWithStock();
  await refreshPlanSnapshot(CURRENT_PLAN);
  const before = { plan: getPlanStoreState(CURRENT_PLAN).plan, grams: plannedGrams(shopping) };

  await preview(shopping);
  expect((await apply(shopping))[0]).toBe('Рацион обновлён');

  expect(shopping.allocation.get().preview).toBeNull();
  expect(getPlanStoreState(CURRENT_PLAN).metadata?.source).toBe('mutation_receipt');
  expect(getPlanStoreState(CURRENT_PLAN).plan).not.toEqual(before.plan);
  expect(plannedGrams(shopping)).not.toEqual(before.grams);
});

test('an allocation with an unreadable receipt counts, and the plan is fetched anew', async () => {
  const shopping = await openWithStock();
  const { state: before } = await refreshPlanSnapshot(CURRENT_PLAN);
  shopping.service.tamper(APPLY, (answer) => ({ ...answer, mutation_receipt: null }));

  await preview(shopping);

  expect((await apply(shopping))[0]).toBe('Рацион обновлён');
  expect(getPlanStoreState(CURRENT_PLAN).plan?.week_plan).not.toEqual(before.plan?.week_plan);
});

test('an allocation whose answer was lost shows in the list and in the plan', async () => {
  const shopping = await openWithStock();
  const { state: before } = await refreshPlanSnapshot(CURRENT_PLAN);
  const grams = plannedGrams(shopping);
  await preview(shopping);
  shopping.service.fault(APPLY, { lose: 'answer' });

  expect((await apply(shopping))[0]).toBe('Распределение');

  expect(plannedGrams(shopping)).not.toEqual(grams);
  expect(getPlanStoreState(CURRENT_PLAN).plan?.week_plan).not.toEqual(before.plan?.week_plan);
});

test.each([
  ['inventory_week_preview_stale', 'Запас или рацион изменились.', false],
  ['stale_base_revision', 'Запас или рацион уже изменились.', true],
])('the refusal %s reads "%s"; the sheet stays open: %p', async (code, text, staysOpen) => {
  const shopping = await openWithStock();
  await preview(shopping);
  shopping.service.fault(APPLY, { status: 409, code });

  expect(await apply(shopping)).toEqual(['Распределение', expect.stringContaining(text)]);
  expect(shopping.allocation.get().preview !== null).toBe(staysOpen);
});

test('a preview refused for want of a weight is asked for once more, and only once', async () => {
  const shopping = await openWithStock();
  const refusal = { status: 422, code: 'profile_weight_required' };
  shopping.service.fault(PREVIEW, { ...refusal, times: 3 });

  await preview(shopping);
  expect(await answerAlert()).toEqual(['Распределение', 'Сначала укажи вес в профиле.']);

  await preview(shopping);
  expect(shopping.allocation.get()).toMatchObject({ preview: { can_apply: true }, isLoading: false });
});

test("a family's allocation is queued, and holds further changes of the stock until it has arrived", async () => {
  const shopping = await openWithStock('family');
  const before = plannedGrams(shopping);
  await preview(shopping);
  const sending = shopping.service.hold('POST /family', 'request');

  expect((await apply(shopping))[0]).toBe('Распределение началось');
  await preview(shopping);
  shopping.stock.openInventorySheet('add');
  expect([(await answerAlert())[0], (await answerAlert())[0]]).toEqual(Array(2).fill('Список обновляется'));

  sending.release();
  await pass(10_000);
  expect(shopping.list.get()).toMatchObject({ isAwaitingAmounts: false, notice: null, loadError: '' });
  expect(plannedGrams(shopping)).not.toEqual(before);
});

test("a family's preview without its patches cannot be applied", async () => {
  const shopping = await openWithStock('family');
  shopping.service.tamper('POST /family', (answer) => ({ ...answer, apply_contracts: [] }));
  await preview(shopping);
  expect((await apply(shopping))[1]).toMatch(/^Расчёт не успел сохраниться/);
});

test("a family's preview does not open over the head's own list", async () => {
  const shopping = await openWithStock('family');
  const slow = shopping.service.hold('POST /family');
  await preview(shopping);

  shopping.list.switchMode('mine');
  slow.release();
  await pass();

  expect(shopping.allocation.get()).toMatchObject({ preview: null, isLoading: false });
});
