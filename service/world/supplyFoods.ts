/*
 * Holds the nutrition values of the goods that can be eaten and offers them in two forms.
 * supplyFood looks up one product by its key, while SUPPLY_FOODS turns the whole table, once at
 * load, into food entries with prefixed ids and the portion as default amount.
 */
import type { Macros, Micronutrients } from './foods/food';
import { per100Of } from './foods/food';

/**
 * Nutrition is per 100 g whatever the portion: 30 g of whey protein holds 0.3 of the listed 76 g
 * of protein, or 22.8 g.
 */
interface Product {
  name: string;
  portionGrams: number;
  per100: Macros & Partial<Micronutrients>;
}

/**
 * Each key also becomes an id, such as supply:whey_protein, so renaming one changes the id that
 * the food entry carries.
 */
const PRODUCTS = {
  whey_protein: {
    name: 'Протеин сывороточный',
    portionGrams: 30,
    per100: { kcal: 385, protein: 76, fat: 5.5, carbs: 8, calcium_mg: 450, sodium_mg: 220 },
  },
  protein_bar: {
    name: 'Протеиновый батончик',
    portionGrams: 60,
    per100: { kcal: 330, protein: 33, fat: 11, carbs: 20, fiber_g: 12, sugar_g: 4 },
  },
  casein: {
    name: 'Казеин мицеллярный',
    portionGrams: 30,
    per100: { kcal: 359, protein: 75, fat: 3, carbs: 8, calcium_mg: 1900, sodium_mg: 180 },
  },
  pea_protein: {
    name: 'Протеин гороховый',
    portionGrams: 30,
    per100: { kcal: 380, protein: 75, fat: 7, carbs: 4.5, fiber_g: 4, iron_mg: 6 },
  },
  amylopectin: {
    name: 'Амилопектин',
    portionGrams: 40,
    per100: { kcal: 370, protein: 0, fat: 0, carbs: 92, sugar_g: 0 },
  },
  gainer: {
    name: 'Гейнер',
    portionGrams: 100,
    per100: { kcal: 382, protein: 22, fat: 3, carbs: 66, sugar_g: 9, calcium_mg: 160 },
  },
  plant_gainer: {
    name: 'Гейнер растительный',
    portionGrams: 100,
    per100: { kcal: 384, protein: 20, fat: 4, carbs: 66, fiber_g: 5, sugar_g: 6 },
  },
  creatine: {
    name: 'Креатин моногидрат',
    portionGrams: 5,
    per100: { kcal: 0, protein: 0, fat: 0, carbs: 0 },
  },
} satisfies Record<string, Product>;

/**
 * Follows the table's keys, which satisfies keeps as literals instead of widening them to string.
 */
export type SupplyFoodName = keyof typeof PRODUCTS;

/**
 * Hands out the table's own object, so callers must not change it.
 */
export const supplyFood = (name: SupplyFoodName): Product => PRODUCTS[name];

/** The cooperative's goods that are eaten, as the food search lists them. */
export const SUPPLY_FOODS = Object.entries<Product>(PRODUCTS).map(([id, { name, portionGrams, per100 }]) => ({
  id: `supply:${id}`,
  name,
  per100: per100Of(per100),
  default_amount: portionGrams,
  source: 'supply_catalog',
}));
