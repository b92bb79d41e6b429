/*
 * Chooses the Russian words for a recipe's title, cooking method and family. Titles are looked up
 * by recipe id before the service's own title is used, methods go through a table of synonyms, and
 * families are recognised by a part of their code. Lists and a recipe's own page follow different
 * rules, so there are two functions for titles and two for methods.
 */
import type { RecipeBody } from './recipe';

/** These read the same everywhere, whatever the service calls them. */
const CLASSIC_TITLES = {
  meat_potato_mushroom_stew: 'Картошка с мясом и грибами',
  borscht_classic: 'Борщ классический',
  julienne_chicken_mushroom: 'Жульен с курицей и грибами',
  pilaf_chicken_or_beef: 'Плов с мясом',
  mushroom_risotto: 'Ризотто с грибами',
};

/** The lists fix more titles than a recipe's own page does. */
const FIXED_TITLES = new Map(
  Object.entries({
    ...CLASSIC_TITLES,
    chicken_rice_soup: 'Куриный суп с рисом',
    lentil_tomato_soup: 'Томатный суп с чечевицей',
    fish_potato_soup: 'Рыбный суп с картофелем',
    pea_turkey_soup: 'Гороховый суп с индейкой',
    chicken_buckwheat_mushroom_pan: 'Гречка с курицей и грибами',
    fish_potato_bake: 'Рыба с картофелем в духовке',
    chicken_pasta_tomato: 'Паста с курицей и томатами',
    vegetable_omelet: 'Омлет с овощами',
    omega3_salmon_veg_plate: 'Лосось с овощами',
    omega3_yogurt_seed_bowl: 'Йогурт с семенами и ягодами',
    iron_lentil_bean_bowl: 'Чечевично-фасолевый боул',
    calcium_yogurt_berry_bowl: 'Йогурт с ягодами',
    low_sodium_yogurt_herb_sauce: 'Йогуртовый соус без солёной базы',
    low_sugar_yogurt_berry_snack: 'Низкосахарный йогуртовый перекус',
  }),
);

/** Those that the editor offers, in its order. */
export const COOKING_METHODS = [
  { value: 'mix', label: 'смешать' },
  { value: 'no_cook', label: 'без готовки' },
  { value: 'soup', label: 'суп' },
  { value: 'stew', label: 'тушение' },
  { value: 'baked', label: 'запекание' },
  { value: 'fried', label: 'сковорода' },
];

/**
 * Codes on the left are read as the method on the right, whose label they share. Each right-hand
 * code has to stand in `COOKING_METHODS`, or its synonyms get no label.
 */
const SAME_METHODS = new Map([
  ['casserole', 'baked'],
  ['bake', 'baked'],
  ['skillet', 'fried'],
]);

/**
 * Order matters, as the first match wins: "pasta_bake" is "паста" because its pattern stands
 * before the one for "bake". A narrower word has to go above a more general one.
 */
const FAMILIES: [RegExp, string][] = [
  [/soup/, 'суп'],
  [/julienne/, 'жульен'],
  [/borscht/, 'борщ'],
  [/pilaf/, 'плов'],
  [/risotto/, 'ризотто'],
  [/omelet/, 'омлет'],
  [/pasta/, 'паста'],
  [/stew/, 'тушёное блюдо'],
  [/bake/, 'запечённое блюдо'],
  [/snack/, 'перекус'],
  [/sauce/, 'соус'],
  [/grain|bowl|plate/, 'горячее блюдо'],
];

/**
 * A fixed title beats the one that was sent, even when both are there; `fallback` serves only a
 * recipe with neither.
 */
export function recipeTitle({ id, title }: RecipeBody, fallback = 'Рецепт'): string {
  return FIXED_TITLES.get(id) ?? (title || fallback);
}

/**
 * For `chicken_rice_soup` with its own title "X" this gives "X", while `recipeTitle` gives the
 * fixed one, since that id isn't among the classics.
 */
export function titleRu(recipe: RecipeBody, fallback: string): string {
  return Object.keys(CLASSIC_TITLES).includes(recipe.id) ? recipeTitle(recipe) : recipe.title || fallback;
}

const NO_METHOD = 'способ не задан';

/**
 * "skillet" becomes "fried" and so "сковорода"; a code in neither table gives undefined, and each
 * caller picks its own fallback. Codes have to arrive in lower case.
 */
function knownMethod(code: string) {
  return COOKING_METHODS.find(({ value }) => value === (SAME_METHODS.get(code) ?? code))?.label;
}

export const methodLabel = (method: string) => knownMethod(method.toLowerCase()) ?? NO_METHOD;

/** A recipe's own page names only the methods that use heat; any other stands as its code. */
export function methodRu(method: string): string {
  const code = method.toLowerCase();
  // So "mix" stays "mix", "skillet" becomes "сковорода", an unknown "grill" stays "grill", and an
  // empty code gets the words for no method.
  return ['mix', 'no_cook'].includes(code) ? code : (knownMethod(code) ?? (code || NO_METHOD));
}

export function recipeFamilyLabel(family: string): string {
  return FAMILIES.find(([words]) => words.test(family.toLowerCase()))?.[1] ?? 'блюдо';
}
