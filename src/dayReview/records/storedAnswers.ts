import {
  DAY_REVIEW_REQUIRED_ANSWER_KEYS,
  type EveningScaleKey,
  eveningScaleValue,
} from '@/lib/dayReview/dayReviewAnswers';
import { readLenientNumber, readRecord, readText } from '@/lib/read';
import { readReviewFeedback, type ReviewFeedback } from './reviewFeedback';
import { optional } from './shape';

/** 1 to 5 each; null is unanswered. */
export type EveningScales = Record<EveningScaleKey, number | null>;

export function readEveningScales(value: unknown): EveningScales {
  const answers = readRecord(value);
  return Object.fromEntries(
    DAY_REVIEW_REQUIRED_ANSWER_KEYS.map((key) => [key, eveningScaleValue(answers[key])]),
  ) as EveningScales;
}

/** An evening as the service keeps it, with the member's rating of its reading. */
export interface StoredAnswers extends EveningScales {
  /** What the member thinks shaped the day: a choice of this app, or one that only another version knows. */
  self_hypothesis: string;
  steps: number | null;
  target_steps: number | null;
  comment: string;
  review_feedback: ReviewFeedback | null;
}

export function readStoredAnswers(value: unknown): StoredAnswers {
  const { self_hypothesis, steps, target_steps, comment, review_feedback } = readRecord(value);
  return {
    ...readEveningScales(value),
    self_hypothesis: readText(self_hypothesis),
    steps: readStepCount(steps),
    target_steps: readStepCount(target_steps),
    comment: readText(comment),
    review_feedback: optional(readReviewFeedback)(review_feedback),
  };
}

function readStepCount(value: unknown): number | null {
  const steps = readLenientNumber(value);
  return steps !== null && steps >= 0 ? steps : null;
}
