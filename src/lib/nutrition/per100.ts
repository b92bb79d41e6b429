/**
 * Every endpoint names its nutrition fields a little differently; these readers know all the names.
 * A micronutrient that is absent is unknown, which is not the same as zero.
 */
import { firstPresent, readLenientNumber, readList, readRecord } from '../read';
import { macrosBy, PER100_MACRO_FIELDS } from './macros';

export const NUTRITION_OPTIONAL_PER100_KEYS = [
  'fiber_g',
  'sugar_g',
  'calcium_mg',
  'iron_mg',
  'omega3_g',
  'sodium_mg',
] as const;

export type OptionalNutrient = (typeof NUTRITION_OPTIONAL_PER100_KEYS)[number];
export type Macros = { kcal: number; protein: number; fat: number; carbs: number };
export type NutritionPer100 = Macros & { [Key in OptionalNutrient]?: number };

const NUTRIENT_NAMES: Record<OptionalNutrient, string[]> = {
  fiber_g: ['fiber_g', 'fiber', 'fibre', 'dietary_fiber_g', 'cellulose_g'],
  sugar_g: ['sugar_g', 'sugars_g', 'sugar', 'free_sugar_g', 'added_sugar_g'],
  calcium_mg: ['calcium_mg', 'calcium', 'ca_mg'],
  iron_mg: ['iron_mg', 'iron', 'fe_mg'],
  omega3_g: ['omega3_g', 'omega_3_g', 'omega3', 'omega_3', 'epa_dha_g'],
  sodium_mg: ['sodium_mg', 'sodium', 'na_mg', 'salt_sodium_mg'],
};

const MACRO_KEYS = ['kcal', 'protein', 'fat', 'carbs'];
/**
 * The short names are accepted in an item's macros container, not on the item itself.
 */
const ITEM_MACRO_NAMES = [...MACRO_KEYS, 'calories', 'p', 'f', 'c'];

/**
 * Macros are there in any case, 0 when unreadable and negative when given so; a micronutrient gets
 * a key when a value was found, so callers can test for the key.
 */
export function normalizeNutritionPer100(source: unknown): NutritionPer100 {
  const per100: NutritionPer100 = macrosBy((name) => amount(source, PER100_MACRO_FIELDS[name]));
  for (const key of NUTRITION_OPTIONAL_PER100_KEYS) {
    // A blank text such as ' ' reads as 0 here, whereas nutrientPer100ForItem leaves it unknown.
    const value = nutrientIn([source], key, readBlanksAsZero);
    if (value !== null) per100[key] = value;
  }
  return per100;
}

/**
 * A micronutrient's key is enough, even at 0; a macro has to be above 0, since 0 also stands for a
 * missing one.
 */
export function hasAnyNutritionPer100Value(source: unknown): boolean {
  const per100 = normalizeNutritionPer100(source);
  return anyPositive(per100, MACRO_KEYS) || NUTRITION_OPTIONAL_PER100_KEYS.some((key) => key in per100);
}

/**
 * Looks on the item, then in its macros container, then in its per-100 g values; one macro above 0
 * in any of them suffices.
 */
export function hasAnyNutritionMacroValue(item: unknown): boolean {
  return (
    anyPositive(item, MACRO_KEYS) ||
    anyPositive(firstPresent(item, ['macros', 'macro']), ITEM_MACRO_NAMES) ||
    anyPositive(normalizeNutritionPer100(per100Of(item)), MACRO_KEYS)
  );
}

export function hasAnyNutritionItemsMacroValue(items: unknown): boolean {
  return readList(items).some(hasAnyNutritionMacroValue);
}

/**
 * A filled items_full wins. An items list, even an empty one, keeps foods from being read.
 */
export function nutritionItemsForMeal(meal: unknown): unknown[] {
  const { items_full, items, foods } = readRecord(meal);
  if (readList(items_full).length > 0) return readList(items_full);
  return readList(Array.isArray(items) ? items : foods);
}

/** A stored draft that has lost its nutrition gives way to the plan's items, unless the member edited it. */
export function shouldIgnoreNutritionlessServerProjection(
  projectionDirty: unknown,
  preferredItems: unknown,
  projectionItems: unknown,
): boolean {
  // Just true itself marks an edit; a 1 or a text does not.
  return (
    projectionDirty !== true &&
    hasAnyNutritionItemsMacroValue(preferredItems) &&
    !hasAnyNutritionItemsMacroValue(projectionItems)
  );
}

/** Null when the item says nothing about the nutrient. */
export function nutrientPer100ForItem(item: unknown, key: OptionalNutrient): number | null {
  const per100 = per100Of(item);
  // Dedicated nutrient tables come first and the item's own fields last: with 3 in
  // nutrients_per100 and 2.5 in per100 the result is 3.
  const containers = [
    firstPresent(item, ['nutrients_per100', 'nutrients_per_100', 'micronutrients_per100', 'micros_per100']),
    firstPresent(per100, ['nutrients', 'micronutrients', 'micros']),
    per100,
    item,
  ];
  return nutrientIn(containers, key, readLenientNumber);
}

/** `known` is false when no item with a weight has a value, so that the total of 0 means nothing. */
export function nutrientTotalForItems(items: unknown, key: OptionalNutrient) {
  let total = 0;
  let known = false;
  for (const item of readList(items)) {
    // The first name present decides, so grams of 0 is not replaced by amount_g and the item is
    // skipped.
    const grams = amount(item, ['grams', 'amount_g', 'total_grams']);
    const value = nutrientPer100ForItem(item, key);
    if (grams <= 0 || value === null) continue;
    total += (value * grams) / 100;
    known = true;
  }
  return { total, known };
}

/** A food's values per 100 g, as it came with them. */
export function per100Of(item: unknown): unknown {
  return firstPresent(item, ['per100', 'per_100', 'nutrition_per_100g']);
}

/**
 * An unreadable value under the first present name gives 0; the later names are not tried.
 */
function amount(record: unknown, names: string[]): number {
  return readLenientNumber(firstPresent(record, names)) ?? 0;
}

/**
 * Asks for one name at a time, so an empty kcal does not hide calories as it would in a joint
 * lookup.
 */
function anyPositive(record: unknown, names: string[]): boolean {
  return names.some((name) => amount(record, [name]) > 0);
}

/**
 * Goes through the names in one container before turning to the next. Unlike amount, it passes
 * over unreadable values: fiber_g of 'много' with fibre of 2 gives 2. A negative number counts as
 * found and becomes 0, which also stops the search.
 */
function nutrientIn(
  containers: unknown[],
  key: OptionalNutrient,
  readNumber: (value: unknown) => number | null,
): number | null {
  for (const container of containers) {
    for (const name of NUTRIENT_NAMES[key]) {
      const value = readNumber(readRecord(container)[name]);
      if (value !== null) return Math.max(0, value);
    }
  }
  return null;
}

function readBlanksAsZero(value: unknown): number | null {
  return typeof value === 'string' && /^\s+$/.test(value) ? 0 : readLenientNumber(value);
}
