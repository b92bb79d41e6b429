/*
 * Finds the family week that contains the editor's day. The plan store is refreshed and asked
 * first; if it yields no week with that day, the week named by the handed context is requested
 * directly.
 */
import { numberOrZero, plannerOf } from '@/lib/api/fields';
import { getFamilyNutritionWeekPlan } from '@/lib/family/familyWeekClient';
import { familyWeekStaleTimeMs } from '@/lib/family/familyWeekInvalidation';
import { refreshPlanSnapshot } from '@/lib/planStore/planRefresh';
import { type JsonRecord, readRecord } from '@/lib/read';
import { findFamilyDay } from '../draft/dayDrafts';
import { familyPlanMutationStoreQuery } from '../offers/storeQueries';
import type { HandedInputs } from './editorState';

/**
 * After one of these outcomes the plan in the refreshed state is passed over, even if there is
 * one.
 */
const OUTCOMES_WITHOUT_PLAN = ['not_found', 'incompatible', 'unauthorized', 'error'];

/** The week that has the editor's day, or null. The store holds the current week only, and tomorrow may be past it. */
export async function requestFamilyWeek(
  userId: string,
  { ymd, handedApplyContext }: HandedInputs,
  force: boolean,
): Promise<JsonRecord | null> {
  const ifWithDay = (week: JsonRecord | null) => (findFamilyDay(week, ymd) ? week : null);
  // Without a query the store is skipped and the direct request below is made at once.
  const query = familyPlanMutationStoreQuery(userId, handedApplyContext);
  const staleTimeMs = await familyWeekStaleTimeMs();
  const refreshed = query && (await refreshPlanSnapshot(query, { force, staleTimeMs }));
  const held = refreshed && !OUTCOMES_WITHOUT_PLAN.includes(refreshed.outcome) ? refreshed.state.plan : null;
  if (ifWithDay(held)) return held;

  // A failed request and a week without the day both end as null, so the caller has one case to
  // handle.
  const { week_index, auto_week, planner } = readRecord(handedApplyContext);
  return getFamilyNutritionWeekPlan({
    week_index: numberOrZero(week_index),
    auto_week: numberOrZero(auto_week) || 1,
    planner: plannerOf(planner),
    view: 'family_viewer_compact',
  }).then(ifWithDay, () => null);
}
