/*
 * Checks which sign of a failed load decides about a retry: an explicit flag beats the status, the
 * status beats the wording, and an abort is final unless it mentions a timeout.
 */
import { futureFamilyWeekLoadIsRetryable, refusedAnswerError } from './retryPolicy';

test.each<[unknown, boolean]>([
  [{ status: 503 }, true],
  [{ status: 503, detail: { retryable: false } }, false],
  [{ status: 409, detail: { retryable: true } }, true],
  [{ status: 500, code: 'upstream_timeout' }, false],
  [{ name: 'AbortError' }, false],
  [{ name: 'AbortError', code: 'family_future_snapshot_timeout' }, true],
  [new TypeError('Network request failed'), true],
  [refusedAnswerError('response_dependency_fence_stale'), true],
  [refusedAnswerError('response_member_set_mismatch'), false],
])('a load that failed with %j is tried again: %p', (error, isRetryable) => {
  expect(futureFamilyWeekLoadIsRetryable(error)).toBe(isRetryable);
});
