import type { LocalDay } from '@/lib/localDay';
import { textRefusal } from '../../frame/answer';
import { memberPart, raisePersonalRevision, type Member } from '../member';
import type { Meal } from './meal';
import { composeMenu, refitMenu } from './menu';
import { planDateOf, type PlanDate } from './planCalendar';
import { planSettingsOf, type MenuSettings, type PlanSettings } from './planSettings';

export interface MealPlace extends PlanDate {
  mealIndex: number;
}

export interface MealChange extends Pick<Meal, 'items' | 'marks'> {
  place: MealPlace;
}

/** By week index. A week is composed when it is first asked for. */
export const menusOf = memberPart(
  'menus',
  () => new Map<number, { builtFor: MenuSettings; days: Meal[][] }>(),
);

export const hasPlan = (member: Member) => planSettingsOf(member.profile) !== null;

/** Refuses the request of a member who has no plan. */
export function settingsOf(member: Member): PlanSettings {
  const settings = planSettingsOf(member.profile);
  // A bare text: the app takes a code with "required" in it for a sign-in problem.
  if (!settings) throw textRefusal(409, 'Укажи вес в профиле, и план появится.');
  return settings;
}

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

function menuOf(member: Member, weekIndex: number): Meal[][] {
  const settings = settingsOf(member);
  const held = menusOf(member).get(weekIndex);
  const foodsFit =
    held?.builtFor.mealsPerDay === settings.mealsPerDay && isSame(held.builtFor.diet, settings.diet);
  if (foodsFit && isSame(held.builtFor.targets, settings.targets)) return held.days;
  const refitted = foodsFit ? refitMenu(held.days, settings) : null;
  const days =
    refitted ?? composeMenu(`${member.world.seed}:${member.userId}:${weekIndex}`, settings, held?.days);
  menusOf(member).set(weekIndex, { builtFor: settings, days });
  return days;
}

/** The meals of each of the week's seven days. */
export const weekMeals: (member: Member, weekIndex: number) => readonly (readonly Meal[])[] = menuOf;

/** None for a day before the plan, or without a plan. */
export function plannedMeals(member: Member, day: LocalDay): readonly Meal[] {
  const date = hasPlan(member) ? planDateOf(member, day) : null;
  return date ? (weekMeals(member, date.weekIndex)[date.dayIndex] ?? []) : [];
}

/** One write of the personal plan: all of the meals change or none, and the revision rises once. */
export function changeMeals(member: Member, changes: readonly MealChange[]) {
  const checked = changes.map(({ place, items, marks }) => {
    const day = menuOf(member, place.weekIndex)[place.dayIndex];
    const meal = day?.[place.mealIndex];
    if (!day || !meal) throw new Error(`No meal at ${JSON.stringify(place)}`);
    if (items.length === 0) throw new Error('A planned meal is never empty');
    const changed: Meal = { ...meal, items, marks: { ...meal.marks, ...marks }, edited: true };
    return { day, mealIndex: place.mealIndex, changed };
  });
  for (const { day, mealIndex, changed } of checked) day[mealIndex] = changed;
  const baseRevision = member.personalRevision;
  return { baseRevision, newRevision: raisePersonalRevision(member) };
}
