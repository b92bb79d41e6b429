/** Whose coming family week is meant, and which. Identities are compared by their keys, which are JSON texts. */
import { readCounter } from '@/lib/family/familyDependencyFence';
import { addDays, isLocalDay, type LocalDay } from '@/lib/localDay';
import { readList, readRecord, readText, readTexts } from '@/lib/read';

const SLOT = 'family_future';
export const FUTURE_WEEK_VIEW = 'family_viewer_compact';
export const DAYS_IN_WEEK = 7;

export type FutureFamilyWeekIdentity = Readonly<{
  slot: typeof SLOT;
  autoWeek: false;
  view: typeof FUTURE_WEEK_VIEW;
  /** The member who looks. */
  userId: string;
  familyId: string;
  /**
   * Trimmed, without blanks or repeats, and sorted; `userId` is among them.
   */
  activeMemberUserIds: readonly string[];
  /**
   * The sorted ids as JSON text, so that two sets can be compared as strings.
   */
  memberSetKey: string;
  sourceWeekIndex: number;
  targetWeekIndex: number;
  targetWeekStartYmd: LocalDay;
  /** The strategy revision that an answer must carry; null takes any. */
  expectedViewerStrategyRevision: string | null;
  requestToken: string;
  /**
   * Names the week and the expected revision but not the token, so a repeated request has the same
   * target.
   */
  targetKey: string;
  /**
   * The target key together with the token, which tells apart two requests for the same target.
   */
  requestKey: string;
}>;

/**
 * The values are `unknown` because they may come from outside; `createFutureFamilyWeekIdentity`
 * reads and checks each one.
 */
export interface IdentityFields {
  userId: unknown;
  familyId: unknown;
  activeMemberUserIds: unknown;
  sourceWeekIndex: unknown;
  targetWeekIndex: unknown;
  targetWeekStartYmd: unknown;
  requestToken: unknown;
  expectedViewerStrategyRevision?: unknown;
}

export function exactYmd(value: unknown): LocalDay | null {
  return isLocalDay(value) ? value : null;
}

/**
 * The last day is included: a week from 2025-03-10 ends on 2025-03-16.
 */
export function lastDayOfWeek(weekStart: LocalDay): LocalDay {
  return addDays(weekStart, DAYS_IN_WEEK - 1);
}

/**
 * Days are year-month-day texts, so comparing them as strings follows the calendar. Both ends
 * belong to the week: for 2025-03-10, the 16th is in and the 17th is out.
 */
export function weekHoldsDay(weekStart: LocalDay, day: LocalDay): boolean {
  return weekStart <= day && day <= lastDayOfWeek(weekStart);
}

/**
 * [' boris', 'anna', 'boris', ''] becomes ['anna', 'boris']. Sorting is what makes equal sets give
 * equal keys.
 */
export function memberIdList(ids: unknown): string[] {
  return [...new Set(readTexts(ids))].sort();
}

export function memberSetKeyOf(ids: unknown): string {
  return JSON.stringify(memberIdList(ids));
}

/**
 * Gives the same form as `memberSetKey`, so a payload's members can be compared with an
 * identity's. `id` is used only where `user_id` is null or absent.
 */
export function payloadMemberSetKey(payload: unknown): string {
  const members = readList(readRecord(payload).members).map(readRecord);
  return memberSetKeyOf(members.map((member) => member.user_id ?? member.id));
}

/** Throws a code that names the first field at fault. */
export function createFutureFamilyWeekIdentity(fields: IdentityFields): FutureFamilyWeekIdentity {
  const userId = readText(fields.userId);
  const familyId = readText(fields.familyId);
  const activeMemberUserIds = memberIdList(fields.activeMemberUserIds);
  const sourceWeekIndex = readCounter(fields.sourceWeekIndex);
  const targetWeekIndex = readCounter(fields.targetWeekIndex);
  const targetWeekStartYmd = exactYmd(fields.targetWeekStartYmd);
  const requestToken = readText(fields.requestToken);

  if (!userId) throw new Error('future_family_user_id_required');
  if (!familyId) throw new Error('future_family_id_required');
  // The viewer has to belong to the set, or the week would be kept for someone outside the family
  // members it names.
  if (!activeMemberUserIds.includes(userId)) throw new Error('future_family_active_member_set_invalid');
  if (sourceWeekIndex === null) throw new Error('future_family_source_week_index_invalid');
  // Also catches a target index that could not be read, since null never equals a number.
  if (targetWeekIndex !== sourceWeekIndex + 1) throw new Error('future_family_target_week_index_invalid');
  if (!targetWeekStartYmd) throw new Error('future_family_target_week_start_invalid');
  if (!requestToken) throw new Error('future_family_request_token_required');

  const memberSetKey = memberSetKeyOf(activeMemberUserIds);
  const week = { userId, familyId, memberSetKey, sourceWeekIndex, targetWeekIndex, targetWeekStartYmd };
  // A blank revision becomes null, so it gives the same target key as one that was never set.
  const expectedViewerStrategyRevision = readText(fields.expectedViewerStrategyRevision) || null;
  const targetKey = JSON.stringify([SLOT, ...weekKeyParts(week), expectedViewerStrategyRevision]);
  return {
    slot: SLOT,
    autoWeek: false,
    view: FUTURE_WEEK_VIEW,
    ...week,
    activeMemberUserIds,
    expectedViewerStrategyRevision,
    requestToken,
    targetKey,
    requestKey: JSON.stringify([targetKey, requestToken]),
  };
}

/** For fields from outside: those that make no identity mean that there is none. */
export function readFutureFamilyWeekIdentity(fields: IdentityFields): FutureFamilyWeekIdentity | null {
  // Every code thrown by the checks ends as null, so the caller does not learn which field was at
  // fault.
  try {
    return createFutureFamilyWeekIdentity(fields);
  } catch {
    return null;
  }
}

/**
 * Narrows an identity to one strategy revision. This changes the target and request keys but not
 * the scope, so the week stays in the same place in the store.
 */
export function pinFutureFamilyViewerStrategyRevision(pin: {
  identity: FutureFamilyWeekIdentity;
  viewerStrategyRevision: unknown;
  requestToken?: string;
}): FutureFamilyWeekIdentity {
  const { identity } = pin;
  const revision = readText(pin.viewerStrategyRevision);
  if (!revision) throw new Error('future_family_viewer_strategy_revision_required');

  // An absent token keeps the identity's own. One given as blank is not replaced and fails when
  // the identity is created.
  const requestToken = readText(pin.requestToken ?? identity.requestToken);
  // The same object comes back when nothing would change; otherwise all fields are checked and
  // both keys are built anew.
  return identity.expectedViewerStrategyRevision === revision && identity.requestToken === requestToken
    ? identity
    : createFutureFamilyWeekIdentity({ ...identity, expectedViewerStrategyRevision: revision, requestToken });
}

/**
 * Two nulls are not the same: without a first identity the answer is false, and a missing second
 * one gives undefined, which equals no key.
 */
const sameBy =
  (key: 'requestKey' | 'targetKey') =>
  (a: FutureFamilyWeekIdentity | null, b: FutureFamilyWeekIdentity | null): boolean =>
    a !== null && a[key] === b?.[key];

export const sameFutureFamilyWeekIdentity = sameBy('requestKey');
export const sameFutureFamilyWeekTarget = sameBy('targetKey');

/** Shared by every request for, and every revision of, one week of one viewer in one set of members. */
export function targetScopeKey(identity: FutureFamilyWeekIdentity): string {
  return JSON.stringify([SLOT, FUTURE_WEEK_VIEW, ...weekKeyParts(identity)]);
}

/**
 * The order is part of every key. Scope keys are also stored in the index, so a change here would
 * keep new keys from matching those already on disk.
 */
const WEEK_KEY_FIELDS = [
  'userId',
  'familyId',
  'memberSetKey',
  'sourceWeekIndex',
  'targetWeekIndex',
  'targetWeekStartYmd',
] as const;

function weekKeyParts(week: Pick<FutureFamilyWeekIdentity, (typeof WEEK_KEY_FIELDS)[number]>) {
  return WEEK_KEY_FIELDS.map((name) => week[name]);
}
