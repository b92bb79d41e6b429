/*
 * Runs session checks, refused requests, sign-ins and start-up against a simulated service and
 * in-memory stores. Tests sign a member in, make the service or a store misbehave, and then look
 * at the returned status, the stored session and the invalidation events together. Time is faked,
 * so reuse of a check and its timeout happen only when a test advances the clock. The service
 * module keeps its last good check between tests, which is why each one starts by clearing the
 * session.
 */
import { appEvents } from '@/platform/appEvents';
import { disk } from '@/platform/keyValueStore.memory';
import { vault } from '@/platform/secureStore.memory';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { API_BASE, apiFetch } from '../api/apiAccess';
import { getCachedProfile, saveProfile } from '../profile/profileStore';
import { removeAuthSessionStorage } from './authSession';
import {
  applyLoggedInAccount,
  AUTH_SESSION_INVALIDATED_EVENT,
  clearAuthSession,
  getAuthHeaders,
  getAuthHeadersForUser,
  getAuthSession,
  handleAuthFailureResponse,
  hydrateLoggedInProfileOnBoot,
  validateStoredAuthSession,
} from './authSessionService';

const CHECK = 'GET /auth/email/session';
const VALID = { status: 'valid', user_id: 'usr_solo' };

let service: TestService;
let events: unknown[];
let stopListening: () => void;

beforeEach(async () => {
  jest.useFakeTimers();
  service = startService();
  events = [];
  stopListening = appEvents.listen(AUTH_SESSION_INVALIDATED_EVENT, (event) => events.push(event));
  // Forgets the check remembered from the test before.
  await clearAuthSession();
});
afterEach(() => stopListening());

const signedInAs = async () => (await getAuthSession())?.user_id;
const readOwnProfile = async () =>
  apiFetch(`${API_BASE}/profile/usr_solo`, { headers: await getAuthHeaders() });

describe('checking the session', () => {
  test('sends nothing for a guest', async () => {
    expect(await validateStoredAuthSession()).toEqual({ status: 'no_session' });
    expect(service.requests()).toEqual([]);
  });

  test('asks once for all callers, and once a minute unless forced', async () => {
    await signIn(service);
    // `force` only skips the remembered result. A check already under way for the same user and
    // token is still shared, so both calls make one request.
    const together = [validateStoredAuthSession(), validateStoredAuthSession({ force: true })];
    expect(await Promise.all(together)).toEqual([VALID, VALID]);

    // At an age of 59,999 ms the answer is still reused, even after signing in again, because it
    // is remembered by user id and not by token. One more millisecond reaches the limit of 60,000,
    // which no longer counts; the forced call then makes the third request.
    await jest.advanceTimersByTimeAsync(59_999);
    await signIn(service);
    expect(await validateStoredAuthSession()).toEqual(VALID);
    expect(service.requests(CHECK)).toHaveLength(1);

    await jest.advanceTimersByTimeAsync(1);
    await validateStoredAuthSession();
    await validateStoredAuthSession({ force: true });
    expect(service.requests(CHECK)).toHaveLength(3);
  });

  // Only a 401 can end the session by its code, which has to equal a listed one or contain an
  // expiry or account-gone fragment: "jwt: token_expired" does, "An invalid_token, perhaps" does
  // not. A good answer ends it only by naming another user. A row with null as its code expects a
  // valid session.
  test.each<[Parameters<TestService['fault']>[1], string, string | null]>([
    [{ body: { account: { user_id: 'usr_solo' } } }, 'valid', null],
    [{ status: 401, code: 'try_later' }, 'unavailable', 'http_401'],
    [{ status: 401, body: { detail: 'An invalid_token, perhaps' } }, 'unavailable', 'http_401'],
    [{ status: 403, code: 'invalid_token' }, 'unavailable', 'http_403'],
    [{ lose: 'request', times: 2 }, 'unavailable', 'network_unavailable'],
    [{ status: 401, code: 'invalid_token_type' }, 'invalidated', 'invalid_token_type'],
    [{ status: 401, body: 'user_not_registered' }, 'invalidated', 'user_not_registered'],
    [{ status: 401, body: { message: 'jwt: token_expired' } }, 'invalidated', 'jwt: token_expired'],
    [{ body: { user_id: 'usr_ward' } }, 'invalidated', 'auth_session_user_mismatch'],
    [{ body: '<html>' }, 'unavailable', 'network_unavailable'],
    [{ cut: true }, 'unavailable', 'network_unavailable'],
    [{ body: { ok: true } }, 'unavailable', 'auth_session_user_missing'],
    [{ body: { user_id: -1 } }, 'unavailable', 'auth_session_user_missing'],
  ])('takes %j for %s', async (fault, status, code) => {
    await signIn(service);
    service.fault(CHECK, fault);

    // Not awaited yet, as timers stand still until the next line. The 1,000 ms stay below the
    // check's timeout of 8,000, so no row passes merely by timing out.
    const check = validateStoredAuthSession();
    await jest.advanceTimersByTimeAsync(1000);

    expect(await check).toEqual(code ? { status, code } : VALID);
    const ended = status === 'invalidated';
    expect(await signedInAs()).toBe(ended ? undefined : 'usr_solo');
    expect(events).toEqual(ended ? [{ reason: code }] : []);
  });

  // An empty source never delivers or closes, so only the timeout of 8,000 ms ends the wait; the
  // other breaks the body with an error. Neither leaves a remembered result, so the next check
  // asks without `force`.
  test.each<[string, UnderlyingDefaultSource]>([
    ['stalls', {}],
    ['breaks off', { pull: (stream) => stream.error(new TypeError('terminated')) }],
  ])('keeps the session when the answer %s halfway, and asks again next time', async (_name, source) => {
    await signIn(service);
    service.intercept(CHECK, () => new Response(new ReadableStream(source)));

    const check = validateStoredAuthSession();
    await jest.advanceTimersByTimeAsync(8000);

    expect(await check).toEqual({ status: 'unavailable', code: 'network_unavailable' });
    expect(await validateStoredAuthSession()).toEqual(VALID);
  });

  test("does not vouch for one member with another's result", async () => {
    await signIn(service);
    // Leaves a fresh good result for solo, which must not answer for ward a moment later. The held
    // request is a second trap: it is filed under solo's id and token, so ward's check can't join
    // it.
    await validateStoredAuthSession();
    const slow = service.hold(CHECK);
    const forSolo = validateStoredAuthSession({ force: true });
    await slow.arrived;

    await signIn(service, 'ward');

    expect(await validateStoredAuthSession()).toEqual({ status: 'valid', user_id: 'usr_ward' });
    slow.release();
    await forSolo;
  });

  test('announces nothing while the dead session cannot be removed', async () => {
    await signIn(service);
    service.refuseTokens('solo', 'token_expired');
    // The removal fails inside the handover, before the event is emitted, and the check reports it
    // like a network failure. The record is still there, so the next check finds the session and
    // can end it.
    vault.before = ({ kind }) => (kind === 'remove' ? Promise.reject(new Error('locked')) : undefined);
    expect(await validateStoredAuthSession()).toEqual({ status: 'unavailable', code: 'network_unavailable' });
    expect(events).toEqual([]);

    vault.before = () => {};
    expect((await validateStoredAuthSession()).status).toBe('invalidated');
  });
});

describe('a refused request', () => {
  test('ends the session if its token is dead, even when the profile cannot be detached', async () => {
    await signIn(service);
    service.refuseTokens('solo', 'token_expired');
    // Detaching the profile comes after the session has ended, and its failure is only logged, so
    // the event still goes out.
    disk.before = ({ kind }) => (kind === 'set' ? Promise.reject(new Error('SQLITE_FULL')) : undefined);
    const responses = [await readOwnProfile(), await readOwnProfile()];

    // Both refusals share one running invalidation. Without that, the second would find no
    // session, count it as refused too and announce the end twice.
    const failures = await Promise.all(responses.map(handleAuthFailureResponse));

    const failure = { handled: true, code: 'token_expired', payload: { detail: { code: 'token_expired' } } };
    expect(failures).toEqual([failure, failure]);
    expect(events).toEqual([{ reason: 'token_expired' }]);
    expect(await getAuthHeaders()).toEqual({});
  });

  test('otherwise leaves the session, and any body but that of a 401, to the caller', async () => {
    await signIn(service);
    // In a 401 this text would end the session. The body has to stay unread, since the caller may
    // still need it.
    const forbidden = new Response('token_expired', { status: 403 });

    expect(await handleAuthFailureResponse(forbidden)).toEqual({ handled: false, code: '', payload: null });
    expect(forbidden.bodyUsed).toBe(false);
    expect(await handleAuthFailureResponse(new Response('later', { status: 401 }))).toEqual({
      handled: false,
      code: 'later',
      payload: 'later',
    });
    expect(await signedInAs()).toBe('usr_solo');
  });
});

// With solo the user id stays the same, so only comparing the whole authorization tells the new
// session from the refused one.
test.each(['solo', 'ward'])("an old token's refusal does not end the new sign-in of %s", async (who) => {
  await signIn(service);
  service.refuseTokens('solo', 'token_expired');
  const refused = await readOwnProfile();
  const slow = service.hold(CHECK);
  const check = validateStoredAuthSession();
  await slow.arrived;

  const session = await signIn(service, who);
  // Released only once the new session is stored, so the late verdict on the old token meets it
  // and is turned into "unavailable".
  slow.release();

  expect((await check).status).toBe('unavailable');
  expect((await handleAuthFailureResponse(refused)).handled).toBe(false);
  expect(await getAuthSession()).toEqual(session);
  expect(events).toEqual([]);
});

describe('signing in', () => {
  // These keys name no user, so whose records they are can only be decided when one account takes
  // over from another.
  const OWNERLESS = ['dorvak.plan_start_ymd', 'velmo.strengthGoal.v1', 'velmo_water_ml_by_ymd:2025-01-06'];

  test('stores the account tidied up, and nothing without a user id', async () => {
    // A blank id is dropped when the session is normalized, and the call fails before it touches
    // what is stored.
    await expect(applyLoggedInAccount({ user_id: ' ' })).rejects.toThrow('account.user_id is missing');

    const { access_token } = service.signIn().auth;
    await applyLoggedInAccount(
      { user_id: ' usr_solo ', email: '' },
      { access_token, token_type: ' BEARER ' },
    );

    expect(await getAuthSession()).toStrictEqual({
      logged_in: true,
      email_verified: false,
      user_id: 'usr_solo',
      access_token,
      token_type: 'bearer',
    });
  });

  // A differing account id counts as a switch even for the same user. After a guest there is no
  // previous session, and then the handover clears in either of its branches.
  test.each<[string, string | null, object, boolean]>([
    ['the same member', 'solo', {}, true],
    ['the same user under another account id', 'solo', { account_id: 'acc_other' }, false],
    ['another member', 'ward', {}, false],
    ['a guest', null, {}, false],
  ])(
    'after %s: records that name no owner stay only with the same account',
    async (_name, before, change, kept) => {
      await (before ? signIn(service, before) : saveProfile({ name: 'Вера', halal: true }));
      // Written after the first sign-in, so that only the one under test can clear them. The
      // welcome mark has to survive in all rows.
      for (const key of [...OWNERLESS, 'has_seen_welcome']) disk.entries.set(key, '1');
      const { account, auth } = service.signIn();

      await applyLoggedInAccount({ ...account, ...change }, auth);

      expect(OWNERLESS.filter((key) => disk.entries.has(key))).toEqual(kept ? OWNERLESS : []);
      expect(disk.entries.has('has_seen_welcome')).toBe(true);
      expect(await getCachedProfile()).toMatchObject({
        basic: { user_id: 'usr_solo', name: 'Алексей' },
        dietary: { halal: false },
      });
    },
  );

  test('after a member whose profile is damaged: records that name no owner go with it', async () => {
    await signIn(service, 'ward');
    // Takes the session alone, unlike `clearAuthSession`, and so leaves the member's data as a
    // sign-out cut short would. The damaged profile below can't tell whose they are.
    await removeAuthSessionStorage();
    disk.entries.set('velmo.profileData', '{"basic":{"user_id":"usr_wa');
    for (const key of OWNERLESS) disk.entries.set(key, '1');
    await signIn(service);
    expect(OWNERLESS.filter((key) => disk.entries.has(key))).toEqual([]);
  });

  test("fails, and spares the guest's profile, when the token cannot be stored", async () => {
    await saveProfile({ name: 'Вера' });
    // Storing the session fails silently. The handover notices because the known session is not
    // the new one, and throws before it reaches the profile.
    vault.available = false;
    await expect(signIn(service)).rejects.toThrow('auth_session_not_stored');
    expect((await getCachedProfile()).basic.name).toBe('Вера');
  });
});

test('headers for a user are given to that user only, with a reason a member can read', async () => {
  await expect(getAuthHeadersForUser(' ')).rejects.toThrow('Не найден user_id профиля.');
  await expect(getAuthHeadersForUser('usr_solo')).rejects.toThrow('Нужно войти по email');

  const { access_token } = await signIn(service);
  // The id is trimmed before it is compared, so the spaces do no harm.
  expect(await getAuthHeadersForUser(' usr_solo ')).toEqual({ Authorization: `Bearer ${access_token}` });
  await expect(getAuthHeadersForUser('usr_ward')).rejects.toThrow('относится к другому аккаунту');
});

test('start-up hydrates the profile only behind a session that the service has confirmed', async () => {
  // Values come in the order hydrated, user id, status. A guest's result has no status, hence only
  // two.
  const boot = async () => Object.values(await hydrateLoggedInProfileOnBoot());
  expect(await boot()).toEqual([false, '']);

  await signIn(service);
  service.fault(CHECK, { status: 500 });
  // An unavailable service leaves the user id in place, whereas an invalidated session at the end
  // of this test empties it.
  expect(await boot()).toEqual([false, 'usr_solo', 'unavailable']);
  expect(await boot()).toEqual([true, 'usr_solo', 'valid']);

  await signIn(service, 'guest');
  // A valid session is not enough: hydrated also needs the profile to be found or synced, which it
  // is not for this user.
  expect(await boot()).toEqual([false, 'usr_guest', 'valid']);

  await signIn(service, 'ward');
  service.refuseTokens('ward', 'invalid_token');
  expect(await boot()).toEqual([false, '', 'invalidated']);
});
