import type { JsonRecord } from '@/lib/read';
import { remainingDayShadowForDay } from './dayShadow';
import { dayOf, eaten, meal, YMD } from './foodWindow.fixture';
import { remainingDayHintOf } from './remainingDayHint';

const DAY = dayOf([meal('breakfast'), meal('lunch')]);
const AHEAD = [{ title: 'Завтрак' }, { title: 'Обед' }, { slot: 'snack' }, { title: 'Ужин' }];
const REBUILD = { recommended_strategy: 'rebuild_remaining_meal', action: 'offer_rebalance_remaining_meals' };
const PLANNING = { action: 'offer_rebalance_remaining_meals' };
const LOCKED = { action: 'keep_procurement_locked_adjust_only_from_purchased' };
const FAMILY_ONLY = 'family_inventory_rebuild_apply_not_supported';

const shadowWith = (decision: JsonRecord, adjustment: JsonRecord = {}) => ({
  remaining_day_adjustment: { decision, remaining_plan_meals: AHEAD, ...adjustment },
});

const contract = (fields: JsonRecord = {}) => ({
  status: 'patch_contract_ready_shadow',
  patch_kind: 'inventory_today_rebuild_meal',
  patch_id: 'p1',
  expected_before: { fingerprint: 'f1' },
  target: { meal_title: 'Обед' },
  ...fields,
});
const blockedBy = (...blockers: string[]) => ({
  status: 'patch_contract_blocked_shadow',
  apply_gate: { blockers },
});

test("a day's shadow is the first with its date or its index", () => {
  const days = [{ day_index: null }, { ymd: '2026-03-04', day_index: 0 }, { ymd: YMD, day_index: 5 }];
  const shadowOf = (day: unknown) => remainingDayShadowForDay({ remaining_day_plan_shadow: { days } }, day);
  expect([{ ymd: YMD, day_index: 0 }, { date: YMD }, {}].map(shadowOf)).toEqual([days[1], days[2], null]);
});

test.each<[string, JsonRecord, string[], JsonRecord | null]>([
  [
    'a rebuild before all else, naming three meals',
    shadowWith(REBUILD),
    [],
    { tone: 'rebuild', footer: 'Пересобрать: Завтрак, Обед, snack.' },
  ],
  [
    'a rebuild from what is bought',
    shadowWith(REBUILD, {
      macro_balance_policy: { rebuild_constraints: { selection_policy: 'purchased_only' } },
    }),
    [],
    { body: expect.stringContaining('купленные') },
  ],
  [
    'locked purchases, without the meals eaten since',
    shadowWith(LOCKED),
    ['breakfast', 'snack'],
    { tone: 'locked', footer: 'Остаток дня: Обед, Ужин.' },
  ],
  [
    'a day logged from two sources',
    { ...shadowWith(PLANNING, { remaining_plan_meals: [] }), actual_source: 'confirmed_mixed' },
    ['lunch'],
    {
      tone: 'planning',
      body: expect.stringContaining('ручного рациона'),
      footer: 'Оставшиеся приёмы пока остаются как в плане.',
    },
  ],
  ['nothing once all is eaten', shadowWith(REBUILD), ['breakfast', 'lunch', 'snack', 'dinner'], null],
  ['nothing for an unknown action', shadowWith({ action: 'other' }), [], null],
])('the hint speaks of %s', (_name, shadow, slots, hint) => {
  expect(remainingDayHintOf(DAY, shadow, eaten(...slots))).toMatchObject({ hint });
});

test.each([
  [{ meal_index: 1 }, { items: [{}, { portion_rebalance_patch_id: 'p1' }] }, false],
  [{ meal_index: null, slot: 'lunch' }, { portion_rebalance_patch_applied: true }, false],
  [{ meal_slot: 'lunch' }, { portion_rebalance_patch_id: 'p1' }, false],
  [{ meal_slot: 'lunch' }, { portion_rebalance_patch_id: 'older' }, true],
  [{ meal_index: 0 }, { portion_rebalance_patch_id: 'p1' }, true],
])('portions for %j and a lunch with %j leave a hint: %p', (target, marks, hasHint) => {
  const shadow = {
    ...shadowWith(PLANNING),
    remaining_meal_portion_rebalance_preview: { patch_contract: { patch_id: 'p1', target } },
  };
  const day = dayOf([meal('breakfast'), meal('lunch', marks)]);
  expect(remainingDayHintOf(day, shadow, null).hint !== null).toBe(hasHint);
});

test.each([
  [{ apply_gate: { blockers: [' '] } }, true],
  [blockedBy(FAMILY_ONLY), true],
  [blockedBy(FAMILY_ONLY, 'meal_confirmed'), false],
  [blockedBy(), false],
  [{ apply_gate: { blockers: ['meal_confirmed'] } }, false],
  [{ patch_kind: 'rebalance_remaining_meal_portions' }, false],
  [{ patch_id: ' ' }, false],
  [{ expected_before: {} }, false],
])('a rebuild from stock with %j is on offer: %p', (fields, isOffered) => {
  const shadow = { today_inventory_rebuild_preview: { patch_contracts: [contract(fields)] } };
  expect(remainingDayHintOf(DAY, shadow, null)).toMatchObject({
    inventory_rebuild_today: isOffered,
    inventory_rebuild_contract: isOffered ? contract(fields) : null,
    meal_titles: isOffered ? 'Обед' : '',
  });
});

test("without a ready offer the service's own hint stands in, and foods left as they are come with a reason", () => {
  const replacement_candidates = [
    { status: 'target_program_product_kept', from_item: { food_id: 'whey' } },
    { status: 'replaced' },
    { status: 'no_purchased_candidate', from_item: { food_id: 'cod', name: 'Треска' } },
  ];
  const shadow = {
    inventory_rebuild_preview: { meals: [{ slot: 'lunch', replacement_candidates }], purchased_items: [] },
    today_inventory_replan_hint: {
      should_show: true,
      meal_titles: ['Обед', 'Ужин'],
      purchased_items: ['rice'],
      unpurchased_planned_items: ['cod'],
    },
  };
  expect(remainingDayHintOf(DAY, shadow, null)).toMatchObject({
    inventory_rebuild_today: true,
    inventory_rebuild_day_scope: 'today',
    meal_titles: 'Обед, Ужин',
    purchased_items: [],
    unpurchased_planned_items: ['cod'],
    inventory_rebuild_warnings: [
      { meal_title: 'lunch', food_name: 'whey', reason_code: 'target_program_product_replacement_forbidden' },
      { food_name: 'Треска', reason_code: 'no_safe_purchased_candidate' },
    ],
  });
});

test('an offer for tomorrow takes the place of every other hint', () => {
  const shadow = {
    ...shadowWith(LOCKED),
    next_day_inventory_rebuild_preview: { day_scope: 'next_day_after_close', patch_contracts: [contract()] },
  };
  expect(remainingDayHintOf(DAY, shadow, null)).toMatchObject({
    hint: { footer: 'Пересобрать завтра: Обед. Ничего не меняю без кнопки.' },
    action: 'rebuild_next_day_from_inventory',
    inventory_rebuild_today: false,
    next_day_unlocked: true,
  });
});
