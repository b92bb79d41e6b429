import { router } from 'expo-router';
import { errorFields, log } from '@/lib/log';
import { publishNutritionDaySnapshot } from '@/lib/nutrition/nutritionDaySnapshot';
import type {
  NutritionDayRouteParams,
  PlanOpenParams,
  RationBuilderRouteParams,
} from '@/lib/plan/planRouteParams';
import type { ShownDay } from '../shownDay';
import { autoPlanParams } from './autoPlanParams';

export interface TabNavigation {
  navigate: (tab: string, target: object) => void;
}

/**
 * Returns to the screen when the plan tab has it open already, and keeps the week beneath it. The router's own
 * `push` would pile one more copy of the week or the editor on that tab at every tap.
 */
function openInPlanTab(tabs: TabNavigation, screen: string, params?: object) {
  tabs.navigate('plan', { screen, params, pop: true, initial: false });
}

export function openTodayPlan(tabs: TabNavigation, { ymd }: ShownDay) {
  const params: PlanOpenParams = { openYmd: ymd, openMode: 'training', openTraining: '1' };
  openInPlanTab(tabs, 'index', params);
}

export function openTodayAutoPlan(tabs: TabNavigation, day: ShownDay) {
  openInPlanTab(tabs, 'auto-plan', autoPlanParams(day));
}

export function openStrengthGoal(tabs: TabNavigation) {
  openInPlanTab(tabs, 'strength');
}

export function openRationBuilder(tabs: TabNavigation, { ymd, nutritionSummary }: ShownDay) {
  const params: RationBuilderRouteParams = { ymd, open_slot: nutritionSummary.focusMealSlot };
  openInPlanTab(tabs, 'ration-builder', params);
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
