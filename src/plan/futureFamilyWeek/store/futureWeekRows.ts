/*
 * Turns the raw rows of a coming week into clean read-only days, or refuses the week as a whole.
 * The rows must first pass daysOfWeek, which checks count and dates, and then carry matching day
 * indexes. After that each one is copied through withoutContext, and the week's own fields are
 * written over the copy. The input rows are left unchanged.
 */
import { readCounter } from '@/lib/family/familyDependencyFence';
import { addDays, type LocalDay } from '@/lib/localDay';
import { isRecord, type JsonRecord, readList } from '@/lib/read';
import { DAYS_IN_WEEK, type FutureFamilyWeekIdentity } from './futureWeekIdentity';

export type FutureWeekRow = JsonRecord & { ymd: LocalDay };

/** On the week and on each of its days. */
export const FUTURE_WEEK_MARKS = { scheduled_next_week: true, future_family_week: true, readonly: true };

/** Logs, and whatever a screen would offer a change from. A week seen early is only to be read. */
const CONTEXT_KEYS = new Set([
  'actualNutritionLog',
  'actual_nutrition_log',
  'familyMutationContext',
  'family_mutation_context',
  'memberDayLog',
  'member_day_log',
  'mutationContext',
  'mutation_context',
  'nutritionLog',
  'nutritionStatusLog',
  'nutrition_log',
  'nutrition_status_log',
  'recipePatchContract',
  'recipePatchContracts',
  'recipe_patch_contract',
  'recipe_patch_contracts',
  'remainingDayPlanShadow',
  'remainingDayShadow',
  'remainingRebalanceApplyContext',
  'remaining_day_plan_shadow',
  'remaining_day_shadow',
  'remaining_rebalance_apply_context',
]);

/** A copy at every depth. */
export function withoutContext(record: JsonRecord): JsonRecord {
  // Keys are compared exactly as spelled, which is why both the camel and the snake form of a name
  // stand in the set.
  const kept = Object.entries(record).filter(([key]) => !CONTEXT_KEYS.has(key));
  return Object.fromEntries(kept.map(([key, value]) => [key, valueWithoutContext(value)]));
}

/**
 * Calls withoutContext for records and itself for lists, so a listed key inside a meal inside a
 * day is dropped too.
 */
function valueWithoutContext(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(valueWithoutContext);
  return isRecord(value) ? withoutContext(value) : value;
}

/** The rows, when they are the seven days from `weekStart` on, in order. */
export function daysOfWeek(rows: unknown, weekStart: LocalDay): FutureWeekRow[] | null {
  const entries = readList(rows);
  // For a week from 2025-03-10, row 3 must say 2025-03-13; a repeated or swapped day fails.
  const isItsDay = (row: unknown, index: number): row is FutureWeekRow =>
    isRecord(row) && row.ymd === addDays(weekStart, index);
  // The count is needed as well, since `every` holds for an empty list and for six right days.
  return entries.length === DAYS_IN_WEEK && entries.every(isItsDay) ? entries : null;
}

export function sanitizeFutureFamilyWeekRows(week: {
  rows: unknown;
  identity: FutureFamilyWeekIdentity;
}): FutureWeekRow[] | null {
  const { targetWeekStartYmd, targetWeekIndex } = week.identity;
  const days = daysOfWeek(week.rows, targetWeekStartYmd);
  // When `days` is null the optional call yields undefined, so this one test covers both a bad
  // list and a wrong index.
  if (!days?.every((day, index) => readCounter(day.day_index) === index)) return null;
  // The fields after the spread win over the row's own. A differing `week_index` in a row is
  // therefore overwritten, not refused.
  return days.map((day, index) => ({
    ...withoutContext(day),
    ymd: day.ymd,
    day_index: index,
    week_index: targetWeekIndex,
    week_start_ymd: targetWeekStartYmd,
    ...FUTURE_WEEK_MARKS,
  }));
}
