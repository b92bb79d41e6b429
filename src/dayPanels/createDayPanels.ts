/*
 * Builds the panels on one connected tab and gathers what the open day's food panel needs. The
 * panels share that tab, and replacement and dish also share one shopping list, which is therefore
 * created before them. Any change in the tab or a panel's state discards the gathered options, and
 * the next getOpenFood builds them again.
 */
import type { createPlanTab } from '@/plan/state/createPlanTab';
import type { DayRow } from '@/plan/state/planTabState';
import { dayCellsOf } from '@/plan/screen/week/dayCells';
import { createAddFood } from './addFood/createAddFood';
import { createMealConfirmation } from './confirmation/createMealConfirmation';
import { connectPlanTab } from './connectPlanTab';
import { createDayOptions } from './day/createDayOptions';
import { createDish } from './dish/createDish';
import { createFamilyPanel } from './family/createFamilyPanel';
import { createPlanShoppingList } from './list/createPlanShoppingList';
import type { ExpandedFoodPanelOptions } from './planTab';
import { createFoodReplacement } from './replacement/createFoodReplacement';

export type OpenFood = { day: DayRow; options: Omit<ExpandedFoodPanelOptions, 'parts'> };

/** All panels on one plan tab. Call once for a tab. */
export function createDayPanels(planTab: Pick<ReturnType<typeof createPlanTab>, 'tools'>) {
  const tab = connectPlanTab(planTab);
  const shopping = createPlanShoppingList(tab);
  const family = createFamilyPanel(tab);
  const dayOptions = createDayOptions(tab);
  const confirmation = createMealConfirmation(tab);
  const addFood = createAddFood(tab);
  const replacement = createFoodReplacement(tab, shopping);
  const dish = createDish(tab, shopping);

  /** What the open day's panel is drawn from; stays the same object until something changes. */
  let openFood: OpenFood | null | undefined;
  // undefined means not read since the last change, while null is a valid result: no day is open
  // for food. Keeping the two apart lets null be cached as well.
  tab.subscribe(() => (openFood = undefined));

  function readOpenFood(): OpenFood | null {
    const cell = dayCellsOf(tab.get()).find(({ isExpanded }) => isExpanded);
    // A day opened in a mode other than food gives null here, even if its cell is expanded.
    const day = tab.get().openDay?.mode === 'food' && cell?.row;
    if (!day) return null;
    const options = {
      ...tab.foodLogWork.get(),
      ...confirmation,
      ...addFood.optionsFor(day),
      ...replacement.optionsFor(day),
      ...dish.optionsFor(day),
      ...dayOptions.optionsFor(day),
    };
    // The options are merged in order, so a later panel would win over an earlier one on a shared
    // name.
    return { day, options };
  }

  return {
    tab,
    shopping,
    family,
    addFood,
    replacement,
    gramsEdit: dayOptions.gramsEdit,
    // Returns the same object between changes, so a reader that compares by identity does not
    // redraw for nothing.
    getOpenFood: () => (openFood === undefined ? (openFood = readOpenFood()) : openFood),
  };
}
