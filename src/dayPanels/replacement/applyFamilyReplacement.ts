/** Shows replacements in a family's shared menu, with everybody's amounts, before its week is loaded again. */
import { roundTo } from '@/lib/numbers';
import { isPresent, type JsonRecord, readList, readPath, readRecord } from '@/lib/read';
import { foodIdOf } from '../day/itemFacts';
import {
  changeLists,
  dayIndexOf,
  firstGiven,
  givenNumber,
  givenText,
  normalizeReplacementPer100,
} from './writtenFood';

/**
 * Besides the present food these name the ones it replaced earlier, so an item that was already
 * changed is still found by its former id.
 */
const FOOD_ID_FIELDS = [
  'food_id',
  'id',
  'item_id',
  'family_base_replaced_from_food_id',
  'replacement_base_food_id',
  'replaced_from_food_id',
];

type Entry = ReturnType<typeof readEntry>;

export function applyFamilyBaseReplacementResponsesToLocalPlan<Week extends JsonRecord>(
  familyWeek: Week,
  answers: readonly unknown[],
): Week {
  // Answers without both ids and both positive amounts are dropped here, so the code below can
  // divide by the old grams and compare ids without checking again.
  const entries = answers.map(readEntry).filter(isComplete);
  const written = changeLists(familyWeek, ['week_plan'], (day, dayPosition) => {
    const ofDay = entries.filter((entry) => isAt(entry.dayIndex, dayIndexOf(day, dayPosition)));
    // Several answers for one meal are applied in their given order, each to the result of the one
    // before.
    return changeLists(day, ['meals'], (meal, mealPosition) =>
      ofDay.filter((entry) => isAt(entry.mealIndex, mealPosition)).reduce(writeMeal, meal),
    );
  });
  // The same object coming back means that no item matched. The week is then returned as it was,
  // without a record of a replacement that nobody can see.
  if (written === familyWeek) return familyWeek;
  // Once anything was written, every complete answer is recorded, after the records that the week
  // already had.
  const applied = [...readList(familyWeek.family_base_replacements_applied), ...entries.map(recordOf)];
  return { ...written, family_base_replacements_applied: applied };
}

/**
 * Brings the places where an answer may keep each fact down to one flat entry. Names fall back to
 * the ids, so a complete entry has a text to show for both foods.
 */
function readEntry(answer: unknown) {
  const replacement = readRecord(readPath(answer, 'replacement'));
  const calculation = readRecord(readPath(answer, 'calculation'));
  const snapshot = readRecord(replacement.new_item_snapshot);
  const newFood = readRecord(firstGiven(calculation.new_food, replacement.new_item_snapshot));
  const oldFood = readRecord(firstGiven(calculation.old_food, replacement.old_item_snapshot));
  const oldId = givenText(replacement.old_food_id, oldFood.id);
  const newId = givenText(newFood.id, replacement.new_food_id);
  return {
    oldId,
    newId,
    newName: givenText(newFood.name, newFood.title, replacement.new_food_name, newId),
    oldName: givenText(oldFood.name, oldFood.title, readPath(replacement, 'old_item_snapshot.name'), oldId),
    oldGrams: givenNumber(replacement.old_grams, calculation.old_grams),
    newGrams: givenNumber(replacement.new_grams, calculation.new_grams, newFood.grams),
    dayIndex: firstGiven(replacement.day_index, calculation.day_index),
    mealIndex: firstGiven(replacement.meal_index, calculation.meal_index),
    per100: normalizeReplacementPer100(
      newFood.per100,
      snapshot.per100,
      replacement.new_per100,
      readPath(answer, 'new_per100'),
    ),
    replacementId: firstGiven(replacement.replacement_id),
    actorUserId: firstGiven(replacement.actor_user_id),
    rawEquivalent: readPath(calculation, 'new_food.raw_equivalent'),
    hasNewMacros: isPresent(calculation.new_macros),
  };
}

const isComplete = ({ oldId, newId, oldGrams, newGrams }: Entry) =>
  Boolean(oldId && newId) && oldGrams > 0 && newGrams > 0;

/** An answer that names no place is meant for all of them. */
const isAt = (named: unknown, index: number) => named === undefined || Number(named) === index;

function writeMeal(meal: JsonRecord, entry: Entry): JsonRecord {
  const write = (item: JsonRecord) => {
    // Missing fields cannot match by accident, because `isComplete` has ruled out empty ids in the
    // entry.
    const ids = FOOD_ID_FIELDS.map((name) => givenText(item[name]));
    return ids.includes(entry.oldId) || ids.includes(entry.newId) ? withReplacement(item, entry) : item;
  };
  // The shared food and each member's portion go through the same writer. Every amount is scaled
  // from its own grams, so the shares between the members are kept.
  const shared = changeLists(meal, ['items', 'items_full', 'base_items'], write);
  return changeLists(shared, ['member_portions'], (portion) => changeLists(portion, ['items'], write));
}

function withReplacement(item: JsonRecord, entry: Entry): JsonRecord {
  const { oldId, newId, newName, oldName, oldGrams, newGrams, per100, rawEquivalent } = entry;
  const ownGrams = givenNumber(item.grams, item.amount_g, item.total_grams);
  // The answer gives a ratio rather than everyone's amount. If 150 g became 120 g, a portion of
  // 200 g becomes 200 × 120 / 150 = 160 g. An item without an amount takes the new grams as they
  // are.
  const grams = ownGrams > 0 ? roundTo((ownGrams * newGrams) / oldGrams, 2) : newGrams;
  // Facts of the old food must not survive under the new name. `per100` is cleared when the answer
  // brings none, and the item's macros go once new ones were calculated. `raw_equivalent` becomes
  // null if the food changes and the answer has none, but stays if the item already bore the new
  // id.
  return {
    ...item,
    id: newId,
    food_id: newId,
    item_id: newId,
    name: newName,
    title: newName,
    grams,
    amount_g: grams,
    display_grams: grams,
    display_unit: 'г',
    family_base_replacement_id: entry.replacementId ?? item.family_base_replacement_id ?? null,
    family_base_replaced_from_food_id: oldId,
    family_base_replaced_from_name: oldName,
    family_base_replacement_actor_user_id:
      entry.actorUserId ?? item.family_base_replacement_actor_user_id ?? null,
    replacement_base_food_id: oldId,
    per100: per100 ?? undefined,
    ...(entry.hasNewMacros && { macros: undefined, macro: undefined }),
    ...(isPresent(rawEquivalent)
      ? { raw_equivalent: rawEquivalent }
      : newId !== foodIdOf(item) && { raw_equivalent: null }),
  };
}

/**
 * `optimistic` marks a record made on the phone from an answer. The indexes stay undefined when
 * the answer was meant for all days or meals.
 */
function recordOf({ replacementId, dayIndex, mealIndex, oldId, newId }: Entry): JsonRecord {
  return {
    replacement_id: replacementId ?? null,
    day_index: dayIndex,
    meal_index: mealIndex,
    old_food_id: oldId,
    new_food_id: newId,
    optimistic: true,
  };
}
