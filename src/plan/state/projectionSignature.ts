/** Texts that change when something visible in the plan does, so that other notices cause no drawing. */
import type { MutationOperation } from '@/lib/mutationOutbox/operation';
import { todayGetWeek } from '@/lib/plan/planDay';
import type { PlanStoreState } from '@/lib/planStore/planStoreState';
import { firstPresent, firstPresentAt, isRecord, readList, readText, valuesAt } from '@/lib/read';

/**
 * Their order is part of the signature. A missing field, or missing metadata, leaves an empty
 * place, so the other values do not shift.
 */
const METADATA_FIELDS = [
  'source',
  'snapshotId',
  'snapshotRevision',
  'dependencyRevision',
  'personalRevision',
  'minimumPersonalRevision',
  'weekKey',
  'etag',
] as const;

/**
 * Both conditions must hold: a plan edit of another scope, or a personal operation of another
 * kind, does not count.
 */
export function isPersonalPlanOutboxOperation({ kind, scope }: MutationOperation): boolean {
  return kind.startsWith('plan.') && scope.plan_scope === 'personal';
}

/**
 * `paintPlans` passes the plan's `base` as the payload and the queued edits as `operations`, then
 * skips drawing when the text equals the last one shown. The edits therefore count through their
 * own part of the text.
 */
export function personalPlanStoreProjectionSignature(
  { metadata }: PlanStoreState,
  payload: unknown,
  operations: MutationOperation[],
): string {
  return [
    'personal_plan_projection_v1',
    visiblePlanBaseSignature(payload),
    ...METADATA_FIELDS.map((field) => metadata?.[field]),
    personalPlanOutboxProjectionSignature(operations),
  ].join('||');
}

/**
 * Sorted, so the same operations in another order give the same text. A new status, error code or
 * `updated_at_ms` of one operation is enough to change it.
 */
function personalPlanOutboxProjectionSignature(operations: MutationOperation[]): string {
  return operations
    .filter(isPersonalPlanOutboxOperation)
    .map(
      ({ op_id, kind, status, semantic_key, updated_at_ms, accepted_revision, terminal_at_ms, last_error }) =>
        [
          op_id,
          kind,
          status,
          semantic_key,
          updated_at_ms,
          accepted_revision,
          terminal_at_ms,
          last_error?.code,
        ].join(':'),
    )
    .sort()
    .join('|');
}

/**
 * Anything but a record gives an empty text. A plan field that is not listed here can change in
 * the store without causing a drawing, so a newly shown one has to be added.
 */
function visiblePlanBaseSignature(plan: unknown): string {
  if (!isRecord(plan)) return '';
  const days = todayGetWeek(plan);
  const fields = [
    'visible_plan_v1',
    plan.user_id,
    firstFilled(plan, 'planner_key', 'planner', 'planner_meta.planner_key'),
    firstFilled(plan, 'view_key', 'planner_meta.view_key'),
    firstFilled(plan, 'week_key', 'week_start_ymd', 'plan_start_ymd'),
    firstPresent(plan, ['requested_week_index', 'week_index', 'auto_week_index']),
    firstPresentAt(plan, [
      'current_revision',
      'plan_revision',
      'personal_revision',
      'snapshot_revision',
      'revision',
      'planner_meta.revision',
    ]),
    plan.family_plan_revision,
    plan.inventory_revision,
    plan.member_day_log_revision,
    plan.member_projection_revision,
    firstFilled(plan, 'goal', 'active_goal', 'profile_goal', 'profile.goal'),
    plan.plan_phase,
    plan.server_today_ymd,
    plan.plan_today_day_index,
    days.length,
    days.map(daySignature).join('|'),
  ];
  return fields.map(planDisplaySignatureText).join('::');
}

/**
 * A day of 2026-03-11 whose only meal, in slot "lunch", has the food "rice" with grams "150" and
 * status "eaten" gives "2026-03-11:1:lunch/1/rice:150:eaten". Without a date the position in the
 * week stands in.
 */
function daySignature(day: unknown, position: number): string {
  const meals = visiblePlanMealsForSignature(day);
  const date = firstFilled(day, 'ymd', 'date', 'day_ymd', 'day_key') ?? position;
  return [planDisplaySignatureText(date), meals.length, meals.map(mealSignature).join(';')].join(':');
}

function mealSignature(meal: unknown, position: number): string {
  const items = visiblePlanMealItemsForSignature(meal);
  const slot = firstFilled(meal, 'slot', 'meal_slot', 'title') ?? position;
  return [planDisplaySignatureText(slot), items.length, items.map(itemSignature).join(',')].join('/');
}

/**
 * Items are not sorted, so swapping two different foods within a meal changes the signature, as
 * swapping meals or days does.
 */
function itemSignature(item: unknown, position: number): string {
  const fields = [
    firstFilled(item, 'food_id', 'item_id', 'recipe_id', 'id', 'title', 'name') ?? position,
    firstPresent(item, ['grams', 'amount_g', 'amount', 'serving_grams', 'total_grams']),
    firstFilled(item, 'status', 'pending_state'),
  ];
  return fields.map(planDisplaySignatureText).join(':');
}

const visiblePlanMealsForSignature = (day: unknown) =>
  firstList(day, 'meals', 'food_meals', 'meal_plan', 'nutrition_meals', 'food.meals');
const visiblePlanMealItemsForSignature = (meal: unknown) =>
  firstList(meal, 'items', 'foods', 'ingredients', 'dishes');

/**
 * Lists drop their empty entries: "a", "" and "b" become "a,b". Records go through
 * `JSON.stringify`, so the same content with its keys in another order counts as a change.
 */
function planDisplaySignatureText(value: unknown): string {
  if (Array.isArray(value)) return value.map(planDisplaySignatureText).filter(Boolean).join(',');
  return isRecord(value) ? JSON.stringify(value) : readText(value);
}

/**
 * Passes over 0 and empty text as well as absent values. Week indexes and amounts are therefore
 * read with `firstPresent` instead, as 0 means something there.
 */
function firstFilled(record: unknown, ...paths: string[]): unknown {
  return valuesAt(record, paths).find(Boolean);
}

/**
 * The first path that holds a list wins even if that list is empty: with `meals` as [] a filled
 * `food_meals` is not looked at.
 */
function firstList(record: unknown, ...paths: string[]): unknown[] {
  return readList(valuesAt(record, paths).find(Array.isArray));
}
