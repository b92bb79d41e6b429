/*
 * Builds weeks, sends them through `readNextDayTarget` and `nextDayMeal`, and checks the obstacle
 * or the hand-off that comes back. By default `weekWith` gives an open tomorrow with one meal of
 * rice, and a case overrides just the part it is about. `mealFor` puts the wanted slot into an
 * event first, so reading the event is exercised too.
 */
import type { JsonRecord } from '../read';
import { nextDayMeal, readNextDayTarget } from './nextDayHandOff';

const TOMORROW = '2026-03-12';
const RICE = {
  food_id: 'rice',
  name: 'Рис',
  grams: 80,
  macros: { calories: '100,4', p: '12,5', f: 1, c: 20 },
};
const OIL = { food_id: 'oil', name: 'Масло', grams: 0, macros: { kcal: 45, protein: 0.04 } };
const OPEN = { today_closed: true, next_day_available: true, next_day_ymd: TOMORROW };

function weekWith({ meals = [{ items: [RICE] }] as JsonRecord[], window = {}, preview = {} } = {}) {
  return {
    week_plan: [{ ymd: TOMORROW, day_index: 3, meals }],
    remaining_day_plan_shadow: {
      inventory_rebuild_action_window: { ...OPEN, ...window },
      days: [
        {
          ymd: TOMORROW,
          next_day_inventory_rebuild_preview: { day_scope: 'next_day_after_close', ...preview },
        },
      ],
    },
  };
}

const mealFor = (week: unknown, meal_slot?: string) =>
  nextDayMeal(week, readNextDayTarget({ target_id: TOMORROW, payload: { meal_slot } }));

// Each closed case breaks one condition while the rest still hold, which shows that none of them
// can be dropped.
test.each([
  ['day_missing', { week_plan: [{ ymd: '2026-03-11' }] }],
  ['day_closed', weekWith({ window: { today_closed: false } })],
  ['day_closed', weekWith({ window: { next_day_available: false } })],
  ['day_closed', weekWith({ window: { next_day_ymd: '2026-03-13' } })],
  ['day_closed', weekWith({ preview: { day_scope: 'today' } })],
  ['no_meals', weekWith({ meals: [{ items: [] }] })],
])('tomorrow is not opened: %s (%#)', (obstacle, week) => {
  expect(mealFor(week)).toBe(obstacle);
});

test('a meal without food gives way to the first that has some; slots go by wording, then by place', () => {
  const items = [RICE];
  const meals = [
    { slot: 'dinner' },
    { title: 'Второй приём пищи', items },
    { items },
    { slot: 'x' },
    { items },
  ];
  // Dinner has no items and is filtered out before the slot is looked for, so the first remaining
  // meal is chosen. Places are counted before that filter: the third meal keeps position 2 and
  // becomes a snack, and the fifth has position 4, past the four known slots, and becomes extra.
  expect(mealFor(weekWith({ meals }), 'dinner')).toMatchObject({
    day: '3',
    meal_slot: 'second_main_meal',
    day_meals_snapshot: [{ slot: 'second_main_meal', target_kcal: 0 }, { slot: 'snack' }, { slot: 'extra' }],
  });
});

test("items go whole and unfiltered, with the family's portions and sums that read a comma", () => {
  const member_portions = [
    { user_id: 'anna', name: 'Анна', items: [{ item_index: 0, grams: '80,5' }] },
    {
      user_id: 'boris',
      items: [
        { item_index: 1, grams: 5 },
        { food_id: 'rice', amount_g: 120 },
      ],
    },
  ];
  // Rice is position 0: Anna matches by index with 80.5, Boris by `food_id` with 120, which makes
  // 200.5. Oil gets only the 5 g of Boris. The energy is 100.4 + 45 = 145.4, given as 145, and the
  // protein 12.54, given as 12.5.
  expect(mealFor(weekWith({ meals: [{ items: [RICE, OIL], member_portions }] }))).toMatchObject({
    meal_target_kcal: '145',
    kcal: '145',
    protein: '12.5',
    items_snapshot: [
      {
        ...RICE,
        group_total_grams: 200.5,
        family_total_grams: 200.5,
        member_portions: [
          { display_name: 'Анна', grams: 80.5 },
          { user_id: 'boris', grams: 120 },
        ],
      },
      { ...OIL, group_total_grams: 5 },
    ],
  });
});

// Titles of contracts come before any reason code, and a contract without a target adds nothing to
// the list.
test.each([
  [
    { patch_contracts: [{ target: { meal_title: 'Обед' } }, { target: { meal_slot: 'dinner' } }, {}] },
    'Пересобрать завтра: Обед, dinner. Ничего не меняю без кнопки.',
  ],
  [
    { reason_codes: ['no_unpurchased_remaining_meal_items'] },
    'Завтрашний рацион уже помещается в доступные остатки.',
  ],
  [{}, 'Для части завтрашнего рациона пока нет безопасной замены.'],
])('the hint says what can be rebuilt (%#)', (preview, footer) => {
  expect(mealFor(weekWith({ preview }))).toMatchObject({ remaining_day_hint: { hint: { footer } } });
});
