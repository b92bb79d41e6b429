import { readLenientNumber, readRecord } from '../read';

export const DAY_REVIEW_REQUIRED_ANSWER_KEYS = [
  'sleep_1_5',
  'mood_1_5',
  'energy_1_5',
  'hunger_1_5',
  'nutrition_logged_1_5',
  'day_control_1_5',
] as const;

export function hasCompleteDayReviewAnswers(answers: unknown): boolean {
  return DAY_REVIEW_REQUIRED_ANSWER_KEYS.every((key) => {
    const mark = readLenientNumber(readRecord(answers)[key]) ?? 0;
    return mark >= 1 && mark <= 5;
  });
}
