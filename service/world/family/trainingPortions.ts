/*
 * Offers a member a larger side dish in the second meal of a strength-training day, and carries
 * out that offer on request. Preview and change both ask the same function, so they follow the
 * same conditions. The preview goes through the days of a week and saves nothing. Applying works
 * the offer out afresh and saves the meal together with a mark, which rules out a second increase.
 */
import { refusal } from '../../frame/answer';
import { weighable, type FoodKind } from '../foods/food';
import { foodById } from '../foods/foods';
import type { Member } from '../member';
import { SLOT_TITLES } from '../plan/meal';
import { dayAt, DAY_INDICES, planDateOf } from '../plan/planCalendar';
import { hasPlan, type MealPlace } from '../plan/planWeeks';
import { workoutOf } from '../plan/trainingLog';
import type { Family } from './family';
import { portionOf, withPortion } from './familyMeal';
import { familyMealAt, hasEaten, saveFamilyMeals } from './familyWeeks';

/** In every schedule the second meal is the main one. */
const MAIN_MEAL_INDEX = 1;
/**
 * Only the first item of either kind in the portion is enlarged; the order of the items decides
 * which.
 */
const SIDE_DISHES: FoodKind[] = ['side', 'tuber'];
const TRAINING_DAY_FACTOR = 1.2;

/** More of the side dish in the main meal of a day on which the member still has strength training. */
function largerSideDish(family: Family, member: Member, place: MealPlace) {
  const day = dayAt(family.owner, place);
  // False without a plan or for a past day; today still counts. The place is dated by the owner's
  // plan, but the workout is looked up under the member's own plan date.
  const ownDate = hasPlan(member) && day >= family.world.clock.today() && planDateOf(member, day);
  if (place.mealIndex !== MAIN_MEAL_INDEX || !ownDate) return undefined;
  const meal = familyMealAt(family, place);
  const portion = portionOf(meal, member);
  // A portion already enlarged, or already eaten, gets no offer.
  if (portion.marks?.training_portion_applied || hasEaten(family, member, { place, meal })) return undefined;
  const item = portion.items.find(({ foodId }) => SIDE_DISHES.includes(foodById(foodId).kind));
  if (!item || workoutOf(member, ownDate).kind !== 'strength') return undefined;
  // With a step of 10 g, 150 g becomes 180 g, while 160 g gives 192 g and is rounded to 190 g.
  return { meal, portion, item, grams: weighable(foodById(item.foodId), item.grams * TRAINING_DAY_FACTOR) };
}

/** Of the viewer alone: nobody can change another's portion. */
export function trainingOverlayPayload(family: Family, viewer: Member, weekIndex: number) {
  // Days without an offer drop out, so the list may be shorter than the week, or empty.
  const days = DAY_INDICES.flatMap((dayIndex) => {
    const place = { weekIndex, dayIndex, mealIndex: MAIN_MEAL_INDEX };
    const offer = largerSideDish(family, viewer, place);
    if (!offer) return [];
    const candidate = {
      meal_index: place.mealIndex,
      meal_title: SLOT_TITLES[offer.portion.slot],
      name: foodById(offer.item.foodId).name,
      preview_available: true,
      can_adjust_member_portion: true,
      old_member_grams: offer.item.grams,
      new_member_grams: offer.grams,
      delta_grams: offer.grams - offer.item.grams,
    };
    return {
      day_index: dayIndex,
      ymd: dayAt(family.owner, place),
      portion_adjustment_candidates: [candidate],
    };
  });
  return { members: [{ member_user_id: viewer.userId, days }] };
}

export function applyTrainingPortion(family: Family, member: Member, place: MealPlace) {
  // Worked out again because the meal may have been eaten or changed since the preview.
  const offer = largerSideDish(family, member, place);
  if (!offer) throw refusal(409, 'training_portion_not_on_offer', 'Эту порцию уже не нужно менять.');
  // Compared by identity, since the offer's item comes from this very array: another item with the
  // same food id keeps its grams.
  const items = offer.portion.items.map((item) =>
    item === offer.item ? { ...item, grams: offer.grams } : item,
  );
  const meal = withPortion(offer.meal, member, { items, marks: { training_portion_applied: true } });
  saveFamilyMeals(family, 'family_member_projection', member, [{ place, meal }]);
}
