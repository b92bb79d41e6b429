import { recordOrQuotedError } from '../api/answer';
import { memberRequest } from '../api/memberRequest';
import { clock } from '../clock';
import type { JsonRecord } from '../read';

/** Today's evening card as the service sent it: the type only names the fields. */
export type DayReviewState = JsonRecord & {
  unlocked?: unknown;
  /** Null, or the saved review with its `answers`. */
  existing_review?: unknown;
};

/** `moment` has the service judge by another time than its own; it is for trying the evening out by day. */
export async function getTodayDayReview(
  userId: string,
  moment?: { now_iso: string; timezone_name: string },
): Promise<DayReviewState> {
  const response = await memberRequest('/day-reviews/today', {
    userId,
    query: { t: clock.now(), ...moment },
  });
  return recordOrQuotedError('day review', response);
}
