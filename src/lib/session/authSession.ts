import { keyValueStore } from '@/platform/keyValueStore';
import { secureStore } from '@/platform/secureStore';
import { errorFields, log } from '../log';
import { isRecord, readText, type JsonRecord } from '../read';
import { createSerialQueue } from '../serialQueue';

export const AUTH_SESSION_KEY = 'velmo.auth.session';
const ACCESS_TOKEN_KEY = 'velmo.auth.accessToken';

export interface AuthSession {
  logged_in: boolean;
  account_id?: string;
  email?: string;
  email_verified: boolean;
  /** The owner of every per-user record on the device. */
  user_id?: string;
  /** Never logged, and never written to the plain store. */
  access_token?: string;
  token_type?: string;
  created_at?: string;
  updated_at?: string;
  last_login_at?: string;
}

const TEXT_FIELDS = [
  'account_id',
  'email',
  'user_id',
  'access_token',
  'token_type',
  'created_at',
  'updated_at',
  'last_login_at',
] as const;

export type AuthHeaders = { Authorization?: string };
type Observer = (session: AuthSession | null) => void;

const observers = new Set<Observer>();
const writes = createSerialQueue();
let published: AuthSession | null = null;
let writeGeneration = 0;
let runningRead: Promise<AuthSession | null> | null = null;

/** The signed-in member's user id; empty for a guest. */
export function signedInUserId(session: AuthSession | null): string {
  return session?.logged_in ? readText(session.user_id) : '';
}

export function authHeadersOf(session: AuthSession | null): AuthHeaders {
  const token = readText(session?.access_token);
  if (!session?.logged_in || !token) return {};
  const type = readText(session.token_type) || 'bearer';
  return { Authorization: `${type.charAt(0).toUpperCase()}${type.slice(1)} ${token}` };
}

export function normalizeAuthSession(record: JsonRecord): AuthSession {
  const session: AuthSession = {
    logged_in: record.logged_in === true,
    email_verified: record.email_verified === true,
  };
  for (const field of TEXT_FIELDS) {
    const text = readText(record[field]);
    if (text) session[field] = text;
  }
  return session;
}

/** The stored session; null when there is none or it cannot be read. Every successful read is published. */
export function getAuthSession(): Promise<AuthSession | null> {
  return loadAuthSession().catch(() => null);
}

/** The user id of whoever is signed in, else empty. */
export const ownIdentity = async (): Promise<string> => signedInUserId(await getAuthSession());

/** Fails when a store does. For work that must not take a hiccup of the disk for a sign-out. */
export function loadAuthSession(): Promise<AuthSession | null> {
  // A screen that opens asks many times at once, and each read has the phone's keystore decrypt the token.
  if (runningRead) return runningRead;
  const read = readAndPublish().finally(() => {
    if (runningRead === read) runningRead = null;
  });
  return (runningRead = read);
}

async function readAndPublish(): Promise<AuthSession | null> {
  const generation = writeGeneration;
  await writes.settled();
  const session = await readStoredSession();
  // Record and token live in two stores: across a write they could be those of two members.
  if (generation !== writeGeneration) return loadAuthSession();
  publish(session);
  return session;
}

/** Never fails. After a failed write observers keep null until the next read. */
export async function setAuthSession(given: AuthSession | null): Promise<void> {
  const session = given && normalizeAuthSession({ ...given });
  const { generation, written } = beginWrite(() => (session ? storeSession(session) : removeSession()));
  try {
    await written;
    if (generation === writeGeneration) publish(session);
  } catch (error) {
    log.warn('setAuthSession error', errorFields(error));
  }
}

export function removeAuthSessionStorage(): Promise<void> {
  return beginWrite(removeSession).written;
}

/** As last read or written; null also before the first read, during a write and after one that failed. */
export const knownAuthSession = () => published;

/** For a first frame, which can't wait for a read. */
export const knownUserId = () => signedInUserId(published);

/** Calls the observer at once with the last published value, which is null until a first read or write. */
export function observeAuthSession(observer: Observer): () => void {
  observers.add(observer);
  notify(observer);
  return () => void observers.delete(observer);
}

/** Queued before it is announced, so that an observer who answers the null with a read waits for the write. */
function beginWrite(write: () => Promise<void>) {
  const begun = { generation: ++writeGeneration, written: writes.run(write) };
  runningRead = null;
  publish(null);
  return begun;
}

function publish(session: AuthSession | null) {
  published = session;
  [...observers].forEach(notify);
}

function notify(observer: Observer) {
  try {
    observer(published);
  } catch {
    // One broken observer must not keep the session from the others.
  }
}

async function readStoredSession(): Promise<AuthSession | null> {
  const text = await keyValueStore.get(AUTH_SESSION_KEY);
  const record: unknown = text ? JSON.parse(text) : null;
  if (!isRecord(record)) return null;
  return normalizeAuthSession({ ...record, access_token: await secureStore.get(ACCESS_TOKEN_KEY) });
}

/** The record goes first and comes back last: wherever this is cut short, nobody holds another's token. */
async function storeSession({ access_token: token, ...record }: AuthSession) {
  await keyValueStore.remove(AUTH_SESSION_KEY);
  await (token ? secureStore.set(ACCESS_TOKEN_KEY, token) : secureStore.remove(ACCESS_TOKEN_KEY));
  await keyValueStore.set(AUTH_SESSION_KEY, JSON.stringify(record));
}

/** The token goes first: a sign-out that fails halfway leaves no secret behind and can be repeated. */
async function removeSession() {
  if (await secureStore.isAvailable()) await secureStore.remove(ACCESS_TOKEN_KEY);
  await keyValueStore.remove(AUTH_SESSION_KEY);
}
