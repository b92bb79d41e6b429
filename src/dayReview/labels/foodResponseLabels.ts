/*
 * Turns the service's judgement of the day's food into a tone and a word, and its signals into
 * short chips. The word is looked up by the tone, so the two can't disagree.
 */
import type { DayFoodResponse } from '../records/dayEvidence';

type FoodResponseTone = 'hot' | 'warn' | 'good' | 'neutral';

type Judged = Pick<DayFoodResponse, 'response_class' | 'response_index_avg'>;

/** The worse of the service's word and its figure decides. */
export function foodResponseTone({ response_class, response_index_avg: index }: Judged): FoodResponseTone {
  const word = response_class.toLowerCase();
  // The index is compared unrounded, so 69.6 is not yet hot. «low» with 80 is, because the figure
  // is tried before the milder words.
  if (/high|sharp/.test(word) || (index ?? 0) >= 70) return 'hot';
  if (word.includes('moderate') || (index ?? 0) >= 45) return 'warn';
  // Null alone means no figure: an index of 0 with an empty word is good, not neutral.
  if (/low|soft/.test(word) || index !== null) return 'good';
  return 'neutral';
}

const TONE_WORDS = { hot: 'резкий', warn: 'средний', good: 'мягкий', neutral: 'скрытый' };

export const foodResponseLabel = (response: Judged) => TONE_WORDS[foodResponseTone(response)];

const MAX_CHIPS = 5;

/** In the order of their weight: there is room for five. */
const CHIPS = [
  ['late_fast_carb', 'сладкое ближе к вечеру'],
  ['liquid_carb_present', 'сладкий напиток'],
  ['fat_refined_carb_combo_day', 'сладкое вместе с жирной едой'],
  ['low_satiety_day', 'после еды мог быстро вернуться голод'],
  ['protein_protected', 'белка достаточно'],
  ['fiber_low', 'мало клетчатки'],
] as const;

type FoodSignals = Pick<DayFoodResponse, (typeof CHIPS)[number][0]>;

export function foodResponseChipLabels(response: FoodSignals): string[] {
  // The filter comes before the cut, so an unset signal takes up no room.
  return CHIPS.filter(([signal]) => response[signal])
    .map(([, label]) => label)
    .slice(0, MAX_CHIPS);
}
