/** What the screens of the plan stack are opened with. The editor's parameters are in `autoPlan/handOff`. */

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
