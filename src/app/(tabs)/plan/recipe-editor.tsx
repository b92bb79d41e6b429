import { useLocalSearchParams } from 'expo-router';
import { addressText } from '@/lib/addressValues';
import { lazyScreen } from '@/shell/lazyScreen';

const RecipeEditorScreen = lazyScreen(
  () => import('@/kitchen/editor/RecipeEditorScreen'),
  'RecipeEditorScreen',
  { title: 'Рецепт', back: '/plan/food-library' },
);

export default function RecipeEditorRoute() {
  const recipeId = addressText(useLocalSearchParams().recipe_id);
  return <RecipeEditorScreen key={recipeId} recipeId={recipeId} />;
}
