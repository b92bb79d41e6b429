/*
 * Opens the recipe pages through the router, with ids and titles as route parameters. A recipe
 * without an id opens no detail page.
 */
import { router } from 'expo-router';
import type { RecipeBody, UserRecipe } from '../recipes/recipe';
import { recipeTitle } from '../recipes/recipeWords';

export const ownTitle = ({ title }: UserRecipe) => title || 'Мой рецепт';

export function openSystemRecipe(entry: RecipeBody) {
  // The parameter's name tells the detail page which collection the id belongs to.
  const params = { [entry.isOwn ? 'user_recipe_id' : 'recipe_id']: entry.id, title: recipeTitle(entry) };
  if (entry.id) router.push({ pathname: '/plan/recipe-detail', params });
}

export function openUserRecipe(recipe: UserRecipe) {
  const params = { user_recipe_id: recipe.id, title: ownTitle(recipe) };
  if (recipe.id) router.push({ pathname: '/plan/recipe-detail', params });
}

/**
 * Without an id the editor gets no parameters at all.
 */
export function openRecipeEditor(recipeId?: string) {
  router.push({ pathname: '/plan/recipe-editor', params: recipeId ? { recipe_id: recipeId } : {} });
}
