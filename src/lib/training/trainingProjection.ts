/** The training part of a plan, taken from a fresh answer without touching the meals that other screens edit. */
import { firstYmd } from '../plan/planDay';
import { isPresent, isRecord, type JsonRecord, readLenientNumber, readList, readRecord } from '../read';

const isOneOf = (keys: string[]) => (key: string) => keys.includes(key) || /^(strength|training)_/.test(key);

const isPlanTrainingKey = isOneOf([
  'can_complete_today',
  'days_until_start',
  'plan_phase',
  'plan_start_ymd',
  'plan_today_day_index',
  'server_today_ymd',
  'week_index',
  'week_start_ymd',
]);

const isDayTrainingKey = isOneOf([
  'activity_note',
  'exercise_results',
  'future_training_unavailable',
  'scheduled_next_week',
  'workout',
  'workout_status',
]);

/** Shares every value that it doesn't replace with `base`, and changes neither plan. */
export function mergeTrainingProjection<Base>(base: Base, fresh: unknown): Base | JsonRecord {
  if (!isRecord(base) || !isRecord(fresh)) return base;
  const merged = { ...base, ...pick(fresh, isPlanTrainingKey) };
  const [baseDays, freshDays] = [planDays(base), planDays(fresh)];
  if (baseDays.length === 0 || freshDays.length === 0) return merged;

  const byIdentity = new Map(freshDays.map((day) => [dayIdentity(day), day]));
  byIdentity.delete('');
  const days = baseDays.map((day, at) =>
    mergeTrainingDay(day, byIdentity.get(dayIdentity(day)) ?? freshDays[at]),
  );
  return replacePlanDays(merged, days);
}

export function preservesNonTrainingProjection(base: unknown, merged: unknown): boolean {
  if (!isRecord(base) || !isRecord(merged)) return false;
  const [baseDays, mergedDays] = [planDays(base), planDays(merged)];
  return (
    keepsAllBut(base, merged, (key) => key === 'week_plan' || key === 'week' || isPlanTrainingKey(key)) &&
    baseDays.length === mergedDays.length &&
    baseDays.every((day, at) => keepsAllBut(day, mergedDays[at], isDayTrainingKey))
  );
}

/** Only when both plans say which week they are. Merged, they would have one's meals and the other's workouts. */
export function areDifferentWeeks(one: JsonRecord, other: JsonRecord): boolean {
  const fields = ['week_index', 'week_start_ymd'];
  return (
    fields.every((field) => isPresent(one[field]) && isPresent(other[field])) &&
    fields.some((field) => firstYmd(one[field]) !== firstYmd(other[field]))
  );
}

const pick = (record: JsonRecord, isWanted: (key: string) => boolean) =>
  Object.fromEntries(Object.entries(record).filter(([key]) => isWanted(key)));

function keepsAllBut(base: unknown, merged: unknown, mayChange: (key: string) => boolean): boolean {
  if (!isRecord(base) || !isRecord(merged)) return base === merged;
  return Object.keys(base).every((key) => mayChange(key) || Object.is(base[key], merged[key]));
}

function mergeTrainingDay(day: unknown, fresh: unknown): unknown {
  return isRecord(day) && isRecord(fresh) ? { ...day, ...pick(fresh, isDayTrainingKey) } : day;
}

function dayIdentity(day: unknown): string {
  const fields = readRecord(day);
  const ymd = firstYmd(fields.ymd, fields.date);
  const index = readLenientNumber(fields.day_index ?? fields.day);
  if (ymd) return `ymd:${ymd}`;
  return index === null ? '' : `day:${Math.floor(index)}`;
}

const dayHolderOf = (plan: JsonRecord) =>
  Array.isArray(readRecord(plan.week_plan).days) ? 'week_plan' : 'week';

function planDays(plan: JsonRecord): unknown[] {
  return Array.isArray(plan.week_plan) ? plan.week_plan : readList(readRecord(plan[dayHolderOf(plan)]).days);
}

function replacePlanDays(plan: JsonRecord, days: unknown[]): JsonRecord {
  if (Array.isArray(plan.week_plan)) return { ...plan, week_plan: days };
  const holder = dayHolderOf(plan);
  return { ...plan, [holder]: { ...readRecord(plan[holder]), days } };
}
