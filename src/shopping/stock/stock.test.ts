import { DAY_MS } from '@/lib/clock';
import { answerAlert, openShopping, type OpenShopping, pass } from '../shopping.fixture';
import { NOTHING_FOUND } from './catalogSearch';
import { inventoryAvailableDisplay } from './inventoryBalance';
import { amountInUnit, productChoice } from './stockProduct';

const CATALOG = 'GET /nutrition/food-inventory/catalog';
const ADD = 'POST /nutrition/food-inventory/week/add';
const FAILED = 'Не удалось выполнить действие. Попробуй ещё раз.';
const QUAIL_EGGS = 'quail_egg_raw';

async function save({ stock }: OpenShopping, quantityText: string) {
  stock.setQuantityText(quantityText);
  void stock.saveInventory();
  await pass();
}

async function addQuailEggs(shopping: OpenShopping, pieces: string) {
  const { stock } = shopping;
  stock.openInventorySheet('add');
  stock.setSearchText('перепел');
  await pass(250);
  stock.selectInventoryProduct(stock.get().sheet?.results.find((food) => food.food_id === QUAIL_EGGS) ?? {});
  await save(shopping, pieces);
}

test('a product is found, added in pieces, corrected and zeroed', async () => {
  const shopping = await openShopping();
  const { stock, row, rows, view, service } = shopping;

  await addQuailEggs(shopping, '0');
  expect(stock.get().sheet?.errorText).toBe('Укажи количество больше нуля.');
  stock.setQuantityText('20');
  expect(stock.get().sheet?.errorText).toBe('');
  await save(shopping, '20');
  expect(stock.get().sheet).toBeNull();
  expect(view.get().filter).toBe('all');
  expect(row(QUAIL_EGGS)).toMatchObject({ manual_stock: true, inventory_available_grams: 200 });

  stock.openInventorySheet('correct', row(QUAIL_EGGS));
  expect(stock.get().sheet).toMatchObject({ quantityText: '20', unit: 'pcs' });
  await save(shopping, '12');
  expect(row(QUAIL_EGGS).inventory_available_display).toBe('12 шт');

  service.hold('GET /nutrition/shopping-list');
  stock.confirmInventoryRemoval(row(QUAIL_EGGS));
  await answerAlert('Удалить');
  expect(rows().map(({ food_id }) => food_id)).not.toContain(QUAIL_EGGS);
});

test.each([
  ['solo', 'GET /nutrition/shopping-list', ADD],
  ['family', 'GET /family/nutrition/shopping-list', 'POST /family/nutrition/food-inventory/week/add'],
] as const)('%s sees a top-up before the list is read again', async (who, listRequest, addRequest) => {
  const shopping = await openShopping(who);
  const { stock, row, service } = shopping;
  service.hold(listRequest);

  stock.openInventorySheet('restock', row('oats_dry'));
  stock.setUnit('kg');
  await save(shopping, '1,5');

  expect(service.requests(addRequest)).toHaveLength(1);
  expect(row('oats_dry')).toMatchObject({ is_purchased: true, inventory_available_display: '1,5 кг' });
});

test('a top-up whose answer was lost shows in the list behind the sheet, and counts once when saved again', async () => {
  const shopping = await openShopping();
  const { stock, row, service } = shopping;
  service.fault(ADD, { lose: 'answer' });
  stock.openInventorySheet('restock', row('oats_dry'));

  await save(shopping, '500');
  expect(stock.get().sheet).toMatchObject({ quantityText: '500', errorText: FAILED });
  expect(row('oats_dry').inventory_available_grams).toBe(500);
  await pass(5000);
  stock.closeInventorySheet();
  stock.openInventorySheet('restock', row('oats_dry'));
  await save(shopping, '500');
  expect(row('oats_dry').inventory_available_grams).toBe(500);

  await pass(5000);
  service.fault(ADD, { lose: 'answer' });
  stock.openInventorySheet('restock', row('oats_dry'));
  await save(shopping, '500');
  expect(row('oats_dry').inventory_available_grams).toBe(1000);
  stock.closeInventorySheet();

  // The next day's packet.
  await pass(DAY_MS);
  stock.openInventorySheet('restock', row('oats_dry'));
  await save(shopping, '500');
  expect(row('oats_dry').inventory_available_grams).toBe(1500);
});

test('a rounded amount that is saved untouched leaves the stock as it was', async () => {
  const shopping = await openShopping();
  const { stock, row } = shopping;
  stock.openInventorySheet('restock', row('oats_dry'));
  await save(shopping, '1250');
  const inKg = { ...row('oats_dry'), inventory_unit_contract: { default_input_unit: 'kg' } };

  stock.openInventorySheet('correct', inKg);
  expect(stock.get().sheet?.quantityText).toBe('1,3');
  void stock.saveInventory();
  await pass(1000);
  expect(stock.get().sheet).toBeNull();
  expect(row('oats_dry').inventory_available_grams).toBe(1250);

  stock.openInventorySheet('correct', row('oats_dry'));
  stock.setUnit('kg');
  expect(stock.get().sheet?.quantityText).toBe('1,3');
  void stock.saveInventory();
  await pass(1000);
  expect(row('oats_dry').inventory_available_grams).toBe(1250);

  stock.openInventorySheet('correct', inKg);
  await save(shopping, '1,3');
  expect(row('oats_dry').inventory_available_grams).toBe(1300);
});

test('while saving, the sheet neither closes nor sends again', async () => {
  const shopping = await openShopping();
  const { stock, row, service } = shopping;
  service.hold(ADD);
  stock.openInventorySheet('restock', row('oats_dry'));

  await save(shopping, '500');
  await save(shopping, '500');
  stock.closeInventorySheet();

  expect(stock.get().sheet).not.toBeNull();
  expect(service.requests(ADD)).toHaveLength(1);
});

test.each(['0', '', '-2', 'много'])('the quantity %p is not sent', async (quantityText) => {
  const shopping = await openShopping();
  shopping.stock.openInventorySheet('restock', shopping.row('oats_dry'));
  await save(shopping, quantityText);
  expect(shopping.stock.get().sheet?.errorText).toBe('Укажи количество больше нуля.');
  expect(shopping.service.attempts(ADD)).toEqual([]);
});

test("the family's balance does not land on the own list that the head switched to meanwhile", async () => {
  const { stock, list, row, service, togglePurchase } = await openShopping('family');
  const zeroing = service.hold('DELETE /family/nutrition/food-inventory');
  stock.confirmInventoryRemoval(row('oats_dry'));
  await answerAlert('Удалить');
  list.switchMode('mine');
  await pass();
  void togglePurchase(row('oats_dry'));
  await pass(1000);

  service.hold('GET /family/nutrition/my-shopping-list');
  zeroing.release();
  await pass();

  expect(row('oats_dry').is_purchased).toBe(true);
});

test('a zeroing that fails says so and leaves the row', async () => {
  const shopping = await openShopping();
  await addQuailEggs(shopping, '20');
  shopping.service.fault('DELETE /nutrition/food-inventory', { status: 500 });

  shopping.stock.confirmInventoryRemoval(shopping.row(QUAIL_EGGS));
  await answerAlert('Удалить');

  expect(await answerAlert()).toEqual(['Запас', FAILED]);
  expect(shopping.row(QUAIL_EGGS).inventory_available_grams).toBe(200);
});

test("a family's stock is closed to everybody but its head", async () => {
  const { stock } = await openShopping('family2');
  stock.openInventorySheet('add');
  expect(await answerAlert()).toEqual(['Запас', 'Общий запас может менять только глава группы.']);
  expect(stock.get().sheet).toBeNull();
});

test('the search waits for a pause in typing, and drops the answer to a text that is gone', async () => {
  const { stock, service } = await openShopping();
  stock.openInventorySheet('add');
  const slow = service.hold(CATALOG);
  for (const text of ['гр', 'гре', 'греч']) {
    stock.setSearchText(text);
    await pass(200);
  }
  await pass(50);
  expect(stock.get().sheet?.isSearching).toBe(true);

  stock.setSearchText('г');
  slow.release();
  await pass(1000);
  expect(stock.get().sheet).toMatchObject({ results: [], isSearching: false });
  expect(service.requests(CATALOG).map(({ query }) => query.q)).toEqual(['греч']);

  stock.setSearchText('щщщ');
  await pass(250);
  expect(stock.get().sheet?.errorText).toBe(NOTHING_FOUND);
});

test.each([
  [{ default_input_unit: 'pcs', piece_grams: 60 }, 150, '2,5', '2,5 шт'],
  [{ default_input_unit: 'pcs', piece_grams: 60 }, 117, '2', '2 шт'],
  [{ default_input_unit: 'kg' }, 1500, '1,5', '1,5 кг'],
  [undefined, 0, '0', '—'],
])('under the contract %j, %d g are entered as %p and shown as %p', (contract, grams, entered, shown) => {
  expect(amountInUnit(productChoice({}, contract), grams)).toBe(entered);
  expect(inventoryAvailableDisplay({ inventory_unit_contract: contract }, grams)).toBe(shown);
});
