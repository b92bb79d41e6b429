import { clamp } from '@/lib/numbers';
import { MACRO_KEYS, weighable, type Food, type FoodKind, type Macros } from '../foods/food';
import { foodById } from '../foods/foods';
import { itemsTotals, type Meal, type MealItem } from './meal';

/** The least and the most of a usual helping that still looks right on a plate of ordinary size. */
const HELPING_RANGES: Partial<Record<FoodKind, [number, number]>> = {
  meat: [0.5, 1.6],
  fish: [0.6, 1.5],
  soy: [0.4, 1.7],
  side: [0.4, 1.45],
  tuber: [0.45, 1.35],
  legume: [0.5, 1.6],
  oil: [0.35, 2.2],
  nuts: [0.5, 2],
  vegetable: [0.8, 1.4],
  soup: [0.8, 1.2],
  milk: [0.6, 1.3],
};
const USUAL_RANGE = [0.5, 1.6] as const;
const ORDINARY_MEAL_KCAL = 650;
const MOST_GRAMS = 500;

// What a miss costs. The day's targets come first, then each meal's share, then helpings of the usual size.
const DAY_WEIGHT = 40;
const MEAL_WEIGHT = 5;
const HELPING_WEIGHT = 0.1;
const ROUNDS = 40;

/** A sum that should reach a target. `miss` is how far it is off, as a share of the target. */
interface Aim {
  weight: number;
  target: number;
  miss: number;
}

interface Portion {
  food: Food;
  grams: number;
  least: number;
  most: number;
  /** How much one gram moves the miss of each aim. */
  pulls: { aim: Aim; perGram: number }[];
}

const aimAt = (target: number, weight: number): Aim => ({ weight, target, miss: -1 });

function setGrams(portion: Portion, grams: number) {
  for (const { aim, perGram } of portion.pulls) aim.miss += perGram * (grams - portion.grams);
  portion.grams = grams;
}

/** The amount with the least weighted squares of all misses, while the other portions stay as they are. */
function bestGrams({ grams, pulls, least, most }: Portion): number {
  let slope = 0;
  let curvature = 0;
  for (const { aim, perGram } of pulls) {
    slope += aim.weight * aim.miss * perGram;
    curvature += aim.weight * perGram * perGram;
  }
  return clamp(grams - slope / curvature, least, most);
}

function portionsOf(meal: Meal, dayAims: (readonly [keyof Macros, Aim])[], isFixed: boolean): Portion[] {
  const mealAim = aimAt(meal.targetKcal, MEAL_WEIGHT);
  const usual = meal.items.map(({ foodId }) => ({ foodId, grams: foodById(foodId).portionGrams }));
  const scale = clamp(meal.targetKcal / itemsTotals(usual).kcal, 0.7, 1.4);
  const room = Math.sqrt(Math.max(1, meal.targetKcal / ORDINARY_MEAL_KCAL));
  return meal.items.map((item) => {
    const food = foodById(item.foodId);
    const [least, most] = HELPING_RANGES[food.kind] ?? USUAL_RANGE;
    const helping = aimAt(food.portionGrams * scale, HELPING_WEIGHT);
    const portion = {
      food,
      grams: 0,
      least: isFixed ? item.grams : least * food.portionGrams,
      most: isFixed ? item.grams : Math.min(most * food.portionGrams * room, MOST_GRAMS),
      pulls: [...dayAims, ['kcal', mealAim] as const]
        .map(([key, aim]) => ({ aim, perGram: food.per100[key] / 100 / aim.target }))
        .concat({ aim: helping, perGram: 1 / helping.target }),
    };
    setGrams(portion, isFixed ? item.grams : helping.target);
    return portion;
  });
}

/** The same meals with amounts that bring the day as near to its targets as sensible helpings allow. */
export function fitPortions(
  meals: readonly Meal[],
  targets: Macros,
  isFixed: (meal: Meal) => boolean = () => false,
): Meal[] {
  const dayAims = MACRO_KEYS.map((key) => [key, aimAt(targets[key], DAY_WEIGHT)] as const);
  const plates = meals.map((meal) => ({ meal, portions: portionsOf(meal, dayAims, isFixed(meal)) }));
  const free = plates.filter(({ meal }) => !isFixed(meal)).flatMap(({ portions }) => portions);

  for (let round = 0; round < ROUNDS; round++) {
    for (const portion of free) setGrams(portion, bestGrams(portion));
  }
  // Whole eggs and slices first, so that what is weighed can make up for them.
  free.sort((a, b) => (b.food.pieceGrams ?? 0) - (a.food.pieceGrams ?? 0));
  for (const portion of free) setGrams(portion, weighable(portion.food, bestGrams(portion)));

  return plates.map(({ meal, portions }) => ({
    ...meal,
    items: meal.items.map((item, at): MealItem => ({ ...item, grams: portions[at]?.grams ?? item.grams })),
  }));
}
