/**
 * One member's day, from the first load until they leave the phone. It keeps the plan, the food log and the water
 * on screen in step with their stores, and writes nothing once it is closed.
 */
import { clock } from '@/lib/clock';
import { todayPlanWhileFamilyRefresh } from '@/lib/family/familyEffectivePlan';
import { onFamilyChanged } from '@/lib/family/knownFamily';
import { followDayLogs, getHeldDayLog } from '@/lib/nutrition/heldDayLogs';
import { type PaintedPlan, startPlanPainter } from '@/lib/plan/planPainter';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { getPlanStoreState } from '@/lib/planStore/planStore';
import { getWaterMlForDay, onWaterStored } from '@/lib/nutrition/waterLog';
import { planAsOf, todayYmdOf } from '@/lib/plan/todayDay';
import { changeTodayState, comingTodayState, readLocalTime, type TodayState } from './todayState';

export type MemberDay = ReturnType<typeof openMemberDay>;

/** `onTurned` hears of another date than the one shown, whichever screen's request brought it. */
export function openMemberDay(userId: string, onTurned: () => void) {
  let isClosed = false;
  let planMode: 'unknown' | 'personal' | 'family' = 'unknown';
  let painted: PaintedPlan | null = null;
  let answeredAtMs = 0;
  let followed: ReturnType<typeof followDate> | undefined;

  function write(changes: Partial<TodayState>) {
    if (!isClosed) changeTodayState(changes);
  }

  const painter = startPlanPainter({
    userId,
    show(next) {
      const { plan, metadata } = getPlanStoreState({ userId });
      if (plan === next.base) answeredAtMs = metadata.validatedAt || metadata.generatedAt;
      else if (painted?.base !== next.base) answeredAtMs = clock.now();
      painted = next;
      syncProjectedPlan();
    },
  });

  const stopWatchingFamily = onFamilyChanged(() => {
    planMode = 'unknown';
    const plan = personalPlan();
    show(plan && todayPlanWhileFamilyRefresh(null, plan, userId));
  });

  /** The member's own plan for today, whoever's menu they eat. */
  function personalPlan(): PlanPayload | null {
    return painted && planAsOf(painted.plan, answeredAtMs, comingTodayState().localToday);
  }

  function syncProjectedPlan() {
    const plan = personalPlan();
    show(plan && planMode !== 'personal' ? planUntilFamilyAnswers(plan) : plan);
  }

  function planUntilFamilyAnswers(plan: PlanPayload): PlanPayload {
    const { plan: current, localToday } = comingTodayState();
    const isOfSameDay = todayYmdOf(current, localToday) === todayYmdOf(plan, localToday);
    if (planMode === 'family' && current && isOfSameDay) return current;
    planMode = 'unknown';
    return todayPlanWhileFamilyRefresh(current, plan, userId);
  }

  /** A personal answer only settles the mode: the plan in it may be older than an edit queued meanwhile. */
  function takeFamilyAnswer(answer: PlanPayload) {
    planMode = isFamilyAnswer(answer) ? 'family' : 'personal';
    if (planMode === 'family') show(answer);
    else syncProjectedPlan();
  }

  function show(plan: PlanPayload | null) {
    if (isClosed) return;
    const ymd = todayYmdOf(plan, comingTodayState().localToday);
    const isAnotherDate = ymd !== followed?.ymd;
    write({
      plan,
      ...(plan && { loading: false }),
      // The new day may come through another screen's request, and must not begin with last night's meal.
      ...(isAnotherDate && {
        log: getHeldDayLog(userId, ymd),
        dayReview: null,
        waterMl: 0,
        localHour: readLocalTime().localHour,
      }),
    });
    if (!isAnotherDate) return;
    const isFirst = !followed;
    followed?.stop();
    followed = followDate(userId, ymd, write);
    if (!isFirst) onTurned();
  }

  return {
    userId,
    write,
    paint: painter.paint,
    whenPainted: painter.whenPainted,
    personalPlan,
    syncProjectedPlan,
    takeFamilyAnswer,
    planMode: () => planMode,
    waterRead: () => followed?.waterRead,
    isClosed: () => isClosed,

    /** For a plan that the store has given up as too old or unreadable. */
    dropPlan() {
      painted = null;
      show(null);
    },

    close() {
      isClosed = true;
      painter.stop();
      stopWatchingFamily();
      followed?.stop();
    },
  };
}

function isFamilyAnswer(plan: PlanPayload): boolean {
  return Boolean(plan.family_effective_context) || plan.family_nutrition_pending === true;
}

function followDate(userId: string, ymd: string, write: (changes: Partial<TodayState>) => void) {
  let isFollowed = true;
  const stops = [
    followDayLogs(userId, (logs) => write({ log: logs[ymd] ?? null })),
    onWaterStored(({ day, ml }) => void (day === ymd && write({ waterMl: ml }))),
  ];
  const waterRead = getWaterMlForDay(ymd).then(
    (waterMl) => void (isFollowed && write({ waterMl })),
    () => {},
  );
  function stop() {
    isFollowed = false;
    stops.forEach((unfollow) => unfollow());
  }
  return { ymd, waterRead, stop };
}
