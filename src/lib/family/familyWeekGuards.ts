/** Whether a family week may be shown. A menu of another family, member set or week is worse than none. */
import { readLocalDay } from '../localDay';
import { familyWeekDays } from '../plan/planDay';
import { firstText, readRecord, readText } from '../read';

/** What is left out or empty is not tested. */
interface FamilyWeekExpectations {
  expectedFamilyId?: string;
  expectedViewerUserId?: string;
  expectedActiveMemberUserIds?: readonly string[];
  /** The personal plan's day unless given. */
  serverTodayYmd?: string;
}

const DAYS_IN_WEEK = 7;

/** Seven days with seven dates, that day among them. */
export function familyPlanCoversServerToday(familyWeek: unknown, ymd: unknown): boolean {
  const days = familyWeekDays(familyWeek);
  const dates = new Set(days.map((day) => readLocalDay(firstText(day.ymd, day.date, day.day_ymd, day.day))));
  return (
    days.length === DAYS_IN_WEEK &&
    dates.size === DAYS_IN_WEEK &&
    !dates.has(null) &&
    dates.has(readLocalDay(ymd))
  );
}

export function familyPlanMatchesResolvedPersonalWeek(
  familyWeek: unknown,
  personalPlan: unknown,
  expected: FamilyWeekExpectations = {},
): boolean {
  const { family_id, viewer_user_id } = readRecord(familyWeek);
  const agrees = (wanted: unknown, found: unknown) => ['', readText(found)].includes(readText(wanted));
  const today = firstText(expected.serverTodayYmd, readRecord(personalPlan).server_today_ymd);
  return (
    agrees(expected.expectedFamilyId, family_id) &&
    agrees(expected.expectedViewerUserId, viewer_user_id) &&
    isForMembers(familyWeek, idSet(expected.expectedActiveMemberUserIds ?? [])) &&
    familyPlanCoversServerToday(familyWeek, today)
  );
}

function isForMembers(familyWeek: unknown, expected: Set<string>): boolean {
  if (expected.size === 0) return true;
  const found = idSet(memberIdsOf(familyWeek));
  return found.size === expected.size && [...found].every((id) => expected.has(id));
}

/** The first list counts even when it is empty. */
function memberIdsOf(familyWeek: unknown): unknown[] {
  const { active_member_user_ids, member_user_ids, members } = readRecord(familyWeek);
  if (Array.isArray(active_member_user_ids)) return active_member_user_ids;
  if (Array.isArray(member_user_ids)) return member_user_ids;
  return Array.isArray(members)
    ? members.map(readRecord).map(({ user_id, id }) => firstText(user_id, id))
    : [];
}

function idSet(ids: readonly unknown[]): Set<string> {
  return new Set(ids.map(readText).filter(Boolean));
}
