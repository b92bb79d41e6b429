/*
 * Checks the food catalogue as a whole, then purchases, search and diets on chosen examples. The
 * catalogue checks collect the ids of offending foods and expect none, so a failure names the rows
 * to correct.
 */
import { dietAllows, dietAvoiding } from './diet';
import { needsCooking, type Food } from './food';
import { allFoods, foodById, purchaseOf, searchFoodGroups, variantsOf } from './foods';

const idsWhere = (isWrong: (food: Food) => boolean) =>
  allFoods()
    .filter(isWrong)
    .map((food) => food.id);

test('the energy of every food agrees with its macros', () => {
  // Fibre adds its own 2 kcal a gram because carbohydrate is counted without it. The tolerance is
  // 6 percent but at least 4 kcal: 12 at 200 kcal, 4 at 30.
  const wrong = idsWhere(({ per100 }) => {
    const fromMacros = 4 * per100.protein + 9 * per100.fat + 4 * per100.carbs + 2 * per100.fiber_g;
    // Negated rather than turned round, so that NaN from an incomplete row also counts as wrong.
    return !(Math.abs(per100.kcal - fromMacros) <= Math.max(4, 0.06 * fromMacros));
  });
  expect(wrong).toEqual([]);
});

test('every row of the tables is complete and fits into 100 g', () => {
  // The slack for omega-3 allows for rounding: cooked forms keep two decimals of it but only one
  // of fat.
  const wrong = idsWhere(
    ({ per100, portionGrams, state, method }) =>
      !Object.values(per100).every((value) => value >= 0) ||
      !(portionGrams > 0) ||
      (state === 'cooked' && !method) ||
      per100.protein + per100.fat + per100.carbs + per100.fiber_g > 100 ||
      per100.sugar_g > per100.carbs ||
      per100.omega3_g > per100.fat + 0.05,
  );
  expect(wrong).toEqual([]);
});

test('ids and names are unique, and none looks like a sports product to the app', () => {
  const sportsWords =
    /масса|белк|углевод|креатин|протеин|казеин|гейнер|сывороточ|аминокис|creatine|amilo|protein|gainer|casein|whey/i;
  expect(idsWhere(({ id, name }) => sportsWords.test(id + name) || id.length > 20)).toEqual([]);
  expect(new Set(allFoods().map((food) => food.id)).size).toBe(allFoods().length);
  expect(new Set(allFoods().map((food) => food.name)).size).toBe(allFoods().length);
});

test('a cooked food is bought raw, and only flour has no form that is ready to eat', () => {
  expect(purchaseOf(foodById('buckwheat_boiled'), 290)).toEqual({
    food: foodById('buckwheat_dry'),
    grams: 100,
  });
  // One variant that is cooked or eaten as bought is enough for a food to pass.
  expect(idsWhere((food) => food.kind !== 'baking' && variantsOf(food).every(needsCooking))).toEqual([]);
});

test.each([
  ['гречка', 'Гречневая крупа'],
  ['КУРИЦА', 'Куриная грудка'],
  ['яйца', 'Яйцо куриное'],
  ['свинина', 'Свиная вырезка'],
  ['свекла', 'Свёкла'],
  ['сыр', 'Сыр российский'],
  ['творог 5', 'Творог 5 %'],
  ['мясо', 'Куриная грудка'],
  [' ', undefined],
])('searching for «%s» first finds %s', (query, title) => {
  // A blank query must find nothing, hence the undefined title.
  expect(searchFoodGroups(query)[0]?.title).toBe(title);
});

test.each([
  ['vegetarian', 'ukha', 'egg_boiled'],
  ['pork', 'pelmeni', 'beef_stewed'],
  ['Орехи, рыба', 'cod_baked', 'pumpkin_seeds'],
  ['молоко', 'butter', 'soy_milk'],
  ['мед', 'honey', 'jam'],
  ['гречку', 'buckwheat_boiled', 'rice_boiled'],
  ['цитрусовые', 'tangerine', 'apple'],
])('who avoids «%s» gets no %s, but may have %s', (entry, avoided, allowed) => {
  // An entry naming a known group works through ingredients, not the name: «молоко» rules out
  // butter but leaves soy milk. Others, such as «мед», are matched against the beginnings of
  // words.
  const diet = dietAvoiding([entry]);
  expect([avoided, allowed].map((id) => dietAllows(diet, foodById(id)))).toEqual([false, true]);
});
