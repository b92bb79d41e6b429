/** How a portion, or a whole meal, acts on satiety: a rough reading from the kind of food and its composition. */
import { clamp } from '@/lib/numbers';
import type { Food, FoodKind, Macros, Micronutrients } from './food';

/**
 * Composition is per 100 g, so an amount in the portion is the value times grams divided by 100.
 */
export interface Portion {
  /** Absent for own and supply foods, of which only the composition is known. */
  food?: Food;
  /**
   * Missing fibre or sugar is read as 0 in the judgements below.
   */
  per100: Macros & Partial<Micronutrients>;
  grams: number;
}

/** What each reason adds to the index, and how it is put to the member. */
const REASONS = {
  liquid_carb: [30, 'Сахар из напитка усваивается быстро и почти не насыщает.'],
  fat_salt_crunch: [38, 'Жир, соль и хруст мешают вовремя остановиться.'],
  fast_food_matrix: [30, 'Много энергии в небольшом объёме: легко съесть лишнее.'],
  added_or_high_sugar: [28, 'Сахара много, поэтому голод может вернуться раньше.'],
  fat_refined_carb_combo: [18, 'Жир вместе с быстрыми углеводами тянет добрать ещё.'],
  processed_meat_matrix: [14, 'В переработанном мясе больше соли и жира, чем в цельном.'],
  dried_fruit_matrix: [16, 'Без воды фрукт в несколько раз калорийнее свежего.'],
  oil_matrix: [16, 'Масло добавляет энергию, но не объём.'],
  sauce_matrix: [10, 'Соус легко не заметить в подсчёте.'],
  whole_nut_matrix: [10, 'Орехи сытные, но очень плотные по энергии.'],
  protein_anchor: [-12, 'Белок надолго даёт сытость.'],
  protein_fatty_anchor: [4, 'Белок насыщает, а жир делает порцию плотной.'],
  legume_matrix: [-8, 'Бобовые усваиваются медленно.'],
  whole_groat_matrix: [-2, 'Крупа отдаёт энергию постепенно.'],
  whole_fruit_matrix: [-4, 'В цельном фрукте сахар связан с водой и клетчаткой.'],
  starch_volume_food: [2, 'Крахмал даёт объём и насыщает лучше сладкого.'],
  fiber_present: [-8, 'Клетчатка замедляет усвоение.'],
  evening_context_amplifies_fast_response: [8, 'Вечером это заметнее.'],
} as const;

type Reason = keyof typeof REASONS;

/**
 * Kinds left out, such as meat or vegetables, bring no reason of their own and are judged by
 * composition alone.
 */
const REASON_OF_KIND: Partial<Record<FoodKind, Reason>> = {
  deli: 'processed_meat_matrix',
  driedFruit: 'dried_fruit_matrix',
  oil: 'oil_matrix',
  sauce: 'sauce_matrix',
  nuts: 'whole_nut_matrix',
  legume: 'legume_matrix',
  porridge: 'whole_groat_matrix',
  fruit: 'whole_fruit_matrix',
  berry: 'whole_fruit_matrix',
  tuber: 'starch_volume_food',
  side: 'starch_volume_food',
};
const FAST_FOODS = ['pizza', 'shawarma', 'burger', 'french_fries'];
/**
 * The index of a portion without any reason. It lies just above 35, so such a portion is "stable",
 * or "dense" if fatty.
 */
const NEUTRAL_INDEX = 38;

/**
 * Keeps the order in which the tests are written. The meal advice depends on that, as it takes the
 * first code.
 */
const holding = <Code extends string>(tests: Partial<Record<Code, boolean>>) =>
  (Object.keys(tests) as Code[]).filter((code) => tests[code]);

/**
 * The reason of the kind comes first, then those of the composition. The two protein reasons
 * exclude each other: with 20 g of protein and few carbohydrates, 10 g of fat gives the plain
 * anchor and 15 g the fatty one.
 */
function reasonsOf({ food, per100 }: Portion, isEvening: boolean): Reason[] {
  const { protein, fat, carbs, sugar_g: sugar = 0, fiber_g: fiber = 0 } = per100;
  const isSweetDrink = food?.kind === 'drink' && sugar >= 5;
  // Dried fruit is exempt because its kind already adds a reason for its density. A sugary snack
  // counts here and not as a salty one.
  const isSugary = sugar >= 20 && food?.kind !== 'driedFruit';
  const ofKind = food && REASON_OF_KIND[food.kind];
  return [
    ...(ofKind ? [ofKind] : []),
    ...holding<Reason>({
      liquid_carb: isSweetDrink,
      fat_salt_crunch: food?.kind === 'snack' && fat >= 15 && !isSugary,
      fast_food_matrix: FAST_FOODS.includes(food?.id ?? ''),
      added_or_high_sugar: isSugary,
      fat_refined_carb_combo: fat >= 15 && carbs >= 35,
      protein_anchor: protein >= 10 && protein > carbs && fat < protein * 0.7,
      protein_fatty_anchor: protein >= 10 && protein > carbs && fat >= protein * 0.7,
      fiber_present: fiber >= 2,
      evening_context_amplifies_fast_response: isEvening && (isSweetDrink || isSugary),
    }),
  ];
}

/**
 * Limits belong to the lower band: 60 is still "stable" or "dense", 61 is "fast" or "hard". Fat
 * matters only in the two middle bands.
 */
function classOf(index: number, isFatty: boolean) {
  if (index > 80) return 'risky';
  if (index > 60) return isFatty ? 'hard' : 'fast';
  if (index > 35) return isFatty ? 'dense' : 'stable';
  return 'soft';
}

const sumOf = (portions: Portion[], amount: (per100: Portion['per100']) => number) =>
  portions.reduce((sum, { per100, grams }) => sum + (amount(per100) * grams) / 100, 0);

/**
 * Fatty means that over 45 percent of the energy comes from fat, at 9 kcal a gram. With 20 g of
 * fat in 300 kcal, 180 exceeds 135.
 */
const isFatty = (portions: Portion[]) =>
  sumOf(portions, ({ fat }) => fat * 9) > sumOf(portions, ({ kcal }) => kcal) * 0.45;

export function foodResponse(portion: Portion, isEvening: boolean) {
  const reasons = reasonsOf(portion, isEvening);
  const shift = reasons.reduce((sum, reason) => sum + REASONS[reason][0], 0);
  // A drink with 10 g of sugar reaches 38 + 30 = 68, and 76 in the evening. With 20 g it also
  // counts as sugary, and the evening sum of 104 is cut to 100.
  const index = clamp(NEUTRAL_INDEX + shift, 5, 100);
  return {
    response_class: classOf(index, isFatty([portion])),
    final_response_index: index,
    reason_codes: reasons,
    user_explanation:
      reasons.map((reason) => REASONS[reason][1]).join(' ') || 'На аппетит эта порция влияет умеренно.',
  };
}

/** The main cause and what to do about it. The first that applies speaks for the meal. */
const MEAL_ADVICE = {
  liquid_carb_plus_fat_salt_crunch_combo: [
    'Сладкий напиток вместе со снеками',
    'Замени напиток водой или чаем.',
  ],
  meal_has_liquid_carb: ['Часть энергии приходит из напитка', 'Выбери цельный фрукт или воду.'],
  sweet_breakfast_without_protein: ['Сладкий завтрак без белка', 'Добавь белковый продукт.'],
  meal_has_high_response_items: ['Есть продукты, разгоняющие аппетит', 'Оставь их на конец приёма.'],
  meal_has_protein_fiber_base: ['Белок и клетчатка держат сытость', 'Ничего менять не нужно.'],
  meal_has_protein_anchor: ['Белка достаточно, клетчатки мало', 'Добавь овощи, ягоды или зелень.'],
} as const;

/**
 * Used when no meal reason holds. The meal then has under 20 g of protein, since otherwise the
 * protein anchor would hold.
 */
const LITTLE_PROTEIN = ['Белка в приёме немного', 'Если быстро проголодаешься, добавь белковый продукт.'];

export function mealResponse(portions: Portion[], time: { isMorning: boolean; isEvening: boolean }) {
  // Weighted by energy, so the food that supplies most of the meal shapes its index most. The
  // minimum of 1 lets water count a little and keeps the divisor above zero for a meal with
  // portions.
  const foods = portions.map((portion) => ({
    ...foodResponse(portion, time.isEvening),
    weight: Math.max(
      1,
      sumOf([portion], ({ kcal }) => kcal),
    ),
  }));
  const has = (reason: Reason) => foods.some(({ reason_codes }) => reason_codes.includes(reason));
  // Grams in the whole meal, unlike the thresholds per 100 g used for a single food.
  const hasProtein = sumOf(portions, ({ protein }) => protein) >= 20;
  // Order is priority. A narrower case must stand before the wider one it implies: the combination
  // before the liquid sugar, protein with fibre before protein alone. All that hold are reported,
  // but warnings come before praise.
  const reasons = holding<keyof typeof MEAL_ADVICE>({
    liquid_carb_plus_fat_salt_crunch_combo: has('liquid_carb') && has('fat_salt_crunch'),
    meal_has_liquid_carb: has('liquid_carb'),
    sweet_breakfast_without_protein: time.isMorning && has('added_or_high_sugar') && !hasProtein,
    meal_has_high_response_items: foods.some((food) => food.final_response_index > 60),
    meal_has_protein_fiber_base: hasProtein && sumOf(portions, ({ fiber_g }) => fiber_g ?? 0) >= 5,
    meal_has_protein_anchor: hasProtein,
  });
  // 300 kcal at index 30 and 100 kcal at index 90 average to 45. At least one portion is needed,
  // as the mean of none is not a number.
  const index = Math.round(
    foods.reduce((sum, food) => sum + food.final_response_index * food.weight, 0) /
      foods.reduce((sum, food) => sum + food.weight, 0),
  );
  const [main_cause, next_action] = reasons[0] ? MEAL_ADVICE[reasons[0]] : LITTLE_PROTEIN;
  // Whether the meal is fatty is judged from its summed fat and energy, not from the classes of
  // its foods. The explanation changes at the same limit of 60 as the class.
  return {
    response_class: classOf(index, isFatty(portions)),
    final_response_index: index,
    reason_codes: reasons,
    user_explanation:
      index > 60
        ? 'После такого приёма голод может вернуться раньше обычного.'
        : 'Приём усваивается ровно, без резкой тяги добрать.',
    main_cause,
    next_action,
  };
}
