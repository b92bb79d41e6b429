/*
 * Holds the state and the actions of one recipe editor outside React, in a store that views
 * subscribe to. Edits to the draft go through change, which marks it as touched, stops a running
 * load and does nothing during a save. Finding a food takes three steps that share activeKey:
 * pickFor names the row, searchIngredientFood fills the hits, and selectFoodForIngredient writes
 * the food and moves on to the weight. save sends the draft together with what was loaded, and
 * savedTab tells the view that it went through.
 */
import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { searchNutritionFoodGroups } from '@/lib/nutrition/foodSearch';
import { firstText, type JsonRecord, readRecords, readText } from '@/lib/read';
import { createRequestIdKeeper } from '@/lib/requestIdKeeper';
import { alerts } from '@/platform/alerts';
import {
  createMyNutritionRecipe,
  getMyNutritionRecipe,
  makeNutritionRecipeRequestId,
  updateMyNutritionRecipe,
} from '../recipes/recipesClient';
import {
  buildRecipePayload,
  chosenFood,
  draftOf,
  emptyRow,
  type IngredientDraft,
  NO_FOOD,
  type RecipeDraft,
} from './recipeDraft';

const NOT_LOADED = 'Не удалось загрузить рецепт.';
export const SHORTEST_QUERY = 2;

/**
 * Patched in as one block, so that hits or an error from one search don't show up in the next.
 */
const NO_SEARCH = { isSearching: false, searchError: '', hits: [] as (JsonRecord | string)[] };

export interface RecipeEditorRouteParams {
  recipe_id: string;
}

export type RecipeEditor = ReturnType<typeof createRecipeEditor>;

/** With an empty id it writes a new recipe. */
export function createRecipeEditor(recipeId: string) {
  const state = createStore({
    draft: draftOf(),
    /** The body that is being changed, once it has arrived. */
    loaded: undefined as JsonRecord | undefined,
    isLoading: true,
    isSaving: false,
    errorText: '',
    /** Once saved: the library's tab that shows the recipe. */
    savedTab: null as 'soups' | 'recipes' | null,
    /** The row that a food is looked for, and how far that is. It outlasts the closing of the sheet. */
    activeKey: '',
    step: 'search' as 'search' | 'weigh',
    isPicking: false,
    ...NO_SEARCH,
  });
  // Beginning a run makes the earlier one of its kind outdated, so only the newest answer is
  // taken. Loads and searches are kept apart, so a new query does not outdate a load by itself.
  const loads = createNewestRun();
  const searches = createNewestRun();
  // A repeated save of the same input sends the same request id, so a recipe whose answer was lost
  // is not made twice.
  const withRequestId = createRequestIdKeeper(() => makeNutritionRecipeRequestId('recipe_editor'));
  // Set by the first edit and never cleared. Opening a search counts as an edit too, since it
  // writes the row's name back through changeRow.
  let isTouched = false;

  async function load() {
    // Loading again would take away what has been typed.
    if (!recipeId || isTouched) return;
    const run = loads.begin();
    state.patch({ isLoading: true, errorText: '' });
    try {
      const recipe = await getMyNutritionRecipe(recipeId, { signal: run.signal });
      if (!run.isCurrent()) return;
      // The body is kept beside the draft because buildRecipePayload needs it to carry over what
      // the form does not show, such as the steps.
      state.patch({ isLoading: false, loaded: recipe.body.sent, draft: draftOf(recipe) });
    } catch (error) {
      if (run.isCurrent()) state.patch({ isLoading: false, errorText: refusalText(error, NOT_LOADED) });
    }
  }

  function change(fields: Partial<RecipeDraft>) {
    // It would not be sent.
    if (state.get().isSaving) return;
    isTouched = true;
    // An answer still on its way would replace the draft and this edit with it. The cancelled run
    // no longer patches the state, so isLoading is cleared here.
    loads.cancel();
    state.patch({ isLoading: false, draft: { ...state.get().draft, ...fields } });
  }

  const rows = () => state.get().draft.rows;

  function changeRow(key: string, fields: Partial<IngredientDraft>) {
    change({ rows: rows().map((row) => (row.key === key ? { ...row, ...fields } : row)) });
  }

  async function searchIngredientFood(name: string) {
    changeRow(state.get().activeKey, { name });
    // Begun before the length check, so that cutting the name down to one letter also outdates the
    // search for the longer one.
    const run = searches.begin();
    if (name.trim().length < SHORTEST_QUERY) return state.patch(NO_SEARCH);
    state.patch({ isSearching: true, searchError: '' });
    try {
      const { groups } = await searchNutritionFoodGroups(name.trim(), 12, { includeUserLibrary: true });
      // Flattened into one list: each group gives its title and then up to three foods, so six
      // groups make 24 entries at most.
      const hits = groups
        .slice(0, 6)
        .flatMap((group) => [readText(group.title), ...readRecords(group.variants).slice(0, 3)]);
      if (run.isCurrent()) state.patch({ ...NO_SEARCH, hits });
    } catch (error) {
      if (run.isCurrent())
        state.patch({ ...NO_SEARCH, searchError: refusalText(error, 'Не удалось найти продукты.') });
    }
  }

  function pickFor(key: string) {
    // addIngredient calls this right after change, which ignores edits during a save. Without the
    // check the sheet would be set open for a row that was never added.
    if (state.get().isSaving) return;
    state.patch({ ...NO_SEARCH, activeKey: key, step: 'search', isPicking: true });
    // Searches at once for the name the row already has. The promise can be left alone, as
    // searchIngredientFood catches a failed search itself.
    void searchIngredientFood(rows().find((row) => row.key === key)?.name ?? '');
  }

  function selectFoodForIngredient(food: JsonRecord) {
    // A late answer would otherwise fill the hits again after the choice has been made.
    searches.cancel();
    changeRow(state.get().activeKey, chosenFood(firstText(food.id, food.food_id), food.name, food.per100));
    state.patch({ ...NO_SEARCH, step: 'weigh' });
  }

  function changeFood(key: string) {
    // The food goes before the new search starts, so closing the sheet without a choice leaves the
    // row without one.
    changeRow(key, NO_FOOD);
    pickFor(key);
  }

  /** The row whose search was left without a choice. */
  const activeRowKey = () => (state.get().step === 'search' ? state.get().activeKey : '');

  /** After the row with that key, else at the end. */
  function addIngredient(afterKey = activeRowKey()) {
    const row = emptyRow();
    // For the row at index 0 the place is 1, right after it. An unknown key gives -1 + 1 = 0, and
    // the || then takes the end of the list.
    const place = rows().findIndex(({ key }) => key === afterKey) + 1 || rows().length;
    change({ rows: [...rows().slice(0, place), row, ...rows().slice(place)] });
    pickFor(row.key);
  }

  function removeIngredient(key: string) {
    if (rows().length > 1) change({ rows: rows().filter((row) => row.key !== key) });
  }

  async function save() {
    const { draft, loaded, isSaving } = state.get();
    if (isSaving) return;
    // Without the loaded body an update would write over a recipe that was never seen.
    if (recipeId && !loaded) return state.patch({ errorText: NOT_LOADED });
    const recipe = buildRecipePayload(draft, loaded);
    if (!recipe.title) return alerts.show('Не хватает данных', 'Укажи название рецепта.');
    // Rows without a food or a weight are not in the payload, so this can stop a draft that still
    // shows rows.
    if (recipe.ingredients.length === 0) {
      return alerts.show('Не хватает ингредиентов', 'Выбери хотя бы один продукт из базы и укажи вес.');
    }

    const input = { title: recipe.title, recipe, visibility: 'private' } as const;
    state.patch({ isSaving: true, errorText: '' });
    try {
      if (recipeId) await updateMyNutritionRecipe(recipeId, input, {});
      else await withRequestId(input, (request_id) => createMyNutritionRecipe({ ...input, request_id }, {}));
    } catch (error) {
      // Frees the button and the fields again; the draft is untouched, so the save can simply be
      // repeated.
      return state.patch({ isSaving: false, errorText: refusalText(error, 'Не удалось сохранить рецепт.') });
    }
    // The button stays busy: the editor is about to close, and one more tap would make a second recipe.
    state.patch({ savedTab: draft.method === 'soup' ? 'soups' : 'recipes' });
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    load,
    change,
    changeRow,
    pickFor,
    searchIngredientFood,
    selectFoodForIngredient,
    // Leaves activeKey and step as they are, so the next new row can still follow the one whose
    // search was left open.
    stopPicking: () => state.patch({ isPicking: false }),
    changeFood,
    addIngredient,
    removeIngredient,
    save,
  };
}
