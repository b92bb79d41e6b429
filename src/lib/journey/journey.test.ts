/*
 * Runs the real trackers against an in-memory network, disk and service, under fake timers. Most
 * tests make events, let the pending work run and then ask the service what it recorded for one
 * member or for nobody. A restart loads the modules again, while what the app wrote to the disk
 * stays for the next run.
 */
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { restartApp } from '@testing/restartApp';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { API_BASE } from '../api/apiAccess';
import { DAY_MS, MINUTE_MS } from '../clock';
import type { JourneyEvent } from './journeyEvent';

type Post = { installation_id: string; expected_user_id?: string; events: JourneyEvent[] };

const ANONYMOUS = 'POST /journey/events';
const MEMBER = 'POST /journey/member-events';

let service: TestService;
let app: typeof import('./journey') & typeof import('./journeyFetch');

/**
 * `app` has to be filled again after each restart; functions taken from it earlier would still
 * drive the trackers of the previous run.
 */
async function restart() {
  restartApp();
  app = { ...(await import('./journey')), ...(await import('./journeyFetch')) };
  app.bindJourneyToSession();
}

/**
 * Moving the fake clock a little also runs the promise chains that an emit starts without anyone
 * awaiting them.
 */
const settle = () => jest.advanceTimersByTimeAsync(10);
const posts = (line: typeof ANONYMOUS | typeof MEMBER) =>
  service.requests(line).map(({ body }) => body as Post);
const storedQueue = (): JourneyEvent[] => JSON.parse(disk.entries.get('velmo.journey.v1') ?? '').queue;

/** What the service holds of that member, or of nobody, once the app has had every chance to send. */
async function recorded(userId: string | null): Promise<JourneyEvent[]> {
  // A flush returns at once while another post is running, so that post gets time to end first.
  // The second wait is for whatever the flush itself set going.
  await settle();
  await app.journey.flush();
  await settle();
  const events: (JourneyEvent & { user_id: string | null })[] = await service.control(
    'GET /__control/journey-events',
  );
  return events.filter((event) => event.user_id === userId);
}

const outline = (events: JourneyEvent[]) => events.map(({ kind, screen }) => `${kind} ${screen}`);

beforeEach(async () => {
  jest.useFakeTimers();
  service = startService();
  await restart();
});

describe('the anonymous queue', () => {
  test('events made offline arrive after a restart, before the new ones and under the same installation', async () => {
    app.journey.view('welcome');
    await settle();
    // The welcome event has been sent by now; what follows can only reach the disk.
    network.online = false;
    app.journey.view('plan');
    // The repeated calls here and below must add nothing, since neither the screen nor the
    // visibility changes.
    app.journey.view('plan');
    app.journey.visibility(false);
    app.journey.visibility(false);
    await settle();

    await restart();
    network.online = true;
    app.journey.view('supply');

    const events = await recorded(null);
    expect(outline(events)).toEqual([
      'screen_view welcome',
      'screen_view plan',
      'app_background plan',
      'screen_view supply',
    ]);
    // The session id is made anew at the restart, whereas the installation id is read back from
    // the disk.
    expect(new Set(events.map((event) => event.session_id)).size).toBe(2);
    expect(new Set(posts(ANONYMOUS).map((post) => post.installation_id)).size).toBe(1);
    expect(storedQueue()).toEqual([]);
  });

  test('the newest hundred are kept, go twenty at a time, and leave only when accepted', async () => {
    network.online = false;
    app.journey.view('welcome');
    // With the screen view before them these make 101 events, one over the limit, so the screen
    // view, being the oldest, is pushed out.
    for (let count = 0; count < 100; count++) app.journey.emit('app_foreground');
    await settle();
    const queued = storedQueue();
    expect(outline(queued)).toEqual(Array(100).fill('app_foreground welcome'));

    network.online = true;
    // This answer names no accepted ids and so counts as a refusal: the second post repeats the
    // same twenty. That one accepts a single event, and the other 99 stay stored.
    service.fault(ANONYMOUS, { status: 200, body: { ok: true } });
    service.tamper(ANONYMOUS, () => ({ accepted_event_ids: [queued[0]?.event_id] }));
    await app.journey.flush();
    await app.journey.flush();
    await settle();

    expect(posts(ANONYMOUS).map((post) => post.events)).toEqual([queued.slice(0, 20), queued.slice(0, 20)]);
    expect(storedQueue()).toEqual(queued.slice(1));
  });

  // The limit is a day less 100 seconds, that is 23 h 58 min 20 s, which falls between the first
  // two cases.
  test.each([
    ['23 h 58 min old is sent', DAY_MS - 2 * MINUTE_MS, 1],
    ['23 h 59 min old is dropped', DAY_MS - MINUTE_MS, 0],
    ['dated a day ahead is dropped', -DAY_MS, 0],
  ])('an event %s', async (_, ageMs, sent) => {
    network.online = false;
    app.journey.view('plan');
    await settle();
    // The clock moves, not the event. A negative step leaves the stored event lying in the future.
    jest.setSystemTime(Date.now() + ageMs);

    await restart();
    network.online = true;
    expect(await recorded(null)).toHaveLength(sent);
  });

  test('a post that hangs is given up after five seconds and made again', async () => {
    service.hold(ANONYMOUS, 'request');
    app.journey.view('plan');
    expect(await recorded(null)).toEqual([]);
    // The timeout only frees the queue; the second post is made by the flush inside `recorded`.
    await jest.advanceTimersByTimeAsync(5000);
    expect(await recorded(null)).toHaveLength(1);
  });
});

describe("the member's queue", () => {
  test('a sign-in opens a session with where the member is, and a product counts once a visit', async () => {
    app.journey.view('auth');
    // Nobody is signed in yet, so this is merely remembered and becomes the third event of the
    // session that the sign-in opens.
    app.observeProductRoute('/supply/p1/item/i7');
    await signIn(service);
    // The first path names the product already on view and adds nothing. The second clears it, so
    // the third counts as a new visit.
    for (const path of ['/supply/p1/item/i7', '/supply', '/supply/p1/item/i7']) app.observeProductRoute(path);

    const events = await recorded('usr_solo');
    expect(outline(events)).toEqual([
      'app_foreground auth',
      'screen_view auth',
      'product_view supply',
      'product_view supply',
    ]);
    expect(events[2]).toMatchObject({ program_id: 'p1', product_id: 'i7', app_version: '1.0.0' });
    // The opening events and the product views belong to the member's queue alone.
    expect(outline(await recorded(null))).toEqual(['screen_view auth']);
  });

  test('reading the session changes nothing, renewing it begins a new one', async () => {
    const { getAuthSession, setAuthSession } = await import('../session/authSession');
    const session = await signIn(service);
    await getAuthSession();
    expect(await recorded('usr_solo')).toHaveLength(2);

    await setAuthSession(session);
    const events = await recorded('usr_solo');
    // `bind` ignores an unchanged uid, so a second pair of opening events means that the identity
    // was dropped and bound again.
    expect(events).toHaveLength(4);
    expect(new Set(events.map((event) => event.session_id)).size).toBe(2);
  });

  test("what one member left unsent is not sent as the next one's", async () => {
    const first = service.hold(MEMBER, 'request');
    await signIn(service, 'solo');
    app.journey.view('progress');
    app.journey.view('auth');
    await signIn(service, 'ward');
    // Until the held post ends, it blocks the next member's flushes as well. Once it fails, the
    // changed uid keeps its result away from the new queue.
    first.lose();

    expect(outline(await recorded('usr_ward'))).toEqual(['app_foreground auth', 'screen_view auth']);
    expect(await recorded('usr_solo')).toEqual([]);
  });

  test('a backlog goes out post after post, but a refused post waits for the next flush', async () => {
    service.fault(MEMBER, { status: 500, delayMs: 1000 });
    await signIn(service);
    for (let count = 0; count < 43; count++) app.journey.emit('screen_view');
    await jest.advanceTimersByTimeAsync(2000);
    expect(posts(MEMBER)).toHaveLength(1);

    await app.journey.flush();
    // The first post held the one event queued when it left. Refused, it stays, and with the
    // opening screen view and the 43 others makes 45, which a single flush sends as 20, 20 and 5.
    expect(posts(MEMBER).map((post) => post.events.length)).toEqual([1, 20, 20, 5]);
  });
});

describe('journeyFetch', () => {
  const REQUEST_CODE = 'POST /auth/email/request-code';
  const steps = (events: JourneyEvent[]) =>
    events
      .filter(({ kind }) => kind === 'registration_step')
      .map(({ step, outcome }) => `${step} ${outcome}`);
  const requestCode = () =>
    app.journeyFetch(`${API_BASE}/auth/email/request-code`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ email: 'anna@example.ru', purpose: 'login' }),
    });

  // An answer succeeds only with an OK status and a JSON object that neither says `ok: false` nor
  // carries an error. The `<html>` case fails in parsing, which must not disturb the caller.
  test.each([
    [200, '{"ok":true}', 'succeeded'],
    [200, '{"ok":false}', 'failed'],
    [200, '{"error":"Позже"}', 'failed'],
    [200, '<html>', 'failed'],
    [400, '{}', 'failed'],
  ])('the answer %d %s is recorded as %s and reaches the caller unread', async (status, body, outcome) => {
    service.fault(REQUEST_CODE, { status, body });
    const response = await requestCode();

    // A body can be read only once, so reading it here shows that the recording worked on a copy.
    expect([response.status, await response.text()]).toEqual([status, body]);
    expect(steps(await recorded(null))).toEqual(['email_request started', `email_request ${outcome}`]);
  });

  test('a lost request is recorded as failed and fails for the caller', async () => {
    service.fault(REQUEST_CODE, { lose: 'request' });
    await expect(requestCode()).rejects.toThrow();
    expect(steps(await recorded(null))).toEqual(['email_request started', 'email_request failed']);
  });

  test('a step is not credited to a member who signed in while it ran', async () => {
    await signIn(service, 'solo');
    // Lets the opening events go out first. Otherwise the started step could still be waiting
    // behind their post when the sign-out empties the queue.
    await settle();
    const answer = service.hold(REQUEST_CODE);
    const request = requestCode();
    await answer.arrived;
    await signOut();
    await signIn(service, 'ward');
    answer.release();
    await request;

    // The start fell into the first member's session and the outcome into the second's, so the
    // outcome is found in the anonymous queue alone.
    expect(steps(await recorded('usr_solo'))).toEqual(['email_request started']);
    expect(steps(await recorded('usr_ward'))).toEqual([]);
    expect(steps(await recorded(null))).toEqual(['email_request started', 'email_request succeeded']);
  });
});
