/*
 * Judges the answers of an evening review: each required key is read as a mark from 1 to 5, and
 * the review is complete when every one of them has such a mark.
 */
import { readLenientNumber, readRecord } from '../read';

export const DAY_REVIEW_REQUIRED_ANSWER_KEYS = [
  'sleep_1_5',
  'mood_1_5',
  'energy_1_5',
  'hunger_1_5',
  'nutrition_logged_1_5',
  'day_control_1_5',
] as const;

export type EveningScaleKey = (typeof DAY_REVIEW_REQUIRED_ANSWER_KEYS)[number];

/** Null for an answer that is missing or out of bounds. */
export function eveningScaleValue(answer: unknown): number | null {
  // An answer that can't be read becomes 0, which lies below the scale and so gives null, just as
  // a 6 does.
  const mark = readLenientNumber(answer) ?? 0;
  return mark >= 1 && mark <= 5 ? mark : null;
}

/** 0 to 6. */
export function eveningAnswerCount(answers: unknown): number {
  const given = readRecord(answers);
  // Only the listed keys are looked up, so further answers in the record never raise the count.
  return DAY_REVIEW_REQUIRED_ANSWER_KEYS.filter((key) => eveningScaleValue(given[key]) !== null).length;
}

export function hasCompleteDayReviewAnswers(answers: unknown): boolean {
  return eveningAnswerCount(answers) === DAY_REVIEW_REQUIRED_ANSWER_KEYS.length;
}
