/*
 * Takes from a plan what the progress tab needs and checks it field by field. A fresh plan enters
 * through `progressPlanViewMeta`, which renames its fields and passes them to `readPlanMeta`; a
 * copy kept on the phone goes straight to `readPlanMeta`. Both therefore end in the same shape
 * under the same rules. Days that can't be read become null, flags count only when they are
 * exactly `true`, and a nested part that is no record becomes null as a whole.
 */
import { daysBetween, type LocalDay, readLocalDay } from '@/lib/localDay';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { isRecord, readLenientNumber, readList, readRecord, readText, readWholeNumber } from '@/lib/read';
import { nextPlannedStrengthTestYmd } from '../strengthTests';
import { type BodyResponseIndex, readBodyResponseIndex } from './weeklyDecision';

/** What the plan expects of today. */
interface DailyCheckinContext {
  ymd: LocalDay | null;
  /**
   * A number stays a number and a text stays a text, so compare it with that in mind.
   */
  version: number | string | null;
  training_mode: string;
  has_planned_training: boolean;
  workout: { kind: string; title: string };
  /**
   * Null is an unknown target; 0 is kept as a target of 0.
   */
  walking: { target_steps: number | null };
  strength_separate: boolean;
}

/** A week that a report is due for. */
interface WeeklyTarget {
  kind: string;
  week_index: number | null;
  week_start_ymd: LocalDay | null;
  week_end_ymd: LocalDay | null;
}

/** Where the plan stands between two weeks, and which report it waits for. */
export interface WeekTransition {
  week_end_ymd: LocalDay | null;
  /** 0 to 6. */
  plan_today_day_index: number | null;
  needs_weekly_checkin: boolean;
  missed_weekly_checkin: boolean;
  has_current_weekly_checkin: boolean;
  has_current_weekly_unlock: boolean;
  /**
   * Null when the plan names no such week, as with `weekly_debt`.
   */
  weekly_checkin_target: WeeklyTarget | null;
  weekly_debt: WeeklyTarget | null;
}

/** What the progress tab takes from a plan. */
export interface ProgressPlanMeta {
  bodyResponseIndex: BodyResponseIndex | null;
  dailyCheckinContext: DailyCheckinContext | null;
  weekTransition: WeekTransition | null;
  planStartYmd: LocalDay | null;
  serverTodayYmd: LocalDay | null;
  /** The plan's week that the service is in, from 0. */
  systemWeekIndex: number;
  /** Days of the plan's week, 0 to 6. Null when the plan says nothing of them; an empty list is an answer. */
  nextTrainingDaysPref: number[] | null;
  nextStrengthTestYmd: LocalDay | null;
}

/**
 * The training days need the `in` check: a plan without the key gives null, while one with an
 * empty list gives an empty list, and callers treat the two differently. The next strength test is
 * worked out here because it needs the whole plan, which the kept copy no longer has.
 */
export function progressPlanViewMeta(plan: PlanPayload): ProgressPlanMeta {
  return readPlanMeta({
    bodyResponseIndex: plan.body_response_index,
    dailyCheckinContext: plan.daily_checkin_context,
    weekTransition: plan.week_transition,
    planStartYmd: plan.plan_start_ymd,
    serverTodayYmd: plan.server_today_ymd,
    systemWeekIndex: plan.week_index,
    nextTrainingDaysPref: 'next_training_days_pref' in plan ? readList(plan.next_training_days_pref) : null,
    nextStrengthTestYmd: nextPlannedStrengthTestYmd(plan, readLocalDay(plan.server_today_ymd)),
  });
}

/** As kept on the phone. */
export function readPlanMeta(value: unknown): ProgressPlanMeta {
  // The names read here are those of the result, so a result that was stored and read again keeps
  // its values. Renaming a field would lose it from copies already kept.
  const meta = readRecord(value);
  const planStartYmd = readLocalDay(meta.planStartYmd);
  const serverTodayYmd = readLocalDay(meta.serverTodayYmd);
  // Serves only when no whole week number is given. From 2025-03-03 to 2025-03-17 is 14 days,
  // which makes week 2; day 13 is still week 1. A start after today would give a negative week and
  // is held at 0, and so is a plan without one of the two days.
  const days = planStartYmd && serverTodayYmd ? daysBetween(planStartYmd, serverTodayYmd) : 0;
  return {
    bodyResponseIndex: readBodyResponseIndex(meta.bodyResponseIndex),
    dailyCheckinContext: readDailyCheckinContext(meta.dailyCheckinContext),
    weekTransition: readWeekTransition(meta.weekTransition),
    planStartYmd,
    serverTodayYmd,
    systemWeekIndex: readWholeNumber(meta.systemWeekIndex) ?? Math.max(0, Math.floor(days / 7)),
    nextTrainingDaysPref: Array.isArray(meta.nextTrainingDaysPref)
      ? readTrainingDays(meta.nextTrainingDaysPref)
      : null,
    nextStrengthTestYmd: readLocalDay(meta.nextStrengthTestYmd),
  };
}

/**
 * Values that are no whole number or lie above 6 are dropped, so [5, 9, 1] gives [1, 5]. The plain
 * sort compares as text, which is the right order for the single digits 0 to 6. A repeated day
 * stays repeated.
 */
const readTrainingDays = (days: unknown[]) =>
  days
    .map(readWholeNumber)
    .filter((day): day is number => day !== null && day <= 6)
    .sort();

export function readDailyCheckinContext(value: unknown): DailyCheckinContext | null {
  if (!isRecord(value)) return null;
  // A missing workout reads as an empty record, so its kind and title are empty texts and callers
  // need no null check.
  const workout = readRecord(value.workout);
  // An empty version becomes null, but the number 0 is kept, because numbers skip the `||`.
  return {
    ymd: readLocalDay(value.ymd),
    version: typeof value.version === 'number' ? value.version : readText(value.version) || null,
    training_mode: readText(value.training_mode),
    has_planned_training: value.has_planned_training === true,
    workout: { kind: readText(workout.kind), title: readText(workout.title) },
    walking: { target_steps: readLenientNumber(readRecord(value.walking).target_steps) },
    strength_separate: value.strength_separate === true,
  };
}

/**
 * Null means that nothing is known of the transition. Once there is a record, a missing flag reads
 * as false.
 */
export function readWeekTransition(value: unknown): WeekTransition | null {
  if (!isRecord(value)) return null;
  return {
    week_end_ymd: readLocalDay(value.week_end_ymd),
    plan_today_day_index: readLenientNumber(value.plan_today_day_index),
    needs_weekly_checkin: value.needs_weekly_checkin === true,
    missed_weekly_checkin: value.missed_weekly_checkin === true,
    has_current_weekly_checkin: value.has_current_weekly_checkin === true,
    has_current_weekly_unlock: value.has_current_weekly_unlock === true,
    weekly_checkin_target: readWeeklyTarget(value.weekly_checkin_target),
    weekly_debt: readWeeklyTarget(value.weekly_debt),
  };
}

function readWeeklyTarget(value: unknown): WeeklyTarget | null {
  if (!isRecord(value)) return null;
  // Some targets name their week only by `date_ymd`, which then serves as the last day. The result
  // stores it as `week_end_ymd`, so a kept copy no longer needs the fallback.
  return {
    kind: readText(value.kind),
    week_index: readLenientNumber(value.week_index),
    week_start_ymd: readLocalDay(value.week_start_ymd),
    week_end_ymd: readLocalDay(value.week_end_ymd) ?? readLocalDay(value.date_ymd),
  };
}
