import { clock } from '@/lib/clock';
import type { StoreName } from '@/lib/memberStores';
import { isFigure, isRecord, readList, readRecord } from '@/lib/read';
import { onClear } from '@/lib/session/memberData';
import { createStoredRecord } from '@/lib/storedRecord';

/** One answer of the service, as it came. */
export interface SnapshotCacheEntry {
  /** Names what was asked. */
  identity: string;
  storedAt: number;
  payload: object;
}

/** What a screen does that comes into view. */
type FocusAction = 'cold_load' | 'render_cached' | 'render_cached_and_refresh';

interface SnapshotSettings<Question> {
  maxEntries: number;
  /** Of an entry's JSON text, and of all of them together. */
  maxEntryChars: number;
  maxTotalChars: number;
  maxAgeMs?: number;
  /** How long an entry spares its screen the request. */
  freshMs: number;
  /** The same text for every way to ask the same; null for a question that can't be asked. */
  identify: (question: Question) => string | null;
}

/**
 * The latest answers to a kind of question, so that a screen can show one at once. They belong to nobody: where an
 * answer depends on the member, the identity has to name them. Nothing here fails.
 */
export function createSnapshotCache<Question = void>(name: StoreName, settings: SnapshotSettings<Question>) {
  const { maxEntries, maxEntryChars, maxTotalChars, maxAgeMs = Infinity, freshMs, identify } = settings;
  const record = createStoredRecord<{ entries: SnapshotCacheEntry[] }>(name, {
    version: 1,
    // The record's own fields and commas come on top.
    maxChars: maxTotalChars * 1.1,
    isShared: true,
    decode: ({ entries }) => ({ entries: readList(entries).filter(isEntry) }),
  });

  /** Read from the disk once. From then on neither a full disk nor a passing day takes an answer away. */
  let held: Promise<SnapshotCacheEntry[]> | null = null;
  onClear(name, () => void (held = null));

  const recall = () => (held ??= record.read('').then((stored) => boundedEntries(stored?.entries ?? [])));

  /** An entry too large for the room that is left doesn't cost the smaller ones after it their place. */
  function boundedEntries(entries: SnapshotCacheEntry[]) {
    const kept: SnapshotCacheEntry[] = [];
    const young = entries.filter(({ storedAt }) => clock.now() - storedAt <= maxAgeMs);
    let room = maxTotalChars;
    for (const entry of young.sort((one, next) => next.storedAt - one.storedAt)) {
      if (kept.length === maxEntries) break;
      const size = JSON.stringify(entry).length;
      if (size > room) continue;
      room -= size;
      kept.push(entry);
    }
    return kept;
  }

  async function read(question: Question): Promise<SnapshotCacheEntry | null> {
    const identity = identify(question);
    if (identity === null) return null;
    return (await recall()).find((entry) => entry.identity === identity) ?? null;
  }

  /** False when it can't be kept. An answer that is too large leaves the older one in place. */
  async function write(question: Question, payload: object): Promise<boolean> {
    const identity = identify(question);
    if (identity === null) return false;
    const entry = { identity, storedAt: clock.now(), payload };
    if (JSON.stringify(entry).length > maxEntryChars) return false;
    const next = recall().then((entries) =>
      boundedEntries([entry, ...entries.filter((other) => other.identity !== identity)]),
    );
    held = next;
    const entries = await next;
    // A later answer is stored with this one, and after an erasure nothing is.
    if (held === next) await record.update('', () => ({ entries }));
    return true;
  }

  function focusAction(entry: SnapshotCacheEntry | null, now = clock.now()): FocusAction {
    if (!entry) return 'cold_load';
    const ageMs = now - entry.storedAt;
    // The clock was set back: nobody knows how old it is.
    return ageMs >= 0 && ageMs < freshMs ? 'render_cached' : 'render_cached_and_refresh';
  }

  return { read, write, focusAction };
}

function isEntry(value: unknown): value is SnapshotCacheEntry {
  const { identity, storedAt, payload } = readRecord(value);
  return typeof identity === 'string' && isFigure(storedAt) && storedAt > 0 && isRecord(payload);
}
