import {
  activeNutritionFamilyMembersFromState,
  hasActiveNutritionFamilyFromState,
} from '@/lib/family/nutritionFamily';
import { planWeekKey, type PlanPayload } from '@/lib/planStore/planPayload';
import { firstText, firstTextAt, readPath } from '@/lib/read';

export function familyIdOf(familyState: unknown): string {
  return firstTextAt(familyState, 'family.family_id', 'family.id', 'family.familyId', 'family.group.id');
}

export function familyViewerIdOf(familyState: unknown): string {
  return firstTextAt(familyState, 'viewer.user_id', 'family.viewer.user_id');
}

export function activeMemberIdsOf(familyState: unknown): string[] {
  const members = activeNutritionFamilyMembersFromState(familyState);
  return members
    .map(({ user_id, id }) => firstText(user_id, id))
    .filter(Boolean)
    .sort();
}

export function plannerOfPlan(plan: unknown): string {
  return firstText(readPath(plan, 'planner_meta.planner'), 'v2');
}

/** Names the family week that belongs to this plan; empty when there is none to load. */
export function familyWeekPlanClientRequestKey(familyState: unknown, plan: PlanPayload | null): string {
  if (!plan || !hasActiveNutritionFamilyFromState(familyState)) return '';
  const weekIndex = Number(plan.week_index) || 0;
  return [
    familyIdOf(familyState) || 'family',
    firstTextAt(familyState, 'family.group.owner_user_id', 'family.owner_user_id') || 'owner',
    familyViewerIdOf(familyState) || 'viewer',
    planWeekKey(plan).slice(0, 10) || `week_${weekIndex}`,
    weekIndex,
    plannerOfPlan(plan),
    activeMemberIdsOf(familyState).join(','),
  ].join('|');
}
