import { clock } from '../../clock';
import { parseJson } from '../../read';
import { utf8ByteLength } from '../../utf8ByteLength';
import { ensure, MutationOutboxCapacityError } from '../errors';
import type { MutationOperation } from '../operation';
import type { OptimisticEffect } from '../optimisticEffect';
import { validatePersistedMutationOperation } from '../validation/validateMutation';
import {
  MUTATION_OUTBOX_MAX_BYTES,
  MUTATION_OUTBOX_MAX_OPERATIONS,
  pruneOperations,
  readHeads,
  withCheckedDelta,
  type MutationOutboxSnapshot,
} from './snapshot';

/** Screens draw a patch's materialised items, so the second copy inside its operations is not worth the room. */
function compactPlanMealPatchEffect(effect: OptimisticEffect): OptimisticEffect {
  if (effect?.effect !== 'plan_meal_patch') return effect;
  const operations = effect.patch_contract.operations.map(({ items: _items, ...operation }) => operation);
  return { ...effect, patch_contract: { ...effect.patch_contract, operations } };
}

function compactOperationForStorage(operation: MutationOperation): MutationOperation {
  const { optimistic_effect: single, optimistic_effects: listed } = operation;
  return {
    ...operation,
    optimistic_effect: single && compactPlanMealPatchEffect(single),
    optimistic_effects: listed && listed.map(compactPlanMealPatchEffect),
  };
}

type Encoded = { text: string; bytes: number; stored: MutationOperation };

/** Operations never change in place, so each is encoded once, however often its neighbours are rewritten. */
const encodings = new WeakMap<MutationOperation, Encoded>();

function encodeOperation(operation: MutationOperation): Encoded {
  const known = encodings.get(operation);
  if (known) return known;

  const text = JSON.stringify(compactOperationForStorage(withCheckedDelta(operation)));
  // What is read back shares no object with the caller, and is known to survive a restart.
  const stored = parseJson(text);
  ensure(validatePersistedMutationOperation(stored), 'operation_invalid');
  const encoded = { text, bytes: utf8ByteLength(text), stored };
  encodings.set(operation, encoded).set(stored, encoded);
  return encoded;
}

/** The text to store, and the snapshot that decoding it would give. Throws when the outbox is beyond its bounds. */
export function encodeSnapshot(snapshot: MutationOutboxSnapshot) {
  const encoded = pruneOperations(snapshot.operations, clock.now()).map(encodeOperation);
  if (encoded.length > MUTATION_OUTBOX_MAX_OPERATIONS)
    throw new MutationOutboxCapacityError('max_operations');

  const { operations: _operations, family_revision_heads, ...header } = snapshot;
  const heads = readHeads(family_revision_heads);
  const opening = `${JSON.stringify(header).slice(0, -1)},"operations":[`;
  const closing = `],"family_revision_heads":${JSON.stringify(heads)}}`;

  const commas = Math.max(0, encoded.length - 1);
  const bytes = encoded.reduce(
    (sum, operation) => sum + operation.bytes,
    utf8ByteLength(opening + closing) + commas,
  );
  if (bytes > MUTATION_OUTBOX_MAX_BYTES) throw new MutationOutboxCapacityError('max_bytes');

  return {
    text: opening + encoded.map(({ text }) => text).join(',') + closing,
    snapshot: { ...header, operations: encoded.map(({ stored }) => stored), family_revision_heads: heads },
  };
}
