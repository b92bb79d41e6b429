/*
 * Shows the member's recipes and the catalogue one under the other, in a single list with a single
 * search. Both come from shared list stores; the query and the id being deleted come from the
 * kitchen. Own recipes can be opened, edited and deleted, while catalogue entries can be opened or
 * copied, and a copy then turns up in the upper part.
 */
import { StyleSheet, View } from 'react-native';
import { matching } from '@/lib/searchText';
import { Button } from '@/ui/Button';
import { ListRow } from '@/ui/ListRow';
import { Notice } from '@/ui/Notice';
import { space } from '@/ui/theme';
import type { RecipeBody, UserRecipe } from '../recipes/recipe';
import { methodLabel, recipeFamilyLabel, recipeTitle } from '../recipes/recipeWords';
import { useStore } from '../useStore';
import { CopyButton } from './CopyButton';
import type { Kitchen } from './createKitchen';
import { entriesOf, kitchenLists } from './kitchenLists';
import { LibraryFrame, ListHeading } from './LibraryFrame';
import { fmt } from './libraryText';
import { OwnActions } from './OwnActions';
import { openRecipeEditor, openSystemRecipe, openUserRecipe, ownTitle } from './recipeLinks';

const iconOf = ({ method }: RecipeBody) =>
  method === 'soup' ? 'pot-steam-outline' : 'silverware-fork-knife';
/**
 * Used for own recipes and catalogue entries alike, so their subtitles read the same.
 */
const methodAndServings = ({ method, servings }: RecipeBody) =>
  `${methodLabel(method)} · ${fmt(servings)} порц.`;

/**
 * A recipe with a sourceId was copied from the catalogue and gets a fixed line; one without it was
 * written by the member and shows its method and servings.
 */
function myRecipeSubtitle({ sourceId, body }: UserRecipe) {
  return sourceId
    ? 'Рецепт добавлен в недельный рацион автопланера.'
    : `Свой рецепт · ${methodAndServings(body)}`;
}

export function RecipesTab({ kitchen }: { kitchen: Kitchen }) {
  const { query, deletingRecipeId } = useStore(kitchen);
  const myRecipes = useStore(kitchenLists.myRecipes);
  const catalogue = useStore(kitchenLists.catalogueRecipes);
  // The sourceId is searched too, so a copy that was given another title can still be found by the
  // id of its original.
  const own = matching(entriesOf(myRecipes), query, ({ title, family, sourceId }) => [
    title,
    family,
    sourceId,
  ]);
  // Searches the title as it is shown, not a raw field of the entry.
  const entries = matching(entriesOf(catalogue), query, (entry) => [
    recipeTitle(entry),
    entry.family,
    entry.id,
  ]);

  // Both kinds of row share one list, so the prefixes keep their keys apart even if an own recipe
  // and a catalogue entry have the same id.
  const ownRows = own.map((recipe) => (
    <ListRow
      key={`own:${recipe.id}`}
      icon={iconOf(recipe.body)}
      title={ownTitle(recipe)}
      subtitle={myRecipeSubtitle(recipe)}
      onPress={() => openUserRecipe(recipe)}
      actions={
        <OwnActions
          title={ownTitle(recipe)}
          isDeleting={deletingRecipeId === recipe.id}
          onEdit={() => openRecipeEditor(recipe.id)}
          onDelete={() => kitchen.confirmDeleteRecipe(recipe)}
        />
      }
    />
  ));
  // Stands under the first heading as a row, so it needs a key as the others do.
  const noOwnRows = (
    <View key="empty" style={styles.empty}>
      <Notice
        icon="chef-hat"
        title="Личных рецептов пока нет"
        text="Сохрани системный рецепт себе, чтобы потом редактировать его как свой."
      />
    </View>
  );
  const catalogueRows = entries.map((entry) => (
    <ListRow
      key={`catalogue:${entry.id}`}
      icon={iconOf(entry)}
      title={recipeTitle(entry)}
      subtitle={`${methodAndServings(entry)} · ${recipeFamilyLabel(entry.family)}`}
      onPress={() => openSystemRecipe(entry)}
      actions={<CopyButton entry={entry} kitchen={kitchen} />}
    />
  ));

  // Both lists are sources, so neither part shows before the other is ready. The counts are of
  // matches: a search that finds 3 of 40 entries says 3. The button calls the editor through an
  // arrow function, as the press event would otherwise arrive as a recipe id.
  return (
    <LibraryFrame
      kitchen={kitchen}
      sources={[myRecipes, catalogue]}
      loadingText="Загружаю рецепты..."
      about="Системные рецепты можно открыть для просмотра или сохранить себе как личную копию. Общий каталог при этом не меняется."
      searchPlaceholder="Поиск рецепта: борщ, плов, жульен..."
      rows={[
        <ListHeading key="own" title="Мои рецепты" count={own.length} />,
        ...(own.length > 0 ? ownRows : [noOwnRows]),
        <ListHeading key="all" title="Все рецепты" count={entries.length} />,
        ...catalogueRows,
      ]}
      action={<Button icon="plus" label="Добавить свой рецепт" onPress={() => openRecipeEditor()} />}
    />
  );
}

const styles = StyleSheet.create({ empty: { paddingVertical: space.xs } });
