/*
 * Follows the shopping list from the client and the mutation queue to a test service and back.
 * Where rows are marked, their keys are first read from the list, and the list is read again to
 * see what the service kept. The clock is fixed, which makes the query's timestamp predictable,
 * and each test signs in anew and signs out at the end.
 */
import { timesApplied } from '@service/frame/once';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { getMutationOutboxOperations } from '../mutationOutbox/runtime';
import {
  getNutritionShoppingListWeek,
  setNutritionShoppingListItemPurchased,
  setNutritionShoppingListItemsPurchased,
} from './shoppingListClient';
import { enqueueNutritionShoppingListItemPurchased } from './shoppingMutations';
import { boughtKeysOf, keysOf, NOW, rowsOf, THIS_WEEK } from './shoppingRows.fixture';

const LIST = 'GET /nutrition/shopping-list/week';
const user_id = 'usr_solo';
const mark = { user_id, ...THIS_WEEK, item_key: 'oats_dry', is_purchased: true };
let service: TestService;

beforeEach(async () => {
  jest.useFakeTimers({ now: NOW });
  service = startService();
  await signIn(service);
});
afterEach(signOut);

const getList = () => getNutritionShoppingListWeek({ user_id });

test('the week is asked for with what the profile has, and with defaults for what it lacks', async () => {
  const week = await getNutritionShoppingListWeek({
    user_id,
    goal: '',
    weight_kg: 0,
    week_index: NaN,
    auto_week: 0,
    religion: 'halal',
    allergies: [' орехи ', ' ', 'рыба & соя'],
    days_per_week: 0,
    ramp_in_weeks: null,
    equipment: 'gym',
  });
  expect(week).toMatchObject({ ok: true, ...THIS_WEEK });
  // Comparing entries checks the order and the absence of keys as well. The empty goal, the null
  // ramp and the unset fields are left out, the weight 0 goes out blank, NaN becomes 0, and an
  // `auto_week` of 0 becomes 1, while 0 days stay 0.
  expect(Object.entries(service.requests(LIST)[0]?.query ?? {})).toEqual(
    Object.entries({
      user_id,
      weight_kg: '',
      week_index: '0',
      auto_week: '1',
      planner: 'v2',
      allergies: ['орехи', 'рыба & соя'],
      religion: 'halal',
      days_per_week: '0',
      equipment: 'gym',
      t: String(NOW.getTime()),
    }),
  );
});

test('a queued mark sent again after a lost answer is applied once', async () => {
  const [item_key = ''] = keysOf(rowsOf(await getList()));
  const operation = await enqueueNutritionShoppingListItemPurchased({
    ...mark,
    item_key,
    planned_grams: 250.5,
  });
  expect(operation).toMatchObject({
    actor: { user_id, account_id: 'acc_solo' },
    request_id: expect.stringMatching(`^shopping_item:\\w+:2026-03-09:${item_key}$`),
    scope: { ...THIS_WEEK, list_scope: 'personal', item_id: item_key },
    payload: { food_id: null, planned_grams: 250.5 },
    optimistic_effect: { entity_key: `shopping:personal:2026-03-09:${item_key}`, is_purchased: true },
  });

  // The service applies the mark but its answer is lost. The second send has the same payload,
  // request id included, by which the service can tell the repeat.
  service.fault('PUT /nutrition', { lose: 'answer' });
  await expect(setNutritionShoppingListItemPurchased(operation.payload)).rejects.toThrow(
    'Network request failed',
  );
  expect(await setNutritionShoppingListItemPurchased(operation.payload)).toMatchObject({
    ok: true,
    item_key,
  });
  expect(timesApplied(service.world, String(operation.request_id))).toBe(1);
  expect(boughtKeysOf(await getList())).toEqual([item_key]);
});

// A blank request id is refused, not replaced by a new one, and a mark for a user other than the
// signed-in one is refused too. Neither leaves anything in the outbox.
test.each([
  [{ request_id: '  ' }, 'mutation_request_id_required'],
  [{ user_id: 'usr_ward' }, 'mutation_outbox_active_account_mismatch'],
])('a mark with %j is not queued', async (fields, code) => {
  await expect(enqueueNutritionShoppingListItemPurchased({ ...mark, ...fields })).rejects.toThrow(code);
  expect(await getMutationOutboxOperations()).toEqual([]);
});

test('several rows are marked in one request, also those without a sensible amount', async () => {
  const keys = keysOf(rowsOf(await getList())).slice(0, 3);
  const items = keys.map((item_key, position) => ({ item_key, planned_grams: [0, -5, NaN][position] }));
  await setNutritionShoppingListItemsPurchased({ ...mark, request_id: 'mark_three', items });
  expect(boughtKeysOf(await getList())).toEqual(keys);
});

// The code is taken from the detail, trimmed, and the outer one counts only when the detail offers
// none. 'no plan' with its inner space and a text of 161 characters do not pass as codes, so the
// status stands in, and the message then ends after it.
test.each([
  [{ detail: { code: ' no_plan ' } }, 'no_plan', 'shopping list week 409: no_plan'],
  [{ detail: 'no_plan', code: 'outer' }, 'no_plan', 'shopping list week 409: no_plan'],
  [{ detail: [], code: 'outer' }, 'outer', 'shopping list week 409: outer'],
  [{ detail: { code: 'no plan' }, code: 'outer' }, 'HTTP_409', 'shopping list week 409'],
  [{ detail: 'x'.repeat(161) }, 'HTTP_409', 'shopping list week 409'],
])('a refusal with %j has the code %s', async (body, code, message) => {
  service.fault(LIST, { status: 409, body });
  await expect(getList()).rejects.toMatchObject({
    status: 409,
    code,
    message,
    detail: body.detail,
    payload: body,
  });
});
