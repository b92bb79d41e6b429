/** What becomes of a week that was seen early, as the days pass and the family's current week catches up. */
import {
  type FamilyDependencyFence,
  familyDependencyFenceAtLeast,
  normalizeFamilyDependencyFence,
  readCounter,
} from '@/lib/family/familyDependencyFence';
import { familyWeekDays } from '@/lib/plan/planDay';
import { isRecord, type JsonRecord, readRecord, readText } from '@/lib/read';
import {
  exactYmd,
  type FutureFamilyWeekIdentity,
  memberSetKeyOf,
  payloadMemberSetKey,
  weekHoldsDay,
} from './futureWeekIdentity';
import { daysOfWeek } from './futureWeekRows';

/** Who is looking, in which family, on which of the service's days. */
export interface FamilyMoment {
  /**
   * The fields are unknown because they arrive unchecked; they are read as text, a day or a member
   * key before they are compared.
   */
  activeUserId: unknown;
  activeFamilyId: unknown;
  activeMemberUserIds: unknown;
  todayYmd: unknown;
}

/**
 * Leaves out the member ids: a changed member set does not affect the rollover, only the
 * acknowledgement.
 */
export interface RolloverQuestion extends Omit<FamilyMoment, 'activeMemberUserIds'> {
  identity: FutureFamilyWeekIdentity;
  currentWeekIndex: unknown;
}

export interface FutureFamilyRolloverDecision {
  action: 'keep_future' | 'promote_pending_current' | 'discard_future';
  reason: string;
}

/**
 * The fence and payload belong to the week seen early, and currentResponse is what is held against
 * them.
 */
export interface AckQuestion extends FamilyMoment {
  identity: FutureFamilyWeekIdentity;
  futureFence: unknown;
  futurePayload: unknown;
  currentResponse: unknown;
}

/**
 * An acceptance carries the fence and revision of the current week, not those of the early one.
 */
export type FutureFamilyCurrentWeekAck =
  | { acknowledged: false; reason: string }
  | { acknowledged: true; fence: FamilyDependencyFence; revisionId: string; contentHash: string };

const discard = (reason: string) => ({ action: 'discard_future', reason }) as const;
const refused = (reason: string) => ({ acknowledged: false, reason }) as const;

/**
 * Settles the viewer first, then the date, then the week index. For a target week 3 starting
 * 2025-03-10, the day 2025-03-12 promotes it, 2025-03-20 finds it expired, and 2025-03-08 keeps it
 * only while the current index is 2.
 */
export function futureFamilyRolloverDecision(question: RolloverQuestion): FutureFamilyRolloverDecision {
  const { targetWeekStartYmd, targetWeekIndex } = question.identity;
  if (!isSameViewer(question)) return discard('active_identity_changed');
  const today = exactYmd(question.todayYmd);
  if (!today) return discard('today_ymd_invalid');
  // The date is asked before the index, so a current index that still lags behind cannot hold back
  // a week that has begun.
  if (weekHoldsDay(targetWeekStartYmd, today))
    return { action: 'promote_pending_current', reason: 'target_week_active' };
  // Days inside the week have already returned above, so a later day than the start lies past its
  // end. Dates written year first compare correctly as text.
  if (today > targetWeekStartYmd) return discard('target_week_expired');

  // With target 3, a current index of 2 keeps the week, 3 or more has caught up, and 1 or an
  // unreadable index means it is not the next week.
  const current = readCounter(question.currentWeekIndex);
  if (current === targetWeekIndex - 1) return { action: 'keep_future', reason: 'target_is_still_future' };
  return discard(
    current !== null && current >= targetWeekIndex ? 'current_week_caught_up' : 'target_is_not_next_week',
  );
}

/** Whether the service's current week is the very week that was seen early. A refusal names the first fault. */
export function prepareFutureFamilyCurrentWeekAck(question: AckQuestion): FutureFamilyCurrentWeekAck {
  // The order of the checks matters to handoverVerdict: a revision mismatch there also tells it
  // that viewer, members, dates and rows have already agreed.
  const { identity, currentResponse } = question;
  const lateness = faultOfMoment(question);
  if (lateness) return refused(lateness);
  if (!isRecord(currentResponse)) return refused('current_response_not_object');
  const mismatch = faultOfWeek(currentResponse, identity);
  if (mismatch) return refused(mismatch);

  const future = futureWeekRevision(readRecord(question.futurePayload));
  const current = currentWeekRevision(currentResponse);
  // Both revisions must be whole before they are compared, or two missing ones would match as
  // empty texts.
  if (!isWhole(future)) return refused('future_revision_identity_missing');
  if (!isWhole(current)) return refused('current_revision_identity_missing');
  if (future.revisionId !== current.revisionId || future.contentHash !== current.contentHash)
    return refused('current_revision_identity_mismatch');

  // The same menu is not enough. The current fence must also have reached the early one, or the
  // answer is older than what was seen.
  const futureFence = normalizeFamilyDependencyFence(question.futureFence);
  const fence = normalizeFamilyDependencyFence(currentResponse.family_dependency_fence);
  if (!futureFence || !fence) return refused('current_dependency_fence_invalid');
  if (!familyDependencyFenceAtLeast(fence, futureFence)) return refused('current_dependency_fence_stale');
  return { acknowledged: true, fence, ...current };
}

/** Names one version of a week's menu. */
interface WeekRevision {
  revisionId: string;
  contentHash: string;
}

/**
 * Fields on the week itself win over the nested revision, but only null or undefined falls
 * through; an empty id at the top is not replaced by the nested one.
 */
export function currentWeekRevision(week: JsonRecord): WeekRevision {
  const revision = readRecord(week.family_week_revision);
  return weekRevision(
    week.family_week_revision_id ?? revision.revision_id,
    week.family_week_content_hash ?? revision.content_hash,
  );
}

/**
 * Here the nested revision comes first and the base transition fills in, for id and hash
 * separately.
 */
function futureWeekRevision(week: JsonRecord): WeekRevision {
  const revision = readRecord(week.family_week_revision);
  const transition = readRecord(week.family_base_transition);
  return weekRevision(
    revision.revision_id ?? transition.family_plan_revision_id,
    revision.content_hash ?? transition.content_hash,
  );
}

/**
 * Lower case lets hashes that differ only in the case of their letters count as equal, and fits
 * the pattern in isWhole.
 */
function weekRevision(id: unknown, hash: unknown): WeekRevision {
  return { revisionId: readText(id), contentHash: readText(hash).toLowerCase() };
}

function isWhole({ revisionId, contentHash }: WeekRevision): boolean {
  return revisionId !== '' && /^[0-9a-f]{64}$/.test(contentHash);
}

function isSameViewer({ identity, activeUserId, activeFamilyId }: RolloverQuestion | AckQuestion): boolean {
  return readText(activeUserId) === identity.userId && readText(activeFamilyId) === identity.familyId;
}

/**
 * Returns the first fault, or null when the moment fits. A target week that has not begun and one
 * that is over give the same reason.
 */
function faultOfMoment(question: AckQuestion): string | null {
  const { memberSetKey, targetWeekStartYmd } = question.identity;
  if (!isSameViewer(question)) return 'active_identity_changed';
  if (memberSetKeyOf(question.activeMemberUserIds) !== memberSetKey) return 'active_member_set_changed';
  const today = exactYmd(question.todayYmd);
  if (!today) return 'today_ymd_invalid';
  return weekHoldsDay(targetWeekStartYmd, today) ? null : 'target_week_not_active';
}

/**
 * The start day is compared as it stands, without being read as text first, so the same day in
 * another notation is a mismatch.
 */
function faultOfWeek(week: JsonRecord, identity: FutureFamilyWeekIdentity): string | null {
  if (readText(week.family_id) !== identity.familyId) return 'current_family_mismatch';
  if (readText(week.viewer_user_id) !== identity.userId) return 'current_viewer_mismatch';
  if (payloadMemberSetKey(week) !== identity.memberSetKey) return 'current_member_set_mismatch';
  if (week.week_start_ymd !== identity.targetWeekStartYmd) return 'current_week_start_mismatch';
  return daysOfWeek(familyWeekDays(week), identity.targetWeekStartYmd) ? null : 'current_week_rows_invalid';
}
