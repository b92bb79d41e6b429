import { disk } from '@/platform/keyValueStore.memory';
import { restartApp } from '@testing/restartApp';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { personalPurchase } from './mutationOutbox/mutations.fixture';

const SOLO = { user_id: 'usr_solo', account_id: 'acc_solo' };
const RECORDS = {
  plan: 'dorvak:plan-store:snapshot:',
  progress: 'dorvak:progress-snapshot:',
  shoppingList: 'dorvak:shopping-list-store:snapshot:',
  outbox: 'dorvak:mutation-outbox:v1:',
};
const EVERYTHING = Object.keys(RECORDS);

let service: TestService;
let session: typeof import('./session/authSessionService');

const settle = () => jest.advanceTimersByTimeAsync(0);

async function solosRecords() {
  await settle();
  const keys = [...disk.entries.keys()].filter((key) => key.includes(SOLO.user_id));
  return Object.entries(RECORDS)
    .filter(([, prefix]) => keys.some((key) => key.startsWith(prefix)))
    .map(([name]) => name);
}

function refuseSession(code: string) {
  service.refuseTokens('solo', code);
  return session.validateStoredAuthSession();
}

/** Every test starts on a phone full of one member's data, in an app that has loaded none of the stores. */
beforeEach(async () => {
  jest.useFakeTimers({ now: new Date('2026-03-11T10:00:00Z') });
  service = startService();
  restartApp();
  await signIn(service);
  const userId = SOLO.user_id;
  await (await import('./planStore/planRefresh')).refreshPlanSnapshot({ userId });
  await (await import('./progress/progressSnapshotStore')).writeProgressSnapshot(userId, { weight: 82 });
  await (
    await import('./shoppingListStore/shoppingListStore')
  ).writeShoppingListSnapshot({
    query: { accountId: SOLO.account_id, userId, context: 'personal', mode: 'mine' },
    data: { ok: true, week_key: '2026-03-09', items: [], groups: [] },
  });
  await (
    await import('./mutationOutbox/runtime')
  ).enqueueMutation(personalPurchase('oats', true, { actor: SOLO }));
  expect(await solosRecords()).toEqual(EVERYTHING);

  restartApp();
  session = await import('./session/authSessionService');
});

test('a dead token ends the session once, and takes everything but the unsent change', async () => {
  const onEnd = jest.fn();
  (await import('@/platform/appEvents')).appEvents.listen(session.AUTH_SESSION_INVALIDATED_EVENT, onEnd);
  service.refuseTokens('solo', 'token_expired');

  const checks = await Promise.all([1, 2, 3].map(() => session.validateStoredAuthSession()));

  expect(checks).toEqual(Array(3).fill({ status: 'invalidated', code: 'token_expired' }));
  expect(service.requests('GET /auth/email/session')).toHaveLength(1);
  expect(onEnd.mock.calls).toEqual([[{ reason: 'token_expired' }]]);
  expect(await session.getAuthSession()).toBeNull();
  expect(await solosRecords()).toEqual(['outbox']);
  expect(JSON.parse(disk.entries.get('velmo.profileData') ?? '').basic.user_id).toMatch(/^u_/);
});

test.each([
  ['solo', ['usr_solo']],
  ['ward', []],
])('after a dead token and a sign-in of %s, the unsent change is sent for %j', async (who, senders) => {
  const sentFor: string[] = [];
  const { registerMutationHandler } = await import('./mutationOutbox/handlerRegistry');
  registerMutationHandler('shopping.personal.item.set-purchased.v1', (_operation, { identity }) => {
    sentFor.push(identity.user_id);
    return { ok: true };
  });
  await refuseSession('token_expired');

  await signIn(service, who);
  await settle();

  expect(sentFor).toEqual(senders);
  expect([...disk.entries.values()].join()).not.toContain('set-purchased');
});

test.each<[string, () => Promise<unknown>, string[]]>([
  ['a passing 401 keeps', () => refuseSession('try_later'), EVERYTHING],
  ['signing in again keeps', () => signIn(service), EVERYTHING],
  ['an account that is gone takes', () => refuseSession('user_not_registered'), []],
  ['signing out takes', signOut, []],
  ['deleting the account takes', () => session.clearAuthSession(), []],
  ["another member's sign-in takes", () => signIn(service, 'ward'), []],
  [
    'the same user under another account id loses',
    () => session.applyLoggedInAccount({ ...SOLO, account_id: 'acc_other' }, service.signIn().auth),
    [],
  ],
])('%s all of the data', async (_name, happen, left) => {
  await happen();
  expect(await solosRecords()).toEqual(left);
});

test('a store that cannot be cleared holds up neither the others nor the sign-out', async () => {
  disk.before = ({ kind, keys }) => {
    if (kind === 'remove' && keys.some((key) => key.startsWith(RECORDS.outbox))) throw new Error('I/O error');
  };
  await signOut();
  expect(await solosRecords()).toEqual(['outbox']);
});

test('nothing is cleared while the session itself cannot be removed', async () => {
  disk.before = ({ kind, keys }) => {
    if (kind === 'remove' && keys.includes('velmo.auth.session')) throw new Error('I/O error');
  };
  await expect(signOut()).rejects.toThrow('I/O error');
  expect(await solosRecords()).toEqual(EVERYTHING);
});

test.each(['with', 'without'])(
  'what a killed sign-out has left on a phone %s a profile goes with the next sign-in',
  async (has) => {
    if (has === 'without') disk.entries.delete('velmo.profileData');
    disk.before = ({ kind }) => void (kind === 'keys' && restartApp());
    void signOut();
    expect(await solosRecords()).toEqual(EVERYTHING);
    expect(disk.entries.has('velmo.auth.session')).toBe(false);
    disk.before = () => {};

    await signIn(service, 'ward');

    expect(await solosRecords()).toEqual([]);
    expect([...disk.entries.values()].join()).not.toContain(SOLO.user_id);
  },
);

test("a sign-in that is killed once its session is stored has left nothing of the former member's to show", async () => {
  disk.entries.set('velmo_water_ml_by_ymd:2026-03-11', '500');
  disk.before = () => void (disk.entries.get('velmo.auth.session')?.includes('usr_ward') && restartApp());
  void signIn(service, 'ward');

  expect(await solosRecords()).toEqual(['outbox']);
  expect(disk.entries.has('velmo_water_ml_by_ymd:2026-03-11')).toBe(false);
});

test("a loaded store's keys are removed after the write that it still had on its way", async () => {
  const { onClear } = await import('./session/memberData');
  let finishWrite = () => {};
  onClear('knownFamily', () => new Promise<void>((resolve) => (finishWrite = resolve)));
  const signingOut = session.clearAuthSession();
  await settle();

  disk.entries.set('dorvak:known-family:v1', 'late');
  finishWrite();
  await signingOut;

  expect(disk.entries.has('dorvak:known-family:v1')).toBe(false);
});

test.each([
  ['solo', ['unsent:usr_solo', 'unsent:usr_solo:monday']],
  ['ward', []],
])('of what waits for a sign-out, a dead token and a sign-in of %s leave %j', async (who, left) => {
  const { memberStores } = await import('./memberStores');
  const { onClear } = await import('./session/memberData');
  memberStores.journey = { until: 'sign_out', keys: ['unsent:*'] };
  const forget = jest.fn();
  onClear('journey', forget);
  for (const owner of ['usr_solo', 'usr_solo:monday', 'usr_solo2']) disk.entries.set(`unsent:${owner}`, '{}');

  await refuseSession('token_expired');
  await signIn(service, who);

  expect([...disk.entries.keys()].filter((key) => key.startsWith('unsent:'))).toEqual(left);
  expect(forget).toHaveBeenCalled();
});

test("an erasure is not ready while a store's own step before it fails", async () => {
  const { memberStores } = await import('./memberStores');
  const { prepareErasure } = await import('./session/memberData');
  memberStores.phone.beforeErasure = jest.fn().mockRejectedValueOnce(new Error('busy'));

  expect(await prepareErasure(SOLO.user_id)).toBe(false);
  expect(await prepareErasure(SOLO.user_id)).toBe(true);
});
