import { readText } from '../../read';
import { familyMutationRevisionKind } from '../familyStreams';
import { isFamilyPlanMutationKind, type FamilyPlanMutationKind } from '../mutationKinds';
import { hasEnded, isAccepted, type MutationOperation } from '../operation';
import { readCount } from '../readNumber';
import type { ItemKeyOf, ProjectedShoppingItem } from './projectedItem';
import { inOrderMade, markerOf, type Operations } from './projectionIndex';

/** The family list on screen; its own fields can be passed as they are. */
interface ShownFamilyList {
  family_id: unknown;
  week_key: unknown;
  family_plan_revision?: unknown;
  member_projection_revision?: unknown;
}

export interface FamilyProjectionContext extends ShownFamilyList {
  item_key: ItemKeyOf;
}

function concernsList({ scope }: MutationOperation, list: ShownFamilyList): boolean {
  return (['family_id', 'week_key'] as const).every(
    (field) => readText(list[field]) !== '' && readText(scope[field]) === readText(list[field]),
  );
}

/** Whether the list has reached the revision at which the change was accepted, on the change's own stream. */
function isContainedIn(operation: MutationOperation, list: ShownFamilyList): boolean {
  const isOfOneMember = familyMutationRevisionKind(operation) === 'family_member_projection';
  const shown = readCount(isOfOneMember ? list.member_projection_revision : list.family_plan_revision);
  const accepted = readCount(operation.accepted_revision);
  return isAccepted(operation) && shown !== null && accepted !== null && accepted <= shown;
}

/** The operations of a kind that the list does not contain yet, oldest first. */
export function operationsAheadOf(
  list: ShownFamilyList,
  operations: Operations,
  kind: FamilyPlanMutationKind,
) {
  return inOrderMade(operations).filter(
    (operation) =>
      operation.kind === kind && concernsList(operation, list) && !isContainedIn(operation, list),
  );
}

/** Flags the row with every change that matches it, and picks the one to show: the last still on its way. */
export function flagRow<Change extends { operation: MutationOperation }>(
  item: ProjectedShoppingItem,
  changes: Change[],
): { row: ProjectedShoppingItem; latest?: Change } {
  if (changes.length === 0) return { row: item };
  const operations = changes.map(({ operation }) => operation);
  return {
    row: { ...item, mutation_outbox: markerOf(operations, item.mutation_outbox) },
    latest: changes.findLast(({ operation }) => !hasEnded(operation)),
  };
}

/**
 * The accepted operations that may leave the outbox because the list contains them. The list must be stored:
 * otherwise a restart would show the older one with nothing laid over it.
 */
export function familyReceiptOperationsReadyForCanonicalReconciliation(
  operations: Operations,
  list: ShownFamilyList & { persisted: boolean; week_index: unknown },
): MutationOperation[] {
  const weekIndex = readCount(list.week_index);
  if (!list.persisted || weekIndex === null || readCount(list.family_plan_revision) === null) return [];
  return (operations ?? []).filter(
    (operation) =>
      isFamilyPlanMutationKind(operation.kind) &&
      concernsList(operation, list) &&
      readCount(operation.scope.week_index) === weekIndex &&
      isContainedIn(operation, list),
  );
}
