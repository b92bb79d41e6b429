/** Shows the replacement of one food of one meal before the plan is loaded again. */
import type { JsonRecord } from '@/lib/read';
import { foodIdOf } from '../day/itemFacts';
import { readPath, readRecord } from '@/lib/read';
import type { FoodReplacementTarget } from '../planTab';
import {
  changeDays,
  changeLists,
  dayIndexOf,
  firstGiven,
  givenNumber,
  givenText,
  normalizeReplacementPer100,
  per100After,
} from './writtenFood';

/**
 * A meal can carry its foods in both lists, and the same writer goes over each, so that they do
 * not show different foods.
 */
const ITEM_LISTS = ['items', 'items_full'];

/**
 * The title is the last resort for a meal without ids. An empty result means that the meal cannot
 * be told from others by key.
 */
const mealKeyOf = ({ meal_id, id, title }: JsonRecord) => givenText(meal_id, id, title);
const portionUserOf = ({ user_id, portion_user_id }: JsonRecord) => givenText(user_id, portion_user_id);

export function applyFoodReplacementToApiPlan<Plan extends JsonRecord>(
  plan: Plan,
  target: FoodReplacementTarget,
  answer: unknown,
): Plan {
  // The plan's own user comes first; the owner of the pressed item's portion is used when the plan
  // names none.
  const viewerId = givenText(plan.user_id, portionUserOf(target.item));
  const write = itemWriter(target, answer);
  // Both sides must be known for a portion to count as another member's. One without a user, or
  // any portion while the viewer is unknown, is written as the viewer's own.
  const isOthers = (portion: JsonRecord) =>
    Boolean(viewerId && portionUserOf(portion)) && portionUserOf(portion) !== viewerId;

  return changeDays(plan, (day) =>
    changeTargetMeals(day, target, answer, (meal) =>
      changeLists(changeLists(meal, ITEM_LISTS, write), ['member_portions'], (portion) =>
        isOthers(portion) ? portion : changeLists(portion, ['items'], write),
      ),
    ),
  );
}

/** In a family the member sees their portions of its week. The shared food and the other members' stay. */
export function applyFoodReplacementToViewerPortion<Week extends JsonRecord>(
  familyWeek: Week,
  target: FoodReplacementTarget,
  answer: unknown,
): Week {
  // The viewer is read from the pressed item, not from the week, and a portion is written only if
  // its user is equal to that one.
  const viewerId = portionUserOf(target.item);
  const write = itemWriter(target, answer);
  const writeDay = (day: JsonRecord) =>
    changeTargetMeals(day, target, answer, (meal) =>
      changeLists(meal, ['member_portions'], (portion) =>
        portionUserOf(portion) === viewerId ? changeLists(portion, ['items'], write) : portion,
      ),
    );
  // The days in `viewer_week_plan` are written first and the result is handed on, so the returned
  // week has both changes.
  return changeDays(changeLists(familyWeek, ['viewer_week_plan'], writeDay), writeDay);
}

/** Also a meal whose key is the same or unknown: one answer fits them all until the plan is loaded again. */
function changeTargetMeals(
  day: JsonRecord,
  target: FoodReplacementTarget,
  answer: unknown,
  change: (meal: JsonRecord) => JsonRecord,
): JsonRecord {
  // The answer's `day_index` and `meal_id` serve as fallbacks for a target that lacks its own.
  // Days with another index are returned untouched.
  const { day_index, meal_id } = readRecord(readPath(answer, 'replacement'));
  if (dayIndexOf(day) !== dayIndexOf(target.day, day_index, -1)) return day;
  const key = givenText(mealKeyOf(target.meal), meal_id);
  return changeLists(day, ['meals'], (meal, mealIndex) => {
    const ownKey = mealKeyOf(meal);
    // With the target at position 1 and the key "lunch", a "dinner" at position 0 is left alone,
    // while a second "lunch" there is changed.
    const isOther = mealIndex !== target.mealIndex && key !== '' && ownKey !== '' && ownKey !== key;
    return isOther ? meal : change(meal);
  });
}

/**
 * Reads the answer once and returns the function that is then run over each item. The
 * `calculation` part is preferred for the foods, and the snapshots in `replacement` fill in when
 * it has none.
 */
function itemWriter(target: FoodReplacementTarget, answer: unknown) {
  const replacement = readRecord(readPath(answer, 'replacement'));
  const calculation = readRecord(readPath(answer, 'calculation'));
  const newFood = readRecord(firstGiven(calculation.new_food, replacement.new_item_snapshot));
  const oldFood = readRecord(firstGiven(calculation.old_food, replacement.old_item_snapshot));

  const newId = givenText(newFood.id, replacement.new_food_id);
  const newName = givenText(newFood.name, replacement.new_food_id);
  const newGrams = givenNumber(replacement.new_grams, calculation.new_grams, newFood.grams);
  const per100 = normalizeReplacementPer100(
    newFood.per100,
    readPath(replacement, 'new_item_snapshot.per100'),
    readPath(calculation, 'new_food.per100'),
  );
  // The id that the service reports as replaced wins over the one on the pressed row, then come
  // the food first planned and the old food's own id.
  const oldId = givenText(replacement.old_food_id, target.oldVisibleFoodId, target.oldFoodId, oldFood.id);
  const oldName = givenText(target.oldFoodName, oldFood.name);

  return (item: JsonRecord, itemIndex: number): JsonRecord => {
    // An item may already stand in for another food. If it shows rice in place of buckwheat, an
    // old id of buckwheat finds it through this field.
    const replacedId = givenText(item.replaced_from_food_id, readPath(item, 'replaced_from.food_id'));
    const isOldFood = oldId !== '' && [foodIdOf(item), replacedId].includes(oldId);
    if (itemIndex !== target.itemIndex && !isOldFood) return item;
    // Whatever the answer lacks leaves the item's value in place: an empty `newId` spreads
    // nothing, and grams of 0 keep the old amount. With 150 g replaced by 120 g, `grams` becomes
    // 120 and `replaced_from.grams` is 150. The nutrition is spread last so that it overrides what
    // the item had.
    return {
      ...item,
      ...(newId && { id: newId, food_id: newId, item_id: newId }),
      name: newName || item.name,
      grams: newGrams || item.grams,
      replaced_from_food_id: oldId || item.replaced_from_food_id,
      replaced_from_name: oldName || item.replaced_from_name,
      replacement_id: firstGiven(replacement.replacement_id, item.replacement_id),
      replacement_reason: 'user_selected_replacement',
      replacement_scope: 'today_only',
      replaced_from: { food_id: oldId, name: oldName, grams: target.oldGrams },
      ...per100After(per100, item, newId),
    };
  };
}
