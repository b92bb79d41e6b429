/*
 * Follows plan offers from the read that shows them to the request that takes them, for a single
 * member and for a family. The groups cover smaller or larger portions after a meal, rebuilding a
 * day from food at home, and rebuilding a whole week. The last tests edit single foods in a
 * family's shared meal. Most tests set up a state by eating meals, filling the stock or staging
 * offers, then read the plan, send back what it offered and read it again to see the effect.
 */
import { addDays } from '@/lib/localDay';
import { applyBodyFor, eatMeals, offerPatches } from '@testing/planOffers';
import { startService, type TestService } from '@testing/startService';
import { familyOf, membershipOf } from '../world/family/family';
import type { Slot } from '../world/foodLog';
import { allFoods } from '../world/foods/foods';
import type { PatchPayload } from '../world/offers/patchPayload';
import { weekKeyOf } from '../world/plan/planCalendar';
import { familyStock, personalStock } from '../world/shopping/stock';
import { outcomeOf, readWeek, WEEK } from './family/family.fixture';
import { NOW, readPlan } from './plan.fixture';

const ALL_MEALS: Slot[] = ['breakfast', 'lunch', 'snack', 'dinner'];

let service: TestService;
beforeEach(() => {
  // A new service for each test, started at the same moment, so stock, revisions and eaten meals
  // do not carry over.
  service = startService({ now: NOW });
});

/**
 * The solo member's offers are in the personal plan and everyone else's in the family week, but
 * both have the same shadow, so the helpers below work for either.
 */
const shadowOf = async (who = 'solo') =>
  (await (who === 'solo' ? readPlan(service) : readWeek(service, who))).remaining_day_plan_shadow;
/**
 * Undefined when no day has anything to show, hence the optional chaining in the callers.
 */
const todayOf = async (who?: string) => (await shadowOf(who)).days[0];
const portionsOffer = async (who?: string) =>
  (await todayOf(who))?.remaining_meal_portion_rebalance_preview?.patch_contract;
const rebuildOffer = async (who?: string) =>
  (await todayOf(who))?.today_inventory_rebuild_preview?.patch_contracts ?? [];

/**
 * Throws when there is no contract, so a missing offer fails the test here and not as a puzzling
 * answer from the service.
 */
function take(who: string, address: `/${string}`, contract: PatchPayload | undefined) {
  if (!contract) throw new Error('Nothing is on offer');
  return service.call(who, `POST ${address}/apply`, applyBodyFor(contract));
}

/**
 * Both family members get the same family stock; only solo has a personal one. The key is that of
 * the week in WEEK.
 */
function stockOf(who: string) {
  const member = service.member(who);
  const weekKey = weekKeyOf(member, WEEK.week_index);
  return who === 'solo' ? personalStock(member, weekKey) : familyStock(familyOf(member), weekKey);
}

/** Plenty of every second food, so that each meal lacks something and finds a stand-in. */
function fillPantry(who = 'solo') {
  const stock = stockOf(who);
  // Keeps the foods that are their own purchase form and leaves out those that point to another
  // food.
  const bought = allFoods().filter((food) => food.id === food.purchaseId);
  // The remainder is truthy for odd positions, so the foods at 1, 3, 5 and so on are in stock and
  // those at 0, 2, 4 are not.
  for (const food of bought.filter((_, at) => at % 2)) stock.set(food.id, 5000);
}

describe('other portions', () => {
  // A share of 1 is the plan itself and leads to no decision. Eating 1.3 times as much is answered
  // with other portions, and 3 times as much with a rebuilt meal.
  test.each([
    [1, undefined],
    [1.3, { action: 'offer_rebalance_remaining_meals' }],
    [3, { recommended_strategy: 'rebuild_remaining_meal' }],
  ])('%s times the planned breakfast leads to %j', async (share, decision) => {
    await eatMeals(service, ['breakfast'], { share });
    expect((await todayOf())?.remaining_day_adjustment?.decision).toEqual(decision);
  });

  test('an offer keeps its id between reads, mends the day, and is gone once taken', async () => {
    await eatMeals(service, ['breakfast'], { share: 1.3 });
    const offer = await portionsOffer();
    // Breakfast was 30 percent too large, so the offer has to take more than 100 kcal off the rest
    // of the day.
    expect(offer?.macro_delta.kcal).toBeLessThan(-100);
    // Later on the same day with nothing else changed: the whole offer must be equal, not just its
    // id.
    service.world.clock.set('2025-03-19T11:00:00+01:00');
    expect(await portionsOffer()).toEqual(offer);

    await service.control('POST /__control/plan/revision', { email: 'solo' });
    // A new plan revision gives the offer a new id, yet the contract read before it is still
    // accepted below.
    expect((await portionsOffer())?.patch_id).not.toBe(offer?.patch_id);
    expect(outcomeOf(await take('solo', '/plan/remaining-meal/rebalance', offer))).toBe('200');
    expect((await shadowOf()).days).toEqual([]);
  });

  test("in a family it changes the member's own portion, and only at the family's address", async () => {
    await eatMeals(service, ['breakfast'], { who: 'family2', share: 1.4 });
    const offer = await portionsOffer('family2');
    const before = await readWeek(service);
    // The gate names a blocker, and the personal address does refuse the offer. The family address
    // takes the same contract, as the portions read afterwards show.
    expect(offer?.apply_gate.blockers).toEqual(['family_member_portion_patch_store_required']);
    expect(outcomeOf(await take('family2', '/plan/remaining-meal/rebalance', offer))).toBe(
      '409 patch_contract_not_found',
    );

    await take('family2', '/family/nutrition/remaining-meal/rebalance', offer);
    const after = await readWeek(service);
    const meal = after.week_plan[2]?.meals[Number(offer?.target.meal_index)];
    // Index 1 is the portion of family2. Day 2 is the current day, and the meal index comes from
    // the offer itself.
    expect(meal?.member_portions[1]?.items).toMatchObject(offer?.materialized_items ?? []);
    // Neither the day's shared totals nor the family plan's revision may move, because one
    // member's portion is not the shared plan.
    expect(after.week_plan[2]?.totals).toEqual(before.week_plan[2]?.totals);
    expect(after.family_plan_revision).toBe(before.family_plan_revision);
  });
});

describe('a day from stock', () => {
  test('food at home stands in only as far as it goes', async () => {
    await offerPatches(service, {
      slots: ['lunch', 'dinner'],
      food_id: 'pearl_barley_boiled',
      from_grams: 150,
    });
    const mealsOffered = async (grams: number) => {
      // Sets the amount and does not add to it, so each call starts from exactly the grams given.
      stockOf('solo').set('bulgur_dry', grams);
      return (await rebuildOffer()).length;
    };
    // 10 g of bulgur is too little for either meal and 60 g is enough for one. The calls run one
    // after the other, since each await in the array finishes before the next begins.
    expect([await mealsOffered(10), await mealsOffered(60)]).toEqual([0, 1]);
    expect(await mealsOffered(2000)).toBeGreaterThan(1);
  });

  test('its meals can be taken one by one from a single read, but not an eaten one or on a later day', async () => {
    await offerPatches(service, { kind: 'stock', slots: ALL_MEALS });
    // All four contracts come from this one read, so the later ones are sent after earlier ones
    // have already changed the plan.
    const [first, second, third, fourth] = await rebuildOffer();
    const send = async (contract?: PatchPayload) =>
      outcomeOf(await take('solo', '/plan/inventory-today/rebuild', contract));
    expect([await send(first), await send(second)]).toEqual(['200', '200']);
    await eatMeals(service, ['snack']);
    // Breakfast and lunch have been taken and the snack eaten, which leaves dinner. The third
    // contract is therefore the snack's and is refused as already confirmed.
    expect((await rebuildOffer()).map(({ target }) => target.meal_slot)).toEqual(['dinner']);
    expect(await send(third)).toBe('409 inventory_today_rebuild_meal_already_confirmed');
    // The next morning the fourth contract, dinner's, is still untaken but belongs to a past day.
    service.world.clock.set('2025-03-20T09:00:00+01:00');
    expect(await send(fourth)).toBe('409 inventory_today_rebuild_not_today');
  });

  test.each(['family', 'family2'])(
    'the direct loop of %s comes to an end, with what was shown on the plate',
    async (who) => {
      fillPantry(who);
      const offered = await rebuildOffer(who);
      expect(offered.length).toBeGreaterThan(1);
      // Takes as many offers as the first read showed, reading again before each one. Running out
      // early makes take throw, and the hint checked below shows that the day is finished after
      // the last.
      for (let left = offered.length; left > 0; left--) {
        const [next] = await rebuildOffer(who);
        await take(who, '/family/nutrition/inventory-today/rebuild', next);
      }

      const { week_plan: days, remaining_day_plan_shadow: shadow } = await readWeek(service, who);
      expect(shadow.days[0]?.today_inventory_replan_hint?.reason_codes).toEqual([
        'inventory_rebuild_already_finalized',
      ]);
      // Compares with the contracts from the first read, so taking one offer must not alter what
      // another had promised. The portion is found by user_id because the contract says whose it
      // is.
      for (const { target, user_id: userId, materialized_items: items } of offered) {
        const portions = days[2]?.meals[target.meal_index]?.member_portions;
        expect(portions?.find((portion) => portion.user_id === userId)?.items).toMatchObject(items);
      }
    },
  );

  test("the confirmation that closes a family's day announces tomorrow, which the week then shows as open", async () => {
    fillPantry('family');
    const confirm = async (slot: Slot) => {
      const body = { user_id: 'usr_family', ymd: '2025-03-19', list_scope: 'plan_day', meal_slot: slot };
      return (await service.call('family', 'POST /nutrition/log/meal/confirm', body)).body
        .next_day_inventory_event;
    };
    // Dinner is confirmed while the snack is still open, so it announces nothing. The snack closes
    // the day and brings the event; confirming it again brings none.
    await eatMeals(service, ['breakfast', 'lunch'], { who: 'family' });
    expect(await confirm('dinner')).toBeNull();
    expect((await confirm('snack')).payload).toMatchObject({ target_ymd: '2025-03-20', week_index: 2 });
    expect(await confirm('snack')).toBeNull();
    expect(await shadowOf('family')).toMatchObject({
      inventory_rebuild_action_window: {
        today_closed: true,
        next_day_available: true,
        next_day_ymd: '2025-03-20',
      },
      days: [
        { ymd: '2025-03-20', next_day_inventory_rebuild_preview: { day_scope: 'next_day_after_close' } },
      ],
    });
  });

  test("on a week's last day tomorrow's offer stands in the next week", async () => {
    // Moves today to day 6 of week 0, so the offer staged for tomorrow falls on day 0 of week 1.
    await service.control('POST /__control/plan/day', { email: 'solo', week_index: 0, day_index: 6 });
    await offerPatches(service, { kind: 'stock', ymd: addDays(service.world.clock.today(), 1) });
    const nextWeek = async () =>
      (await readPlan(service, 'solo', 'week_index=1')).remaining_day_plan_shadow.days;
    // Tomorrow's offer stays hidden until today's meals are all eaten.
    expect(await nextWeek()).toEqual([]);
    await eatMeals(service, ALL_MEALS);
    expect(await nextWeek()).toMatchObject([{ ymd: '2025-03-20', day_index: 0 }]);
    expect((await shadowOf()).days).toEqual([]);
  });
});

describe('a week from stock', () => {
  const week = { week_index: 2, planner: 'v2', response_view: 'mobile_compact' };
  const personal = (step: string, fields: object) =>
    service.call('solo', `POST /nutrition/food-inventory/week/${step}`, {
      ...week,
      user_id: 'usr_solo',
      ...fields,
    });

  // The preview carries an id and a base revision, and apply sends both back.
  test('a preview holds until the stock changes, and is applied once however often the button is pressed', async () => {
    fillPantry();
    const preview = async () => (await personal('preview', { request_id: 'a_preview' })).body;
    const apply = ({ preview_id, base_revision }: Record<string, unknown>, id: string) =>
      personal('apply', { preview_id, base_revision, request_id: id });
    const early = await preview();
    // Any change of stock between preview and apply is enough, here 100 g more of one food.
    stockOf('solo').add('banana', 100);
    expect(outcomeOf(await apply(early, 'first_press'))).toBe('409 inventory_week_preview_stale');

    const fresh = await preview();
    // The two presses have different request ids but the same preview. The second must get the
    // first one's revision and delta, so it is the preview that marks the repeat.
    const [first, again] = [await apply(fresh, 'second_press'), await apply(fresh, 'third_press')];
    expect(first.body.delta.patches).toHaveLength(fresh.ready_patch_contracts_count);
    expect(again.body).toMatchObject({ new_revision: first.body.new_revision, delta: first.body.delta });
    expect((await readPlan(service)).current_revision).toBe(first.body.new_revision);
    // Once applied, the week has nothing left to apply.
    expect((await preview()).can_apply).toBe(false);
  });

  test("a family's preview fits one batch, which survives a change of stock while it waits", async () => {
    fillPantry('family');
    const { body: preview } = await service.call(
      'family',
      'POST /family/nutrition/food-inventory/week/preview',
      week,
    );
    const contracts: PatchPayload[] = preview.apply_contracts;
    const fence = preview.family_dependency_fence;
    // The stock changes after the fence was read, so the batch below sends an inventory revision
    // from before the change. It must still go through, unlike the solo preview above.
    stockOf('family').add('banana', 100);

    const { body } = await service.call(
      'family',
      'POST /family/nutrition/inventory-today/rebuild/apply/batch',
      {
        ...WEEK,
        request_id: 'the_batch',
        mutation_contract_version: 1,
        mutation_stream: 'family_plan',
        base_revision: preview.base_revision,
        expected_member_projection_revision: fence.member_projection_revision,
        expected_inventory_revision: fence.inventory_revision,
        expected_member_day_log_revision: null,
        expected_global_revision: fence.global_revision,
        family_id: 'fam_1',
        expected_family_id: 'fam_1',
        plan_id: preview.plan_id,
        planner: 'v2',
        preview_id: preview.preview_id,
        targets: contracts.map((contract) => ({
          ...applyBodyFor(contract),
          ...contract.target,
          contract_preview_id: null,
        })),
      },
    );
    expect(preview.partial_apply).toBe(true);
    // The whole batch raises the plan's revision by one, however many contracts it holds.
    expect(body).toMatchObject({
      mode: 'family_base',
      patches_count: contracts.length,
      new_revision: preview.base_revision + 1,
    });
  });
});

test("a member's replacement changes their own portion alone; the head may still remove the shared food", async () => {
  const foodsAtLunch = async () =>
    (await readWeek(service)).week_plan[2]?.meals[1]?.member_portions.map(({ items }) =>
      items.map((item) => item.food_id),
    );
  // The first food of lunch on day 2. The check below makes sure that both portions contain it, as
  // the rest of the test relies on that.
  const shared = (await readWeek(service)).week_plan[2]?.meals[1]?.items[0]?.food_id ?? '';
  const [headsFoods, partnersFoods] = (await foodsAtLunch()) ?? [];
  expect([headsFoods, partnersFoods]).toEqual([
    expect.arrayContaining([shared]),
    expect.arrayContaining([shared]),
  ]);
  const member = service.member('family');
  // Read afresh on each call, so the same helper gives the values before and after.
  const revisions = () => [
    member.personalRevision,
    membershipOf(familyOf(member), member).projectionRevision,
  ];
  const [personal = 0, projection = 0] = revisions();
  // Sends the same request_id every time, so the second call is a repeat of the first.
  const replace = () =>
    service.call('family', 'POST /nutrition/replace-food', {
      request_id: 'food_replace:2:lunch',
      plan_id: null,
      week_key: WEEK.week_key,
      day_index: 2,
      meal_id: 'lunch',
      old_food_id: shared,
      new_food_id: 'sweet_potato_baked',
      old_grams: 150,
      reason: 'user_selected_replacement',
    });

  const { body } = await replace();
  expect((await replace()).body).toEqual(body);
  // Up by one and not by two: the repeat returned the first answer without replacing anything
  // again.
  expect(revisions()).toEqual([personal + 1, projection + 1]);
  // Only the replaced id changes, and it keeps its position; the partner's list must stay as it
  // was.
  const swapped = headsFoods?.map((id) => (id === shared ? 'sweet_potato_baked' : id));
  expect(await foodsAtLunch()).toEqual([swapped, partnersFoods]);

  // Sent without a date, so the day is found by its indexes. item_index 0 matches the shared food,
  // which was taken from the first place.
  const removal = await service.call('family', 'POST /plan/meal-item/remove/apply', {
    user_id: 'usr_family',
    request_id: 'meal_item_remove',
    plan_id: null,
    week_index: 2,
    ymd: null,
    day_index: 2,
    meal_index: 1,
    meal_slot: 'lunch',
    item_index: 0,
    food_id: shared,
    old_grams: 150,
    rebalance_other_unconfirmed_meals: true,
  });
  expect(outcomeOf(removal)).toBe('200');
  // The head's portion no longer holds the shared food, so the removal shows in the partner's
  // alone, and the earlier replacement survives it.
  expect(await foodsAtLunch()).toEqual([swapped, partnersFoods?.filter((id) => id !== shared)]);
});

test('in a family a personal item edit reaches the portion, and only the head removes shared food', async () => {
  const lunch = async () => (await readWeek(service)).week_plan[2]?.meals[1];
  // Taken from the portion of family2, but limited to a food that both members share; a food of
  // one member alone would not show who may remove it.
  const side = (await lunch())?.member_portions[1]?.items.find((item) => item.group_members_count === 2);
  // The request id is built from the action and the member, so no two edits in this test pass for
  // repeats. The extra fields come last and can override the defaults.
  const edit = (who: string, action: string, fields: object = {}) =>
    service.call(who, `POST /plan/meal-item/${action}/apply`, {
      user_id: `usr_${who}`,
      request_id: `${action}_by_${who}`,
      plan_id: null,
      week_index: 2,
      ymd: '2025-03-19',
      day_index: 2,
      meal_index: 1,
      meal_slot: 'lunch',
      item_index: side?.item_index,
      food_id: side?.food_id,
      old_grams: side?.grams,
      rebalance_other_unconfirmed_meals: true,
      ...fields,
    });
  // The grams of that food for each member, head first, with undefined where the portion no longer
  // has it.
  const helpings = async () =>
    (await lunch())?.member_portions.map(
      ({ items }) => items.find((item) => item.food_id === side?.food_id)?.grams,
    );
  const [headsGrams] = (await helpings()) ?? [];

  await edit('family2', 'grams', { new_grams: 33 });
  // Setting 33 g touches the portion of family2 and leaves the head's helping unchanged.
  expect(await helpings()).toEqual([headsGrams, 33]);
  expect(outcomeOf(await edit('family2', 'remove'))).toBe('403 family_owner_required');
  await edit('family', 'remove');
  // The refused attempt changed nothing that would stop the head, whose removal takes the food
  // from both portions.
  expect(await helpings()).toEqual([undefined, undefined]);
});
