import { WrongMemberError } from '../session/wrongMemberError';
import { ApiRequestTimeoutError } from './deadline';
import { ApiError } from './apiError';
import { hasDecided } from './hasDecided';
import { readAnswer } from './readAnswer';

const refusal = async (status: number, body = '{"detail":"taken"}', type = 'application/json') =>
  new ApiError(await readAnswer(new Response(body, { status, headers: { 'Content-Type': type } })));

test.each([400, 401, 403, 404, 409, 422])('a %s is the service’s decision', async (status) => {
  expect(hasDecided(await refusal(status))).toBe(true);
});

test.each([408, 425, 429, 500, 502, 503, 504])('a %s decides nothing', async (status) => {
  expect(hasDecided(await refusal(status))).toBe(false);
});

test('neither does a gateway’s page, nor silence', async () => {
  const page = await refusal(403, '<html>Forbidden</html>', 'text/html');
  const failures = [
    page,
    new TypeError('Failed to fetch'),
    new ApiRequestTimeoutError(1),
    new WrongMemberError(),
  ];
  expect(failures.map(hasDecided)).toEqual([false, false, false, false]);
});
