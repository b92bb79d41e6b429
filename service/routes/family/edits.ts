/*
 * Changes foods and portions in a family's week, either as a batch or one meal at a time. The
 * batch routes send an expected family and a base revision and run inside `familyBatch`, which
 * hands their callback the family. The direct routes name neither, so they find the family through
 * the member and guard against repeats with `once` or `onceWhileShown`, keyed by `request_id`.
 * Both kinds turn the sent fields into a place plus a food and pass that to the same functions of
 * the world. Direct edits of the shared meal are kept for the owner, while edits of a portion are
 * kept to the caller's own.
 */
import { z } from 'zod';
import type { LocalDay } from '@/lib/localDay';
import { refusal } from '../../frame/answer';
import { DONE } from '../../frame/controls';
import { revision, text, ymd } from '../../frame/fields';
import { once, onceWhileShown } from '../../frame/once';
import { route, type Area } from '../../frame/route';
import { familyToWrite, refuseAllButOwner } from '../../world/family/family';
import { familyBatch } from '../../world/family/familyBatch';
import { portionOf } from '../../world/family/familyMeal';
import { removeFamilyFood } from '../../world/family/familyRemovals';
import { replaceOwnFood, replaceSharedFood } from '../../world/family/familyReplacements';
import { familyMealAt } from '../../world/family/familyWeeks';
import { applyTrainingPortion } from '../../world/family/trainingPortions';
import { macrosOf } from '../../world/foods/food';
import { foodById, knownFood } from '../../world/foods/foods';
import type { Member } from '../../world/member';
import { refuseUnknownWeek } from '../../world/plan/planCalendar';
import { mealFields, placeOf, weekWrite } from '../weekFields';

/**
 * Both batch routes take 1 to 64 targets; an empty list or a 65th target fails the body schema, so
 * the handler never starts.
 */
const MOST_TARGETS = 64;

/** May be a constant of the screen: never compared. */
const planId = text.nullable();

/**
 * Common to the two batch bodies. Here `week_key` keeps the form `weekWrite` gives it, which
 * `deltaOf` relies on, and `base_revision` is what each batch passes on as its `base`.
 */
const batchFields = {
  ...weekWrite,
  mutation_contract_version: z.literal(1),
  base_revision: revision,
  expected_family_id: text,
  plan_id: planId,
  reason: text,
};

/**
 * The order matters: `week_key` stands after the spread of `weekWrite`, so the nullable form wins
 * and a direct write may leave the key open. `familyFor` handles that null.
 */
const directFields = { ...weekWrite, ...mealFields, week_key: ymd.nullable(), plan_id: planId };

/**
 * `item_index` runs from 0 to 200 inclusive. `old_grams` may be null when the amount is not known,
 * but a zero or negative amount is refused.
 */
const removalFields = {
  ...mealFields,
  meal_slot: text.nullable(),
  item_index: z.int().min(0).max(200),
  food_id: text,
  old_grams: z.number().positive().nullable(),
  rebalance_other_unconfirmed_meals: z.boolean(),
};

/**
 * Leaves `old_grams` out of the target. The direct removal adds it as `oldGrams` afterwards; the
 * batch works with place, index and food.
 */
function removalTarget(weekIndex: number, sent: z.output<z.ZodObject<typeof removalFields>>) {
  return {
    place: placeOf(weekIndex, sent),
    itemIndex: sent.item_index,
    foodId: sent.food_id,
    rebalance: sent.rebalance_other_unconfirmed_meals,
  };
}

/**
 * The part of a delta that both batches share. Callers spread it first and then add their own
 * list, `replacements` or `removals`, next to it.
 */
function deltaOf(kind: string, body: { expected_family_id: string; week_key: LocalDay; week_index: number }) {
  const { expected_family_id: family_id, week_key, week_index } = body;
  return { kind, family_id, week_key, week_index, shopping_projection: 'noncanonical_pending' };
}

/**
 * A null id stands for the caller and passes. An id that is sent must equal the member's own, so
 * being the family's owner gives no right to another member's portion here.
 */
function refuseForeignPortion(member: Member, targetUserId: string | null) {
  if (targetUserId !== null && targetUserId !== member.userId) throw refusal(403, 'foreign_user_forbidden');
}

/** The family of a direct write, which names neither a family nor a revision. */
function familyFor(
  member: Member,
  { week_key, week_index }: { week_key: LocalDay | null; week_index: number },
) {
  // The family has to be found first, because the week is checked against the calendar of its
  // owner and not that of the writing member.
  const family = familyToWrite(member);
  // Without a key there is nothing to hold the index against, so `week_index` goes on as it was
  // sent.
  if (week_key) refuseUnknownWeek(family.owner, { week_key, week_index });
  return family;
}

const replaceBatch = route(
  'POST /family/nutrition/replace-base-food/batch',
  {
    body: z.object({
      ...batchFields,
      new_food_id: text,
      targets: z
        .array(z.object({ ...mealFields, old_food_id: text }))
        .min(1)
        .max(MOST_TARGETS),
    }),
  },
  ({ member, body }) => {
    const kind = 'plan.family.base_food.replace.v1';
    // The callback gets its family from `familyBatch` instead of looking it up, so the edit works
    // on the same family the batch call deals with.
    return familyBatch(member, body, { kind, stream: 'family_plan', base: body.base_revision }, (family) => {
      const targets = body.targets.map((sent) => ({
        place: placeOf(body.week_index, sent),
        oldFoodId: sent.old_food_id,
      }));
      // The new food is looked up once, before any target is touched. Grams and old foods are
      // reported from what was made, not from what was sent.
      const replacements = replaceSharedFood(family, targets, knownFood(body.new_food_id)).map((made) => ({
        day_index: made.place.dayIndex,
        meal_index: made.place.mealIndex,
        old_food_id: made.oldFoodId,
        new_food_id: body.new_food_id,
        old_grams: made.oldGrams,
        new_grams: made.newGrams,
      }));
      // The same list goes out twice, at the top of the answer and within the delta, so both
      // always agree.
      const delta = { ...deltaOf('family_base_food_replacement', body), replacements };
      return { replacements_count: replacements.length, replacements, delta };
    });
  },
);

const removeBatch = route(
  'POST /family/nutrition/shopping-list/week/item/remove/batch',
  {
    body: z.object({
      ...batchFields,
      planner: text,
      target_scope: z.enum(['family_base', 'member_restriction']),
      target_user_id: text.nullable(),
      targets: z.array(z.object(removalFields)).min(1).max(MOST_TARGETS),
    }),
  },
  ({ member, body }) => {
    const kind = 'plan.family.shopping_item.remove.v1';
    // The scope chosen by the client decides the revision stream: `family_base` writes to
    // `family_plan`, `member_restriction` to `family_member_projection`. The same value later
    // tells `removeFamilyFood` which side to edit.
    const stream = body.target_scope === 'family_base' ? 'family_plan' : 'family_member_projection';
    // Runs before the batch begins. For the shared scope `target_user_id` is not looked at.
    if (stream === 'family_member_projection') refuseForeignPortion(member, body.target_user_id);
    return familyBatch(member, body, { kind, stream, base: body.base_revision }, (family) => {
      const targets = body.targets.map((sent) => removalTarget(body.week_index, sent));
      const removals = removeFamilyFood(family, stream, member, targets).map((made) => ({
        day_index: made.place.dayIndex,
        meal_index: made.place.mealIndex,
        item_index: made.itemIndex,
        food_id: made.foodId,
        old_grams: made.grams,
      }));
      const delta = { ...deltaOf('family_shopping_item_remove', body), removals };
      return { removals_count: removals.length, delta };
    });
  },
);

const replaceOne = route(
  'POST /family/nutrition/replace-base-food',
  { body: z.object({ ...directFields, old_food_id: text, new_food_id: text, reason: text }) },
  ({ member, body }) =>
    once(member, body.request_id, body, () => {
      const family = familyFor(member, body);
      // Inside `once` but ahead of the replacement, so a member who is not the owner is refused
      // before the shared meal changes.
      refuseAllButOwner(family, member);
      const target = { place: placeOf(body.week_index, body), oldFoodId: body.old_food_id };
      const [made] = replaceSharedFood(family, [target], knownFood(body.new_food_id));
      // One target should give one result. The check narrows the type and turns an empty list into
      // an error instead of an answer with undefined fields.
      if (!made) throw new Error('A replacement is made or refused');
      // Name and `per100` are read through the item now in the meal, so the answer describes the
      // food that was really put there.
      const food = foodById(made.item.foodId);
      return {
        ok: true,
        replacement: {
          replacement_id: made.item.marks?.family_base_replacement_id,
          day_index: body.day_index,
          meal_index: body.meal_index,
          actor_user_id: member.userId,
          old_food_id: body.old_food_id,
          old_grams: made.oldGrams,
          new_food_id: food.id,
          new_food_name: food.name,
          new_grams: made.newGrams,
          new_per100: food.per100,
        },
        calculation: { new_grams: made.newGrams, new_macros: macrosOf(food.per100, made.newGrams) },
      };
    }),
);

const replaceOwn = route(
  'POST /family/nutrition/replace-my-restriction-food',
  {
    body: z.object({
      ...directFields,
      blocked_food_id: text,
      auto_replacement_food_id: text.nullable(),
      new_food_id: text,
      reason: text,
    }),
  },
  ({ member, body }) =>
    once(member, body.request_id, body, () => {
      // The blocked food takes the role of the old food. No owner check follows, since
      // `replaceOwnFood` is given the member whose food is replaced.
      const target = { place: placeOf(body.week_index, body), oldFoodId: body.blocked_food_id };
      replaceOwnFood(familyFor(member, body), member, target, knownFood(body.new_food_id));
      return DONE;
    }),
);

const removeOne = route(
  'POST /family/nutrition/shopping-list/week/item/remove/apply',
  {
    body: z.object({
      ...directFields,
      ...removalFields,
      planner: text,
      target_scope: z.enum(['family_base', 'my_family_restriction']),
      target_user_id: text.nullable(),
      reason: text,
    }),
  },
  ({ member, body }) => {
    // Family and rights are settled outside `onceWhileShown`, because `holdsTheFood` needs the
    // family. A repeated request therefore passes these checks again.
    const family = familyFor(member, body);
    const isShared = body.target_scope === 'family_base';
    if (isShared) refuseAllButOwner(family, member);
    else refuseForeignPortion(member, body.target_user_id);
    const target = { ...removalTarget(body.week_index, body), oldGrams: body.old_grams };
    // Reads the meal anew at each call, so it tells the state at that moment, not at the start of
    // the request. It looks for the food anywhere in the shared meal or the member's portion,
    // whatever `item_index` says.
    const holdsTheFood = () => {
      const meal = familyMealAt(family, target.place);
      return (isShared ? meal.shared : portionOf(meal, member)).items.some(
        (item) => item.foodId === body.food_id,
      );
    };
    return onceWhileShown(member, body.request_id, body, holdsTheFood, () => {
      removeFamilyFood(family, isShared ? 'family_plan' : 'family_member_projection', member, [target]);
      return DONE;
    });
  },
);

const fitToTraining = route(
  'POST /family/nutrition/training/member-portion/apply',
  {
    body: z.object({
      ...directFields,
      planner: text,
      meal_slot: text.nullable(),
      target_user_id: text.nullable(),
    }),
  },
  ({ member, body }) => {
    const family = familyFor(member, body);
    refuseForeignPortion(member, body.target_user_id);
    const place = placeOf(body.week_index, body);
    // Comparing with `true` makes a portion without marks, or without this mark, count as not
    // fitted.
    const isFitted = () =>
      portionOf(familyMealAt(family, place), member).marks?.training_portion_applied === true;
    return onceWhileShown(member, body.request_id, body, isFitted, () => {
      applyTrainingPortion(family, member, place);
      return DONE;
    });
  },
);

export const familyEditsArea: Area = {
  routes: [replaceBatch, removeBatch, replaceOne, replaceOwn, removeOne, fitToTraining],
};
