import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { getFoodInsightsBatch, type MealContext } from './foodInsightsClient';
import type { FoodResponse } from './foodResponse';
import type { Product } from './mealItems';
import type { Insights } from './mealMetrics';

export interface MealInsightsState {
  insights: Insights;
  mealResponse: FoodResponse | null;
  request: { kind: 'idle' } | { kind: 'asking' } | { kind: 'failed'; text: string };
}

/** Other foods or other grams are another meal. */
export const mealSignature = (products: Product[]) =>
  products.map(({ key, grams }) => `${key}:${grams}`).join('|');

/**
 * The service's reading of one meal. Each composition is asked about once, and once more for a food that is opened
 * and has come back without a response.
 */
export function createMealInsights(context: MealContext) {
  const store = createStore<MealInsightsState>({
    insights: new Map(),
    mealResponse: null,
    request: { kind: 'idle' },
  });
  const runs = createNewestRun();
  /** By signature; null for a meal that was asked about in vain. */
  const mealResponses = new Map<string, FoodResponse | null>();
  const foodsAskedAgain = new Set<string>();
  let shown = { products: [] as Product[], signature: '', openKey: '' };

  async function askIfNeeded() {
    const { products, signature, openKey } = shown;
    const { insights, request } = store.get();
    const needsMeal = !mealResponses.has(signature);
    const needsFood = openKey !== '' && !insights.get(openKey)?.response && !foodsAskedAgain.has(openKey);
    if (products.length === 0 || request.kind === 'asking' || !(needsMeal || needsFood)) return;

    const run = runs.begin();
    store.patch({ request: { kind: 'asking' } });
    try {
      const reply = await getFoodInsightsBatch(products, context, run.signal);
      if (!run.isCurrent()) return;
      const mealResponse = reply.mealResponse ?? store.get().mealResponse;
      mealResponses.set(signature, mealResponse);
      if (!needsMeal) foodsAskedAgain.add(openKey);
      store.set({
        insights: new Map([...insights, ...reply.insights]),
        mealResponse,
        request: { kind: 'idle' },
      });
      void askIfNeeded();
    } catch (error) {
      if (!run.isCurrent()) return;
      if (needsMeal) mealResponses.set(signature, null);
      const text = refusalText(error, 'Не удалось загрузить подсказки по продуктам.');
      store.patch({ request: { kind: 'failed', text } });
    }
  }

  /** Call with what is on the screen. `openKey` is the open product's `key`, or empty. */
  function show(products: Product[], openKey: string) {
    const signature = mealSignature(products);
    if (signature === shown.signature && openKey === shown.openKey) return;
    if (signature !== shown.signature) {
      runs.cancel();
      store.patch({ mealResponse: mealResponses.get(signature) ?? null, request: { kind: 'idle' } });
    }
    shown = { products, signature, openKey };
    void askIfNeeded();
  }

  return { get: store.get, subscribe: store.subscribe, show, stop: () => show([], '') };
}
