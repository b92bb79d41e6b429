import { readText } from '@/lib/read';
import { record } from './shape';

/** What the member has said of a reading. Accuracy, tone and depth are kept side by side. */
export type ReviewFeedback = ReturnType<typeof readReviewFeedback>;

export const readReviewFeedback = record({
  /** The latest choice, whatever it was about. */
  last_value: readText,
  value: readText,
  accuracy: readText,
  reason_code: readText,
  reason_label: readText,
  tone: readText,
  depth: readText,
});
