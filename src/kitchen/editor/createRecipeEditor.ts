import { changedFields } from '@/lib/changedFields';
import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { searchNutritionFoodGroups } from '@/lib/nutrition/foodSearch';
import { firstText, type JsonRecord, readRecords, readText } from '@/lib/read';
import { createRequestIdKeeper } from '@/lib/requestIdKeeper';
import { ownIdentity } from '@/lib/session/authSession';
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
  isSameDraft,
  NO_FOOD,
  type RecipeDraft,
} from './recipeDraft';
import { typedRecipes } from './typedRecipes';

const NOT_LOADED = 'Не удалось загрузить рецепт.';
export const SHORTEST_QUERY = 2;

const NO_SEARCH = { isSearching: false, searchError: '', hits: [] as (JsonRecord | string)[] };

export interface RecipeEditorRouteParams {
  recipe_id: string;
}

const inputOf = (recipe: ReturnType<typeof buildRecipePayload>) =>
  ({ title: recipe.title, recipe, visibility: 'private' }) as const;

export type RecipeEditor = ReturnType<typeof createRecipeEditor>;

/** With an empty id it writes a new recipe. */
export function createRecipeEditor(recipeId: string) {
  let untouched = draftOf();
  const state = createStore({
    draft: untouched,
    /** The draft was typed before the editor was opened. */
    isRecalled: false,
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
  const loads = createNewestRun();
  const searches = createNewestRun();
  const withRequestId = createRequestIdKeeper(() => makeNutritionRecipeRequestId('recipe_editor'));
  let userId = '';
  let isTouched = false;
  let recalling: Promise<void> | undefined;

  async function recall() {
    userId = await ownIdentity();
    const typed = await typedRecipes.read(userId, recipeId);
    if (!typed || isTouched) return;
    isTouched = true;
    untouched = typed.untouched;
    withRequestId.recall(typed.requestId);
    state.patch({ draft: typed.draft, loaded: typed.loaded, isRecalled: true });
  }

  function keep(requestId = '') {
    const { draft, loaded, savedTab } = state.get();
    if (savedTab || (recipeId && !loaded)) return;
    if (isSameDraft(draft, untouched)) typedRecipes.drop(userId, recipeId);
    else typedRecipes.keep(userId, { draft, untouched, loaded, requestId }, recipeId);
  }

  async function load() {
    await (recalling ??= recall());
    if (!recipeId || isTouched) return state.patch({ isLoading: false });
    const run = loads.begin();
    state.patch({ isLoading: true, errorText: '' });
    try {
      const recipe = await getMyNutritionRecipe(recipeId, { signal: run.signal });
      if (!run.isCurrent()) return;
      untouched = draftOf(recipe);
      state.patch({ isLoading: false, loaded: recipe.body.sent, draft: untouched });
    } catch (error) {
      if (run.isCurrent()) state.patch({ isLoading: false, errorText: refusalText(error, NOT_LOADED) });
    }
  }

  function change(fields: Partial<RecipeDraft>) {
    // It would be neither sent nor kept.
    if (state.get().isSaving) return;
    isTouched = true;
    loads.cancel();
    withRequestId.recall('');
    state.patch({ isLoading: false, draft: { ...state.get().draft, ...fields } });
    keep();
  }

  async function discard() {
    typedRecipes.drop(userId, recipeId);
    isTouched = false;
    withRequestId.recall('');
    state.patch({ draft: untouched, isRecalled: false, activeKey: '', errorText: '' });
    // The recipe may have changed since it was kept.
    await load();
  }

  const rows = () => state.get().draft.rows;

  function changeRow(key: string, fields: Partial<IngredientDraft>) {
    change({ rows: rows().map((row) => (row.key === key ? { ...row, ...fields } : row)) });
  }

  async function searchIngredientFood(name: string) {
    changeRow(state.get().activeKey, { name });
    const run = searches.begin();
    if (name.trim().length < SHORTEST_QUERY) return state.patch(NO_SEARCH);
    state.patch({ isSearching: true, searchError: '' });
    try {
      const { groups } = await searchNutritionFoodGroups(name.trim(), 12, { includeUserLibrary: true });
      const hits = groups
        .slice(0, 6)
        .flatMap((group) => [readText(group.title), ...readRecords(group.variants).slice(0, 3)]);
      if (run.isCurrent()) state.patch({ ...NO_SEARCH, hits });
    } catch (error) {
      if (run.isCurrent())
        state.patch({ ...NO_SEARCH, searchError: refusalText(error, 'Не удалось найти продукты.') });
    }
  }

  function searchAgain() {
    const { activeKey } = state.get();
    void searchIngredientFood(rows().find(({ key }) => key === activeKey)?.name ?? '');
  }

  function pickFor(key: string) {
    if (state.get().isSaving) return;
    state.patch({ ...NO_SEARCH, activeKey: key, step: 'search', isPicking: true });
    searchAgain();
  }

  function selectFoodForIngredient(food: JsonRecord) {
    searches.cancel();
    changeRow(state.get().activeKey, chosenFood(firstText(food.id, food.food_id), food.name, food.per100));
    state.patch({ ...NO_SEARCH, step: 'weigh' });
  }

  function changeFood(key: string) {
    changeRow(key, NO_FOOD);
    pickFor(key);
  }

  /** The row whose search was left without a choice. */
  const activeRowKey = () => (state.get().step === 'search' ? state.get().activeKey : '');

  /** After the row with that key, else at the end. */
  function addIngredient(afterKey = activeRowKey()) {
    const row = emptyRow();
    const place = rows().findIndex(({ key }) => key === afterKey) + 1 || rows().length;
    change({ rows: [...rows().slice(0, place), row, ...rows().slice(place)] });
    pickFor(row.key);
  }

  function removeIngredient(key: string) {
    if (rows().length > 1) change({ rows: rows().filter((row) => row.key !== key) });
  }

  /** The whole recipe is sent, and another phone may have changed what was left alone here. */
  async function overLatest(draft: RecipeDraft) {
    const latest = await getMyNutritionRecipe(recipeId, {});
    const merged = { ...draftOf(latest), ...changedFields(draft, untouched) };
    return inputOf(buildRecipePayload(merged, latest.body.sent));
  }

  async function save() {
    const { draft, loaded, isSaving } = state.get();
    if (isSaving) return;
    if (recipeId && !loaded) return state.patch({ errorText: NOT_LOADED });
    const recipe = buildRecipePayload(draft, loaded);
    if (!recipe.title) return alerts.show('Не хватает данных', 'Укажи название рецепта.');
    if (recipe.ingredients.length === 0) {
      return alerts.show('Не хватает ингредиентов', 'Выбери хотя бы один продукт из базы и укажи вес.');
    }

    const input = inputOf(recipe);
    state.patch({ isSaving: true, errorText: '' });
    try {
      if (recipeId) await updateMyNutritionRecipe(recipeId, await overLatest(draft), {});
      else
        await withRequestId(input, (request_id) => {
          keep(request_id);
          return createMyNutritionRecipe({ ...input, request_id }, {});
        });
    } catch (error) {
      return state.patch({ isSaving: false, errorText: refusalText(error, 'Не удалось сохранить рецепт.') });
    }
    typedRecipes.drop(userId, recipeId);
    // The button stays busy: the editor is about to close, and one more tap would make a second recipe.
    state.patch({ savedTab: draft.method === 'soup' ? 'soups' : 'recipes' });
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    load,
    change,
    discard,
    changeRow,
    pickFor,
    searchIngredientFood,
    /** What was searched for without a connection is found as soon as there is one. */
    onConnectionBack: () => state.get().searchError && searchAgain(),
    selectFoodForIngredient,
    stopPicking: () => state.patch({ isPicking: false }),
    changeFood,
    addIngredient,
    removeIngredient,
    save,
  };
}
