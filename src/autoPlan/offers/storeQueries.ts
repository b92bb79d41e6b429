import { numberOrZero, plannerOf } from '@/lib/api/fields';
import { familyPlanStoreQuery } from '@/lib/family/nutritionFamily';
import { invalidatePlanStoreMutationContracts } from '@/lib/planStore/planReceipts';
import { personalPlanMutationStoreQuery, type PlanStoreQuery } from '@/lib/planStore/planStoreQuery';
import { readRecord, readText } from '@/lib/read';
import type { HandedInputs } from '../state/editorState';

/** From the context of the hand-off, not the completed one: the query must not move with what it has loaded. */
export function familyPlanMutationStoreQuery(userId: string, routeContext: unknown): PlanStoreQuery | null {
  const { family_id, week_index, auto_week, planner } = readRecord(routeContext);
  const familyId = readText(family_id);
  if (!familyId) return null;
  return {
    ...familyPlanStoreQuery(readText(userId), familyId),
    requestedWeekIndex: numberOrZero(week_index),
    autoWeek: Number(auto_week ?? 1) !== 0,
    planner: plannerOf(planner),
  };
}

/** Or the plan tab would hand the same outdated offers over again. */
export function distrustStoredOffers(
  userId: string,
  { familyPlan, handedApplyContext }: HandedInputs,
  code?: string,
) {
  const query = familyPlan
    ? familyPlanMutationStoreQuery(userId, handedApplyContext)
    : personalPlanMutationStoreQuery(userId);
  if (query) invalidatePlanStoreMutationContracts(query, code);
}
