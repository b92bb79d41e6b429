/*
 * Takes the user, the week and the revision of an edit from one snapshot of the list, so what the
 * list does later cannot move the edit.
 */
import { readCount } from '@/lib/mutationOutbox/readNumber';
import { firstText } from '@/lib/read';
import { shoppingWeekKey } from '@/lib/shopping/shoppingWeek';
import type { ListState } from '../list/listState';
import type { ReplacementTarget } from './replacementTarget';

export const PLAN_IDS = {
  week: 'mobile_week_plan',
  family_base: 'mobile_family_week_plan',
  my_family_restriction: 'mobile_my_family_restriction_plan',
};

export type EditScope = ReturnType<typeof editScopeOf>;

/** Whose week an edit is for, fixed when the edit starts. Without a `baseRevision` it cannot be queued. */
export function editScopeOf({ list, context }: ListState, { mode }: ReplacementTarget) {
  // The member's projection and the family's plan have revisions of their own; the mode picks the
  // one that the edit builds on.
  const revision =
    mode === 'my_family_restriction' ? list?.member_projection_revision : list?.family_plan_revision;
  // The week index of the list goes before that of the route.
  return {
    ...context,
    userId: firstText(context.userId, list?.user_id),
    weekKey: shoppingWeekKey(list ?? {}).slice(0, 10),
    weekIndex: readCount(list?.week_index) ?? context.routeWeekIndex,
    baseRevision: mode !== 'week' && list?.mutation_contract_version === 1 ? readCount(revision) : null,
  };
}
