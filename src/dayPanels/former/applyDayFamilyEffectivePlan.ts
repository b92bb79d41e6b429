import { isRefusal } from '@/lib/failureText';
import { todayBuildEffectiveFamilyMeals } from '@/lib/family/familyEffectivePlan';
import { getMyFamily } from '@/lib/family/familyGroupClient';
import { weekQuery } from '@/lib/family/weekQuery';
import { requestJson } from '@/lib/api/requestJson';
import { clock } from '@/lib/clock';
import { addDays, readLocalDay } from '@/lib/localDay';
import { familyWeekDays, firstYmd, type PlanDay, todayGetWeek } from '@/lib/plan/planDay';
import {
  firstTextAt,
  isRecord,
  type JsonRecord,
  readLenientNumber,
  readList,
  readRecord,
  readText,
} from '@/lib/read';

const dateOf = (day: PlanDay | undefined) => firstYmd(day?.ymd, day?.day);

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

  const week_plan = familyDays.map((familyDay, position) => {
    const dayIndex = readLenientNumber(familyDay.day_index ?? position) ?? 0;
    const personalDay = personalDayFor(planPayload, dateOf(familyDay), dayIndex, position);
    return {
      ...personalDay,
      ...familyDay,
      ymd: dateOf(familyDay) || dateOf(personalDay),
      day_index: dayIndex,
      meals: buildDayEffectiveFamilyMeals(familyDay, personalDay, viewerUserId),
    };
  });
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

/** By date, else by index, else by position. */
export function dayFindDay(days: PlanDay[], ymd: string, dayIndex: number): PlanDay | undefined {
  // Without a date, the first undated day would answer for the whole week.
  const dated = (field: string) => days.find((day) => ymd !== '' && firstYmd(day[field]) === ymd);
  return (
    dated('ymd') ??
    dated('day') ??
    days.find((day) => readText(day.day_index) !== '' && Number(day.day_index) === dayIndex) ??
    days[dayIndex]
  );
}

function personalDayFor(plan: JsonRecord, ymd: string, dayIndex: number, position: number) {
  const days = todayGetWeek(plan);
  const weekStart = readLocalDay(plan.week_start_ymd);
  return (
    dayFindDay(days, ymd, dayIndex) ??
    (weekStart ? dayFindDay(days, addDays(weekStart, dayIndex), dayIndex) : undefined) ??
    days[position]
  );
}

function nullIfRefused(error: unknown): null {
  if (isRefusal(error)) return null;
  throw error;
}
