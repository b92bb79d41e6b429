import { readdirSync } from 'node:fs';
import { join } from 'node:path';

const ROUTES_FOLDER = join(__dirname, '../../src/app');

const DAY = 'ymd=2026-03-11';
const FOOD = encodeURIComponent(JSON.stringify([{ name: 'Творог', grams: 100, per100: { kcal: 121 } }]));

/** What a route needs in its address before it shows something, for the member "solo" on the journeys' day. */
const EXAMPLES: Record<string, string> = {
  '/coached-ration': `?${DAY}`,
  '/day-panels/[day]': '/day-panels/2',
  '/plan/activity-day': `?${DAY}`,
  '/plan/auto-plan': `?${DAY}&meal_slot=lunch&items_snapshot=${FOOD}`,
  '/plan/day/[day]': '/plan/day/2',
  '/plan/meal-detail': `?${DAY}&meal_slot=lunch&items_snapshot=${FOOD}`,
  '/plan/nutrition-day': `?${DAY}`,
  '/plan/ration-builder': `?${DAY}`,
  '/plan/recipe-detail': '?recipe_id=borscht_classic',
  '/supply/[id]': '/supply/protein_module',
  '/supply/[id]/item/[itemId]':
    '/supply/protein_module/item/whey_flavored_protein?flavorMode=flavored&selectedTierId=m',
  '/supply/confirm': '?enrollmentId=enr_solo_ozon',
  '/supply/confirm.legacy': '?enrollmentId=enr_solo_ozon',
  '/supply/payment-result': '?status=success',
};

/** Every route of the app, as its file names it: "/supply/[id]". */
export const ROUTES = readdirSync(ROUTES_FOLDER, { recursive: true, encoding: 'utf8' })
  .filter((file) => /(^|\/)[^_+/][^/]*\.tsx$/.test(file))
  .map((file) => `/${file}`.replace(/\/\([^/]+\)|\.tsx$/g, '').replace(/\/index$/, '') || '/')
  .sort();

/** An address at which the route has something to show. */
export function exampleOf(route: string): string {
  const example = EXAMPLES[route] ?? '';
  return example.startsWith('/') ? example : route.replace(/\[.*?\]/g, 'nothing') + example;
}
