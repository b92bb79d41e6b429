import { disk, type DiskAccess } from '@/platform/keyValueStore.memory';
import { restartApp } from '@testing/restartApp';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';

const KEY = 'dorvak:progress-snapshot:v1:42';
const payload = { weightKg: 82.5 };

let store: typeof import('./progressSnapshotStore');

async function restart() {
  restartApp();
  store = await import('./progressSnapshotStore');
}

/** Holds back the next access of that kind; `reached` resolves once it is waiting. */
function holdNext(kind: DiskAccess['kind']) {
  let release = () => {};
  const reached = new Promise<void>((arrive) => {
    disk.before = (access) => {
      if (access.kind !== kind) return;
      disk.before = () => {};
      arrive();
      return new Promise((resolve) => (release = resolve));
    };
  });
  return { reached, release: () => release() };
}

const focusAction = async () => store.progressSnapshotFocusAction(await store.readProgressSnapshot('42'));

beforeEach(restart);

test('a snapshot outlives a restart and is read from the disk once', async () => {
  await store.writeProgressSnapshot(' 42 ', payload);
  await restart();
  disk.before = jest.fn();

  const [first, second] = await Promise.all([
    store.readProgressSnapshot('42'),
    store.readProgressSnapshot('42'),
  ]);
  expect(first?.payload).toEqual(payload);
  expect(second).toBe(first);
  expect(await store.readProgressSnapshot('42')).toBe(first);
  expect(disk.before).toHaveBeenCalledTimes(1);
});

test.each([
  [899_999, 'render_cached'],
  [900_000, 'render_cached_and_refresh'],
  [-1, 'render_cached_and_refresh'],
])('%i ms after a write a focus does %s', async (ageMs, action) => {
  jest.useFakeTimers({ now: 1_000_000 });
  const snapshot = await store.writeProgressSnapshot('42', payload);
  expect(store.progressSnapshotFocusAction(snapshot, 1_000_000 + ageMs)).toBe(action);
});

test.each([
  ['', 'progress_fact_changed'],
  ['x'.repeat(100), 'x'.repeat(80)],
])('an invalidated snapshot is drawn and refreshed, also after a restart (%#)', async (reason, kept) => {
  await store.writeProgressSnapshot('42', payload);
  await store.invalidateProgressSnapshot('42', reason);
  expect(await focusAction()).toBe('render_cached_and_refresh');

  await restart();
  expect(await store.readProgressSnapshot('42')).toMatchObject({ payload, invalidationReason: kept });
  expect(await focusAction()).toBe('render_cached_and_refresh');
});

test('nothing is stored without a user, a payload or a snapshot to invalidate', async () => {
  expect(await store.writeProgressSnapshot(' ', payload)).toBeNull();
  expect(await store.writeProgressSnapshot('42', null)).toBeNull();
  await store.invalidateProgressSnapshot('42');
  expect(disk.entries.size).toBe(0);
});

test.each([{ userId: '7' }, { schemaVersion: 2 }, { updatedAt: 0 }, { payload: null }])(
  'a stored record with %j is deleted',
  async (fault) => {
    disk.entries.set(
      KEY,
      JSON.stringify({ schemaVersion: 1, userId: '42', updatedAt: 5, payload, ...fault }),
    );
    expect(await focusAction()).toBe('cold_load');
    expect(disk.entries.has(KEY)).toBe(false);
  },
);

test('an oversize snapshot lives in memory only and takes the older copy off the disk', async () => {
  await store.writeProgressSnapshot('42', payload);
  await store.writeProgressSnapshot('42', { photo: 'x'.repeat(1_500_000) });
  expect((await store.readProgressSnapshot('42'))?.payload).toHaveProperty('photo');

  await restart();
  expect(await focusAction()).toBe('cold_load');
});

test('a broken disk fails no caller', async () => {
  disk.before = () => Promise.reject(new Error('SQLITE_FULL'));
  expect(await focusAction()).toBe('cold_load');
  await store.writeProgressSnapshot('42', payload);
  expect(await focusAction()).toBe('render_cached');
  await store.invalidateProgressSnapshot('42');
  await store.clearAllProgressSnapshots();
  expect(await focusAction()).toBe('cold_load');
});

test('a slow read does not put an older snapshot over one written meanwhile', async () => {
  await store.writeProgressSnapshot('42', { weightKg: 90 });
  await restart();

  await Promise.all([store.readProgressSnapshot('42'), store.writeProgressSnapshot('42', payload)]);
  expect((await store.readProgressSnapshot('42'))?.payload).toBe(payload);
});

test('clearing one member leaves the others, and clearing all leaves other stores', async () => {
  disk.entries.set('has_seen_welcome', 'true');
  const expectedFence = store.progressSnapshotWriteFence('a/b');
  await store.clearProgressSnapshot('42');
  await store.writeProgressSnapshot('a/b', payload, { expectedFence });
  expect(disk.entries.has('dorvak:progress-snapshot:v1:a%2Fb')).toBe(true);

  await store.clearAllProgressSnapshots();
  expect([...disk.entries.keys()]).toEqual(['has_seen_welcome']);
});

describe.each([
  ['the member’s snapshot', () => store.clearProgressSnapshot('42')],
  ['all snapshots', () => store.clearAllProgressSnapshots()],
])('clearing %s leaves no trace of', (_what, clear) => {
  let expectedFence: string;

  async function expectNoTrace() {
    expect(await store.readProgressSnapshot('42')).toBeNull();
    expect(disk.entries.has(KEY)).toBe(false);
  }

  beforeEach(async () => {
    await store.writeProgressSnapshot('42', payload);
    await restart();
    expectedFence = store.progressSnapshotWriteFence('42');
  });

  test('a load that began before', async () => {
    await clear();
    expect(await store.writeProgressSnapshot('42', payload, { expectedFence })).toBeNull();
    await expectNoTrace();
  });

  test.each([
    ['a write', () => store.writeProgressSnapshot('42', payload, { expectedFence })],
    ['an invalidation', () => store.invalidateProgressSnapshot('42')],
  ])('%s that is on its way to the disk', async (_which, start) => {
    const write = holdNext('set');
    const running = start();
    await write.reached;
    await clear();
    write.release();

    expect(await running).toBeFalsy();
    await expectNoTrace();
  });

  test.each([
    ['a read', () => store.readProgressSnapshot('42')],
    ['an invalidation', () => store.invalidateProgressSnapshot('42')],
  ])('%s that has already found the snapshot on the disk', async (_which, start) => {
    const [result] = await Promise.all([start(), clear()]);
    expect(result).toBeFalsy();
    await expectNoTrace();
  });

  test('an invalidation that the sign-out itself sets off', async () => {
    const removal = holdNext('remove');
    const clearing = clear();
    await removal.reached;
    const invalidating = store.invalidateProgressSnapshot('42', 'mutation_outbox_changed');
    await new Promise(setImmediate);
    removal.release();

    await Promise.all([clearing, invalidating]);
    await expectNoTrace();
  });
});

test.each([
  ['signs out', signOut],
  ['hands the phone to another', (service: TestService) => signIn(service, 'ward')],
])('the snapshot of a member who %s is gone', async (_how, leave) => {
  const service = startService();
  const { user_id } = await signIn(service);
  await store.writeProgressSnapshot(user_id, payload);
  await leave(service);
  expect(await store.readProgressSnapshot(user_id)).toBeNull();
});
