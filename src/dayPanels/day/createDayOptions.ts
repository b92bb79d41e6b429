/*
 * Builds the options that the day panels are drawn from, tying them to the state of the plan tab.
 * `createDayOptions` is called once per tab and sets up the grams editor and the food removal;
 * `optionsFor` then reads the current state for one day at each call. Days of the next week get a
 * read-only set without logs or editing callbacks. The others get their logs, a remaining-day
 * estimate and the callbacks that change food.
 */
import { router } from 'expo-router';
import { isPlanDayItem } from '@/lib/nutrition/loggedItems';
import { planDayIndex, planDayYmd } from '@/lib/plan/planDay';
import { type JsonRecord, readRecords } from '@/lib/read';
import { bestRemainingDayShadowForDay } from '@/plan/food/dayShadow';
import { dayLogOf, logOfDay } from '@/plan/state/dayLogs';
import type { DayRow, PlanTabState } from '@/plan/state/planTabState';
import { findRow, isNextWeekRow } from '@/plan/state/weekRows';
import type { DayOptions, PanelsPlanTab } from '../planTab';
import { createFoodRemoval } from './createFoodRemoval';
import { createMealItemGramsEdit } from './createMealItemGramsEdit';
import { isMealInFocus } from './dayPanel';
import { getFoodSupplyLink } from './itemFacts';

export function createDayOptions(tab: PanelsPlanTab) {
  const gramsEdit = createMealItemGramsEdit(tab);
  const removeNutritionItem = createFoodRemoval(tab);

  /** Pressing the meal that is open already closes the day. */
  function onSelectMealTab(meal: { mealIndex: number; mealSlot: string }) {
    const { openDay, shownRows } = tab.get();
    if (!openDay) return;
    // A day open in a mode other than food does not count, so there the press moves the focus
    // instead of closing the day.
    const isInFocus = openDay.mode === 'food' && isMealInFocus(openDay, meal);
    // For a day of next week the spread adds nothing and `isDayChosen` keeps its former value. The
    // rest of `openDay` is copied, so its day and mode outlast the change of focus.
    tab.set({
      ...(!isNextWeekRow(findRow(shownRows, openDay.ymd)) && { isDayChosen: true }),
      openDay: isInFocus
        ? null
        : { ...openDay, focusMealSlot: meal.mealSlot, focusMealIndex: meal.mealIndex },
    });
  }

  function onOpenSupply(item: JsonRecord, day: DayRow) {
    const link = getFoodSupplyLink(item);
    if (!link) return;
    // Route parameters are text, so index 3 travels as "3"; a day without an index sends "0".
    const returnDay = String(planDayIndex(day) ?? 0);
    router.push({
      pathname: '/(tabs)/supply/[id]',
      params: { id: link.programId, from: 'plan', returnDay, returnSection: 'nutrition' },
    });
  }

  return {
    gramsEdit,
    // The result is a snapshot: it has to be asked for again after the state changes, or the
    // panels would go on showing old logs and focus.
    optionsFor(day: DayRow): DayOptions {
      const state = tab.get();
      const focus = {
        confirmableYmd: state.confirmableYmd,
        focusMealSlot: state.openDay?.focusMealSlot ?? null,
        focusMealIndex: state.openDay?.focusMealIndex ?? null,
        onSelectMealTab,
      };
      if (isNextWeekRow(day)) {
        // Explicit nulls, so that readers of the options find the fields present but empty.
        const unknown = { nutritionLog: null, actualNutritionLog: null, remainingDayShadow: null };
        return { ...focus, ...unknown, readOnly: true };
      }
      return {
        ...focus,
        readOnly: false,
        nutritionLog: planDayLogOf(state, planDayYmd(day)),
        actualNutritionLog: logOfDay(state, planDayYmd(day)),
        remainingDayShadow: bestRemainingDayShadowForDay({
          personalPlan: state.apiPlan,
          familyPlan: state.familyWeek,
          useFamilyPlan: state.isFamilyView && state.isFamilyWeekUsable,
          day,
        }),
        onOpenSupply,
        onEditMealItemGrams: gramsEdit.openMealItemGramsEdit,
        // The promise is dropped on purpose, as the caller is a press handler; progress and errors
        // are reported through state.
        onRemoveNutritionItem: (itemId) => void removeNutritionItem(itemId),
      };
    },
  };
}

/** Until the plan's own list of the day has come, its share of the whole log. */
export function planDayLogOf(state: PlanTabState, ymd: string) {
  const whole = state.weekLogs[ymd];
  // A list of its own wins even when it is empty. Otherwise the whole log is copied with its items
  // filtered: of 5 items with 2 passing `isPlanDayItem`, those 2 remain, and the log in the state
  // is untouched. With neither source the result is null.
  return (
    dayLogOf(state, ymd) ??
    (whole ? { ...whole, items: readRecords(whole.items).filter(isPlanDayItem) } : null)
  );
}
