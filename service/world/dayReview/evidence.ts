/*
 * Gathers the facts of one day from the food log, the evening answers and the plan. `dayEvidence`
 * is the entry point: it has `nutritionOf` group the eaten items into meals, look for sweets, rate
 * the response to the food and judge how complete the log is. Movement and training are added from
 * the evenings and the plan. `changesBetween` and `evidenceFingerprint` then work on the finished
 * evidence through one shared choice of facts, `BASIS`, so both notice the same changes.
 */
import { createHash } from 'node:crypto';
import type { LocalDay } from '@/lib/localDay';
import { eveningsOf } from '../evenings';
import { isSameMeal, type Slot } from '../foodLog';
import { sumOfMacros } from '../foods/food';
import { foodResponse, mealResponse, type Portion } from '../foods/foodResponse';
import { findFood } from '../foods/foods';
import type { Member } from '../member';
import { SLOT_TITLES } from '../plan/meal';
import { planDateOf } from '../plan/planCalendar';
import { hasPlan, plannedMeals } from '../plan/planWeeks';
import { trainingStatePayload, workoutOf } from '../plan/trainingLog';
import { eatenOn, type EatenItem } from '../seededDays';

/**
 * Derived from the function, so a field added to its result reaches the readers of this type
 * without a second edit.
 */
export type DayEvidence = ReturnType<typeof dayEvidence>;

/** An index from which food brings hunger back early, and one from which it may. */
const SHARP_RESPONSE = 70;
const NOTICEABLE_RESPONSE = 45;
const ENOUGH_FIBER_G = 20;
const SWEET_FROM_SUGAR_G = 15;
/** Without a plan, so many meals make a day whose food is known. */
const USUAL_MEALS = 3;

/**
 * The key order of `SLOT_TITLES` doubles as the order of meals in `mealsOf`.
 */
const SLOTS = Object.keys(SLOT_TITLES) as (keyof typeof SLOT_TITLES)[];
const titleOf = (slot: Slot) =>
  slot in SLOT_TITLES ? SLOT_TITLES[slot as keyof typeof SLOT_TITLES] : 'Вне плана';
const isEvening = (slot: Slot) => isSameMeal(slot, 'dinner');

/**
 * An item without a food id still gets a portion: `food` stays undefined, while its nutrients and
 * weight are passed on.
 */
const asPortion = ({ food_id: id, per100, grams }: EatenItem): Portion => ({
  food: id ? findFood(id) : undefined,
  per100,
  grams,
});

/**
 * Passes false where `responseOf` passes whether it is evening, so the reasons describe the food
 * itself and a sweet is judged alike at any hour.
 */
const reasonsOf = (item: EatenItem) => foodResponse(asPortion(item), false).reason_codes;

const SWEET_REASONS = ['liquid_carb', 'added_or_high_sugar'];

/** A spoon of honey in the porridge is no sweet. */
function isSweet(item: EatenItem): boolean {
  // 12 g of sugar per 100 g in a portion of 150 g makes 18 g and reaches the limit; 80 g per 100 g
  // in a portion of 15 g makes 12 g and doesn't. Unknown sugar counts as 0.
  const sugar = ((item.per100.sugar_g ?? 0) * item.grams) / 100;
  return sugar >= SWEET_FROM_SUGAR_G && reasonsOf(item).some((reason) => SWEET_REASONS.includes(reason));
}

const sweetsIn = (items: EatenItem[]) => [...new Set(items.filter(isSweet).map(({ name }) => name))];

function mealsOf(eaten: EatenItem[]) {
  const slots = [...new Set(eaten.map((item) => item.meal_slot))];
  // `findIndex` gives -1 for a slot outside the plan titles. Adding 1 makes that 0, which is
  // falsy, so `||` moves the slot behind the known ones.
  const place = (slot: Slot) => SLOTS.findIndex((planned) => planned === slot) + 1 || SLOTS.length + 1;
  return slots
    .sort((a, b) => place(a) - place(b))
    .map((slot) => ({ slot, items: eaten.filter((item) => item.meal_slot === slot) }));
}

type EatenMeal = ReturnType<typeof mealsOf>[number];

/**
 * Two measures meet here. The class of the day comes from an average over foods weighted by
 * calories, while the cause and the next action come from the single worst meal. A day of class
 * "low" therefore still names a cause.
 */
function responseOf(eaten: EatenItem[], meals: EatenMeal[]) {
  const responses = meals
    .map(({ slot, items }) => ({
      slot,
      ...mealResponse(items.map(asPortion), {
        isMorning: isSameMeal(slot, 'breakfast'),
        isEvening: isEvening(slot),
      }),
    }))
    .sort((a, b) => b.final_response_index - a.final_response_index);
  const [worst] = responses;
  // With nothing eaten there is no worst meal and no response; readers have to expect undefined.
  if (!worst) return undefined;

  // Items without calories, such as plain water, would make the division below 0 / 0. With 1 the
  // index becomes 0.
  const kcal = sumOfMacros(eaten).kcal || 1;
  const weighted = eaten.reduce(
    (sum, item) =>
      sum + foodResponse(asPortion(item), isEvening(item.meal_slot)).final_response_index * item.macros.kcal,
    0,
  );
  // 300 kcal at index 80 and 700 kcal at 40 give (24000 + 28000) / 1000 = 52, which is "moderate".
  const index = Math.round(weighted / kcal);
  const fiber = eaten.reduce((sum, { per100, grams }) => sum + ((per100.fiber_g ?? 0) * grams) / 100, 0);
  // A gram of protein is counted as 4 kcal, and a fifth of the energy is enough: 2000 kcal need
  // 100 g.
  const isProtected = sumOfMacros(eaten).protein * 4 >= kcal * 0.2;
  return {
    response_class: index >= SHARP_RESPONSE ? 'high' : index >= NOTICEABLE_RESPONSE ? 'moderate' : 'low',
    response_index_avg: index,
    main_cause: `${titleOf(worst.slot)}: ${worst.main_cause.toLowerCase()}.`,
    next_action: worst.next_action,
    high_response_meals: responses
      .filter((meal) => meal.final_response_index >= NOTICEABLE_RESPONSE)
      .slice(0, 2)
      .map((meal) => ({
        meal_slot: meal.slot,
        label: titleOf(meal.slot),
        response_index: meal.final_response_index,
        main_cause: meal.main_cause,
      })),
    late_fast_carb: eaten.some((item) => isEvening(item.meal_slot) && isSweet(item)),
    liquid_carb_present: eaten.some((item) => isSweet(item) && reasonsOf(item).includes('liquid_carb')),
    fat_refined_carb_combo_day: eaten.some((item) => reasonsOf(item).includes('fat_refined_carb_combo')),
    low_satiety_day: !isProtected && fiber < ENOUGH_FIBER_G,
    protein_protected: isProtected,
    fiber_low: fiber < ENOUGH_FIBER_G,
  };
}

function mapAccuracy(mealCount: number, plannedCount: number, missingCount: number) {
  // With four planned meals and one missing the share is 0.75, "medium". Without a plan, two meals
  // of the usual three give 0.67, also "medium". Testing for a plan first also avoids dividing by
  // zero.
  const share = plannedCount > 0 ? 1 - missingCount / plannedCount : mealCount / USUAL_MEALS;
  return share >= 1 ? 'high' : share >= 0.5 ? 'medium' : 'low';
}

/** The names of planned meals of which nothing is logged as eaten. */
export function missingMeals(member: Member, day: LocalDay): string[] {
  // Meals are matched with `isSameMeal` instead of by equal slot names, and one logged item is
  // enough for a meal to count.
  const eaten = eatenOn(member, day);
  return plannedMeals(member, day)
    .filter(({ slot }) => !eaten.some((item) => isSameMeal(item.meal_slot, slot)))
    .map(({ slot }) => SLOT_TITLES[slot]);
}

function nutritionOf(member: Member, day: LocalDay) {
  const eaten = eatenOn(member, day);
  // Items are grouped by their exact slot, so the count of confirmed meals is that of distinct
  // slots, not of logged items.
  const meals = mealsOf(eaten);
  const plannedCount = plannedMeals(member, day).length;
  return {
    macros: sumOfMacros(eaten),
    confirmed_meals_count: meals.length,
    fast_carb_examples: sweetsIn(eaten),
    meals: meals.map(({ slot, items }) => ({
      meal_slot: slot,
      label: titleOf(slot),
      macros: sumOfMacros(items),
      fast_carb_examples: sweetsIn(items),
    })),
    map_accuracy: mapAccuracy(meals.length, plannedCount, missingMeals(member, day).length),
    day_food_response: responseOf(eaten, meals),
  };
}

/** What is known of a day: the food that was eaten, the steps that the member has named, the training. */
export function dayEvidence(member: Member, day: LocalDay) {
  // Without a plan `date` is null, and both the workout and the completion below fall back to
  // empty values instead of being looked up.
  const date = hasPlan(member) ? planDateOf(member, day) : null;
  const workout = date && workoutOf(member, date);
  // A null step count is turned into undefined, the one value that the steps finding tests for. A
  // stated 0 survives as a real answer.
  return {
    nutrition: nutritionOf(member, day),
    movement: {
      steps: eveningsOf(member).get(day)?.steps ?? undefined,
      target_steps: workout?.steps,
    },
    training: {
      completed: Boolean(date && trainingStatePayload(member, date.weekIndex).completed_map[day]),
      planned: Boolean(workout && workout.items.length > 0),
    },
  };
}

/** The facts on which a reading rests. The member's own answers, steps included, are not among them. */
const BASIS = {
  nutrition_changed: ({ nutrition }: DayEvidence) => nutrition.meals,
  movement_changed: ({ movement }: DayEvidence) => movement.target_steps,
  training_changed: ({ training }: DayEvidence) => training,
};

type Change = keyof typeof BASIS;
/**
 * The order of these keys goes into the fingerprint, so reordering `BASIS` would change the
 * fingerprints of unchanged days.
 */
const CHANGES = Object.keys(BASIS) as Change[];
/**
 * Compares by content, as the evidence is built anew on each call. `JSON.stringify` depends on
 * field order, so reordering the fields of a meal counts as a change too.
 */
const basisOf = (evidence: DayEvidence, change: Change) => JSON.stringify(BASIS[change](evidence));

export function changesBetween(before: DayEvidence, after: DayEvidence): Change[] {
  return CHANGES.filter((change) => basisOf(before, change) !== basisOf(after, change));
}

export function evidenceFingerprint(evidence: DayEvidence): string {
  // Without a step target `basisOf` returns undefined, which `join` writes as an empty place
  // between commas. The other parts keep their positions.
  const basis = CHANGES.map((change) => basisOf(evidence, change)).join();
  // Sixteen hex digits keep 64 bits of the hash: enough to tell states of a day apart, but not a
  // full digest.
  return createHash('sha256').update(basis).digest('hex').slice(0, 16);
}
