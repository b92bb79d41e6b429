import { setAuthSession } from '@/lib/session/authSession';
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { coachingModeStore } from '../mode/coachingModeStore';
import { programTermsRequest, readCoaching, removeCoachingWard, saveCoaching } from './ownCoaching';
import { send } from './send';

const command = { request_id: 'r1', base_revision: 1, action: 'activate' } as const;
const accountError = { status: 401, message: 'Аккаунт изменился. Откройте экран заново.' };

const signIn = (userId: string, token = `token of ${userId}`) =>
  setAuthSession({ logged_in: true, email_verified: true, user_id: userId, access_token: token });

/** What has arrived. `answer` may do something first, as if while the request was on its way. */
function serve(answer: () => Response | Promise<Response> = () => Response.json({})) {
  const arrived: string[] = [];
  network.server = async (request) => {
    const { method, url, headers } = request;
    const path = new URL(url).pathname + new URL(url).search;
    arrived.push([method, path, headers.get('Authorization'), await request.text()].join(' | '));
    expect(headers.get('Content-Type')).toBe('application/json');
    return answer();
  };
  return arrived;
}

const refuseWith = (status: number, error: string) => () => Response.json({ error }, { status });

test('reads go out as GET and changes as POST, under the token of whom they are for', async () => {
  const arrived = serve();
  await send('workspace/roster?q=');
  await signIn('anna');
  await readCoaching();
  await send('share/returns', {}, 'anna');
  expect(arrived).toEqual([
    'GET | /coaching/workspace/roster?q= |  | ',
    'GET | /coaching | Bearer token of anna | ',
    'POST | /coaching/share/returns | Bearer token of anna | {}',
  ]);
});

test("a request for somebody who isn't signed in, or has no token, is never sent", async () => {
  const arrived = serve();
  await expect(readCoaching('anna')).rejects.toMatchObject(accountError);
  await signIn('boris');
  await expect(readCoaching('anna')).rejects.toMatchObject(accountError);
  await signIn('anna', '');
  await expect(readCoaching('anna')).rejects.toMatchObject(accountError);
  expect(arrived).toEqual([]);
});

test("a change that names no sender leaves with no token but that of its member's, or not at all", async () => {
  const arrived = serve();
  const change = () =>
    expect(send('workspace/command', { kind: 'targets' })).rejects.toMatchObject(accountError);
  await change();
  await signIn('anna');
  const outcome = change();
  await signIn('boris');
  await outcome;
  expect(arrived).toEqual([]);
});

test.each([
  ['workouts', 409, 'late', { name: 'Error', message: expect.stringContaining('Данные изменились') }],
  ['workouts', 503, 'late', { message: expect.stringContaining('Не удалось подтвердить') }],
  ['schedule/hours', 409, 'coaching_schedule_past', { code: 'coaching_schedule_past' }],
  ['schedule/hours', 403, 'coaching_program_terms_changed', { message: expect.stringContaining('Редакция') }],
  ['trainer-reviews', 422, 'coaching_public_text_profanity', { message: expect.stringContaining('Уберите') }],
  [
    'trainer-reviews?a=1',
    422,
    'coaching_public_text_profanity',
    { message: expect.stringContaining('Не удал') },
  ],
])('%s refused with %i and %s', async (path, status, code, error) => {
  serve(refuseWith(status, code));
  await expect(send(path)).rejects.toMatchObject({ ...error, status });
});

test.each(['null', '<h1>Conflict</h1>', ''])('a refusal keeps its status with the body %p', async (body) => {
  serve(() => new Response(body, { status: 409 }));
  await expect(send('workouts')).rejects.toMatchObject({ status: 409 });
  await expect(send('schedule/day')).rejects.toMatchObject({ status: 409, code: '' });
});

test('a success that is no JSON fails as such, without a status', async () => {
  serve(() => new Response('<h1>Wi-Fi</h1>'));
  const error = await readCoaching().catch((thrown: unknown) => thrown);
  expect(error).toMatchObject({ name: 'SyntaxError' });
  expect(error).not.toHaveProperty('status');
});

test.each([
  ['a silent service', () => serve(() => new Promise(() => {}))],
  ['a body that never ends', () => serve(() => new Response(new ReadableStream()))],
  ['a session that cannot be read', () => void (disk.before = () => new Promise(() => {}))],
])('%s is given up after 15 seconds', async (_name, arrange) => {
  await signIn('anna');
  jest.useFakeTimers();
  arrange();
  const outcome = send('workouts', {}).catch((error: Error) => [error.name, Date.now()]);
  const begunAt = Date.now();
  await jest.advanceTimersByTimeAsync(20_000);
  expect(await outcome).toEqual(['AbortError', begunAt + 15_000]);
  expect(jest.getTimerCount()).toBe(0);
});

test('programme terms that arrive for another sign-in, even of the same member, are not taken', async () => {
  await signIn('anna');
  serve();
  expect(await programTermsRequest('anna')).toEqual({});
  serve(async () => {
    await signIn('anna', 'a newer token');
    return Response.json({});
  });
  await expect(programTermsRequest('anna', {})).rejects.toMatchObject(accountError);
});

test('a changed role has the mode read again, also when the answer is lost', async () => {
  const invalidate = jest.spyOn(coachingModeStore, 'invalidate');
  const arrived = serve(() => Promise.reject(new TypeError('Network request failed')));
  await expect(saveCoaching(command)).rejects.toThrow('Войдите в аккаунт заново.');
  expect(invalidate).not.toHaveBeenCalled();

  await signIn('anna');
  await expect(saveCoaching(command)).rejects.toThrow(TypeError);
  const termination = { ...command, action: 'disconnect', reason: 'Переезд' } as const;
  await expect(removeCoachingWard('w/1', termination, 'anna')).rejects.toThrow(TypeError);
  expect(invalidate.mock.calls).toEqual([['anna'], ['anna']]);
  expect(arrived.map((line) => line.split(' | ')[1])).toEqual(['/coaching', '/coaching/wards/w%2F1']);
});
