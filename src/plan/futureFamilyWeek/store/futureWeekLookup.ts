/*
 * Decides from a copy's label alone whether it answers a question about a held week; the payload
 * is not opened. A week still ahead is matched by its target scope, strategy revision and fence. A
 * week that has begun is matched by viewer, family, member set and day, and handoffLookupOf builds
 * that question from the present moment. All of it is comparison without stored state, so the
 * calls may come in any order.
 */
import { type FamilyDependencyFence, familyDependencyFenceAtLeast } from '@/lib/family/familyDependencyFence';
import type { LocalDay } from '@/lib/localDay';
import { readText } from '@/lib/read';
import {
  exactYmd,
  type FutureFamilyWeekIdentity,
  memberIdList,
  memberSetKeyOf,
  targetScopeKey,
  weekHoldsDay,
} from './futureWeekIdentity';
import type { CopyLabel } from './futureWeekIndex';
import type { FamilyMoment } from './weekBoundary';

/** Asks for a week that is still to come. A copy that is behind the current week's fence will not do. */
export interface FutureFamilyWeekLookup {
  identity: FutureFamilyWeekIdentity;
  minimumFence: FamilyDependencyFence;
  todayYmd: LocalDay;
  /**
   * When not empty, it takes precedence over the revision inside `identity`.
   */
  expectedViewerStrategyRevision?: string;
}

/** Asks for a week that was seen early and has begun since. */
export interface FutureFamilyWeekHandoffLookup {
  activeUserId: string;
  activeFamilyId: string;
  memberSetKey: string;
  todayYmd: LocalDay;
}

export function matchesLookup(copy: CopyLabel, lookup: FutureFamilyWeekLookup): boolean {
  // `||` makes an empty string count as no revision. With neither side naming one, a copy of any
  // revision passes the second test below.
  const revision = lookup.expectedViewerStrategyRevision || lookup.identity.expectedViewerStrategyRevision;
  return (
    copy.target_scope_key === targetScopeKey(lookup.identity) &&
    (!revision || revision === copy.viewer_strategy_revision) &&
    familyDependencyFenceAtLeast(copy.family_dependency_fence, lookup.minimumFence)
  );
}

/**
 * Null as soon as one part is missing or unreadable, so a half-known moment can never match a
 * copy.
 */
export function handoffLookupOf(moment: FamilyMoment): FutureFamilyWeekHandoffLookup | null {
  const activeUserId = readText(moment.activeUserId);
  const activeFamilyId = readText(moment.activeFamilyId);
  const members = memberIdList(moment.activeMemberUserIds);
  const todayYmd = exactYmd(readText(moment.todayYmd));
  if (!activeUserId || !activeFamilyId || members.length === 0 || !todayYmd) return null;
  return { activeUserId, activeFamilyId, memberSetKey: memberSetKeyOf(members), todayYmd };
}

/**
 * Neither fence nor strategy revision is compared here, unlike in matchesLookup: the lookup
 * carries neither.
 */
export function matchesHandoff(copy: CopyLabel, lookup: FutureFamilyWeekHandoffLookup): boolean {
  return (
    copy.viewer_user_id === lookup.activeUserId &&
    copy.family_id === lookup.activeFamilyId &&
    copy.member_set_key === lookup.memberSetKey &&
    weekHoldsDay(copy.target_week_start_ymd, lookup.todayYmd)
  );
}
