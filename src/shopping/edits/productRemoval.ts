/*
 * Takes a product out of the planned meals behind a shopping row. removalRefusal answers
 * beforehand with the text to show, or null when the removal may start; removeFromPlan doesn't
 * repeat those checks. A base revision in the scope leads to a single queued batch for the family,
 * and null leads to one request per position, sent in turn inside changeMeals. Both routes take
 * their places from removalPositions, whose last-to-first order keeps the indexes of the places
 * still to come valid.
 */
import { applyFamilyShoppingItemRemove } from '@/lib/family/familyMealClient';
import { enqueueFamilyShoppingItemRemovalBatch } from '@/lib/family/familyMutations';
import { localToday } from '@/lib/localDay';
import { readPositive } from '@/lib/mutationOutbox/readNumber';
import { confirmedItemsOf } from '@/lib/nutrition/dayLog';
import { getNutritionDayLog } from '@/lib/nutrition/dayLogClient';
import { mealSlotsEquivalent } from '@/lib/nutrition/mealSchedule';
import { applyMealItemRemoveToPlan } from '@/lib/planMeals/patchApplyClient';
import { makeMealItemRemoveApplyRequestId } from '@/lib/planMeals/patchRequestIds';
import { shoppingItemKey } from '@/lib/shopping/shoppingWeek';
import { alerts } from '@/platform/alerts';
import { failureNames, inventoryErrorText } from '../inventoryErrorText';
import type { ShoppingList } from '../list/createShoppingList';
import { goalToBackend } from '../list/goalToBackend';
import type { ListState } from '../list/listState';
import { changeMeals } from './changeMeals';
import { type EditScope, editScopeOf, PLAN_IDS } from './editScope';
import { totalGramsOf } from './positions';
import { type IsEaten, type RemovalPosition, removalPositions } from './removalPositions';
import type { Refusal, ReplacementTarget } from './replacementTarget';

const showFailure = (text: string) => alerts.show('Ошибка удаления', text);

/** The family's amounts are about to change, and a removal is worked out from them. */
export function mustRemovalWait(target: ReplacementTarget, { isRemovalBlocked }: ListState): boolean {
  // The member's own week isn't held up by the block; only the family modes wait.
  return target.mode !== 'week' && isRemovalBlocked;
}

export function removalRefusal(target: ReplacementTarget, state: ListState): Refusal | null {
  if (mustRemovalWait(target, state)) {
    return { title: 'Список обновляется', text: 'Удаление будет доступно после обновления количества.' };
  }
  const refusal = (text: string) => ({ title: 'Удаление', text });
  const { userId, weightKg, weekKey } = editScopeOf(state, target);
  // An empty id or key and a zero weight count as missing too. The weight is needed because
  // removeAt sends it with a removal from the member's own week.
  if (target.mode === 'week' && !(userId && weightKg && weekKey)) {
    return refusal('Не хватает пользователя, веса профиля или недели. Обнови список и попробуй ещё раз.');
  }
  // The own week has already passed its check for a key, so this one stops only the family modes.
  if (!weekKey) {
    return refusal('Не удалось определить неделю семейного списка. Обнови список и попробуй ещё раз.');
  }
  // Ingredients of dishes and sources without numeric indexes are dropped by removalPositions, so
  // a product used only inside dishes ends up with no place. Eaten meals needn't be known here:
  // they change which place asks for the rebalance, not how many places there are.
  if (removalPositions(target).length > 0) return null;
  return refusal(
    'Не нашёл безопасные позиции этого продукта в недельном плане. Если это ингредиент блюда, его нужно редактировать через блюдо/дневной рацион.',
  );
}

/** Tells the member how it went, and never throws. */
export async function removeFromPlan(list: ShoppingList, target: ReplacementTarget): Promise<void> {
  const scope = editScopeOf(list.get(), target);
  try {
    // Compared with null, so that revision 0 still goes to the queue. Both calls are awaited
    // inside the try; without that, their rejections would miss the catch.
    if (scope.baseRevision === null) await removeMealByMeal(list, target, scope);
    else await queueBatch(list, target, scope, scope.baseRevision);
  } catch (error) {
    showFailure(inventoryErrorText(error));
  }
}

/**
 * Shared food belongs to no single member, so its target user is null; a restriction names the
 * viewer. The batch and the single requests both spread these fields.
 */
function familyFields({ mode }: ReplacementTarget, { viewerId }: EditScope) {
  return mode === 'family_base'
    ? { target_user_id: null, reason: 'family_owner_removed_base_shopping_item' }
    : { target_user_id: viewerId, reason: 'family_member_removed_restriction_shopping_item' };
}

/**
 * Works out the amounts before anything is queued. With a total of 200 g, shared food with 50 g
 * locked leaves 50 and removes 150; a member's own 80 g of positions leaves 120 and removes 80.
 */
async function queueBatch(
  list: ShoppingList,
  target: ReplacementTarget,
  scope: EditScope,
  base_revision: number,
) {
  if (!scope.familyId) return showFailure('Не удалось определить семью для удаления продукта.');
  const isShared = target.mode === 'family_base';
  const positions = removalPositions(target);
  const totalGrams = readPositive(target.item.total_grams) ?? 0;
  const positionsGrams = totalGramsOf(positions);
  // Both branches keep the rest between zero and the total: locked grams are capped at the total,
  // and positions adding up to more than the total leave 0, not a negative amount.
  const remainingGrams = isShared
    ? Math.min(target.familyLockedGrams, totalGrams)
    : Math.max(0, totalGrams - positionsGrams);
  // Without a readable total there is nothing to subtract from, so the grams of the positions
  // themselves are taken as removed.
  const removedGrams = totalGrams > 0 ? totalGrams - remainingGrams : positionsGrams;
  // Reached, for example, when the locked grams cover the whole total: nothing is left that this
  // removal may take.
  if (removedGrams <= 0) return showFailure('Не удалось определить редактируемую часть продукта.');

  // Comes after the checks, so that a removal stopped by them isn't noted as an edit.
  list.noteEdit();
  const operation = await enqueueFamilyShoppingItemRemovalBatch({
    ...familyFields(target, scope),
    family_id: scope.familyId,
    base_revision,
    plan_id: PLAN_IDS[target.mode],
    planner: scope.planner,
    week_key: scope.weekKey,
    week_index: scope.weekIndex,
    target_scope: isShared ? 'family_base' : 'member_restriction',
    target_item_key: shoppingItemKey(target.item),
    food_id: target.oldVisibleFoodId,
    food_name: target.oldFoodName,
    removed_visible_grams: removedGrams,
    remaining_total_grams: remainingGrams,
    // One member's portion says nothing about the shared amount.
    targets: positions.map(({ place }) => (isShared ? { ...place, old_grams: null } : place)),
  });
  // Needs the operation that the queue returned, so it is skipped when queueing fails; that error
  // goes to the catch in removeFromPlan.
  list.holdOperation(operation);
}

/** A removal from an eaten meal is refused, so it must not be the one that asks for the day's rebalance. */
async function eatenToday(target: ReplacementTarget, { userId }: EditScope): Promise<IsEaten | undefined> {
  const today = localToday();
  // With fewer than two places today there is no other one to hand the rebalance to, so the log
  // isn't requested. Undefined makes removalPositions use its default, which treats no meal as
  // eaten.
  if (removalPositions(target).filter(({ ymd }) => ymd === today).length < 2) return undefined;
  // A log that fails to load becomes null instead of ending the removal. Eaten meals can still be
  // recognised later by their refusal.
  const eaten = confirmedItemsOf(await getNutritionDayLog(userId, today).catch(() => null));
  // Say the product is in today's meals 0 and 2. Meal 0 goes last and would normally ask for the
  // rebalance; if it is eaten, its request is refused, so the rebalance has to go with meal 2.
  return (ymd, slot) => ymd === today && eaten.some(({ meal_slot }) => mealSlotsEquivalent(meal_slot, slot));
}

async function removeMealByMeal(list: ShoppingList, target: ReplacementTarget, scope: EditScope) {
  const positions = removalPositions(target, await eatenToday(target, scope));
  let removedCount = 0;
  let eatenRefusal: unknown;
  await changeMeals({ list, target, scope }, async () => {
    // One request at a time, in the order given: sending them together could let an earlier item
    // go first and shift the index of a later one.
    for (const position of positions) {
      // Caught per position, so that an eaten meal doesn't keep the product in the others. A
      // different error ends the loop, with the earlier removals already sent.
      try {
        await removeAt(position, target, scope);
        removedCount += 1;
      } catch (error) {
        // The list doesn't say which meals are eaten. They are meant to stay, so their refusal is no failure.
        if (!failureNames(error, 'meal_already_confirmed')) throw error;
        eatenRefusal = error;
      }
    }
  });
  // When the meals were all refused as eaten, nothing has changed, so the last refusal is thrown
  // for removeFromPlan to show in place of the success message.
  if (removedCount === 0) throw eatenRefusal;
  // Not awaited: the message below appears without waiting for the new list.
  void list.reload({ refreshing: true });
  const remark = eatenRefusal ? '\nУже съеденные приёмы не изменились.' : '';
  alerts.show('Продукт удалён', `Рацион и недельная закупка пересчитаны.${remark}`);
}

function removeAt({ place, ymd }: RemovalPosition, target: ReplacementTarget, scope: EditScope) {
  const { mode } = target;
  const { weekKey: week_key, weekIndex: week_index, planner } = scope;
  // The id is built from a plan name of its own in the family modes, such as
  // mobile_family_family_base_plan, while the request below carries the one from PLAN_IDS.
  // Changing either doesn't change the other.
  const request_id = makeMealItemRemoveApplyRequestId({
    ...place,
    plan_id: mode === 'week' ? PLAN_IDS.week : `mobile_family_${mode}_plan`,
    week_key,
    week_index,
    ymd,
  });
  const removal = { ...place, request_id, plan_id: PLAN_IDS[mode], week_index, planner };
  // The family request names the week by its key and says whose food it is; the own-week request
  // goes by the date and adds the goal and weight.
  if (mode !== 'week') {
    const inFamily = { ...removal, ...familyFields(target, scope), week_key, target_scope: mode };
    return applyFamilyShoppingItemRemove(inFamily, { userId: scope.userId });
  }
  return applyMealItemRemoveToPlan({
    ...removal,
    user_id: scope.userId,
    ymd,
    goal: goalToBackend(scope.goal),
    weight_kg: scope.weightKg,
    auto_week: 1,
  });
}
