import { DAY_MS } from '@/lib/clock';
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { otherApps } from '@/platform/links.memory';
import { restartApp } from '@testing/restartApp';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { sourceCode } from './sourceTransport';

const KEY = 'velmo.partner.pending.v1';
const SOURCE = 'POST /attribution/source';

let service: TestService;

const settle = () => jest.advanceTimersByTimeAsync(10);
const nextTick = () => jest.advanceTimersByTimeAsync(15_000);
const partnerOf = async (who: string) =>
  (await service.control(`GET /__control/world?email=${who}`)).partner_code;

async function startApp(link: string | null = null) {
  restartApp();
  jest.clearAllTimers();
  otherApps.initialLink = link;
  (await import('./sourceAttribution')).startSourceAttribution();
  await settle();
}

async function openLink(code: string) {
  (await import('@/platform/links.memory')).sendLinkToApp(`velmolab://supply?vmsrc=${code}`);
  await settle();
}

async function startSignedIn() {
  await startApp();
  await signIn(service);
  await settle();
}

beforeEach(() => {
  jest.useFakeTimers();
  service = startService();
});

test.each([
  ['velmolab://?vmsrc=gym_1-a', 'gym_1-a'],
  ['https://velmolab.example/?a=1&vmsrc=%67ym#top', 'gym'],
  [`velmolab://?vmsrc=${'a'.repeat(62)}`, 'a'.repeat(62)],
  [`velmolab://?vmsrc=${'a'.repeat(63)}`, null],
  ['velmolab://?vmsrc=gym&vmsrc=gym', null],
  ['velmolab://?vmsrc=Gym', null],
  ['velmolab://?vmsrc=_gym', null],
  ['velmolab://?vmsrc=gym%0A', null],
  ['/supply?vmsrc=gym', null],
])('the partner code of %s is %s', (link, code) => {
  expect(sourceCode(link)).toBe(code);
});

test("a guest's first code outlives a restart and a later link, and goes to the first member to sign in", async () => {
  await startApp('velmolab://?vmsrc=gym');
  await startApp();
  await openLink('blog');
  expect(service.requests(SOURCE)).toEqual([]);

  await signIn(service);
  await settle();
  expect(await partnerOf('solo')).toBe('gym');
  expect(disk.entries.has(KEY)).toBe(false);
});

test.each([
  [409, 'account_source_already_bound', 1],
  [409, 'placement_unavailable', 1],
  [409, 'busy', 2],
  [401, 'placement_unavailable', 2],
])('after the refusal %d %s the code has been sent %d times in all', async (status, detail, times) => {
  await startSignedIn();
  service.fault(SOURCE, { status, body: { detail } });
  await openLink('gym');
  await nextTick();
  await nextTick();

  expect(service.requests(SOURCE)).toHaveLength(times);
  expect(disk.entries.has(KEY)).toBe(false);
});

test('nothing is repeated in the background, and the return to the app makes up for it', async () => {
  await startSignedIn();
  const { setAppActive } = await import('@/platform/appState.memory');
  service.fault(SOURCE, { lose: 'request' });
  await openLink('gym');
  setAppActive(false);
  await nextTick();
  expect(await partnerOf('solo')).toBeNull();

  setAppActive(true);
  await settle();
  expect(await partnerOf('solo')).toBe('gym');
});

test("one member's code is not sent for the next, and waits for its owner", async () => {
  await startSignedIn();
  const request = service.hold(SOURCE, 'request');
  await openLink('gym');
  await signIn(service, 'ward');
  request.lose();
  await openLink('blog');
  await nextTick();
  expect(await partnerOf('ward')).toBeNull();

  await signIn(service, 'solo');
  await settle();
  expect(await partnerOf('solo')).toBe('gym');
});

test('a success that comes after the session was read anew is repeated with the same request', async () => {
  await startSignedIn();
  const answer = service.hold(SOURCE);
  await openLink('gym');
  await (await import('@/lib/session/authSession')).getAuthSession();
  answer.release();
  await settle();

  const [first, ...repeats] = service.requests(SOURCE).map(({ body }) => body);
  expect(repeats).toEqual([first]);
  expect(disk.entries.has(KEY)).toBe(false);
});

test.each([
  [7 * DAY_MS, 'gym'],
  [7 * DAY_MS + 1, 'blog'],
  [-DAY_MS, 'gym'],
])('when the first code is %d ms old and another comes, "%s" is reported', async (ageMs, reported) => {
  await startSignedIn();
  network.online = false;
  await openLink('gym');
  jest.setSystemTime(JSON.parse(disk.entries.get(KEY) ?? '').created + ageMs);
  network.online = true;
  await openLink('blog');

  expect(await partnerOf('solo')).toBe(reported);
});
