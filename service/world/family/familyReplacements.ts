/*
 * Puts another food in the place of a planned one, either in the shared meals of the whole family
 * or in one member's own food. Both paths check the new food against a diet, look up the old item
 * by name, take the form of the new food that formLike gives, build a changed FamilyMeal and save
 * it. The shared path collects its changes in a draft and saves them together on the plan stream.
 * The own path saves a single meal on the member's stream, so the two raise different revisions.
 */
import { refusal } from '../../frame/answer';
import { dietAllows, type Diet } from '../foods/diet';
import type { Food } from '../foods/food';
import { foodById } from '../foods/foods';
import { formLike } from '../foods/substitutes';
import type { Member } from '../member';
import type { MealItem } from '../plan/meal';
import type { MealPlace } from '../plan/planWeeks';
import { membersOf, type Family } from './family';
import {
  dietOf,
  groupAmountOf,
  isOwnFood,
  portionOf,
  restrictionMarks,
  swapItem,
  withPortion,
  withSharedReplaced,
  type FamilyMeal,
} from './familyMeal';
import { commonDietOf, draftOf, familyMealAt, saveFamilyMeals } from './familyWeeks';

interface ReplacementTarget {
  place: MealPlace;
  /** The food first planned there, or the present one. */
  oldFoodId: string;
}

/**
 * The mark carries the first food through a chain of swaps: when A gives way to B and B to C, the
 * item with C still answers A.
 */
const firstPlanned = (item: MealItem) => String(item.marks?.family_base_replaced_from_food_id ?? item.foodId);

const notInPlan = () => refusal(409, 'old_food_not_in_plan', 'Этого продукта уже нет в плане.');

function refuseAgainst(diet: Diet, food: Food) {
  if (!dietAllows(diet, food)) throw refusal(409, 'food_not_allowed', 'Этот продукт исключён в профиле.');
}

/** A shopping list names cooked food by what is bought for it. */
const isNamed = (foodId: string, name: string) => [foodId, foodById(foodId).purchaseId].includes(name);

/**
 * Origin goes before present name. If rice gave way to buckwheat and another item later became
 * rice, asking for rice finds the buckwheat.
 */
function sharedItemNamed({ shared }: FamilyMeal, name: string): MealItem | undefined {
  return (
    shared.items.find((item) => firstPlanned(item) === name) ??
    shared.items.find((item) => isNamed(item.foodId, name))
  );
}

/** What the family eats of a shared item; the item's own amount when everybody has a stand-in. */
export function familyGrams(family: Family, meal: FamilyMeal, item: MealItem): number {
  return groupAmountOf(meal, membersOf(family), item.foodId).grams || item.grams;
}

function replaceIn(family: Family, meal: FamilyMeal, oldFoodId: string, newFood: Food) {
  // After a failure half-way the member asks again for every place, also for those that are done.
  const replacedBefore = (item: MealItem) =>
    item.marks?.family_base_replacement_id && isNamed(item.foodId, newFood.id);
  // The fallback serves a repeated request that named the then present food. After A to B to C, a
  // second "B to C" finds neither A nor C by the name B, but finds C as the item already replaced.
  const old = sharedItemNamed(meal, oldFoodId) ?? meal.shared.items.find(replacedBefore);
  if (!old) throw notInPlan();
  if (replacedBefore(old)) return { old, item: old, changed: meal };

  const food = formLike(foodById(old.foodId), newFood);
  const changed = withSharedReplaced(meal, membersOf(family), old, food, {
    family_base_replacement_id: family.world.newId('fbr_'),
    family_base_replaced_from_food_id: firstPlanned(old),
  });
  // A swap can merge the new food with its twin, so the item is found by food id and its grams may
  // include the twin's.
  const item = changed.shared.items.find(({ foodId }) => foodId === food.id);
  if (!item) throw new Error('The new food is not in the meal');
  return { old, item, changed };
}

/** All targets or none. Grams are the whole family's. */
export function replaceSharedFood(family: Family, targets: ReplacementTarget[], newFood: Food) {
  refuseAgainst(commonDietOf(family), newFood);
  const draft = draftOf(family);
  const replacements = targets.map((target) => {
    const meal = draft.mealAt(target.place);
    const { old, item, changed } = replaceIn(family, meal, target.oldFoodId, newFood);
    draft.put(target.place, changed);
    // Each item is measured in the meal that holds it, since helpings are looked up by food id.
    const [oldGrams, newGrams] = [familyGrams(family, meal, old), familyGrams(family, changed, item)];
    return { ...target, item, oldGrams, newGrams };
  });
  saveFamilyMeals(family, 'family_plan', family.owner, draft.changes());
  return replacements;
}

/** Another stand-in for a food that the member must avoid. */
export function replaceOwnFood(family: Family, member: Member, target: ReplacementTarget, newFood: Food) {
  refuseAgainst(dietOf(member), newFood);
  const { place, oldFoodId } = target;
  const meal = familyMealAt(family, place);
  const { items } = portionOf(meal, member);
  const blockedIdOf = (item: MealItem) => String(item.marks?.replaced_from_food_id ?? item.foodId);
  const old = items.find(
    (item) => isOwnFood(meal, item) && (blockedIdOf(item) === oldFoodId || isNamed(item.foodId, oldFoodId)),
  );
  if (!old) throw notInPlan();
  const food = formLike(foodById(old.foodId), newFood);
  if (food.id === old.foodId) return;
  const marks = restrictionMarks(member.userId, foodById(blockedIdOf(old)), food);
  const changed = withPortion(meal, member, { items: swapItem(items, old, food, marks) });
  saveFamilyMeals(family, 'family_member_projection', member, [{ place, meal: changed }]);
}
