import { refusal } from '../../frame/answer';
import type { Member } from '../member';
import type { Meal, MealItem } from '../plan/meal';
import { planToday } from '../plan/planCalendar';
import type { MealPlace } from '../plan/planWeeks';
import { fitPortions } from '../plan/portions';
import { membersOf, type Family } from './family';
import { isOwnFood, portionOf, withPortion, withSharedRemoved, type FamilyMeal } from './familyMeal';
import { familyGrams } from './familyReplacements';
import { draftOf, familyMeals, hasEaten, saveFamilyMeals, targetsOf, type FamilyStream } from './familyWeeks';

interface RemovalTarget {
  place: MealPlace;
  itemIndex: number;
  foodId: string;
  /** Compared when given, and only for a member's own food. */
  oldGrams?: number | null;
  /** Lets the day's other meals make up for the loss. */
  rebalance: boolean;
}

type Draft = ReturnType<typeof draftOf>;

const refuse = (code: string, message = 'План изменился. Обнови экран.') => refusal(409, code, message);

function refuseToBreak(meal: Meal, item: MealItem) {
  if (item.marks?.recipe_id ?? meal.marks?.recipe_id) {
    throw refuse('remove_recipe_item_requires_recipe_flow', 'Этот продукт входит в блюдо.');
  }
}

function removeShared(family: Family, meal: FamilyMeal, target: RemovalTarget) {
  const item = meal.shared.items[target.itemIndex];
  if (!item) throw refuse('remove_item_not_found');
  if (item.foodId !== target.foodId) throw refuse('remove_item_changed');
  refuseToBreak(meal.shared, item);
  return { grams: familyGrams(family, meal, item), left: withSharedRemoved(meal, membersOf(family), item) };
}

/** Found by its food alone: the head may have moved it, on a stream that this write does not wait for. */
function removeOwn(member: Member, meal: FamilyMeal, target: RemovalTarget) {
  const portion = portionOf(meal, member);
  const item = portion.items.find((each) => each.foodId === target.foodId && isOwnFood(meal, each));
  if (!item) throw refuse('remove_item_not_found');
  if (target.oldGrams && target.oldGrams !== item.grams) throw refuse('remove_item_grams_changed');
  refuseToBreak(portion, item);
  const items = portion.items.filter((other) => other !== item);
  return { grams: item.grams, left: withPortion(meal, member, { items }) };
}

/** Fits the member's day to their targets again, around what is eaten and the meals that lost a food. */
function rebalanceDay(family: Family, member: Member, draft: Draft, trimmed: MealPlace[]) {
  const [date] = trimmed;
  if (!date) return;
  const day = (familyMeals(family, date.weekIndex)[date.dayIndex] ?? []).map((_, mealIndex) => {
    const place = { ...date, mealIndex };
    const meal = draft.mealAt(place);
    const isFixed =
      trimmed.some((each) => each.mealIndex === mealIndex) || hasEaten(family, member, { place, meal });
    return { place, meal, portion: portionOf(meal, member), isFixed };
  });
  const fitted = fitPortions(
    day.map(({ portion }) => portion),
    targetsOf(family, member),
    (portion) => day.some((each) => each.portion === portion && each.isFixed),
  );
  day.forEach(({ place, meal, portion, isFixed }, at) => {
    if (!isFixed) draft.put(place, withPortion(meal, member, fitted[at] ?? portion));
  });
}

/**
 * Takes foods out of the shared meals, or out of the actor's own portions. A meal that one of its eaters has
 * confirmed is left alone and is missing from the result; any other obstacle refuses the whole write.
 */
export function removeFamilyFood(
  family: Family,
  stream: FamilyStream,
  actor: Member,
  targets: RemovalTarget[],
) {
  if (targets.some(({ place }) => place.weekIndex < planToday(family.owner).weekIndex)) {
    throw refuse('remove_week_phase_not_editable', 'Эта неделя уже прошла.');
  }
  const isShared = stream === 'family_plan';
  const eaters = isShared ? membersOf(family) : [actor];
  const draft = draftOf(family);
  const open = targets.filter(
    ({ place }) => !eaters.some((member) => hasEaten(family, member, { place, meal: draft.mealAt(place) })),
  );
  if (open.length === 0) throw refuse('meal_already_confirmed', 'Этот приём пищи уже отмечен.');

  // Indices are those before the write, and stay true when the last item goes first.
  open.sort((a, b) => b.itemIndex - a.itemIndex);
  const removals = open.map((target) => {
    const meal = draft.mealAt(target.place);
    const { grams, left } = isShared ? removeShared(family, meal, target) : removeOwn(actor, meal, target);
    if (
      [left.shared, ...eaters.map((member) => portionOf(left, member))].some(
        ({ items }) => items.length === 0,
      )
    ) {
      throw refuse('remove_item_would_empty_meal', 'В приёме пищи должен остаться хотя бы один продукт.');
    }
    draft.put(target.place, left);
    return { ...target, grams };
  });

  const daysToRebalance = new Set(
    targets.filter(({ rebalance }) => rebalance).map(({ place }) => place.dayIndex),
  );
  for (const dayIndex of daysToRebalance) {
    const trimmed = open.map(({ place }) => place).filter((place) => place.dayIndex === dayIndex);
    for (const member of eaters) rebalanceDay(family, member, draft, trimmed);
  }
  saveFamilyMeals(family, stream, actor, draft.changes());
  return removals;
}
