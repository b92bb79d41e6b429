import { requestJson } from '@/lib/api/requestJson';
import { clock } from '@/lib/clock';
import { isRefusal } from '@/lib/failureText';
import { familyDaysOverPersonal, todayBuildEffectiveFamilyMeals } from '@/lib/family/familyEffectivePlan';
import { getMyFamily } from '@/lib/family/familyGroupClient';
import { weekQuery } from '@/lib/family/weekQuery';
import { familyWeekDays, type PlanDay } from '@/lib/plan/planDay';
import { firstTextAt, isRecord, type JsonRecord, readLenientNumber, readList, readRecord } from '@/lib/read';

/**
 * The plan with the family's week and the viewer's portions laid over it; the very plan given for a member without a
 * family, or when the service refuses. Fails when no answer comes.
 */
export async function applyDayFamilyEffectivePlan(uid: string, planPayload: JsonRecord): Promise<JsonRecord> {
  const family = await getMyFamily().catch(nullIfRefused);
  if (!family?.has_family || !isRecord(family.family)) return planPayload;
  const viewerUserId = firstTextAt(family, 'family.viewer.user_id', 'viewer.user_id') || uid;

  const query = {
    ...weekQuery({ week_index: readLenientNumber(planPayload.week_index) }),
    view: 'family_viewer_compact',
    snapshot_contract: 'family_week_compact_v2',
    t: clock.now(),
  };
  const week = await requestJson('/family/nutrition/week-plan', { userId: uid, query }).catch(nullIfRefused);
  const familyDays = familyWeekDays(week);
  if (familyDays.length === 0) return planPayload;

  const week_plan = familyDaysOverPersonal(planPayload, familyDays, (familyDay, personalDay) =>
    buildDayEffectiveFamilyMeals(familyDay, personalDay, viewerUserId),
  );
  return { ...planPayload, week_plan };
}

/** What the family's meal doesn't say, such as its energy, comes from the personal meal in its place. */
export function buildDayEffectiveFamilyMeals(
  familyDay: PlanDay,
  personalDay: PlanDay | undefined,
  viewerUserId: string,
): JsonRecord[] {
  const personalMeals = readList(personalDay?.meals);
  return todayBuildEffectiveFamilyMeals({ familyDay, viewerUserId }).map((meal, position) => ({
    ...readRecord(personalMeals[position]),
    ...meal,
  }));
}

function nullIfRefused(error: unknown): null {
  if (isRefusal(error)) return null;
  throw error;
}
