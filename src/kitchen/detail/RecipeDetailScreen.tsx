import { useMemo } from 'react';
import type { Address } from '@/lib/addressValues';
import { failureText } from '@/lib/failureText';
import { type Asker, createResource } from '@/lib/resource';
import { EmptyState } from '@/ui/EmptyState';
import { goBack } from '@/ui/goBack';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { useResource } from '@/ui/useResource';
import {
  calculateMyNutritionRecipe,
  calculateNutritionRecipe,
  getMyNutritionRecipe,
  getNutritionRecipe,
} from '../recipes/recipesClient';
import { methodLabel, recipeTitle } from '../recipes/recipeWords';
import { CandidateView } from './CandidateView';
import { readDetailAddress, type RecipeDetailRouteParams } from './detailAddress';
import { RecipeView } from './RecipeView';

const ONE_MEAL = { meal_occurrences: 1, use_active_group: true };

async function loadRecipe(recipeId: string, ownId: string, asker: Asker) {
  if (!recipeId && !ownId) return null;
  const [recipe, calculation] = await Promise.all([
    ownId ? getMyNutritionRecipe(ownId, asker).then(({ body }) => body) : getNutritionRecipe(recipeId, asker),
    ownId
      ? calculateMyNutritionRecipe(ownId, ONE_MEAL, asker)
      : calculateNutritionRecipe(recipeId, ONE_MEAL, asker),
  ]);
  return { recipe, calculation };
}

function useRecipe(recipeId: string, ownId: string) {
  return useResource(
    useMemo(() => createResource((asker) => loadRecipe(recipeId, ownId, asker)), [recipeId, ownId]),
  );
}

export function RecipeDetailScreen({ route }: { route: Address<RecipeDetailRouteParams> }) {
  const { recipeId, userRecipeId, title, candidate } = readDetailAddress(route);
  const { state, reload } = useRecipe(recipeId, userRecipeId);
  const dish = state.kind === 'ready' ? state.value : null;
  const method = dish?.recipe.method || dish?.calculation.method || '';

  return (
    <Screen
      title={dish ? recipeTitle(dish.recipe, title) : title}
      subtitle={state.kind === 'ready' ? `Рецепт · ${methodLabel(method, method.toLowerCase())}` : 'Рецепт'}
      onBack={() => goBack('/plan/food-library')}
      footer={state.kind === 'ready' && !!state.refreshError && <RefreshFailureLine onRetry={reload} />}
    >
      {candidate ? (
        <CandidateView candidate={candidate} />
      ) : (
        <>
          {state.kind === 'loading' && <Loading text="Загружаю рецепт…" />}
          {state.kind === 'failed' && (
            <LoadFailure text={failureText(state.error, 'Не удалось загрузить рецепт.')} onRetry={reload} />
          )}
          {state.kind === 'ready' && !dish && (
            <EmptyState icon="chef-hat" title="Не удалось открыть рецепт: нет recipe_id." />
          )}
          {dish && <RecipeView {...dish} />}
        </>
      )}
    </Screen>
  );
}
