/*
 * Runs the personal stock requests through the client against a test service that keeps state, so
 * an answer can depend on the requests before it. Every test starts with a fresh service and a
 * signed-in member at a fixed time. Faults set on the service stand in for answers it would not
 * give by itself.
 */
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { type JsonRecord, readRecords } from '../read';
import {
  addPersonalFoodInventory,
  applyPersonalFoodInventoryWeek,
  correctPersonalFoodInventory,
  previewPersonalFoodInventoryWeek,
  removePersonalFoodInventory,
  searchFoodInventoryCatalog,
} from './foodInventoryClient';
import { NOW, PANTRY, THIS_WEEK } from './shoppingRows.fixture';

const CATALOG = 'GET /nutrition/food-inventory/catalog';
const oats = { user_id: 'usr_solo', ...THIS_WEEK, food_id: 'oats_dry', quantity: 1, unit: 'kg' } as const;
let service: TestService;

beforeEach(async () => {
  jest.useFakeTimers({ now: NOW });
  service = startService();
  await signIn(service);
});

// Undefined and 0 both fall back to 30, since the client tests the limit for truthiness. 80 is cut
// to 50, while -5 is truthy and is raised to 1.
test.each([
  [undefined, '30'],
  [0, '30'],
  [80, '50'],
  [-5, '1'],
])('a search with the limit %p asks for %s foods', async (limit, asked) => {
  const [found] = await searchFoodInventoryCatalog(' греч ', limit);
  expect(found?.name).toMatch(/греч/i);
  expect(service.requests(CATALOG)[0]?.query).toEqual({ q: 'греч', limit: asked });
});

test('a catalogue answer without a list finds nothing', async () => {
  service.fault(CATALOG, { status: 200, body: '' });
  expect(await searchFoodInventoryCatalog('греч')).toEqual([]);
});

// Adding 1 kg gives 1000 grams, and correcting to 0.3 kg sets 300, not 1300. The removal still
// carries 1 kg here, but the client lays 0 g over it.
test('stock is added to, corrected and cleared, whatever amount the clearing names', async () => {
  const available = ({ balances }: JsonRecord) => readRecords(balances)[0]?.available_grams;
  expect(available(await addPersonalFoodInventory({ ...oats, request_id: 'stock_add' }))).toBe(1000);
  expect(
    available(await correctPersonalFoodInventory({ ...oats, quantity: 0.3, request_id: 'stock_set' })),
  ).toBe(300);
  expect(available(await removePersonalFoodInventory({ ...oats, request_id: 'stock_clear' }))).toBe(0);
});

test('a week is previewed with what is in stock, and applied as previewed', async () => {
  for (const food_id of PANTRY) {
    await addPersonalFoodInventory({ ...oats, food_id, quantity: 5, request_id: `stock_${food_id}` });
  }
  const week = { user_id: 'usr_solo', week_index: THIS_WEEK.week_index };
  const preview = await previewPersonalFoodInventoryWeek(week);
  // No request id was given, so the client made one that ends in the user and the week index.
  expect(service.requests('POST /nutrition').at(-1)?.body).toMatchObject({
    request_id: expect.stringMatching(/^inventory_preview:\w+:usr_solo:2$/),
  });

  const offer = { preview_id: String(preview.preview_id), base_revision: Number(preview.base_revision) };
  expect(await applyPersonalFoodInventoryWeek({ ...week, ...offer, request_id: 'apply_week' })).toMatchObject(
    {
      mutation_receipt: { request_id: 'apply_week', base_revision: offer.base_revision },
    },
  );
});

test("a refusal's message is its code", async () => {
  const inPieces = { ...oats, unit: 'pcs', request_id: 'stock_add' } as const;
  const code = 'piece_unit_not_supported';
  await expect(addPersonalFoodInventory(inPieces)).rejects.toMatchObject({
    status: 422,
    code,
    message: code,
    detail: { code },
  });

  // A body that is not JSON has no code, so the message falls back to the status and the raw text
  // is kept.
  service.fault('POST /nutrition', { status: 502, body: '<html>' });
  await expect(addPersonalFoodInventory(inPieces)).rejects.toMatchObject({
    message: 'HTTP_502',
    detail: { _raw: '<html>' },
  });
});
