/*
 * Serves the recipe catalogue and lets members keep recipes of their own. A recipe of one's own is
 * written from scratch or copied from the catalogue, then read, edited, deleted and calculated by
 * its id. Both kinds are calculated by the same function, so servings mean the same for each. Own
 * recipes live in a list per member, which the handlers change in place.
 */
import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { requestId, text } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { calculationOf } from '../../world/kitchen/calculation';
import { recipeCatalogue } from '../../world/kitchen/catalogue';
import {
  catalogueRecipe,
  ownRecipe,
  ownRecipesOf,
  recipeBodySchema,
  type OwnRecipe,
  type RecipeBody,
} from '../../world/kitchen/recipes';
import type { Member } from '../../world/member';
import { refuseNegative } from '../../world/ownFoods';

const params = { id: z.string() };
const editable = z.object({ title: text, recipe: recipeBodySchema, visibility: z.literal('private') });

/**
 * Either recipe or source_recipe_id may be null, but createRecipe refuses a body where both are.
 */
const newRecipeSchema = editable.extend({
  recipe: recipeBodySchema.nullable(),
  source_recipe_id: text.nullable(),
  request_id: requestId.nullable(),
});

const calculationSchema = z.object({
  selected_servings: z.number().min(0).nullable(),
  meal_occurrences: z.int().min(1),
  family_members: z.null(),
  use_active_group: z.boolean(),
});

/**
 * Hands back the recipe it was given, so it can wrap a value just where that is stored.
 * Ingredients without per100 add nothing to the check.
 */
function accepted(recipe: RecipeBody): RecipeBody {
  refuseNegative(recipe.ingredients.flatMap(({ per100 }) => Object.values(per100 ?? {})));
  return recipe;
}

function calculated(member: Member, recipe: RecipeBody, asked: z.output<typeof calculationSchema>) {
  // Uses || so that 0 selected servings fall back to the recipe's own number, just as null does.
  // With base_servings 4, nothing selected and 3 occurrences, the calculation is for 12 servings.
  const servings = (asked.selected_servings || recipe.base_servings) * asked.meal_occurrences;
  return { calculation: calculationOf(member, recipe, servings, asked.use_active_group) };
}

const createRecipe = route(
  'POST /nutrition/recipes/mine',
  { body: newRecipeSchema },
  ({ world, member, body }) => {
    const { source_recipe_id: source, request_id } = body;
    // A repeated request, or a second copy of the same catalogue recipe, gets the recipe already
    // stored, and the new body is ignored. The truthiness checks matter: without them two null ids
    // would be equal, and any recipe written from scratch would pass for a repeat.
    const made = ownRecipesOf(member).find(
      (own) => (request_id && own.request_id === request_id) || (source && own.source_recipe_id === source),
    );
    if (made) return { recipe: made };

    // The schema leaves the catalogue's id out: with it the app would draw the catalogue's title over the member's.
    const written = body.recipe ?? (source ? recipeBodySchema.parse(catalogueRecipe(source)) : null);
    if (!written) throw refusal(422, 'recipe_required');
    // The body is spread first so that the fields below win, above all recipe, which may be null
    // in the body. The list is touched only after accepted has run.
    const recipe: OwnRecipe = {
      ...body,
      recipe_id: world.newId('ur_'),
      recipe_family: written.recipe_family,
      recipe: accepted(written),
    };
    // Put at the front, so the list runs from newest to oldest.
    ownRecipesOf(member).unshift(recipe);
    return { recipe };
  },
);

export const recipesArea: Area = {
  routes: [
    route('GET /nutrition/recipes/mine', {}, ({ member }) => ({ items: ownRecipesOf(member) })),
    createRecipe,
    route('GET /nutrition/recipes/mine/:id', { params }, ({ member, params: { id } }) => ({
      recipe: ownRecipe(member, id),
    })),
    route(
      'PUT /nutrition/recipes/mine/:id',
      { params, body: editable },
      ({ member, params: { id }, body }) => ({
        recipe: Object.assign(ownRecipe(member, id), { title: body.title, recipe: accepted(body.recipe) }),
      }),
    ),
    route('DELETE /nutrition/recipes/mine/:id', { params }, ({ member, params: { id } }) => {
      const recipes = ownRecipesOf(member);
      // Needs ownRecipe to return the very object in the list, since indexOf compares by identity.
      // An index of -1 would make splice remove the last recipe.
      recipes.splice(recipes.indexOf(ownRecipe(member, id)), 1);
      return {};
    }),
    route(
      'POST /nutrition/recipes/mine/:id/calculate',
      { params, body: calculationSchema },
      ({ member, params: { id }, body }) => calculated(member, ownRecipe(member, id).recipe, body),
    ),
    // After the member's own, or "mine" would pass for an id.
    route('GET /nutrition/recipes', {}, () => ({ items: recipeCatalogue() })),
    route('GET /nutrition/recipes/:id', { params }, ({ params: { id } }) => ({
      recipe: catalogueRecipe(id),
    })),
    route(
      'POST /nutrition/recipes/:id/calculate',
      { params, body: calculationSchema },
      ({ member, params: { id }, body }) => calculated(member, catalogueRecipe(id), body),
    ),
  ],
  describe: (member) => ({ own_recipes: ownRecipesOf(member) }),
};
