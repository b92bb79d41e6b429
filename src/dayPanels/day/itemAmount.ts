/** A portion in the measure in which it is taken: drinks in millilitres, eggs and fruit in pieces, the rest in grams. */
import { formatNumber } from '@/lib/numbers';
import { type JsonRecord, readLenientNumber, readPath, readRecord, readText } from '@/lib/read';
import { naming } from '../addFood/foodAmount';
import { foodIdOf } from './itemFacts';

const READY = 'в готовом виде';

/** What a gram of the dry food weighs when it is cooked. */
export const COOKED_WEIGHT_HINTS: Readonly<Record<string, { ratio: number; label: string }>> =
  Object.fromEntries(
    Object.entries({
      rice_dry: 3,
      rice_brown_dry: 2.8,
      buckwheat_dry: 3,
      buckwheat_green_dry: 3,
      pasta_dry: 2.5,
      pasta_wholegrain_dry: 2.4,
      bulgur_dry: 2.7,
      barley_dry: 3,
      oats_dry: 2.5,
      couscous_dry: 2.5,
      corn_grits_dry: 3,
      beans_red_dry: 2.5,
      chickpeas_dry: 2.4,
      lentils_dry: 2.5,
      soy_textured_dry: 2.3,
      rice_noodles_dry: 2.2,
    }).map(([id, ratio]) => [id, { ratio, label: READY }]),
  );

const DRINK = naming('juice|cola', 'сок|кола');
const EGG = naming('egg', 'яйц');
const EGG_GRAMS = 60;

/** Not what is only made of the fruit, such as «банановый йогурт». */
const FRUIT: [id: string, inName: RegExp, grams: number][] = [
  ['banana', /банан(?!ов)/, 120],
  ['apple', /яблок/, 150],
  ['pear', /груш(?!ев)/, 170],
  ['mandarin', /мандарин(?!ов)/, 80],
  ['orange', /апельсин(?!ов)/, 180],
  ['kiwi', /киви/, 75],
];

/**
 * Looks at the table's own keys, so an id such as `constructor` does not pass as a food.
 */
export const hasCookedWeightHint = (foodId: string) => Object.hasOwn(COOKED_WEIGHT_HINTS, foodId);

/**
 * For 80 g of `rice_dry` it gives `≈ 240 г в готовом виде`. Null for a food outside the table or
 * when there are no grams.
 */
export function getCookedWeightHint(foodId: string, grams: number): string | null {
  const hint = hasCookedWeightHint(foodId) ? COOKED_WEIGHT_HINTS[foodId] : undefined;
  return hint && grams > 0 ? `≈ ${Math.round(grams * hint.ratio)} г ${hint.label}` : null;
}

/**
 * The first name that holds a value decides, even a zero; later names are not tried.
 */
const firstNumber = (item: JsonRecord, names: string[]) =>
  readLenientNumber(names.map((name) => item[name]).find((value) => value !== undefined && value !== null));

export function formatSmartFoodAmount(source: unknown): string {
  const item = readRecord(source);
  const exactGrams = firstNumber(item, ['display_grams', 'grams', 'amount_g', 'total_grams']) ?? 0;
  if (exactGrams <= 0) return '0 г';
  // For show. The sums below use `exactGrams`, so that one rounding does not feed another.
  const grams = Math.round(exactGrams);
  const id = foodIdOf(item).toLowerCase();
  const name = readText(item.name).toLowerCase();
  const isNamed = (kind: RegExp) => kind.test(id) || kind.test(name);

  if (isNamed(DRINK)) return `${grams} мл`;
  if (isNamed(EGG)) {
    const planned = firstNumber(item, ['display_pieces', 'pieces', 'piece_count']) ?? 0;
    // Planned pieces go before the weight. Without them 110 g is 1.83 eggs, shown as 2, and a
    // small portion still counts as one.
    const count = Math.max(1, Math.round(planned > 0 ? planned : exactGrams / EGG_GRAMS));
    return `${count} шт · ≈ ${grams} г`;
  }
  const fruit = FRUIT.find(([fruitId, inName]) => id === fruitId || inName.test(name));
  if (fruit) {
    // Counted in halves, with two of them as the least. 200 g of banana makes 3.33 halves, rounded
    // to 3, which is one and a half pieces; 60 g still counts as one piece.
    const halves = Math.max(2, Math.round((exactGrams / fruit[2]) * 2));
    return `${grams} г (≈ ${formatNumber(halves / 2)} шт)`;
  }
  // The raw weight given with the item goes before the hint from the table, which is a fixed
  // ratio.
  const rawGrams = readLenientNumber(readPath(item, 'raw_equivalent.raw_grams')) ?? 0;
  if (rawGrams > 0) return `${grams} г (≈ ${Math.round(rawGrams)} г сырого)`;
  const cooked = getCookedWeightHint(id, exactGrams);
  return cooked ? `${grams} г (${cooked})` : `${grams} г`;
}
