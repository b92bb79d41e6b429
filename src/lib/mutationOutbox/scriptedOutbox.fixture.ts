import { disk, type DiskAccess } from '@/platform/keyValueStore.memory';
import { restartApp } from '@testing/restartApp';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import type { MutationOutboxEvent } from './events';
import type { MutationHandler } from './handlerRegistry';
import { isFamilyPlanMutationKind, listSafeMutationKinds } from './mutationKinds';
import { deltaFor, receiptFor } from './mutations.fixture';
import { isAccepted, type MutationOperation } from './operation';

export const OUTBOX_KEY = 'dorvak:mutation-outbox:v1:usr_solo';

export const pass = (durationMs = 0) => jest.advanceTimersByTimeAsync(durationMs);

export function gate<Value = void>() {
  let open: (value: Value) => void = () => {};
  const opened = new Promise<Value>((resolve) => (open = resolve));
  return { opened, open };
}

/** Runs `act` in place of the outbox's next access of that kind, after `skip` of them have passed. */
export function onDisk(kind: DiskAccess['kind'], act: () => void | Promise<void>, skip = 0) {
  disk.before = (access) => {
    if (access.kind === kind && access.keys.includes(OUTBOX_KEY) && skip-- === 0) return act();
  };
}

export function diskError(): never {
  throw new Error('disk I/O error');
}

/** The answer of a service that applies everything. */
export function goodAnswer(operation: MutationOperation) {
  if (isAccepted(operation)) return { canonical_revision: operation.accepted_revision };
  if (!isFamilyPlanMutationKind(operation.kind)) return { ok: true };
  return { mutation_receipt: receiptFor(operation), delta_valid: true, delta: deltaFor(operation) };
}

/** A fresh run of the app on the same disk, whose handlers answer as the test tells them to. */
export async function bootOutbox({ withHandlers = true } = {}) {
  restartApp();
  jest.clearAllTimers();
  const runtime = await import('./runtime');
  const { registerMutationHandler } = await import('./handlerRegistry');

  const sent: MutationOperation[] = [];
  const events: MutationOutboxEvent[] = [];
  const scripts = new Map<unknown, MutationHandler[]>();
  const handle: MutationHandler = (operation, context) => {
    sent.push(operation);
    return (scripts.get(operation.scope.item_id ?? 'plan')?.shift() ?? goodAnswer)(operation, context);
  };
  const registerHandlers = () =>
    listSafeMutationKinds().forEach((kind) => registerMutationHandler(kind, handle));
  if (withHandlers) registerHandlers();
  runtime.subscribeMutationOutbox((event) => events.push(event));

  return {
    ...runtime,
    registerHandlers,
    sent,
    events,
    /** The next answers for an item, or for "plan"; after them all goes well. */
    script: (item: string, ...answers: MutationHandler[]) => void scripts.set(item, answers),
    sentItems: () => sent.map(({ scope }) => scope.item_id),
    eventTypes: () => events.map(({ type }) => type),
    /** The events that say how an attempt went. */
    outcomes: () =>
      events.filter(({ type, operation }) => operation && type !== 'changed').map(({ type }) => type),
  };
}

/** As `bootOutbox`, under fake timers and with "solo" signed in. */
export async function startOutbox(options?: Parameters<typeof bootOutbox>[0]) {
  jest.useFakeTimers({ now: Date.parse('2025-03-04T10:00:00Z') });
  const service = startService();
  const outbox = await bootOutbox(options);
  await signIn(service, 'solo');
  await pass();
  outbox.events.length = 0;
  return { ...outbox, service };
}
