/*
 * Offers to save a catalogue recipe as the member's own, and turns into a disabled tick once they
 * have it.
 */
import { IconButton } from '@/ui/IconButton';
import type { RecipeBody } from '../recipes/recipe';
import { recipeTitle } from '../recipes/recipeWords';
import { useStore } from '../useStore';
import type { Kitchen } from './createKitchen';
import { entriesOf, kitchenLists } from './kitchenLists';

export function CopyButton({ entry, kitchen }: { entry: RecipeBody; kitchen: Kitchen }) {
  const { copyingRecipeId } = useStore(kitchen);
  const own = entriesOf(useStore(kitchenLists.myRecipes));
  // A copy points to its original by sourceId. The empty one is ruled out, as it marks a recipe
  // that was copied from nowhere.
  const isMine = entry.isOwn || own.some(({ sourceId }) => sourceId !== '' && sourceId === entry.id);
  // Being owned wins over being busy, so the tick shows as soon as the copy is in the list.
  return (
    <IconButton
      icon={isMine ? 'check-circle' : 'circle-outline'}
      tone={isMine ? 'success' : 'muted'}
      label={`${isMine ? 'Есть в моих рецептах' : 'Сохранить себе'}: ${recipeTitle(entry)}`}
      disabled={isMine}
      busy={!isMine && copyingRecipeId === entry.id}
      style={{ opacity: 1 }}
      onPress={() => kitchen.saveSystemRecipe(entry)}
    />
  );
}
