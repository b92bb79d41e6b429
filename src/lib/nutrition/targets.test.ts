/*
 * Works through the three sources of daily targets: the calculation from body data, the search
 * through a plan or profile, and the fallback from one to the next. The first group fixes the
 * formula with its factors, floors and caps. The second starts from one plan with manual targets
 * for one day and changes parts of it to see which source wins. No case alters the shared samples.
 */
import {
  calcNutritionTargets,
  extractNutritionTargets,
  nutritionActivityMultiplier,
  nutritionMifflin,
  resolveNutritionTargets,
} from './targets';

function member(gender: string, age: number, height: number, weight: number, goal: string, activity = '') {
  return { version: 2, basic: { gender, age, height, weight }, goal: { goal, activity } };
}

function targets(kcal: number, protein = 100, fat = 60, carbs = 200) {
  return { kcal, calories: kcal, protein, fat, carbs };
}

const DAY = '2025-01-06';
const slimming = member('М', 30, 180, 80, 'Похудение');

describe('calculated targets', () => {
  // The first row: 800 + 1125 - 150 + 5 = 1780 kcal at rest, × 1.25 × 0.85 = 1891. Protein is 80 ×
  // 2, fat 80 × 0.9, and carbs take the rest: (1891.25 - 640 - 648) / 4 = 151.
  test.each([
    ['a man losing weight', slimming, targets(1891, 160, 72, 151)],
    ['a woman gaining', member('Ж', 25, 165, 60, 'Набор массы', 'Средняя'), targets(2220, 120, 54, 313)],
    ['an unknown gender', member('', 40, 170, 70, 'Поддержание'), targets(1892, 140, 63, 191)],
    ['the floors', member('Ж', 50, 150, 45, 'Похудение', 'Сидячая'), targets(1400, 90, 45, 159)],
    ['the caps', member('м', 30, 190, 140, 'Набор массы', 'высокая'), targets(4200, 220, 110, 583)],
    ['no profile', null, targets(1400, 90, 45, 159)],
  ])('for %s', (_who, profile, expected) => {
    expect(calcNutritionTargets(profile)).toEqual(expected);
  });

  // At 20 percent fat, the lean 72 kg × 2.1 make 151 g. A share of 60 is cut to 45, and a text or
  // NaN is ignored, leaving 90 × 2.1 = 189.
  test.each([
    [20, 151],
    [60, 104],
    ['20', 189],
    [NaN, 189],
  ])('a body fat of %p gives %i g of protein in a recomposition', (bodyFat, protein) => {
    const recomposing = member('М', 35, 178, 90, 'Рекомпозиция тела');
    expect(calcNutritionTargets(recomposing, bodyFat)).toMatchObject({ kcal: 2413, protein });
  });

  test('an old profile is read from its top level, also with a garbled gender', () => {
    expect(nutritionMifflin({ gender: 'Рњ', age: '30', height: 180, weight: '80,0' })).toBe(1780);
  });

  // The first row fits two wordings, and the earlier one in the table, 1.45, wins.
  test.each([
    ['Новичок (1–2 года)', 1.45],
    ['1-2 года', 1.5],
    ['Средний (3–5 лет)', 1.55],
    ['Опытный (5+ лет)', 1.6],
  ])('an old profile with the experience "%s" has the activity factor %p', (experience, factor) => {
    expect(nutritionActivityMultiplier({ experience })).toBe(factor);
  });
});

describe('targets in a plan', () => {
  const manual = { version: 1, user_id: '42', days: { [DAY]: { source: 'member', daily: targets(1700) } } };
  const plan = {
    user_id: '42',
    server_today_ymd: DAY,
    nutrition_targets: { daily: targets(2000) },
    manual_nutrition_targets: manual,
  };

  // A single value of 0 disqualifies the whole set.
  test('with carbs of 0 give way to the profile, and those to the calculation', () => {
    const broken = { nutrition_targets: { daily: targets(2000, 100, 60, 0) } };
    expect(resolveNutritionTargets({ ...slimming, targets: targets(1500) }, broken)).toEqual(targets(1500));
    expect(resolveNutritionTargets(slimming, broken)).toEqual(targets(1891, 160, 72, 151));
  });

  test('yield to what the member set for that day, by default the service’s today', () => {
    const kcalOn = (ymd?: string) => resolveNutritionTargets(slimming, plan, undefined, ymd).kcal;
    expect([kcalOn(), kcalOn(`${DAY}T08:00`), kcalOn('2025-01-07')]).toEqual([1700, 1700, 2000]);
  });

  // Two missing user ids are equal, yet they do not make the manual targets count.
  test.each([
    ['set by a trainer', {}, { days: { [DAY]: { source: 'trainer', daily: targets(1700) } } }],
    ['of a family plan', { family_id: 'f1' }, {}],
    ['whose user id has another type', {}, { user_id: 42 }],
    ['of nobody', { user_id: undefined }, { user_id: undefined }],
    ['of another version', {}, { version: '1' }],
  ])('do not yield to manual targets %s', (_which, planChange, manualChange) => {
    const changed = { ...plan, ...planChange, manual_nutrition_targets: { ...manual, ...manualChange } };
    expect(extractNutritionTargets(changed, DAY)).toEqual(targets(2000));
  });

  // A kcal of 0 hides the calories of 2000 beside it, so the second row moves on to day_targets. A
  // week_plan that is itself a list is not searched.
  test.each([
    [{ targets: targets(1800), plan_revision: { nutrition_targets: { daily: targets(2100) } } }, 2100],
    [{ targets_per_day: { ...targets(2000), kcal: 0 }, day_targets: targets(1800) }, 1800],
    [{ week_plan: { days: [{ targets: targets(1900) }] } }, 1900],
    [{ week_plan: [{ nutrition_targets: { daily: targets(1900) } }] }, undefined],
    [{ daily_kcal: '1950,5', p: 100, fat_g: 60, carb: 200 }, 1950.5],
    [{ daily_kcal: '1 950', p: 100, fat_g: 60, carb: 200 }, undefined],
  ])('are found under other names too (%#)', (source, kcal) => {
    expect(extractNutritionTargets(source)?.kcal).toBe(kcal);
  });
});
