/*
 * Checks the functions that write a replacement's answer into a plan held locally: for one meal,
 * for a week and for a family's shared food. The fixtures are plain objects reused between tests,
 * so the writers must return changed copies and leave their input alone. Where nothing should
 * change, `toBe` demands the very same object, not merely an equal one.
 */
import { type JsonRecord, readPath } from '@/lib/read';
import type { FoodReplacementTarget } from '../planTab';
import { applyFoodReplacementToApiPlan, applyFoodReplacementToViewerPortion } from './applyDayReplacement';
import { applyFamilyBaseReplacementResponsesToLocalPlan } from './applyFamilyReplacement';
import { applyWeekFoodReplacementToApiPlan } from './applyWeekReplacement';

/**
 * The value 130 occurs in no other fixture, so a later test can search the output for it to find
 * leftovers of the old food.
 */
const RICE = { food_id: 'rice', name: 'Рис', grams: 150, per100: { kcal: 130 } };
const FISH = { food_id: 'fish', name: 'Рыба', grams: 120 };
const PER_100 = { kcal: 110, protein: 4, fat: 1, carbs: 21 };

const target: FoodReplacementTarget = {
  day: { day_index: 2 },
  meal: { title: 'Обед' },
  mealIndex: 0,
  item: RICE,
  itemIndex: 1,
  oldVisibleFoodId: 'rice',
  oldFoodId: 'rice',
  oldFoodName: 'Рис',
  oldGrams: 150,
};

/** The id and grams of every item of the list, meal by meal. */
const foodsOf = (day: unknown, list = 'items') =>
  (readPath(day, 'meals') as JsonRecord[]).map((meal) =>
    (meal[list] as JsonRecord[]).map(({ food_id, grams }) => `${food_id} ${grams}`),
  );
const dayOf = (plan: JsonRecord, index: number, list = 'week_plan') => (plan[list] as JsonRecord[])[index];

describe('one meal', () => {
  const answer = {
    replacement: { old_food_id: 'rice', new_food_id: 'buckwheat', new_grams: 160, replacement_id: 'r1' },
    calculation: { new_food: { id: 'buckwheat', name: 'Гречка', per100: PER_100 } },
  };
  const portions = [
    { user_id: 'me', items: [FISH, RICE] },
    { user_id: 'other', items: [FISH, { ...RICE, grams: 200 }] },
  ];
  // The meal holds the rice three times: in its own list and in the portions of two members. This
  // lets the tests see which of them a writer touches.
  const day = { day_index: 2, meals: [{ title: 'Обед', items: [FISH, RICE], member_portions: portions }] };

  test('shows the new food with its values, twice written as well as once, and leaves other days alone', () => {
    const plan = { user_id: 'me', week: [{ ...day, day_index: 1 }, day] };
    const once = applyFoodReplacementToApiPlan(plan, target, answer);
    expect(foodsOf(once.week[1])).toEqual([['fish 120', 'buckwheat 160']]);
    expect(readPath(once.week[1], 'meals')).toMatchObject([
      { items: [FISH, { name: 'Гречка', per100: PER_100, replaced_from: { food_id: 'rice', grams: 150 } }] },
    ]);
    expect(once.week[0]).toBe(plan.week[0]);
    // The submit writes the same answer before and after its refresh, so a second pass must
    // neither alter the food nor lose `replaced_from`.
    expect(applyFoodReplacementToApiPlan(once, target, answer)).toEqual(once);
  });

  test('of a family changes the portion of the member alone', () => {
    const family: JsonRecord = { week_plan: [day] };
    // `portion_user_id` tells whose portion was pressed; the family's week carries no `user_id` of
    // its own here, unlike the personal plan below.
    const mine = { ...target, item: { ...RICE, portion_user_id: 'me' } };
    const written = dayOf(applyFoodReplacementToViewerPortion(family, mine, answer), 0);
    // The meal's shared list keeps its rice, as only one member has replaced it.
    expect(foodsOf(written)).toEqual([['fish 120', 'rice 150']]);
    const personal = applyFoodReplacementToApiPlan({ user_id: 'me', ...family }, target, answer);
    for (const changed of [written, dayOf(personal, 0)]) {
      const [own, others] = readPath((readPath(changed, 'meals') as JsonRecord[])[0], 'member_portions') as [
        JsonRecord,
        JsonRecord,
      ];
      expect(own.items).toMatchObject([{ food_id: 'fish' }, { food_id: 'buckwheat', grams: 160 }]);
      expect(others).toBe(portions[1]);
    }
  });

  test("never shows the old food's values for a new food that came without any", () => {
    const bare = { replacement: { new_food_id: 'buckwheat', new_grams: 160 } };
    const { week } = applyFoodReplacementToApiPlan({ week: [day] }, target, bare);
    // The search covers the whole serialised week, member portions included. A `per100` set to
    // undefined disappears in JSON, so clearing the values passes.
    expect(JSON.stringify(week)).not.toContain('130');
  });
});

test('a week takes each entry on its own day and in its own meal', () => {
  const meals = [
    { title: 'Завтрак', items: [RICE] },
    { title: 'Обед', items: [RICE] },
  ];
  // All three days share one `meals` array, so a writer that changed it in place would show up on
  // the wrong days.
  const plan = { week_plan: { days: [0, 1, 2].map((day_index) => ({ day_index, meals })) } };
  const entry = { old_food_id: 'rice', new_food_id: 'buckwheat', new_grams: 160 };
  // The first entry names no meal and changes both meals of day 0; the second names one and leaves
  // breakfast alone. The third has 0 grams and the last has no day, so neither changes anything,
  // and 999 appears nowhere.
  const { days } = applyWeekFoodReplacementToApiPlan(plan, {
    replacements: [
      { ...entry, day_index: 0 },
      { ...entry, day_index: 1, meal_id: 'Обед' },
      { ...entry, day_index: 2, new_grams: 0 },
      { ...entry, new_grams: 999 },
    ],
  }).week_plan;
  expect(days.map((day) => foodsOf(day))).toEqual([
    [['buckwheat 160'], ['buckwheat 160']],
    [['rice 150'], ['buckwheat 160']],
    [['rice 150'], ['rice 150']],
  ]);
});

describe('shared food', () => {
  const answer = {
    replacement: {
      old_food_id: 'rice',
      new_food_id: 'buckwheat',
      old_grams: 150,
      new_grams: 100,
      day_index: 0,
    },
  };
  // The answer turns 150 g into 100 g, a factor of 2/3: 300 g becomes 200 and the other member's
  // 45 g becomes 30. The item without grams takes the answer's 100 as it is.
  const items = [{ ...RICE, grams: 300 }, { ...RICE, grams: undefined }, FISH];
  const portions = [{ user_id: 'other', items: [{ ...RICE, grams: 45 }] }];
  const family: JsonRecord = {
    week_plan: [0, 1].map((day_index) => ({ day_index, meals: [{ items, member_portions: portions }] })),
  };

  test('keeps the proportions of all who eat it', () => {
    const written = applyFamilyBaseReplacementResponsesToLocalPlan(family, [answer]);
    expect(foodsOf(dayOf(written, 0))).toEqual([['buckwheat 200', 'buckwheat 100', 'fish 120']]);
    expect(JSON.stringify(dayOf(written, 0))).toContain('"grams":30');
    expect(dayOf(written, 1)).toBe(dayOf(family, 1));
    // The answer carries no `replacement_id`, so the record kept of the replacement holds null in
    // its place.
    expect(written.family_base_replacements_applied).toMatchObject([
      { replacement_id: null, old_food_id: 'rice', new_food_id: 'buckwheat', optimistic: true },
    ]);
  });

  test('stays as it was when nothing in the week has that food', () => {
    // The week has only days 0 and 1, so an answer for day 5 finds no place, and no record of it
    // may be added either.
    const elsewhere = { replacement: { ...answer.replacement, day_index: 5 } };
    expect(applyFamilyBaseReplacementResponsesToLocalPlan(family, [elsewhere])).toBe(family);
  });
});
