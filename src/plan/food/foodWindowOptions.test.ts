/*
 * Follows real plan tab state through the options and on to the meal handed to the editor. Each
 * test prepares the service first and opens the tab afterwards, so the state already holds the
 * eaten meal or the offer. They cover a member alone, a member of a family, and a day of the
 * coming week.
 */
import { eatMeals, offerPatch } from '@testing/planOffers';
import { openPlanTab, signedIn, TODAY } from '../state/planTab.fixture';
import { foodWindowOf } from './foodWindow';
import { foodWindowOptionsOf } from './foodWindowOptions';
import { handedMealOf } from './handedMeal';

test('after a rich breakfast the editor gets lunch, the offer and all that taking it needs', async () => {
  const service = await signedIn('solo');
  await eatMeals(service, ['breakfast'], { share: 1.3 });
  const tab = await openPlanTab();
  // The window and the handed meal are built from the same options, which is what lets their
  // results be compared below.
  const options = foodWindowOptionsOf(tab.get(), tab.row(TODAY));
  const { rows } = foodWindowOf(tab.row(TODAY), options);
  const handed = handedMealOf(tab.row(TODAY), options);

  // Breakfast is done and three meals are open. No focus is set in this check; lunch is what the
  // editor is expected to get.
  expect(rows.map(({ isDone }) => isDone)).toEqual([true, false, false, false]);
  // The row and the editor work out the energy separately, so this guards against the member
  // seeing two different numbers for one meal.
  expect(rows[1]?.kcalText).toBe(`${handed?.kcal} ккал`);
  expect(handed).toMatchObject({
    meal_slot: 'lunch',
    require_snapshot: '0',
    day_target_kcal: String(tab.get().targets?.calories),
    remaining_rebalance_contract: { patch_kind: 'rebalance_remaining_meal_portions' },
    remaining_day_hint: { hint: { tone: 'planning' } },
    remaining_rebalance_context: {
      user_id: 'usr_solo',
      family_id: null,
      family_plan_revision: null,
      family_mutation_contract_version: 0,
      week_key: '2026-03-09',
      week_index: 2,
      weight_kg: Number(tab.get().profile?.basic.weight),
    },
  });
});

// The offer and revisions belong to the family, while `user_id` must remain that of the member who
// acts and `plan_id` that of their own plan.
test("a family member hands over the family's meal, offer and revisions under their own name", async () => {
  const service = await signedIn('family2');
  const { contract } = await offerPatch(service, { who: 'family2' });
  const tab = await openPlanTab();
  const handed = handedMealOf(tab.row(TODAY), foodWindowOptionsOf(tab.get(), tab.row(TODAY)));

  expect(handed?.items_snapshot[0]).toMatchObject({ group_members_count: 2 });
  expect(handed).toMatchObject({
    require_snapshot: '1',
    remaining_rebalance_contract: { patch_id: contract.patch_id },
    remaining_rebalance_context: {
      user_id: 'usr_family2',
      family_id: 'fam_1',
      family_mutation_contract_version: 1,
      family_dependency_fence: { global_revision: expect.any(Number) },
      plan_id: tab.get().apiPlan?.plan_id,
    },
  });
});

test("a day of next week gets no offer of this week's day with the same index", async () => {
  const service = await signedIn('solo');
  await offerPatch(service);
  const tab = await openPlanTab();
  // The copy keeps today's `day_index` and changes the date. A shadow entry may match by index
  // alone, so without the early return for next week this day would pick up today's offer.
  const nextWeekDay = { ...tab.row(TODAY), ymd: '2026-03-18', scheduled_next_week: true };

  expect(foodWindowOptionsOf(tab.get(), nextWeekDay)).toMatchObject({
    readOnly: true,
    remainingDayShadow: null,
    remainingRebalanceApplyContext: null,
  });
});
