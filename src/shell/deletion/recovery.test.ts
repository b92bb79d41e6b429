/*
 * Tests the recovery of a stored account deletion from the marker on disk to the emptied phone,
 * against a test service and in-memory storage. Each test starts with a signed-in member and a
 * marker whose request is not yet confirmed. The tests then change the marker, the session or the
 * service's answers, run the recovery under fake timers, and look at three things: the outcome,
 * what was sent, and what is left on the phone. Three groups cover a completed deletion, a
 * recovery that must not begin, and a failure that must keep the data.
 */
import {
  PENDING_ACCOUNT_DELETION_KEY as MARKER_KEY,
  type PendingAccountDeletion,
} from '@/lib/accountDeletion/pendingAccountDeletion';
import { confirmedMarker, requestingMarker } from '@/lib/accountDeletion/pendingAccountDeletion.fixture';
import { personalPurchase } from '@/lib/mutationOutbox/mutations.fixture';
import { disk } from '@/platform/keyValueStore.memory';
import { vault } from '@/platform/secureStore.memory';
import { restartApp } from '@testing/restartApp';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';

const REQUEST = 'POST /account-deletion-requests';
const STATUS = 'POST /account-deletion-requests/status';
/**
 * Ends the vault keys of the signed-in member's coaching secrets. The purge must take the entries
 * with this ending and leave those with another.
 */
const SOLO_IN_HEX = '007500730072005f0073006f006c006f';
/**
 * JSON.stringify drops undefined fields, so on disk this marker has no status_token at all.
 * Without one the recovery sends the request again instead of asking for the status.
 */
const oldMarker: PendingAccountDeletion = { ...confirmedMarker, schema_version: 1, status_token: undefined };

let service: TestService;

/**
 * Writes straight to the disk, which lets a test store a marker in any phase.
 */
const storeMarker = (marker: PendingAccountDeletion) => disk.entries.set(MARKER_KEY, JSON.stringify(marker));
const storedMarker = () => JSON.parse(disk.entries.get(MARKER_KEY) ?? 'null');
/**
 * Copies the entries into arrays, so a snapshot taken before a recovery does not change along with
 * the storage.
 */
const phone = () => ({ disk: [...disk.entries], vault: [...vault.entries] });
const EMPTY_PHONE = { disk: [], vault: [] };
/**
 * REQUEST also matches the status path, which begins with it. The ending tells the two apart and
 * keeps them in the order they were sent.
 */
const sent = () =>
  service.requests(REQUEST).map(({ path }) => (path.endsWith('status') ? 'status' : 'request'));
/**
 * The last status given is repeated: a single 'processing' answers all three checks of a recovery.
 */
const serviceWillReport = (...statuses: string[]) =>
  service.control('POST /__control/deletion-statuses', { statuses });

/**
 * Imported at each call and not at the top, so the module registry of that moment supplies the
 * recovery and its shared inFlight promise.
 */
const start = async () => (await import('./recovery')).resumePendingAccountDeletionRecovery();

/** The result or the error, after as much time as any recovery can take. */
async function resume() {
  // The catch is attached before time moves on. A failure during the advance would otherwise count
  // as an unhandled rejection.
  const outcome = start().catch((error: unknown) => error);
  // Covers the ten seconds a request may take and the two pauses of 750 ms between checks, 11.5
  // seconds together.
  await jest.advanceTimersByTimeAsync(12_000);
  return outcome;
}

/** The session ends by itself, with a change that has not been sent. */
async function expireSessionOf(user_id: string) {
  // The unsent change stays on disk under the member's outbox key. Without a session, that key is
  // how the recovery tells whether the phone may still be in use by another member.
  const { enqueueMutation } = await import('@/lib/mutationOutbox/runtime');
  await enqueueMutation(personalPurchase('oats', true, { actor: { user_id } }));
  await (await import('@/lib/session/authSessionService')).invalidateStaleAuthSession('token_expired');
}

/** The service takes the request but is not done by the third check; it is by the next one. */
async function stallAtService() {
  // This first recovery fails after its third check but leaves a confirmed marker, so the next one
  // begins with the status and does not repeat the request.
  await serviceWillReport('processing');
  await resume();
  await serviceWillReport('completed');
}

// The second after the sign-in lets its follow-up work finish before a test looks at the phone.
// The has_seen_welcome entry belongs to no member in particular; a full purge takes it too, and
// one test uses it to catch the purge halfway.
beforeEach(async () => {
  restartApp();
  jest.useFakeTimers();
  service = startService();
  await signIn(service, 'solo');
  await jest.advanceTimersByTimeAsync(1000);
  disk.entries.set('has_seen_welcome', 'true');
  storeMarker(requestingMarker);
});

describe('a deletion that the service completes', () => {
  // The two tokens belong to the request and the status check. The check carries no authorization
  // header, so it can still be made once the session is gone.
  test('leaves nothing of the member, secrets included, and the secrets of others alone', async () => {
    for (const slot of ['food', 'research', 'bank', 'return']) {
      vault.entries.set(`coaching.${slot}.v1.${SOLO_IN_HEX}`, 'a command');
    }
    vault.entries.set('velmo.profile.registration.private.v1', 'a name');
    vault.entries.set('coaching.bank.v1.0062', 'another member’s');

    expect(await resume()).toMatchObject({ status: 'purged', receipt: { status: 'submitted' } });

    expect(phone()).toEqual({ disk: [], vault: [['coaching.bank.v1.0062', 'another member’s']] });
    const tokens = service.requests(REQUEST).map(({ headers }) => headers.authorization);
    expect(tokens).toEqual([expect.stringMatching(/^Bearer /), undefined]);
  });

  // A receipt that already says 'completed' skips the waiting. Both callers get the very same
  // result object because they share one running promise.
  test('at once needs no status check, and runs once for two callers', async () => {
    await serviceWillReport('completed');
    const [first, second] = await Promise.all([start(), start()]);
    expect(second).toBe(first);
    expect(sent()).toEqual(['request']);
    expect(phone()).toEqual(EMPTY_PHONE);
  });

  // A lost answer leaves the marker unconfirmed, so the next recovery submits it again. The three
  // bodies are the two requests and the status check that follows the second.
  test('is asked for under the same id when the first answer was lost', async () => {
    service.fault(REQUEST, { lose: 'answer', times: 1 });
    expect(await resume()).toMatchObject({ code: 'network_unavailable' });
    expect(await resume()).toMatchObject({ status: 'purged' });
    const ids = service.requests(REQUEST).map(({ body }) => body);
    expect(ids).toMatchObject(Array(3).fill({ request_id: requestingMarker.request_id }));
  });

  // The only outbox left is the member's own, which does not count as another's, so the purge may
  // go ahead. The first recovery sent the request and three checks, and the second adds one check.
  // Its result has no receipt because it made no request.
  test('late, when the session has already been ended, still empties the phone', async () => {
    await stallAtService();
    await expireSessionOf('usr_solo');
    restartApp();

    expect(await resume()).toEqual({ status: 'purged' });
    expect(sent()).toEqual(['request', 'status', 'status', 'status', 'status']);
    expect(phone()).toEqual(EMPTY_PHONE);
  });

  // The purge ends the session first and removes the ordinary keys later. The hook restarts the
  // app at that second step, leaving a phone without a session but with its marker, from which the
  // next recovery goes on.
  test('is finished after the app was killed halfway through the purge', async () => {
    disk.before = ({ keys }) => void (keys.includes('has_seen_welcome') && restartApp());
    void start();
    await jest.advanceTimersByTimeAsync(1000);
    expect(disk.entries.has('velmo.auth.session')).toBe(false);
    expect(disk.entries.has('has_seen_welcome')).toBe(true);

    disk.before = () => {};
    expect(await resume()).toEqual({ status: 'purged' });
    expect(phone()).toEqual(EMPTY_PHONE);
  });

  // The session end is held at its profile lookup while the purge runs to its end. Once released,
  // it must not write the profile it was working on back to the emptied phone.
  test('does not get its profile back from a session end that was still under way', async () => {
    await stallAtService();
    const { name } = JSON.parse(disk.entries.get('velmo.profileData') ?? '').basic;
    const lookup = service.hold('GET /profile');
    const { invalidateStaleAuthSession } = await import('@/lib/session/authSessionService');
    const ending = invalidateStaleAuthSession('user_not_registered');
    await lookup.arrived;

    expect(await start()).toEqual({ status: 'purged' });
    lookup.release();
    await ending;

    expect(JSON.stringify(phone())).not.toContain(name);
  });

  // The purge clears the rest of the disk before it throws, so the marker is the only key left.
  // That marker is what makes the later attempt possible.
  test('keeps its marker while a secret cannot be removed, and is finished later', async () => {
    vault.entries.set(`coaching.bank.v1.${SOLO_IN_HEX}`, 'an account number');
    vault.before = ({ key }) =>
      key.startsWith('coaching.bank') ? Promise.reject(new Error('locked')) : undefined;

    expect(await resume()).toMatchObject({ message: 'local_account_deletion_cleanup_incomplete' });
    expect([...disk.entries.keys()]).toEqual([MARKER_KEY]);

    vault.before = () => {};
    expect(await resume()).toEqual({ status: 'purged' });
    expect(phone()).toEqual(EMPTY_PHONE);
  });
});

describe('nothing is sent or removed', () => {
  // The first second lets work left over from the sign-in settle. Otherwise its writes could fall
  // between the two snapshots and look like the recovery's.
  async function expectUntouched() {
    await jest.advanceTimersByTimeAsync(1000);
    const before = phone();
    expect(await resume()).toEqual({ status: 'none' });
    expect(sent()).toEqual([]);
    expect(phone()).toEqual(before);
  }

  // In the second half the session is still on the disk but its secret cannot be read. The session
  // key alone must be enough to hold the purge back.
  test('while another member is signed in, even if their session cannot be read just now', async () => {
    storeMarker(confirmedMarker);
    await signIn(service, 'ward');
    await expectUntouched();

    vault.available = false;
    await expectUntouched();
  });

  // After the expiry no session is left to name the other member. Their outbox key is the
  // remaining sign that the phone is not free to be purged.
  test('while another member, whose session has expired, has changes to send', async () => {
    storeMarker(confirmedMarker);
    await signIn(service, 'ward');
    await expireSessionOf('usr_ward');
    await expectUntouched();
  });

  // Neither marker allows a bare status check, so the request itself would have to go out, and
  // that needs a signed-in member.
  test.each([
    ['an unconfirmed request', requestingMarker],
    ['an old confirmation without a token', oldMarker],
  ])('for %s while nobody is signed in', async (_, marker) => {
    storeMarker(marker);
    await signOut();
    await expectUntouched();
  });
});

// The marker is confirmed before the wait starts, so it stays 'server_confirmed'. The owner is
// checked again after the wait; without that second check the purge would hit the newly signed-in
// member's data.
test('a member who signs in during the status check keeps their data', async () => {
  const check = service.hold(STATUS);
  const outcome = start();
  await check.arrived;
  await signIn(service, 'ward');
  check.release();

  expect(await outcome).toEqual({ status: 'none' });
  expect(disk.entries.get('velmo.auth.session')).toContain('usr_ward');
  expect(storedMarker()).toMatchObject({ phase: 'server_confirmed' });
});

describe('the phone keeps everything', () => {
  const RECENT = 'account_deletion_recent_auth_required';

  // Compares the keys but not their values, because the marker may rightly move to another phase.
  // The phase is checked on its own.
  async function expectFailure(error: object, phase: string) {
    const keys = [...disk.entries.keys()];
    expect(await resume()).toMatchObject({ name: 'AccountDeletionRecoveryError', ...error });
    expect([...disk.entries.keys()]).toEqual(keys);
    expect(storedMarker()).toMatchObject({ phase });
  }

  // The code for a recent sign-in counts with status 401, as detail.code or as the bare body, but
  // not in the message of a 403. With an old marker, a 401 or 403 may mean that the account is
  // already closed, so it gets a code of its own. The last column is a piece of the text shown to
  // the member.
  test.each([
    [401, { detail: { code: RECENT } }, requestingMarker, 'recent_auth_required', 'кодом из письма'],
    [401, RECENT, requestingMarker, 'recent_auth_required', 'кодом из письма'],
    [401, { detail: 'invalid_token' }, requestingMarker, 'auth_required', 'Нужно подтвердить'],
    [403, { message: RECENT }, requestingMarker, 'auth_required', 'Нужно подтвердить'],
    [401, { message: RECENT }, oldMarker, 'completion_unverifiable', 'уже закрыл доступ'],
    [403, {}, oldMarker, 'completion_unverifiable', 'Статус старого запроса'],
    [404, {}, requestingMarker, 'server_rejected', 'пока не поддерживает'],
    [502, '<html>', requestingMarker, 'server_rejected', 'временно не завершил'],
    [409, {}, requestingMarker, 'server_rejected', 'не принял запрос'],
  ])('when the request is answered %d %j', async (status, body, marker, code, words) => {
    storeMarker(marker);
    service.fault(REQUEST, { status, body });
    await expectFailure({ code, httpStatus: status, message: expect.stringContaining(words) }, marker.phase);
  });

  // The held request is never released, so only the timeout can end it.
  test('when the request is not answered within ten seconds', async () => {
    service.hold(REQUEST);
    await expectFailure({ code: 'network_unavailable' }, 'requesting');
  });

  // Each row spoils a valid receipt. The last two rows hold values that are fine alone but
  // contradict each other: 'completed' needs auth_revoked to be true, 'processing' needs it to be
  // false. A refused receipt must not confirm the marker, hence the phase 'requesting'.
  test.each([
    { request_id: 'ader_00000000-0000-4000-8000-000000000000' },
    { deletion_request_id: 'adr_1' },
    { status_token: null },
    { decision: 'pending' },
    { membership_status: 'active' },
    { membership_closed_at: ' ' },
    { accepted_at: '' },
    { local_cleanup_authorized: 'true' },
    { status: 'gone' },
    { auth_revoked: 'false' },
    { status: 'completed', auth_revoked: false },
    { status: 'processing', auth_revoked: true },
  ])('when the receipt has %j', async (fields) => {
    service.tamper(REQUEST, (receipt) => ({ ...receipt, ...fields }), { times: 1 });
    await expectFailure({ code: 'receipt_invalid' }, 'requesting');
  });

  // The old marker is sent as a request again, but the receipt does not match the deletion it
  // already names. Accepting it would purge the phone on the word of a different deletion.
  test('when an old marker is answered with the receipt of another deletion', async () => {
    storeMarker(oldMarker);
    await expectFailure({ code: 'receipt_invalid' }, 'server_confirmed');
  });

  // Only 'submitted' and 'processing' lead to another check. Everything here ends the recovery at
  // once, which the single 'status' in the list of sent requests shows.
  test.each([
    [{ status: 200, body: { status: 'manual_hold', auth_revoked: false } }, 'manual_hold'],
    [{ status: 200, body: { status: 'failed', auth_revoked: false } }, 'server_failed'],
    [{ status: 200, body: { status: 'completed', auth_revoked: 'true' } }, 'receipt_invalid'],
    [{ status: 404 }, 'status_unavailable'],
    [{ status: 503 }, 'status_unavailable'],
    [{ status: 500 }, 'server_rejected'],
    [{ lose: 'answer' as const }, 'network_unavailable'],
  ])('when the first status check meets %j', async (fault, code) => {
    service.fault(STATUS, fault);
    await expectFailure({ code }, 'server_confirmed');
    expect(sent()).toEqual(['request', 'status']);
  });

  // The checks fall at 0, 750 and 1500 ms. At 1499 ms two have been sent; one millisecond later
  // the third goes out, and its 'processing' fails the recovery without another pause.
  test('when the third check, 1.5 s after the first, still finds the service at work', async () => {
    await serviceWillReport('processing');
    const outcome = start().catch((error: unknown) => error);
    await jest.advanceTimersByTimeAsync(1499);
    expect(service.requests(STATUS)).toHaveLength(2);
    await jest.advanceTimersByTimeAsync(1);

    expect(await outcome).toMatchObject({ code: 'server_processing' });
    expect(disk.entries.has('velmo.profileData')).toBe(true);
  });
});
