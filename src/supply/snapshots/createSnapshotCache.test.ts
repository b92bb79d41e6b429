/*
 * Runs the snapshot cache against a disk in memory and a clock that the tests move. Most tests use
 * a cache with tiny limits, so that a few entries reach them; the last one goes through the real
 * programme cache. A restart of the app is played by making a new cache, which remembers nothing
 * and has to read the disk again.
 */
import { clearMemberData } from '@/lib/session/memberData';
import { disk } from '@/platform/keyValueStore.memory';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { createSnapshotCache } from './createSnapshotCache';
import { readSupplyProgramSnapshot, writeSupplyProgramSnapshot } from './supplyProgramSnapshots';

/**
 * Has to be the key that the stored record really uses, since the tests look into the disk and
 * change it there.
 */
const KEY = 'velmo.supplyProgramSnapshots.v1';
const AGE_MS = 1000;

const startCache = () =>
  createSnapshotCache<string>('supplyPrograms', {
    maxEntries: 3,
    maxEntryChars: 300,
    maxTotalChars: 500,
    maxAgeMs: AGE_MS,
    freshMs: 100,
    identify: (question) => question || null,
  });
/**
 * Replaced within a test to play a restart; the helpers below use whichever cache is current.
 */
let cache = startCache();

const write = async (question: string, chars = 1) => {
  // Gives each answer a later `storedAt` than the one before, so "newest" is never a tie.
  jest.advanceTimersByTime(1);
  return cache.write(question, { text: 'я'.repeat(chars) });
};

/**
 * Returns those of the questions that have an entry, in the order asked, not by age.
 */
const known = async (...questions: string[]) => {
  const entries = await Promise.all(questions.map((question) => cache.read(question)));
  return questions.filter((_, at) => entries[at]);
};

beforeEach(() => {
  jest.useFakeTimers();
  cache = startCache();
});

test('the newest answers stay, and a large one is passed over without the smaller ones behind it', async () => {
  await write('первая');
  await write('большая', 200);
  await write('третья', 200);
  // With 200 letters an entry takes about 268 characters. After "третья" some 232 of the 500 are
  // left: too few for "большая", enough for "первая" with its 69.
  expect(await known('первая', 'большая', 'третья')).toEqual(['первая', 'третья']);

  await write('четвёртая');
  await write('пятая');
  // "первая" would still fit by size, so here it is the limit of three entries that drops it.
  expect(await known('первая', 'третья', 'четвёртая', 'пятая')).toEqual(['третья', 'четвёртая', 'пятая']);
});

test('an answer that is too large leaves the older one, and writes at one moment lose nothing', async () => {
  // The second write starts from the first one's pending list, not from the disk, so both stay.
  await Promise.all([cache.write('один', {}), cache.write('два', {})]);
  expect(await write('один', 300)).toBe(false);
  expect(await known('один', 'два', '')).toEqual(['один', 'два']);
});

test('only a young answer spares the request, and a very old one is not shown after a restart', async () => {
  await cache.write('вопрос', {});
  const entry = await cache.read('вопрос');
  const { storedAt = 0 } = entry ?? {};
  expect(cache.focusAction(null)).toBe('cold_load');
  // Fresh means from 0 up to, but not including, 100 ms; an age of -1 comes from a clock set back.
  expect([-1, 0, 99, 100].map((ageMs) => cache.focusAction(entry, storedAt + ageMs))).toEqual([
    'render_cached_and_refresh',
    'render_cached',
    'render_cached',
    'render_cached_and_refresh',
  ]);
  jest.advanceTimersByTime(AGE_MS);
  cache = startCache();
  // Exactly 1000 ms old is still young enough. This read also loads the entry into memory, which
  // is why it outlasts the next millisecond.
  expect(await known('вопрос')).toEqual(['вопрос']);
  jest.advanceTimersByTime(1);
  expect(await known('вопрос')).toEqual(['вопрос']);
  cache = startCache();
  expect(await known('вопрос')).toEqual([]);
});

test('what a full disk refuses is known until the app ends, or until an erasure, which nothing outlives', async () => {
  await cache.write('вопрос', { text: 'старый' });
  disk.before = ({ kind }) => {
    if (kind === 'set') throw new Error('disk full');
  };
  await cache.write('вопрос', { text: 'новый' });
  expect((await cache.read('вопрос'))?.payload).toEqual({ text: 'новый' });
  // A new cache sees only the disk, where the refused write changed nothing.
  expect((await startCache().read('вопрос'))?.payload).toEqual({ text: 'старый' });

  disk.before = () => {};
  // Not awaited yet, so the erasure comes while this write is under way.
  const writing = cache.write('поздний', {});
  await clearMemberData('erasure');
  await writing;
  expect([await known('вопрос', 'поздний'), disk.entries.has(KEY)]).toEqual([[], false]);
});

test('a damaged entry goes alone', async () => {
  await cache.write('целая', {});
  const stored = JSON.parse(disk.entries.get(KEY) ?? '');
  // Sound but for its null payload, so that alone is what gets it dropped.
  stored.entries.unshift({ identity: 'пустая', storedAt: Date.now(), payload: null });
  disk.entries.set(KEY, JSON.stringify(stored));
  cache = startCache();
  expect(await known('пустая', 'целая')).toEqual(['целая']);
});

test('a programme is found again by whoever asked for it, also after a sign-in', async () => {
  const question = { userId: 'guest', programId: 'Protein_Module ', queryKey: 'weight_kg=80' };
  await writeSupplyProgramSnapshot(question, { id: 'protein_module' });
  await signIn(startService());

  // The id differs in case and in a trailing space, yet gives the same identity.
  expect(await readSupplyProgramSnapshot({ ...question, programId: 'protein_module' })).not.toBeNull();
  expect(await readSupplyProgramSnapshot({ ...question, userId: 'usr_solo' })).toBeNull();
  expect(await readSupplyProgramSnapshot({ ...question, queryKey: 'weight_kg=78' })).toBeNull();
  // A blank part makes a question that can't be asked, so nothing is stored.
  expect(await writeSupplyProgramSnapshot({ ...question, queryKey: ' ' }, {})).toBe(false);
});
