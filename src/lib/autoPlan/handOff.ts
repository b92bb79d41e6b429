/** What a screen that holds a meal passes to the auto-plan editor. */
import type { Macros, NutritionPer100 } from '../nutrition/per100';
import type { JsonRecord } from '../read';
import type { RemainingRebalanceApplyContext } from './applyContext';
import type { InventoryRebuildWarning } from './inventoryRebuild';

export const AUTO_PLAN_SNAPSHOT_VERSION = 'auto_plan_snapshot_v1';

/** One food of a meal, with the ids, weighing and family fields that the editor hands on unread. */
export type MealItemSnapshot = JsonRecord & {
  id: string;
  food_id: string | null;
  name: string;
  grams: number;
  per100: NutritionPer100;
  macros: Macros;
};

interface DayMealSnapshot {
  slot: string;
  title: string;
  target_kcal: number;
  items: JsonRecord[];
}

export interface HintTexts {
  /** The hint about tomorrow has none. */
  tone?: 'rebuild' | 'locked' | 'planning';
  title: string;
  body: string;
  footer: string;
}

/** What the plan knows about the rest of the day. Only the plan tab sends the optional fields. */
export interface RemainingDayHint {
  hint: HintTexts | null;
  recommended_strategy?: string;
  action: string;
  inventory_rebuild_day: boolean;
  inventory_rebuild_today: boolean;
  inventory_rebuild_day_scope: string;
  inventory_rebuild_contract: unknown;
  inventory_rebuild_contracts: unknown[];
  inventory_rebuild_warnings: InventoryRebuildWarning[];
  inventory_rebuild_macro_audit?: unknown;
  inventory_rebuild_preview_status: string | null;
  inventory_rebuild_can_offer: boolean;
  inventory_rebuild_reason_codes: unknown[];
  backend_hint?: JsonRecord | null;
  meal_titles: string | string[];
  purchased_items: unknown[];
  unpurchased_planned_items: unknown[];
  target_ymd: string;
  server_today_ymd: string | null;
  next_day_unlocked: boolean;
  rebuild_recommended: boolean;
}

/** Numbers are texts with a decimal point. */
type MealFields = {
  ymd: string;
  /** The day's index in its week. */
  day: string;
  meal_slot: string;
  meal_title: string;
  /** "1": the meals are a family's, and no personal ones may stand in for them. */
  require_snapshot: '0' | '1';
  meal_target_kcal: string;
  day_target_kcal?: string;
  day_target_protein?: string;
  day_target_fat?: string;
  day_target_carbs?: string;
} & Record<keyof Macros, string>;

type StructuredFields = {
  day_meals_snapshot: DayMealSnapshot[];
  remaining_rebalance_contract: JsonRecord | null;
  remaining_rebalance_context: Partial<Record<keyof RemainingRebalanceApplyContext, unknown>> | null;
  remaining_day_hint: RemainingDayHint;
  items_snapshot: JsonRecord[];
};

export type HandedMeal = MealFields & StructuredFields;

/** The stored copy is disposable: the route carries every field as well. */
export type AutoPlanSnapshot = HandedMeal & { version: typeof AUTO_PLAN_SNAPSHOT_VERSION; stored_at: number };

/** Of "/plan/auto-plan". The structured fields are JSON texts; an opener sends as many fields as it has. */
export type AutoPlanRouteParams = Partial<
  MealFields & Record<keyof StructuredFields | 'snapshot_key', string>
>;

interface AutoPlanHandOff {
  key: string;
  snapshot: AutoPlanSnapshot;
  params: AutoPlanRouteParams;
}

export function createHandOff(
  scope: 'personal' | 'family' | 'family-next-day',
  meal: HandedMeal,
  nowMs: number,
): AutoPlanHandOff {
  const key = [scope, meal.ymd || 'day', meal.day, meal.meal_slot || 'meal', nowMs].join(':');
  const { ymd, day, meal_slot, meal_title, ...rest } = meal;
  const texts = Object.entries(rest).map(([name, value]) => [
    name,
    typeof value === 'string' ? value : JSON.stringify(value),
  ]);
  return {
    key,
    snapshot: { version: AUTO_PLAN_SNAPSHOT_VERSION, stored_at: nowMs, ...meal },
    params: { ymd, day, meal_slot, meal_title, snapshot_key: key, ...Object.fromEntries(texts) },
  };
}

/** Calories as a whole number, the others to one decimal. */
export function macroTexts({ kcal, protein, fat, carbs }: Macros): Record<keyof Macros, string> {
  const tenths = (grams: number) => String(Math.round(grams * 10) / 10);
  return { kcal: String(Math.round(kcal)), protein: tenths(protein), fat: tenths(fat), carbs: tenths(carbs) };
}
