/*
 * Asks the service about a meal's products in one batch request and turns its loosely typed reply
 * into fixed shapes. Products become request items in their given order, and that order is what
 * ties each answer back to its product. The response to the meal as a whole is read beside them
 * and may be null.
 */
import { labelledMessage } from '@/lib/api/apiError';
import { requestJson } from '@/lib/api/requestJson';
import { normalizeNutritionPer100 } from '@/lib/nutrition/per100';
import {
  firstText,
  isRecord,
  type JsonRecord,
  readLenientNumber,
  readList,
  readRecords,
  readText,
} from '@/lib/read';
import { readFoodResponse } from './foodResponse';
import type { Product } from './mealItems';

export type FoodInsight = ReturnType<typeof readFoodInsight>;

export interface MealContext {
  ymd: string;
  meal_slot: string;
  meal_title: string;
  source: string;
}

/**
 * Entries that read as empty text are dropped, so a list may come out shorter than it was sent.
 */
const insightTextList = (value: unknown) => readList(value).map(readText).filter(Boolean);

/**
 * An absent `per100` counts as 0, while one that is there but unreadable stays null, so "unknown"
 * is not shown as "none". Negative amounts become 0.
 */
function readMicronutrient({ nutrient_id, title, unit, per100 }: JsonRecord) {
  const amount = readLenientNumber(firstText(per100, 0));
  return {
    id: readText(nutrient_id),
    title: firstText(title, nutrient_id),
    unit: readText(unit),
    per100: amount === null ? null : Math.max(0, amount),
  };
}

function readFoodInsight(insight: JsonRecord) {
  return {
    title: firstText(insight.title, 'Продукт'),
    summary: readText(insight.summary),
    response: readFoodResponse(insight.food_response),
    tip: readText(insight.rotating_tip),
    strengths: insightTextList(insight.strengths),
    risks: insightTextList(insight.risks),
    cookingTips: insightTextList(insight.cooking_tips),
    bestUses: insightTextList(insight.best_uses),
    weighingNote: readText(insight.weighing_note),
    digestionNote: readText(insight.digestion_note),
    micronutrients: readRecords(insight.micronutrients).map(readMicronutrient),
  };
}

/**
 * An empty id is sent as null, and `food_id` falls back to the item's own id.
 */
function requestItemOf({ item, name, grams }: Product) {
  const id = readText(item.id) || null;
  const per100 = normalizeNutritionPer100(item.per100 ?? item.per_100);
  return { food_id: readText(item.food_id) || id, id, item_id: id, name, grams, per100 };
}

/** The service answers by position; the insights are given under their products' keys. */
export async function getFoodInsightsBatch(products: Product[], context: MealContext, signal: AbortSignal) {
  const reply = await requestJson('/nutrition/food-insights/batch', {
    method: 'POST',
    body: { items: products.map(requestItemOf), context, seed: `${context.ymd}:${context.meal_slot}` },
    signal,
    refusal: ({ status, code, payload }) =>
      labelledMessage('food insights', status, firstText(code, payload.detail, payload.error, payload._raw)),
  });
  // A position without a record yields no entry, so the caller finds no insight under that key and
  // can tell that the food is unanswered.
  const insights = products.flatMap(({ key }, position) => {
    const insight = readList(reply.items)[position];
    return isRecord(insight) ? [[key, readFoodInsight(insight)] as const] : [];
  });
  return { insights, mealResponse: readFoodResponse(reply.meal_response) };
}
