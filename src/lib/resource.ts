import { createSignal } from '@/platform/signal';
import { errorFields, log } from './log';
import { createNewestRun, type Run } from './newestRun';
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

/** A copy on the device, shown until the service answers. */
export interface KeptCopy<Value> {
  read(userId: string): Promise<Value | null>;
  write(userId: string, value: Value): Promise<unknown>;
}

export type Resource<Value> = ReturnType<typeof createResource<Value>>;

const LOADING = { kind: 'loading' } as const;

/** Of all resources, so that a member's values go at one stroke, also where nobody is looking at them. */
let states = new WeakMap<object, ResourceState<unknown>>();
memberTurn.subscribe(() => (states = new WeakMap()));

function survive(error: unknown): null {
  log.warn('A kept copy failed', errorFields(error));
  return null;
}

/**
 * One thing that is loaded for whoever holds the phone, and is `loading` again the moment that changes.
 * It listens to nothing while nobody listens to it, so a screen may make its own and drop it.
 */
export function createResource<Value>(fetchValue: (asker: Asker) => Promise<Value>, kept?: KeptCopy<Value>) {
  const changes = createSignal();
  const loads = createNewestRun();
  /** Whether the last load has been answered. Until then the value is a kept or an older one. */
  let isFresh = false;

  const get = () => (states.get(changes) ?? LOADING) as ResourceState<Value>;

  function set(state: ResourceState<Value>) {
    states.set(changes, state);
    changes.emit();
  }

  function accept(userId: string, value: Value) {
    set({ kind: 'ready', value });
    void kept?.write(userId, value).catch(survive);
  }

  async function showKept(userId: string, run: Pick<Run, 'isCurrent'>) {
    const value = (await kept?.read(userId).catch(survive)) ?? null;
    if (value !== null && run.isCurrent()) set({ kind: 'ready', value });
  }

  /** Reads the kept copy ahead of the first load, for a screen that is likely to be opened. Sends nothing. */
  async function recall() {
    const isSameMember = watchMember();
    const isCurrent = () => isSameMember() && get().kind === 'loading';
    await showKept(await ownIdentity(), { isCurrent });
  }

  /** Never fails. Gives the state that it brought about, or null when a newer load or a change took over. */
  async function load(): Promise<ResourceState<Value> | null> {
    const run = loads.begin();
    isFresh = false;
    if (get().kind === 'failed') set(LOADING);
    const userId = await ownIdentity();
    if (get().kind === 'loading') await showKept(userId, run);
    if (!run.isCurrent()) return null;
    try {
      const value = await fetchValue({ userId, signal: run.signal });
      if (!run.isCurrent()) return null;
      isFresh = true;
      accept(userId, value);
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
    if (shown.kind === 'ready') accept(userId, apply(shown.value, result));
    if (shown.kind !== 'ready' || !isFresh) void load();
    return result;
  }

  function subscribe(listener: () => void): () => void {
    const stops = [changes.listen(listener), memberTurn.subscribe(listener)];
    return () => stops.forEach((stop) => stop());
  }

  return { get, subscribe, recall, load, change };
}
