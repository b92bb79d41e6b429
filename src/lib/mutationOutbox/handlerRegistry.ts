import type { OutboxSessionIdentity } from './identity';
import { isSafeMutationKind, type MutationKind } from './mutationKinds';
import type { MutationOperation } from './operation';

export type MutationHandlerContext = {
  identity: OutboxSessionIdentity;
  reason: string;
  /** For the handler's requests: aborted when the outbox has stopped waiting. */
  signal: AbortSignal;
};

/**
 * Sends one operation or, when it is "receipt_accepted", looks whether the family's data shows it. Gives a
 * `MutationHandlerOutcome`, at once or later. Any other value counts as the answer of a successful write; a
 * thrown error is judged by its status and code.
 */
export type MutationHandler = (operation: MutationOperation, context: MutationHandlerContext) => unknown;

const handlers = new Map<MutationKind, MutationHandler>();

/** Replaces the kind's handler. The returned function never removes a successor. */
export function registerMutationHandler(kind: MutationKind, handler: MutationHandler): () => void {
  if (!isSafeMutationKind(kind)) throw new Error('mutation_outbox_handler_kind_not_allowlisted');
  if (typeof handler !== 'function') throw new Error('mutation_outbox_handler_required');
  handlers.set(kind, handler);
  return () => {
    if (handlers.get(kind) === handler) handlers.delete(kind);
  };
}

export function getMutationHandler(kind: MutationKind): MutationHandler | null {
  return handlers.get(kind) ?? null;
}

export function hasMutationHandler(kind: MutationKind): boolean {
  return handlers.has(kind);
}
