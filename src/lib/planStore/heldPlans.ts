/** The plan store's memory. Private to this folder. */
import { errorFields, log } from '../log';
import { scopeKey, type PlanScope } from './planStoreQuery';
import { emptyState, type PlanRefreshResult, type PlanStoreState } from './planStoreState';

interface PendingRefresh {
  result: Promise<PlanRefreshResult>;
  abort: () => void;
  /** The states that others have given the scope since the refresh began. */
  changes: PlanStoreState[];
}

export interface HeldScope {
  readonly scope: PlanScope;
  readonly listeners: Set<() => void>;
  state: PlanStoreState;
  load?: Promise<PlanStoreState>;
  refresh?: PendingRefresh;
}

const heldScopes = new Map<string, HeldScope>();
const clearsByUser = new Map<string, number>();
let clearsOfEveryone = 0;

export function heldScope(scope: PlanScope): HeldScope {
  const key = scopeKey(scope);
  const held = heldScopes.get(key) ?? { scope, listeners: new Set(), state: emptyState(false) };
  heldScopes.set(key, held);
  return held;
}

export function replaceState<State extends PlanStoreState>(held: HeldScope, state: State): State {
  held.state = state;
  if (state.status !== 'refreshing') held.refresh?.changes.push(state);
  notify(held);
  return state;
}

function notify({ listeners }: HeldScope) {
  for (const listener of [...listeners]) {
    // One screen's fault must not stop the others from hearing, nor the plan from being stored or cleared.
    try {
      listener();
    } catch (error) {
      log.warn('Plan store listener failed', errorFields(error));
    }
  }
}

function accountGeneration(userId: string): number {
  return clearsOfEveryone + (clearsByUser.get(userId) ?? 0);
}

/** Call before the first wait; the function it returns tells whether the user's plans were cleared since. */
export function watchForClear(userId: string): () => boolean {
  const generation = accountGeneration(userId);
  return () => accountGeneration(userId) !== generation;
}

export function forgetPlansOf(userId: string) {
  clearsByUser.set(userId, (clearsByUser.get(userId) ?? 0) + 1);
  forget(
    [...heldScopes.values()].filter(({ scope }) => scope.userId === userId),
    emptyState(true),
  );
}

export function forgetAllPlans() {
  clearsOfEveryone += 1;
  forget([...heldScopes.values()], emptyState(false));
}

function forget(scopes: HeldScope[], state: PlanStoreState) {
  for (const held of scopes) {
    held.refresh?.abort();
    held.refresh = undefined;
    held.load = undefined;
    held.state = state;
  }
  // Only now: a listener may look at any scope, and none may still show a plan.
  scopes.forEach(notify);
}
