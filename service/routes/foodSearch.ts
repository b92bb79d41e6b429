/*
 * Searches foods by name and answers both with groups of variants and with one flat list. Supply
 * products are searched separately, on request, and appear only in the flat list.
 */
import { z } from 'zod';
import { wholeText } from '../frame/fields';
import { route, type Area } from '../frame/route';
import { foodPayload } from '../world/foods/foodPayload';
import { searchFoodGroups } from '../world/foods/foods';
import { wordsOf } from '../world/foods/nameWords';
import { SUPPLY_FOODS } from '../world/supplyFoods';

/**
 * Each asked word must begin some word of the name, in any order: "jui" and "app" fit a name with
 * the words "apple" and "juice".
 */
function searchSupplyFoods(query: string) {
  const asked = wordsOf(query);
  const fits = (name: string) => asked.every((start) => wordsOf(name).some((word) => word.startsWith(start)));
  // Without the length check a query with no words would match every product, since `every` is
  // true for an empty list.
  return asked.length > 0 ? SUPPLY_FOODS.filter(({ name }) => fits(name)) : [];
}

const searchFoods = route(
  'GET /nutrition/foods/search',
  { query: { q: z.string(), limit: wholeText(1, 100), include_supply_products: z.literal('1').optional() } },
  ({ query: { q, limit, include_supply_products: withSupply } }) => {
    const groups = searchFoodGroups(q)
      .slice(0, limit)
      .map(({ id, title, variants }) => ({ group_id: id, title, variants: variants.map(foodPayload) }));
    // Supply products come first and use up the shared limit: with a limit of 10 and 4 of them, at
    // most 6 variants follow. The groups are not shortened by this.
    const items = [...(withSupply ? searchSupplyFoods(q) : []), ...groups.flatMap((group) => group.variants)];
    return { items: items.slice(0, limit), groups };
  },
);

export const foodSearchArea: Area = { routes: [searchFoods] };
