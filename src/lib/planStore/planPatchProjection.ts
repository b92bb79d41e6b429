/*
 * Lays changes that the service has prepared over a plan, without needing a whole new one. Each
 * patch is checked for its shape, week, day and meal before anything is built, and one that fails
 * a check hands its input on unchanged. A meal that is patched gets new items, marks and totals,
 * and only then are its day's totals formed, since they may depend on the meal's. Totals sent by
 * the service take precedence over sums made here.
 */
import {
  INVENTORY_REBUILD_PATCH_KIND,
  REBALANCE_PATCH_KIND,
  REPLACE_MEAL_ITEMS,
  type PlanTotals,
} from '../planMeals/planMealPatch';
import { isPresent, isRecord, readList, readRecord, readText, type JsonRecord } from '../read';
import { planWeekKey, type PlanPayload } from './planPayload';

const APPLY_PATCH = 'apply_server_prepared_plan_patch';
/**
 * The length of a date such as 2026-03-09. Week keys are cut to it, so a time that follows does
 * not matter.
 */
const YMD_LENGTH = 10;

/**
 * What `isReplaceMealItemsPatch` has proved. The one-element tuple lets `explicitServerTotals`
 * read the first operation without another check.
 */
type ReplaceMealItemsPatch = JsonRecord & { operations: [JsonRecord]; materialized_items: JsonRecord[] };

/**
 * The plan with the patches laid over it, in order; those that do not fit are skipped. Only the path to a
 * changed meal is copied, and when nothing applied the result is the very plan that was given.
 */
export function projectPlanWithServerPreparedPatches<Plan extends PlanPayload | null | undefined>(
  plan: Plan,
  patches: readonly unknown[],
): Plan {
  // Each patch sees the result of those before it, so of two patches for one meal the later one's
  // items remain.
  return patches.reduce<Plan>(projectOnePatch, plan);
}

export function projectPlanWithMutationOperations<Plan extends PlanPayload | null | undefined>(
  plan: Plan,
  operations: readonly { op: string; patch?: unknown }[],
): Plan {
  const patches = operations.filter(({ op }) => op === APPLY_PATCH).map(({ patch }) => patch);
  return projectPlanWithServerPreparedPatches(plan, patches);
}

function projectOnePatch<Plan>(plan: Plan, patch: unknown): Plan {
  if (!isRecord(plan) || !isReplaceMealItemsPatch(patch) || namesAnotherWeek(patch, plan)) return plan;

  const dayIndex = patchIndex(patch, 'day_index');
  const mealIndex = patchIndex(patch, 'meal_index');
  // Compared with undefined because 0 is a valid index.
  if (dayIndex === undefined || mealIndex === undefined) return plan;

  const days = readList(plan.week_plan);
  const day = readRecord(days[dayIndex]);
  const heldMeals = readList(day.meals);
  const meal = heldMeals[mealIndex];
  // An index past the end of either list ends here too: a missing day reads as a record without
  // meals, so its meal is undefined.
  if (!isRecord(meal)) return plan;

  const meals = replaceAt(heldMeals, mealIndex, patchedMeal(meal, patch));
  // Summed over the new list; `heldMeals` still has the meal's old totals.
  const totals = explicitServerTotals(patch, 'day_totals') ?? sumMealTotals(meals);
  return { ...plan, week_plan: replaceAt(days, dayIndex, { ...day, meals, totals }) };
}

/**
 * A single item that is no record rejects the whole patch. Dropping just that item would leave a
 * meal with food missing from its list and its totals.
 */
function isReplaceMealItemsPatch(patch: unknown): patch is ReplaceMealItemsPatch {
  if (!isRecord(patch) || !readText(patch.patch_id) || !readText(patch.patch_kind)) return false;
  const operations = readList(patch.operations);
  const items = readList(patch.materialized_items);
  return (
    operations.length === 1 &&
    readText(readRecord(operations[0]).op) === REPLACE_MEAL_ITEMS &&
    items.length > 0 &&
    items.every(isRecord)
  );
}

/**
 * The patch's own index comes before the target's. Text is not converted: '1' is passed over, and
 * the result is undefined if the target has no usable number either.
 */
function patchIndex(patch: JsonRecord, field: 'day_index' | 'meal_index'): number | undefined {
  return [patch[field], readRecord(patch.target)[field]].find(
    (index): index is number => typeof index === 'number' && Number.isSafeInteger(index) && index >= 0,
  );
}

function patchWeekKey(patch: JsonRecord): string {
  return readText(patch.week_key || readRecord(patch.target).week_key || '');
}

/**
 * A key missing on either side is no contradiction, so such a patch may still apply.
 */
function namesAnotherWeek(patch: JsonRecord, plan: PlanPayload): boolean {
  const patchWeek = patchWeekKey(patch).slice(0, YMD_LENGTH);
  const planWeek = planWeekKey(plan).slice(0, YMD_LENGTH);
  return patchWeek !== '' && planWeek !== '' && patchWeek !== planWeek;
}

function patchedMeal(meal: JsonRecord, patch: ReplaceMealItemsPatch): JsonRecord {
  const id = readText(patch.patch_id);
  const kind = readText(patch.patch_kind);
  const recipe = recipeFields(patch);
  const items = patch.materialized_items.map((item) => withPatchItemMarkers(item, patch));

  // The old meal is spread first, so marks that this patch does not set survive, such as an
  // earlier patch's recipe. The items are cloned once for each list, so the two share no nested
  // objects with each other or with the patch.
  return {
    ...meal,
    items: cloneJsonValue(items),
    items_full: cloneJsonValue(items),
    nutrition_plan_patch_applied: true,
    nutrition_plan_patch_id: id,
    nutrition_plan_patch_kind: kind,
    totals: explicitServerTotals(patch, 'meal_totals') ?? sumMaterializedItemTotals(items),
    ...(recipe && { recipe_patch_applied: true, recipe_patch_id: id, recipe_patch_kind: kind, ...recipe }),
    ...(kind === REBALANCE_PATCH_KIND && {
      portion_rebalance_patch_applied: true,
      portion_rebalance_patch_id: id,
    }),
    ...(kind === INVENTORY_REBUILD_PATCH_KIND && {
      inventory_rebuild_patch_applied: true,
      inventory_rebuild_patch_id: id,
    }),
  };
}

function withPatchItemMarkers(item: JsonRecord, patch: JsonRecord): JsonRecord {
  const id = readText(patch.patch_id);
  const kind = readText(patch.patch_kind);
  const recipe = recipeFields(patch);

  return {
    ...item,
    nutrition_plan_patch_id: id,
    nutrition_plan_patch_kind: kind,
    ...(recipe && { recipe_patch_id: id, ...recipe }),
    ...(kind === REBALANCE_PATCH_KIND && {
      portion_rebalance_patch_id: id,
      portion_rebalance_adjusted: true,
    }),
    ...(kind === INVENTORY_REBUILD_PATCH_KIND &&
      isPresent(patch.created_at) && { inventory_rebuild_patch_created_at: patch.created_at }),
  };
}

/**
 * Null rather than an empty record, so that without a recipe id the callers add none of the recipe
 * marks. A missing title is left out and does not overwrite one that is already there.
 */
function recipeFields({ recipe_id, recipe_title }: JsonRecord): JsonRecord | null {
  return readText(recipe_id) ? { recipe_id, ...(isPresent(recipe_title) && { recipe_title }) } : null;
}

/**
 * The operation is consulted only when the patch's own field is null or undefined. Null as the
 * result makes the caller sum the totals itself.
 */
function explicitServerTotals(patch: ReplaceMealItemsPatch, field: 'meal_totals' | 'day_totals'): unknown {
  const totals = patch[field] ?? patch.operations[0][field];
  return isRecord(totals) ? cloneJsonValue(totals) : null;
}

/**
 * `per100` holds values for 100 g, so 150 g at 200 kcal give 200 * 150 / 100 = 300 kcal.
 */
function sumMaterializedItemTotals(items: JsonRecord[]): PlanTotals {
  return sumTotals(
    items,
    ({ per100, grams }, key) => (amount(readRecord(per100)[key]) * amount(grams)) / 100,
  );
}

function sumMealTotals(meals: unknown[]): PlanTotals {
  return sumTotals(meals, (meal, key) => amount(readRecord(readRecord(meal).totals)[key]));
}

/**
 * Rounded once, after adding, so that the rounding of single parts does not pile up.
 */
function sumTotals<Part>(parts: Part[], share: (part: Part, key: keyof PlanTotals) => number): PlanTotals {
  const sum = (key: keyof PlanTotals) =>
    roundedNutrition(parts.reduce((total, part) => total + share(part, key), 0));
  return { kcal: sum('kcal'), p: sum('p'), f: sum('f'), c: sum('c') };
}

/**
 * Text such as '150' counts as its number. Whatever is not finite becomes 0, as a single NaN would
 * spoil the whole sum.
 */
function amount(value: unknown): number {
  const number = Number(value);
  return Number.isFinite(number) ? number : 0;
}

/**
 * Two decimals, halves upwards: 0.126 becomes 12.6, then 13.1, is cut to 13 and gives 0.13.
 */
function roundedNutrition(value: number): number {
  return Math.floor(value * 100 + 0.5) / 100;
}

function cloneJsonValue(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(cloneJsonValue);
  if (!isRecord(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, cloneJsonValue(field)]));
}

/**
 * A position outside the list would change nothing yet still give a new array, so the caller makes
 * sure beforehand that the meal exists.
 */
function replaceAt(list: unknown[], position: number, value: unknown): unknown[] {
  return list.map((held, index) => (index === position ? value : held));
}
