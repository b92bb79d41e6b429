/*
 * Checks what the panel shows of a day, using plain objects without a service or a tab. `mealWith`
 * runs the day through `panelMealsOf` and returns one meal together with its options, because the
 * functions for the button, the dish and the portion take both. In the shared day breakfast has
 * 100 g of rice and lunch has no foods, so index 0 is a meal that can be confirmed and index 1 is
 * one that cannot.
 */
import type { JsonRecord } from '@/lib/read';
import type { FamilyTrainingPortionPreview } from '../dish/familyTrainingPortion';
import type { ExpandedFoodPanelOptions } from '../planTab';
import {
  confirmButtonOf,
  dishAdviceOf,
  familyPortionOf,
  mealInFocus,
  panelMealsOf,
  remainingDayCardOf,
} from './dayPanel';

const TODAY = '2026-03-11';
const ready = { status: 'patch_contract_ready_shadow', expected_before: { fingerprint: 'f' } };
const rice = { id: 'rice', grams: 100, per100: { kcal: 130, protein: 2, fat: 0, carbs: 28 } };
const day = {
  ymd: TODAY,
  day_index: 2,
  meals: [
    { title: 'Завтрак', slot: 'breakfast', items: [rice] },
    { title: 'Обед', slot: 'lunch', items: [] },
  ],
};
/**
 * `more` comes last, so a test can replace the source or add a confirmation.
 */
const logged = (slot: string, more: JsonRecord) => ({ meal_slot: slot, source: 'manual', ...rice, ...more });

/**
 * The cast lets a test name just the options it needs; the others are undefined.
 */
const optionsWith = (given: Partial<ExpandedFoodPanelOptions> = {}) =>
  ({
    readOnly: false,
    confirmableYmd: TODAY,
    mealDishAdviceByKey: {},
    ...given,
  }) as ExpandedFoodPanelOptions;

const mealWith = (given: Partial<ExpandedFoodPanelOptions>, index = 0, meals: JsonRecord[] = day.meals) => {
  const options = optionsWith(given);
  return { meal: panelMealsOf({ ...day, meals }, options)[index]!, options };
};

test('a meal counts what was added to it by hand', () => {
  const nutritionLog = {
    items: [
      logged('breakfast', {}),
      logged('breakfast', { source: 'plan_day_snapshot' }),
      logged('lunch', {}),
    ],
  };
  const { meal } = mealWith({ nutritionLog });
  // 130 kcal from the plan and 130 added by hand. The row from the plan's snapshot would count
  // breakfast twice, and the remaining row belongs to lunch.
  expect(meal).toMatchObject({ kcal: 260, isConfirmed: false, handAdded: [{ source: 'manual' }] });
});

// A slot goes before an index, an index helps when no meal has the slot, and the first meal is the
// last resort.
test.each([
  ['no focus', {}, 0],
  ['a slot', { focusMealSlot: 'lunch', focusMealIndex: 0 }, 1],
  ['a slot that no meal has', { focusMealSlot: 'dinner', focusMealIndex: 1 }, 1],
  ['an index beyond the day', { focusMealIndex: 7 }, 0],
])('with %s the right meal is open', (_, focus, mealIndex) => {
  const options = optionsWith({ focusMealSlot: null, focusMealIndex: null, ...focus });
  expect(mealInFocus(panelMealsOf(day, options), options)?.mealIndex).toBe(mealIndex);
});

// A confirmation of lunch disables the breakfast button without changing its label, whereas
// breakfast's own key shows the saving label. The eaten case also checks that a space and a
// capital in the status do not matter.
test.each([
  ['today', {}, 0, 'Подтвердить', false],
  ['a meal without foods', {}, 1, 'Подтвердить', true],
  ['another day', { confirmableYmd: '2026-03-10' }, 0, 'Только сегодня', true],
  ['an unknown today', { confirmableYmd: '' }, 0, 'Подтвердить', false],
  ['another write', { nutritionPosting: true }, 0, 'Подтвердить', true],
  ["another meal's confirmation", { nutritionConfirmingMealKey: 'plan_day:lunch' }, 0, 'Подтвердить', true],
  ['the write itself', { nutritionConfirmingMealKey: 'plan_day:breakfast' }, 0, 'Сохраняю…', true],
  [
    'an eaten meal',
    { actualNutritionLog: { items: [logged('breakfast', { consumption_status: ' Confirmed' })] } },
    0,
    'Съедено',
    true,
  ],
])('the confirm button on %s', (_, given, index, label, isDisabled) => {
  const { meal, options } = mealWith(given, index);
  expect(confirmButtonOf(meal, options)).toMatchObject({ label, isDisabled });
});

test('a dish is offered once for a meal, and neither a dish nor a portion for one that has been eaten', () => {
  const contract = { ...ready, patch_id: 'dish' };
  // `2:0` is the day index from the preview and the index of the meal, which marks this portion as
  // being applied.
  const offers = {
    recipePatchContractForMeal: () => contract,
    familyTrainingMemberPortionPreviewForMeal: () => ({ day_index: 2 }) as FamilyTrainingPortionPreview,
    familyTrainingMemberPortionPostingKey: '2:0',
  };
  const open = mealWith(offers);
  expect(dishAdviceOf(open.meal, open.options)).toMatchObject({ contract });
  expect(familyPortionOf(open.meal, open.options)).toMatchObject({ isApplying: true });

  // The food carries the id of the offered patch, so the offer counts as applied and its contract
  // is withheld.
  const withDish = [{ ...day.meals[0], items: [{ ...rice, recipe_patch_id: 'dish' }] }];
  const built = mealWith(offers, 0, withDish);
  expect(dishAdviceOf(built.meal, built.options)).toMatchObject({ contract: null, isApplied: true });

  const eaten = mealWith({ ...offers, nutritionLog: { items: [logged('breakfast', { confirmed: true })] } });
  expect(dishAdviceOf(eaten.meal, eaten.options)).toBeNull();
  expect(familyPortionOf(eaten.meal, eaten.options)).toBeNull();
});

describe('the hint about the rest of the day', () => {
  const contract = {
    ...ready,
    patch_id: 'grams',
    patch_kind: 'rebalance_remaining_meal_portions',
    target: { meal_slot: 'lunch', meal_title: 'Обед' },
  };
  // Both decisions come with the same contract, so the rebuild case shows that the strategy goes
  // before it.
  const shadowWith = (decision: JsonRecord) => ({
    remaining_day_adjustment: { decision, remaining_plan_meals: [{ slot: 'lunch', title: 'Обед' }] },
    remaining_meal_portion_rebalance_preview: { patch_contract: contract },
  });
  const offer = shadowWith({ action: 'offer_rebalance_remaining_meals' });
  // Lunch is the one meal still ahead in the shadow, so confirming it leaves nothing to adjust.
  const lunchEaten = { items: [logged('lunch', { confirmed: true })] };

  test.each([
    ['offers other portions', { remainingDayShadow: offer }, { label: 'Подстроить обед', isBusy: false }],
    [
      'leads to the builder where portions are not enough',
      { remainingDayShadow: shadowWith({ recommended_strategy: 'rebuild_remaining_meal' }) },
      { kind: 'rebuild' },
    ],
  ])('%s', (_, given, action) => {
    expect(remainingDayCardOf(day, optionsWith(given))?.action).toMatchObject(action);
  });

  test.each([
    ['all is eaten', { actualNutritionLog: lunchEaten }],
    ['the day is one of next week', { readOnly: true }],
  ])('stays away when %s', (_, given) => {
    expect(remainingDayCardOf(day, optionsWith({ remainingDayShadow: offer, ...given }))).toBeNull();
  });
});
