import { signIn, signOut } from '@testing/signIn';
import { startService } from '@testing/startService';
import { network } from '@/platform/http.memory';
import { WrongMemberError } from '../session/wrongMemberError';
import { ApiError, labelled } from './apiError';
import { isTimeoutError } from './deadline';
import { requestJson, requestList } from './requestJson';

const GOAL = '/strength/goal/me';

test.each([
  [{ detail: { code: 'late', message: 'Уже поздно.' } }, 'late', 'Уже поздно.'],
  [{ detail: 'late' }, 'late', 'late'],
  [{ detail: 'Too late now' }, '', 'Too late now'],
  [{ code: 'late' }, 'late', 'late'],
  ['<h1>Conflict</h1>', '', 'HTTP 409'],
])('the refusal %j has the code %p and the message %p', async (body, code, message) => {
  startService().fault(`GET ${GOAL}`, { status: 409, body });
  const error = await requestJson(GOAL).catch((thrown: unknown) => thrown);
  expect(error).toBeInstanceOf(ApiError);
  expect(error).toMatchObject({ status: 409, code, message });
});

test('a client words its refusals, and may count a 200 among them', async () => {
  startService().fault(`GET ${GOAL}`, { body: { ok: false, code: 'late' }, times: 2 });
  const accept = ({ ok }: { ok?: unknown }) => ok;
  await expect(requestJson(GOAL, { accept, refusal: labelled('goal') })).rejects.toThrow('goal 200: late');
  await expect(requestJson(GOAL, { accept, refusal: () => new RangeError() })).rejects.toThrow(RangeError);
});

test.each([
  ['a cut success', { cut: true }],
  ['a cut refusal', { status: 409, cut: true }],
  ['a body cut before its first byte', { body: '', headers: { 'Content-Type': 'application/json' } }],
  ["a hotel's page", { body: '<html>Wi-Fi</html>' }],
])('%s fails as a lost connection does', async (_, fault) => {
  const service = startService();
  await signIn(service);
  service.fault(`GET ${GOAL}`, fault);
  await expect(requestJson(GOAL)).rejects.toThrow(TypeError);
});

test('an answer without a body is an empty record, and a list is read as one', async () => {
  const service = startService();
  service.fault(`GET ${GOAL}`, { status: 204, headers: { 'Content-Type': 'application/json' } });
  service.fault(`GET ${GOAL}`, { body: [{ id: 1 }, null] });
  expect(await requestJson(GOAL)).toEqual({});
  expect(await requestList(GOAL)).toEqual([{ id: 1 }]);
});

test('a number of a size that nothing has is read as none', async () => {
  startService().fault(`GET ${GOAL}`, { body: { sets: 3, target: 1e300, note: 'e+' } });
  expect(await requestJson(GOAL)).toEqual({ sets: 3, target: null, note: 'e+' });
});

test("a member's request goes out with their token or not at all", async () => {
  const service = startService();
  const { user_id } = await signIn(service);
  await signOut();
  await expect(requestJson(GOAL, { userId: user_id })).rejects.toThrow(WrongMemberError);

  await signIn(service, 'family');
  for (const request of [{ userId: user_id }, { query: { user_id } }, { body: { user_id } }]) {
    await expect(requestJson(GOAL, request)).rejects.toThrow(WrongMemberError);
  }
  expect(service.attempts().filter(({ path }) => path === GOAL)).toEqual([]);
});

test('a write on a silent connection is aborted at its deadline', async () => {
  jest.useFakeTimers();
  let signal: AbortSignal | null | undefined;
  const through = (_: string, init?: RequestInit) => {
    signal = init?.signal;
    return new Promise<Response>(() => {});
  };
  const outcome = requestJson(GOAL, { body: {}, through }).catch(isTimeoutError);
  await jest.advanceTimersByTimeAsync(60_000);
  expect([await outcome, signal?.aborted]).toEqual([true, true]);
});

test('a form goes out as multipart', async () => {
  network.server = async (request) =>
    Response.json({ type: request.headers.get('Content-Type'), sent: await request.text() });
  const body = new FormData();
  body.append('age', '34');
  expect(await requestJson('/upload', { body })).toEqual({
    type: expect.stringContaining('multipart/form-data; boundary='),
    sent: expect.stringContaining('name="age"'),
  });
});
