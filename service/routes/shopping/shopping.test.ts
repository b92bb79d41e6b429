/*
 * Tests the shopping routes through a running service: list contents, marks, stock entries and the
 * food catalog. Every test gets a new service at a fixed time, while helpers build request bodies
 * with a request id of their own. Most tests write through the routes or the control calls and
 * then read the list again, so they check what a later reader would see and not just the answer to
 * the write.
 */
import { startService, type TestService } from '@testing/startService';
import { COMPACT_CONTRACT } from '../../world/shopping/compactList';
import type { PersonalList } from '../../world/shopping/shoppingLists';
import {
  FAMILY_LIST,
  outcomeOf,
  OWN_LIST,
  readList,
  readWeek,
  rowOf,
  THIS_WEEK,
  WEEK,
} from '../family/family.fixture';
import { NOW, readPlan } from '../plan.fixture';

let service: TestService;
/**
 * Not reset between tests, so no two bodies built in this file share a request id.
 */
let requestCount = 0;
beforeEach(() => {
  jest.useFakeTimers({ now: new Date(NOW) });
  service = startService();
});

/**
 * Every call makes a new request. To send a true repeat, a test must keep the object and send it
 * twice.
 */
const write = (who = 'solo') => ({ ...WEEK, user_id: `usr_${who}`, request_id: `request:${++requestCount}` });
const mark = (
  item_key: string,
  is_purchased: boolean,
  planned_grams: number | null = null,
  who = 'solo',
) => ({
  ...write(who),
  ...{ item_key, food_id: item_key, is_purchased, planned_grams },
});
const sendMark = (body: object, who = 'solo') =>
  service.call(who, 'PUT /nutrition/shopping-list/week/item', body);

function enter(method: 'POST' | 'PUT' | 'DELETE', food_id: string, quantity: number, unit = 'g') {
  const path = `/nutrition/food-inventory/week/${method === 'POST' ? 'add' : 'item'}` as const;
  return service.call('solo', `${method} ${path}`, { ...write(), food_id, quantity, unit });
}

async function personalList(): Promise<PersonalList> {
  return (
    await service.call('solo', `GET /nutrition/shopping-list/week?user_id=usr_solo&weight_kg=&${THIS_WEEK}`)
  ).body;
}

const sum = (values: number[]) => values.reduce((a, b) => a + b, 0);

test('the personal list holds every position of the plan once, and its rows add up', async () => {
  const [plan, list] = [await readPlan(service), await personalList()];

  // A position is flattened to one string of date, meal index, item index, food and grams. Sorted
  // lists are compared, not sets, so a position listed twice would fail as surely as a missing
  // one.
  const planned = plan.week_plan.flatMap((day) =>
    day.meals.flatMap((meal, m) =>
      meal.items.map((item, i) => [day.ymd, m, i, item.food_id, item.grams].join()),
    ),
  );
  // The plan's own food and grams are compared here, because a row counts in bought weight, which
  // can differ from what the plan says.
  const listed = list.items.flatMap(({ sources }) =>
    sources.map((at) => [at.ymd, at.meal_index, at.item_index, at.plan_food_id, at.plan_grams].join()),
  );
  expect(listed.sort()).toEqual(planned.sort());
  for (const row of list.items) expect(row.total_grams).toBe(sum(row.sources.map(({ grams }) => grams)));
  expect(list.groups.flatMap(({ items }) => items)).toEqual(list.items);
});

test("the family's list is the sum of the members' own, and points into the family week", async () => {
  const [list, week] = [await readList(service), await readWeek(service)];
  const ownRows = [
    ...(await readList(service, 'family', OWN_LIST)).items,
    ...(await readList(service, 'family2', OWN_LIST)).items,
  ];

  // Two members who both need the same food have two own rows but one family row, hence the count
  // of distinct keys.
  expect(new Set(ownRows.map((row) => row.item_key)).size).toBe(list.items.length);
  for (const row of list.items) {
    const parts = ownRows.filter((own) => own.item_key === row.item_key);
    expect(row.total_grams).toBe(sum(parts.map((own) => own.total_grams)));
    // Only sources the owner may edit in the family's base are looked up in the week by their
    // three indices.
    for (const source of row.sources.filter((each) => each.family_base_editable_by_owner)) {
      // Members share a position in the family week, so their parts must add up to it: 60 g and 80
      // g would have to appear there as 140 g. Replacements are left out of the sum.
      const together = row.sources.filter(
        (each) => each.ymd === source.ymd && each.meal_index === source.meal_index && !each.replacement_id,
      );
      expect(
        week.week_plan[source.day_index]?.meals[source.meal_index]?.items[source.item_index],
      ).toMatchObject({
        food_id: source.plan_food_id,
        grams: sum(together.map((each) => each.plan_grams)),
      });
    }
  }
});

test('the compact form holds the same rows as the full one', async () => {
  await service.control('POST /__control/family/edit', { email: 'family' });
  const full = await readList(service);
  const { body } = await service.call(
    'family',
    `GET ${FAMILY_LIST}?${THIS_WEEK}&response_contract=${COMPACT_CONTRACT}`,
  );

  const fields: string[] = body.mobile_compact_metadata.source_fields;
  // Rebuilds a full source from a bare tuple, whose values stand in the order of source_fields.
  // Null and absent values both become undefined, which toEqual treats like a missing key. The
  // conversion travels as a flat food id and is nested again here.
  function sourceOf(tuple: unknown[]) {
    const named = Object.fromEntries(fields.map((name, at) => [name, tuple[at] ?? undefined]));
    const { shopping_conversion_from_food_id: from, ...source } = named;
    return { ...source, shopping_conversion: from && { from_food_id: from } };
  }
  const groups: { items: { sources: unknown[][] }[] }[] = body.groups;
  const rows = groups.flatMap(({ items }) =>
    items.map((row) => ({ ...row, sources: row.sources.map(sourceOf) })),
  );
  expect(rows).toEqual(full.items);
  expect(body.mobile_compact_metadata).toMatchObject({
    items_count: rows.length,
    sources_count: sum(rows.map((row) => row.sources.length)),
  });
});

test.each([
  ['family', FAMILY_LIST, ['family_member_base_item', 'my_family_base_item']],
  ['family', OWN_LIST, ['my_family_restriction']],
  ['family2', FAMILY_LIST, []],
] as const)('%s may change on %s only %j', async (who, path, scopes) => {
  const sources = (await readList(service, who, path)).items.flatMap((row) => row.sources);
  const editable = sources
    .filter((source) => source.can_replace_by_viewer)
    .map((source) => source.family_item_scope);
  // The scopes are sorted here, so the table above must list them alphabetically.
  expect([...new Set(editable)].sort()).toEqual(scopes);
});

test('a late copy of an old mark undoes nothing, and a second tick buys nothing more', async () => {
  const tick = mark('oats_dry', true, 500);
  await sendMark(tick);
  // The same tick under a new request id. It is no replay, yet the purchased grams below must stay
  // at 500 and not reach 1000.
  await sendMark(mark('oats_dry', true, 500));
  await sendMark(mark('oats_dry', false));

  const late = await sendMark(tick);

  // The replay repeats the first answer, is_purchased included, although the row has been unticked
  // since.
  expect(late.body).toMatchObject({ item_key: 'oats_dry', is_purchased: true, idempotent_replay: true });
  expect(rowOf(await personalList(), 'oats_dry')).toMatchObject({
    is_purchased: false,
    inventory_purchased_grams: 500,
    inventory_available_grams: 0,
  });
  // The tick was sent twice and counted as applied once.
  expect((await service.control('GET /__control/applications'))[tick.request_id]).toBe(1);
});

test("the family's marks are the head's, and a member's own list has marks of its own", async () => {
  // The item carries more keys than a row has; the schema drops the rest, and the is_purchased
  // beside the list decides.
  const many = { expected_family_id: 'fam_1', is_purchased: true, items: [mark('kiwi', true)] };
  const markMany = (who: string) => service.call(who, `PUT ${FAMILY_LIST}/items`, { ...write(who), ...many });
  // Both lists are read as family2, so any difference comes from the list and not from the reader.
  const ticked = async (path: `/${string}`) =>
    (await readList(service, 'family2', path)).items
      .filter((row) => row.is_purchased)
      .map((row) => row.item_key);

  expect(outcomeOf(await markMany('family2'))).toBe('403 family_owner_required');
  await markMany('family');
  await sendMark(mark('apple', true, null, 'family2'), 'family2');

  expect([await ticked(FAMILY_LIST), await ticked(OWN_LIST)]).toEqual([['kiwi'], ['apple']]);
});

test('confirmed meals eat the stock up in bought weight, and leave the tick', async () => {
  const [source] = rowOf(await personalList(), 'buckwheat_dry').sources;
  if (!source) throw new Error('The week has no buckwheat');
  // Buys exactly what the first planned meal needs, so that confirming this meal empties the
  // stock.
  await enter('POST', 'buckwheat_dry', source.grams);

  await service.control('POST /__control/confirm-meal', {
    email: 'solo',
    ymd: source.ymd,
    meal_slot: source.meal_slot,
  });

  const row = rowOf(await personalList(), 'buckwheat_dry');
  // The shortage shrinks by what was eaten: with 600 g in the row and 80 g bought and eaten, 520 g
  // are still short.
  expect(row).toMatchObject({
    is_purchased: true,
    inventory_consumed_grams: source.grams,
    inventory_available_grams: 0,
    inventory_shortage_grams: row.total_grams - source.grams,
  });
  // The stock stood at zero, so 0.25 kg shows as exactly 250 g.
  expect((await enter('POST', 'buckwheat_dry', 0.25, 'kg')).body.balances[0]).toMatchObject({
    available_grams: 250,
  });
});

test('what the family has at home stays when somebody joins who ate elsewhere, or leaves', async () => {
  const [eaten] = rowOf(await personalList(), 'buckwheat_dry').sources;
  const { ymd, meal_slot } = eaten ?? {};
  const stocked = { ...write('family'), food_id: 'buckwheat_dry', quantity: 500, unit: 'g' };
  await service.call('family', 'POST /family/nutrition/food-inventory/week/add', stocked);
  await service.control('POST /__control/confirm-meal', { email: 'solo', ymd, meal_slot });

  // The first round lets solo in, with a meal already confirmed outside the family; the second
  // takes them out again. The 500 g must survive both.
  for (const members of [['family2', 'solo'], ['family2']]) {
    await service.control('POST /__control/family/members', { email: 'family', members });
    expect(rowOf(await readList(service), 'buckwheat_dry').inventory_available_grams).toBe(500);
  }
});

test('food that is at home but not planned has a row until it is gone', async () => {
  await enter('POST', 'egg_raw', 1, 'pcs');
  await enter('POST', 'quail_egg_raw', 20, 'pcs');
  // Setting corrects what is there now and leaves the purchase on record: 20 eggs at 10 g make 200
  // g purchased, and 12 left make 120 g available. The hen's egg was entered earlier, yet the
  // changed food comes first.
  const corrected = await enter('PUT', 'quail_egg_raw', 12, 'pcs');

  expect(corrected.body.balances[0]).toMatchObject({ purchased_grams: 200, available_grams: 120 });
  expect(rowOf(await personalList(), 'quail_egg_raw')).toMatchObject({
    manual_stock: true,
    is_purchased: true,
    inventory_available_display: '12 шт',
  });
  await enter('DELETE', 'quail_egg_raw', 0);
  expect((await personalList()).items.map((row) => row.item_key)).not.toContain('quail_egg_raw');
  // Oats have no weight per piece, so they cannot be counted in pieces.
  expect(outcomeOf(await enter('POST', 'oats_dry', 2, 'pcs'))).toBe('422 piece_unit_not_supported');
});

test.each([
  ['Гречневая крупа', 'dry'],
  ['Куриная грудка', 'raw'],
  ['Йогурт греческий', 'ready'],
])('%s is bought for the stock in this state: %s', async (name, state) => {
  // The limit of 1 makes this a test of the ranking too: the best match itself must have the
  // expected state.
  const path = `/nutrition/food-inventory/catalog?limit=1&q=${encodeURIComponent(name)}` as const;
  const { body } = await service.call('solo', `GET ${path}`);
  expect(body.items[0].name).toContain(name);
  expect(body.items[0].purchase_state).toBe(state);
});
