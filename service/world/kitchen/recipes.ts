import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { text } from '../../frame/fields';
import { dietOf } from '../family/familyMeal';
import { dietAllows } from '../foods/diet';
import { findFood } from '../foods/foods';
import { memberPart, type Member } from '../member';
import { sentPer100Schema } from '../ownFoods';
import { recipeCatalogue } from './catalogue';

const texts = z.array(z.string());

export const recipeBodySchema = z.object({
  title: text,
  short_description: z.string().optional(),
  recipe_family: z.string().optional(),
  base_servings: z.int().min(1),
  cooking_method: text,
  estimated_yield_factor: z.number().min(0.2).max(1.3),
  ingredients: z
    .array(
      z.object({
        food_id: text,
        name: text,
        grams: z.number().positive(),
        per100: sentPer100Schema.optional(),
      }),
    )
    .min(1),
  tags: texts,
  cooking_steps: texts.optional(),
  serving_tips: texts.optional(),
  nutrition_tips: texts.optional(),
});

export type RecipeBody = z.output<typeof recipeBodySchema>;

export interface OwnRecipe {
  recipe_id: string;
  title: string;
  recipe_family?: string;
  visibility: 'private';
  source_recipe_id: string | null;
  recipe: RecipeBody;
  request_id: string | null;
}

/** Newest first. */
export const ownRecipesOf = memberPart('ownRecipes', (): OwnRecipe[] => []);

function found<Recipe extends { recipe_id: string }>(recipes: Recipe[], id: string): Recipe {
  const recipe = recipes.find((each) => each.recipe_id === id);
  if (!recipe) throw refusal(404, 'recipe_not_found');
  return recipe;
}

/** As far as its ingredients are known to the catalogue. */
export const isInDiet = (member: Member, { ingredients }: Pick<RecipeBody, 'ingredients'>) =>
  ingredients
    .flatMap(({ food_id }) => findFood(food_id) ?? [])
    .every((food) => dietAllows(dietOf(member), food));

export const catalogueRecipe = (id: string) => found(recipeCatalogue(), id);
export const ownRecipe = (member: Member, id: string) => found(ownRecipesOf(member), id);

/** Those of the catalogue, then the member's own. */
export function soupsOf(member: Member) {
  const own = ownRecipesOf(member).map(({ recipe, recipe_id, title }) => ({
    ...recipe,
    recipe_id,
    title,
    is_user_recipe: true,
  }));
  return [...recipeCatalogue(), ...own].filter((recipe) => recipe.cooking_method === 'soup');
}
