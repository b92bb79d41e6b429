import { fnv1a } from '@/lib/hash';
import { dietAllows, dietAvoiding, type Diet } from '../foods/diet';
import { needsCooking, type Food } from '../foods/food';
import { foodById } from '../foods/foods';
import { formLike, substituteGrams, substitutesFor } from '../foods/substitutes';
import type { Member } from '../member';
import type { Marks, Meal, MealItem } from '../plan/meal';
import { planSettingsOf } from '../plan/planSettings';

export interface FamilyMeal {
  /** What is cooked for all, in amounts for one person. Nobody eats it: they eat their portions. */
  readonly shared: Meal;
  /** By user id: the shared foods in that member's amounts, and food of their own where they eat otherwise. */
  readonly portions: Readonly<Record<string, Meal>>;
}

/** As much of a member as their portions depend on. */
export interface Eater {
  userId: string;
  diet: Diet;
}

export const dietOf = (member: Member): Diet => planSettingsOf(member.profile)?.diet ?? dietAvoiding([]);

export function portionOf(meal: FamilyMeal, member: Member): Meal {
  const portion = meal.portions[member.userId];
  if (!portion) throw new Error(`No portion for ${member.userId}`);
  return portion;
}

/** Where an item of a portion stands in the shared meal; -1 for the member's own food. */
function sharedIndexOf({ shared }: FamilyMeal, item: MealItem): number {
  if (item.marks?.replaced_from_food_id) return -1;
  return shared.items.findIndex(({ foodId }) => foodId === item.foodId);
}

export const isOwnFood = (meal: FamilyMeal, item: MealItem) => sharedIndexOf(meal, item) < 0;

/** The number by which writes address an item of a portion; for shared food it is the same for everybody. */
export function itemIndexOf(meal: FamilyMeal, portion: Meal, item: MealItem): number {
  return isOwnFood(meal, item) ? portion.items.indexOf(item) : sharedIndexOf(meal, item);
}

/** The member's helping of a shared food, if they eat it. */
function helpingOf(meal: FamilyMeal, member: Member, foodId: string): MealItem | undefined {
  return portionOf(meal, member).items.find((item) => item.foodId === foodId && !isOwnFood(meal, item));
}

/** How much of a shared food is cooked, and for how many. */
export function groupAmountOf(meal: FamilyMeal, members: Member[], foodId: string) {
  const helpings = members.flatMap((member) => helpingOf(meal, member, foodId) ?? []);
  return { grams: helpings.reduce((sum, { grams }) => sum + grams, 0), count: helpings.length };
}

export function restrictionMarks(userId: string, blocked: Food, food: Food): Marks {
  return {
    replacement_id: `fmr_${fnv1a(`${userId}:${blocked.id}:${food.id}`).toString(16)}`,
    replacement_reason: 'family_member_restriction',
    replacement_scope: 'my_family_restriction',
    replaced_from_food_id: blocked.id,
    replaced_from_name: blocked.name,
  };
}

/** Food that the member must avoid gives way to the nearest they may eat, or is left out when there is none. */
export function itemsFitFor({ userId, diet }: Eater, items: readonly MealItem[]): MealItem[] {
  const onThePlate = new Set(items.map(({ foodId }) => foodById(foodId).purchaseId));
  return items.flatMap((item) => {
    const blocked = foodById(item.foodId);
    if (dietAllows(diet, blocked)) return item;
    const candidates = substitutesFor(blocked, diet).filter(({ id }) => !onThePlate.has(id));
    // Muesli should give way to flakes that are eaten as they are, not to a pot of porridge.
    const isPreparedAlike = (food: Food) => needsCooking(food) === needsCooking(foodById(blocked.purchaseId));
    const bought = candidates.find(isPreparedAlike) ?? candidates[0];
    if (!bought) return [];
    onThePlate.add(bought.id);
    const food = formLike(blocked, bought);
    const grams = substituteGrams(blocked, item.grams, food);
    return { foodId: food.id, grams, marks: restrictionMarks(userId, blocked, food) };
  });
}

/** The items with `food` in the place of `old`. A food stands once in a meal, so it merges with its twin. */
export function swapItem(items: readonly MealItem[], old: MealItem, food: Food, marks: Marks): MealItem[] {
  const twin = items.find((item) => item !== old && item.foodId === food.id);
  const grams = substituteGrams(foodById(old.foodId), old.grams, food) + (twin?.grams ?? 0);
  return items
    .filter((item) => item !== twin)
    .map((item) => (item === old ? { foodId: food.id, grams, marks } : item));
}

/** Changes the shared items, and the portion of every member who eats `old`. Members' own food stays. */
function changeShared(
  meal: FamilyMeal,
  members: Member[],
  old: MealItem,
  change: (items: readonly MealItem[], old: MealItem) => MealItem[],
): FamilyMeal {
  const portions = members.map((member): [string, Meal] => {
    const portion = portionOf(meal, member);
    const helping = helpingOf(meal, member, old.foodId);
    if (!helping) return [member.userId, portion];
    const items = itemsFitFor(
      { userId: member.userId, diet: dietOf(member) },
      change(portion.items, helping),
    );
    return [member.userId, { ...portion, items, edited: true }];
  });
  const shared: Meal = { ...meal.shared, items: change(meal.shared.items, old), edited: true };
  return { shared, portions: Object.fromEntries(portions) };
}

/** `marks` must not hold `replaced_from_food_id`: the app takes whatever has one for a member's own food. */
export function withSharedReplaced(
  meal: FamilyMeal,
  members: Member[],
  old: MealItem,
  food: Food,
  marks: Marks,
): FamilyMeal {
  return changeShared(meal, members, old, (items, item) => swapItem(items, item, food, marks));
}

export function withSharedRemoved(meal: FamilyMeal, members: Member[], old: MealItem): FamilyMeal {
  return changeShared(meal, members, old, (items, item) => items.filter((other) => other !== item));
}

export function withPortion(meal: FamilyMeal, member: Member, change: Pick<Meal, 'items' | 'marks'>) {
  const before = portionOf(meal, member);
  const marks = { ...before.marks, ...change.marks };
  const portion: Meal = { ...before, items: change.items, marks, edited: true };
  const changed: FamilyMeal = {
    shared: { ...meal.shared, edited: true },
    portions: { ...meal.portions, [member.userId]: portion },
  };
  return changed;
}
