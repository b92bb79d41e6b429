import { disk } from '@/platform/keyValueStore.memory';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { DAY_MS } from './clock';
import { createStoredRecord } from './storedRecord';

const SOLO = 'usr_solo';
const KEY = 'dorvak:progress-snapshot:v1:usr_solo';

const record = createStoredRecord('progress', {
  version: 2,
  maxChars: 200,
  maxAgeMs: DAY_MS,
  maxRecords: 2,
  decode: ({ note }) => ({ note: (note as string).trim() }),
});

const noteOf = async (...scope: string[]) => (await record.read(SOLO, ...scope))?.note;
const append = (text: string) => record.update(SOLO, (stored) => ({ note: (stored?.note ?? '') + text }));
const failEvery = (failing: string) => {
  disk.before = ({ kind }) => (kind === failing ? Promise.reject(new Error('I/O error')) : undefined);
};

let service: TestService;

beforeEach(async () => {
  jest.useFakeTimers();
  service = startService();
  await signIn(service);
  await record.write(SOLO, { note: 'творог' });
});

test.each<[string, (stored: object) => unknown]>([
  ['of another version', (stored) => ({ ...stored, schema_version: 1 })],
  ["of another member's", (stored) => ({ ...stored, userId: 'usr_ward' })],
  ['too old', (stored) => ({ ...stored, storedAt: Date.now() - DAY_MS - 1 })],
  ['from a far future', (stored) => ({ ...stored, storedAt: Date.now() + DAY_MS + 1 })],
  ['too large', (stored) => ({ ...stored, note: 'я'.repeat(200) })],
  ['that makes its decoder throw', (stored) => ({ ...stored, note: 5 })],
  ['that is no record', () => [1]],
])('a record %s counts as none', async (_name, spoil) => {
  expect(await noteOf()).toBe('творог');
  disk.entries.set(KEY, JSON.stringify(spoil(JSON.parse(disk.entries.get(KEY) ?? ''))));
  expect(await record.read(SOLO)).toBeNull();
});

test.each([
  ['is too large', 'я'.repeat(200), ''],
  ['the disk refuses', 'кефир', 'set'],
])('an answer that %s takes the older one along', async (_name, note, failing) => {
  failEvery(failing);
  expect(await record.write(SOLO, { note })).toBe(false);
  expect(await noteOf()).toBeUndefined();
});

test('changes build on each other, and one that cannot read or write loses nothing', async () => {
  void append(' и');
  void append(' кефир');
  expect(await noteOf()).toBe('творог и кефир');

  for (const failing of ['get', 'set']) {
    failEvery(failing);
    expect(await append('!')).toBe(false);
  }
  expect(await noteOf()).toBe('творог и кефир');
});

test('the scope written longest ago makes room', async () => {
  for (const day of ['пн', 'вт', 'пн', 'ср']) {
    jest.advanceTimersByTime(1);
    await record.write(SOLO, { note: day }, day);
  }
  expect(await Promise.all(['пн', 'вт', 'ср'].map((day) => noteOf(day)))).toEqual(['пн', undefined, 'ср']);
});

test('nothing stays of a member who has left, neither a slow write nor a late one', async () => {
  disk.before = ({ kind, keys }) =>
    kind === 'set' && keys.includes(KEY) ? new Promise((resolve) => setTimeout(resolve, 50)) : undefined;
  void record.write(SOLO, { note: 'медленно' });
  await jest.advanceTimersByTimeAsync(1);
  await Promise.all([signOut(), jest.advanceTimersByTimeAsync(100)]);

  expect(await record.write(SOLO, { note: 'поздно' })).toBe(false);
  expect(disk.entries.has(KEY)).toBe(false);
});
