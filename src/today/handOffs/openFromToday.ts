import { router } from 'expo-router';
import { errorFields, log } from '@/lib/log';
import { publishNutritionDaySnapshot } from '@/lib/nutrition/nutritionDaySnapshot';
import type {
  NutritionDayRouteParams,
  PlanOpenParams,
  RationBuilderRouteParams,
} from '@/lib/planRouteParams';
import type { ShownDay } from '../shownDay';
import { autoPlanParams } from './autoPlanParams';

/** Going back from a screen of the plan tab leads to the plan, also when that tab has never been open. */
const OVER_THE_PLAN = { withAnchor: true };

export function openTodayPlan(
  { ymd }: ShownDay,
  openMode: PlanOpenParams['openMode'] = 'food',
  openMealSlot?: string,
  openMealIndex?: number,
) {
  const params: PlanOpenParams = {
    openYmd: ymd,
    openMode,
    ...(openMode === 'training' && { openTraining: '1' }),
    ...(openMealSlot && { openMealSlot }),
    ...(openMealIndex !== undefined && { openMealIndex: String(openMealIndex) }),
  };
  router.push({ pathname: '/plan', params });
}

export function openTodayAutoPlan(day: ShownDay) {
  router.push({ pathname: '/plan/auto-plan', params: autoPlanParams(day) }, OVER_THE_PLAN);
}

export function openRationBuilder({ ymd, nutritionSummary }: ShownDay) {
  const params: RationBuilderRouteParams = { ymd, open_slot: nutritionSummary.focusMealSlot };
  router.push({ pathname: '/plan/ration-builder', params }, OVER_THE_PLAN);
}

export function openDayNutrition({ userId, ymd, log: dayLog, macroTargets, planDayNumber }: ShownDay) {
  if (!userId || !ymd) return;
  try {
    if (dayLog) publishNutritionDaySnapshot({ userId, ymd, log: dayLog, macroTargets });
  } catch (error) {
    // The screen can load the day by itself.
    log.debug('The day was not handed over', errorFields(error));
  }
  const params: NutritionDayRouteParams = {
    ymd,
    user_id: userId,
    day: String(planDayNumber ?? ''),
    target_kcal: String(macroTargets.kcal),
    target_protein: String(macroTargets.protein),
    target_fat: String(macroTargets.fat),
    target_carbs: String(macroTargets.carbs),
  };
  router.push({ pathname: '/nutrition-day', params });
}
