import { fnv1a } from '@/lib/hash';
import { dietAllows, type Diet } from '../foods/diet';
import { MACRO_KEYS, type Macros } from '../foods/food';
import { foodById } from '../foods/foods';
import { memoized } from '../memo';
import { COURSES, STAND_INS, type Choice, type Course, type Dish } from './dishes';
import { dayTotals, itemsTotals, totalsAsMacros, type Meal, type MealItem, type PlanSlot } from './meal';
import type { MenuSettings } from './planSettings';
import { fitPortions } from './portions';

const { BREAKFAST, LUNCH, SECOND_LUNCH, SNACK, DINNER } = COURSES;

/** By meals a day: each slot, what is served in it and its share of the day's energy. */
const SCHEDULES: Record<MenuSettings['mealsPerDay'], [PlanSlot, Course, number][]> = {
  2: [
    ['first_main_meal', BREAKFAST, 0.46],
    ['second_main_meal', { ...DINNER, dishes: [...LUNCH.dishes, ...DINNER.dishes] }, 0.54],
  ],
  3: [
    ['breakfast_or_first_meal', BREAKFAST, 0.31],
    ['lunch', LUNCH, 0.38],
    ['dinner', DINNER, 0.31],
  ],
  4: [
    ['breakfast', BREAKFAST, 0.26],
    ['lunch', LUNCH, 0.32],
    ['snack', SNACK, 0.16],
    ['dinner', DINNER, 0.26],
  ],
  5: [
    ['breakfast', BREAKFAST, 0.23],
    ['lunch', LUNCH, 0.25],
    ['pre_or_post_workout_meal', SECOND_LUNCH, 0.16],
    ['snack', SNACK, 0.14],
    ['dinner', DINNER, 0.22],
  ],
};

export const slotsFor = ({ mealsPerDay }: MenuSettings) => SCHEDULES[mealsPerDay].map(([slot]) => slot);

/** A week draws on this many foods of a choice, which keeps its shopping list short. */
const PANTRY_DEPTH = 2;
const ENOUGH_DISHES = 5;
// How far a day may be off any of its targets: when it is composed, and before it is composed anew.
const GOOD_MISS = 0.06;
const BEARABLE_MISS = 0.09;
const ATTEMPTS = 24;

/** Chance that the same text always repeats. FNV alone keeps texts with a common beginning too close. */
function lot(text: string): number {
  const hash = fnv1a(text);
  return Math.imul(hash ^ (hash >>> 15), 0x85ebca6b) >>> 8;
}

/** The foods of a choice that this week is cooked from. */
function createPantry(seed: string, diet: Diet) {
  const allowed = (id: string) => dietAllows(diet, foodById(id));
  const stocked = new Map<Choice, Choice>();
  function stock(choice: Choice): Choice {
    const own = choice.filter(allowed).sort((a, b) => lot(seed + a) - lot(seed + b));
    if (own.length > 0) return own.slice(0, PANTRY_DEPTH);
    const kinds = choice.map((id) => foodById(id).kind);
    return STAND_INS.filter((id) => kinds.includes(foodById(id).kind) && allowed(id)).slice(0, 1);
  }
  return (choice: Choice): Choice => {
    const foods = stocked.get(choice) ?? stock(choice);
    stocked.set(choice, foods);
    return foods;
  };
}

type Pantry = ReturnType<typeof createPantry>;

function dishesOf(course: Course, pantry: Pantry): Dish[] {
  const canBeMade = ([main = []]: Dish) => pantry(main).some((id) => main.includes(id));
  const dishes = course.dishes.filter(canBeMade);
  return dishes.length >= ENOUGH_DISHES ? dishes : [...dishes, ...course.reserve.filter(canBeMade)];
}

/** Picks by chance, but what was served lately only when nothing else is left. */
function createPicker(seed: string, servedBefore: readonly (Dish | string)[][]) {
  const served: (Dish | string)[] = [];
  const days = [served, ...servedBefore];
  function pick<Option extends Dish | string>(options: readonly Option[]): Option | undefined {
    const daysSince = options.map((option) => {
      const ago = days.findIndex((day) => day.includes(option));
      return ago < 0 ? days.length : ago;
    });
    const freshest = options.filter((_, at) => daysSince[at] === Math.max(...daysSince));
    const option = freshest[lot(`${seed}:${served.length}`) % freshest.length];
    if (option) served.push(option);
    return option;
  }
  return { pick, served };
}

type Picker = ReturnType<typeof createPicker>;

function plate(course: Course, targetKcal: number, pantry: Pantry, { pick }: Picker): MealItem[] {
  const items: MealItem[] = [];
  function add(choice: Choice) {
    const foodId = pick(pantry(choice));
    if (!foodId) return;
    const food = foodById(foodId);
    if (items.some((item) => foodById(item.foodId).purchaseId === food.purchaseId)) return;
    items.push({ foodId, grams: food.portionGrams });
  }
  pick(dishesOf(course, pantry))?.forEach(add);
  for (const extra of course.extras) {
    if (itemsTotals(items).kcal * 1.2 >= targetKcal) break;
    const kinds = items.map((item) => foodById(item.foodId).kind);
    if (!extra.some((id) => kinds.includes(foodById(id).kind))) add(extra);
  }
  return items;
}

const mealKcal = (targets: Macros, share: number) => 5 * Math.round((targets.kcal * share) / 5);
const isEdited = (meal: Meal) => meal.edited === true;

function worstMiss(meals: Meal[], targets: Macros): number {
  const totals = totalsAsMacros(dayTotals(meals));
  return Math.max(...MACRO_KEYS.map((key) => Math.abs(totals[key] / targets[key] - 1)));
}

/**
 * Seven days of meals; the same seed and settings give the same ones. Meals of `before` that the member has
 * edited stay as they are while the settings allow them, and the rest of their day is fitted around them.
 */
export function composeMenu(seed: string, settings: MenuSettings, before: Meal[][] = []): Meal[][] {
  return rememberedWeek(seed, settings, before).map((meals) => [...meals]);
}

const rememberedWeek = memoized(composeWeek);

function composeWeek(seed: string, settings: MenuSettings, before: Meal[][]): Meal[][] {
  const { diet, targets, mealsPerDay } = settings;
  const pantry = createPantry(seed, diet);
  const mayStay = (meal: Meal) =>
    meal.edited && meal.items.every((item) => dietAllows(diet, foodById(item.foodId)));
  const servedBefore: Picker['served'][] = [];

  function tryDay(dayIndex: number, attempt: number) {
    // A day that is hard to fit may repeat recent dishes: the targets matter more.
    const remembered = servedBefore.slice(0, attempt < ATTEMPTS / 3 ? 3 : 0);
    const picker = createPicker(`${seed}:${dayIndex}:${attempt}`, remembered);
    const plated = SCHEDULES[mealsPerDay].map(([slot, course, share]): Meal => {
      const targetKcal = mealKcal(targets, share);
      const items = plate(course, targetKcal, pantry, picker);
      const kept = before[dayIndex]?.find((meal) => meal.slot === slot && mayStay(meal));
      return { slot, items, ...kept, targetKcal };
    });
    const meals = fitPortions(plated, targets, isEdited);
    return { meals, miss: worstMiss(meals, targets), served: picker.served };
  }

  return Array.from({ length: 7 }, (_, dayIndex) => {
    let best = tryDay(dayIndex, 0);
    for (let attempt = 1; attempt < ATTEMPTS && best.miss > GOOD_MISS; attempt++) {
      const other = tryDay(dayIndex, attempt);
      if (other.miss < best.miss) best = other;
    }
    servedBefore.unshift(best.served);
    return best.meals;
  });
}

/** The same foods in amounts for new targets, since they may be bought already. Null if they cannot meet them. */
export function refitMenu(days: Meal[][], { targets, mealsPerDay }: MenuSettings): Meal[][] | null {
  const shares = SCHEDULES[mealsPerDay].map(([, , share]) => share);
  const retarget = (meal: Meal, at: number) => ({ ...meal, targetKcal: mealKcal(targets, shares[at] ?? 0) });
  const refitted = days.map((meals) => fitPortions(meals.map(retarget), targets, isEdited));
  const fits = (meals: Meal[]) => meals.some(isEdited) || worstMiss(meals, targets) <= BEARABLE_MISS;
  return refitted.every(fits) ? refitted : null;
}
