import { type AutoPlanRouteParams, macroTexts } from '@/lib/autoPlan/handOff';
import { planMealItems } from '@/lib/autoPlan/mealItems';
import { familyFields, weighingFields } from '@/lib/autoPlan/snapshotFields';
import { exactItemMacros } from '@/lib/nutrition/foodTotals';
import { numFood } from '@/lib/nutrition/macros';
import { firstYmd } from '@/lib/plan/planDay';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { firstText, readLenientNumber, readRecord } from '@/lib/read';
import type { ShownDay } from '../shownDay';
import type { TodayMeal } from '../todayNutrition';
import { restOfDay } from './restOfDay';

const kcalTarget = (kcal: number) => Math.max(1, Math.round(kcal));

/** The meal of the moment. The editor finds a personal day by itself; a family day has to be handed over whole. */
export function autoPlanParams(day: ShownDay): AutoPlanRouteParams {
  const { ymd, todayDay, nutritionSummary, macroTargets } = day;
  const { focusMeal, focusMealSlot, focusTitle, focusTotals, meals } = nutritionSummary;
  const items = mealSnapshot(focusMeal, focusMealSlot);
  const meal = {
    ymd,
    meal_slot: focusMealSlot,
    meal_title: focusTitle,
    meal_target_kcal: String(kcalTarget(focusTotals.kcal)),
  };
  if (todayDay?.family_effective_today !== true)
    return items.length > 0 ? { ...meal, items_snapshot: JSON.stringify(items) } : meal;

  const plan = readRecord(day.plan);
  const targets = macroTexts(macroTargets);
  const { rebalanceContract, hint } = restOfDay(plan, ymd);
  return {
    ...meal,
    day: String(todayDay.day_index ?? 0),
    require_snapshot: '1',
    day_target_kcal: targets.kcal,
    day_target_protein: targets.protein,
    day_target_fat: targets.fat,
    day_target_carbs: targets.carbs,
    day_meals_snapshot: JSON.stringify(meals.map(dayMeal).filter((entry) => entry.items.length > 0)),
    remaining_rebalance_contract: JSON.stringify(rebalanceContract),
    remaining_rebalance_context: JSON.stringify(rebalanceContext(plan)),
    remaining_day_hint: JSON.stringify(hint),
    items_snapshot: JSON.stringify(items),
  };
}

function mealSnapshot(meal: unknown, slot: string) {
  return planMealItems(meal)
    .map((item, position) => {
      const id = firstText(item.id, item.item_id, item.food_id, `${slot}_${position}`);
      const name = firstText(item.name, item.title, item.food_name, item.label, `Продукт ${position + 1}`);
      return {
        id,
        item_id: id,
        food_id: firstText(item.food_id, item.id) || null,
        name,
        title: name,
        grams: numFood(item.grams ?? item.amount_g ?? item.amount ?? item.display_grams),
        macros: exactItemMacros(item),
        per100: item.per100 || item.per_100 || item.nutrition_per_100g || {},
        ...weighingFields(item),
        ...familyFields(item, position, meal),
      };
    })
    .filter(({ grams }) => grams > 0);
}

function dayMeal({ meal, slot }: TodayMeal) {
  const items = mealSnapshot(meal, slot);
  const kcal = numFood(meal.target_kcal) || items.reduce((sum, { macros }) => sum + macros.kcal, 0);
  return { slot, title: firstText(meal.title, meal.name, slot), target_kcal: kcalTarget(kcal), items };
}

function rebalanceContext(plan: PlanPayload) {
  return {
    ...readRecord(plan.family_effective_context),
    plan_id: plan.plan_id || null,
    week_index: readLenientNumber(plan.week_index) ?? 0,
    week_key: firstYmd(plan.week_start_ymd, plan.week_key),
    planner: 'v2',
  };
}
