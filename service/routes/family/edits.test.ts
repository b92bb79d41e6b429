/*
 * Checks writes to a family's shared week: replacing food, removing it, sending a batch again and
 * changing one's own portions. Each test starts with a new service and a first reading of the
 * family list. The helpers build request bodies from such a reading, so their base revision and
 * positions are as old as the list they are given; after a write that moved the plan, a test reads
 * the list again and passes the new one on. Outcomes are checked by reading lists, weeks and
 * counters back, besides the answer itself.
 */
import { startService, type TestService } from '@testing/startService';
import { timesApplied } from '../../frame/once';
import type { FamilyList } from '../../world/shopping/shoppingLists';
import { NOW } from '../plan.fixture';
import {
  FAMILY_LIST,
  outcomeOf,
  OWN_LIST,
  readList,
  readWeek,
  rowOf,
  THIS_WEEK,
  WEEK,
} from './family.fixture';

const REPLACE = 'POST /family/nutrition/replace-base-food/batch';
const REMOVE = `POST ${FAMILY_LIST}/item/remove/batch` as const;

let service: TestService;
let list: FamilyList;
beforeEach(async () => {
  jest.useFakeTimers({ now: new Date(NOW) });
  service = startService();
  list = await readList(service);
});

/**
 * The request id comes from the name alone, so the same name gives the same id; tests that send
 * twice must choose another one if they mean a new request. The base is the revision that the
 * sender has seen.
 */
const batch = (name: string, base: number) => ({
  ...WEEK,
  request_id: `request:${name}`,
  mutation_contract_version: 1,
  base_revision: base,
  expected_family_id: 'fam_1',
  plan_id: 'mobile_family_week_plan',
  reason: 'test',
});

/** One source for each meal, as the shopping list picks them. */
function positionsOf(shown: FamilyList, key: string) {
  const sources = rowOf(shown, key).sources;
  // A meal gives one source for each portion. Keyed by day and meal, sources at 0:1, 0:1 and 2:1
  // come down to two positions, the later source of a pair taking the place of the earlier.
  return [...new Map(sources.map((source) => [`${source.day_index}:${source.meal_index}`, source])).values()];
}

/**
 * The keys are foods as the shopping list names them, but the targets name foods as planned in the
 * meal. A position that was replaced before is addressed by the food first planned there: after
 * buckwheat gave way to bulgur, old_food_id is still buckwheat_boiled.
 */
function replacement(key: string, newFoodId: string, shown = list) {
  return {
    ...batch(`${key}>${newFoodId}`, shown.family_plan_revision),
    new_food_id: newFoodId,
    targets: positionsOf(shown, key).map((source) => ({
      day_index: source.day_index,
      meal_index: source.meal_index,
      old_food_id: source.family_base_replaced_from_food_id ?? source.plan_food_id,
    })),
  };
}

function removal(key: string, shown = list, rebalance = false) {
  // Only a member's own list has a source. It decides three things together: which counter the
  // base is taken from, the scope, and whose food is meant. A base from the other counter would
  // not describe the list being changed.
  const isOwn = shown.source !== undefined;
  return {
    ...batch(`remove:${key}`, isOwn ? shown.member_projection_revision : shown.family_plan_revision),
    planner: 'v2',
    target_scope: isOwn ? 'member_restriction' : 'family_base',
    target_user_id: isOwn ? shown.user_id : null,
    targets: positionsOf(shown, key).map(
      ({ day_index, meal_index, meal_slot, item_index, plan_food_id }) => ({
        ...{ day_index, meal_index, meal_slot, item_index },
        food_id: plan_food_id,
        old_grams: null,
        rebalance_other_unconfirmed_meals: rebalance,
      }),
    ),
  };
}

const totalsOf = ({ items }: FamilyList) =>
  Object.fromEntries(items.map((row) => [row.item_key, row.total_grams]));
const fence = async (who = 'family') => (await readWeek(service, who)).family_dependency_fence;

describe('replacing shared food', () => {
  test('every portion follows in the cooked form, and no other row moves', async () => {
    const sent = replacement('buckwheat_dry', 'bulgur_dry');
    const { body } = await service.call('family', REPLACE, sent);

    const after = await readList(service);
    // The old row is taken out of the expected totals and the new one may have any weight, so the
    // exact match requires every other row to keep its grams.
    const { buckwheat_dry: _gone, ...others } = totalsOf(list);
    expect(totalsOf(after)).toEqual({ ...others, bulgur_dry: expect.any(Number) });
    const { sources } = rowOf(after, 'bulgur_dry');
    // Targets count meals, sources count portions, and each shared meal has a portion for both
    // members.
    expect(sources).toHaveLength(2 * sent.targets.length);
    expect(sources[0]).toMatchObject({
      plan_food_id: 'bulgur_boiled',
      family_base_replaced_from_food_id: 'buckwheat_boiled',
      family_base_editable_by_owner: true,
    });
    expect(body.delta.replacements).toMatchObject(sent.targets);
    // The grams reported in the answer must add up to those on the list read afterwards. An empty
    // array fails too, as reduce without a first value throws on it.
    const sum = (grams: number[]) => grams.reduce((a, b) => a + b);
    expect(sum(body.replacements.map((made: { new_grams: number }) => made.new_grams))).toBe(
      sum(sources.map((source) => source.plan_grams)),
    );
    expect(body.new_revision).toBe(after.family_plan_revision);
  });

  test('a position is still found by the food first planned there', async () => {
    await service.call('family', REPLACE, replacement('buckwheat_dry', 'bulgur_dry'));
    // The list has to be read again: the first replacement raised the family plan's revision, and
    // the bulgur row did not exist before it.
    await service.call('family', REPLACE, replacement('bulgur_dry', 'spelt_dry', await readList(service)));

    // The origin is the food from the start of the chain, not bulgur, which stood there in
    // between.
    expect(rowOf(await readList(service), 'spelt_dry').sources[0]).toMatchObject({
      family_base_replaced_from_food_id: 'buckwheat_boiled',
    });
  });

  test('stand-ins stay, and whoever must avoid the new food gets one', async () => {
    await service.call('family', REPLACE, replacement('walnut', 'pumpkin_seeds'));
    await service.call('family', REPLACE, replacement('veal_raw', 'cod_raw', await readList(service)));

    const after = await readList(service);
    // Sesame stands in for a food that one member avoids, so changing the shared food must leave
    // this row as it was.
    expect(rowOf(after, 'sesame')).toEqual(rowOf(list, 'sesame'));
    expect(rowOf(after, 'pumpkin_seeds').members).toEqual([{ display_name: 'Сергей' }]);
    expect(rowOf(after, 'cod_raw').members).toEqual([{ display_name: 'Ольга' }]);
    expect((await readList(service, 'family2', OWN_LIST)).items.flatMap((row) => row.sources)).toContainEqual(
      expect.objectContaining({
        replaced_from_food_id: 'cod_baked',
        family_item_scope: 'my_family_restriction',
      }),
    );
  });
});

describe('a batch that comes again', () => {
  test('gets its first answer, however far the plan has moved; other content under its id is refused', async () => {
    const sent = replacement('buckwheat_dry', 'bulgur_dry');
    const first = await service.call('family', REPLACE, sent);
    // Moves the plan on between the first sending and its repeat, so the repeat's base is out of
    // date by then. It must get its first answer all the same, not a refusal for being stale.
    await service.call('family', REPLACE, replacement('bulgur_dry', 'spelt_dry', await readList(service)));
    const before = await readList(service);

    const again = await service.call('family', REPLACE, sent);
    // Same request id, another new food: this is no repeat and must not pass for one.
    const other = await service.call('family', REPLACE, { ...sent, new_food_id: 'rice_dry' });

    expect(again.body).toMatchObject({ ...first.body, idempotent_replay: true });
    expect(outcomeOf(other)).toBe('422 mutation_request_id_reused');
    expect(await readList(service)).toEqual(before);
    expect(timesApplied(service.world, sent.request_id)).toBe(1);
  });

  test('on a newer base gets a receipt from that base, and the stream rises once for it', async () => {
    const sent = removal('kiwi');
    const first = (await service.call('family', REMOVE, sent)).body;
    // The same id and content, but sent as if the phone had since read the newer revision.
    const moved = { ...sent, base_revision: first.new_revision };

    const answers = [];
    // Sent strictly one after another, because the second must meet the receipt that the first has
    // left, and the third the original one.
    for (const body of [moved, moved, sent]) answers.push((await service.call('family', REMOVE, body)).body);

    // If the first removal ended at revision 20, the moved batch is answered with base 20 and new
    // revision 21, and so is its repeat. The list then stands at 21, not 22, and the food was
    // removed only once.
    const step = { base_revision: first.new_revision, new_revision: first.new_revision + 1 };
    expect(answers[0]).toMatchObject({ ...step, mutation_receipt: step, delta: first.delta });
    expect(answers[1]).toMatchObject(step);
    expect(answers[2]).toMatchObject(first);
    expect((await readList(service)).family_plan_revision).toBe(step.new_revision);
    expect(timesApplied(service.world, sent.request_id)).toBe(1);
  });
});

test.each([
  ['family', { base_revision: 12 }, '409 stale_base_revision'],
  ['family2', {}, '403 family_owner_required'],
  ['solo', {}, '403 family_membership_mismatch'],
  ['family', { expected_family_id: 'fam_2' }, '403 family_membership_mismatch'],
  ['family', { week_index: 3 }, '409 plan_week_not_found'],
  ['family', { extra: { day_index: 6, meal_index: 3, old_food_id: 'oats' } }, '409 old_food_not_in_plan'],
])('a batch of %s with %j gets %s, changes nothing and is not remembered', async (who, change, outcome) => {
  const sound = replacement('buckwheat_dry', 'bulgur_dry');
  // The last row adds one wrong target to sound ones. The whole batch has to be refused, and the
  // unchanged list shows that the sound part was not applied either.
  const targets = [...sound.targets, ...('extra' in change ? [change.extra] : [])];

  expect(outcomeOf(await service.call(who, REPLACE, { ...sound, ...change, targets }))).toBe(outcome);
  expect(await readList(service)).toEqual(list);
  // This batch has the request id of the refused one. Had that been remembered for the family, the
  // sound content would now be turned down as other content under a used id.
  expect(outcomeOf(await service.call('family', REPLACE, sound))).toBe('200');
});

test('each kind of change raises its own counter and the global one, so no other write goes stale', async () => {
  // Both lists are read before any change. The replacement and the removal below still send these
  // old bases after other writes have gone through, and are accepted only because those writes
  // raised other counters.
  const own = await readList(service, 'family', OWN_LIST);
  const mark = { ...WEEK, request_id: 'request:mark', expected_family_id: 'fam_1', is_purchased: true };
  const changes = {
    inventory_revision: () =>
      service.call('family', `PUT ${FAMILY_LIST}/item`, {
        ...mark,
        item_key: 'kiwi',
        food_id: null,
        planned_grams: 9,
      }),
    member_day_log_revision: () =>
      service.control('POST /__control/confirm-meal', { email: 'family2', meal_slot: 'lunch' }),
    family_plan_revision: () => service.call('family', REPLACE, replacement('buckwheat_dry', 'bulgur_dry')),
    member_projection_revision: () => service.call('family', REMOVE, removal('sesame', own)),
  };
  const partnersRevision = (await fence('family2')).member_projection_revision;

  for (const [counter, change] of Object.entries(changes)) {
    const before: Record<string, number> = await fence();
    await change();
    // Keeps the counters that differ from before the change. The names come in the order of the
    // fence's own fields, so the match also relies on global_revision standing after the others.
    const raised = Object.entries(await fence()).filter(([name, value]) => value !== before[name]);
    expect(raised.map(([name]) => name)).toEqual([counter, 'global_revision']);
  }
  // The removal touched the caller's own projection, so the partner's counter has to be where it
  // was.
  expect((await fence('family2')).member_projection_revision).toBe(partnersRevision);
});

test('the prepared list is not ready while it is held or below the revision asked for', async () => {
  const read = async (least: number) => {
    const query = `snapshot_only=1&reconciliation_week_key=${WEEK.week_key}&min_family_plan_revision=${least}`;
    return service.call('family', `GET ${FAMILY_LIST}?${THIS_WEEK}&${query}`);
  };
  const revision = list.family_plan_revision;
  // The answer must still be for the week that was asked for after the clock has gone on to 26
  // March.
  service.world.clock.set('2025-03-26T09:00:00+01:00');

  expect((await read(revision)).body).toMatchObject(WEEK);
  // The revision asked for is a lower bound that may be met exactly: the list's own revision is
  // enough, one more is not.
  expect(outcomeOf(await read(revision + 1))).toBe('409 family_snapshot_not_ready');
  await service.control('POST /__control/family/switches', { email: 'family', prepared_list: 'held' });
  expect(outcomeOf(await read(revision))).toBe('409 family_snapshot_not_ready');
});

describe('removing food', () => {
  test('indices are those before the write, and without a rebalance nothing else moves', async () => {
    // Takes the first two items of one meal in a single batch. If indices shifted after each
    // removal, then from items a, b and c the second target would hit c; both must count from the
    // meal as it was, leaving c.
    const items = (await readWeek(service)).week_plan[4]?.meals[1]?.items ?? [];
    const sent = removal('kiwi');
    const targets = items.slice(0, 2).map(({ food_id }, item_index) => ({
      ...sent.targets[0],
      ...{ day_index: 4, meal_index: 1, item_index, food_id },
    }));
    // Built from the whole week, so the comparison also shows that no other meal or portion size
    // has changed.
    const expected = (await readWeek(service)).week_plan.map((day) => day.meals.map((meal) => meal.items));
    expected[4]?.[1]?.splice(0, 2);

    await service.call('family', REMOVE, { ...sent, targets });

    expect((await readWeek(service)).week_plan.map((day) => day.meals.map((meal) => meal.items))).toEqual(
      expected,
    );
  });

  test('with a rebalance the rest of the day makes up for it', async () => {
    const sent = removal('buckwheat_dry', list, true);
    // Reads the week anew at each call, so the value from before the removal has to be taken
    // first. Only the day of the first target is measured.
    const kcalOn = async () =>
      (await readWeek(service)).week_plan[sent.targets[0]?.day_index ?? 0]?.totals.kcal ?? 0;
    const before = await kcalOn();

    await service.call('family', REMOVE, sent);

    expect(totalsOf(await readList(service))).not.toHaveProperty('buckwheat_dry');
    // Taking the food out alone would lower the day's energy. A day of 2000 kcal must still have
    // more than 1860 after the rebalance.
    expect((await kcalOn()) / before).toBeGreaterThan(0.93);
  });

  test('a meal that somebody has eaten keeps the food', async () => {
    const [eaten, ...open] = positionsOf(list, 'olive_oil');
    // It is the partner who confirms the meal, while the owner sends the removal: one member
    // having eaten is enough to hold the shared meal.
    await service.control('POST /__control/confirm-meal', {
      email: 'family2',
      ymd: eaten?.ymd,
      meal_slot: eaten?.meal_slot,
    });

    const { body } = await service.call('family', REMOVE, removal('olive_oil'));

    const after = await readList(service);
    // The batch still contained the eaten meal. That target is passed over and the open ones are
    // carried out, rather than the whole batch being refused.
    expect(body.removals_count).toBe(open.length);
    expect(positionsOf(after, 'olive_oil')).toEqual([eaten]);
    // Only the eaten meal is left on the list, so nothing can be removed and the answer is a
    // refusal. A new id is needed because the helper would build the one already used above.
    const again = await service.call('family', REMOVE, {
      ...removal('olive_oil', after),
      request_id: 'request:again',
    });
    expect(outcomeOf(again)).toBe('409 meal_already_confirmed');
  });

  test('a direct removal is a repeat only until the food is back in the meal', async () => {
    // Turns a batch into a direct request by lifting the fields of its first target into the body,
    // sends it once, and returns the means to send exactly the same again.
    async function removeFirst(key: string) {
      const { targets, ...sent } = removal(key, await readList(service));
      const body = { ...sent, ...targets[0] };
      const send = () => service.call('family', `POST ${FAMILY_LIST}/item/remove/apply`, body);
      await send();
      return { body, send };
    }
    const { body, send } = await removeFirst('buckwheat_dry');
    const { day_index = 0, meal_index = 0, item_index = 0 } = body;
    const mealNow = async () =>
      (await readWeek(service)).week_plan[day_index]?.meals[meal_index]?.items ?? [];
    expect((await send()).body.idempotent_replay).toBe(true);

    // Puts the food back by replacing whatever holds its index now; the removal has taken the old
    // item out, so that food must be read from the meal as it stands.
    await service.call('family', 'POST /family/nutrition/replace-base-food', {
      ...body,
      request_id: 'request:back',
      old_food_id: (await mealNow())[item_index]?.food_id,
      new_food_id: 'buckwheat_boiled',
    });
    // The same body for the third time. The second sending was only a repeat, but now the food is
    // there again, so the removal is carried out and the count goes from 1 to 2.
    await send();

    expect(timesApplied(service.world, body.request_id)).toBe(2);
    expect((await mealNow()).map((item) => item.food_id)).not.toContain('buckwheat_boiled');
  });
});

test("a member changes their own stand-in and their training portion, and nobody else's food", async () => {
  // Taken before any change, to be compared with the partner's list at the end.
  const partners = await readList(service, 'family2', OWN_LIST);
  const [standIn] = positionsOf(await readList(service, 'family', OWN_LIST), 'sesame');
  const offers = async () =>
    (await readWeek(service)).family_training_nutrition_overlay_shadow.members[0]?.days ?? [];
  // The first offer is the one to be applied; the others are kept aside to show that they stay
  // untouched.
  const [offer, ...laterOffers] = await offers();
  const direct = {
    ...WEEK,
    plan_id: null,
    planner: 'v2',
    reason: 'test',
    meal_slot: null,
    target_user_id: null,
  };
  const swap = (new_food_id: string) =>
    service.call('family', 'POST /family/nutrition/replace-my-restriction-food', {
      ...direct,
      request_id: `request:${new_food_id}`,
      ...{ day_index: standIn?.day_index, meal_index: standIn?.meal_index, new_food_id },
      blocked_food_id: standIn?.replaced_from_food_id,
      auto_replacement_food_id: standIn?.food_id,
    });
  // The id is fixed, so the second call is a repeat of the first and must not apply the portion
  // again.
  const fit = () =>
    service.call('family', 'POST /family/nutrition/training/member-portion/apply', {
      ...direct,
      ...{ request_id: 'request:training', day_index: offer?.day_index, meal_index: 1 },
    });

  // The awaits run from left to right, each call starting after the one before has been answered.
  const answers = [await swap('almond'), await swap('pumpkin_seeds'), await fit(), await fit()];

  expect(answers.map(outcomeOf)).toEqual(['409 food_not_allowed', '200', '200', '200']);
  const own = await readList(service, 'family', OWN_LIST);
  expect(rowOf(own, 'pumpkin_seeds').sources).toMatchObject([
    { replaced_from_food_id: standIn?.replaced_from_food_id },
  ]);
  // The offer was read before it was applied, so its first candidate tells the food and grams that
  // the member's portion must have now.
  const [candidate] = offer?.portion_adjustment_candidates ?? [];
  expect(
    (await readWeek(service)).week_plan[offer?.day_index ?? 0]?.meals[1]?.member_portions[0]?.items,
  ).toContainEqual(expect.objectContaining({ name: candidate?.name, grams: candidate?.new_member_grams }));
  // The offer that was applied is gone, and the repeated call has not used up another.
  expect(await offers()).toEqual(laterOffers);
  expect(await readList(service, 'family2', OWN_LIST)).toEqual(partners);
});
