import { appEvents } from '@/platform/appEvents';
import { refusedAuthorization } from '../api/apiAccess';
import { requestAnswer } from '../api/requestJson';
import { clock, MINUTE_MS } from '../clock';
import { errorFields, log } from '../log';
import { profileOwner } from '../profile/profileRecord';
import { discardLocalProfile, storedProfileAuthor } from '../profile/profileStorage';
import {
  detachProfileFromAccount,
  ensureProfileOnServer,
  getFullProfile,
  rebuildProfileFor,
} from '../profile/profileStore';
import { firstString, readRecord, readText } from '../read';
import { createSerialQueue } from '../serialQueue';
import { authFailureCode, isAccountGoneCode, isTerminalAuthCode, readAuthFailure } from './authFailure';
import {
  authHeadersOf,
  type AuthSession,
  getAuthSession,
  knownAuthSession,
  normalizeAuthSession,
  ownIdentity,
  removeAuthSessionStorage,
  setAuthSession,
  signedInUserId,
} from './authSession';
import { clearMemberData, clearUnsentWorkExceptOf } from './memberData';

export { getAuthHeaders, getAuthHeadersForUser } from './authHeaders';
export { getAuthSession, isTerminalAuthCode, setAuthSession };

export const AUTH_SESSION_INVALIDATED_EVENT = 'velmo.auth.session.invalidated';

const VALID_CHECK_REUSE_MS = MINUTE_MS;
const CHECK_TIMEOUT_MS = 8000;
const USER_MISMATCH = 'auth_session_user_mismatch';

export type SessionCheck =
  | { status: 'no_session' }
  | { status: 'valid'; user_id: string }
  | { status: 'invalidated' | 'unavailable'; code: string };

interface BootHydration {
  hydrated: boolean;
  user_id: string;
  auth_status?: SessionCheck['status'];
}

interface AuthFailure {
  /** The session has been ended. */
  handled: boolean;
  code: string;
  payload: unknown;
}

type AccountField = 'user_id' | 'account_id' | 'email' | 'email_verified';
type AccountTime = 'created_at' | 'updated_at' | 'last_login_at';
type ConfirmedAccount = Partial<Record<AccountField | AccountTime, unknown>>;
type ConfirmedTokens = { access_token?: unknown; token_type?: unknown };

/** Sign-ins and session ends take turns, so that one member's clearing never runs into the next one's data. */
const handovers = createSerialQueue();
const checksInFlight = new Map<string, Promise<SessionCheck>>();
let lastValidCheck: { userId: string; completedAt: number } | null = null;
let invalidationInFlight: Promise<boolean> | null = null;

export async function getActiveUserId(): Promise<string> {
  return (await ownIdentity()) || profileOwner(await getFullProfile());
}

/** Never fails. A good answer is reused for a minute unless `force` is set. */
export async function validateStoredAuthSession({ force = false } = {}): Promise<SessionCheck> {
  const session = await getAuthSession();
  const userId = signedInUserId(session);
  const authorization = authHeadersOf(session).Authorization;
  if (!userId || !authorization) return { status: 'no_session' };
  if (!force && wasValidJustNow(userId)) return { status: 'valid', user_id: userId };

  const key = `${userId} ${authorization}`;
  const check =
    checksInFlight.get(key) ??
    checkSession(userId, authorization).then((result) => {
      lastValidCheck = result.status === 'valid' ? { userId, completedAt: clock.now() } : null;
      checksInFlight.delete(key);
      return result;
    });
  checksInFlight.set(key, check);
  return check;
}

function wasValidJustNow(userId: string): boolean {
  if (lastValidCheck?.userId !== userId) return false;
  const ageMs = clock.now() - lastValidCheck.completedAt;
  return ageMs >= 0 && ageMs < VALID_CHECK_REUSE_MS;
}

async function checkSession(userId: string, authorization: string): Promise<SessionCheck> {
  const isChecked = (session: AuthSession | null) =>
    signedInUserId(session) === userId && authHeadersOf(session).Authorization === authorization;
  try {
    const verdict = await askService(userId, authorization);
    if (verdict.status !== 'invalidated' || (await invalidate(verdict.code, isChecked))) return verdict;
    return { status: 'unavailable', code: 'auth_session_changed' };
  } catch {
    return { status: 'unavailable', code: 'network_unavailable' };
  }
}

async function askService(userId: string, authorization: string): Promise<SessionCheck> {
  const { ok, status, payload, json, text } = await requestAnswer('/auth/email/session', {
    query: { t: clock.now() },
    headers: { Authorization: authorization },
    timeoutMs: CHECK_TIMEOUT_MS,
  });
  const code = status === 401 ? authFailureCode(json ?? text) : '';
  if (isTerminalAuthCode(code)) return { status: 'invalidated', code };
  if (!ok) return { status: 'unavailable', code: `http_${status}` };

  const namedUserId = firstString(payload.user_id, readRecord(payload.account).user_id);
  // An answer that names nobody says nothing against the member.
  if (!namedUserId) return { status: 'unavailable', code: 'auth_session_user_missing' };
  return namedUserId === userId
    ? { status: 'valid', user_id: userId }
    : { status: 'invalidated', code: USER_MISMATCH };
}

/** Ends the session if the answer says that its token is dead. Consumes the body of a 401, and of no other. */
export async function handleAuthFailureResponse(response: Response): Promise<AuthFailure> {
  if (response.status !== 401) return { handled: false, code: '', payload: null };

  const { code, payload } = await readAuthFailure(response);
  const refused = refusedAuthorization(response);
  const isRefused = (session: AuthSession | null) => {
    const current = authHeadersOf(session).Authorization;
    return current === undefined || refused === undefined || current === refused;
  };
  return { handled: isTerminalAuthCode(code) && (await invalidate(code, isRefused)), code, payload };
}

export async function invalidateStaleAuthSession(reason = ''): Promise<void> {
  await invalidate(reason || 'terminal_auth_failure', () => true);
}

/** False when the stored session is no longer the one that failed: an old token must not end a new sign-in. */
function invalidate(reason: string, hasFailed: (session: AuthSession | null) => boolean): Promise<boolean> {
  async function run() {
    const ended = await handovers.run(async () => {
      const session = await getAuthSession();
      if (!hasFailed(session)) return false;
      log.debug('AUTH SESSION INVALIDATED', { reason, user_id: session?.user_id });
      await endSession({ isExpectedBack: !isAccountGoneCode(reason) });
      return true;
    });
    if (!ended) return false;

    await detachProfileFromAccount().catch((error: unknown) =>
      log.warn('detachProfileFromAccount after auth invalidation failed', errorFields(error)),
    );
    appEvents.emit(AUTH_SESSION_INVALIDATED_EVENT, { reason });
    return true;
  }

  return (invalidationInFlight ??= run().finally(() => (invalidationInFlight = null)));
}

/** Signs out and clears every member's data. The local profile is the caller's to detach or remove. */
export function clearAuthSession(): Promise<void> {
  return handovers.run(() => endSession({ isExpectedBack: false }));
}

async function endSession({ isExpectedBack }: { isExpectedBack: boolean }) {
  lastValidCheck = null;
  await removeAuthSessionStorage();
  await (isExpectedBack ? clearMemberData('session_end') : clearMemberData('session_end', 'sign_out'));
}

/** Applies a confirmed sign-in. If somebody else had the phone, their data goes and the profile is rebuilt. */
export async function applyLoggedInAccount(
  account: ConfirmedAccount,
  tokens: ConfirmedTokens = {},
): Promise<AuthSession> {
  const session = sessionFor(account, tokens);
  const userId = signedInUserId(session);
  if (!userId) throw new Error('account.user_id is missing');

  try {
    const switched = await handovers.run(() => handOverTo(session));
    await (switched ? rebuildProfileFor(userId) : ensureProfileOnServer(userId));
    return session;
  } finally {
    // A sign-in that fails late leaves its session in place, and the changes that wait for it have no timer.
    void withOutbox((outbox) => outbox.activateMutationOutboxAccount('account_login'));
  }
}

function sessionFor(account: ConfirmedAccount, tokens: ConfirmedTokens): AuthSession {
  const token = readText(tokens.access_token);
  return normalizeAuthSession({
    ...account,
    logged_in: true,
    email_verified: Boolean(account.email_verified),
    access_token: token,
    token_type: token && (readText(tokens.token_type).toLowerCase() || 'bearer'),
  });
}

/** Tells whether it was an account switch. */
async function handOverTo(session: AuthSession): Promise<boolean> {
  const userId = signedInUserId(session);
  const previous = await getAuthSession();
  const previousUserId = previous?.user_id ?? (await storedProfileAuthor());
  const differ = (a?: string | null, b?: string) => Boolean(a && b && a !== b);
  const switched =
    differ(previousUserId, userId) ||
    (previous?.user_id === userId && differ(previous.account_id, session.account_id));

  // Cleared while nobody is signed in: wherever the app is killed, the new session never meets the old data.
  if (switched || previousUserId === null) {
    if (previous) await removeAuthSessionStorage();
    await clearMemberData('session_end', 'account_change');
  } else if (!previous) {
    // A sign-out that was cut short may have left anybody's data behind.
    await clearMemberData('session_end');
  }

  await setAuthSession(session);
  // The write keeps its failures to itself, and what somebody entered must not go for a sign-in that did not happen.
  // Not read back: one failed read would tell of a failed sign-in with the session in place.
  const stored = knownAuthSession();
  if (stored?.user_id !== userId || stored.access_token !== session.access_token) {
    throw new Error('auth_session_not_stored');
  }

  await withOutbox((outbox) =>
    outbox.clearMutationOutboxesExcept({ user_id: userId, account_id: session.account_id }),
  );
  await clearUnsentWorkExceptOf(userId);
  if (switched) await discardLocalProfile();
  return switched;
}

/** Loaded on first use: the outbox reads the session itself, and the first screen does without most of it. */
async function withOutbox(step: (outbox: typeof import('../mutationOutbox/runtime')) => Promise<unknown>) {
  try {
    await step(await import('../mutationOutbox/runtime'));
  } catch (error) {
    log.warn('The outbox missed a sign-in', errorFields(error));
  }
}

/** At start-up, after a sign-in and on every return to the foreground. Never fails. */
export async function hydrateLoggedInProfileOnBoot(): Promise<BootHydration> {
  try {
    // Halfway through a sign-in the local profile is still the previous owner's.
    await handovers.settled();
    const userId = await ownIdentity();
    if (!userId) return { hydrated: false, user_id: '' };

    const { status } = await validateStoredAuthSession();
    if (status !== 'valid') {
      return { hydrated: false, user_id: status === 'invalidated' ? '' : userId, auth_status: status };
    }
    const ensured = await ensureProfileOnServer(userId);
    const hydrated = ensured.status === 'found' || ensured.status === 'synced';
    return { hydrated, user_id: userId, auth_status: status };
  } catch (error) {
    log.warn('hydrateLoggedInProfileOnBoot error', errorFields(error));
    return { hydrated: false, user_id: '' };
  }
}
