/** The service's replacements for an item, as drafts that can take its place. */
import { firstPositiveNumber } from '@/lib/autoPlan/figures';
import { hasMacros, macrosBy } from '@/lib/nutrition/macros';
import {
  firstText,
  firstTextOrNull,
  type JsonRecord,
  readList,
  readPath,
  readRecord,
  readRecords,
  readText,
} from '@/lib/read';
import { wordingOf } from '../draft/amountText';
import type { AutoPlanDraftItem } from '../draft/draftItem';
import { draftFromNutritionFood } from '../draft/newItems';

const MAX_CANDIDATES = 12;

// "сыр" also catches cheese, which therefore stands among the raw foods.
const RANK_BY_WORDING: [RegExp, number][] = [
  [/варен|boiled/, 0],
  [/запеч|baked/, 1],
  [/тушен|stewed/, 2],
  [/жарен|fried/, 3],
  [/сыр|raw/, 8],
  [/сух|dry/, 9],
];

/**
 * One food, or one way to prepare it, before it becomes a draft. The record keeps the service's
 * raw fields for the ranking and for the amounts.
 */
interface FoodChoice {
  id: string;
  variant_id: string | null;
  name: string;
  record: JsonRecord;
  /** Another way to prepare the item's own food. */
  isSameFood?: boolean;
}

/**
 * Gives the id under which the service is asked about the item. Without a food_id the meal's
 * prefix is cut from the item's own id, so lunch_oats is looked up as oats.
 */
export function draftReplacementLookupId({ food_id, id }: AutoPlanDraftItem): string {
  return firstText(food_id, id.replace(/^(breakfast|lunch|dinner|snack)_/i, ''));
}

export function backendReplacementCandidatesForItem(
  item: AutoPlanDraftItem,
  answer: unknown,
): AutoPlanDraftItem[] {
  const { old_food, items } = readRecord(answer);
  const sameFood = variantsOf(old_food).map((choice) => ({ ...choice, isSameFood: true }));
  // A food with usable variants is represented by them alone; the food itself is a choice only
  // when it has none.
  const others = readRecords(items).flatMap((food) => {
    const variants = variantsOf(food);
    return variants.length > 0 ? variants : (replacementCandidateToNutritionItem(food) ?? []);
  });
  // Without a food_id the two differ, as in lunch_oats and oats, and neither may be offered as a
  // replacement for itself.
  const ownIds = [firstText(item.food_id, item.id), draftReplacementLookupId(item)];
  // The item's own food goes first, so that of two equal choices the one marked isSameFood
  // survives. The cut to 12 comes before the check for macros, so a choice without macros uses up
  // a place and the list can end shorter.
  return uniqueNutritionFoodItems([...sameFood, ...others])
    .filter(({ id }) => !ownIds.includes(id))
    .sort(bestFirst)
    .slice(0, MAX_CANDIDATES)
    .map((choice, position) => candidateOf(item, choice, position))
    .filter(hasMacros);
}

function variantsOf(food: unknown): FoodChoice[] {
  const variants = readRecords(readPath(food, 'variant_group.variants'));
  return variants.flatMap((variant) => replacementVariantToNutritionItem(variant) ?? []);
}

function replacementVariantToNutritionItem(record: JsonRecord): FoodChoice | null {
  const id = firstText(record.food_id, record.foodId);
  const name = `${firstText(record.title, record.food_name, id)} ${readText(record.subtitle)}`.trim();
  return id ? { id, variant_id: firstTextOrNull(record.variant_id), name, record } : null;
}

function replacementCandidateToNutritionItem(record: JsonRecord): FoodChoice | null {
  const id = firstText(record.food_id, record.id);
  return id ? { id, variant_id: null, name: firstText(record.name, record.food_name, id), record } : null;
}

/**
 * Keeps the first choice of each pair of food and variant; the same food with another variant_id
 * stays.
 */
function uniqueNutritionFoodItems(choices: FoodChoice[]): FoodChoice[] {
  return choices.filter(
    (choice) =>
      choice === choices.find(({ id, variant_id }) => id === choice.id && variant_id === choice.variant_id),
  );
}

/**
 * The first wording that matches decides, so the table's order matters: a text with both "boiled"
 * and "dry" ranks 0. Without a match the rank is 5, between fried and raw.
 */
function replacementFoodMethodRank({ id, name, record }: FoodChoice): number {
  const text = wordingOf(id, name, record.method, record.state, record.subtitle, ...readList(record.tags));
  return RANK_BY_WORDING.find(([wording]) => wording.test(text))?.[1] ?? 5;
}

/**
 * The item's own food comes before others, then the lower rank, then the name in Russian order.
 */
function bestFirst(one: FoodChoice, other: FoodChoice): number {
  return (
    Number(!one.isSameFood) - Number(!other.isSameFood) ||
    replacementFoodMethodRank(one) - replacementFoodMethodRank(other) ||
    one.name.localeCompare(other.name, 'ru')
  );
}

function candidateOf(item: AutoPlanDraftItem, choice: FoodChoice, position: number): AutoPlanDraftItem {
  const { id, variant_id, name, record } = choice;
  const { per100, method, state, raw_equivalent, suggested_grams } = record;
  // The service's suggested amount wins, then the one from its calculation, then the grams of the
  // item being replaced.
  const grams = firstPositiveNumber(suggested_grams, readPath(record, 'calculation.new_grams'), item.grams);
  const computed = draftFromNutritionFood(
    { id, variant_id, name, per100, method, state, raw_equivalent },
    grams,
  );
  // Each macro is taken from the suggestion, under its long name or else its short one. A missing
  // or zero figure gives way to the one computed from the food and the grams.
  const { kcal, protein, p, fat, f, carbs, c } = readRecord(record.suggested_macros);
  const suggested = { kcal: [kcal], protein: [protein, p], fat: [fat, f], carbs: [carbs, c] };
  // The later fields override the computed draft. The position keeps ids apart when two variants
  // share a food id.
  return {
    ...computed,
    ...macrosBy((macro) => firstPositiveNumber(...suggested[macro], computed[macro])),
    id: `candidate_${id}_${position}`,
    state: 'replaced',
    beforeName: item.name,
  };
}
