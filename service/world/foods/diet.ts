import { memoized } from '../memo';
import type { Food, Ingredient } from './food';
import { variantsOf } from './foods';
import { stemOf, wordsOf } from './nameWords';

/** What a member does not eat. Plain data, so that two diets can be compared as text. */
export interface Diet {
  ingredients: Ingredient[];
  /** Beginnings of words in a food's name, from the member's own list: «клубни», «мед». */
  stems: string[];
}

/** Matches the app's codes as well as what members write about their allergies. */
const GROUPS: [RegExp, Ingredient[]][] = [
  [/vegetarian/, ['meat', 'fish', 'seafood']],
  [/pork|свин/, ['pork']],
  [/gluten|глют|пшени/, ['gluten']],
  [/dairy|lact|лакт|моло[кч]/, ['dairy']],
  [/egg|яйц|яич/, ['eggs']],
  [/\bfish|рыб/, ['fish']],
  [/seafood|shellfish|морепр/, ['seafood']],
  [/nut|орех/, ['nuts']],
  [/soy|^со[яиюе]/, ['soy']],
  [/citrus|цитрус/, ['citrus']],
  [/meat|мяс/, ['meat']],
];

export const dietAvoiding = memoized((entries: string[]): Diet => {
  const words = entries.flatMap(wordsOf);
  const groupsOf = (word: string) => GROUPS.filter(([pattern]) => pattern.test(word));
  const ingredients = words.flatMap(groupsOf).flatMap(([, group]) => group);
  const stems = words.filter((word) => word.length >= 3 && groupsOf(word).length === 0).map(stemOf);
  return { ingredients: [...new Set(ingredients)].sort(), stems: [...new Set(stems)].sort() };
});

/** A food is out in all its forms once one of them is named. */
export function dietAllows(diet: Diet, food: Food): boolean {
  if (food.contains.some((ingredient) => diet.ingredients.includes(ingredient))) return false;
  return !diet.stems.some((stem) =>
    variantsOf(food).some((form) => wordsOf(form.name).some((word) => word.startsWith(stem))),
  );
}
