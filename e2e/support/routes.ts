import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { SUPPLY_SELECTION } from '@/lib/supply/supplySelection';

const SOURCES = join(__dirname, '../../src');
const ROUTES_FOLDER = join(SOURCES, 'app');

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

const isRoute = (file: string) => /(^|\/)[^_+/][^/]*\.tsx$/.test(file);
const routeOf = (file: string) =>
  `/${file}`.replace(/\/\([^/]+\)|\.tsx$/g, '').replace(/\/index$/, '') || '/';

const files = readdirSync(ROUTES_FOLDER, { recursive: true, encoding: 'utf8' }).filter(isRoute);

/** Every route of the app, as its file names it: "/supply/[id]". */
export const ROUTES = files.map(routeOf).sort();

/** An address at which the route has something to show. */
export function exampleOf(route: string): string {
  const example = EXAMPLES[route] ?? '';
  return example.startsWith('/') ? example : route.replace(/\[.*?\]/g, 'nothing') + example;
}

const ROUTES_WITH_PARAMETERS = new Set(
  files
    .filter((file) => /\[|useLocalSearchParams/.test(file + readFileSync(join(ROUTES_FOLDER, file), 'utf8')))
    .map(routeOf),
);

export const takesParameters = (route: string) => ROUTES_WITH_PARAMETERS.has(route);

/** `addressId(address.returnDay)`, or a name that is quoted, as in a list of them. */
const READ_NAME = /(?:\baddress[A-Z]\w+\([^()]*(?:\(\))?\.|')([a-z]\w+)(?=[),'])/g;
/** `const { inbox, inquiry } = useLocalSearchParams()` */
const TAKEN_NAME = /[{,] (\w+)(?=[^{}]*\} = useLocalSearchParams)/g;

/** The names that some route reads from its address. The other words that such files quote do no harm. */
export const PARAMETERS = [...new Set([...SUPPLY_SELECTION, ...findParameters()])].sort();

function findParameters(): string[] {
  return (
    readdirSync(SOURCES, { recursive: true, encoding: 'utf8' })
      .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
      .map((file) => readFileSync(join(SOURCES, file), 'utf8'))
      .filter((source) => /addressValues'|useLocalSearchParams/.test(source))
      .flatMap((source) => [...source.matchAll(READ_NAME), ...source.matchAll(TAKEN_NAME)])
      .map(([, name = '']) => name)
      // In a browser the router itself fails at "?toString=", and at other names that every object has.
      .filter((name) => !(name in {}))
  );
}
