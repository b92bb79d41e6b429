/*
 * Puts together the explanatory card for a food: a summary, its effect on satiety, strengths,
 * risks and kitchen advice. Two sources feed it. The composition per 100 g yields the figures and
 * the threshold texts, while the catalogue food, if there is one, selects advice by its category
 * and a note on weighing. A portion without a catalogue food therefore still gets a card, with the
 * advice fields left undefined.
 */
import { fnv1a } from '@/lib/hash';
import { formatNumber } from '@/lib/numbers';
import { NUTRIENTS } from '../foodLogRecords';
import { type Food, type FoodCategory, MICRONUTRIENT_KEYS, needsCooking } from './food';
import { foodResponse, type Portion } from './foodResponse';

/**
 * Tips need at least one entry, because one is picked by remainder of the list's length. Cooking
 * and digestion may be left out and are then undefined on the card.
 */
type Advice = { tips: string[]; cooking?: string[]; uses: string[]; digestion?: string };

/**
 * Typed over every category, so a new category does not compile until it has advice here.
 */
const ADVICE: Record<FoodCategory, Advice> = {
  meat: {
    tips: [
      'Приготовь сразу на два дня: в холодильнике мясо хранится до трёх суток.',
      'Овощи рядом с мясом делают приём легче.',
    ],
    cooking: ['Запекай или туши под крышкой.', 'Дай мясу полежать пять минут перед нарезкой.'],
    uses: ['Обед', 'Приём после тренировки'],
    digestion: 'Усваивается несколько часов и надолго насыщает.',
  },
  fish: {
    tips: [
      'Ставь рыбу в меню хотя бы дважды в неделю.',
      'Размораживай в холодильнике: так мякоть останется сочной.',
    ],
    cooking: ['Запекай в фольге 15–20 минут.'],
    uses: ['Обед', 'Ужин'],
    digestion: 'Усваивается легче мяса, поэтому хорошо подходит для вечера.',
  },
  dairy: {
    tips: ['Ягоды и корица заменят сладкие добавки.', 'Это простой способ добрать белок без долгой готовки.'],
    uses: ['Завтрак', 'Перекус'],
  },
  grains: {
    tips: ['Сваренная крупа хранится в холодильнике до трёх дней.', 'Масло к крупе записывай отдельно.'],
    cooking: ['Не разваривай: плотная крупа насыщает дольше.'],
    uses: ['Завтрак', 'Приём перед тренировкой'],
    digestion: 'С белком и овощами даёт ровную энергию на несколько часов.',
  },
  legumes: {
    tips: ['Увеличивай порцию постепенно, чтобы привык кишечник.'],
    cooking: ['Замочи на ночь и слей воду перед варкой.'],
    uses: ['Супы', 'Гарниры'],
  },
  bread: { tips: ['Взвесь один ломоть: дальше можно считать штуками.'], uses: ['Завтрак', 'Обед'] },
  vegetables: {
    tips: [
      'Начни приём с овощей: так проще заметить сытость.',
      'Замороженные овощи почти не уступают свежим.',
    ],
    cooking: ['Готовь недолго, на пару или в духовке.'],
    uses: ['Гарниры', 'Салаты'],
  },
  fruit: { tips: ['Целый плод насыщает лучше сока.'], uses: ['Завтрак', 'Перекус'] },
  nuts: { tips: ['Отсыпь порцию заранее, не ешь из пакета.'], uses: ['Каши', 'Перекус'] },
  oils: { tips: ['Отмеряй ложкой: на глаз обычно выходит больше.'], uses: ['Салаты', 'Гарниры'] },
  sweets: { tips: ['После основного приёма хватит меньшей порции.'], uses: ['Десерт после обеда'] },
  drinks: { tips: ['Жажду лучше всего утоляет вода.'], uses: ['Первая половина дня'] },
  dishes: { tips: ['Состав зависит от рецепта, поэтому цифры здесь средние.'], uses: ['Обед'] },
};

/**
 * Drops the conditions that came out false and keeps the order of the rest.
 */
const texts = (...entries: (string | false)[]) => entries.filter((entry) => entry !== false);

/**
 * Raw and dry food is settled first, then food without a state; what remains is cooked. A cooked
 * food with 1.43 raw grams per ready gram is described as taking about 143 g per 100 g.
 */
function weighingNote(food: Food): string {
  if (needsCooking(food)) return 'Взвешивай до приготовления.';
  if (food.state !== 'cooked') return 'Взвешивай только то, что съешь, без упаковки.';
  return `Взвешивай готовым: на 100 г уходит около ${formatNumber(food.rawPerReady * 100, 0)} г до приготовления.`;
}

/** The same `seed` gives the same tip. */
export function foodInsight(portion: Portion, name: string, seed: string, isEvening: boolean) {
  const { food, per100 } = portion;
  // An unknown nutrient counts as 0 here, which stays below each threshold, so nothing is claimed
  // about it. The list of micronutrients reads the composition itself instead and leaves unknown
  // ones out rather than showing 0.
  const {
    kcal,
    protein,
    fiber_g = 0,
    calcium_mg = 0,
    iron_mg = 0,
    omega3_g = 0,
    sugar_g = 0,
    sodium_mg = 0,
  } = per100;
  // Undefined for a portion known by its composition alone.
  const advice = food && ADVICE[food.category];
  // Thresholds apply to 100 g, whatever the portion weighs, and include their limit: 10 g of
  // protein counts, 9.9 g does not. Strengths and risks are judged separately, so a food with 20 g
  // of protein and 450 kcal appears in both lists.
  return {
    title: name,
    summary: `В 100 г — ${formatNumber(kcal, 0)} ккал и ${formatNumber(protein)} г белка.`,
    food_response: foodResponse(portion, isEvening),
    rotating_tip: advice?.tips[fnv1a(`${seed}:${name}`) % advice.tips.length],
    strengths: texts(
      protein >= 10 && 'Много белка',
      fiber_g >= 2 && 'Есть клетчатка',
      calcium_mg >= 100 && 'Источник кальция',
      iron_mg >= 2 && 'Источник железа',
      omega3_g >= 0.5 && 'Источник омега-3',
      kcal <= 50 && 'Мало калорий при большом объёме',
    ),
    risks: texts(
      kcal >= 400 && 'Очень калорийно: взвешивай порцию',
      sugar_g >= 20 && 'Много сахара',
      sodium_mg >= 500 && 'Много соли',
    ),
    cooking_tips: advice?.cooking,
    best_uses: advice?.uses,
    weighing_note: food && weighingNote(food),
    digestion_note: advice?.digestion,
    micronutrients: MICRONUTRIENT_KEYS.filter((key) => per100[key] !== undefined).map((key) => ({
      nutrient_id: key,
      title: NUTRIENTS[key].title,
      unit: NUTRIENTS[key].unit,
      per100: per100[key],
    })),
  };
}
