/*
 * Turns the service's raw response on a food or a meal into the labels, colour and short texts
 * that the member reads. Class and reason codes are looked up in fixed tables, and what the tables
 * lack gets a neutral class or is left out. The index is formatted on its own and does not
 * influence the class.
 */
import { firstText, isRecord, readList, readText } from '@/lib/read';
import { tones } from '@/ui/theme';
import { NUTRIENTS } from '../nutrients';
import { fmt, n } from './amounts';

/** How a portion or a meal acts on satiety, in the words that the member reads. */
export interface FoodResponse {
  label: string;
  color: string;
  /** "72/100", or "—". */
  indexText: string;
  reasons: string[];
  shortText: string;
  /** These two are a meal's only, and may be empty. */
  mainCause: string;
  nextAction: string;
}

const MAX_REASONS = 3;
const UNKNOWN_CLASS = { label: 'неизвестно', color: tones.muted };
/**
 * Stands in when the service sends no explanation, so `shortText` is not left blank.
 */
const USUAL_TEXT = 'Калории считаем полностью. Отклик показывает сытость, скорость и риск добора.';

/**
 * Keys are lower case, because the reader trims and lowers the class before the lookup. A Map has
 * no inherited keys, so a class such as "constructor" is simply unknown.
 */
const CLASSES = new Map([
  ['soft', { label: 'мягкий', color: NUTRIENTS.fiber_g.color }],
  ['stable', { label: 'стабильный', color: NUTRIENTS.fiber_g.color }],
  ['dense', { label: 'плотный', color: NUTRIENTS.kcal.color }],
  ['fast', { label: 'быстрый', color: NUTRIENTS.carbs.color }],
  ['hard', { label: 'жёсткий', color: NUTRIENTS.fat.color }],
  ['risky', { label: 'рискованный', color: NUTRIENTS.sugar_g.color }],
]);

/**
 * Some codes for a food and for a meal share one label, which is why the labels are made unique
 * after the lookup.
 */
const REASON_LABELS = new Map(
  Object.entries({
    protein_anchor: 'белковый якорь',
    protein_fatty_anchor: 'белок с заметными жирами',
    fiber_present: 'есть клетчатка',
    liquid_carb: 'жидкие углеводы',
    low_satiety_liquid: 'слабая сытость',
    added_or_high_sugar: 'сахар',
    refined_flour_matrix: 'мука',
    whole_grain_matrix: 'цельнозерновая база',
    whole_groat_matrix: 'цельная крупа',
    legume_matrix: 'бобовые',
    whole_fruit_matrix: 'цельный фрукт',
    dried_fruit_matrix: 'сухофрукты',
    whole_nut_matrix: 'цельный орех',
    nut_butter_matrix: 'ореховая паста',
    oil_matrix: 'масло',
    sauce_matrix: 'соус',
    sweet_spread_matrix: 'сладкая намазка',
    sweet_pastry_matrix: 'сладкая выпечка',
    fast_food_matrix: 'фастфуд',
    processed_meat_matrix: 'переработанное мясо',
    fat_salt_crunch: 'жир + соль + хруст',
    fat_refined_carb_combo: 'жир + быстрые углеводы',
    evening_context_amplifies_fast_response: 'вечер усиливает риск',
    starch_volume_food: 'крахмал не равен сахару',
    meal_has_high_response_items: 'есть жёсткие продукты',
    meal_has_liquid_carb: 'жидкие углеводы',
    meal_has_fat_salt_crunch: 'жир + соль + хруст',
    liquid_carb_plus_fat_salt_crunch_combo: 'газировка + снеки',
    fat_refined_carb_meal_combo: 'жир + быстрые углеводы',
    meal_has_protein_anchor: 'есть белковый якорь',
    meal_has_protein_fiber_base: 'белок + клетчатка',
    sweet_breakfast_without_protein: 'сладко без белка',
    potato_not_primary_problem_combo_is: 'проблема в связке',
    evening_context_amplifies_meal_response: 'вечер усиливает риск',
  }),
);

/**
 * Codes without a label vanish, and repeats are removed before the cut, so a repeated label does
 * not use up one of the three places. The service's order decides which labels stay.
 */
function foodResponseReasons(codes: unknown): string[] {
  const labels = readList(codes).flatMap((code) => REASON_LABELS.get(readText(code)) ?? []);
  return [...new Set(labels)].slice(0, MAX_REASONS);
}

/**
 * Keeps the first two sentences. A break needs whitespace after the mark, so "Около 2.5 г.
 * Сытно!" splits after "г." but not inside "2.5", and joins again with a single space.
 */
const foodResponseShortText = (explanation: unknown) =>
  firstText(explanation, USUAL_TEXT)
    .split(/(?<=[.!?])\s+/)
    .slice(0, 2)
    .join(' ');

/** The class is the service's word alone: it is never derived from the index. */
export function readFoodResponse(response: unknown): FoodResponse | null {
  // Null means that there was no response at all, which lets the caller ask again or keep an
  // earlier one.
  if (!isRecord(response)) return null;
  // A missing, unreadable or zero index reads as 0 and is shown as a dash.
  const index = n(response.final_response_index);
  return {
    ...(CLASSES.get(readText(response.response_class).toLowerCase()) ?? UNKNOWN_CLASS),
    indexText: index > 0 ? `${fmt(index)}/100` : '—',
    reasons: foodResponseReasons(response.reason_codes),
    shortText: foodResponseShortText(response.user_explanation),
    mainCause: readText(response.main_cause),
    nextAction: readText(response.next_action),
  };
}
