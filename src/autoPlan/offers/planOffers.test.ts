/*
 * Checks what is derived from a loaded plan without opening an editor: the hint about the rest of
 * a day, the context from which changes are applied, and the query for a family's stored week. The
 * hint cases wrap one day's shadow in a small plan and go through `offersFromPlan`, so that
 * finding the day and ranking the hints are tested together. The other cases call their functions
 * directly, with hand-off values that are missing, blank or at odds with the plan.
 */
import type { JsonRecord } from '@/lib/read';
import { applyContextFromPlan } from './applyContextFromPlan';
import { contractOf, STOCK } from './offers.fixture';
import { offersFromPlan } from './planOffers';
import { familyPlanMutationStoreQuery } from './storeQueries';

/**
 * The date that the service names unless a case says otherwise. Asking for TOMORROW therefore
 * makes the day "not today", whatever the clock of the test machine says.
 */
const TODAY = '2026-03-11';
const TOMORROW = '2026-03-12';
const LOCKED = 'keep_procurement_locked_adjust_only_from_purchased';

/**
 * `ymd` is both the date of the day in the plan and the day asked for, so whether it counts as
 * today depends on `server_today_ymd` alone.
 */
function hintOf(shadow: JsonRecord, ymd = TODAY, server_today_ymd: string | null = TODAY) {
  // An earlier day with locked purchases stands first. A lookup that took the first day in place
  // of the matching one would give the quiet day a hint.
  const days = [
    { ymd: '2026-03-10', ...deciding({ action: LOCKED }) },
    { ymd, ...shadow },
  ];
  const plan = { remaining_day_plan_shadow: { server_today_ymd, days } };
  return offersFromPlan({ plan, ymd, profile: {}, routeContext: null }).hint;
}

/**
 * Four titles by default, one more than a footer names, so the cut shows: "Перекус" must not
 * appear.
 */
function deciding(decision: JsonRecord, titles = ['Обед', 'Полдник', 'Ужин', 'Перекус']) {
  return { remaining_day_adjustment: { decision, remaining_plan_meals: titles.map((title) => ({ title })) } };
}

/**
 * Carries a strategy and an action that would each give a hint. The rebuild text is expected,
 * because the strategy is asked first.
 */
const REBUILD = deciding({
  recommended_strategy: 'rebuild_remaining_meal',
  action: 'offer_rebalance_remaining_meals',
});
const SHOWN = { today_inventory_replan_hint: { should_show: true } };
/**
 * Both parts are needed to silence the day: `should_show` must be false and the reason code must
 * be there.
 */
const FINALIZED = {
  today_inventory_replan_hint: { should_show: false, reason_codes: ['inventory_rebuild_already_finalized'] },
};
const nextDay = (preview = {}) => ({
  inventory_rebuild_preview: { day_scope: 'next_day_after_close', ...preview },
});

describe('the hint', () => {
  // The rows follow the rank of the hints from the highest down, and a null footer stands for no
  // hint at all. The first row is asked for TODAY and holds a shown service hint and a rebuild
  // too, yet the next-day preview wins. The empty record among its contracts must add no title.
  test.each<[string, JsonRecord, string, string | null]>([
    [
      'tomorrow with meals, over all else',
      { ...REBUILD, ...SHOWN, ...nextDay({ patch_contracts: [contractOf(STOCK, 'Обед'), {}] }) },
      TODAY,
      'Пересобрать завтра: Обед. Ничего не меняю без кнопки.',
    ],
    [
      'tomorrow without a safe change',
      nextDay(),
      TOMORROW,
      'Для части завтрашнего рациона пока нет безопасной замены.',
    ],
    [
      'tomorrow with all in stock',
      nextDay({ reason_codes: [' no_unpurchased_remaining_meal_items'] }),
      TOMORROW,
      'Завтрашний рацион уже помещается в доступные остатки.',
    ],
    [
      'the service’s own, over a rebuild',
      { ...REBUILD, ...SHOWN },
      TODAY,
      'Пересобрать сегодня: Обед, Полдник, Ужин.',
    ],
    [
      'a rebuild, when the service’s own is for another day',
      { ...REBUILD, ...SHOWN },
      TOMORROW,
      'Пересобрать: Обед, Полдник, Ужин.',
    ],
    ['nothing after a finished rebuild', { ...REBUILD, ...FINALIZED }, TODAY, null],
    [
      'which silences today alone',
      { ...REBUILD, ...FINALIZED },
      TOMORROW,
      'Пересобрать: Обед, Полдник, Ужин.',
    ],
    [
      'other portions',
      deciding({ action: 'offer_rebalance_remaining_meals' }, []),
      TODAY,
      'Остались неподтверждённые приёмы.',
    ],
    [
      'locked purchases',
      deciding({ action: LOCKED }, []),
      TODAY,
      'Пересобрать стоит только ещё не съеденные приёмы.',
    ],
    ['nothing for locked purchases of another day', deciding({ action: LOCKED }), TOMORROW, null],
    ['nothing for a quiet day', {}, TODAY, null],
  ])('is %s', (_, shadow, ymd, footer) => {
    // A null footer passes through `&&` as null, so the whole hint must then be null. Otherwise
    // only the footer is compared.
    expect(hintOf(shadow, ymd)).toEqual(
      footer && expect.objectContaining({ hint: expect.objectContaining({ footer }) }),
    );
  });

  test('carries the service’s texts and the preview with its ready contracts', () => {
    const lunch = contractOf(STOCK, 'Обед');
    const copy = { title: 'Заголовок', body: 'Текст', footer: 'Сноска' };
    // The draft contract must be left out and the other kept. "Обед " loses its space and the
    // empty title is dropped, which gives "Обед, Ужин". No decision is given, so the action has to
    // fall back to the locked one.
    const hint = hintOf({
      today_inventory_replan_hint: { should_show: true, copy, meal_titles: ['Обед ', '', 'Ужин'] },
      today_inventory_rebuild_preview: {
        preview_id: 'p1',
        patch_contracts: [{ ...lunch, status: 'draft' }, lunch],
        warnings: [{ food_id: 'rice' }],
      },
    });
    expect(hint).toMatchObject({
      hint: copy,
      action: LOCKED,
      meal_titles: 'Обед, Ужин',
      inventory_rebuild_contracts: [lunch],
      inventory_rebuild_preview_id: 'p1',
      inventory_rebuild_warnings: [{ food_id: 'rice' }],
      server_today_ymd: TODAY,
    });
  });

  test('goes by the phone’s date only when the service names none', () => {
    // Months count from zero, so this is noon on 12 March, the date of TOMORROW.
    jest.useFakeTimers({ now: new Date(2026, 2, 12, 12) });
    expect(hintOf(SHOWN, TOMORROW, null)).toMatchObject({ is_today: true });
    // Same clock, but now the service says it is the 11th. The 12th is then not today, and its
    // `should_show` no longer counts.
    expect(hintOf(SHOWN, TOMORROW, TODAY)).toBeNull();
  });
});

describe('the apply context', () => {
  const profile = { basic: { user_id: 'usr_me', weight: 71 }, goal: { goal: 'Набор массы' } };
  // The revision stands in three places, so a result that mixed the fence of one week with the
  // number of another would not match.
  const fenceAt = (revision: number) => ({
    family_id: 'fam_1',
    family_plan_revision: revision,
    family_dependency_fence: {
      family_plan_revision: revision,
      inventory_revision: 1,
      member_day_log_revision: 1,
      member_projection_revision: 1,
      global_revision: revision,
    },
  });

  // After the name come what was handed over, what the plan says and what must result. An empty
  // `plan_id` or a null `week_key` is filled in, while 0 and false are kept as real values. A
  // handed-over revision of 7 stays against a bare 9, but moves to 9 when both sides carry the
  // fence of the same family; against a fence at 5 it stays 7.
  test.each<[string, JsonRecord, JsonRecord, JsonRecord]>([
    [
      'is completed from the profile',
      {},
      {},
      { goal: 'gain', weight_kg: 71, family_plan_revision: null, auto_week: 1, planner: 'v2' },
    ],
    [
      'is completed from the plan',
      { plan_id: '', week_key: null },
      { id: 'p', week_start_ymd: '2026-03-09T00:00', week_index: 2, goal: 'cut' },
      { plan_id: 'p', week_key: '2026-03-09', week_index: 2, goal: 'cut' },
    ],
    [
      'keeps what was handed over, zeros too',
      { week_index: 0, days_per_week: 0, strength_focus_enabled: false, family_plan_revision: 7 },
      { week_index: 2, family_plan_revision: 9 },
      { week_index: 0, days_per_week: 0, strength_focus_enabled: false, family_plan_revision: 7 },
    ],
    ['is never the family head’s', { user_id: 'usr_head' }, {}, { user_id: 'usr_me' }],
    ['follows a family week that has moved on', fenceAt(7), fenceAt(9), fenceAt(9)],
    ['but not an older one', fenceAt(7), fenceAt(5), fenceAt(7)],
  ])('%s', (_, route, plan, expected) => {
    // The plan goes in before the route here, the reverse of the columns above.
    expect(applyContextFromPlan(profile, plan, route)).toMatchObject(expected);
  });
});

test('the family’s stored week is asked for as the hand-off says, and not at all without a family', () => {
  // An id of nothing but spaces counts as no family.
  expect(familyPlanMutationStoreQuery('usr_me', { family_id: ' ' })).toBeNull();
  // Without a word on the week it is chosen automatically. Below, the text "3" must become the
  // number 3 and the 0 must become false.
  expect(familyPlanMutationStoreQuery('usr_me', { family_id: 'fam_1' })).toMatchObject({ autoWeek: true });
  expect(
    familyPlanMutationStoreQuery('usr_me', { family_id: 'fam_1', week_index: '3', auto_week: 0 }),
  ).toMatchObject({
    autoWeek: false,
    requestedWeekIndex: 3,
  });
});
