/*
 * Decides whether and when a failed or incomplete load of the coming week is repeated. Refused
 * answers become errors with their own retry flag, which the check reads before status or text.
 */
import { MINUTE_MS, SECOND_MS } from '@/lib/clock';
import type { FutureFamilyWeekPublicSnapshot } from './store/futureWeekSnapshot';
import { firstText, readRecord, readText } from '@/lib/read';

export const FUTURE_FAMILY_WEEK_RETRY_DELAYS_MS = [
  2 * SECOND_MS,
  10 * SECOND_MS,
  30 * SECOND_MS,
  2 * MINUTE_MS,
  5 * MINUTE_MS,
];

/** The service may simply not have caught up yet. */
const PASSING_REFUSALS = ['response_dependency_fence_stale', 'response_viewer_strategy_revision_mismatch'];

/** Null once the retries are used up. */
export function futureFamilyWeekRetryDelayMs(attempt: number): number | null {
  // Attempts count from 0: attempt 0 waits 2 seconds, attempt 4 waits 5 minutes, and attempt 5
  // gives null.
  return FUTURE_FAMILY_WEEK_RETRY_DELAYS_MS[attempt] ?? null;
}

export function refusedAnswerError(reason: string): Error {
  return Object.assign(new Error(reason), { code: reason, retryable: PASSING_REFUSALS.includes(reason) });
}

export function futureFamilyWeekLoadIsRetryable(error: unknown): boolean {
  const { retryable, status, code, message, name, ...rest } = readRecord(error);
  const detail = readRecord(rest.detail);
  // The outer flag goes before the one in `detail`, and an explicit false is a verdict too.
  const verdict = [retryable, detail.retryable].find((flag) => typeof flag === 'boolean');
  if (verdict !== undefined) return verdict;
  if (typeof status === 'number') return status === 503;
  // Reached only without a numeric status. An abort is retried only if the first text found speaks
  // of a timeout; other errors are retried anyway.
  return /timeout/i.test(firstText(code, detail.code, message, error)) || name !== 'AbortError';
}

/** After a weekly check-in the service needs a while to adapt the next week, and is asked until it has. */
export function futureFamilyAdaptiveRefreshPending(week: {
  adaptiveExpected: boolean;
  snapshot: Pick<FutureFamilyWeekPublicSnapshot, 'displayMode' | 'strategySegments'> | null;
  expectedViewerPlanRevisionId?: string;
}): boolean {
  if (!week.adaptiveExpected) return false;
  if (week.snapshot?.displayMode !== 'adaptive') return true;
  const expected = readText(week.expectedViewerPlanRevisionId);
  const revisions = week.snapshot.strategySegments.map((segment) => segment.viewerPlanRevisionId);
  // With no expected revision an adaptive week is enough; otherwise at least one segment must
  // carry it.
  return expected !== '' && !revisions.includes(expected);
}
