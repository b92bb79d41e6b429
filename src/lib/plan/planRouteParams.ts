/** What the screens of the plan stack are opened with. The editor's parameters are in `autoPlan/handOff`. */

/** What the service takes for a week's index and for a planner. */
export const LAST_WEEK_INDEX = 520;
export const PLANNERS = ['v2'] as const;

/** "/plan" */
export type PlanOpenParams = {
  openYmd: string;
  openMode: 'food' | 'training';
  openTraining?: '1';
  openMealSlot?: string;
  openMealIndex?: string;
};

/** "/plan/ration-builder" */
export type RationBuilderRouteParams = { ymd: string; open_slot: string };

/** "/nutrition-day". The targets serve only when no snapshot of the day is held. */
export type NutritionDayRouteParams = {
  ymd: string;
  user_id: string;
  /** The day's number in the whole plan, or empty. */
  day: string;
  target_kcal: string;
  target_protein: string;
  target_fat: string;
  target_carbs: string;
};

/** Whose week a screen of the plan stack works on. */
type PlanWeekParams = {
  user_id: string;
  week_index: string;
  planner: string;
  weight_kg: string;
  goal: string;
};

/** "/plan/food-library" */
export type FoodLibraryRouteParams = PlanWeekParams & { week_key: string; tab?: 'recipes' | 'soups' };

/** "/plan/shopping-week" */
export type ShoppingWeekRouteParams = PlanWeekParams & {
  family_id: string;
  family_active: '0' | '1';
  shopping_mode: 'mine' | 'family';
};

/** "/plan/activity-day" */
export type ActivityDayRouteParams = {
  ymd: string;
  day: string;
  user_id: string;
  week_key: string;
  week_index: string;
  /** The day's workout as percent-encoded JSON, to be shown until the plan store has the day. */
  day_payload: string;
};

/** "/plan/meal-detail", as the editor opens it. */
export type MealDetailRouteParams = {
  user_id: string;
  /** Of the plan meal draft, or empty. */
  draft_id: string;
  ymd: string;
  list_scope: string;
  meal_slot: string;
  meal_title: string;
  meal_target_kcal: string;
  day_target_kcal: string;
  source: string;
  /** A JSON list of `MealItemSnapshot`. */
  items_snapshot: string;
  initial_food_key: string;
  /** Empty when the item is not in the list. */
  initial_item_index: string;
};
