/*
 * Checks which advice a day's figures lead to, and how quota rows become the state that this
 * advice reads. A helper starts from a day exactly on target, so a table row names just what
 * differs. The rows follow the order of the rules, and many sit right at a threshold, so moving a
 * limit or swapping two rules makes a row fail.
 */
import { addDays, localToday } from '@/lib/localDay';
import { macrosBy } from '@/lib/nutrition/macros';
import type { Macros } from '@/lib/nutrition/per100';
import { hintFor } from '../builder/coachTip';
import { deriveSupplyQuotaState } from './supplyQuotas';

// Nothing here draws or navigates, so an empty router will do.
jest.mock('expo-router', () => ({}));

/**
 * 7% of 300 g is 21 g, the carbohydrate excess on which the first rule turns.
 */
const targets = { kcal: 3000, protein: 150, fat: 80, carbs: 300 };
const GAIN = 'Набор массы';

type Day = Partial<Macros> & { goal?: string; ate?: string; quota?: string };

/**
 * The default food matches both the fibre and the protein words, so the rules on missing ones stay
 * silent unless a row changes it.
 */
function hint({ goal = '', ate = 'гречка с курицей', quota, ...eaten }: Day, lactoseFree = false) {
  const totals = { ...targets, ...eaten };
  // Cut off at 0, as is the excess, so of each macro at most one of the two is above zero.
  const remaining = macrosBy((name) => Math.max(0, targets[name] - totals[name]));
  const over = macrosBy((name) => Math.max(0, totals[name] - targets[name]));
  const day = {
    meals: [],
    confirmedItems: [{ name: ate }],
    totals,
    targets,
    remaining,
    over,
  };
  // Without `quota` the row is active but names no module, so it switches nothing on.
  const quotas = deriveSupplyQuotaState([{ status: 'active', program_id: quota }]);
  return hintFor('2025-03-10', day, { goal: { goal }, dietary: { lactoseFree } }, quotas);
}

/**
 * 321 g of carbohydrates reach the 21 g limit and 320 g don't, so there the single extra kcal
 * decides. Of 3000 kcal, 1080 is 36% and asks for fibre, while 1050 is exactly 35% and doesn't. An
 * eaten gainer gives the active variant even without a quota.
 */
const DAYS: [string, Day][] = [
  ['over_carbs_protein_module_active', { carbs: 330, protein: 120, quota: 'protein_module' }],
  ['over_carbs_protein_gap', { carbs: 330, protein: 120 }],
  ['over_carbs_control', { carbs: 321, protein: 130 }],
  ['over_kcal_control', { carbs: 320, kcal: 3001, fat: 90 }],
  ['over_fat_control', { fat: 90 }],
  ['fiber_structure', { kcal: 1080, ate: 'творог' }],
  ['gain_mass_module_active', { goal: GAIN, kcal: 2600, fat: 50, carbs: 240, ate: 'рис гейнер креатин' }],
  ['gain_mass_module_inactive', { goal: GAIN, kcal: 2600, fat: 50, carbs: 240, ate: 'рис креатин' }],
  ['protein_quota_inactive', { protein: 100 }],
  ['casein_evening', { protein: 120 }],
  ['protein_structure_mistake', { protein: 100, ate: 'рис', quota: 'protein_module' }],
  ['gain_light_gap', { goal: GAIN, kcal: 2750, ate: 'рис креатин' }],
  ['recomp_protein_gap', { goal: 'Рекомпозиция тела', kcal: 1500, protein: 120 }],
  ['balanced_default', { kcal: 1050, ate: 'творог' }],
];

test.each(DAYS)('%s, and no offer for a member who avoids milk', (id, day) => {
  // With that much protein left the rule is reached only by those to whom whey is not offered.
  expect(hint(day, id === 'protein_structure_mistake').id).toBe(id);
  // A route and a button come together, so no route means that nothing is offered.
  expect(hint(day, true).route).toBeUndefined();
});

test('a module without milk is offered to everybody, in the words that fit the quota', () => {
  // 60 g of carbohydrates and no fat are left, which fits the carb rule. The quota row has no
  // `remain`, so the wording must say that no amount is shown; the pattern allows for whichever
  // wording is picked.
  expect(hint({ goal: 'Поддержание', carbs: 240, quota: 'carb_module' }, true)).toMatchObject({
    cta: 'Открыть амилопектин',
    route: '/supply/carb_module/digital/amilo_plain_carb?from=nutrition_tip&reason=carb_gap_active',
    text: expect.stringMatching(/не отображается|не виден|не показывает/),
  });
});

test('a quota counts through its last day, for every kind that it names', () => {
  // The title matches the words for protein and for mass, so one row switches on both. Its two
  // protein fields add up to 300 + 300 = 600, and "1,5" kcal counts as 0. The second row ended
  // yesterday, and the third fails on its status.
  const state = deriveSupplyQuotaState([
    {
      status: ' Active ',
      item_title: 'Протеин-гейнер',
      period_end: localToday(),
      remain: { protein_g: 300, protein: '300', kcal: '1,5' },
    },
    { status: 'paid', program_id: 'carb_module', period_end: addDays(localToday(), -1) },
    { status: 'expired', program_id: 'creatine_module' },
  ]);
  expect(state).toMatchObject({
    proteinActive: true,
    massActive: true,
    carbActive: false,
    creatineActive: false,
    proteinRemain: 600,
    kcalRemain: 0,
  });
});
