/*
 * Checks the family shopping and stock calls from end to end against a test service, with the
 * clock fixed at `NOW`. Lists are read in full, compact and personal form, and a table ties the
 * parameters of a list to the query that goes out. Tests that change something judge the result by
 * a list read afresh or by the balance in the answer. Signing out after each test keeps its
 * session from reaching the next.
 */
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { readRecord, readRecords } from '../read';
import { boughtKeysOf, keysOf, NOW, rowsOf, THIS_WEEK } from '../shopping/shoppingRows.fixture';
import {
  addFamilyFoodInventory,
  correctFamilyFoodInventory,
  removeFamilyFoodInventory,
} from './familyInventoryClient';
import { enqueueFamilyNutritionShoppingListItemPurchased } from './familyMutations';
import {
  FAMILY_WEEK_SHOPPING_MOBILE_COMPACT_CONTRACT as response_contract,
  getFamilyNutritionMyShoppingListWeek,
  getFamilyNutritionShoppingListWeek as getList,
  setFamilyNutritionShoppingListItemPurchased,
  setFamilyNutritionShoppingListItemsPurchased,
} from './familyShoppingClient';

const LIST = 'GET /family/nutrition/shopping-list/week';
let service: TestService;

beforeEach(async () => {
  jest.useFakeTimers({ now: NOW });
  service = startService();
  await signIn(service, 'family');
});
afterEach(signOut);

test('a week gives the same rows in the full and in the compact form', async () => {
  const [full, compact] = [await getList(), await getList({ response_contract })];
  expect(compact).toMatchObject({ response_contract, items: [] });
  // Without this, two answers with no rows at all would pass as the same.
  expect(rowsOf(full).length).toBeGreaterThan(10);
  expect(compact?.groups).toEqual(full?.groups);
});

test('a compact week that counts one source more than it has fails to load', async () => {
  // The rows stay as they are; only the count that the decoder holds them against is one too high.
  service.tamper<{ mobile_compact_metadata: { sources_count: number } }>(LIST, (week) => {
    week.mobile_compact_metadata.sources_count += 1;
  });
  await expect(getList({ response_contract })).rejects.toThrow(
    'family_week_shopping_mobile_compact_decode_invalid',
  );
});

// `snapshot_only` counts when it equals 1 as a number, so '1' sends it along with the trimmed week
// key, and 2 drops both. A revision of -3 is raised to 0, while 2.5 and null are left out.
test.each([
  [{}, 'week_index=0&auto_week=1&planner=v2&debug=0'],
  [
    {
      week_index: '3',
      auto_week: 0,
      snapshot_only: '1',
      reconciliation_week_key: ' 2026-03-09 ',
      min_family_plan_revision: -3,
    },
    'week_index=3&auto_week=0&planner=v2&debug=0&snapshot_only=1&reconciliation_week_key=2026-03-09&min_family_plan_revision=0',
  ],
  [
    {
      week_index: 2,
      auto_week: 'yes',
      snapshot_only: 2,
      reconciliation_week_key: '2026-03-09',
      min_family_plan_revision: 2.5,
    },
    'week_index=2&auto_week=0&planner=v2&debug=0',
  ],
  [{ min_family_plan_revision: null, response_contract: ' ' }, 'week_index=0&auto_week=1&planner=v2&debug=0'],
])('%j asks for %s', async (params, query) => {
  await getList(params);
  const [request] = service.requests(LIST);
  // Compared as a list of pairs, so the order of the parameters is tested too, and that nothing
  // else was sent.
  expect(Object.entries(request?.query ?? {})).toEqual([...new URLSearchParams(query)]);
  expect(request?.headers).toMatchObject({ 'content-type': 'application/json' });
});

test('a prepared list below the wanted revision is not ready', async () => {
  // One above the current revision is the smallest one that the prepared list can't meet.
  const revision = Number((await getList())?.family_plan_revision);
  await expect(getList({ snapshot_only: 1, min_family_plan_revision: revision + 1 })).rejects.toMatchObject({
    status: 409,
    code: 'family_snapshot_not_ready',
  });
});

test("a member's own list holds their portions only", async () => {
  const sources = rowsOf(await getFamilyNutritionMyShoppingListWeek()).flatMap((row) =>
    readRecords(row.sources),
  );
  // Comparing sets also fails when there are no sources at all.
  expect(new Set(sources.map((source) => source.portion_user_id))).toEqual(new Set(['usr_family']));
});

test('rows are marked together, and a queued mark takes one of them back', async () => {
  const [first = '', second = ''] = keysOf(rowsOf(await getList()));
  const items = [
    { item_key: first, planned_grams: 250.5 },
    { item_key: second, planned_grams: NaN },
  ];
  // A `planned_grams` that is no number doesn't stop the second row from being marked.
  await setFamilyNutritionShoppingListItemsPurchased({
    ...THIS_WEEK,
    expected_family_id: 'fam_1',
    is_purchased: true,
    request_id: 'mark_both',
    items,
  });
  expect(boughtKeysOf(await getList())).toEqual([first, second]);

  const mark = { family_id: 'fam_1', item_key: first, is_purchased: false };
  // The payload that the queue made is sent as it is, so the two functions must agree on its
  // fields.
  const { payload } = await enqueueFamilyNutritionShoppingListItemPurchased({ ...THIS_WEEK, ...mark });
  expect(await setFamilyNutritionShoppingListItemPurchased(payload)).toMatchObject({ ok: true, ...mark });
  expect(boughtKeysOf(await getList())).toEqual([second]);
});

test("the head adds to the family's stock, corrects and clears it; another member may not", async () => {
  const oats = { ...THIS_WEEK, food_id: 'oats_dry' };
  const available = (answer: unknown) => readRecords(readRecord(answer).balances)[0]?.available_grams;
  const oneKg = { ...oats, quantity: 1, unit: 'kg' } as const;
  // Amounts go in as kilograms and come back in grams: adding 1 kg gives 1000, and correcting to
  // 0.3 kg gives 300, not 1300, because a correction replaces the balance.
  expect(available(await addFamilyFoodInventory({ ...oneKg, request_id: 'stock_add' }))).toBe(1000);
  expect(
    available(await correctFamilyFoodInventory({ ...oneKg, quantity: 0.3, request_id: 'stock_set' })),
  ).toBe(300);
  expect(available(await removeFamilyFoodInventory({ ...oneKg, request_id: 'stock_clear' }))).toBe(0);

  await signIn(service, 'family2');
  await expect(addFamilyFoodInventory({ ...oneKg, request_id: 'stock_add_2' })).rejects.toMatchObject({
    code: 'family_owner_required',
  });
});
