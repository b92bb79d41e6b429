/*
 * Loads the recipe screen on demand; its back address is the food library, not the plan.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';

const RecipeDetailScreen = lazyScreen(
  () => import('@/kitchen/detail/RecipeDetailScreen'),
  'RecipeDetailScreen',
  { title: 'Рецепт', back: '/plan/food-library' },
);

export default function RecipeDetailRoute() {
  return <RecipeDetailScreen route={useLocalSearchParams()} />;
}
