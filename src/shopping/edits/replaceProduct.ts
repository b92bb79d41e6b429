import { clock } from '@/lib/clock';
import { replaceFamilyBaseFood, replaceMyFamilyRestrictionFood } from '@/lib/family/familyMealClient';
import { enqueueFamilyBaseFoodReplacementBatch } from '@/lib/family/familyMutations';
import { makeFoodReplacementWeekRequestId, replaceFoodWeek } from '@/lib/nutrition/foodReplacementClient';
import { firstText, firstTextAt, readRecord, readRecords, readText } from '@/lib/read';
import { type ShoppingItem, shoppingItemKey, type ShoppingWeek } from '@/lib/shopping/shoppingWeek';
import type { ShoppingList } from '../list/createShoppingList';
import { goalToBackend } from '../list/goalToBackend';
import type { ReplacementFood } from './candidates';
import { changeMeals } from './changeMeals';
import { type EditScope, editScopeOf, PLAN_IDS } from './editScope';
import { lastOfEach, sourceMeal } from './positions';
import type { ReplacementTarget } from './replacementTarget';

const BASE_REASON = 'family_owner_selected_base_replacement';

type Replacement = { list: ShoppingList; target: ReplacementTarget; food: ReplacementFood; scope: EditScope };

/**
 * "queued" means stored but not yet applied, and "listOutdated" that nothing was sent. Only the
 * meal-by-meal route fills in isBought, as it alone looks up the resulting rows.
 */
type ReplacementOutcome =
  { kind: 'queued' } | { kind: 'listOutdated' } | { kind: 'applied'; isBought?: boolean };

/** Only the family's shared food can wait for a connection; the other replacements are sent at once, or throw. */
export function replaceProduct(
  list: ShoppingList,
  target: ReplacementTarget,
  food: ReplacementFood,
): Promise<ReplacementOutcome> {
  const replacement = { list, target, food, scope: editScopeOf(list.get(), target) };
  const { baseRevision } = replacement.scope;
  if (target.mode === 'week') return replaceInOwnWeek(replacement);
  if (target.mode === 'my_family_restriction') return replaceStandIns(replacement);
  // Revision 0 is a valid base for the batch; only null turns to separate requests.
  return baseRevision === null ? replaceMealByMeal(replacement) : queueBatch(replacement, baseRevision);
}

/** Each meal names the food as it was planned there: one row can stand for both boiled and baked chicken. */
function sharedTargets({ positions, oldFoodId }: ReplacementTarget) {
  // A food that was already replaced is named by what it replaced, before the planned id is tried.
  // A source with only plan_food_id "rice_boiled" gives that id even when oldFoodId is "rice_dry".
  const targets = positions.map((source) => ({
    ...sourceMeal(source),
    old_food_id: firstText(
      source.family_base_replaced_from_food_id,
      source.replaced_from_food_id,
      source.plan_food_id,
      source.source_food_id,
      oldFoodId,
    ),
  }));
  // The key joins all the values, so two portions of the same food in the same meal become one
  // target, while boiled and baked chicken in one meal stay two.
  return lastOfEach(targets, (target) => Object.values(target).join(':'));
}

/**
 * Spread first by its callers, so that a key they repeat afterwards wins: queueBatch puts its
 * checked week_key over the nullable one here.
 */
function requestHead({ target, food, scope }: Replacement) {
  return {
    plan_id: PLAN_IDS[target.mode],
    week_key: scope.weekKey || null,
    week_index: scope.weekIndex,
    new_food_id: food.id,
  };
}

async function queueBatch(replacement: Replacement, base_revision: number): Promise<ReplacementOutcome> {
  const { list, target, food, scope } = replacement;
  // Checked before noteEdit, so an outdated list is left with neither an edit noted nor an
  // operation held.
  if (!scope.familyId || !scope.weekKey) return { kind: 'listOutdated' };
  list.noteEdit();
  const operation = await enqueueFamilyBaseFoodReplacementBatch({
    ...requestHead(replacement),
    week_key: scope.weekKey,
    family_id: scope.familyId,
    base_revision,
    planner: scope.planner,
    new_food_name: food.name,
    old_food_id: target.oldFoodId,
    old_visible_food_id: target.oldVisibleFoodId,
    target_item_key: shoppingItemKey(target.item),
    targets: sharedTargets(target),
    reason: BASE_REASON,
  });
  // Runs only once the queue has accepted the batch; if it rejects, the error reaches the caller
  // and no operation is held.
  list.holdOperation(operation);
  return { kind: 'queued' };
}

async function replaceMealByMeal(replacement: Replacement): Promise<ReplacementOutcome> {
  const { list, target, food, scope } = replacement;
  const answeredIds: string[] = [];
  await changeMeals(replacement, async () => {
    for (const [at, place] of sharedTargets(target).entries()) {
      // The time sets a new attempt apart from an earlier one, and the index keeps ids distinct
      // within a run even when the clock hasn't moved. Rice_boiled to buckwheat on day 0, meal 1,
      // at time 1000 ends in rice_boiled_buckwheat_0_1_1000_0.
      const idParts = [place.old_food_id, food.id, place.day_index, place.meal_index, clock.now(), at];
      const change = {
        ...requestHead(replacement),
        ...place,
        request_id: `family_base_${idParts.join('_')}`,
        reason: BASE_REASON,
      };
      const answer = await replaceFamilyBaseFood(change, { userId: scope.userId });
      answeredIds.push(firstTextAt(answer, 'replacement.replacement_id'));
    }
  });

  // Awaited, unlike after a removal, because the outcome is read from the new list. A failed
  // reload throws although the replacements have been sent, hence the wording of the error.
  const reloaded = await list.reload({ refreshing: true });
  if (!reloaded) throw new Error('Замена сохранена, но обновлённый недельный список не загрузился.');
  const rows = answeredIds.filter(Boolean).map((id) => rowReplacedBy(id, reloaded));
  // Blank ids are skipped, but a known id without a row fails the whole check. Answers "a", "" and
  // "b" with only "a" in the list give one row and one undefined, so this throws; so does a run
  // with no ids at all.
  if (rows.length === 0 || rows.includes(undefined)) {
    throw new Error('Замена сохранилась, но не вошла в итоговый семейный рацион.');
  }
  return { kind: 'applied', isBought: rows.some((row) => row?.is_purchased) };
}

/**
 * Looks through the plain items first and then those of the groups, as a row may sit in either.
 * The id is stored on a row's sources, not on the row itself.
 */
function rowReplacedBy(replacementId: string, { items, groups }: ShoppingWeek): ShoppingItem | undefined {
  return [items, ...readRecords(groups).map((group) => group.items)]
    .flatMap(readRecords)
    .find((row) =>
      readRecords(row.sources).some(
        (source) => readText(source.family_base_replacement_id) === replacementId,
      ),
    );
}

async function replaceStandIns(replacement: Replacement): Promise<ReplacementOutcome> {
  const { list, target, food, scope } = replacement;
  await changeMeals(replacement, async () => {
    // Goes through the positions as they are, without the merging that sharedTargets does, so two
    // sources in one meal make two requests.
    for (const [at, source] of target.positions.entries()) {
      const meal = sourceMeal(source);
      const blocked_food_id = readText(source.replaced_from_food_id);
      const idParts = [blocked_food_id, food.id, meal.day_index, meal.meal_index, clock.now(), at];
      const change = {
        ...requestHead(replacement),
        ...meal,
        request_id: `my_family_restriction_${idParts.join('_')}`,
        blocked_food_id,
        auto_replacement_food_id: firstText(source.food_id, source.id, target.oldFoodId),
      };
      await replaceMyFamilyRestrictionFood(change, { userId: scope.userId });
    }
  });
  // The result isn't checked: the outcome is "applied" even if the new list didn't load.
  await list.reload({ refreshing: true });
  return { kind: 'applied' };
}

async function replaceInOwnWeek(replacement: Replacement): Promise<ReplacementOutcome> {
  const { list, target, scope } = replacement;
  // Thrown before changeMeals starts, so nothing has been sent. A zero weight counts as missing.
  if (!scope.userId || !scope.weightKg) {
    throw new Error('Не хватает пользователя или веса профиля для недельной замены.');
  }
  const change = { ...requestHead(replacement), old_food_id: target.oldFoodId, weight_kg: scope.weightKg };
  // One request covers the whole week, so there is no loop over positions. Its id is made with a
  // null plan and the goal as the scope has it, whereas the body carries the real plan id and the
  // converted goal.
  const answer = await changeMeals(replacement, () =>
    replaceFoodWeek({
      ...change,
      request_id: makeFoodReplacementWeekRequestId({ ...change, plan_id: null, goal: scope.goal }),
      goal: goalToBackend(scope.goal),
      auto_week: 1,
      planner: scope.planner,
      reason: 'user_selected_week_replacement',
    }),
  );
  // Without ok being exactly true the answer's list isn't used, and the list is reloaded instead.
  const shopping = readRecord(answer.shopping);
  // The list in the answer is the member's own, also when they are looking at the family's.
  if (shopping.ok === true && !scope.hasActiveFamily) list.takeList(shopping);
  else await list.reload({ refreshing: true });
  return { kind: 'applied' };
}
