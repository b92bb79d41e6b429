/*
 * Offers substitutes for a food in the plan and carries out the chosen swap, in one meal or over a
 * week. The candidates and the swaps use the same catalogue, and the suggested grams are worked
 * out for the amount being replaced. A swap first settles which week is meant, then resolves the
 * foods, and leaves the change itself to `replaceInMeal` or `replaceInWeek`. Both return
 * replacements of one shape, which `replacementPayload` turns into the answer.
 */
import { z } from 'zod';
import { refusal } from '../frame/answer';
import { text, ymd } from '../frame/fields';
import { route, type Area } from '../frame/route';
import { dietAvoiding } from '../world/foods/diet';
import { macrosOf, type Food } from '../world/foods/food';
import { foodPayload, rawEquivalentPayload } from '../world/foods/foodPayload';
import { findFood, knownFood, variantsOf } from '../world/foods/foods';
import { formLike, substituteGrams, substitutesFor } from '../world/foods/substitutes';
import { sheetsOf } from '../world/offers/familySheets';
import { replaceInMeal, replaceInWeek, type Replacement } from '../world/offers/itemReplacements';
import { placedOn } from '../world/offers/mealSheet';
import { SLOT_TITLES } from '../world/plan/meal';
import { itemPayload } from '../world/plan/mealPayload';
import { planToday, weekOfKey } from '../world/plan/planCalendar';
import { planSettingsOf } from '../world/plan/planSettings';
import { dayIndexField, weekIndexField } from './planFields';

const swapFields = {
  /** Built from the parts of the change, so it recurs and cannot tell a repeat. */
  request_id: text.max(220),
  /** May be a constant of the screen: never compared. */
  plan_id: text.nullable(),
  week_key: ymd.nullable(),
  old_food_id: text,
  new_food_id: text,
};

function variantPayload(old: Food, oldGrams: number, food: Food) {
  const grams = substituteGrams(old, oldGrams, food);
  return {
    ...foodPayload(food),
    food_id: food.id,
    title: food.name,
    // The title of a cooked food says how it was cooked, and the app joins the two.
    ...(food.state === 'cooked' && { subtitle: undefined }),
    food_name: food.name,
    // The shopping list offers only what is raw or dry; to it, whatever is eaten as bought is raw.
    state: food.state ?? 'raw',
    suggested_grams: grams,
    suggested_macros: macrosOf(food.per100, grams),
    raw_equivalent: rawEquivalentPayload(food, grams),
  };
}

/**
 * The meal id is passed in because the two routes name meals differently: a single swap echoes the
 * id it was sent, while the week swap, which is sent none, uses the slot's title.
 */
function replacementPayload({ place, oldFood, item }: Replacement, mealId: string) {
  return {
    replacement_id: item.marks?.replacement_id ?? '',
    day_index: place.dayIndex,
    meal_id: mealId,
    old_food_id: oldFood.id,
    new_food_id: item.foodId,
    new_grams: item.grams,
    new_item_snapshot: itemPayload(item),
    old_item_snapshot: { id: oldFood.id, name: oldFood.name },
  };
}

const listCandidates = route(
  'GET /nutrition/replacement-candidates',
  { query: { old_food_id: text, old_grams: z.coerce.number().positive().optional() } },
  ({ member, query }) => {
    // Food the catalogue does not know, such as something entered by hand, has no substitutes. The
    // answer keeps its usual shape with empty lists, so the app needs no error path.
    const old = findFood(query.old_food_id);
    if (!old) return { old_food: { variant_group: { variants: [] } }, items: [] };
    // Without plan settings there is no diet to respect, so nothing is excluded.
    const diet = planSettingsOf(member.profile)?.diet ?? dietAvoiding([]);
    // When no amount was sent, the old food's usual portion is the basis for the suggested grams.
    const variant = (food: Food) => variantPayload(old, query.old_grams ?? old.portionGrams, food);
    const withVariants = (food: Food) => ({
      ...variant(food),
      // A dish is only called raw among the forms to buy, never by its name.
      state: food.state,
      variant_group: { default_variant_id: food.id, variants: variantsOf(food).map(variant) },
    });
    // Substitutes are chosen first and then turned by `formLike` into the form that suits the old
    // food. The forms to buy are listed under each one's variants.
    return {
      old_food: withVariants(old),
      items: substitutesFor(old, diet).map((food) => withVariants(formLike(old, food))),
    };
  },
);

const replaceFood = route(
  'POST /nutrition/replace-food',
  {
    body: z.object({
      ...swapFields,
      day_index: dayIndexField,
      meal_id: text,
      old_grams: z.number().min(0).nullable(),
      selected_variant_id: text.nullish(),
      reason: z.enum(['user_selected_replacement', 'user_selected_preparation_variant']),
    }),
  },
  ({ member, body }) => {
    // In a family the day panels show the member's portions, yet send the personal write.
    const sheet = sheetsOf(member).portions;
    const { calendar } = sheet;
    // A missing week key means the current week. A given key has to be the date on which a week of
    // the plan starts: 2025-03-17 is accepted in the tests, and 2025-03-18 is refused.
    const weekIndex = body.week_key ? weekOfKey(calendar, body.week_key) : planToday(calendar).weekIndex;
    // Screens name a meal in different ways, so the slot, its title and the position all fit:
    // `lunch`, `Обед` and `meal_1` can mean the same meal.
    const placed = placedOn(sheet, { weekIndex, dayIndex: body.day_index }).find(
      ({ place, meal: { slot } }) =>
        [slot, SLOT_TITLES[slot], `meal_${place.mealIndex}`].includes(body.meal_id),
    );
    // Checked before the foods are looked up, so a request with both a wrong meal and an unknown
    // food is answered with the meal's error.
    if (!placed) throw refusal(409, 'meal_not_found', 'План изменился. Обнови экран.');
    const named = knownFood(body.new_food_id);
    // The selected variant counts only if it is a form of the named food. Any other id, or none,
    // falls back to the named food itself.
    const newFood = variantsOf(named).find((form) => form.id === body.selected_variant_id) ?? named;
    // The amount to replace is not taken from the request: the sheet and the placed meal are what
    // this call works from.
    const made = replaceInMeal(sheet, placed, knownFood(body.old_food_id), newFood, body.reason);
    const replacement = replacementPayload(made, body.meal_id);
    return {
      replacement,
      calculation: {
        new_grams: replacement.new_grams,
        new_food: replacement.new_item_snapshot,
        old_food: replacement.old_item_snapshot,
      },
    };
  },
);

const replaceFoodWeek = route(
  'POST /nutrition/replace-food-week',
  {
    body: z.object({
      ...swapFields,
      weight_kg: z.string(),
      week_index: weekIndexField,
      auto_week: z.literal(1),
      reason: z.literal('user_selected_week_replacement'),
    }),
  },
  ({ member, body }) => {
    // Without a key the sent index may point ahead but never back: in current week 2, an index of
    // 0 still gives week 2, and 3 gives week 3.
    const weekIndex = body.week_key
      ? weekOfKey(member, body.week_key)
      : Math.max(planToday(member).weekIndex, body.week_index);
    // Both ids are resolved before the week is touched, so a failing lookup leaves the plan
    // unchanged.
    const [oldFood, newFood] = [knownFood(body.old_food_id), knownFood(body.new_food_id)];
    // The two counts can differ. A meal already eaten is a source but is not changed, so two
    // lunches with the food, one of them eaten, give two sources and one replacement.
    const { replacements, sourcesCount } = replaceInWeek(member, weekIndex, oldFood, newFood, body.reason);
    return {
      replacements_count: replacements.length,
      sources_count: sourcesCount,
      replacements: replacements.map((made) => replacementPayload(made, SLOT_TITLES[made.meal.slot])),
    };
  },
);

export const foodReplacementArea: Area = { routes: [listCandidates, replaceFood, replaceFoodWeek] };
