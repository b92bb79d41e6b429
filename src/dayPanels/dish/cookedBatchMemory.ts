/** What the member has already cooked for several days, as the service sees it in the week's plan. */
import { getCookedBatchMemoryPreview } from '@/kitchen/recipes/recipesClient';
import { itemGrams, planMealItems } from '@/lib/autoPlan/mealItems';
import { planDayMeals, planDayYmd } from '@/lib/plan/planDay';
import { firstText, isRecord, readRecord } from '@/lib/read';
import type { DayRow } from '@/plan/state/planTabState';
import { personalRowsOf } from '@/plan/state/weekRows';
import type { PanelsPlanTab } from '../planTab';

/**
 * Limits both the key and the request to the first seven rows, so a change in a later row causes
 * no new question.
 */
const DAYS_A_WEEK = 7;

/** The same for as long as no food of the week changes. */
export function cookedBatchMemoryWeekKey(rows: readonly DayRow[]): string {
  // Grams are rounded, so a food `rice` of 80.4 g gives `rice:80`, and a change of a fraction that
  // rounds to the same number doesn't count as a change.
  const foodKey = (item: unknown) => {
    const { food_id, id, item_id } = readRecord(item);
    return `${firstText(food_id, id, item_id)}:${Math.round(itemGrams(item))}`;
  };
  // The position is part of the key, so swapping two meals changes it even when their foods stay
  // the same.
  const mealKey = (meal: unknown, index: number) => {
    const { meal_slot, slot, title } = readRecord(meal);
    return `${index}:${firstText(meal_slot, slot, title)}:${planMealItems(meal).map(foodKey).join(',')}`;
  };
  return rows
    .map((row, index) => `${index}:${planDayYmd(row)}:${planDayMeals(row).map(mealKey).join(';')}`)
    .join('|');
}

interface Cache {
  /**
   * Holds one week only: the answer for another key takes its place.
   */
  stored: { weekKey: string; memory: unknown } | null;
  /**
   * Lets callers who come while the question is open share its promise instead of asking again.
   */
  pending: { weekKey: string; answer: Promise<unknown> } | null;
}

/** Gives `loadCookedBatchMemoryShadow`: null when nothing is known, and a failure when the service can't be asked. */
export function createCookedBatchMemory(tab: PanelsPlanTab) {
  const cache = tab.createState<Cache>({ stored: null, pending: null });

  // A failure is not stored and reaches everyone who waits for this answer, so a later call asks
  // anew. If the account has changed meanwhile, the answer is dropped and null is returned.
  async function ask(weekKey: string, week_plan: readonly DayRow[], userId: string): Promise<unknown> {
    const isSameAccount = tab.holdAccount();
    try {
      const memory = await getCookedBatchMemoryPreview({ week_plan }, { userId });
      if (!isSameAccount()) return null;
      cache.patch({ stored: { weekKey, memory } });
      return memory;
    } finally {
      // The key is compared because the foods may have changed meanwhile and a newer question
      // taken this place; its entry has to stay.
      if (isSameAccount() && cache.get().pending?.weekKey === weekKey) cache.patch({ pending: null });
    }
  }

  return async function loadCookedBatchMemoryShadow(): Promise<unknown> {
    const { apiPlan, activeUserIdForNutrition } = tab.get();
    // A memory that came with the plan wins over the cache and needs no request.
    if (isRecord(apiPlan?.cooked_batch_memory_shadow)) return apiPlan.cooked_batch_memory_shadow;
    const rows = personalRowsOf(apiPlan).slice(0, DAYS_A_WEEK);
    if (rows.length === 0) return null;

    const weekKey = cookedBatchMemoryWeekKey(rows);
    const { stored, pending } = cache.get();
    if (stored?.weekKey === weekKey) return stored.memory;
    if (pending?.weekKey === weekKey) return pending.answer;
    const answer = ask(weekKey, rows, activeUserIdForNutrition);
    cache.patch({ pending: { weekKey, answer } });
    return answer;
  };
}
