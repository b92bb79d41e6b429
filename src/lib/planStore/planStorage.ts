/** Every change that the plan store makes on the disk, one after another. None of them fails to its caller. */
import { isDiskFull } from '@/platform/diskFull';
import { keyValueStore } from '@/platform/keyValueStore';
import { AUTO_PLAN_SNAPSHOT_KEY_PREFIX } from '../autoPlan/snapshotKeys';
import { clock } from '../clock';
import { log } from '../log';
import { firstText, readRecord } from '../read';
import { createSerialQueue } from '../serialQueue';
import { onClear } from '../session/memberData';
import { utf8ByteLength } from '../utf8ByteLength';
import { forgetAllPlans, replaceState, watchForClear, type HeldScope } from './heldPlans';
import { PLAN_STORE_SCHEMA_VERSION } from './planSnapshotMetadata';
import {
  boundedPersistedIndex,
  indexedKeys,
  MAX_SNAPSHOT_BYTES,
  readIndex,
  writeIndex,
} from './planStorageIndex';
import {
  INDEX_KEY,
  keysWithPrefix,
  LEGACY_FAMILY_DISPLAY_PREFIX,
  LEGACY_LATEST_COPY_PREFIX,
  LEGACY_URL_COPY_PREFIX,
  legacyLatestCopyPrefixOf,
  SNAPSHOT_KEY_PREFIX,
  snapshotKeyPrefixOf,
  storageKey,
} from './planStorageKeys';
import type { PlanScope } from './planStoreQuery';
import type { PlanStoreState, StateWithPlan } from './planStoreState';

const PLAN_COPY_PREFIXES = [SNAPSHOT_KEY_PREFIX, LEGACY_URL_COPY_PREFIX, LEGACY_LATEST_COPY_PREFIX];
const DISPENSABLE_PREFIXES = [AUTO_PLAN_SNAPSHOT_KEY_PREFIX, LEGACY_FAMILY_DISPLAY_PREFIX];
const MAX_ERROR_CODE_LENGTH = 80;

const writes = createSerialQueue();
let lastClear: Promise<void> | undefined;
let pruned = false;

/** Shows the plan at once and stores it in its turn. */
export function holdAndPersist(held: HeldScope, state: StateWithPlan): PlanStoreState {
  // Queued first, so that whatever a listener does to the scope reaches the disk after this.
  queuePersist(held.scope, state);
  return replaceState(held, state);
}

/** Once every plan that is held now has had its turn on the disk. */
export const whenPlansAreStored = (): Promise<void> => writes.run(async () => {});

/** Gives up the scope's plan, on the disk too. */
export function dropPlan(held: HeldScope, state: PlanStoreState): PlanStoreState {
  writes.run(() => keyValueStore.remove(storageKey(held.scope))).catch(() => {});
  return replaceState(held, state);
}

export function removeStoredPlansOf(userId: string): Promise<void> {
  return queueClear(async () => {
    // The legacy copies by address and the family copies name no owner in their keys, so they all go.
    const prefixes = [
      snapshotKeyPrefixOf(userId),
      legacyLatestCopyPrefixOf(userId),
      LEGACY_URL_COPY_PREFIX,
      LEGACY_FAMILY_DISPLAY_PREFIX,
    ];
    await writeIndex(await removeKnownKeys(prefixes));
  });
}

/**
 * Empties the memory at once and the disk after the writes under way. The removal is queued before listeners are
 * told, so that one which hydrates again waits for it.
 */
export async function clearAllPlanStoreSnapshots(): Promise<void> {
  const removal = queueClear(async () => {
    await removeKnownKeys([...PLAN_COPY_PREFIXES, LEGACY_FAMILY_DISPLAY_PREFIX]);
    await keyValueStore.remove(INDEX_KEY);
  });
  forgetAllPlans();
  await removal;
}

onClear('plans', clearAllPlanStoreSnapshots);

/** A read that overtook a clear would bring back what is about to be removed. */
export async function readAfterClears(key: string): Promise<string | null> {
  await lastClear;
  return keyValueStore.get(key);
}

function queueClear(clear: () => Promise<void>): Promise<void> {
  lastClear = writes.run(clear).catch(() => {});
  return lastClear;
}

/** Removes the matching keys that the index or the disk knows of; gives the index entries that are left. */
async function removeKnownKeys(prefixes: string[]) {
  const [index, storedKeys] = await Promise.all([readIndex(), keyValueStore.keys().catch(() => [])]);
  const keys = keysWithPrefix([...indexedKeys(index), ...storedKeys], prefixes);
  await removeStorageKeysBestEffort(keys);
  return index.filter((entry) => !keys.includes(entry.storage_key));
}

function queuePersist(scope: PlanScope, { plan, metadata }: StateWithPlan) {
  const wasCleared = watchForClear(scope.userId);
  const snapshot = { schema_version: PLAN_STORE_SCHEMA_VERSION, plan, metadata };
  writes
    .run(() => persist(storageKey(scope), snapshot, wasCleared))
    .catch((error: unknown) =>
      report('snapshot_write_failed', {
        error_code: storageErrorCode(error),
        storage_full: isDiskFull(error),
      }),
    );
}

async function persist(key: string, snapshot: object, wasCleared: () => boolean) {
  const index = await readIndex();
  if (wasCleared()) return;

  const text = JSON.stringify(snapshot);
  const size_bytes = utf8ByteLength(text);
  const entry = { storage_key: key, touched_at: clock.now(), size_bytes };
  let kept = boundedPersistedIndex([entry, ...index.filter((other) => other.storage_key !== key)]);
  const keptKeys = indexedKeys(kept);

  // An oversize snapshot takes its older copy along, which would otherwise come back at the next start.
  await removeStorageKeysBestEffort([...indexedKeys(index), key].filter((old) => !keptKeys.includes(old)));
  await pruneObsoletePlanStorage(keptKeys, false);

  if (size_bytes > MAX_SNAPSHOT_BYTES) {
    await writeIndex(kept).catch(() => {});
    report('snapshot_skipped_oversize', { size_bytes, max_bytes: MAX_SNAPSHOT_BYTES });
    return;
  }

  try {
    await keyValueStore.set(key, text);
  } catch (error) {
    if (!isDiskFull(error)) throw error;
    const removed_keys = await pruneObsoletePlanStorage([key], true);
    kept = [entry];
    report('snapshot_retry_after_full', { size_bytes, removed_keys });
    await keyValueStore.set(key, text);
  }

  await writeIndex(kept).catch((error: unknown) =>
    report('index_write_failed', { error_code: storageErrorCode(error) }),
  );
  report('snapshot_persisted', { size_bytes, persisted_snapshots: kept.length });
}

/** Lists every key on the disk, so it runs once per process, and again only when the disk is full. */
async function pruneObsoletePlanStorage(keysToKeep: string[], aggressive: boolean): Promise<number> {
  if (pruned && !aggressive) return 0;

  const storedKeys = await keyValueStore.keys().catch((error: unknown) => {
    report('inventory_failed', { aggressive, error_code: storageErrorCode(error) });
    return null;
  });
  if (!storedKeys) return 0;

  const prefixes = aggressive ? [...PLAN_COPY_PREFIXES, ...DISPENSABLE_PREFIXES] : PLAN_COPY_PREFIXES;
  const obsolete = keysWithPrefix(storedKeys, prefixes).filter((key) => !keysToKeep.includes(key));
  const removed_keys = await removeStorageKeysBestEffort(obsolete);
  if (!aggressive && removed_keys === obsolete.length) pruned = true;
  report('cleanup_complete', { aggressive, removed_keys });
  return removed_keys;
}

async function removeStorageKeysBestEffort(keys: string[]): Promise<number> {
  const distinct = [...new Set(keys)];
  try {
    if (distinct.length > 0) await keyValueStore.removeMany(distinct);
    return distinct.length;
  } catch (error) {
    report('cleanup_failed', { key_count: distinct.length, error_code: storageErrorCode(error) });
    return 0;
  }
}

function storageErrorCode(error: unknown): string {
  const { code, name } = readRecord(error);
  return firstText(code, name, 'storage_error').slice(0, MAX_ERROR_CODE_LENGTH);
}

function report(event: string, fields: Record<string, unknown>) {
  log.debug('PLAN_STORAGE', { event, ...fields });
}
