/*
 * Builds the body of a weekly report, posts it, and checks from the reply whether the chosen
 * training days took hold. weeklyCheckinRecord joins the covered week, the parsed measurements and
 * the photo references with the day's context from the progress state. The training-day fields are
 * there only if the member chose some days, and confirmsTrainingDays later reads them back from
 * the same record, so it must be given the record that was posted.
 */
import { pathSegment } from '@/lib/api/pathSegment';
import { requestJson } from '@/lib/api/requestJson';
import type { LocalDay } from '@/lib/localDay';
import { type JsonRecord, readList, readRecord } from '@/lib/read';
import type { PhotoReferences } from '../photos/photoAnalysis';
import type { ProgressState } from '../progressState';
import type { BodyField } from '../records/bodyFields';
import type { CoveredWeek } from './weeklyCheckin';

interface ReportedWeek {
  week: CoveredWeek;
  body: Record<BodyField, number>;
  photos: PhotoReferences | null;
  /**
   * The day of sending, which may be later than the end of the covered week.
   */
  todayYmd: LocalDay;
}

/** The service expects self-ratings and steps in every record. The form doesn't ask for them. */
const UNASKED = {
  sleep_1_5: 4,
  adherence_1_5: 4,
  hunger_1_5: 2,
  mood_1_5: 4,
  energy_1_5: 4,
  steps: 9000,
  workout_quality: null,
};

/**
 * The record is dated by the week's end, not by the day of sending: a debt for the week to
 * 2025-04-06, sent on 2025-04-07, has the former as date and plan_ymd and the latter only as
 * submitted_at_ymd. Empty texts are turned into null by ||, while ?? keeps a step target of 0.
 */
export function weeklyCheckinRecord(
  { goal, dailyCheckinContext: context, chosenTrainingDays }: ProgressState,
  { week, body, photos, todayYmd }: ReportedWeek,
) {
  return {
    date: week.weekEndYmd,
    kind: 'weekly',
    goal: goal || null,
    source: 'progress_weekly_flow',
    submitted_at_ymd: todayYmd,
    weekly_target_source: week.kind,
    covered_week_index: week.weekIndex,
    covered_week_start_ymd: week.weekStartYmd,
    covered_week_end_ymd: week.weekEndYmd,
    ...body,
    photo_run_id: photos?.runId || null,
    photo_date: photos?.date || null,
    photo_front_url: photos?.frontUrl || null,
    photo_side_url: photos?.sideUrl || null,
    ...UNASKED,
    checkin_context_version: context?.version ?? null,
    plan_ymd: week.weekEndYmd,
    plan_week_index: week.weekIndex,
    plan_day_index: 6,
    training_mode: context?.training_mode || null,
    training_planned: context?.has_planned_training ?? false,
    training_completed: null,
    planned_workout_kind: context?.workout.kind || null,
    planned_workout_title: context?.workout.title || null,
    walking_target_steps: context?.walking.target_steps ?? null,
    strength_separate: context?.strength_separate ?? false,
    notes: null,
    ...buildNextTrainingSchedulePayloadPatch(chosenTrainingDays),
  };
}

/**
 * Taken from the builder, so the training-day fields are optional here too.
 */
type WeeklyCheckinRecord = ReturnType<typeof weeklyCheckinRecord>;

/** Nothing unless the member has chosen: the plan then keeps its days. */
export function buildNextTrainingSchedulePayloadPatch(chosen: readonly number[] | null) {
  // An empty choice counts as none. All seven days leave the pick to the service as 'automatic',
  // while three days, say, are sent as 'set_days'.
  if (!chosen?.length) return {};
  return {
    next_training_schedule_action: chosen.length === 7 ? 'automatic' : 'set_days',
    next_training_days_pref: chosen,
  };
}

/** Stores the report; the reply says what it has changed in the plan. A repeat replaces the week's earlier one. */
export const postWeeklyCheckin = (userId: string, body: WeeklyCheckinRecord): Promise<JsonRecord> =>
  requestJson(`/progress/${pathSegment(userId)}/checkin`, {
    userId,
    body,
    refusal: ({ status }) => `checkin HTTP ${status}`,
  });

/** Whether the next week will really follow the chosen days, if there were any. */
export function confirmsTrainingDays(reply: JsonRecord, record: WeeklyCheckinRecord): boolean {
  // A record without chosen days has nothing to confirm. Otherwise the reply must say ok, name the
  // week after the covered one (5 for a report on week 4), and list the same days. The confirmed
  // days are sorted but the sent ones are compared as they stand, so the choice has to be in
  // ascending order. A missing week becomes NaN, which equals nothing.
  const { next_training_days_pref: sent } = record;
  if (!sent) return true;
  const sync = readRecord(reply.training_days_pref_sync);
  const confirmed = readList(sync.training_days_pref)
    .map(Number)
    .filter((day) => day >= 0 && day <= 6)
    .sort();
  return (
    sync.ok === true &&
    Number(sync.target_week_index ?? NaN) === record.covered_week_index + 1 &&
    String(confirmed) === String(sent)
  );
}
