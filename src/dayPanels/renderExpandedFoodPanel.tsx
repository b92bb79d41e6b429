import { FoodPanel } from '@/plan/screen/window/FoodPanel';
import type { DayFoodWindowOptions } from '@/plan/food/foodWindow';
import type { DayRow } from '@/plan/state/planTabState';
import { ExpandedFoodPanel } from './day/ExpandedFoodPanel';
import type { ExpandedFoodPanelOptions } from './planTab';

export type FoodWindowOptions =
  (DayFoodWindowOptions & { premiumPreview?: true }) | (ExpandedFoodPanelOptions & { premiumPreview: false });

/**
 * The food of a day: the plan tab's own compact window, unless the preview is switched off. The tab draws that window
 * without asking here, and so loads none of the panels.
 */
export function renderExpandedFoodPanel(day: DayRow, options: FoodWindowOptions) {
  return options.premiumPreview === false ? (
    <ExpandedFoodPanel day={day} options={options} />
  ) : (
    <FoodPanel day={day} options={options} />
  );
}
