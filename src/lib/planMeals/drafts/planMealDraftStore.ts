/**
 * Unsaved edits of planned meals, shared by the screens that show a meal and kept over a restart. Screens read
 * while they draw, so memory is the truth and the disk follows in the background.
 */
import { keyValueStore } from '@/platform/keyValueStore';
import { clock } from '../../clock';
import { errorFields, log } from '../../log';
import { parseJson, readList, readRecord, readText, type JsonRecord } from '../../read';
import { onClear } from '../../session/memberData';
import { storageKey } from '../../storageKey';
import {
  draftOf,
  draftScopeOf,
  isFresh,
  ownerPartOf,
  readStoredDraft,
  scopeKeyOf,
  surplusOf,
  type DraftScope,
  type PlanMealDraft,
  type PlanMealDraftQuery,
} from './planMealDraft';

const KEY_PREFIX = 'dorvak.planMealDraft.v1:';
const PRUNE_DELAY_MS = 250;

type Listener = (draft: PlanMealDraft | null) => void;
type Trace = (event: string, draft: PlanMealDraft | null, details?: JsonRecord) => void;

// All three by storage key.
const drafts = new Map<string, PlanMealDraft>();
const listeners = new Map<string, Set<Listener>>();
const hydrations = new Map<string, Promise<PlanMealDraft | null>>();

let generation = 0;
let lastPurge: Promise<unknown> = Promise.resolve();
let isPruneScheduled = false;

const keyOf = (scope: DraftScope) => storageKey(KEY_PREFIX, scopeKeyOf(scope));
const ignore = () => {};

/** The one place to watch a draft travel between screens while debugging. Records nothing. */
export const tracePlanMealDraftEvent: Trace = () => {};

function notify(key: string, draft: PlanMealDraft | null) {
  for (const listener of [...(listeners.get(key) ?? [])]) {
    try {
      listener(draft);
    } catch (error) {
      log.warn('A meal draft listener failed', errorFields(error));
    }
  }
}

/** A hydration still on its way would bring back what this replaces, so it is called off. */
function replaceDraft(key: string, draft: PlanMealDraft | null) {
  hydrations.delete(key);
  if (draft) drafts.set(key, draft);
  else drafts.delete(key);
  notify(key, draft);
}

function freshDraft(key: string): PlanMealDraft | null {
  const draft = drafts.get(key);
  if (draft && isFresh(draft.updated_at)) return draft;
  drafts.delete(key);
  return null;
}

export function getPlanMealDraft(query: PlanMealDraftQuery): PlanMealDraft | null {
  const scope = draftScopeOf(query);
  return scope && freshDraft(keyOf(scope));
}

export function getPlanMealDraftById(draftId: string | null | undefined): PlanMealDraft | null {
  const draft = [...drafts.values()].find(({ draft_id }) => draft_id === readText(draftId));
  return draft ? freshDraft(keyOf(draft)) : null;
}

export function subscribePlanMealDraft(query: PlanMealDraftQuery, listener: Listener): () => void {
  const scope = draftScopeOf(query);
  if (!scope) return ignore;
  const key = keyOf(scope);
  listeners.set(key, (listeners.get(key) ?? new Set<Listener>()).add(listener));
  return () => {
    listeners.get(key)?.delete(listener);
    if (listeners.get(key)?.size === 0) listeners.delete(key);
  };
}

export function publishPlanMealDraft(edit: {
  query: PlanMealDraftQuery;
  items: readonly unknown[];
  baseRevision?: unknown;
  dirty?: boolean;
  source?: PlanMealDraft['source'];
}): PlanMealDraft | null {
  const scope = draftScopeOf(edit.query);
  if (!scope) return null;
  const key = keyOf(scope);
  const draft = draftOf(scope, {
    draft_id: drafts.get(key)?.draft_id,
    base_revision: edit.baseRevision,
    updated_at: clock.now(),
    dirty: edit.dirty,
    source: edit.source,
    items: readList(edit.items),
  });
  // Before the listeners: what one of them publishes or clears in reply must reach the disk after this.
  void persist(key, draft);
  replaceDraft(key, draft);
  tracePlanMealDraftEvent('publish', draft);
  schedulePrune();
  return draft;
}

async function persist(key: string, draft: PlanMealDraft) {
  try {
    await keyValueStore.set(key, JSON.stringify(draft));
  } catch {
    tracePlanMealDraftEvent('persist_failed', draft, { reason: 'async_storage_write' });
  }
}

/** Brings a stored draft back into memory. When the meal is edited or cleared meanwhile, that is the result. */
export async function hydratePlanMealDraft(query: PlanMealDraftQuery): Promise<PlanMealDraft | null> {
  const scope = draftScopeOf(query);
  if (!scope) return null;
  const key = keyOf(scope);
  return freshDraft(key) ?? hydrations.get(key) ?? startHydration(key, scope);
}

function startHydration(key: string, scope: DraftScope): Promise<PlanMealDraft | null> {
  const startedIn = generation;
  const hydration: Promise<PlanMealDraft | null> = lastPurge
    .then(() => keyValueStore.get(key))
    .catch(() => null)
    .then((text) => {
      schedulePrune();
      if (hydrations.get(key) !== hydration) return startedIn === generation ? freshDraft(key) : null;
      hydrations.delete(key);
      return text === null ? null : adoptStored(key, readStoredDraft(scope, parseJson(text)));
    });
  hydrations.set(key, hydration);
  return hydration;
}

function adoptStored(key: string, draft: PlanMealDraft | null): PlanMealDraft | null {
  if (draft) {
    replaceDraft(key, draft);
    tracePlanMealDraftEvent('hydrate', draft);
  } else {
    keyValueStore.remove(key).catch(ignore);
  }
  return draft;
}

export function clearPlanMealDraft(query: PlanMealDraftQuery): void {
  const scope = draftScopeOf(query);
  if (!scope) return;
  const key = keyOf(scope);
  const dropped = drafts.get(key) ?? null;
  keyValueStore.remove(key).catch(ignore);
  replaceDraft(key, null);
  tracePlanMealDraftEvent('clear', dropped);
}

/** Those of one member, or of all. Listeners stay. Fails when the stored drafts could not be removed. */
export function clearAllPlanMealDrafts(userId = ''): Promise<void> {
  generation += 1;
  drafts.clear();
  hydrations.clear();
  const purge = storedKeys(userId && ownerPartOf(userId)).then((keys) => keyValueStore.removeMany(keys));
  lastPurge = purge.catch(ignore);
  for (const key of [...listeners.keys()]) notify(key, null);
  return purge;
}

onClear('mealDrafts', () => clearAllPlanMealDrafts());

async function storedKeys(scopePart = ''): Promise<string[]> {
  const prefix = storageKey(KEY_PREFIX, scopePart);
  return (await keyValueStore.keys()).filter((key) => key.startsWith(prefix));
}

/** Put off a little, so that a burst of edits costs one prune. */
function schedulePrune() {
  if (isPruneScheduled) return;
  isPruneScheduled = true;
  setTimeout(() => {
    isPruneScheduled = false;
    for (const draft of surplusOf([...drafts.values()])) drafts.delete(keyOf(draft));
    pruneStored().catch(ignore);
  }, PRUNE_DELAY_MS);
}

async function pruneStored() {
  const keys = await storedKeys();
  const texts = await keyValueStore.getMany(keys);
  const stored = keys.map((key, position) => ({
    key,
    updated_at: Number(readRecord(parseJson(texts[position])).updated_at),
  }));
  const surplus = surplusOf(stored).filter(({ key, updated_at }) => {
    const wasEditedSinceRead = drafts.has(key) && drafts.get(key)?.updated_at !== updated_at;
    return !wasEditedSinceRead;
  });
  if (surplus.length > 0) await keyValueStore.removeMany(surplus.map(({ key }) => key));
}
