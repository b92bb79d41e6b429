/*
 * Changes the grams of one food in a planned meal, or removes the food. Both routes go through
 * editOnce, which picks the member's sheet, describes the request and its present effect to
 * onceWhileShown, and runs the edit given to it. The routes differ in that edit, and in that a
 * removal may come without a date.
 */
import { z } from 'zod';
import { text, ymd } from '../frame/fields';
import { onceWhileShown } from '../frame/once';
import { route, type Area } from '../frame/route';
import { activeFamilyOf } from '../world/family/family';
import { slotSchema } from '../world/foodLog';
import { raisePersonalRevision, type Member } from '../world/member';
import { sheetsOf } from '../world/offers/familySheets';
import { foodsAt, locateMeal, removeFamilyItem, removeItem, setItemGrams } from '../world/offers/itemEdits';
import type { MealSheet } from '../world/offers/mealSheet';
import { planParams, planWriteFields } from './patchFields';
import { mealFields } from './weekFields';

const grams = z.number().positive();

const itemEdit = planParams.extend({
  user_id: text,
  ...planWriteFields,
  ymd,
  ...mealFields,
  meal_slot: slotSchema.nullable(),
  item_index: z.int().min(0).max(200),
  food_id: text,
  old_grams: grams.nullable(),
  rebalance_other_unconfirmed_meals: z.boolean(),
});

/**
 * Typed by the removal body, whose ymd may be null, because the grams body fits it too. A null
 * newGrams stands for a removal.
 */
function editOnce(
  member: Member,
  body: Omit<z.output<typeof itemRemoval>, 'weight_kg'>,
  newGrams: number | null,
  edit: (sheet: MealSheet) => void,
) {
  // In a family the day panels show the member's portions, yet send the personal writes.
  const sheet = sheetsOf(member).portions;
  const { ymd: day, week_index, day_index, meal_index, item_index, food_id, old_grams } = body;
  // Describes what is asked for. Without a date the week and day indexes take its place, and the
  // null in the last position keeps a removal distinct from a change of grams.
  const content = [day ?? [week_index, day_index], meal_index, item_index, food_id, old_grams, newGrams];
  // Looks the food up by id rather than by item_index, and gives null once the meal or the food is
  // gone. It is passed on as a function, so the weight is read when it is called and not when the
  // request arrives.
  const shownGrams = () => {
    const found = locateMeal(sheet, body);
    const items = found ? foodsAt(activeFamilyOf(member), found) : [];
    return items.find(({ foodId }) => foodId === food_id)?.grams ?? null;
  };
  return onceWhileShown(member, body.request_id, content, shownGrams, () => {
    edit(sheet);
    // Comes after the edit, so an edit that throws leaves the personal revision alone.
    if (sheet.stream !== 'personal_plan') raisePersonalRevision(member);
    return { ok: true };
  });
}

const editGrams = route(
  'POST /plan/meal-item/grams/apply',
  { body: itemEdit.extend({ new_grams: grams }) },
  ({ member, body }) =>
    editOnce(member, body, body.new_grams, (sheet) => setItemGrams(sheet, body, body.new_grams)),
);

/** The shopping list sends the weight as text. */
const itemRemoval = itemEdit.extend({
  weight_kg: z.union([z.number(), text]).optional(),
  ymd: ymd.nullable(),
});

const remove = route('POST /plan/meal-item/remove/apply', { body: itemRemoval }, ({ member, body }) => {
  // The family is looked up here because a removal takes a different path in one; a change of
  // grams uses setItemGrams either way.
  const family = activeFamilyOf(member);
  return editOnce(member, body, null, (sheet) =>
    family ? removeFamilyItem(family, sheet, body) : removeItem(sheet, body),
  );
});

export const mealItemsArea: Area = { routes: [editGrams, remove] };
