import { z } from 'zod';
import type { LocalDay } from '@/lib/localDay';
import type { Macros, Per100 } from './foods/food';
import { memberPart, type Member } from './member';

export const slotSchema = z.enum([
  'first_main_meal',
  'second_main_meal',
  'breakfast_or_first_meal',
  'breakfast',
  'lunch',
  'pre_or_post_workout_meal',
  'snack',
  'dinner',
  'other',
  'extra',
]);
export const listScopeSchema = z.enum(['plan_day', 'ration_builder']);

export type Slot = z.output<typeof slotSchema>;
export type ListScope = z.output<typeof listScopeSchema>;

/** Further fields that the app sent with an item (variant, method, raw equivalent …) ride along. */
export interface LogItem {
  id: string;
  food_id: string | null;
  name: string;
  grams: number;
  per100: Per100;
  macros: Macros;
  meal_slot: Slot;
  list_scope: ListScope;
  source: string;
  note: string | null;
  confirmed: boolean;
  consumption_status?: 'confirmed';
  confirmation_meal_slot?: Slot;
}

interface DayLog {
  items: LogItem[];
  /** Stays true when the meal is taken back: the evening card does not close again. */
  lastMealWasConfirmed: boolean;
}

const MEAL_OF_SLOT: Partial<Record<Slot, Slot>> = {
  first_main_meal: 'breakfast',
  breakfast_or_first_meal: 'breakfast',
  second_main_meal: 'dinner',
};

/** Schedules of two to five meals name the first and the last meal of the day differently. */
export const isSameMeal = (a: Slot, b: Slot) => (MEAL_OF_SLOT[a] ?? a) === (MEAL_OF_SLOT[b] ?? b);

export const dayLogsOf = memberPart('foodLog', () => new Map<LocalDay, DayLog>());

export function dayLogOf(member: Member, day: LocalDay): DayLog {
  const log = dayLogsOf(member).get(day) ?? { items: [], lastMealWasConfirmed: false };
  dayLogsOf(member).set(day, log);
  return log;
}

/** Of one list, or of both. */
export function loggedItems(member: Member, day: LocalDay, list?: ListScope): LogItem[] {
  const items = dayLogsOf(member).get(day)?.items ?? [];
  return items.filter((item) => !list || item.list_scope === list);
}

export function isMealConfirmed(member: Member, day: LocalDay, slot: Slot, list?: ListScope): boolean {
  return loggedItems(member, day, list).some((item) => item.confirmed && isSameMeal(item.meal_slot, slot));
}
