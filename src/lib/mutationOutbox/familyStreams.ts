import { readRecord, readText } from '../read';
import { isFamilyPlanMutationKind } from './mutationKinds';
import type { MutationOperation } from './operation';
import { readCount } from './readNumber';

/** A family counts changes of its shared meals and changes of one member's own portions apart. */
type FamilyRevisionKind = 'family_plan' | 'family_member_projection';

type Change = { kind?: unknown; payload?: unknown };

const REMOVAL = 'plan.family.shopping_item.remove.v1';
const REBUILD = 'plan.family.inventory_today.rebuild.apply.v1';

export function familyMutationRevisionKind({ kind, payload }: Change): FamilyRevisionKind {
  const { target_scope, mutation_stream } = readRecord(payload);
  const concernsOneMember =
    (kind === REMOVAL && readText(target_scope) === 'member_restriction') ||
    (kind === REBUILD && readText(mutation_stream) === 'family_member_projection');
  return concernsOneMember ? 'family_member_projection' : 'family_plan';
}

/** A rebuild names the revisions of both streams; its `base_revision` is always that of the shared meals. */
function baseRevisionField(change: Change) {
  return change.kind === REBUILD && familyMutationRevisionKind(change) === 'family_member_projection'
    ? 'expected_member_projection_revision'
    : 'base_revision';
}

/** The revision of its own stream that the change builds on. */
export function familyMutationBaseRevision(change: Change): number | null {
  return readCount(readRecord(change.payload)[baseRevisionField(change)]);
}

export function rebaseFamilyMutationPayload(
  operation: MutationOperation,
  revision: number,
): MutationOperation {
  return {
    ...operation,
    scope: { ...operation.scope, base_revision: revision },
    payload: { ...operation.payload, [baseRevisionField(operation)]: revision },
  };
}

export function familyMutationRevisionHeadKey(stream: {
  familyId: unknown;
  revisionKind: FamilyRevisionKind;
}): string {
  const familyId = readText(stream.familyId);
  return stream.revisionKind === 'family_plan' ? familyId : `${familyId}::${stream.revisionKind}`;
}

/** Names the operation's stream, and that stream's head in the stored outbox. Other kinds have no stream. */
export function familyPlanStreamKey(operation: MutationOperation): string | null {
  if (!isFamilyPlanMutationKind(operation.kind)) return null;
  return familyMutationRevisionHeadKey({
    familyId: operation.scope.family_id,
    revisionKind: familyMutationRevisionKind(operation),
  });
}
