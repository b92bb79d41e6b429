import type { RequestFunction } from '@/platform/http.types';
import { clock } from '../clock';
import { abortError, isTimeoutError, withDeadline } from './deadline';

const DEFAULT_TIMEOUT_MS = 8000;
const MIN_TIMEOUT_MS = 250;
const DEFAULT_RETRY_DELAY_MS = 180;
/** Only a quick failure is worth a second try; after a slow one the member has waited long enough. */
const RETRY_WINDOW_MS = 3000;
const RETRIED_STATUSES = [502, 503, 504];
const READ_METHODS = ['GET', 'HEAD'];

interface ApiFetchPolicyOptions {
  apiBase: string;
  fetchImpl: RequestFunction;
  /** The deadline of one attempt of a GET. */
  getTimeoutMs?: number;
  retryDelayMs?: number;
}

/** Gives reads of the API a deadline and one quick retry. Writes and other hosts pass untouched. */
export function createApiFetchPolicy(options: ApiFetchPolicyOptions): RequestFunction {
  const { fetchImpl } = options;
  const apiOrigin = originOf(options.apiBase.trim());
  const timeoutMs = Math.max(MIN_TIMEOUT_MS, options.getTimeoutMs || DEFAULT_TIMEOUT_MS);
  const retryDelayMs = Math.max(0, options.retryDelayMs ?? DEFAULT_RETRY_DELAY_MS);

  return async (input, init) => {
    const { address, method, signal } = describeRequest(input, init);
    const covered = READ_METHODS.includes(method) && apiOrigin !== null && originOf(address) === apiOrigin;
    if (!covered) return fetchImpl(input, init);

    const attempt = () =>
      withDeadline({ timeoutMs, signal }, (ownSignal) =>
        // The attempt ends with the headers; the caller must still be able to hang up on a body that stalls.
        fetchImpl(input, { ...init, signal: abortedByAny(ownSignal, signal) }),
      );
    const startedAt = clock.now();
    const wasSlow = () => clock.now() - startedAt > RETRY_WINDOW_MS;

    try {
      const response = await attempt();
      if (!RETRIED_STATUSES.includes(response.status) || wasSlow()) return response;
    } catch (error) {
      if (isTimeoutError(error) || signal?.aborted || wasSlow()) throw error;
    }
    await pauseUnlessAborted(retryDelayMs, signal);
    return attempt();
  };
}

function abortedByAny(...signals: (AbortSignal | undefined)[]): AbortSignal {
  const controller = new AbortController();
  for (const signal of signals) signal?.addEventListener('abort', () => controller.abort());
  return controller.signal;
}

function describeRequest(input: string | URL | Request, init: RequestInit | undefined) {
  const request = typeof input === 'object' && 'url' in input ? input : undefined;
  return {
    address: request ? request.url.trim() : String(input),
    method: (init?.method ?? request?.method ?? 'GET').trim().toUpperCase(),
    signal: init?.signal ?? request?.signal,
  };
}

function originOf(address: string): string | null {
  if (!/^[a-z][a-z\d+.-]*:\/\//i.test(address)) return null;
  try {
    const { protocol, host } = new URL(address);
    return `${protocol}//${host}`;
  } catch {
    return null;
  }
}

function pauseUnlessAborted(durationMs: number, signal: AbortSignal | undefined): Promise<void> {
  if (signal?.aborted) return Promise.reject(abortError());

  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => {
      signal?.removeEventListener('abort', onAbort);
      resolve();
    }, durationMs);

    function onAbort() {
      clearTimeout(timer);
      reject(abortError());
    }
    signal?.addEventListener('abort', onAbort);
  });
}
