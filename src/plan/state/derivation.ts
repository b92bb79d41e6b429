/*
 * Computes what the plan tab shows from its stored facts and leaves the facts as they are. The
 * rows come first, because the meal structure is read from them; the day's summary then needs that
 * structure, the targets and the log of the shown day. The costlier steps each have their own
 * memoized function, so a change in one fact need not give new objects to the parts that do not
 * depend on it.
 */
import { familyPlanCoversServerToday } from '@/lib/family/familyWeekGuards';
import { hasActiveNutritionFamilyFromState } from '@/lib/family/nutritionFamily';
import { localToday } from '@/lib/localDay';
import { memoize } from '@/lib/memoize';
import { resolveNutritionTargets } from '@/lib/nutrition/targets';
import { todayGetWeek } from '@/lib/plan/planDay';
import { firstText, readText } from '@/lib/read';
import { normalizeWeekMealOrder } from '../mealOrder';
import { profileWeightKg } from '../profileParams';
import { daySummaryOf, mealStructureOf, strengthActionOf } from './dayFigures';
import { logOfDay } from './dayLogs';
import { familyViewerIdOf, familyWeekPlanClientRequestKey } from './familyWeekKey';
import { familyWeekPlanMatchesClientKey } from './familyWeekPayload';
import type { FamilyStatus, PlanTabFacts, PlanTabState } from './planTabState';
import { buildViewerWeekFromFamilyWeekPlan } from './viewerWeek';
import { familyGapOf, findRow, planWeekRows, withComingWeek } from './weekRows';

const FAMILY_STATUS_TITLES = {
  family_check: { waiting: 'Проверяю семейный режим…', failed: 'Не удалось проверить семейный режим' },
  family_week_missing: {
    waiting: 'Загружаю семейный рацион…',
    failed: 'Семейный рацион временно недоступен',
  },
};

/** Gives the function that adds to the tab's facts all that follows from them. It remembers its last results. */
export function createDerivation(): (facts: PlanTabFacts) => PlanTabState {
  // Created once per derivation and not on each call; new memoized functions would start with
  // nothing remembered.
  const deriveRows = createRowDerivation();
  const remembered = {
    targets: memoize(resolveNutritionTargets),
    mealStructure: memoize(mealStructureOf),
    daySummary: memoize(daySummaryOf),
    strengthAction: memoize(strengthActionOf),
  };

  return (facts) => {
    const { apiPlan, profile } = facts;
    const confirmableYmd = readText(apiPlan?.server_today_ymd);
    const rows = deriveRows(facts, confirmableYmd);
    // Until a day is selected, the server's today is shown. With neither, the targets fall back to
    // the device's own date, while the log lookup gets an empty day.
    const shownYmd = facts.selectedYmd || confirmableYmd;
    const targets =
      profile && remembered.targets(profile, apiPlan, facts.bodyFatPercent, shownYmd || localToday());
    const mealStructure = remembered.mealStructure(apiPlan, rows.weekRows);
    return {
      ...facts,
      ...rows,
      view: viewOf(facts),
      confirmableYmd,
      activeUserIdForNutrition: firstText(profile?.basic.user_id, profile?.user_id, apiPlan?.user_id),
      targets,
      mealStructure,
      daySummary: remembered.daySummary(
        logOfDay(facts, shownYmd),
        targets,
        profileWeightKg(profile),
        mealStructure.mealsPerDay,
      ),
      strengthAction: remembered.strengthAction(facts.strengthGoal, facts.strengthGoalResolved),
    };
  };
}

function createRowDerivation() {
  const remembered = {
    personalRows: memoize(normalizeWeekMealOrder),
    familyRows: memoize(buildViewerWeekFromFamilyWeekPlan),
    weekRows: memoize(planWeekRows),
    shownRows: memoize(withComingWeek),
    familyStatus: memoize(familyStatusOf),
  };

  return (facts: PlanTabFacts, today: string) => {
    const { apiPlan, familyState, familyWeek, comingWeek, rememberedFamilyRows } = facts;
    const isFamilyView = hasActiveNutritionFamilyFromState(familyState);
    const familyWeekKey = familyWeekPlanClientRequestKey(familyState, apiPlan);
    // A family week is current only if it covers the server's today and also matches the key of
    // the present request. An acknowledged week stays usable without being current.
    const coversToday = familyPlanCoversServerToday(familyWeek, today);
    const isFamilyWeekCurrent = coversToday && familyWeekPlanMatchesClientKey(familyWeek, familyWeekKey);
    const isFamilyWeekUsable = isFamilyWeekCurrent || comingWeek.currentWeekAcknowledged;

    const personalRows = remembered.personalRows(todayGetWeek(apiPlan));
    const viewerId = firstText(familyViewerIdOf(familyState), apiPlan?.user_id);
    // Personal rows are handed over only beside a current family week. For one that is merely
    // acknowledged null goes in, so the two weeks are not combined.
    const familyRows =
      isFamilyView && isFamilyWeekUsable
        ? remembered.familyRows(familyWeek, isFamilyWeekCurrent ? personalRows : null, viewerId)
        : null;
    // A fallback for when familyRows is null. The key must be equal, or rows remembered for a
    // different request would appear as this week's meals.
    const lastGoodRows =
      isFamilyView && coversToday && rememberedFamilyRows?.key === familyWeekKey
        ? rememberedFamilyRows.rows
        : null;
    const { reason, error } = familyGapOf(facts, isFamilyView);
    const weekRows = remembered.weekRows(
      familyRows ?? lastGoodRows,
      personalRows,
      reason,
      error,
      facts.profile,
    );
    // Adds the coming week after the source of the present one is settled. Today is looked up in
    // this longer list, so it is found even when the plan's own week has just ended.
    const shownRows = remembered.shownRows(weekRows, comingWeek);

    const hasFamilyMeals = isFamilyWeekUsable || lastGoodRows !== null || comingWeek.isPromoted;
    const isBusy = facts.familyStateLoading || facts.familyWeekLoading;
    // The two cases cannot meet, as one needs isFamilyView to be false and the other true. Without
    // a plan there is no status, whatever the family requests do.
    let familyStatus: FamilyStatus | null = null;
    if (apiPlan && !isFamilyView && !facts.familyStateResolved)
      familyStatus = remembered.familyStatus('family_check', facts.familyStateError, isBusy);
    if (apiPlan && isFamilyView && !hasFamilyMeals)
      familyStatus = remembered.familyStatus('family_week_missing', facts.familyWeekError, isBusy);

    const todayRow = findRow(shownRows, today) ?? null;
    return {
      isFamilyView,
      familyWeekKey,
      isFamilyWeekCurrent,
      isFamilyWeekUsable,
      familyStatus,
      familyRows,
      weekRows,
      shownRows,
      todayRow,
    };
  };
}

/**
 * No error text means still waiting, even if no request is running at the moment: an empty text
 * with isLoading false gives the waiting title and isBusy true. After a failure it is busy only
 * while a new attempt loads.
 */
function familyStatusOf(kind: FamilyStatus['kind'], errorText: string, isLoading: boolean): FamilyStatus {
  const title = FAMILY_STATUS_TITLES[kind][errorText ? 'failed' : 'waiting'];
  return { kind, title, errorText, isBusy: isLoading || !errorText };
}

/**
 * The order matters: a plan already held wins over isLoading, so a refresh does not replace it
 * with the loading view. With neither plan nor loading, a profile alone is enough for 'plan'.
 */
function viewOf({ apiPlan, comingWeek, isLoading, profile }: PlanTabFacts): PlanTabState['view'] {
  if (apiPlan) return apiPlan.plan_phase === 'prestart' ? 'prestart' : 'plan';
  if (comingWeek.isPromoted) return 'plan';
  if (isLoading) return 'loading';
  return profile ? 'plan' : 'no_profile';
}
