/*
 * Turns the raw route parameters of a recipe's detail page into typed values: two ids, a title
 * and, when no recipe id came, the dish candidate sent as JSON. The candidate is read field by
 * field from unknown data, so its raw shape goes no further than here.
 */
import { type Address, addressId, addressJson, addressText } from '@/lib/addressValues';
import { firstText, isRecord, readLenientNumber, readList, readRecords, readText } from '@/lib/read';

export interface RecipeDetailRouteParams {
  recipe_id: string;
  user_recipe_id: string;
  title: string;
  candidate_json: string;
}

export type DishCandidate = NonNullable<ReturnType<typeof readCandidate>>;

/**
 * A line may come as a record or as bare text. For a record the fields are tried in this order,
 * with the food's id last.
 */
const dishLineText = (line: unknown) =>
  isRecord(line)
    ? firstText(line.suggestion_ru, line.message_ru, line.reason_ru, line.name, line.food_id)
    : readText(line);

/**
 * Lines that come out as empty text are dropped, so they take no place in the lists.
 */
const readLines = (lines: unknown) => readList(lines).map(dishLineText).filter(Boolean);

function readCandidate(sent: unknown) {
  if (!isRecord(sent)) return null;
  return {
    score: readLenientNumber(sent.score),
    message: readText(sent.message_ru),
    matchedItems: readRecords(sent.matched_items).map((item) => ({
      name: firstText(item.name, item.food_id, 'Продукт'),
      grams: readLenientNumber(item.grams),
    })),
    suggestions: readLines(sent.replacement_suggestions),
    cookSeparately: readLines(sent.cook_separately),
  };
}

export function readDetailAddress(route: Address<RecipeDetailRouteParams>) {
  const recipeId = addressId(route.recipe_id);
  return {
    recipeId,
    userRecipeId: addressId(route.user_recipe_id),
    title: addressText(route.title) || 'Рецепт',
    /** A catalogue recipe goes before it. */
    candidate: recipeId ? null : readCandidate(addressJson(route.candidate_json)),
  };
}
