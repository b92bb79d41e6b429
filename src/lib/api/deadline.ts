import { readRecord } from '../read';

export class ApiRequestTimeoutError extends Error {
  override readonly name = 'ApiRequestTimeoutError';
  readonly code = 'api_request_timeout';

  constructor(readonly timeoutMs: number) {
    super(`API request timed out after ${timeoutMs} ms`);
  }
}

export function abortError(): Error {
  return Object.assign(new Error('API request aborted'), { name: 'AbortError' });
}

export const isTimeoutError = (error: unknown) => readRecord(error).code === 'api_request_timeout';
export const isAbortError = (error: unknown) => readRecord(error).name === 'AbortError';

/**
 * Runs `work`, typically a request and the reading of its body, under one deadline. Fails with
 * `ApiRequestTimeoutError` when the time is up and with an "AbortError" when the caller aborts.
 *
 * It fails on time even if `work` ignores its signal, as a stalled body does. Such work may still go on
 * afterwards, so it should only return what it has read and leave storing to the caller. With a
 * `timeoutMs` of null only the caller can end it.
 */
export function withDeadline<Result>(
  { timeoutMs, signal }: { timeoutMs: number | null; signal?: AbortSignal | null },
  work: (signal: AbortSignal) => Promise<Result>,
): Promise<Result> {
  if (signal?.aborted) return Promise.reject(abortError());

  return new Promise((resolve, reject) => {
    const controller = new AbortController();
    const timer =
      timeoutMs === null
        ? undefined
        : setTimeout(() => giveUp(new ApiRequestTimeoutError(timeoutMs)), timeoutMs);
    const onAbort = () => giveUp(abortError());

    function release() {
      clearTimeout(timer);
      signal?.removeEventListener('abort', onAbort);
    }

    function giveUp(error: Error) {
      release();
      reject(error);
      controller.abort();
    }

    signal?.addEventListener('abort', onAbort);
    const run = async () => work(controller.signal);
    run().finally(release).then(resolve, reject);
  });
}
