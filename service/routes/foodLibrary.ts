/*
 * Keeps each member's own foods: listing, creating, editing and deleting them. All four routes
 * work on the one list that `ownFoodsOf` returns and change it in place. Deleting only marks a
 * food with a time, so each route decides for itself what a marked food means: the list hides it
 * unless asked, an edit refuses it, and a second delete accepts it.
 */
import { z } from 'zod';
import { refusal } from '../frame/answer';
import { text, wholeText } from '../frame/fields';
import { route, type Area } from '../frame/route';
import type { Member } from '../world/member';
import { acceptPer100, ownFoodsOf, sentPer100Schema, type OwnFood } from '../world/ownFoods';

const editable = z.object({
  title: text,
  brand: z.string().nullable(),
  default_amount: z.number().nullable(),
  default_unit: z.enum(['g', 'ml', 'pcs']),
  per100: sentPer100Schema,
});

/**
 * The defaults belong to creation only. `editable` has none, so a field left out of an edit stays
 * absent and keeps its stored value instead of being reset to null.
 */
const newFoodSchema = editable.extend({
  brand: editable.shape.brand.default(null),
  default_amount: editable.shape.default_amount.default(null),
  barcode: z.string().nullish(),
  source: z.enum(['manual', 'fooddb_copy', 'supply_catalog_copy']),
  source_food_id: z.string().nullable().default(null),
  tags: z.array(z.string()).default([]),
  visibility: z.literal('private'),
  request_id: text,
});

const params = { id: text };
/**
 * Lower case comes first, so that a capital Ё is replaced too: "Ёлка" and "елка" both become
 * "елка".
 */
const folded = (words: string) => words.toLowerCase().replaceAll('ё', 'е');

/**
 * Finds deleted foods as well, so a caller that must not touch them has to check `deleted_at`
 * itself.
 */
function ownFood(member: Member, id: string): OwnFood {
  const food = ownFoodsOf(member).find((each) => each.library_food_id === id);
  if (!food) throw notFound();
  return food;
}

const notFound = () => refusal(404, 'food_library_item_not_found', 'Продукт не найден.');

/**
 * The limit is applied after both filters, so it counts matches only. An empty query is contained
 * in every text and therefore lists everything, and a missing brand or barcode joins as an empty
 * string.
 */
const listFoods = route(
  'GET /nutrition/food-library/mine',
  {
    query: {
      q: z.string().default(''),
      limit: wholeText(1, 500).default(100),
      include_deleted: z.literal('true').optional(),
    },
  },
  ({ member, query }) => ({
    items: ownFoodsOf(member)
      .filter((food) => query.include_deleted || !food.deleted_at)
      .filter((food) => folded([food.title, food.brand, food.barcode].join(' ')).includes(folded(query.q)))
      .slice(0, query.limit),
  }),
);

const createFood = route(
  'POST /nutrition/food-library/mine',
  { body: newFoodSchema },
  ({ world, member, body }) => {
    // A repeated request id gets the food made the first time, with any later edits, and no second
    // one is added. This works because the stored item keeps its `request_id`.
    const created = ownFoodsOf(member).find((food) => food.request_id === body.request_id);
    if (created) return { item: created };
    const item = { ...body, per100: acceptPer100(body.per100), library_food_id: world.newId('uf_') };
    // New foods go to the front, so the list reads newest first and its limit cuts off the oldest.
    ownFoodsOf(member).unshift(item);
    return { item };
  },
);

const editFood = route(
  'PUT /nutrition/food-library/mine/:id',
  { params, body: editable.partial() },
  ({ member, params: { id }, body: { per100, ...fields } }) => {
    const food = ownFood(member, id);
    if (food.deleted_at) throw notFound();
    // Changes the stored object itself. `per100` is split from the other fields so that it passes
    // through `acceptPer100`; when it was not sent, `Object.assign` skips the undefined source and
    // the old values stay.
    return { item: Object.assign(food, fields, per100 && { per100: acceptPer100(per100) }) };
  },
);

const deleteFood = route(
  'DELETE /nutrition/food-library/mine/:id',
  { params },
  ({ world, member, params: { id } }) => {
    // `??=` keeps the time of the first deletion, so repeating the request succeeds and changes
    // nothing.
    ownFood(member, id).deleted_at ??= world.clock.iso();
    return { ok: true };
  },
);

export const foodLibraryArea: Area = {
  routes: [listFoods, createFood, editFood, deleteFood],
  describe: (member) => ({ own_foods: ownFoodsOf(member) }),
};
