/*
 * Opens the recipe screen from route parameters against the test service and checks what is shown
 * for a recipe, a candidate, both or neither.
 */
import { renderRouter, screen } from 'expo-router/testing-library';
import { signedIn } from '../kitchen.fixture';
import { RecipeDetailScreen } from './RecipeDetailScreen';

const open = (route: Record<string, string>) =>
  renderRouter({ index: () => <RecipeDetailScreen route={route} /> });

test('a nutrient without a value is not zero, and a share stops at 100', async () => {
  const service = await signedIn();
  // 12.06 is rounded to 12,1 and 130 is cut to 100%, while a null total must read as no data even
  // though its percent is 0.
  const nutrients = [
    { title: 'Натрий', total: 12.06, unit: 'мг', percent: 130 },
    { title: 'Железо', total: null, percent: 0 },
  ];
  service.tamper('POST /nutrition/recipes', () => ({
    calculation: { totals: { nutrients: { nutrients } } },
  }));
  // Nutrients are drawn only when no candidate is left, so this also expects a recipe_id to win
  // over the candidate beside it.
  open({ recipe_id: 'borscht_classic', candidate_json: '{"score":82}' });
  for (const text of ['Натрий 12,1 мг', '100%', 'Железо нет данных', 'Рецепт · суп']) {
    expect(await screen.findByText(text)).toBeOnTheScreen();
  }
  expect(screen.queryByText(/^0(%| г)$/)).toBeNull();
});

test('a recipe that is gone is reported, also beside a candidate', async () => {
  await signedIn();
  open({ user_recipe_id: 'gone', candidate_json: '{"score":82}' });
  expect(await screen.findByText(/^my nutrition recipe (calculate )?404/)).toBeOnTheScreen();
  expect(screen.getByText('82%')).toBeOnTheScreen();
});

// A score of 0.82 is shown as 0,8% and not scaled to 82. A list is no candidate, and without an id
// only the error remains.
test.each([
  ['{"score":0.82,"cook_separately":[{"reason_ru":"Яблоко"},""]}', ['Разбор', '0,8%', 'Яблоко']],
  ['[{"score":82}]', ['Не удалось открыть рецепт: нет recipe_id.']],
])('the candidate %s shows %j', async (candidate_json, texts) => {
  await signedIn();
  open({ candidate_json });
  for (const text of texts) expect(await screen.findByText(text)).toBeOnTheScreen();
});
