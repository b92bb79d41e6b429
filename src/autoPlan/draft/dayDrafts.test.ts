/*
 * Feeds small hand-made payloads to the readers of a day's meals and compares the drafts that come
 * out. The first three tests cover the hand-off, a personal plan and a family week. The last group
 * shares one food log, whose entries differ in status, slot and list, so that its tests show which
 * of them count for a meal and which for the day.
 */
import { confirmedDraftItemsForSlot, confirmedTotalsFromLog, logItemMacros } from './confirmedItems';
import { familyDayDraftSnapshot, parseDayMealsSnapshot, personalDayDraftSnapshot } from './dayDrafts';

const YMD = '2026-03-11';
/**
 * At 100 kcal per 100 g the calories equal the grams, so rice(80) must come out with 80 kcal.
 */
const rice = (grams: number, fields = {}) => ({ food_id: 'rice', grams, per100: { kcal: 100 }, ...fields });

test('handed meals are put in the order of the day, also those without items', () => {
  const day = parseDayMealsSnapshot(
    JSON.stringify([
      { meal_slot: 'dinner', targets: { kcal: 600 }, items: [] },
      { slot: 'lunch', target_kcal: 0, meal_target_kcal: 700, items: [{ grams: 0 }, { grams: 50 }] },
      { items: [rice(10)] },
    ]),
  );
  // The meal without a slot gets no place in the schedule.
  expect(day.mealSchedule.map(({ title }) => title)).toEqual(['Обед', 'Ужин']);
  expect([...day.draftBySlot]).toMatchObject([['lunch', [{ id: 'lunch_planned_1_1_0' }]]]);
  // Lunch has no target: its target_kcal of 0 is present, so the 700 in the next field is not
  // consulted.
  expect([...day.targetBySlot]).toEqual([['dinner', 600]]);
  expect([day.hasPayload, parseDayMealsSnapshot('{').hasPayload]).toEqual([true, false]);
});

test('a personal meal that has lost its nutrition is left out, an empty one is not', () => {
  const bare = [{ name: 'Рис', grams: 100 }];
  const meals = [
    { items: [], items_full: [rice(80)] },
    { title: 'Обед', totals: { kcal: 500 }, items: bare },
    { slot: 'snack', totals: { kcal: 0 }, kcal: 200, items: bare },
    { meal_slot: 'dinner', totals: { kcal: 500 }, items: [] },
  ];
  // The first meal names no slot and becomes breakfast by its position. The second claims 500 kcal
  // over items without macros and is dropped. For the snack, totals of 0 win over the 200 beside
  // them, so it counts as having no energy to lose and stays.
  const plan = { week_plan: { days: [{ ymd: '2026-03-10' }, { date: `${YMD}T00:00`, meals }] } };
  expect([...personalDayDraftSnapshot(plan, YMD)]).toMatchObject([
    ['breakfast', [{ id: 'breakfast_rice_0_0', kcal: 80 }]],
    ['snack', [{ name: 'Рис' }]],
    ['dinner', []],
  ]);
});

test('a family meal shows the viewer’s portion, with what all eat of each food', () => {
  const member_portions = [
    {
      user_id: 'head',
      items: [
        { name: 'Соль', grams: 1 },
        { id: 'RICE', grams: 200 },
      ],
    },
    {
      portion_user_id: 'me',
      member_meal_kcal: 640,
      items: [rice(120), { food_id: 'cod', grams: 90, group_total_grams: 900 }],
    },
    { user_id: 'child', items: [rice(0)] },
  ];
  const week = {
    week_plan: [],
    viewer_week_plan: [{ ymd: YMD, meals: [{ slot: 'lunch', items: [rice(320)], member_portions }] }],
  };

  const own = familyDayDraftSnapshot(week, YMD, 'me');
  // "RICE" as an id matches the food_id "rice" despite case and position, so the total is 200 +
  // 120 = 320. The child's 0 g adds no member. The cod keeps its stated 900.
  expect(own.draftBySlot.get('lunch')).toMatchObject([
    {
      grams: 120,
      groupTotalGrams: 320,
      groupMembersCount: 2,
      member_portions: [{ grams: 200 }, { grams: 120 }],
    },
    { grams: 90, groupTotalGrams: 900 },
  ]);
  // The meal states no target here, so the viewer's member_meal_kcal is used.
  expect(own.targetBySlot.get('lunch')).toBe(640);
  // Someone without a portion sees the items of the meal itself.
  expect(familyDayDraftSnapshot(week, YMD, 'guest').draftBySlot.get('lunch')).toMatchObject([{ grams: 320 }]);
});

describe('the food log', () => {
  const logged = (id: string, fields: object) => ({ id, ...rice(100), list_scope: 'plan_day', ...fields });
  const dayLog = {
    items: [
      logged('own', { confirmed: true, meal_slot: 'breakfast' }),
      logged('moved', {
        status: ' Confirmed',
        meal_slot: 'lunch',
        confirmation_meal_slot: 'first_main_meal',
      }),
      logged('open', { meal_slot: 'breakfast' }),
      logged('builder', { confirmed: true, meal_slot: 'breakfast', list_scope: 'ration_builder' }),
      logged('lunch', { confirmed: true, meal_slot: 'lunch' }),
    ],
  };

  test('gives a meal the items confirmed for it here, whatever a schedule calls that meal', () => {
    // The item "moved" belongs here by its confirmation slot, although its meal_slot says lunch.
    // The unconfirmed item and the one from the ration builder stay out.
    expect(confirmedDraftItemsForSlot(dayLog, 'breakfast_or_first_meal')).toMatchObject([
      { id: 'own', source: 'plan_day_confirmed', state: 'planned' },
      { id: 'moved' },
    ]);
  });

  test('counts all that is confirmed, in either list', () => {
    // Four confirmed items of 100 kcal, the builder's and the lunch included; only the open one is
    // missing.
    expect(confirmedTotalsFromLog(dayLog).kcal).toBe(400);
  });

  test('goes by weight only for an item without macros', () => {
    const item = { grams: 150, per100: { kcal: 155, protein: 12.6 } };
    // All-zero macros count as not stated: 155 × 1.5 = 232.5, rounded to 233.
    expect(logItemMacros({ ...item, macros: { kcal: 0 } })).toMatchObject({ kcal: 233, protein: 18.9 });
    // A single gram of fat is enough for the stated macros to be believed, zeros and all.
    expect(logItemMacros({ ...item, macros: { f: 1 } })).toEqual({ kcal: 0, protein: 0, fat: 1, carbs: 0 });
  });
});
