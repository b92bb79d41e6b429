import { createSignal } from '@/platform/signal';
import { createNewestRun } from './newestRun';
import { ownIdentity } from './session/authSession';
import { memberTurn, watchMember } from './session/memberTurn';
import { WrongMemberError } from './session/wrongMemberError';

export type ResourceState<Value> =
  | { kind: 'loading' }
  | { kind: 'failed'; error: unknown }
  /** With `refreshError`, the value is an older one: the last load failed. */
  | { kind: 'ready'; value: Value; refreshError?: unknown };

/** Can be spread into a request. The user id is empty for a guest. */
export interface Asker {
  userId: string;
  signal?: AbortSignal;
}

export type Resource<Value> = ReturnType<typeof createResource<Value>>;

const LOADING = { kind: 'loading' } as const;

/** Of all resources, so that a member's values go at one stroke, also where nobody is looking at them. */
let states = new WeakMap<object, ResourceState<unknown>>();
memberTurn.subscribe(() => (states = new WeakMap()));

/**
 * One thing that is loaded for whoever holds the phone, and is `loading` again the moment that changes.
 * It listens to nothing while nobody listens to it, so a screen may make its own and drop it.
 */
export function createResource<Value>(fetchValue: (asker: Asker) => Promise<Value>) {
  const changes = createSignal();
  const loads = createNewestRun();
  /** Whether the last load has been answered. Until then the value is an older one. */
  let isFresh = false;

  const get = () => (states.get(changes) ?? LOADING) as ResourceState<Value>;

  function set(state: ResourceState<Value>) {
    states.set(changes, state);
    changes.emit();
  }

  /** Forgets the value, for lists of which none may stay after a failure or while they are read anew. */
  const empty = (error?: unknown) => set(error ? { kind: 'failed', error } : LOADING);

  /** Never fails. Gives the state that it brought about, or null when a newer load or a change took over. */
  async function load(): Promise<ResourceState<Value> | null> {
    const run = loads.begin();
    isFresh = false;
    if (get().kind === 'failed') set(LOADING);
    const userId = await ownIdentity();
    if (!run.isCurrent()) return null;
    try {
      const value = await fetchValue({ userId, signal: run.signal });
      if (!run.isCurrent()) return null;
      isFresh = true;
      set({ kind: 'ready', value });
    } catch (error) {
      if (!run.isCurrent()) return null;
      const shown = get();
      set(shown.kind === 'ready' ? { ...shown, refreshError: error } : { kind: 'failed', error });
    }
    return get();
  }

  /**
   * Sends a write and lays its answer over the value, unless the member has changed meanwhile. Fails as the
   * write does. A load that is still out is begun anew: it may have been answered before the write. One that
   * came back meanwhile may already show the write, so `apply` should replace by id rather than append.
   */
  async function change<Result>(
    write: (asker: Asker) => Promise<Result>,
    apply: (value: Value, result: Result) => Value,
  ): Promise<Result> {
    const isSameMember = watchMember();
    const userId = await ownIdentity();
    // The session read waits for a sign-in that is under way, and would give the next member's id.
    if (!isSameMember()) throw new WrongMemberError('Аккаунт сменился. Изменение не отправлено.');
    const result = await write({ userId });
    if (!isSameMember()) return result;

    const shown = get();
    if (shown.kind === 'ready') set({ kind: 'ready', value: apply(shown.value, result) });
    if (shown.kind !== 'ready' || !isFresh) void load();
    return result;
  }

  function subscribe(listener: () => void): () => void {
    const stops = [changes.listen(listener), memberTurn.subscribe(listener)];
    return () => stops.forEach((stop) => stop());
  }

  return { get, subscribe, empty, load, change };
}
