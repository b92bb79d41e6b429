/*
 * Pins down how an error thrown by a handler, or a value returned by it, becomes a decision.
 * Errors of many shapes go through `classifyMutationError` with the same kind of operation;
 * returned values are normalized first and judged second, as the judging needs an outcome to be
 * there.
 */
import { classifyMutationError, handlerResultDecision, normalizeMutationHandlerResult } from './decision';
import { operationOf, personalPurchase } from './mutations.fixture';

const classify = (error: unknown) => classifyMutationError(operationOf(personalPurchase()), error);
const failure = (message: string, fields = {}) => Object.assign(new Error(message), fields);

// The wait is given as text and must come out as a number, but only for a retry. 418 stands for a
// status that has no verdict of its own.
test.each([
  [400, 'failed', 'validation'],
  [401, 'auth_blocked', 'auth'],
  [404, 'failed', 'not_found'],
  [408, 'retry', 'timeout'],
  [412, 'conflict', 'conflict'],
  [418, 'failed', 'unknown'],
  [425, 'retry', 'timeout'],
  [429, 'retry', 'rate_limited'],
  [500, 'retry', 'server'],
])('status %i means %s (%s)', (status, outcome, category) => {
  expect(classify({ status, retry_after_ms: '2000' })).toEqual({
    outcome,
    category,
    status,
    code: null,
    message: `HTTP_${status}`,
    retry_after_ms: outcome === 'retry' ? 2000 : null,
  });
});

test('a known code decides before the status', () => {
  expect(classify({ status: 401, code: 'base_revision_required' }).outcome).toBe('failed');
  expect(classify({ status: 500, payload: { detail: { code: 'meal_already_confirmed' } } }).outcome).toBe(
    'conflict',
  );
});

// The `code` property contains spaces and is passed over, so the code has to come from the
// message. The last row shows that 4040 is not cut down to 404.
test.each([
  ['HTTP 503: gateway_timeout', 503, 'gateway_timeout'],
  ['upstream failed 503: gateway_timeout', 503, 'gateway_timeout'],
  ['http_409 {"detail": {"code": "stale_base_revision"}}', 409, 'stale_base_revision'],
  ['HTTP404', 404, null],
  ['HTTP 4040', null, null],
])('the message %j is read as status %s and code %s', (message, status, code) => {
  expect(classify(failure(message, { code: 'not a code' }))).toMatchObject({ status, code });
});

// The 443 of a port is not taken for a status, nor is a bare string searched for one. Without a
// status the error's own wait of 5 ms is dropped too.
test.each([
  [failure('Failed to connect to host port 443: connection refused'), 'network', 'Error'],
  [new DOMException('Stopped', 'AbortError'), 'timeout', expect.any(String)],
  [
    failure('Too slow', { name: 'ApiRequestTimeoutError', retry_after_ms: 5 }),
    'timeout',
    'ApiRequestTimeoutError',
  ],
  ['HTTP 404', 'network', 'mutation_error'],
  [undefined, 'network', 'mutation_error'],
])('what brought no answer is tried again: %s', (error, category, message) => {
  expect(classify(error)).toMatchObject({
    outcome: 'retry',
    category,
    message,
    status: null,
    retry_after_ms: null,
  });
});

// "saved" is no known outcome, so that whole value becomes the response of an ack.
test.each([
  [undefined, { outcome: 'ack', category: 'ack' }],
  [{ outcome: 'saved' }, { outcome: 'ack' }],
  [{ outcome: 'retry' }, { category: 'network', message: 'handler_retry', retry_after_ms: null }],
  [
    { outcome: 'retry', status: 503, retry_after_ms: 2000 },
    { category: 'server', retry_after_ms: 2000 },
  ],
  [
    { outcome: 'retry', status: 202, code: ' not_yet ' },
    { category: 'network', message: 'not_yet' },
  ],
  [
    { outcome: 'failed', status: 422, retry_after_ms: 1 },
    { category: 'unknown', retry_after_ms: null },
  ],
])('a handler that returns %j is judged %j', (returned, decision) => {
  expect(handlerResultDecision(normalizeMutationHandlerResult(returned))).toMatchObject(decision);
});
