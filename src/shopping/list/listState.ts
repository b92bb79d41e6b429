import type { FamilyState } from '@/lib/family/familyGroupClient';
import type { MutationOperation } from '@/lib/mutationOutbox/operation';
import type { JsonRecord } from '@/lib/read';
import type { FamilyShoppingWeek } from '@/lib/shopping/shoppingWeek';

/** "mine" is the personal list, or in a family the member's own part of the family's. */
export type ListMode = 'mine' | 'family';

/** Who looks at which list: what the edits need to know, worked out from address, session, profile and family. */
export type ListContext = {
  accountId: string;
  userId: string;
  viewerId: string;
  /** The list's family, else the group's; empty without one. */
  familyId: string;
  weekKey: string;
  /** The address's week. The list itself is always the current one. */
  routeWeekIndex: number;
  planner: string;
  /** As the profile words it; `goalToBackend` makes the service's word of it. */
  goal: string;
  weightKg: string;
  isHead: boolean;
  hasActiveFamily: boolean;
  isFamilyList: boolean;
  isStockEditable: boolean;
};

export type PendingNotice =
  | { kind: 'problem'; hasFamilyProblem: boolean }
  | { kind: 'awaitingSignIn' | 'noAnswer' | 'sending'; count: number };

export type ListState = {
  mode: ListMode;
  /** The service's list with the queued changes laid over it. */
  list: FamilyShoppingWeek | null;
  family: FamilyState | null;
  profile: JsonRecord | null;
  context: ListContext;
  /** Also true while any reload runs with no list on screen. */
  isLoading: boolean;
  isRefreshing: boolean;
  loadError: string;
  /** The key of the row whose mark or removal is being saved. */
  savingItemKey: string | null;
  operations: MutationOperation[];
  notice: PendingNotice | null;
  /** A change of the family's plan is unfinished, so the amounts are about to change. */
  isAwaitingAmounts: boolean;
  /** The same, leaving out accepted replacements whose effect is already known: those don't hinder a removal. */
  isRemovalBlocked: boolean;
};
