/*
 * Holds the state and actions behind a food library with tabs for own foods, recipes and soups.
 * One view store carries the tab, search text, error line and busy marks, while the lists
 * themselves live in the shared `kitchenLists` resources, so a load here changes those and only
 * its failure reaches the view. Deletions wait for an alert's confirmation, then run through `act`
 * as copies do, which marks the row's id as busy. After a change the lists it can affect are
 * loaded again, not edited in place.
 */
import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import { deleteMyFoodLibraryItem } from '@/lib/nutrition/foodLibraryClient';
import { readRecord } from '@/lib/read';
import { createRequestIdKeeper } from '@/lib/requestIdKeeper';
import { alerts } from '@/platform/alerts';
import type { RecipeBody, UserRecipe } from '../recipes/recipe';
import {
  createMyNutritionRecipe,
  deleteMyNutritionRecipe,
  makeNutritionRecipeRequestId,
} from '../recipes/recipesClient';
import { recipeTitle } from '../recipes/recipeWords';
import { createSoupWeek } from '../soup/createSoupWeek';
import { createFoodForm } from './createFoodForm';
import { entriesOf, kitchenLists, type OwnFood } from './kitchenLists';
import type { LibraryAddress, LibraryTab } from './libraryAddress';

const LOAD_FAILURES = {
  foods: 'Не удалось загрузить мои продукты.',
  catalogueRecipes: 'Не удалось загрузить рецепты.',
  myRecipes: 'Не удалось загрузить рецепты.',
  soups: 'Не удалось загрузить супы.',
};

type BusyMark = 'deletingFoodId' | 'deletingRecipeId' | 'copyingRecipeId';

export type Kitchen = ReturnType<typeof createKitchen>;

/** What the three tabs share while the screen is open: one search text, one error line. */
export function createKitchen(address: LibraryAddress) {
  // In the three busy marks an empty string means that nothing of the kind is running, which is
  // why `act` turns away an empty id.
  const view = createStore({
    tab: address.tab ?? ('foods' as LibraryTab),
    query: '',
    errorText: '',
    deletingFoodId: '',
    deletingRecipeId: '',
    copyingRecipeId: '',
  });
  const loadFoods = () => load('foods');
  const soupWeek = createSoupWeek(address);
  const foodForm = createFoodForm(() => {
    view.patch({ errorText: '' });
    return loadFoods();
  });
  const withCopyId = createRequestIdKeeper(() => makeNutritionRecipeRequestId('recipe_copy'));

  async function load(name: keyof typeof kitchenLists) {
    // A resource may report a failed load as `error` or as `refreshError`. The default folds both
    // into one name, and when neither is there the load counts as a success.
    const { error, refreshError = error } = readRecord(await kitchenLists[name].load());
    if (!refreshError) return;
    kitchenLists[name].empty(refreshError);
    view.patch({ errorText: refusalText(refreshError, LOAD_FAILURES[name]) });
  }

  const loadRecipes = () => Promise.all([load('catalogueRecipes'), load('myRecipes')]);

  /** A week without a choice marks the first soup, so the list comes first. */
  async function loadSoups() {
    await load('soups');
    // After a failed load `entriesOf` gives an empty list, so the week is still loaded, just
    // without a soup to mark.
    await soupWeek.loadSoupWeek(entriesOf(kitchenLists.soups.get()));
  }

  async function loadAll() {
    // Cleared once, before the loads start side by side. Each failed list then writes the same
    // line, so when several fail the last one to settle is the one shown.
    view.patch({ errorText: '' });
    await Promise.all([soupWeek.loadProfile(), loadFoods(), loadRecipes(), loadSoups()]);
  }

  function focus() {
    // An address that names no tab leaves the member's last choice as it is.
    if (address.tab) view.patch({ tab: address.tab });
    return loadAll();
  }

  async function act(mark: BusyMark, id: string, failure: string, work: () => Promise<unknown>) {
    // Drops a repeated press on the row that is already being worked on. A press on another row
    // goes through and takes over the mark.
    if (!id || view.get()[mark] === id) return;
    view.patch({ [mark]: id, errorText: '' });
    // A rejection ends here as the error line, so callers may start `act` without catching
    // anything.
    await work().catch((error: unknown) => view.patch({ errorText: refusalText(error, failure) }));
    // Clears only its own mark: if B was started while A was running, the end of A must not make B
    // look idle.
    if (view.get()[mark] === id) view.patch({ [mark]: '' });
  }

  function askToDelete(title: string, message: string, remove: () => Promise<void>) {
    alerts.show(title, message, [
      { text: 'Отмена', style: 'cancel' },
      { text: 'Удалить', style: 'destructive', onPress: () => void remove() },
    ]);
  }

  function confirmDelete({ id, title }: OwnFood) {
    const message = `Удалить «${title || 'продукт'}» из моих продуктов? Уже добавленные в рацион записи не изменятся.`;
    askToDelete('Удалить продукт?', message, () =>
      act('deletingFoodId', id, 'Не удалось удалить продукт.', async () => {
        // A food that is already gone counts as deleted, so the reload below still runs and takes
        // its row away.
        await deleteMyFoodLibraryItem(id).catch(unlessGone);
        await loadFoods();
      }),
    );
  }

  function confirmDeleteRecipe({ id, title }: UserRecipe) {
    if (!id) return;
    const message = `Удалить «${title || 'рецепт'}» из личных рецептов? Системный рецепт останется в каталоге.`;
    askToDelete('Удалить рецепт?', message, () =>
      act('deletingRecipeId', id, 'Не удалось удалить рецепт.', async () => {
        await deleteMyNutritionRecipe(id, {}).catch(unlessGone);
        await loadRecipes();
        // An own soup stands in both lists.
        await loadSoups();
      }),
    );
  }

  function saveSystemRecipe(entry: RecipeBody) {
    // `withCopyId` gets exactly what is to be copied, apart from the request id, which it supplies
    // to the callback.
    const copy = { title: recipeTitle(entry), source_recipe_id: entry.id };
    return act('copyingRecipeId', entry.id, 'Не удалось сохранить рецепт.', async () => {
      await withCopyId(copy, (request_id) => createMyNutritionRecipe({ ...copy, request_id }, {}));
      await loadRecipes();
      await loadSoups();
    });
  }

  return {
    get: view.get,
    subscribe: view.subscribe,
    showTab: (tab: LibraryTab) => view.patch({ tab }),
    search: (query: string) => view.patch({ query }),
    soupWeek,
    foodForm,
    focus,
    loadAll,
    confirmDelete,
    confirmDeleteRecipe,
    saveSystemRecipe,
  };
}

/** The second try of a deletion whose answer was lost finds nothing. */
function unlessGone(error: unknown) {
  // Anything but a 404 is thrown on, so that `act` can word it for the member.
  if (readRecord(error).status !== 404) throw error;
}
