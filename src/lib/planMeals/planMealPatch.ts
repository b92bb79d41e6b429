import type { JsonRecord } from '../read';

export const REPLACE_MEAL_ITEMS = 'replace_meal_items';
export const REBALANCE_PATCH_KIND = 'rebalance_remaining_meal_portions';
export const INVENTORY_REBUILD_PATCH_KIND = 'inventory_today_rebuild_meal';

/** Energy and protein, fat and carbohydrates of a meal or a day. */
export type PlanTotals = { kcal: number; p: number; f: number; c: number };

type PlanMealPatchTarget = {
  /** The week's first day. */
  week_key: string;
  week_index: number;
  day_index: number;
  meal_index: number;
  ymd?: string;
  meal_slot?: string;
  slot?: string;
  meal_title?: string;
  recipe_id?: string;
  recipe_title?: string;
  preview_id?: string;
  /** The family member whose own portion is patched; absent for the shared meal. */
  target_user_id?: string;
};

type PlanMealPatchOperation = {
  op: typeof REPLACE_MEAL_ITEMS;
  items?: JsonRecord[];
  meal_totals?: PlanTotals;
  day_totals?: PlanTotals;
};

/**
 * A change of one plan meal, prepared by the service. This is the well-formed record; code that gets a patch
 * from the service or the disk takes it as `unknown` and reads what it needs.
 */
export type PlanMealPatch = {
  patch_id: string;
  /** One of the two kinds above, or the service's own word for a recipe. */
  patch_kind: string;
  status?: 'patch_contract_ready_shadow' | 'patch_contract_blocked_shadow';
  /** No blockers: the patch may be applied. */
  apply_gate?: { blockers: string[] };
  target: PlanMealPatchTarget;
  /** Names the meal content that the patch was computed on. */
  expected_before: { fingerprint: string };
  operations: PlanMealPatchOperation[];
  /** The meal's items after the patch. */
  materialized_items: JsonRecord[];
  macro_delta?: JsonRecord;
  meal_totals?: PlanTotals;
  day_totals?: PlanTotals;
  idempotency_key?: string | null;
  target_fingerprint?: string | null;
  created_at?: unknown;
  user_id?: string;

  // These take precedence over their namesakes in `target`.
  week_key?: string;
  week_index?: number;
  day_index?: number;
  meal_index?: number;
  meal_title?: string | null;
  recipe_id?: string | null;
  recipe_title?: string | null;
};
