/*
 * Turns the raw route parameters into the typed address that the library and its soup week start
 * from. Week index and planner get defaults when they can't be read.
 */
import {
  type Address,
  addressChoice,
  addressDay,
  addressId,
  addressNumber,
  addressText,
  addressWholeNumber,
} from '@/lib/addressValues';
import { type FoodLibraryRouteParams, LAST_WEEK_INDEX, PLANNERS } from '@/lib/plan/planRouteParams';

const HEAVIEST_KG = 500;

export type LibraryTab = 'foods' | 'recipes' | 'soups';
export type LibraryAddress = ReturnType<typeof readLibraryAddress>;

/**
 * An unknown tab name falls back to the foods.
 */
const normalizeTab = (tab: Address<FoodLibraryRouteParams>['tab']): LibraryTab =>
  addressChoice(tab, ['recipes', 'soups'] as const) ?? 'foods';

export function readLibraryAddress(route: Address<FoodLibraryRouteParams>) {
  // For `tab`, no text gives null, while a text such as "drinks" gives "foods".
  return {
    /** Null when the opener leaves the choice to the member. */
    tab: addressText(route.tab) ? normalizeTab(route.tab) : null,
    userId: addressId(route.user_id),
    weekKey: addressDay(route.week_key),
    weekIndex: addressWholeNumber(route.week_index, LAST_WEEK_INDEX) ?? 0,
    planner: addressChoice(route.planner, PLANNERS) ?? 'v2',
    weightKg: addressNumber(route.weight_kg, HEAVIEST_KG),
    goal: addressText(route.goal),
  };
}
