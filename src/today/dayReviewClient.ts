import { quoted } from '@/lib/api/apiError';
import { requestJson } from '@/lib/api/requestJson';
import { clock } from '@/lib/clock';
import type { JsonRecord } from '@/lib/read';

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
  const query = { t: clock.now(), ...moment };
  return requestJson('/day-reviews/today', { userId, query, refusal: quoted('day review') });
}
