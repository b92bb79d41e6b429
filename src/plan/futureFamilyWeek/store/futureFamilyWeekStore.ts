/**
 * The coming family weeks that were accepted, one state for each scope. Memory changes at once and the disk
 * follows. A sign-out leaves the copies where they are: every lookup names viewer, family and members.
 */
import { keyValueStore } from '@/platform/keyValueStore';
import { clock } from '@/lib/clock';
import { createStore } from '@/lib/createStore';
import { onClear } from '@/lib/session/memberData';
import { createFutureWeekDisk, type FutureWeekStorage } from './futureWeekDisk';
import { type FutureFamilyWeekIdentity as Identity, targetScopeKey } from './futureWeekIdentity';
import { labelOf } from './futureWeekIndex';
import {
  type FutureFamilyWeekLookup as Lookup,
  handoffLookupOf,
  matchesHandoff,
  matchesLookup,
} from './futureWeekLookup';
import {
  type FutureFamilyWeekPublicSnapshot as Snapshot,
  readEntityTag,
  readTimestamp,
  snapshotOf,
} from './futureWeekSnapshot';
import {
  EMPTY_STATE,
  failedState,
  type FutureFamilyWeekState as State,
  INITIAL_STATE,
  promotedState,
  readyState,
  refreshingState,
} from './futureWeekState';
import { type LoadQuestion, shouldStartFutureFamilyNetworkLoad } from './loadDecision';
import type { FutureFamilyWeekPublishDecision } from './publishDecision';
import {
  type FamilyMoment,
  futureFamilyRolloverDecision,
  prepareFutureFamilyCurrentWeekAck,
  type RolloverQuestion,
} from './weekBoundary';

/**
 * One scope's store of state, with what is needed to tell whether a disk read is older than what
 * memory holds.
 */
interface Scope extends ReturnType<typeof createStore<State>> {
  /** The store's `changeCount` when the scope last got or lost its week. */
  changedAt: number;
  /**
   * The disk read under way, shared by callers that ask during it. It is cleared when the read
   * ends, so a later call reads the disk again.
   */
  hydration?: Promise<State>;
}

interface Confirmation {
  etag?: string | null;
  now?: number;
}

export type FutureFamilyWeekStore = ReturnType<typeof createFutureFamilyWeekStore>;

export function createFutureFamilyWeekStore(storage: FutureWeekStorage) {
  const disk = createFutureWeekDisk(storage);
  const scopes = new Map<string, Scope>();
  // Reading the disk takes time. Whatever has happened to a scope meanwhile is newer than what was read.
  let changeCount = 0;
  // The `changeCount` of the last `resetMemory`. Scopes made after a reset start with `changedAt`
  // 0, so they cannot show by themselves that an older read is outdated.
  let resetAt = 0;

  // Makes the scope on first use. Identities that differ only in token or expected revision get
  // the same one.
  function scopeOf(identity: Identity): Scope {
    const key = targetScopeKey(identity);
    const scope = scopes.get(key) ?? { ...createStore(INITIAL_STATE), changedAt: 0 };
    scopes.set(key, scope);
    return scope;
  }

  const getState = (identity: Identity) => scopeOf(identity).get();

  // Leaves `changedAt` alone: a refresh mark, a promotion or a persistence error does not make a
  // running disk read outdated.
  function setState(identity: Identity, state: State): State {
    scopeOf(identity).set(state);
    return state;
  }

  // For a week that is published, confirmed or discarded. Counting the change makes
  // `setUnlessOutdated` refuse the result of a read begun earlier.
  function replaceWeek(identity: Identity, state: State): State {
    scopeOf(identity).changedAt = ++changeCount;
    return setState(identity, state);
  }

  // Takes a disk result only if the scope has not changed since the read began. With `readSince`
  // 3, a publish meanwhile sets `changedAt` to 4, so the held state stays and is returned; at 3 or
  // less the result is set.
  function setUnlessOutdated(identity: Identity, state: State, readSince: number): State {
    const isOutdated = Math.max(resetAt, scopeOf(identity).changedAt) > readSince;
    return isOutdated ? getState(identity) : setState(identity, state);
  }

  // A scope key holds neither the revision nor the fence, so the held week must still pass the
  // lookup, by the same test that `hydrate` puts to stored copies.
  function compatibleSnapshot(lookup: Lookup): Snapshot | null {
    const { snapshot } = getState(lookup.identity);
    return snapshot && matchesLookup(labelOf(snapshot), lookup) ? snapshot : null;
  }

  function hydrate(lookup: Lookup): Promise<State> {
    const scope = scopeOf(lookup.identity);
    // Noted before the disk waits for its queued writes, so that a change during that wait counts
    // as newer too.
    const startedAt = changeCount;
    scope.hydration ??= disk
      .find((copy) => matchesLookup(copy, lookup), lookup.todayYmd)
      .then((found) => {
        // Cleared on the scope object that started the read. After a `resetMemory` that object is
        // out of the map, and a new scope's own read is not disturbed.
        scope.hydration = undefined;
        return setUnlessOutdated(lookup.identity, found ? readyState(found) : EMPTY_STATE, startedAt);
      });
    return scope.hydration;
  }

  /** Finds a week that was seen early and has begun, in memory or else on the disk, and promotes it. */
  async function hydrateHandoff(moment: FamilyMoment): Promise<State> {
    const lookup = handoffLookupOf(moment);
    if (!lookup) return failedState(EMPTY_STATE, 'future_family_handoff_lookup_invalid');
    await disk.settled();

    // A scope without a week adds nothing to the list. Of several matches, the one validated last
    // is taken.
    const [held] = [...scopes.values()]
      .flatMap((scope) => scope.get().snapshot ?? [])
      .filter((snapshot) => matchesHandoff(labelOf(snapshot), lookup))
      .sort((a, b) => b.validatedAt - a.validatedAt);
    if (held) return promote(held.identity);

    // Taken after the wait for the disk, because a week published during that wait has already
    // been looked for in memory above.
    const startedAt = changeCount;
    const found = await disk.find((copy) => matchesHandoff(copy, lookup));
    // The lookup names no identity, so the found copy's own identity decides which scope is
    // filled. When nothing is found, no scope is changed.
    return found
      ? setUnlessOutdated(found.identity, promotedState(readyState(found)), startedAt)
      : EMPTY_STATE;
  }

  // Shows an accepted week at once and writes it in the background. Both checks throw before
  // memory or disk is touched.
  function publish({ decision, etag, now }: Confirmation & { decision: FutureFamilyWeekPublishDecision }) {
    if (!decision.accepted) throw new Error('future_family_accepted_decision_required');
    const { identity } = decision;
    // The identity must already be pinned to the accepted revision; one that still expects null is
    // refused here.
    if (identity.expectedViewerStrategyRevision !== decision.viewerStrategyRevision)
      throw new Error('future_family_accepted_decision_invalid');

    // A time that reads as 0 counts as absent, and the clock is used instead.
    const time = readTimestamp(now) || clock.now();
    const receipt = { etag: readEntityTag(etag), storedAt: time, validatedAt: time };
    const snapshot = snapshotOf(decision, { ...receipt, source: 'network' });
    const persisted = disk.schedulePersist(snapshot).then((isStored) => {
      // The scope may hold another week, or none, by the time the write ends. The error is set
      // only if the week that was not stored is still there.
      const shown = getState(identity);
      if (!isStored && shown.snapshot?.storageKey === snapshot.storageKey)
        setState(identity, { ...shown, persistenceError: 'future_family_snapshot_not_persisted' });
      return isStored;
    });
    // Runs before the callback above even if the write is refused for its size, since promise
    // callbacks wait for the running code. The callback therefore finds the new week in place.
    return { state: replaceWeek(identity, readyState(snapshot)), persisted };
  }

  /** Null when no copy is held that the service could have meant. */
  function confirmNotModified({ lookup, etag, now }: Confirmation & { lookup: Lookup }) {
    const held = compatibleSnapshot(lookup);
    if (!held) return null;
    // The week and its `storedAt` stay as they were. A copy stored at 1000 and confirmed at 5000
    // keeps `storedAt` 1000 and gets `validatedAt` 5000, which puts it ahead in `newestFirst`.
    const snapshot: Snapshot = {
      ...held,
      etag: readEntityTag(etag) || held.etag,
      validatedAt: readTimestamp(now) || clock.now(),
      source: 'not_modified',
    };
    // Read before the state is replaced, so that an earlier write's error is carried over into the
    // new state.
    const { persistenceError } = getState(held.identity);
    const persisted = disk.schedulePersist(snapshot);
    return { state: replaceWeek(held.identity, { ...readyState(snapshot), persistenceError }), persisted };
  }

  // Without a held week it returns the empty state but leaves the scope's own state, such as an
  // error, untouched.
  function promote(identity: Identity): State {
    const state = getState(identity);
    return state.snapshot ? setState(identity, promotedState(state)) : EMPTY_STATE;
  }

  /** Forgets the scope's week at once; resolves with the number of stored copies that went. */
  function discard(identity: Identity): Promise<number> {
    const key = targetScopeKey(identity);
    // Matches by scope key, so copies of every revision and token of this week go.
    const removal = disk.remove((copy) => copy.target_scope_key === key);
    // Counts as a change, so a read already under way cannot bring the week back into memory.
    replaceWeek(identity, EMPTY_STATE);
    return removal;
  }

  // Any action other than the two handled here leaves the week as it is. `persisted` then resolves
  // with 0, the same kind of value as a discard gives.
  function rollover(question: RolloverQuestion) {
    const decision = futureFamilyRolloverDecision(question);
    if (decision.action === 'discard_future') return { decision, persisted: discard(question.identity) };
    if (decision.action === 'promote_pending_current') promote(question.identity);
    return { decision, persisted: Promise.resolve(0) };
  }

  // Hands over from the early copy to the real current week. Until the response is acknowledged
  // the early copy is promoted and kept; after that it goes from memory and disk.
  function acknowledgeCurrentWeek(question: FamilyMoment & { snapshot: Snapshot; currentResponse: unknown }) {
    const { identity, fence: futureFence, payload: futurePayload } = question.snapshot;
    const decision = prepareFutureFamilyCurrentWeekAck({ ...question, identity, futureFence, futurePayload });
    return decision.acknowledged
      ? { decision, state: EMPTY_STATE, persisted: discard(identity) }
      : { decision, state: promote(identity), persisted: Promise.resolve(0) };
  }

  return {
    getState,
    subscribe: (identity: Identity, listener: () => void) => scopeOf(identity).subscribe(listener),
    compatibleSnapshot,
    hydrate,
    hydrateHandoff,
    publish,
    confirmNotModified,
    rollover,
    acknowledgeCurrentWeek,
    discard,
    waitForPersistence: disk.settled,
    beginRefresh: (identity: Identity) => setState(identity, refreshingState(getState(identity))),
    failRefresh: (identity: Identity, error: unknown) =>
      setState(identity, failedState(getState(identity), error)),

    // Sends the tag only for a week this lookup accepts. A "not modified" answer carries no week,
    // so `confirmNotModified` must have one to fall back on.
    conditionalHeaders(lookup: Lookup): { 'If-None-Match'?: string } {
      const etag = compatibleSnapshot(lookup)?.etag;
      return etag ? { 'If-None-Match': etag } : {};
    },

    // The two omitted fields are filled in from the lookup and from memory, so a caller cannot
    // contradict what the store holds.
    shouldStartNetworkLoad({
      lookup,
      ...question
    }: Omit<LoadQuestion, 'activeIdentity' | 'hasCompatibleSnapshot'> & { lookup: Lookup }): boolean {
      return shouldStartFutureFamilyNetworkLoad({
        ...question,
        activeIdentity: lookup.identity,
        hasCompatibleSnapshot: compatibleSnapshot(lookup) !== null,
      });
    },

    /** The disk, and the writes on their way to it, stay. */
    resetMemory() {
      scopes.clear();
      // Goes past the start of every running read: one begun at 7 meets a reset at 8, and its
      // result is not set.
      resetAt = ++changeCount;
    },
  };
}

export const futureFamilyWeekStore = createFutureFamilyWeekStore(keyValueStore);

onClear('futureFamilyWeeks', () => {
  futureFamilyWeekStore.resetMemory();
  return futureFamilyWeekStore.waitForPersistence();
});
