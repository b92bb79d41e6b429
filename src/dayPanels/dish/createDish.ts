/*
 * Puts the dish advice, the recipe change, the rebalance of the remaining meals and the viewer's
 * training portion into one set of options for a day. Each part is created once for the tab and
 * keeps its own state. `optionsFor` reads that state at the moment it is called, so it has to be
 * called again for a change to show.
 */
import { firstYmd } from '@/lib/plan/planDay';
import { readText } from '@/lib/read';
import type { DayRow } from '@/plan/state/planTabState';
import { isNextWeekRow } from '@/plan/state/weekRows';
import type { DishOptions, PanelsPlanTab } from '../planTab';
import { createFamilyTrainingPortion } from './createFamilyTrainingPortion';
import { createMealDishAdvice, openRecipeFromDishCandidate } from './createMealDishAdvice';
import { createPatchApply } from './createPatchApply';
import { familyTrainingMemberPortionPreviewForMeal } from './familyTrainingPortion';
import { findRecipePatchContractForMeal } from './patchContracts';
import { RECIPE_PATCH, REMAINING_MEAL_REBALANCE } from './patchKinds';

interface ShoppingListOfWeek {
  /**
   * Read at the moment a dish is asked for, so the question carries the list as it stands then.
   */
  get: () => { list: unknown };
  /** Never fails. */
  loadPlanShoppingList: () => Promise<void>;
}

/**
 * Given for next week's days. It has no callbacks, so nothing can be asked or applied there.
 */
const READ_ONLY: DishOptions = {
  mealDishAdviceByKey: {},
  recipePatchPostingId: null,
  remainingMealRebalancePostingId: null,
  familyTrainingMemberPortionPostingKey: null,
};

/** All that the service proposes for a day's meals: a dish, other portions, the viewer's share on a training day. */
export function createDish(tab: PanelsPlanTab, shoppingList: ShoppingListOfWeek) {
  const advice = createMealDishAdvice(tab, () => shoppingList.get().list);

  const recipePatch = createPatchApply(tab, RECIPE_PATCH, {
    onTaken: advice.dismissDishAdviceForMealTarget,
    reload: shoppingList.loadPlanShoppingList,
  });

  // Has no `onTaken`, so taking a rebalance doesn't by itself drop the dish advice that is held.
  const rebalance = createPatchApply(tab, REMAINING_MEAL_REBALANCE, {
    async reload({ ymd }) {
      // Without a date in the target there is no day to load, and this ends at once.
      if (readText(ymd)) await Promise.all([tab.reloadPlanDayLog(), tab.reloadDayFoodLogs([firstYmd(ymd)])]);
    },
  });

  const portion = createFamilyTrainingPortion(tab, shoppingList.loadPlanShoppingList);

  return {
    optionsFor(day: DayRow): DishOptions {
      if (isNextWeekRow(day)) return READ_ONLY;
      const { apiPlan, familyWeek, activeUserIdForNutrition } = tab.get();
      return {
        mealDishAdviceByKey: advice.get(),
        // The panel doesn't wait for the answer, which arrives through `mealDishAdviceByKey`.
        onSuggestDishForMeal: (question) => void advice.suggestDishForPlanMeal(question),
        onOpenRecipe: openRecipeFromDishCandidate,
        onDismissDishAdvice: advice.dismissDishAdvice,
        // Searches the plan that was read when these options were built, so a newer plan needs new
        // options.
        recipePatchContractForMeal: (meal) =>
          findRecipePatchContractForMeal(apiPlan, meal.day, meal.mealIndex),
        recipePatchPostingId: recipePatch.postingId(),
        onApplyRecipePatch: recipePatch.applyWithConfirm,
        remainingMealRebalancePostingId: rebalance.postingId(),
        onApplyRemainingMealRebalance: rebalance.applyWithConfirm,
        // The family week and the viewer are also those of the moment when the options were built.
        familyTrainingMemberPortionPreviewForMeal: (meal) =>
          familyTrainingMemberPortionPreviewForMeal(familyWeek, activeUserIdForNutrition, meal),
        familyTrainingMemberPortionPostingKey: portion.postingKey(),
        onApplyFamilyTrainingMemberPortion: portion.applyFamilyTrainingMemberPortionWithConfirm,
      };
    },
  };
}
