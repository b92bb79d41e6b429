import { roundTo } from '@/lib/numbers';

export interface Macros {
  kcal: number;
  protein: number;
  fat: number;
  carbs: number;
}

export const MACRO_KEYS = ['kcal', 'protein', 'fat', 'carbs'] as const;

export const MICRONUTRIENT_KEYS = [
  'fiber_g',
  'sugar_g',
  'calcium_mg',
  'iron_mg',
  'omega3_g',
  'sodium_mg',
] as const;

export type Micronutrients = Record<(typeof MICRONUTRIENT_KEYS)[number], number>;

/** As it goes over the wire: some of the app's readers take `p`, `f` and `c`, others the long names. */
export interface Per100 extends Macros, Partial<Micronutrients> {
  p: number;
  f: number;
  c: number;
}

export const INGREDIENTS = [
  'gluten',
  'dairy',
  'eggs',
  'fish',
  'seafood',
  'nuts',
  'soy',
  'citrus',
  'meat',
  'pork',
] as const;

/** What somebody may have to avoid. Pork is meat as well. */
export type Ingredient = (typeof INGREDIENTS)[number];

export const COOKING_METHODS = ['boiled', 'baked', 'stewed', 'fried'] as const;
type CookingMethod = (typeof COOKING_METHODS)[number];

/** The aisles of a shopping list, in the order of the list. */
export const CATEGORY_TITLES = {
  meat: 'Мясо и птица',
  fish: 'Рыба и морепродукты',
  dairy: 'Молочное и яйца',
  grains: 'Крупы',
  legumes: 'Бобовые',
  bread: 'Хлеб',
  vegetables: 'Овощи и зелень',
  fruit: 'Фрукты и ягоды',
  nuts: 'Орехи и семена',
  oils: 'Масла и соусы',
  sweets: 'Сладости и закуски',
  drinks: 'Напитки',
  dishes: 'Готовые блюда',
} as const;

export type FoodCategory = keyof typeof CATEGORY_TITLES;

/** The part that a food plays on a plate, with its aisle. Foods of one kind can stand in for each other. */
export const KIND_CATEGORIES = {
  meat: 'meat',
  deli: 'meat',
  fish: 'fish',
  egg: 'dairy',
  curd: 'dairy',
  milk: 'dairy',
  cheese: 'dairy',
  cream: 'dairy',
  porridge: 'grains',
  side: 'grains',
  baking: 'grains',
  tuber: 'vegetables',
  legume: 'legumes',
  soy: 'legumes',
  bread: 'bread',
  vegetable: 'vegetables',
  seasoning: 'vegetables',
  fruit: 'fruit',
  berry: 'fruit',
  driedFruit: 'fruit',
  nuts: 'nuts',
  oil: 'oils',
  sauce: 'oils',
  sweet: 'sweets',
  snack: 'sweets',
  drink: 'drinks',
  soup: 'dishes',
  dish: 'dishes',
} as const satisfies Record<string, FoodCategory>;

export type FoodKind = keyof typeof KIND_CATEGORIES;

export interface Food {
  id: string;
  name: string;
  kind: FoodKind;
  category: FoodCategory;
  /** Carbohydrate is counted without fibre, as on Russian labels. */
  per100: Per100 & Micronutrients;
  contains: readonly Ingredient[];
  /** A usual helping. */
  portionGrams: number;
  /** Of food that is counted in pieces. */
  pieceGrams?: number;
  /** Both are absent on food that is eaten as it is bought. */
  method?: 'raw' | 'dry' | CookingMethod;
  state?: 'raw' | 'dry' | 'cooked';
  /** The food that is bought for this one: its own id, unless it is a cooked form. */
  purchaseId: string;
  /** Grams to buy for one gram of this food. */
  rawPerReady: number;
}

export function per100Of<Values extends Macros>(values: Values): Values & Per100 {
  return { ...values, p: values.protein, f: values.fat, c: values.carbs };
}

export function macrosOf(per100: Macros, grams: number): Macros {
  const share = (value: number) => roundTo((value * grams) / 100, 2);
  return {
    kcal: share(per100.kcal),
    protein: share(per100.protein),
    fat: share(per100.fat),
    carbs: share(per100.carbs),
  };
}

/** As exact as its parts: whoever shows it rounds it, and twice rounded 9.46 would be 10. */
export function sumOfMacros(items: readonly { macros: Macros }[]): Macros {
  const sum = (key: keyof Macros) =>
    roundTo(
      items.reduce((total, { macros }) => total + macros[key], 0),
      2,
    );
  return { kcal: sum('kcal'), protein: sum('protein'), fat: sum('fat'), carbs: sum('carbs') };
}

export function needsCooking(food: Food): boolean {
  return food.state === 'raw' || food.state === 'dry';
}

/** The nearest amount that can be weighed or counted in a kitchen. */
export function weighable(food: Food, grams: number): number {
  const step = food.pieceGrams ?? (food.portionGrams < 15 ? 1 : food.portionGrams < 100 ? 5 : 10);
  return Math.max(1, Math.round(grams / step)) * step;
}
