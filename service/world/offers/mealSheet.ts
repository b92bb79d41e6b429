import type { LocalDay } from '@/lib/localDay';
import type { ReceiptFacts, RevisionStep } from '../../frame/receipt';
import { isMealConfirmed } from '../foodLog';
import type { Member } from '../member';
import type { Meal, MealItem } from '../plan/meal';
import { itemPayload } from '../plan/mealPayload';
import { dayAt, planDateOf, type PlanDate } from '../plan/planCalendar';
import { changeMeals, weekMeals, type MealChange, type MealPlace } from '../plan/planWeeks';

/** The meals that an offer is computed on and written to, in the amounts that one member eats. */
export interface MealSheet {
  member: Member;
  stream: ReceiptFacts['stream'];
  revision(): number;
  dayAt(date: PlanDate): LocalDay;
  dateOf(day: LocalDay): PlanDate | null;
  meals(date: PlanDate): readonly Meal[];
  isEaten(day: LocalDay, meal: Meal): boolean;
  itemsPayload(place: MealPlace, items: readonly MealItem[]): ReturnType<typeof itemPayload>[];
  change(changes: readonly MealChange[]): RevisionStep;
}

export function personalSheet(member: Member): MealSheet {
  return {
    member,
    stream: 'personal_plan',
    revision: () => member.personalRevision,
    dayAt: (date) => dayAt(member, date),
    dateOf: (day) => planDateOf(member, day),
    meals: ({ weekIndex, dayIndex }) => weekMeals(member, weekIndex)[dayIndex] ?? [],
    isEaten: (day, meal) => isMealConfirmed(member, day, meal.slot),
    itemsPayload: (_, items) => items.map(itemPayload),
    change: (changes) => changeMeals(member, changes),
  };
}

export const mealOn = (sheet: MealSheet, place: MealPlace) => sheet.meals(place)[place.mealIndex];
