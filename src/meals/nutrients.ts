/*
 * Holds the one table of nutrients that meals show, with title, unit and colour, and derives from
 * it the list of ids. The type of the ids comes from the nutrition library, so an id added there
 * has to be given an entry here before the code compiles.
 */
import type { Macros, OptionalNutrient } from '@/lib/nutrition/per100';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';

const { colors, nutrient } = vmPremiumTheme;

export type NutrientId = keyof Macros | OptionalNutrient;

export interface Nutrient {
  title: string;
  unit: string;
  color: string;
  /** Its reference is an upper limit. */
  limited?: boolean;
}

/** In the order in which a meal lists them. */
export const NUTRIENTS: Record<NutrientId, Nutrient> = {
  kcal: { title: 'Калории', unit: 'ккал', color: nutrient.calories },
  protein: { title: 'Белки', unit: 'г', color: nutrient.protein },
  fat: { title: 'Жиры', unit: 'г', color: nutrient.fat },
  carbs: { title: 'Углеводы', unit: 'г', color: nutrient.carbs },
  fiber_g: { title: 'Клетчатка', unit: 'г', color: nutrient.fiber },
  sugar_g: { title: 'Сахар', unit: 'г', color: '#F36D93', limited: true },
  sodium_mg: { title: 'Натрий', unit: 'мг', color: '#FF8A2A', limited: true },
  calcium_mg: { title: 'Кальций', unit: 'мг', color: nutrient.water },
  iron_mg: { title: 'Железо', unit: 'мг', color: colors.champagne },
  omega3_g: { title: 'Омега-3', unit: 'г', color: '#55A2FF' },
};

/**
 * String keys keep the order in which they were written, so moving an entry in the table moves its
 * line on the screen. The cast is needed because `Object.keys` returns plain strings.
 */
export const NUTRIENT_IDS = Object.keys(NUTRIENTS) as NutrientId[];

/**
 * Also narrows the type, which lets a caller index `Macros` with the id.
 */
export const isMacro = (id: NutrientId): id is keyof Macros =>
  ['kcal', 'protein', 'fat', 'carbs'].includes(id);

/**
 * The caller chooses the rounding through `format`.
 */
export const macroLine = ({ protein, fat, carbs }: Macros, format: (value: number) => string) =>
  `Б ${format(protein)} · Ж ${format(fat)} · У ${format(carbs)}`;
