import { errorFields, log } from '../log';
import type { MutationOperation } from './operation';

export type MutationOutboxDrainResult = {
  user_id: string;
  reason: string;
  attempted: number;
  acknowledged: number;
  retried: number;
  conflicts: number;
  failed: number;
  /** The run did not start, or stopped, because the account was not available. */
  auth_blocked: boolean;
  handler_missing: boolean;
  next_attempt_at_ms: number | null;
};

/** `user_id` is empty when all outboxes were cleared. */
export type MutationOutboxEvent = { user_id: string } & (
  | { type: 'changed'; operation?: MutationOperation; response?: undefined }
  | {
      type: 'retry' | 'auth_blocked' | 'conflict' | 'failed';
      operation: MutationOperation;
      response?: undefined;
    }
  // A family plan change has two: first for its receipt, then, with a "receipt_accepted" operation, for its end.
  | { type: 'ack'; operation: MutationOperation; response: unknown }
  | { type: 'drained'; operation?: undefined; response: MutationOutboxDrainResult }
  | { type: 'cleared'; operation?: undefined; response?: undefined }
);

type Listener = (event: MutationOutboxEvent) => void;

const listeners = new Set<Listener>();

export function subscribeMutationOutbox(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function emit(event: MutationOutboxEvent) {
  for (const listener of [...listeners]) {
    try {
      listener(event);
    } catch (error) {
      log.warn('An outbox listener failed', { event: event.type, ...errorFields(error) });
    }
  }
}
