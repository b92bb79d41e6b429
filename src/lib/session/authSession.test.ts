/*
 * Checks how the session is stored, read and announced, against in-memory stores whose `before`
 * hooks can delay or fail a single operation. Each test that needs the module starts the app anew
 * and collects in `seen` what observers are told. The order in `seen` matters as much as the
 * stored result, because a write announces null before it announces its session.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { vault } from '@/platform/secureStore.memory';
import { restartApp } from '@testing/restartApp';
import { authHeadersOf, signedInUserId, type AuthSession } from './authSession';

const KEY = 'velmo.auth.session';

/**
 * The token carries its user's name, so a record paired with another member's token fails the
 * comparison.
 */
const sessionOf = (user: string): AuthSession => ({
  logged_in: true,
  email_verified: true,
  user_id: user,
  access_token: `token-of-${user}`,
  token_type: 'bearer',
});

async function startApp() {
  restartApp();
  const app = await import('./authSession');
  const seen: (string | null)[] = [];
  // Null stays null here, while a session without a signed-in user would show up as an empty
  // string.
  app.observeAuthSession((session) => seen.push(session && signedInUserId(session)));
  return { ...app, seen };
}

function fail(): never {
  throw new Error('SQLITE_FULL');
}

test('a session outlives the app, its token never touches the plain store, and removal takes both', async () => {
  await (await startApp()).setAuthSession(sessionOf('anna'));
  expect(disk.entries.get(KEY)).not.toContain('token-of');

  const app = await startApp();
  expect(await app.getAuthSession()).toEqual(sessionOf('anna'));
  await app.removeAuthSessionStorage();
  // Null on subscribing, anna from the read, null again when the removal begins.
  expect(app.seen).toEqual([null, 'anna', null]);
  expect([disk.entries.size, vault.entries.size]).toEqual([0, 0]);
});

test('of two overlapping writes observers see only the second, even beside a broken observer', async () => {
  const app = await startApp();
  app.observeAuthSession(fail);
  const later = jest.fn();
  app.observeAuthSession(later);

  await Promise.all([app.setAuthSession(sessionOf('anna')), app.setAuthSession(sessionOf('boris'))]);

  // One null on subscribing and one as each write begins. Anna's write ends with generation 1
  // while the counter is at 2, so it is not published.
  expect(app.seen).toEqual([null, null, null, 'boris']);
  expect(later).toHaveBeenLastCalledWith(sessionOf('boris'));
  expect(await app.getAuthSession()).toEqual(sessionOf('boris'));
});

test("a read overtaken by a sign-in neither publishes the old member nor gives them the new one's token", async () => {
  const app = await startApp();
  await app.setAuthSession(sessionOf('anna'));
  app.seen.length = 0;
  // Runs between reading anna's record and reading the token. The hook disarms itself first, or
  // the sign-in's own use of the vault would call it again.
  vault.before = () => {
    vault.before = () => {};
    return app.setAuthSession(sessionOf('boris'));
  };

  expect(await app.getAuthSession()).toEqual(sessionOf('boris'));
  expect(app.seen).not.toContain('anna');
});

test('reads that overlap ask the secure store once, and a later one asks it again', async () => {
  const app = await startApp();
  await app.setAuthSession(sessionOf('anna'));
  const asked = (vault.before = jest.fn());

  const sessions = await Promise.all([app.getAuthSession(), app.loadAuthSession()]);
  expect(sessions).toEqual([sessionOf('anna'), sessionOf('anna')]);
  expect(asked).toHaveBeenCalledTimes(1);
  await app.getAuthSession();
  expect(asked).toHaveBeenCalledTimes(2);
});

test('an observer who reads as soon as a write is announced gets the new session, not a sign-out', async () => {
  const app = await startApp();
  await app.setAuthSession(sessionOf('anna'));
  let read: Promise<AuthSession | null> | undefined;
  // Skips the call made on subscribing, which brings anna, and reads at the first null, while
  // boris's write is still queued.
  app.observeAuthSession((session) => void (session ?? (read ??= app.getAuthSession())));

  await app.setAuthSession(sessionOf('boris'));

  expect(await read).toEqual(sessionOf('boris'));
});

test("a write that fails halfway is silent and leaves nobody with another's token", async () => {
  const app = await startApp();
  await app.setAuthSession(sessionOf('anna'));
  // Only the last step of storing fails: anna's record is already gone and the vault holds boris's
  // token, which without a record belongs to nobody.
  disk.before = ({ kind }) => (kind === 'set' ? fail() : undefined);

  await app.setAuthSession(sessionOf('boris'));

  expect(app.seen.at(-1)).toBeNull();
  expect(await app.getAuthSession()).toBeNull();
});

// The first null comes from subscribing. 42 parses and gives a second one; broken text makes the
// read throw before it publishes.
test.each([
  ['JSON that is no record is published as no session', '42', [null, null]],
  ['text that is no JSON is not published', '{oops', [null]],
])('stored %s, and stays where it is', async (_name, stored, seen) => {
  disk.entries.set(KEY, stored);
  const app = await startApp();
  expect(await app.getAuthSession()).toBeNull();
  expect(app.seen).toEqual(seen);
  expect(disk.entries.get(KEY)).toBe(stored);
});

test('a stored record is read field by field', async () => {
  // Only a real `true` counts as logged in, a blank text drops its field, and the number 7 becomes
  // text.
  disk.entries.set(
    KEY,
    JSON.stringify({ logged_in: 'true', user_id: '  ', account_id: 7, token_type: 'Bearer' }),
  );
  expect(await (await startApp()).getAuthSession()).toStrictEqual({
    logged_in: false,
    email_verified: false,
    account_id: '7',
    token_type: 'Bearer',
  });
});

// Only the first letter of the type is raised, so dPoP becomes DPoP; a missing type counts as
// bearer.
test.each<[Partial<AuthSession>, string | undefined]>([
  [{ token_type: undefined }, 'Bearer token-of-anna'],
  [{ token_type: 'dPoP' }, 'DPoP token-of-anna'],
  [{ access_token: ' ' }, undefined],
  [{ logged_in: false }, undefined],
])('a session with %j authorises with %s', (change, header) => {
  expect(authHeadersOf({ ...sessionOf('anna'), ...change }).Authorization).toBe(header);
});
