/** Shows the replacement of a food everywhere in the member's week before the plan is loaded again. */
import { type JsonRecord, readPath, readRecord, readRecords } from '@/lib/read';
import { foodIdOf } from '../day/itemFacts';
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
 * Works on the answer from outside in: the entries of a day are picked first, then those of a
 * meal, and each item takes the first entry that concerns it. An item without such an entry is
 * returned as it came.
 */
export function applyWeekFoodReplacementToApiPlan<Plan extends JsonRecord>(
  plan: Plan,
  answer: unknown,
): Plan {
  const entries = readRecords(readPath(answer, 'replacements'));
  return changeDays(plan, (day) => {
    const index = dayIndexOf(day, -1);
    // Number() lets a day_index that came as text match too: "3" equals the index 3.
    const ofDay = entries.filter(({ day_index }) => Number(firstGiven(day_index)) === index);
    return changeLists(day, ['meals'], (meal) => {
      const mealKey = givenText(meal.title, meal.name);
      // The meal narrows the choice only when both sides name one. An entry without meal_id, or a
      // meal without title and name, passes, so the food ids alone decide.
      const ofMeal = ofDay.filter(
        ({ meal_id }) => !givenText(meal_id) || !mealKey || givenText(meal_id) === mealKey,
      );
      return changeLists(meal, ['items', 'items_full'], (item) => {
        const entry = ofMeal.find((one) => concerns(one, item));
        return entry ? withReplacement(item, entry) : item;
      });
    });
  });
}

/**
 * An item is meant when it is the old food or was put in its place earlier, or when it already is
 * the new food, whose grams and nutrition are then written again.
 */
function concerns({ old_food_id, new_food_id }: JsonRecord, item: JsonRecord): boolean {
  const [oldId, newId, id] = [givenText(old_food_id), givenText(new_food_id), foodIdOf(item)];
  const wasOld = oldId !== '' && [id, givenText(item.replaced_from_food_id)].includes(oldId);
  return wasOld || (newId !== '' && newId === id);
}

function withReplacement(item: JsonRecord, entry: JsonRecord): JsonRecord {
  const snapshot = readRecord(entry.new_item_snapshot);
  const id = givenText(snapshot.id, entry.new_food_id);
  const name = givenText(snapshot.name, entry.new_food_id);
  const grams = givenNumber(entry.new_grams, snapshot.grams);
  // The name falls back to the new food's id, so a missing name alone does not stop the change;
  // missing id or grams do.
  if (!id || !name || grams <= 0) return item;

  const oldId = givenText(entry.old_food_id);
  const isOtherFood = oldId !== id;
  const per100 = normalizeReplacementPer100(
    snapshot.per100,
    entry.new_per100,
    readPath(entry, 'new_food.per100'),
    entry.per100,
  );
  return {
    ...item,
    id,
    food_id: id,
    item_id: id,
    name,
    grams,
    display_grams: grams,
    display_unit: 'г',
    replacement_id: firstGiven(entry.replacement_id) ?? null,
    replaced_from_food_id: (isOtherFood && oldId) || null,
    replaced_from_name: (isOtherFood && givenText(readPath(entry, 'old_item_snapshot.name'))) || null,
    ...per100After(per100, item, id),
  };
}
