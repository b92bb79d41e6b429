/** What the tab asks of a family's week before it shows it. */
import type { FamilyWeekPlan } from '@/lib/family/familyWeekClient';
import { familyPlanMatchesResolvedPersonalWeek } from '@/lib/family/familyWeekGuards';
import { readPath, readText, readWholeNumber } from '@/lib/read';
import { activeMemberIdsOf, familyIdOf, familyViewerIdOf } from './familyWeekKey';
import type { PlanTabState } from './planTabState';

export function withFamilyWeekClientKey(week: FamilyWeekPlan, key: string, overlay: unknown): FamilyWeekPlan {
  return {
    ...week,
    __client_family_request_key: key,
    family_training_nutrition_overlay_shadow: week.family_training_nutrition_overlay_shadow ?? overlay,
  };
}

export function familyWeekPlanMatchesClientKey(week: FamilyWeekPlan | null, key: string): boolean {
  return key !== '' && week?.__client_family_request_key === key;
}

/** A week without it is shown, but is not complete: it may be a stored copy, or one known to be out of date. */
export function familyWeekPlanHasRemainingDayShadow(week: FamilyWeekPlan | null): boolean {
  return Array.isArray(readPath(week, 'remaining_day_plan_shadow.days'));
}

export function familyWeekPlanRevisionIsOlder(week: FamilyWeekPlan, other: FamilyWeekPlan): boolean {
  const [revision, otherRevision] = [familyWeekPlanRevision(week), familyWeekPlanRevision(other)];
  return revision !== null && otherRevision !== null && revision < otherRevision;
}

function familyWeekPlanRevision(week: FamilyWeekPlan): number | null {
  return readWholeNumber(
    readPath(week, 'family_dependency_fence.family_plan_revision') ?? week.family_plan_revision,
  );
}

/** This family, this viewer, exactly these members, and seven days with the service's today among them. */
export function familyPayloadMatchesResolvedTarget(
  week: FamilyWeekPlan | null,
  { apiPlan, familyState, activePlanUserId }: PlanTabState,
): boolean {
  return familyPlanMatchesResolvedPersonalWeek(week, apiPlan, {
    expectedFamilyId: familyIdOf(familyState),
    expectedViewerUserId: familyViewerIdOf(familyState) || activePlanUserId,
    expectedActiveMemberUserIds: activeMemberIdsOf(familyState),
    serverTodayYmd: readText(apiPlan?.server_today_ymd),
  });
}
