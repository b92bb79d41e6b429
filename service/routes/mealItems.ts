import { z } from 'zod';
import { text, ymd } from '../frame/fields';
import { onceWhileShown } from '../frame/once';
import { route, type Area } from '../frame/route';
import { slotSchema } from '../world/foodLog';
import { locateMeal, removeItem, setItemGrams } from '../world/offers/itemEdits';
import { personalSheet, type MealSheet } from '../world/offers/mealSheet';
import { planParams, planWriteFields } from './patchFields';
import { dayIndexField } from './planFields';

const grams = z.number().positive();

const itemEdit = planParams.extend({
  user_id: text,
  ...planWriteFields,
  ymd,
  day_index: dayIndexField,
  meal_index: z.int().min(0).max(20),
  meal_slot: slotSchema.nullable(),
  item_index: z.int().min(0).max(200),
  food_id: text,
  old_grams: grams.nullable(),
  rebalance_other_unconfirmed_meals: z.boolean(),
});

function editOnce(
  sheet: MealSheet,
  body: z.output<typeof itemEdit>,
  newGrams: number | null,
  edit: () => void,
) {
  const content = [body.ymd, body.meal_index, body.item_index, body.food_id, body.old_grams, newGrams];
  const shownGrams = () =>
    locateMeal(sheet, body)?.meal.items.find((item) => item.foodId === body.food_id)?.grams ?? null;
  return onceWhileShown(sheet.member, body.request_id, content, shownGrams, () => {
    edit();
    return { ok: true };
  });
}

const editGrams = route(
  'POST /plan/meal-item/grams/apply',
  { body: itemEdit.extend({ new_grams: grams }) },
  ({ member, body }) => {
    const sheet = personalSheet(member);
    return editOnce(sheet, body, body.new_grams, () => setItemGrams(sheet, body, body.new_grams));
  },
);

const remove = route('POST /plan/meal-item/remove/apply', { body: itemEdit }, ({ member, body }) => {
  const sheet = personalSheet(member);
  return editOnce(sheet, body, null, () => removeItem(sheet, body));
});

export const mealItemsArea: Area = { routes: [editGrams, remove] };
