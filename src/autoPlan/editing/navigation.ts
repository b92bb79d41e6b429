/*
 * Opens the screens reached from the meal editor. The meal detail gets the whole meal as text
 * parameters, with the active items as JSON and the id of the stored draft, while the ration
 * builder needs only the day and the slot. The supply route is worked out from the item and may
 * not exist, in which case nothing opens.
 */
import { router } from 'expo-router';
import { num } from '@/lib/autoPlan/figures';
import { NUTRITION_LOG_SCOPE_PLAN_DAY } from '@/lib/nutrition/dayLog';
import { getPlanMealDraft } from '@/lib/planMeals/drafts/planMealDraftStore';
import type { MealDetailRouteParams, RationBuilderRouteParams } from '@/lib/plan/planRouteParams';
import { firstText } from '@/lib/read';
import type { AutoPlanDraftItem } from '../draft/draftItem';
import { draftItemsSnapshot } from '../draft/snapshotItems';
import { supplyRouteForItem } from '../draft/supplyRoute';
import type { EditorRoute, EditorState } from '../state/editorState';
import { routeText } from '../state/handedInputs';
import { draftQueryOf } from '../state/slotDrafts';

export function openMealDetailForItem(state: EditorState, route: EditorRoute, item: AutoPlanDraftItem) {
  const { selectedSlot, activeItems } = state;
  // Searched in the same list that the snapshot is made from, so the index fits it. A removed item
  // is not found and is sent with an empty index.
  const position = activeItems.findIndex(({ id }) => id === item.id);
  // A zero is passed over like a missing value: a target of 0 with totals of 450 gives 450. The
  // parameter is then at least 1.
  const targetKcal = state.mealTargetKcal || state.mealTotals.kcal || item.kcal;
  const params: MealDetailRouteParams = {
    user_id: state.currentUserId,
    draft_id: getPlanMealDraft(draftQueryOf(state, selectedSlot))?.draft_id ?? '',
    ymd: state.ymd,
    list_scope: NUTRITION_LOG_SCOPE_PLAN_DAY,
    meal_slot: selectedSlot,
    meal_title: state.mealTitle,
    meal_target_kcal: String(Math.max(1, Math.round(targetKcal))),
    day_target_kcal: String(Math.round(num(routeText(route, 'day_target_kcal')))),
    source: 'autoplan',
    items_snapshot: JSON.stringify(draftItemsSnapshot(activeItems)),
    initial_food_key: firstText(item.food_id, item.id, item.name),
    initial_item_index: position < 0 ? '' : String(position),
  };
  router.push({ pathname: '/plan/meal-detail', params });
}

export function openRationBuilder({ ymd, selectedSlot }: EditorState) {
  const params: RationBuilderRouteParams = { ymd, open_slot: selectedSlot };
  router.push({ pathname: '/plan/ration-builder', params });
}

export function openSupplyForItem(item: AutoPlanDraftItem) {
  const supplyRoute = supplyRouteForItem(item);
  if (supplyRoute) router.push(supplyRoute, { withAnchor: true });
}
