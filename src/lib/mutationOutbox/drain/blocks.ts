import { readText } from '../../read';
import { familyPlanStreamKey } from '../familyStreams';
import { coalesces } from '../mutationKinds';
import { effectsOf, endedByExpiry, isAccepted, type MutationOperation } from '../operation';
import { keptUntil } from '../storage/snapshot';

function desiredStateOrderingKeys(operation: MutationOperation): string[] {
  if (!coalesces(operation.kind)) return [];
  return [
    `semantic:${readText(operation.semantic_key)}`,
    ...effectsOf(operation).map(({ entity_key }) => `effect:${readText(entity_key)}`),
  ];
}

/**
 * Keeps order within one run: an operation that does not get through holds back the later ones that depend on it,
 * and no others. One that the service has already accepted neither holds back nor is held.
 */
export function createBlocks() {
  /** Each change of a family stream builds on the revision of the one before. */
  const streams = new Set<string>();
  /** What a plan change was refused on stays closed until a screen has dealt with the refusal. */
  const semanticKeys = new Set<string>();
  /** A newer mark that overtook an older one would be undone by it. */
  const orderingKeys = new Set<string>();

  let firstLapseAtMs = Infinity;

  function blockStream(operation: MutationOperation) {
    const stream = familyPlanStreamKey(operation);
    if (stream !== null) streams.add(stream);
  }

  return {
    behindWaiting(operation: MutationOperation) {
      if (isAccepted(operation)) return;
      blockStream(operation);
      for (const key of desiredStateOrderingKeys(operation)) orderingKeys.add(key);
    },

    behindEnded(operation: MutationOperation) {
      if (endedByExpiry(operation)) return;
      firstLapseAtMs = Math.min(firstLapseAtMs, keptUntil(operation));
      blockStream(operation);
      if (!coalesces(operation.kind)) semanticKeys.add(operation.semantic_key);
    },

    /** When a refusal that no screen has dealt with leaves the outbox by itself, and frees what it held back. */
    firstLapse: () => (firstLapseAtMs < Infinity ? firstLapseAtMs : null),

    holdBack(operation: MutationOperation): boolean {
      if (isAccepted(operation)) return false;
      const stream = familyPlanStreamKey(operation);
      return (
        (stream !== null && streams.has(stream)) ||
        semanticKeys.has(operation.semantic_key) ||
        desiredStateOrderingKeys(operation).some((key) => orderingKeys.has(key))
      );
    },
  };
}
