/*
 * Builds a complete draft item for tests, with the given fields spread last so that they override
 * the defaults.
 */
import type { AutoPlanDraftItem } from './draftItem';

/** 100 g of nothing in particular. */
export function draft(fields: Partial<AutoPlanDraftItem> = {}): AutoPlanDraftItem {
  const macros = { kcal: 0, protein: 0, fat: 0, carbs: 0 };
  return { id: 'lunch_x_0', name: 'Еда', grams: 100, ...macros, state: 'planned', ...fields };
}
