/*
 * Loads a recipe together with its calculation and shows it, or shows a candidate that came with
 * the address. The address is read first, its ids make the resource, and the state of that
 * resource picks between loading, failure and content. A candidate is drawn whatever that state
 * is, so it stays visible beside a failed load, but it takes the place of the recipe view. A
 * failed refresh keeps the loaded dish and is told in the footer.
 */
import { useMemo } from 'react';
import type { Address } from '@/lib/addressValues';
import { refusalText } from '@/lib/failureText';
import { type Asker, createResource } from '@/lib/resource';
import { goBack } from '@/ui/goBack';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { useResource } from '@/ui/useResource';
import { readCalculation, type RecipeCalculation } from '../recipes/calculation';
import { readRecipeBody, type RecipeBody } from '../recipes/recipe';
import {
  calculateMyNutritionRecipe,
  calculateNutritionRecipe,
  getMyNutritionRecipe,
  getNutritionRecipe,
} from '../recipes/recipesClient';
import { methodRu, titleRu } from '../recipes/recipeWords';
import { CandidateView } from './CandidateView';
import { readDetailAddress, type RecipeDetailRouteParams } from './detailAddress';
import { RecipeView } from './RecipeView';

const NOT_LOADED = 'Не удалось загрузить рецепт.';
const ONE_MEAL = { meal_occurrences: 1, use_active_group: true };
/**
 * Both readers are given null to get an empty dish, for the ready state that holds no recipe.
 */
const NO_DISH: Dish = { recipe: readRecipeBody(null), calculation: readCalculation(null) };

interface Dish {
  recipe: RecipeBody;
  calculation: RecipeCalculation;
}

/**
 * The member's own recipe wins when both ids are there. Without any id nothing is asked and the
 * answer is null, which still counts as ready.
 */
async function loadRecipe(recipeId: string, ownId: string, asker: Asker): Promise<Dish | null> {
  if (!recipeId && !ownId) return null;
  // Asked side by side; if either request fails, the whole load fails, so a recipe is never shown
  // without its calculation.
  const [recipe, calculation] = await Promise.all([
    ownId ? getMyNutritionRecipe(ownId, asker).then(({ body }) => body) : getNutritionRecipe(recipeId, asker),
    ownId
      ? calculateMyNutritionRecipe(ownId, ONE_MEAL, asker)
      : calculateNutritionRecipe(recipeId, ONE_MEAL, asker),
  ]);
  return { recipe, calculation };
}

function useRecipe(recipeId: string, ownId: string) {
  // The resource has to outlive a render: made anew each time, it would lose what it had loaded.
  // Only another id replaces it.
  return useResource(
    useMemo(() => createResource((asker) => loadRecipe(recipeId, ownId, asker)), [recipeId, ownId]),
  );
}

export function RecipeDetailScreen({ route }: { route: Address<RecipeDetailRouteParams> }) {
  const { recipeId, userRecipeId, title, candidate } = readDetailAddress(route);
  const { state, reload } = useRecipe(recipeId, userRecipeId);
  // Without an id the resource still passes through loading, and this keeps the loading line away.
  // With no candidate either, the error notice is shown instead.
  const hasId = !!(recipeId || userRecipeId);
  const dish = state.kind === 'ready' ? state.value : null;
  // An empty method counts as missing here, so the one from the calculation steps in.
  const method = dish?.recipe.method || dish?.calculation.method || '';

  return (
    <Screen
      title={dish ? titleRu(dish.recipe, title) : title}
      subtitle={state.kind === 'ready' ? `Рецепт · ${methodRu(method)}` : 'Рецепт'}
      onBack={() => goBack('/plan/food-library')}
      footer={
        state.kind === 'ready' &&
        !!state.refreshError && (
          <RefreshFailureLine text={refusalText(state.refreshError, NOT_LOADED)} onRetry={reload} />
        )
      }
    >
      {state.kind === 'loading' && hasId && <Loading text="Загружаю рецепт…" />}
      {state.kind === 'failed' && (
        <LoadFailure text={refusalText(state.error, NOT_LOADED)} onRetry={reload} />
      )}
      {!hasId && !candidate && <Notice kind="error" text="Не удалось открыть рецепт: нет recipe_id." />}
      {candidate && <CandidateView candidate={candidate} />}
      {!candidate && state.kind === 'ready' && <RecipeView {...(dish ?? NO_DISH)} />}
    </Screen>
  );
}
