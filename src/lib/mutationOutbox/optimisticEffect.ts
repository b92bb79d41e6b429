import type { PlanMealPatch } from '../planMeals/planMealPatch';

export type ShoppingPurchaseEffect = {
  effect: 'shopping_purchase_state';
  target: 'shopping_list_item';
  entity_key: string;
  is_purchased: boolean;
};

type FamilyListEffect = {
  target: 'family_shopping_list_item';
  entity_key: string;
  family_id: string;
  week_key: string;
  week_index: number;
  target_item_key: string;
};

export type FamilyReplacementTarget = { day_index: number; meal_index: number; old_food_id: string };

export type FamilyReplacementEffect = FamilyListEffect & {
  effect: 'family_base_food_replacement';
  old_food_id: string;
  /** The food that the list shows; after a purchase conversion it is not the plan's. */
  old_visible_food_id: string;
  new_food_id: string;
  new_food_name: string;
  targets: FamilyReplacementTarget[];
};

export type FamilyRemovalTarget = {
  day_index: number;
  meal_index: number;
  meal_slot: string | null;
  item_index: number;
  food_id: string;
  old_grams: number | null;
  rebalance_other_unconfirmed_meals: boolean;
};

type FamilyRemovalEffect = FamilyListEffect & {
  effect: 'family_shopping_item_removal';
  food_id: string;
  food_name: string;
  target_scope: 'family_base' | 'member_restriction';
  target_user_id: string | null;
  removed_visible_grams: number;
  remaining_total_grams: number;
  removal_all_visible: boolean;
  targets: FamilyRemovalTarget[];
};

export type PlanMealPatchEffect = {
  effect: 'plan_meal_patch';
  target: 'plan_meal';
  entity_key: string;
  plan_scope: 'personal' | 'family';
  week_key: string;
  week_index: number;
  ymd: string | null;
  day_index: number;
  meal_index: number;
  meal_slot: string | null;
  meal_title: string | null;
  patch_contract: PlanMealPatch;
};

/** Says that something is on its way without changing any shown value. */
type PendingMarkerEffect = {
  effect: 'pending_marker';
  target: 'plan';
  entity_key: string;
  label: string;
};

/** What screens draw over the service's data, under `entity_key`, until the operation ends. */
export type OptimisticEffect =
  | ShoppingPurchaseEffect
  | FamilyReplacementEffect
  | FamilyRemovalEffect
  | PlanMealPatchEffect
  | PendingMarkerEffect;
