import { roundTo } from '@/lib/numbers';
import { activeFamilyOf, displayNameOf, membersOf } from '../family/family';
import { targetsOf } from '../family/familyWeeks';
import { NUTRIENTS } from '../foodLogRecords';
import {
  type Micronutrients,
  MACRO_KEYS,
  macrosOf,
  MICRONUTRIENT_KEYS,
  needsCooking,
  type Macros,
} from '../foods/food';
import { findFood } from '../foods/foods';
import type { Member } from '../member';
import { knownPer100 } from '../ownFoods';
import type { RecipeBody } from './recipes';

type RecipeIngredient = RecipeBody['ingredients'][number];

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);

/** What the ingredients hold. A nutrient is left out when none of them has a value for it. */
function contentOf(member: Member, ingredients: RecipeIngredient[]) {
  const totals = [...MACRO_KEYS, ...MICRONUTRIENT_KEYS].flatMap((key) => {
    const parts = ingredients.flatMap(({ food_id, per100, grams }) => {
      const value = per100?.[key] ?? knownPer100(member, food_id)?.[key];
      return value === undefined ? [] : [(value * grams) / 100];
    });
    return parts.length > 0 ? [[key, sum(parts)]] : [];
  });
  const content: Macros & Partial<Micronutrients> = { kcal: 0, protein: 0, fat: 0, carbs: 0 };
  return Object.assign(content, Object.fromEntries(totals)) as typeof content;
}

/** The cooked dish: its weight, and what 100 g of it hold. */
export function dishOf(member: Member, { ingredients, estimated_yield_factor }: RecipeBody) {
  const readyGrams = sum(ingredients.map(({ grams }) => grams)) * estimated_yield_factor;
  const content = contentOf(member, ingredients);
  const shares = Object.entries(content).map(([key, total]) => [key, roundTo((total * 100) / readyGrams, 2)]);
  return { readyGrams, per100: Object.fromEntries(shares) as typeof content };
}

/** The portions differ as the members' daily energy does. */
function familyPortions(member: Member, per100: Macros, portionGrams: number) {
  const family = activeFamilyOf(member);
  if (!family) return [];
  const eaters = membersOf(family).map((eater) => ({ eater, kcal: targetsOf(family, eater).kcal }));
  const meanKcal = sum(eaters.map(({ kcal }) => kcal)) / eaters.length;
  return eaters.map(({ eater, kcal }) => {
    const grams = 5 * Math.round((portionGrams * kcal) / meanKcal / 5);
    return {
      user_id: eater.userId,
      display_name: displayNameOf(eater),
      ready_grams_per_meal: grams,
      macros_per_meal: macrosOf(per100, grams),
    };
  });
}

function weighingNote(foodId: string) {
  const food = findFood(foodId);
  return food && needsCooking(food) ? 'Вес до готовки' : undefined;
}

export function calculationOf(member: Member, recipe: RecipeBody, servings: number, forGroup: boolean) {
  const { readyGrams, per100 } = dishOf(member, recipe);
  const portionGrams = readyGrams / recipe.base_servings;
  const portions = forGroup ? familyPortions(member, per100, portionGrams) : [];
  const scale = servings / recipe.base_servings;

  const nutrients = MICRONUTRIENT_KEYS.map((id) => {
    const { title, unit, target } = NUTRIENTS[id];
    const value = per100[id];
    const total = value === undefined ? null : roundTo((value * portionGrams) / 100, 1);
    return { nutrient_id: id, title, unit, total, percent: total && roundTo((total * 100) / target, 0) };
  });
  const unknown = nutrients.filter(({ total }) => total === null);

  const ingredients = recipe.ingredients.map((ingredient) => ({
    food_id: ingredient.food_id,
    name: ingredient.name,
    base_grams: ingredient.grams,
    scaled_grams: roundTo(ingredient.grams * scale, 1),
    macros: { kcal: roundTo(contentOf(member, [ingredient]).kcal * scale, 0) },
    weighing_note: weighingNote(ingredient.food_id),
  }));

  return {
    base_servings: recipe.base_servings,
    cooking: { method: recipe.cooking_method, estimated_ready_yield_g: roundTo(readyGrams * scale, 0) },
    totals: {
      per_100_ready: macrosOf(per100, 100),
      per_portion_unit: { macros: macrosOf(per100, portionGrams) },
      nutrients: {
        status: unknown.length === nutrients.length ? 'no_nutrient_data' : 'ok',
        notes: unknown.map(({ nutrient_id }) => `${nutrient_id}_unknown`),
        nutrients,
      },
    },
    ingredients,
    shopping_items: ingredients
      .filter(({ food_id }) => food_id !== 'water')
      .map(({ food_id, name, scaled_grams }) => ({ food_id, name, grams: scaled_grams })),
    family_portions: portions,
    notes: [
      'ready_yield_is_estimated_not_user_weighed',
      'shopping_items_are_ingredients_not_ready_recipe',
      ...(portions.length > 0 ? ['family_mode_ignores_user_selected_servings'] : []),
    ],
  };
}
