/** The figures that the builder reads from a food or a logged item, and how it writes them. */
import { parseTypedNumber, roundTo } from '@/lib/numbers';
import { hasMacros, MACRO_FIELDS, macrosBy, sumMacros } from '@/lib/nutrition/macros';
import {
  type Macros,
  nutrientPer100ForItem,
  NUTRITION_OPTIONAL_PER100_KEYS,
  type NutritionPer100,
  type OptionalNutrient,
  per100Of,
} from '@/lib/nutrition/per100';
import {
  firstPresent,
  firstText,
  firstTextAt,
  isPresent,
  type JsonRecord,
  readLenientNumber,
  readRecord,
  readText,
} from '@/lib/read';

const SUGAR_FREE = /без\s+сахар|0\s*сахар|zero\s+sugar|no\s+sugar|sugar\s*free/;
const SWEETENER = /\b(sugar|honey|syrup)\b|(^|\s)(сахар|мед|сироп)(\s|$)/;

/** A typed or stored number, with a point or a comma; 0 for anything else. */
export const n = (value: unknown) =>
  readLenientNumber(typeof value === 'string' ? parseTypedNumber(value) : value) ?? 0;
export const fmt = (value: unknown) => Math.round(n(value));

export const emptyTotals = () => macrosBy(() => 0);
export const macroSnapshot = (record: unknown) =>
  macrosBy((name) => n(firstPresent(record, MACRO_FIELDS[name])));
export const gramsOf = (item: JsonRecord) => n(firstPresent(item, ['grams', 'amount_g', 'total_grams']));

/** A micronutrient without a value is left out: it is unknown, not 0. */
export function normalizePer100(container: unknown): NutritionPer100 {
  const per100: NutritionPer100 = macroSnapshot(container);
  for (const key of NUTRITION_OPTIONAL_PER100_KEYS) {
    const value = readLenientNumber(readRecord(container)[key]);
    if (value !== null) per100[key] = value;
  }
  return per100;
}

const hasPer100MacroSource = (container: unknown) =>
  isPresent(firstPresent(container, Object.values(MACRO_FIELDS).flat()));

/** In whole numbers. */
export const macroForGrams = (per100: Macros, grams: number) =>
  macrosBy((name) => fmt((per100[name] * grams) / 100));

/** By weight where the values per 100 g say anything, else the item's own figures. */
export function macroForItem(item: JsonRecord): Macros {
  const container = per100Of(item);
  const per100 = macroSnapshot(container);
  const stored = macroSnapshot(firstPresent(item, ['macros', 'macro']));
  const grams = gramsOf(item);
  const isByWeight =
    grams > 0 && hasPer100MacroSource(container) && (hasMacros(per100) || !hasMacros(stored));
  return isByWeight ? macroForGrams(per100, grams) : stored;
}

export const sumItems = (items: readonly JsonRecord[]) => sumMacros(items.map(macroForItem));

/** Where it has to wrap, it does so after a dot. */
export const macroLine = ({ kcal, protein, fat, carbs }: Macros) =>
  `${fmt(kcal)}\u00a0ккал\u00a0· Б\u00a0${fmt(protein)}\u00a0· Ж\u00a0${fmt(fat)}\u00a0· У\u00a0${fmt(carbs)}`;

export function nutrientForTipItem(item: JsonRecord, key: OptionalNutrient): number | null {
  const grams = gramsOf(item);
  const per100 = nutrientPer100ForItem(item, key);
  return grams > 0 && per100 !== null ? roundTo((per100 * grams) / 100, 1) : null;
}

/** All the carbohydrate of a sweetener counts as sugar. */
export function inferManualSugarPer100(title: string, per100: NutritionPer100): number | undefined {
  const words = title.trim().toLowerCase().replaceAll('ё', 'е');
  const isSweetener = SWEETENER.test(words) && !SUGAR_FREE.test(words) && per100.carbs > 0;
  return per100.sugar_g ?? (isSweetener ? per100.carbs : undefined);
}

export function isSupplyCatalogFood(food: unknown): boolean {
  const { source, id, food_id } = readRecord(food);
  // A logged item has an id of its own beside its food's.
  return (
    readText(source) === 'supply_catalog' ||
    [id, food_id].some((each) => readText(each).startsWith('supply:'))
  );
}

export const getFoodImageUri = (food: JsonRecord) =>
  firstTextAt(
    food,
    'image_url',
    'imageUrl',
    'photo_url',
    'thumbnail_url',
    'thumb_url',
    'raw.image_url',
    'raw.imageUrl',
  );

/** How much to cook for that much of the ready food; empty when it can't be told. */
export function rawEquivalentText(food: JsonRecord | null, grams: number): string {
  const { raw_per_ready_factor, raw_name } = readRecord(food?.raw_equivalent);
  const factor = n(raw_per_ready_factor);
  if (factor <= 0 || grams <= 0) return '';
  const name = firstText(raw_name, 'сырого продукта').replace(/\s+сырая$/i, '');
  return `${fmt(grams)} г готового ≈ ${fmt(grams * factor)} г сырого для готовки (${name})`;
}
