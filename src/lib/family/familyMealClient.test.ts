/*
 * Drives the family meal changes against a test service and then reads the plan or the shopping
 * lists again to see that they took effect. Each test finds a real position in the list first,
 * changes it, and compares what the same meal holds afterwards. The batch tests pass through the
 * queue's enqueue calls to get a payload and hand it to the apply call themselves. All tests start
 * signed in as `family`; the restriction test switches to `family2`.
 */
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { type JsonRecord, readPath, readRecords, readText } from '../read';
import { NOW, rowsOf, THIS_WEEK } from '../shopping/shoppingRows.fixture';
import type { FamilyShoppingWeek } from '../shopping/shoppingWeek';
import {
  applyFamilyBaseFoodReplacementBatch,
  applyFamilyShoppingItemRemovalBatch,
  applyFamilyShoppingItemRemove,
  applyFamilyTrainingMemberPortion,
  replaceFamilyBaseFood,
  replaceMyFamilyRestrictionFood,
} from './familyMealClient';
import {
  enqueueFamilyBaseFoodReplacementBatch,
  enqueueFamilyShoppingItemRemovalBatch,
} from './familyMutations';
import {
  getFamilyNutritionMyShoppingListWeek,
  getFamilyNutritionShoppingListWeek as getList,
} from './familyShoppingClient';
import { getFamilyNutritionWeekPlan } from './familyWeekClient';

const NEW_FOOD = 'banana';
let service: TestService;

beforeEach(async () => {
  // The clock is fixed before the service starts and the user signs in, so that both already see
  // `NOW` as the current time.
  jest.useFakeTimers({ now: NOW });
  service = startService();
  await signIn(service, 'family');
});
afterEach(signOut);

const sourcesOf = (week: FamilyShoppingWeek | null) =>
  rowsOf(week).flatMap((row) => readRecords(row.sources));

/** The first of a list's sources that fits, as the calls name it. */
function positionIn(week: FamilyShoppingWeek | null, fits: (source: JsonRecord) => unknown) {
  // Days 0 to 2 are passed over, and so is a source without a `day_index`, since
  // `Number(undefined)` is NaN and NaN > 2 is false.
  const source = sourcesOf(week).find((each) => Number(each.day_index) > 2 && fits(each));
  // Stopping here keeps a missing position from turning into a request with NaN indices, which
  // would fail later and less clearly.
  if (!source) throw new Error('The week has no such position');
  const meal = { day_index: Number(source.day_index), meal_index: Number(source.meal_index) };
  return { source, meal, item_index: Number(source.item_index), food_id: readText(source.plan_food_id) };
}

async function sharedPosition() {
  const week = await getList();
  // Leaves out a position that already holds the new food, or the checks that it appears after the
  // change would prove nothing.
  const position = positionIn(
    week,
    (source) => source.family_base_editable_by_owner && source.plan_food_id !== NEW_FOOD,
  );
  // The revision comes from the list just read. A batch is accepted only on the current one, so
  // call this right before the change and not before some other change.
  const row = {
    ...THIS_WEEK,
    family_id: 'fam_1',
    base_revision: Number(week?.family_plan_revision),
    target_item_key: position.food_id,
  };
  return { ...position, row };
}

/**
 * Fetches the signed-in user's own list anew at each call, so it has to be called after the change
 * it checks.
 */
async function foodsAt(meal: { day_index: number; meal_index: number }) {
  return sourcesOf(await getFamilyNutritionMyShoppingListWeek())
    .filter((source) => source.day_index === meal.day_index && source.meal_index === meal.meal_index)
    .map((source) => source.plan_food_id);
}

const lastBody = () => service.requests('POST /family').at(-1)?.body;

test('a queued replacement is applied, and what only draws its row stays on the phone', async () => {
  const { row, meal, food_id } = await sharedPosition();
  const targets = [{ ...meal, old_food_id: food_id }];
  const { payload, request_id } = await enqueueFamilyBaseFoodReplacementBatch({
    ...row,
    old_food_id: food_id,
    old_visible_food_id: food_id,
    new_food_id: NEW_FOOD,
    targets,
  });

  expect(await applyFamilyBaseFoodReplacementBatch(payload)).toMatchObject({
    mutation_receipt: { request_id },
  });
  expect(await foodsAt(meal)).toContain(NEW_FOOD);
  // The exact comparison is the point: `target_item_key`, the top-level `old_food_id` and the
  // other fields that draw the row are in the queued payload, and one of them slipping into the
  // request would fail here.
  expect(lastBody()).toEqual({
    request_id,
    mutation_contract_version: 1,
    base_revision: row.base_revision,
    expected_family_id: 'fam_1',
    plan_id: null,
    ...THIS_WEEK,
    new_food_id: NEW_FOOD,
    targets,
    reason: 'family_owner_selected_base_replacement',
  });
});

test('a queued removal is applied on its base and is stale on any other', async () => {
  const { row, meal, item_index, food_id } = await sharedPosition();
  const { payload } = await enqueueFamilyShoppingItemRemovalBatch({
    ...row,
    food_id,
    target_scope: 'family_base',
    removed_visible_grams: 100,
    remaining_total_grams: 0,
    targets: [{ ...meal, item_index, food_id }],
  });

  // If the list was read at revision 12, this attempt claims 11 and gets the 409. The same payload
  // with its true base then succeeds, so the refusal neither changed the plan nor used up the
  // request id.
  await expect(
    applyFamilyShoppingItemRemovalBatch({ ...payload, base_revision: row.base_revision - 1 }),
  ).rejects.toMatchObject({ status: 409, code: 'stale_base_revision' });
  expect(await applyFamilyShoppingItemRemovalBatch(payload)).toMatchObject({ removals_count: 1 });
  expect(await foodsAt(meal)).not.toContain(food_id);
});

test('a direct replacement shows in the next list under its id', async () => {
  const { meal, food_id } = await sharedPosition();
  const answer = await replaceFamilyBaseFood({
    ...THIS_WEEK,
    ...meal,
    request_id: 'replace_1',
    old_food_id: food_id,
    new_food_id: NEW_FOOD,
  });
  // Sources that no replacement touched have no id here, hence the filter.
  const replacementIds = sourcesOf(await getList()).map((source) => source.family_base_replacement_id);
  expect(replacementIds.filter(Boolean)).toContain(readPath(answer, 'replacement.replacement_id'));
});

test('a direct removal evens out the other meals unless told not to', async () => {
  const { meal, item_index, food_id } = await sharedPosition();
  await applyFamilyShoppingItemRemove({
    ...THIS_WEEK,
    ...meal,
    item_index,
    food_id,
    request_id: 'remove_1',
    target_scope: 'family_base',
  });
  // Neither field was given: rebalancing is on by default, and an unknown old weight goes out as
  // null rather than being left out.
  expect(lastBody()).toMatchObject({ rebalance_other_unconfirmed_meals: true, old_grams: null });
  expect(await foodsAt(meal)).not.toContain(food_id);
});

test('a member picks what stands in for a food they may not eat', async () => {
  await signIn(service, 'family2');
  const own = await getFamilyNutritionMyShoppingListWeek();
  // This position already went through one swap: `replaced_from_food_id` is the shared meal's
  // food, and `plan_food_id` is what stands in for it now. The call below needs both, plus the
  // member's own pick.
  const { source, meal, food_id } = positionIn(
    own,
    (each) => each.member_restriction_editable_by_viewer && each.plan_food_id !== NEW_FOOD,
  );
  await replaceMyFamilyRestrictionFood({
    ...THIS_WEEK,
    ...meal,
    request_id: 'own_food_1',
    blocked_food_id: readText(source.replaced_from_food_id),
    auto_replacement_food_id: food_id,
    new_food_id: NEW_FOOD,
  });
  expect(await foodsAt(meal)).toContain(NEW_FOOD);
});

test('a portion fitted to training is no longer on offer', async () => {
  async function offeredDays() {
    const [member] = readRecords(
      readPath(await getFamilyNutritionWeekPlan(), 'family_training_nutrition_overlay_shadow.members'),
    );
    return readRecords(member?.days);
  }
  const [day, ...otherDays] = await offeredDays();
  const [offer] = readRecords(day?.portion_adjustment_candidates);
  await applyFamilyTrainingMemberPortion({
    ...THIS_WEEK,
    request_id: 'portion_1',
    day_index: Number(day?.day_index),
    meal_index: Number(offer?.meal_index),
  });
  // The whole first day drops out once its offer is taken, while the other days stay exactly as
  // they were.
  expect(await offeredDays()).toEqual(otherDays);
});
