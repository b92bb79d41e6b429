/*
 * Runs the snapshot cache against an in-memory disk and compares which hand-offs remain after
 * opening, writing and signing out. `seed` puts entries straight into the store, and `storedTimes`
 * reports them by the last part of their keys. Timers are fake, so pending work has to be flushed
 * before the disk is inspected.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { signIn, signOut } from '@testing/signIn';
import { startService } from '@testing/startService';
import {
  clearAutoPlanSnapshots,
  openAutoPlanSnapshot,
  writeAutoPlanSnapshotBestEffort,
} from './snapshotCache';

const PREFIX = 'dorvak.autoPlanSnapshot.v1:';

/**
 * The time must stay the last part, because the cache takes a hand-off's age from what follows the
 * final colon.
 */
const keyAt = (time: string) => `personal:2026-03-11:2:lunch:${time}`;
/**
 * Opening starts the pruning without waiting for it; without this flush the keys could be read too
 * early.
 */
const settle = () => jest.advanceTimersByTimeAsync(0);

function seed(times: string) {
  for (const time of times.split(' ')) disk.entries.set(PREFIX + keyAt(time), `{"at":"${time}"}`);
}

async function storedTimes() {
  await settle();
  const keys = [...disk.entries.keys()].filter((key) => key.startsWith(PREFIX));
  return keys.map((key) => key.split(':').at(-1)).join(' ');
}

function refuseWrites(isFull: () => boolean) {
  const attempts = jest.fn(isFull);
  // Only writes are counted and refused, so removals still work and can make room.
  disk.before = ({ kind }) => {
    if (kind === 'set' && attempts()) throw new Error('database or disk is full');
  };
  return attempts;
}

beforeEach(() => void jest.useFakeTimers());

// With 1 open, the five newest others are 10, 6, 5, 4 and 3, so 2 goes. Times compare as numbers,
// which makes 10 the newest, and "x" counts as 0.
test.each([
  ['the opened one stays although it is the oldest', '1 2 3 4 5 6 10', '1', '1 3 4 5 6 10'],
  ['a place is kept for one that is not stored yet', '1 2 3 4 5 6', '7', '2 3 4 5 6'],
  ['five are not too many', '1 2 3 4 5', '7', '1 2 3 4 5'],
  ['without a key six stay, and one without a time goes first', '1 2 3 x 4 5 6', '', '1 2 3 4 5 6'],
])('when the editor opens, %s', async (_name, before, opened, after) => {
  seed(before);
  disk.entries.set('velmo.deviceId', 'u_1');
  await openAutoPlanSnapshot(opened && keyAt(opened));
  expect(await storedTimes()).toBe(after);
  expect(disk.entries.has('velmo.deviceId')).toBe(true);
});

test.each([
  ['{"ymd":"2026-03-11"}', { ymd: '2026-03-11' }],
  ['[]', null],
  ['{"cut', null],
])('%s on the disk opens as %j, and stays there', async (text, snapshot) => {
  disk.entries.set(PREFIX + keyAt('1'), text);
  expect(await openAutoPlanSnapshot(keyAt('1'))).toEqual(snapshot);
  expect(await storedTimes()).toBe('1');
});

test('a disk that cannot be read means no snapshot', async () => {
  seed('1');
  disk.before = () => Promise.reject(new Error('I/O error'));
  expect(await openAutoPlanSnapshot(keyAt('1'))).toBeNull();
});

// With room for six, the first write is refused, pruning removes 1, and the second write finds
// five entries and succeeds. On a disk that stays full the oldest is lost all the same.
test.each([
  ['at once', 99, true, 1, '2 3 4 5 6 7'],
  ['once the oldest has made room', 6, true, 2, '2 3 4 5 6 7'],
  ['never on a disk that stays full', 0, false, 2, '2 3 4 5 6'],
])('a seventh hand-off is stored %s', async (_name, capacity, isStored, attemptCount, after) => {
  seed('1 2 3 4 5 6');
  const attempts = refuseWrites(() => disk.entries.size >= capacity);
  expect(await writeAutoPlanSnapshotBestEffort(keyAt('7'), {})).toBe(isStored);
  expect(attempts).toHaveBeenCalledTimes(attemptCount);
  expect(await storedTimes()).toBe(after);
});

test.each(['signs out', 'is followed by another'])(
  'no hand-off stays when the member %s',
  async (leaving) => {
    const service = startService();
    await signIn(service);
    seed('1 2');
    // Nothing here calls the clearing function; it runs through its `onClear` registration.
    await (leaving === 'signs out' ? signOut() : signIn(service, 'ward'));
    expect(await storedTimes()).toBe('');
  },
);

test('a refused write is not repeated behind a sign-out', async () => {
  // Only the first write is refused, so a second would succeed. What prevents it is the
  // generation, which the clearing raises while the first write is still pending.
  refuseWrites(() => false).mockReturnValueOnce(true);
  const writing = writeAutoPlanSnapshotBestEffort(keyAt('1'), { weight_kg: 82 });
  await clearAutoPlanSnapshots();
  expect(await writing).toBe(false);
  expect(await storedTimes()).toBe('');
});
