import type { Answer } from '../api/readAnswer';
import { requestJson, type JsonRequest } from '../api/requestJson';
import { isRecord, type JsonRecord, readLenientNumber, readRecords, readText } from '../read';
import { normalizeStrengthGoal } from './strengthGoal';

export interface CheckinSet {
  set_number: number;
  planned_weight_kg: number | null;
  planned_extra_weight_kg: number | null;
  planned_reps: number | null;
  actual_weight_kg?: number | null;
  actual_extra_weight_kg?: number | null;
  actual_reps?: number | null;
}

/** The result of one strength day. The service keeps one a day, so sending it again is harmless. */
export interface StrengthCheckin {
  day_ymd: string;
  week_index: number | null;
  day_index: number | null;
  exercise_id: string;
  exercise_title: string | null;
  day_type: string | null;
  day_type_label: string | null;
  body_weight_kg: number | null;
  /** Null where the record doesn't say: the journal shows no training then, yet a test's result counts. */
  done: boolean | null;
  reserve_reps: string | null;
  note: string | null;
  sets: CheckinSet[];
}

export interface CheckinReport extends StrengthCheckin {
  user_id: string;
  plan_start_ymd: string | null;
  completion_status: string;
  completion_title: string;
  completion_ratio: number;
  planned_total_reps: number;
  actual_total_reps: number;
}

const PAGE_SIZE = 50;
const SAVE_TIMEOUT_MS = 20_000;

/** The service's own words, else the label and the status. */
export const reasonOr = (label: string) => (answer: Answer) => answer.reason || `${label} ${answer.status}`;

export async function postStrengthCheckin(report: CheckinReport) {
  const reply = await requestJson('/strength/checkin', {
    userId: report.user_id,
    body: report,
    timeoutMs: SAVE_TIMEOUT_MS,
    refusal: reasonOr('STRENGTH_CHECKIN'),
  });
  const goal = reply.goal_progress ?? reply.goal_achievement;
  return {
    checkin: isRecord(reply.strength_checkin) ? readCheckin(reply.strength_checkin) : null,
    goal: isRecord(goal) ? normalizeStrengthGoal(goal) : null,
  };
}

export interface CheckinPage {
  /** Newest first, of all exercises. */
  items: StrengthCheckin[];
  /** Asks for the page after this one; null at the end. */
  nextBefore: string | null;
}

export async function listStrengthCheckins(
  userId: string,
  before?: string,
  signal?: JsonRequest['signal'],
): Promise<CheckinPage> {
  const { items, next_before } = await requestJson('/strength/checkins', {
    userId,
    signal,
    query: { user_id: userId, limit: PAGE_SIZE, history: true, before },
    refusal: reasonOr('STRENGTH_CHECKINS'),
  });
  return readCheckinPage(items, next_before);
}

export const readCheckinPage = (items: unknown, nextBefore: unknown): CheckinPage => ({
  items: readRecords(items).map(readCheckin),
  nextBefore: readText(nextBefore) || null,
});

/** A report as the device has kept it. */
export function readCheckinReport(record: JsonRecord): CheckinReport {
  const figure = (name: string) => readLenientNumber(record[name]) ?? 0;
  return {
    ...readCheckin(record),
    user_id: readText(record.user_id),
    plan_start_ymd: readText(record.plan_start_ymd) || null,
    completion_status: readText(record.completion_status),
    completion_title: readText(record.completion_title),
    completion_ratio: figure('completion_ratio'),
    planned_total_reps: figure('planned_total_reps'),
    actual_total_reps: figure('actual_total_reps'),
  };
}

function readCheckin(record: JsonRecord): StrengthCheckin {
  const text = (name: string) => readText(record[name]) || null;
  return {
    day_ymd: readText(record.day_ymd).slice(0, 10),
    week_index: readLenientNumber(record.week_index),
    day_index: readLenientNumber(record.day_index),
    exercise_id: readText(record.exercise_id),
    exercise_title: text('exercise_title'),
    day_type: text('day_type'),
    day_type_label: text('day_type_label'),
    body_weight_kg: readLenientNumber(record.body_weight_kg),
    done: typeof record.done === 'boolean' ? record.done : null,
    // The text "0" is an answer; the number stands for none.
    reserve_reps: record.reserve_reps === 0 ? null : text('reserve_reps'),
    note: text('note'),
    sets: readRecords(record.sets).map((set, at) => ({
      set_number: readLenientNumber(set.set_number) || at + 1,
      planned_weight_kg: readLenientNumber(set.planned_weight_kg),
      planned_extra_weight_kg: readLenientNumber(set.planned_extra_weight_kg),
      planned_reps: readLenientNumber(set.planned_reps),
      actual_weight_kg: readLenientNumber(set.actual_weight_kg),
      actual_extra_weight_kg: readLenientNumber(set.actual_extra_weight_kg),
      actual_reps: readLenientNumber(set.actual_reps),
    })),
  };
}
