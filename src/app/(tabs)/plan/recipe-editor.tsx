/*
 * Loads the recipe editor on demand; like the recipe page, it has the food library as its back
 * address.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';

const RecipeEditorScreen = lazyScreen(
  () => import('@/kitchen/editor/RecipeEditorScreen'),
  'RecipeEditorScreen',
  { title: 'Рецепт', back: '/plan/food-library' },
);

export default function RecipeEditorRoute() {
  return <RecipeEditorScreen route={useLocalSearchParams()} />;
}
