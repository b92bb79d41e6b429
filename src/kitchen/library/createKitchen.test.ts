/*
 * Runs the kitchen against the test service and checks what the member would see: refused input,
 * lost answers, edits, deletions and failed loads. Each test signs in first and then opens the
 * kitchen. The list stores are shared and not part of the kitchen, so they are read directly.
 */
import { alerts } from '@/platform/alerts';
import { openKitchen, shown, signedIn } from '../kitchen.fixture';
import { type MacroTexts, macroTextsBy } from '../macroTexts';
import type { Kitchen } from './createKitchen';
import { kitchenLists } from './kitchenLists';

/**
 * Macros that aren't named stay empty, as in a form where only some were typed.
 */
const macros = (texts: Partial<MacroTexts>) => ({ macroTexts: macroTextsBy((name) => texts[name] ?? '') });
/**
 * The spaces and the decimal comma are deliberate: the saved food must read as the trimmed title
 * and 12.5.
 */
const SYRNIKI = { titleText: ' Сырники ', ...macros({ kcal: '215', protein: '12,5' }) };

async function addFood({ foodForm }: Kitchen, typed: Partial<ReturnType<Kitchen['foodForm']['get']>>) {
  foodForm.startNew();
  foodForm.change(typed);
  return foodForm.submit();
}

/**
 * The second button is the one that agrees. The promise resolves at the first store change after
 * which neither a food nor a recipe is being deleted, so it must be subscribed while the deletion
 * is still under way.
 */
function agreeToDelete(kitchen: Kitchen) {
  const alert = alerts.current()!;
  alerts.answer(alert, alert.buttons[1]!);
  return new Promise<void>((done) =>
    kitchen.subscribe(() => !kitchen.get().deletingFoodId && !kitchen.get().deletingRecipeId && done()),
  );
}

// In order: a title of spaces only, macros of which none is above zero since 1,5,5 is not a
// number, and a portion that can't be read. The last has valid macros, so that it gets as far as
// the portion check.
test.each([
  [{ titleText: ' ', ...macros({ kcal: '100' }) }, 'Укажи название продукта.'],
  [{ titleText: 'Чай', ...macros({ kcal: '0', fat: '1,5,5' }) }, 'Укажи КБЖУ на 100 г продукта.'],
  [{ ...SYRNIKI, amountText: 'abc' }, 'Обычная порция должна быть больше нуля.'],
])('the food %j is not sent', async (typed, message) => {
  const service = await signedIn();
  await addFood(await openKitchen(), typed);
  expect(alerts.current()?.message).toBe(message);
  expect(service.requests('POST /nutrition/food-library')).toEqual([]);
});

test('a food whose answer was lost is there once after a second press', async () => {
  const service = await signedIn();
  const kitchen = await openKitchen();
  // The service stores the food, but its answer doesn't arrive, so the form must keep the texts
  // and show an error.
  service.fault('POST /nutrition/food-library', { lose: 'answer' });
  await addFood(kitchen, SYRNIKI);
  expect(kitchen.foodForm.get()).toMatchObject({
    ...SYRNIKI,
    errorText: expect.stringContaining('Нет связи'),
  });

  // The same press again must find the food already stored: one entry, not two.
  await kitchen.foodForm.submit();
  expect(shown(kitchenLists.foods)).toMatchObject([
    { title: 'Сырники', amount: null, per100: { protein: 12.5, fat: 0 } },
  ]);

  // After a success the request id is no longer reused, so equal texts count as a second food.
  await addFood(kitchen, SYRNIKI);
  expect(shown(kitchenLists.foods)).toHaveLength(2);
});

test('an edit keeps the fibre that the form has no field for; a deletion asks first', async () => {
  const service = await signedIn();
  const per100 = { kcal: 90, protein: 1, fat: 0, carbs: 20, fiber_g: 3 };
  const food = {
    title: 'Пюре',
    per100,
    default_unit: 'g',
    source: 'manual',
    visibility: 'private',
    request_id: 'r1',
  };
  await service.call('solo', 'POST /nutrition/food-library/mine', food);
  const kitchen = await openKitchen();
  kitchen.foodForm.startEdit(shown(kitchenLists.foods)[0]!);
  kitchen.foodForm.change({ macroTexts: { ...kitchen.foodForm.get().macroTexts, kcal: '95' } });
  // Not awaited yet, so that the next change arrives in the middle of the save and has to be
  // ignored.
  const saving = kitchen.foodForm.submit();
  kitchen.foodForm.change({ unit: 'ml' });
  expect(kitchen.foodForm.get().unit).toBe('g');
  await saving;
  expect(shown(kitchenLists.foods)).toMatchObject([{ title: 'Пюре', per100: { ...per100, kcal: 95 } }]);

  kitchen.confirmDelete(shown(kitchenLists.foods)[0]!);
  // Asking alone sends nothing; the request goes out only after the alert is answered.
  expect(service.requests('DELETE /')).toEqual([]);
  await agreeToDelete(kitchen);
  expect(shown(kitchenLists.foods)).toEqual([]);
});

test('a copied soup joins both lists, and leaves both even when the first deletion got no answer', async () => {
  const service = await signedIn();
  const kitchen = await openKitchen();
  // The soups list holds catalogue soups as well, so only the member's own are compared.
  const ownSoups = () => shown(kitchenLists.soups).filter(({ isOwn }) => isOwn);
  await kitchen.saveSystemRecipe(shown(kitchenLists.catalogueRecipes)[0]!);
  const [copy] = shown(kitchenLists.myRecipes);
  expect(ownSoups()).toMatchObject([{ id: copy?.id, title: 'Борщ классический' }]);

  service.fault('DELETE /nutrition/recipes', { lose: 'answer' });
  // The first round loses its answer and shows an error. The second deletes a recipe that the
  // service has already removed, and this must count as success, with the error cleared.
  for (const errorText of [/Нет связи/, /^$/]) {
    kitchen.confirmDeleteRecipe(copy!);
    await agreeToDelete(kitchen);
    expect(kitchen.get().errorText).toMatch(errorText);
  }
  expect([...shown(kitchenLists.myRecipes), ...ownSoups()]).toEqual([]);
});

test('a list that could not be loaded again is empty, and the failure stands in its place', async () => {
  const service = await signedIn();
  const kitchen = await openKitchen({ tab: 'soups' });
  // Puts a food in the list first, so that the failed reload has something to clear.
  await addFood(kitchen, SYRNIKI);
  kitchen.showTab('foods');
  service.fault('GET /nutrition/food-library', { status: 400 });
  // Focus loads the lists again and also goes back to the tab of the address, which is why soups
  // is expected after foods was chosen.
  await kitchen.focus();
  expect(kitchen.get()).toMatchObject({
    tab: 'soups',
    errorText: expect.stringMatching(/^food library list 400/),
  });
  expect(kitchenLists.foods.get().kind).toBe('failed');
  // One list's failure must leave the others filled.
  expect(shown(kitchenLists.soups)).not.toEqual([]);
});
