/*
 * Runs a screen's mode check with the real store and session over a network and a disk kept in
 * memory, on fake time. `openScreen` starts the app afresh, opens and focuses one check and lets
 * its first reading finish; the tests then move the clock, the connection, the session or the
 * app's state and see what the screen does of its own accord. `reads` tells how often the service
 * was asked.
 */
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { restartApp } from '@testing/restartApp';

const MINUTE_MS = 60_000;

/**
 * Served both as the linked trainer and as the one in force: null makes the member independent, an
 * id makes them coached.
 */
let trainer: string | null;
/**
 * Counts only what the server from `beforeEach` answers; one that a test puts in its place adds
 * nothing unless it calls that server.
 */
let reads: number;

/**
 * Moves the fake clock and lets promises run between timers; with 0 it only lets waiting work go
 * on.
 */
const settle = (ms = 0) => jest.advanceTimersByTimeAsync(ms);

/** As after a start of the app. */
async function openScreen() {
  restartApp();
  const [{ createModeCheck }, { coachingModeStore }, { memberOpening }, { coachingViews }, { modeInView }] =
    await Promise.all([
      import('./modeCheck'),
      import('./coachingModeStore'),
      import('./opening'),
      import('./viewPreference'),
      import('./modeInView'),
    ]);
  // `open` sets up the listeners that renew the mode and follow the session, and `focus` starts
  // the first check. With `focus` alone nothing would be asked again later.
  const check = createModeCheck();
  check.open();
  check.focus();
  await settle(100);
  return {
    check,
    coachingViews,
    isUsable: async () =>
      (await import('./coachingModeStore')).hasUsableMode(coachingModeStore.getSnapshot()),
    opensPersonally: () =>
      modeInView({
        store: coachingModeStore.getSnapshot(),
        check: check.get(),
        opening: memberOpening.get(),
        view: coachingViews.get('anna'),
      }).opensPersonally,
  };
}

beforeEach(async () => {
  jest.useFakeTimers();
  trainer = null;
  reads = 0;
  network.server = async () => {
    reads += 1;
    return Response.json({
      user_id: 'anna',
      revision: 1,
      trainer_status: 'none',
      trainer_id: trainer,
      effective_trainer_id: trainer,
      ward_list: [],
      exit_requests: [],
    });
  };
  // The session is stored in one run of the app and has to outlast the restart in `openScreen`.
  restartApp();
  const { setAuthSession } = await import('@/lib/session/authSession');
  await setAuthSession({ logged_in: true, email_verified: true, user_id: 'anna', access_token: 'token' });
});

test('a screen that stays open for an hour is never locked, and asks no more than it must', async () => {
  const { isUsable } = await openScreen();
  for (let minute = 0; minute < 60; minute++) {
    await settle(MINUTE_MS);
    expect(await isUsable()).toBe(true);
  }
  // A renewal comes 30 seconds before the five minutes are over, so every 270 seconds: 13 in an
  // hour, and 14 readings with the first.
  expect(reads).toBeLessThan(16);
});

test('the phone remembers for whom their own screens open without a connection', async () => {
  network.online = false;
  const neverHeard = await openScreen();
  await settle(2000);
  expect(neverHeard.opensPersonally()).toBe(true);
  // An outage may open their own screens for now, but that assumption must not be written down as
  // if the service had confirmed it.
  expect([...disk.entries.keys()].join()).not.toContain('coaching');
  network.online = true;
  expect((await openScreen()).opensPersonally()).toBe(true);
  network.online = false;
  expect((await openScreen()).opensPersonally()).toBe(true);

  network.online = true;
  trainer = 'boris';
  const coached = await openScreen();
  expect(coached.opensPersonally()).toBe(false);
  await coached.coachingViews.select('anna', 'personal');
  await settle(100);
  expect([...disk.entries]).toContainEqual(['coaching-view:v1:anna', 'personal']);
  network.online = false;
  const again = await openScreen();
  // Without a connection the choice can only come from the disk, where the previous run left it.
  await again.coachingViews.load('anna');
  expect(again.opensPersonally()).toBe(true);
});

test('an open screen follows a sign-out and a sign-in that end while it is in view', async () => {
  const { check } = await openScreen();
  const { getAuthSession, setAuthSession } = await import('@/lib/session/authSession');
  const session = await getAuthSession();
  // Nobody calls `check` here or after the sign-in: the screen has to notice both through its own
  // listeners.
  await setAuthSession(null);
  await settle(100);
  expect(check.get()).toMatchObject({ userId: '', message: 'Войдите в аккаунт заново.' });
  await setAuthSession(session);
  await settle(100);
  expect(check.get()).toEqual({ userId: 'anna', visible: true, message: '' });
});

test('a sign-out amid a reading is told as a change of account', async () => {
  const { check } = await openScreen();
  // Taken before the replacement, which passes the request on to it after a second; read later, it
  // would be the replacement itself.
  const answer = network.server;
  network.server = async (...request) => {
    await new Promise((resolve) => setTimeout(resolve, 1000));
    return answer(...request);
  };
  void check.check(true);
  await settle(100);
  // The reading is still on its way, so the sign-out starts no second check. After the answer the
  // reading finds another id than it began with and empties the store, and from the changed owner
  // the screen takes its message.
  await (await import('@/lib/session/authSession')).setAuthSession(null);
  await settle(2000);
  expect(check.get().message).toBe('Аккаунт изменился. Повторите проверку.');
});

test('a screen out of sight asks nothing, and is checked again on the way back', async () => {
  const { check } = await openScreen();
  (await import('@/platform/appState.memory')).setAppActive(false);
  await settle(20 * MINUTE_MS);
  // Going out of sight cancels the planned renewal, so the only reading in these 20 minutes is the
  // one from the opening.
  expect([check.get().visible, reads]).toEqual([false, 1]);
  (await import('@/platform/appState.memory')).setAppActive(true);
  await settle(100);
  expect([check.get().visible, reads]).toEqual([true, 2]);
});

test.each([200, 409])(
  'after a change of roles an open screen confirms the mode at once, also after a %i',
  async (status) => {
    const { isUsable, check } = await openScreen();
    const { server } = network;
    // The 409 leaves an error in the store and the mode in doubt. That must not set off a check by
    // itself, nor may the old error hide the later change of roles.
    if (status !== 200) network.server = async () => new Response('', { status });
    await check.check(true);
    network.server = server;
    // The forced check was counted after a 200 but not after a 409; from here both rows expect
    // exactly one more.
    reads = 1;
    (await import('./coachingModeStore')).coachingModeStore.invalidate('anna');
    expect(await isUsable()).toBe(false);
    await settle(100);
    expect([await isUsable(), reads]).toEqual([true, 2]);
  },
);
