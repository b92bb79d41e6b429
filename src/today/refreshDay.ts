/** The half of a load that asks the service. What fails to arrive leaves on screen what was there. */
import { API_BASE } from '@/lib/api/apiAccess';
import { getLatestCheckins } from '@/lib/progress/checkins';
import { errorFields, log } from '@/lib/log';
import { getNutritionDayLog } from '@/lib/nutrition/dayLogClient';
import { firstYmd, todayFindDay, todayGetWeek } from '@/lib/plan/planDay';
import { buildPlanUrl, getProfileUserId } from '@/lib/plan/planQuery';
import { todayYmdOf } from '@/lib/plan/todayDay';
import { getPlanJsonCached } from '@/lib/planStore/planRequestCache';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { refreshPlanSnapshot } from '@/lib/planStore/planRefresh';
import { getPlanStoreState } from '@/lib/planStore/planStore';
import { hasMeaningfulProfileData } from '@/lib/profile/profileRecord';
import { ensureProfileOnServer, getCachedProfile } from '@/lib/profile/profileStore';
import { readRecord } from '@/lib/read';
import { getAuthHeadersForUser } from '@/lib/session/authSessionService';
import { SIGN_IN_TEXT } from '@/lib/session/signInText';
import { getStrengthGoal } from '@/lib/strength/strengthGoalStore';
import { getTodayDayReview } from './dayReviewClient';
import { todayApplyFamilyEffectivePlan } from './family/familyOverlay';
import type { TodayRun } from './loadToday';
import type { MemberDay } from './memberDay';
import { comingTodayState } from './todayState';

const PREVIEW_EVENING = { now_iso: '2026-06-30T20:00:00+03:00', timezone_name: 'Europe/Moscow' };

/** The strength goal is asked for once a member, and again only to word a plan request. */
const daysWithGoal = new WeakSet<MemberDay>();

export async function refreshDay(run: TodayRun): Promise<void> {
  const { day, isStale } = run;
  const hasPlan = !run.forcePlanFresh && (await refreshStoredPlan(run));
  if (isStale()) return;

  const [profile, headers] = await Promise.all([profileOf(day), getAuthHeadersForUser(day.userId)]);
  if (isStale()) return;
  if (getProfileUserId(profile) !== day.userId)
    throw new Error('Локальный профиль относится к другому аккаунту. Открой профиль и войди заново.');
  day.write({ profile });

  const goal = hasPlan && daysWithGoal.has(day) ? null : refreshStrengthGoal(day);
  const strengthGoal = hasPlan ? null : await goal;
  if (isStale()) return;
  // Also with a plan at hand: it is what tells the member that their profile lacks a weight.
  const planUrl = buildPlanUrl(API_BASE, profile, { userId: day.userId, strengthGoal });

  const checkins = refreshCheckins(run);
  // Nobody waits for them when the plan fails first.
  checkins.catch(() => {});
  if (!hasPlan) {
    const answer = await getPlanJsonCached(planUrl, { headers }, { forceFresh: run.forcePlanFresh });
    if (isStale()) return;
    await day.paint(readRecord(answer));
    if (isStale()) return;
  }

  const plan = day.personalPlan();
  if (plan) void checkFamily(run, plan);
  const rest = Promise.all([refreshLog(run), refreshDayReview(run)]);
  const arrived = [await checkins.finally(() => rest), ...(await rest)];
  // Silence after a pull would pass the old figures off as new.
  if (run.forcePlanFresh && arrived.includes(false)) throw new Error('Не удалось обновить часть данных дня.');
}

/** Without a profile on the phone, only the service can tell whether the member has filled one in. */
async function profileOf({ userId }: MemberDay) {
  const held = await getCachedProfile();
  if (hasMeaningfulProfileData(held)) return held;
  const { status, profile } = await ensureProfileOnServer(userId);
  if (status === 'unavailable') throw new Error('profile_unavailable');
  return profile ?? held;
}

/** Whether the store has a plan for today afterwards. */
async function refreshStoredPlan({ day, isStale }: TodayRun): Promise<boolean> {
  const query = { userId: day.userId };
  const storedYmd = firstYmd(getPlanStoreState(query).plan?.server_today_ymd);
  const isOfPastDay = storedYmd !== '' && storedYmd < comingTodayState().localToday;
  const { outcome, state } = await refreshPlanSnapshot(query, { force: isOfPastDay });
  if (isStale()) return false;
  if (outcome === 'unauthorized') throw new Error(SIGN_IN_TEXT);
  if (outcome === 'incompatible') day.dropPlan();

  await day.paint();
  if (isStale()) return false;
  if (!day.personalPlan()) day.write({ loading: true });
  return state.plan !== null && day.personalPlan() !== null;
}

/** It belongs to the member, not to the run: leaving the screen does not drop it. */
async function refreshStrengthGoal(day: MemberDay) {
  daysWithGoal.add(day);
  const goal = await getStrengthGoal();
  day.write({ strengthAssessment: goal.active_assessment ?? null });
  return goal;
}

async function checkFamily({ day, isStale }: TodayRun, planPayload: PlanPayload) {
  try {
    const answer = await todayApplyFamilyEffectivePlan({ uid: day.userId, planPayload });
    if (isStale()) return;
    day.takeFamilyAnswer(answer);
    log.debug('TODAY_EFFECTIVE_PLAN_DEBUG', shapeOf(answer));
  } catch (error) {
    log.debug('TODAY_FAMILY_EFFECTIVE_PLAN_FAILED', errorFields(error));
  }
}

function shapeOf(plan: PlanPayload) {
  const days = todayGetWeek(plan);
  const third = todayFindDay(days, '', 2);
  return {
    plan_week_index: plan.week_index,
    server_today_ymd: plan.server_today_ymd,
    plan_today_day_index: plan.plan_today_day_index,
    week_len: days.length,
    day2_ymd: third?.ymd ?? third?.day,
    day2_day_index: third?.day_index,
  };
}

// Each of the three tells whether it arrived. Only the check-ins can fail the load.

async function refreshCheckins({ day, isStale }: TodayRun): Promise<boolean> {
  const checkins = await getLatestCheckins(day.userId);
  if (checkins && !isStale()) day.write({ checkins });
  return checkins !== null;
}

async function refreshLog({ day, isStale }: TodayRun): Promise<boolean> {
  const { userId } = day;
  const { plan, localToday } = comingTodayState();
  const ymd = todayYmdOf(plan, localToday);
  try {
    // It reaches the screen through the held logs, and so only while its date is the one shown.
    await getNutritionDayLog(userId, ymd);
    return true;
  } catch (error) {
    if (!isStale()) log.warn('TODAY_NUTRITION_LOG_FAILED', errorFields(error));
    return false;
  }
}

async function refreshDayReview({ day, isStale, eveningPreview }: TodayRun): Promise<boolean> {
  try {
    const dayReview = await getTodayDayReview(day.userId, eveningPreview ? PREVIEW_EVENING : undefined);
    if (!isStale()) day.write({ dayReview });
    return true;
  } catch (error) {
    if (!isStale()) log.warn('TODAY_DAY_REVIEW_STATE_FAILED', errorFields(error));
    return false;
  }
}
