import { fnv1a } from '@/lib/hash';
import { clamp } from '@/lib/numbers';
import { refusal } from '../../frame/answer';
import { activeFamilyOf } from '../family/family';
import { portionOf } from '../family/familyMeal';
import { familyMealAt, familyMeals, saveFamilyMeals, targetsOf } from '../family/familyWeeks';
import { isMealConfirmed } from '../foodLog';
import { dietAllows } from '../foods/diet';
import { per100Of, type Food } from '../foods/food';
import { addCookedDish, findFood, foodById } from '../foods/foods';
import { raisePersonalRevision, type Member } from '../member';
import { SLOT_TITLES, type Meal } from '../plan/meal';
import { dayAt } from '../plan/planCalendar';
import { changeMeals, settingsOf, weekMeals } from '../plan/planWeeks';
import { fitPortions } from '../plan/portions';
import { dishOf } from './calculation';
import type { RecipeBody } from './recipes';

const NO_NUTRIENTS = { fiber_g: 0, sugar_g: 0, calcium_mg: 0, iron_mg: 0, omega3_g: 0, sodium_mg: 0 };

/** In a family the weeks are the head's. */
export const calendarOf = (member: Member) => activeFamilyOf(member)?.owner ?? member;

function soupAsFood(member: Member, recipe: RecipeBody): Food {
  const foods = recipe.ingredients.flatMap(({ food_id }) => findFood(food_id) ?? []);
  if (!foods.every((food) => dietAllows(settingsOf(member).diet, food)))
    throw refusal(409, 'soup_not_in_diet', 'В супе есть продукт, исключённый в профиле.');
  const { readyGrams, per100 } = dishOf(member, recipe);
  const id = `soup_${fnv1a(JSON.stringify(recipe)).toString(36)}`;
  return addCookedDish({
    id,
    name: recipe.title,
    kind: 'soup',
    category: 'dishes',
    per100: per100Of({ ...NO_NUTRIENTS, ...per100 }),
    contains: [...new Set(foods.flatMap((food) => food.contains))],
    portionGrams: clamp(Math.round(readyGrams / recipe.base_servings), 200, 400),
    purchaseId: id,
    rawPerReady: 1,
  });
}

/** The meals still to come that may take a soup: all lunches before the first dinner. */
function openPlaces(member: Member, weekIndex: number, days: readonly (readonly Meal[])[], titles: string[]) {
  const places = days.flatMap((meals, dayIndex) => {
    const day = dayAt(calendarOf(member), { weekIndex, dayIndex });
    return meals.flatMap(({ slot }, mealIndex) => {
      const rank = slot === 'second_main_meal' ? 0 : titles.indexOf(SLOT_TITLES[slot]);
      const isOpen = rank >= 0 && day >= member.world.clock.today() && !isMealConfirmed(member, day, slot);
      return isOpen ? [{ rank, place: { weekIndex, dayIndex, mealIndex } }] : [];
    });
  });
  return places.sort((a, b) => a.rank - b.rank).map(({ place }) => place);
}

/** Puts the soup on the member's own plates, whose other foods shrink so that each day keeps its targets. */
export function serveSoup(
  member: Member,
  recipe: RecipeBody,
  week: { week_index: number; meals_per_week: number; allowed_meals: string[] },
) {
  const soup = soupAsFood(member, recipe);
  const family = activeFamilyOf(member);
  const targets = family ? targetsOf(family, member) : settingsOf(member).targets;
  const days = family
    ? familyMeals(family, week.week_index).map((day) => day.map((meal) => portionOf(meal, member)))
    : weekMeals(member, week.week_index);
  const places = openPlaces(member, week.week_index, days, week.allowed_meals).slice(0, week.meals_per_week);
  if (places.length === 0) throw refusal(409, 'no_meal_left_for_soup');

  const withSoup = (meal: Meal): Meal => ({
    ...meal,
    items: [
      { foodId: soup.id, grams: soup.portionGrams },
      ...meal.items.filter(({ foodId }) => foodById(foodId).kind !== 'soup'),
    ],
  });
  const changes = days.flatMap((meals, dayIndex) => {
    const today = places.filter((place) => place.dayIndex === dayIndex);
    const plated = meals.map((meal, at) =>
      today.some((place) => place.mealIndex === at) ? withSoup(meal) : meal,
    );
    const fitted = fitPortions(plated, targets, (meal) => meals.includes(meal));
    return fitted.flatMap((plate, at) =>
      today.filter((place) => place.mealIndex === at).map((place) => ({ place, plate })),
    );
  });

  if (!family) {
    changeMeals(
      member,
      changes.map(({ place, plate }) => ({ place, items: plate.items })),
    );
    return;
  }
  const ownPortions = changes.map(({ place, plate }) => {
    const meal = familyMealAt(family, place);
    const portions = { ...meal.portions, [member.userId]: { ...plate, edited: true as const } };
    return { place, meal: { ...meal, portions } };
  });
  saveFamilyMeals(family, 'family_member_projection', member, ownPortions);
  raisePersonalRevision(member);
}
