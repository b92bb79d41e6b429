/** When a week that was seen early gives way to the family's current week. */
import {
  familyDependencyFenceAtLeast,
  normalizeFamilyDependencyFence,
} from '@/lib/family/familyDependencyFence';
import type { FamilyWeekPlan } from '@/lib/family/familyWeekClient';
import { exactYmd, payloadMemberSetKey } from './store/futureWeekIdentity';
import type { FutureFamilyWeekPublicSnapshot } from './store/futureWeekSnapshot';
import {
  currentWeekRevision,
  type FamilyMoment,
  prepareFutureFamilyCurrentWeekAck,
} from './store/weekBoundary';
import { readText } from '@/lib/read';

/**
 * "superseded": the menu was edited after the preview had been read. The two will never be the same again, and the
 * current week, being ahead, is the one to show.
 */
export function handoverVerdict(
  preview: FutureFamilyWeekPublicSnapshot,
  currentResponse: FamilyWeekPlan | null,
  moment: FamilyMoment,
): 'acknowledged' | 'superseded' | 'pending' {
  const ack = prepareFutureFamilyCurrentWeekAck({
    ...moment,
    identity: preview.identity,
    futureFence: preview.fence,
    futurePayload: preview.payload,
    currentResponse,
  });
  if (ack.acknowledged) return 'acknowledged';

  const fence = normalizeFamilyDependencyFence(currentResponse?.family_dependency_fence);
  const isAhead =
    fence !== null &&
    familyDependencyFenceAtLeast(fence, preview.fence) &&
    !familyDependencyFenceAtLeast(preview.fence, fence);
  return ack.reason === 'current_revision_identity_mismatch' && isAhead ? 'superseded' : 'pending';
}

/** Names one version of a current week for one viewer; empty without a week. */
export function currentFamilyPlanAckKey(week: FamilyWeekPlan | null): string {
  if (!week) return '';
  return JSON.stringify([
    readText(week.family_id),
    readText(week.viewer_user_id),
    exactYmd(week.week_start_ymd),
    payloadMemberSetKey(week),
    currentWeekRevision(week),
  ]);
}
