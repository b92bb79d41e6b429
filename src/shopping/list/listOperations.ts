import { isFamilyPlanMutationKind } from '@/lib/mutationOutbox/mutationKinds';
import { hasEnded, type MutationOperation } from '@/lib/mutationOutbox/operation';
import { firstText, readText } from '@/lib/read';
import type { ListContext, PendingNotice } from './listState';

export const isFamilyPlanMutationOperation = ({ kind }: MutationOperation) => isFamilyPlanMutationKind(kind);

/** A refused replacement or removal is never sent again: it leaves once the family's own list is back. */
export const needsCanonicalList = ({ kind }: MutationOperation) =>
  kind === 'plan.family.base_food.replace.v1' || kind === 'plan.family.shopping_item.remove.v1';

/** A change of the family's plan belongs to both of its lists, a mark only to the one it was made on. */
export function belongsToList(operation: MutationOperation, list: ListContext): boolean {
  const { kind, scope } = operation;
  if (!list.weekKey || readText(scope.week_key) !== list.weekKey) return false;
  if (kind === 'shopping.personal.item.set-purchased.v1') return !list.isFamilyList;
  const isFamilyMark = list.isFamilyList && kind === 'shopping.family.item.set-purchased.v1';
  return (isFamilyMark || isFamilyPlanMutationKind(kind)) && readText(scope.family_id) === list.familyId;
}

const WAITS = [
  ['awaitingSignIn', ({ status }) => status === 'auth_blocked'],
  ['noAnswer', ({ status, last_error }) => status === 'pending' && last_error !== null],
  ['sending', ({ status }) => status === 'pending' || status === 'in_flight'],
] satisfies [PendingNotice['kind'], (operation: MutationOperation) => boolean][];

/** Counts rows, not operations: a second thought on one row is one change to the member. */
export function noticeOf(operations: MutationOperation[]): PendingNotice | null {
  const problems = operations.filter(hasEnded);
  if (problems.length > 0) return { kind: 'problem', hasFamilyProblem: problems.some(needsCanonicalList) };
  for (const [kind, waits] of WAITS) {
    const rows = operations
      .filter(waits)
      .map(({ scope, semantic_key }) => firstText(scope.item_id, semantic_key));
    if (rows.length > 0) return { kind, count: new Set(rows).size };
  }
  return null;
}
