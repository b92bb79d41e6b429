/*
 * Gives the outbox its failures in two forms: plain errors that carry a machine code only in their
 * message, thrown through `refuse` and `ensure`, and classes with a fixed `code` that callers can
 * test without parsing text.
 */
import type { MutationKind } from './mutationKinds';
import type { MutationOperation } from './operation';

/** Throws a plain error whose message is the machine code "mutation_outbox_" + `code`. */
export function refuse(code: string): never {
  throw new Error(`mutation_outbox_${code}`);
}

/**
 * The test is for truthiness, so 0, an empty string and null are refused like false. After the
 * call the compiler treats `rule` as true.
 */
export function ensure(rule: unknown, code: string): asserts rule {
  if (!rule) refuse(code);
}

export class MutationOutboxCapacityError extends Error {
  override readonly name = 'MutationOutboxCapacityError';
  readonly code = 'mutation_outbox_capacity_exceeded';

  /**
   * The bound shows in the message alone: 'max_bytes' gives "mutation_outbox_max_bytes_exceeded",
   * while `code` stays the same for all three bounds.
   */
  constructor(bound: 'capacity' | 'max_operations' | 'max_bytes') {
    super(`mutation_outbox_${bound}_exceeded`);
  }
}

export class MutationOutboxAccountMismatchError extends Error {
  override readonly name = 'MutationOutboxAccountMismatchError';
  readonly code = 'mutation_outbox_account_mismatch';

  constructor() {
    super('mutation_outbox_account_mismatch');
  }
}

export class MutationOutboxGenerationMismatchError extends Error {
  override readonly name = 'MutationOutboxGenerationMismatchError';
  readonly code = 'mutation_outbox_generation_mismatch';

  constructor() {
    super('mutation_outbox_generation_mismatch');
  }
}

/** Another change of the personal plan is still in the outbox. */
export class MutationOutboxPlanStreamBusyError extends Error {
  override readonly name = 'MutationOutboxPlanStreamBusyError';
  readonly code = 'mutation_outbox_plan_stream_busy';
  readonly active_operation_id: string;
  readonly active_kind: MutationKind;

  constructor(active: MutationOperation) {
    super('mutation_outbox_plan_stream_busy');
    this.active_operation_id = active.op_id;
    this.active_kind = active.kind;
  }
}
