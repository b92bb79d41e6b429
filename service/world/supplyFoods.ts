import { per100Of } from './foods/food';

/** The cooperative's goods that are eaten, as the food search lists them. */
export const SUPPLY_FOODS = [
  {
    id: 'supply:whey_protein',
    name: 'Протеин сывороточный',
    per100: per100Of({ kcal: 385, protein: 76, fat: 5.5, carbs: 8, calcium_mg: 450, sodium_mg: 220 }),
    default_amount: 30,
    source: 'supply_catalog',
  },
  {
    id: 'supply:protein_bar',
    name: 'Протеиновый батончик',
    per100: per100Of({ kcal: 330, protein: 33, fat: 11, carbs: 20, fiber_g: 12, sugar_g: 4 }),
    default_amount: 60,
    source: 'supply_catalog',
  },
];
