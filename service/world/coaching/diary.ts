/** The day log as a coached member's diary shows it: four meals. */
import type { LocalDay } from '@/lib/localDay';
import { loggedItems, type LogItem, type Slot } from '../foodLog';
import { dayLogRecord } from '../foodLogRecords';
import type { Member } from '../member';
import { slotsFor } from '../plan/menu';
import { planSettingsOf } from '../plan/planSettings';
import { eatenOn } from '../seededDays';

export const DIARY_MEALS = ['breakfast', 'lunch', 'dinner', 'snack'] as const;
type DiaryMeal = (typeof DIARY_MEALS)[number];

const MEAL_OF_SLOT: Record<Slot, DiaryMeal> = {
  first_main_meal: 'breakfast',
  breakfast_or_first_meal: 'breakfast',
  breakfast: 'breakfast',
  lunch: 'lunch',
  second_main_meal: 'dinner',
  dinner: 'dinner',
  pre_or_post_workout_meal: 'snack',
  snack: 'snack',
  other: 'snack',
  extra: 'snack',
};

/** In the member's own schedule of two to five meals. */
export function slotOfMeal(member: Member, meal: DiaryMeal): Slot {
  const settings = planSettingsOf(member.profile);
  return (settings && slotsFor(settings).find((slot) => MEAL_OF_SLOT[slot] === meal)) ?? meal;
}

/** What the member has put into that meal by hand. */
export const ownEntries = (member: Member, day: LocalDay, meal: DiaryMeal) =>
  loggedItems(member, day, 'ration_builder').filter((item) => MEAL_OF_SLOT[item.meal_slot] === meal);

const entryPayload = ({ id, meal_slot: slot, name, grams, macros, confirmed, list_scope }: LogItem) => ({
  id,
  meal: MEAL_OF_SLOT[slot],
  name,
  grams,
  macros,
  confirmed,
  scope: list_scope,
});

/** Days before the world began are told, not logged, so nothing can be added to them. */
export function diaryDay(member: Member, day: LocalDay) {
  const isHistory = day < member.world.firstDay;
  const told = eatenOn(member, day).map((item, at) =>
    entryPayload({
      note: null,
      source: 'history',
      ...item,
      id: `past_${day}_${at}`,
      confirmed: true,
      list_scope: 'plan_day',
    }),
  );
  const logged = loggedItems(member, day).map(entryPayload);
  return {
    day,
    revision: dayLogRecord(member, day).revision,
    can_edit: !isHistory,
    items: isHistory && logged.length === 0 ? told : logged,
  };
}
