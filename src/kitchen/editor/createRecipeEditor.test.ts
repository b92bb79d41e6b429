import { alerts } from '@/platform/alerts';
import { signedIn } from '../kitchen.fixture';
import {
  createMyNutritionRecipe,
  getNutritionRecipe,
  listMyNutritionRecipes,
} from '../recipes/recipesClient';
import { createRecipeEditor, type RecipeEditor } from './createRecipeEditor';
import { buildRecipePayload, draftOf, previewLine } from './recipeDraft';

const MINE = '/nutrition/recipes/mine';

async function editCopyOfBorscht() {
  await createMyNutritionRecipe({ title: 'Борщ классический', source_recipe_id: 'borscht_classic' }, {});
  const [copy] = await listMyNutritionRecipes({});
  return createRecipeEditor(copy!.id);
}

/**
 * The order matters: addIngredient makes the new row the active one, and the later steps all write
 * to the active row.
 */
async function addRice(editor: RecipeEditor, grams: string) {
  editor.addIngredient();
  await editor.searchIngredientFood('рис белый');
  // Hits mix group titles, which are strings, with foods, which are records, so the first entry
  // that is not a string is the first food.
  editor.selectFoodForIngredient(editor.get().hits.find((hit) => typeof hit !== 'string')!);
  editor.changeRow(editor.get().activeKey, { grams });
}

test('edits outlast a look at another tab, and the saved copy keeps its steps', async () => {
  await signedIn();
  const editor = await editCopyOfBorscht();
  await editor.load();
  editor.change({ title: 'Борщ бабушкин', servings: '2,5' });
  // The draft has been edited by now, so this second load must leave it alone.
  await editor.load();
  const { draft } = editor.get();
  // save runs up to its first await before it returns, so isSaving is already true for the two
  // calls below. Both must leave the draft and the sheet as they are.
  const saving = editor.save();
  editor.removeIngredient(draft.rows[1]!.key);
  editor.addIngredient();
  expect(editor.get()).toMatchObject({ draft, isPicking: false });
  await saving;

  const original = await getNutritionRecipe('borscht_classic', {});
  expect(original).toMatchObject({ title: 'Борщ классический', servings: 6, steps: { length: 5 } });
  // Servings are saved whole: "2,5" is read as 2.5 and rounded to 3. The steps and tips are not in
  // the form and must come through the save unchanged.
  expect(await listMyNutritionRecipes({})).toMatchObject([
    { title: 'Борщ бабушкин', body: { servings: 3, steps: original.steps, tips: original.tips } },
  ]);
  expect(editor.get().savedTab).toBe('soups');
});

test('a recipe that never arrived is not saved over', async () => {
  const service = await signedIn();
  const editor = await editCopyOfBorscht();
  // The load fails, so the editor never gets the recipe's body. The edits below still reach the
  // draft, but save must stop with the loading error and send no PUT.
  service.fault(`GET ${MINE}`, { status: 400 });
  await editor.load();
  editor.change({ title: 'Борщ' });
  await addRice(editor, '100');
  await editor.save();
  expect(editor.get().errorText).toBe('Не удалось загрузить рецепт.');
  expect(service.requests('PUT /')).toEqual([]);
});

test('a new recipe needs a weighed food from the base, and is made once though its answer is lost', async () => {
  const service = await signedIn();
  const editor = createRecipeEditor('');
  editor.change({ title: 'Каша' });
  // Neither this row, which has no food_id, nor the rice at 0 g counts as an ingredient, so the
  // save ends in an alert.
  editor.changeRow(editor.get().draft.rows[0]!.key, { name: 'соль', grams: '100', kcal: '10' });
  await addRice(editor, '0');
  await editor.save();
  expect(alerts.current()?.title).toBe('Не хватает ингредиентов');

  await addRice(editor, '200');
  // The preview also counts the row without a food: (100 + 0 + 200) g × 0.9 gives 270 g, and 10 +
  // 0 + 700 gives 710 kcal. The saved recipe below holds the rice alone.
  expect(previewLine(editor.get().draft)).toBe(
    'Предпросмотр: 270 г готового · примерно 710 ккал на весь рецепт · смешать',
  );
  // The recipe is made but the editor sees a failure, so savedTab stays null. The second save must
  // be recognised as the same request, which leaves one recipe in the list.
  service.fault(`POST ${MINE}`, { lose: 'answer' });
  await editor.save();
  expect(editor.get().savedTab).toBeNull();
  await editor.save();
  const ingredients = [{ food_id: 'rice_dry', grams: 200, per100: { kcal: 350, fiber_g: 1.3 } }];
  expect(await listMyNutritionRecipes({})).toMatchObject([
    { body: { sent: { ingredients, tags: ['user_recipe'] } } },
  ]);
});

test('a new row follows the one whose search was left open, and comes last once a food is chosen', async () => {
  await signedIn();
  const editor = createRecipeEditor('');
  const activePlace = () => editor.get().draft.rows.findIndex(({ key }) => key === editor.get().activeKey);
  // Row 0 becomes the active one with its search still open, so the rice goes in right after it,
  // at index 1.
  editor.pickFor(editor.get().draft.rows[0]!.key);
  await addRice(editor, '100');
  expect(activePlace()).toBe(1);
  // The rice is chosen, so the step is 'weigh' and the new row goes to the end. The draft began
  // with two rows and the rice made three, hence index 3.
  editor.addIngredient();
  expect(activePlace()).toBe(3);
});

test('a late answer to an earlier search does not replace the hits', async () => {
  const service = await signedIn();
  const editor = createRecipeEditor('');
  editor.addIngredient();
  const slow = service.hold('GET /nutrition/foods/search');
  const first = editor.searchIngredientFood('рис');
  // The first search must have reached the service before the second begins, so that its answer is
  // the late one.
  await slow.arrived;
  await editor.searchIngredientFood('треска');
  slow.release();
  await first;
  expect(editor.get().hits[0]).toBe('Треска');
});

// Servings never go below 1. The yield is held between 0.2 and 1.3: "1,5" is cut to 1.3 and an
// empty field ends at 0.2, while text that is no number falls back to 0.9.
test.each([
  ['', '', 1, 0.2],
  ['abc', 'abc', 1, 0.9],
  ['0', '1,5', 1, 1.3],
  ['4', '0,75', 4, 0.75],
])(
  'servings "%s" and yield "%s" are saved as %d and %d',
  (servings, yieldFactor, base_servings, estimated_yield_factor) => {
    expect(buildRecipePayload({ ...draftOf(), servings, yieldFactor })).toMatchObject({
      base_servings,
      estimated_yield_factor,
    });
  },
);
