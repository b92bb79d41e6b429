/*
 * Changes the food stock of a week by hand and lists the foods that can be entered. One table of
 * changes yields a personal and a family route for each entry; these differ only in the shelf they
 * resolve. Each write converts the quantity to bought grams, changes the stock, and answers with
 * fresh balances.
 */
import { z } from 'zod';
import { roundTo } from '@/lib/numbers';
import { refusal } from '../../frame/answer';
import { text, wholeText } from '../../frame/fields';
import { once } from '../../frame/once';
import { route, type Area } from '../../frame/route';
import type { Food } from '../../world/foods/food';
import { allFoods, foodById, knownFood, searchFoodGroups } from '../../world/foods/foods';
import { balancePayload, unitContractOf } from '../../world/shopping/shoppingWeek';
import { weekWrite } from '../weekFields';
import { familyShelf, personalShelf, type Shelf } from './shelves';

const entry = z.object({
  ...weekWrite,
  food_id: text,
  quantity: z.number().min(0),
  unit: z.enum(['g', 'kg', 'pcs']),
});

type Entry = z.output<typeof entry>;

/**
 * Removing is setting to zero: DELETE shares its path and change with PUT, and its body must carry
 * a quantity of exactly 0.
 */
const CHANGES = [
  { method: 'POST', path: 'add', change: 'add', body: entry.extend({ quantity: z.number().positive() }) },
  { method: 'PUT', path: 'item', change: 'set', body: entry },
  { method: 'DELETE', path: 'item', change: 'set', body: entry.extend({ quantity: z.literal(0) }) },
] as const;

function gramsOf(food: Food, { quantity, unit }: Entry): number {
  const perUnit = { g: 1, kg: 1000, pcs: food.pieceGrams }[unit];
  // Grams and kilograms always have a factor, so this refuses only pieces of a food with no piece
  // weight.
  if (!perUnit) throw refusal(422, 'piece_unit_not_supported', 'Этот продукт считают в граммах.');
  // With a rawPerReady of 1.25, 0.2 kg becomes 0.2 × 1000 × 1.25 = 250 g.
  return roundTo(quantity * perUnit * food.rawPerReady, 1);
}

/** Stock is kept as it is bought, so cooked food counts as what it was made of. */
function enter({ stock, sources }: Shelf, change: 'add' | 'set', sent: Entry) {
  const food = knownFood(sent.food_id);
  const basis = { stock, sources: sources() };
  stock[change](food.purchaseId, gramsOf(food, sent));
  // The set puts the changed food first and drops its second mention. It also keeps that food in
  // the answer if the stock no longer lists it.
  const changedFirst = new Set([food.purchaseId, ...stock.foodIds()]);
  return { ok: true, balances: [...changedFirst].map((foodId) => balancePayload(basis, foodId)) };
}

/**
 * The change goes to once together with the body, because the body alone does not tell an addition
 * from a correction.
 */
const stockRoutes = CHANGES.flatMap(({ method, path, change, body: schema }) => [
  route(
    `${method} /nutrition/food-inventory/week/${path}`,
    { body: z.intersection(schema, z.object({ user_id: text })) },
    ({ member, body }) =>
      once(member, body.request_id, [change, body], () => enter(personalShelf(member, body), change, body)),
  ),
  route(`${method} /family/nutrition/food-inventory/week/${path}`, { body: schema }, ({ member, body }) =>
    once(member, body.request_id, [change, body], () => enter(familyShelf(member, body), change, body)),
  ),
]);

const searchCatalog = route(
  'GET /nutrition/food-inventory/catalog',
  { query: { q: z.string(), limit: wholeText(1, 50) } },
  ({ query }) => {
    // Without a search text, only foods that are their own purchase form are listed, which is the
    // form stock is kept in.
    const foods = query.q
      ? searchFoodGroups(query.q).map(({ id }) => foodById(id))
      : allFoods().filter((food) => food.id === food.purchaseId);
    const items = foods.slice(0, query.limit).map((food) => ({
      food_id: food.id,
      name: food.name,
      purchase_state: food.state ?? 'ready',
      unit_contract: unitContractOf(food),
    }));
    return { items };
  },
);

export const inventoryArea: Area = { routes: [searchCatalog, ...stockRoutes] };
