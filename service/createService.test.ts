/*
 * Tests the service by what its callers notice: statuses, recorded requests, violations and broken
 * connections. Most cases start their own service, set up a fault or a hold, send calls and then
 * compare what was recorded. The clock is faked before each test, so a delay passes only when the
 * test advances it.
 */
import { http } from '@/platform/http';
import { restartApp } from '@testing/restartApp';
import { startService } from '@testing/startService';
import { createService } from './createService';

const CODE_REQUEST = 'POST /auth/email/request-code';
const login = { email: 'anna@mail.example', purpose: 'login' };

beforeEach(() => jest.useFakeTimers({ now: new Date('2025-03-12T09:00:00Z') }));

describe('the contract', () => {
  test.each([
    ['an unknown path', 'GET /auth/email/sessions', undefined, 'No such endpoint'],
    ['an unknown parameter', 'GET /auth/email/session?t=1&debug=1', undefined, 'debug'],
    ['a wrong field', CODE_REQUEST, { ...login, email: 'Anna@mail.example' }, 'body.email'],
    ['a missing body', CODE_REQUEST, undefined, 'body'],
  ] as const)('%s is answered 422 and recorded', async (_name, line, body, problem) => {
    const service = startService();
    expect((await service.call('solo', line, body)).status).toBe(422);
    expect(service.takeViolations()).toMatchObject([{ problem: expect.stringContaining(problem) }]);
  });

  test('a fault does not hide a malformed request', async () => {
    const service = startService();
    service.fault(CODE_REQUEST, { status: 503 });
    expect((await service.call(null, CODE_REQUEST, {})).status).toBe(503);
    // The 503 comes from the fault, yet the empty body is on record, because the contract is
    // checked before a fault is taken.
    expect(service.takeViolations()).toHaveLength(1);
  });
});

describe('faults', () => {
  test('they hit the requests they name, one after another, and then wear off', async () => {
    const service = startService();
    service.fault('GET /auth', { skip: 1, times: 2, status: 503 });
    // The profile request matches neither fault. Of the five session requests, the first uses up
    // the skip of both entries, the next two get 503, the fourth 429, and the fifth finds both
    // spent.
    service.fault('GET /auth', { skip: 1, status: 429, code: 'slow_down' });
    await service.call('solo', 'GET /profile/usr_solo');
    for (let count = 0; count < 5; count++) await service.call('solo', 'GET /auth/email/session');
    expect(service.requests().map(({ status }) => status)).toEqual([200, 200, 503, 503, 429, 200]);
  });

  test('a lost request changes nothing, a lost answer comes after the change', async () => {
    const service = startService();
    service.fault(CODE_REQUEST, { lose: 'request' });
    service.fault(CODE_REQUEST, { lose: 'answer' });

    await expect(service.call(null, CODE_REQUEST, login)).rejects.toThrow('Network request failed');
    // No code exists yet, because a lost request never reaches its route.
    expect(() => service.code(login.email)).toThrow();
    await expect(service.call(null, CODE_REQUEST, login)).rejects.toThrow('Network request failed');
    expect(service.code(login.email)).toMatch(/^\d{6}$/);
    // Two requests were sent, but the control leaves out the one that was lost on its way.
    expect(await service.control('GET /__control/requests?path=/auth')).toMatchObject([{ body: login }]);
  });

  test('a slow answer takes its time on the clock of the test', async () => {
    const service = startService();
    service.fault('GET /auth', { delayMs: 5000 });
    // Not awaited, since the answer waits for the fake clock, which moves only below.
    void service.call('solo', 'GET /auth/email/session');
    await jest.advanceTimersByTimeAsync(4999);
    expect(service.requests()).toMatchObject([{ status: null }]);
    await jest.advanceTimersByTimeAsync(1);
    expect(service.requests()).toMatchObject([{ status: 200 }]);
  });

  test.each([
    ['answer', 200],
    ['request', 401],
  ] as const)('a held %s meets the world of the moment it was carried out', async (stage, status) => {
    const service = startService();
    const held = service.hold('GET /auth', stage);
    const call = service.call('solo', 'GET /auth/email/session');
    // The tokens may be refused only once the call is held. A held answer was already worked out,
    // hence 200; a held request meets the refused token, hence 401.
    await held.arrived;
    service.refuseTokens('solo', 'token_expired');
    held.release();
    expect((await call).status).toBe(status);
  });
});

test('revisions never fall, neither at a reset into the past nor in a later process', () => {
  // A missing member gives NaN, which no comparison accepts, so the test fails.
  const revisionIn = ({ world }: ReturnType<typeof createService>) =>
    world.members.get('solo@velmolab.example')?.personalRevision ?? NaN;
  const service = createService();
  const seen = service.world.revisions.after(revisionIn(service) + 100);

  service.reset({ now: '2020-01-01T00:00:00Z' });
  expect(revisionIn(service)).toBeGreaterThan(seen);
  // The second service shares no revisions object with the first, and one second lies between
  // them.
  jest.advanceTimersByTime(1000);
  expect(revisionIn(createService())).toBeGreaterThan(revisionIn(service));
});

test('the service and its tokens outlive a restart of the app', async () => {
  const headers = { Authorization: `Bearer ${startService().signIn('ward').auth.access_token}` };
  await http.request('https://service/auth/email/session', { headers });
  restartApp();
  // Imported again, because the http at the top was loaded before the restart.
  const restarted = await import('@/platform/http');
  const response = await restarted.http.request('https://service/auth/email/session', { headers });
  expect(await response.json()).toEqual({ user_id: 'usr_ward' });
});
