import type { LocalDay } from '@/lib/localDay';
import { refusal } from '../../frame/answer';
import { isMealConfirmed } from '../foodLog';
import { dietAllows, type Diet } from '../foods/diet';
import type { Macros } from '../foods/food';
import { foodById } from '../foods/foods';
import type { Member } from '../member';
import { memoized } from '../memo';
import type { Meal } from '../plan/meal';
import { composeMenu } from '../plan/menu';
import { dayAt, planDateOf, weekKeyOf } from '../plan/planCalendar';
import { planSettingsOf } from '../plan/planSettings';
import { hasPlan, plannedMeals, settingsOf, type MealPlace } from '../plan/planWeeks';
import { fitPortions } from '../plan/portions';
import { partOf } from '../world';
import {
  activeFamilyOf,
  membersOf,
  raiseFamilyRevision,
  raiseProjectionRevision,
  type Family,
} from './family';
import { dietOf, itemsFitFor, portionOf, type Eater, type FamilyMeal } from './familyMeal';

interface PlacedFamilyMeal {
  place: MealPlace;
  meal: FamilyMeal;
}

/** The shared meals, which the head changes, or one member's own portions. */
export type FamilyStream = 'family_plan' | 'family_member_projection';

interface Week {
  composedFor: string;
  /** By membership id: the diet and targets that the member's portions were made for. */
  servedFor: Map<string, string>;
  days: FamilyMeal[][];
}

/** By week key. A week is composed when it is first asked for. */
const weeksOf = partOf('weeks', (_family: Family) => new Map<string, Week>());

/** A member without a plan of their own eats as much as the head. */
export function targetsOf(family: Family, member: Member): Macros {
  return (planSettingsOf(member.profile) ?? settingsOf(family.owner)).targets;
}

/** Only what everybody avoids stays off the menu; for the rest, each member gets a stand-in. */
export function commonDietOf(family: Family): Diet {
  return membersOf(family)
    .map(dietOf)
    .reduce((a, b) => ({
      ingredients: a.ingredients.filter((each) => b.ingredients.includes(each)),
      stems: a.stems.filter((each) => b.stems.includes(each)),
    }));
}

/** A day's portions for one member, fitted to their targets around those that were edited. */
const platesFor = memoized((eater: Eater, targets: Macros, day: { shared: Meal; held?: Meal }[]) => {
  const dayKcal = day.reduce((sum, { shared }) => sum + shared.targetKcal, 0);
  const plates = day.map(({ shared, held }): Meal => {
    const targetKcal = 5 * Math.round((targets.kcal * shared.targetKcal) / dayKcal / 5);
    const mayStay =
      held?.edited && held.items.every(({ foodId }) => dietAllows(eater.diet, foodById(foodId)));
    if (mayStay) return { ...held, targetKcal };
    return { slot: shared.slot, targetKcal, items: itemsFitFor(eater, shared.items), marks: shared.marks };
  });
  return fitPortions(plates, targets, (plate) => plate.edited === true);
});

function serve(day: FamilyMeal[], eater: Eater, targets: Macros): FamilyMeal[] {
  const table = day.map(({ shared, portions }) => ({ shared, held: portions[eater.userId] }));
  const plates = platesFor(eater, targets, table);
  return day.map((meal, at) => ({
    ...meal,
    portions: { ...meal.portions, ...(plates[at] && { [eater.userId]: plates[at] }) },
  }));
}

function composedWeek(family: Family, weekIndex: number): Week {
  const { mealsPerDay, targets } = settingsOf(family.owner);
  const diet = commonDietOf(family);
  const composedFor = JSON.stringify([mealsPerDay, diet]);
  const weekKey = weekKeyOf(family.owner, weekIndex);
  const held = weeksOf(family).get(weekKey);
  if (held?.composedFor === composedFor) return held;

  const seed = `${family.world.seed}:${family.id}:${weekIndex}`;
  const before = held?.days.map((day) => day.map(({ shared }) => shared));
  const days = composeMenu(seed, { mealsPerDay, diet, targets }, before).map((day, dayIndex) =>
    day.map((shared) => {
      const kept = shared.edited && held?.days[dayIndex]?.find((meal) => meal.shared.slot === shared.slot);
      return { shared, portions: kept?.portions ?? {} };
    }),
  );
  const week = { composedFor, servedFor: new Map(), days };
  weeksOf(family).set(weekKey, week);
  return week;
}

function servedDays(family: Family, weekIndex: number): FamilyMeal[][] {
  const week = composedWeek(family, weekIndex);
  for (const { id, member } of family.memberships) {
    const targets = targetsOf(family, member);
    const eater = { userId: member.userId, diet: dietOf(member) };
    const wants = JSON.stringify([eater, targets]);
    if (week.servedFor.get(id) === wants) continue;
    week.days = week.days.map((day) => serve(day, eater, targets));
    week.servedFor.set(id, wants);
  }
  return week.days;
}

/** The meals of each of the week's seven days, with a portion for every member. */
export const familyMeals: (family: Family, weekIndex: number) => readonly (readonly FamilyMeal[])[] =
  servedDays;

export function placedFamilyMeals(family: Family, weekIndex: number): PlacedFamilyMeal[] {
  return familyMeals(family, weekIndex).flatMap((meals, dayIndex) =>
    meals.map((meal, mealIndex) => ({ place: { weekIndex, dayIndex, mealIndex }, meal })),
  );
}

export function familyMealAt(family: Family, place: MealPlace): FamilyMeal {
  const meal = familyMeals(family, place.weekIndex)[place.dayIndex]?.[place.mealIndex];
  if (!meal) throw refusal(409, 'meal_not_found', 'План изменился. Обнови экран.');
  return meal;
}

export function hasEaten(family: Family, member: Member, { place, meal }: PlacedFamilyMeal): boolean {
  return isMealConfirmed(member, dayAt(family.owner, place), meal.shared.slot);
}

/** What the member is meant to eat on that day: their portions in a family, else their own plan. */
export function mealsToEat(member: Member, day: LocalDay): readonly Meal[] {
  const family = activeFamilyOf(member);
  const date = family && hasPlan(family.owner) && planDateOf(family.owner, day);
  if (!family || !date) return plannedMeals(member, day);
  return familyMeals(family, date.weekIndex)[date.dayIndex]?.map((meal) => portionOf(meal, member)) ?? [];
}

export function raiseStream(family: Family, stream: FamilyStream, member: Member) {
  if (stream === 'family_plan') raiseFamilyRevision(family, 'plan');
  else raiseProjectionRevision(family, member);
}

/** One write: the meals take their places, and the stream's revision rises once. */
export function saveFamilyMeals(
  family: Family,
  stream: FamilyStream,
  actor: Member,
  changes: readonly PlacedFamilyMeal[],
) {
  for (const { place, meal } of changes) {
    servedDays(family, place.weekIndex)[place.dayIndex]?.splice(place.mealIndex, 1, meal);
  }
  raiseStream(family, stream, actor);
}

/** Changes to several meals that build on each other, and of which nothing holds until all are saved. */
export function draftOf(family: Family) {
  const changed = new Map<string, PlacedFamilyMeal>();
  const keyOf = (place: MealPlace) => `${place.weekIndex}:${place.dayIndex}:${place.mealIndex}`;
  return {
    mealAt: (place: MealPlace) => changed.get(keyOf(place))?.meal ?? familyMealAt(family, place),
    put: (place: MealPlace, meal: FamilyMeal) => void changed.set(keyOf(place), { place, meal }),
    changes: () => [...changed.values()],
  };
}
