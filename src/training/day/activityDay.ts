/** Everything that the day's screen shows, worked out from its address and the held plan. */
import { type Address, addressDay, addressId, addressJson, addressWholeNumber } from '@/lib/addressValues';
import { firstYmd, planDayIndex, planDayYmd, todayGetWeek } from '@/lib/plan/planDay';
import { type ActivityDayRouteParams, LAST_WEEK_INDEX } from '@/lib/plan/planRouteParams';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import {
  isRecord,
  type JsonRecord,
  readLenientNumber,
  readPath,
  readRecord,
  readRecords,
  readWholeNumber,
  valuesAt,
} from '@/lib/read';
import type { PlanOwner } from '../insightsClient';
import {
  activityPlanExerciseResults,
  findActivityExerciseResult,
  indexActivityExerciseResults,
} from '../sets/exerciseResults';
import { field, firstSet } from '../workout/fields';
import { collectWorkoutItems, exerciseSetKey, type WorkoutItem } from '../workout/items';

export const LAST_DAY_INDEX = 6;

export type DayRoute = ReturnType<typeof readDayRoute>;
export type ActivityDay = NonNullable<ReturnType<typeof activityDayOf>>;

export interface ActivityEntry {
  item: WorkoutItem;
  index: number;
  key: string;
  /** As the plan has it. */
  result: JsonRecord | undefined;
}

export function readDayRoute(address: Address<ActivityDayRouteParams>) {
  return {
    userId: addressId(address.user_id),
    ymd: addressDay(address.ymd) ?? '',
    dayIndex: addressWholeNumber(address.day, LAST_DAY_INDEX),
    weekKey: addressDay(address.week_key) ?? '',
    weekIndex: addressWholeNumber(address.week_index, LAST_WEEK_INDEX) ?? 0,
    day: routeDayFromPayload(addressJson(address.day_payload)),
  };
}

const routeDayFromPayload = (payload: unknown) =>
  isRecord(payload) && isRecord(payload.workout) ? payload : null;

const weekKeyOf = (plan: PlanPayload | null) => firstYmd(plan?.week_key, plan?.week_start_ymd);

const dayIndexOf = (day: JsonRecord) => planDayIndex(day) ?? readLenientNumber(day.index);

/** By date, else by index, but not in another week: there the index means another workout. */
export function findPlanDay(route: DayRoute, plan: PlanPayload | null): JsonRecord | undefined {
  const days = [todayGetWeek(plan), readRecords(plan?.days), todayGetWeek(plan?.plan)].find(
    (list) => list.length > 0,
  );
  const mayBeSameWeek = !route.weekKey || [route.weekKey, ''].includes(weekKeyOf(plan));
  return (
    days?.find((day) => route.ymd !== '' && planDayYmd(day) === route.ymd) ??
    days?.find((day) => mayBeSameWeek && route.dayIndex !== null && dayIndexOf(day) === route.dayIndex)
  );
}

export function activityDayOf(route: DayRoute, heldPlan: PlanPayload | null) {
  const planDay = findPlanDay(route, heldPlan);
  const day = planDay ?? route.day;
  if (!day) return null;
  // A plan without this day knows nothing of its results, substitutions and revision.
  const plan = planDay ? heldPlan : null;

  const workout = readRecord(day.workout);
  const items = collectWorkoutItems(workout);
  const dayIndex = readWholeNumber(day.day_index) ?? route.dayIndex;
  const weekIndex = route.weekIndex || (readWholeNumber(plan?.week_index) ?? 0);
  const results = indexActivityExerciseResults(activityPlanExerciseResults(plan, day, dayIndex ?? 0));
  const entries = items.map((item, index): ActivityEntry => ({
    item,
    index,
    key: exerciseSetKey(item, items.slice(0, index)),
    result: findActivityExerciseResult(results, item, index),
  }));

  return {
    userId: route.userId,
    ymd: route.ymd || planDayYmd(day),
    weekKey: route.weekKey || weekKeyOf(plan),
    weekIndex,
    dayIndex,
    planRevisionId: planRevisionOf(day, plan),
    fields: day,
    workout,
    items,
    entries,
    skippedPatches: skippedPatchesOf(plan, dayIndex),
    owner: planOwnerOf(heldPlan, route.userId, weekIndex),
  };
}

const firstAt = (value: unknown, ...paths: string[]) => firstSet(...valuesAt(value, paths));

const planRevisionOf = (day: JsonRecord, plan: PlanPayload | null) =>
  firstAt(day, 'plan_revision_id', 'raw.plan_revision_id') ||
  firstAt(plan, 'plan_revision_id', 'active_plan_revision_id', 'planner_meta.plan_revision_id') ||
  null;

function planOwnerOf(plan: PlanPayload | null, userId: string, weekIndex: number): PlanOwner {
  return {
    goal: firstAt(plan, 'goal', 'active_goal'),
    equipment: firstAt(plan, 'training_context.equipment', 'profile.equipment'),
    experience: firstAt(plan, 'training_context.experience', 'profile.experience'),
    user_id: userId,
    week_index: weekIndex,
    planner: firstAt(plan, 'planner_meta.planner') || 'v2',
    weight_kg: firstAt(plan, 'weight_kg', 'profile.weight_kg'),
    days_per_week: firstAt(plan, 'training_context.days_per_week', 'days_per_week'),
  };
}

function skippedPatchesOf(plan: PlanPayload | null, dayIndex: number | null) {
  return readRecords(readPath(plan, 'training_plan_patches.skipped'))
    .filter((patch) => dayIndex !== null && readLenientNumber(patch.day_index) === dayIndex)
    .map((patch) => ({
      id: field(patch, 'patch_id'),
      reason: skippedPatchReasonText(field(patch, 'reason')),
    }))
    .filter(({ id }) => id);
}

const SKIP_REASONS = new Map([
  ['expected_exercise_mismatch', 'План уже изменился: исходное упражнение не совпало.'],
  ['exercise_index_not_found', 'Упражнение больше не найдено в этом месте плана.'],
  ['workout_missing', 'В этом дне нет тренировки для этой замены.'],
  ['day_index_out_of_range', 'День замены не найден в текущей неделе.'],
  ['workout_items_missing', 'В тренировке нет списка упражнений для замены.'],
  ['', 'Замена не применилась к текущему плану.'],
]);

const skippedPatchReasonText = (code: string) => SKIP_REASONS.get(code) ?? `Причина: ${code}`;
