/** The day's food log as the editor reads it. */
import {
  confirmationSlotOf,
  confirmedNutritionItems,
  isInSlot,
  isPlanDayItem,
} from '@/lib/nutrition/loggedItems';
import { hasMacros, sumMacros } from '@/lib/nutrition/macros';
import { mealSlotsEquivalent } from '@/lib/nutrition/mealSchedule';
import type { Macros } from '@/lib/nutrition/per100';
import { firstText, firstTextOrNull, type JsonRecord, readList, readRecord } from '@/lib/read';
import type { AutoPlanDraftItem } from './draftItem';
import { macrosAt, normalizeDraftPer100, readMacros } from './draftMacros';
import {
  foodStateOf,
  gramsOf,
  groupCountOf,
  groupFields,
  groupTotalOf,
  isEdible,
  nameOf,
  weighingOf,
} from './itemFields';

export function logItemMacros(item: JsonRecord): Macros {
  const stated = readMacros(item.macros);
  // Stated macros are taken as a whole or not at all: once some are stated, the missing ones stay
  // 0 and are not filled in from the weight.
  return hasMacros(stated) ? stated : macrosAt(readMacros(item.per100 || item.per_100), gramsOf(item));
}

/**
 * Slots are kept as the log words them, so look them up with isMealSlotConfirmed and not with
 * `has`. Items that yield no slot are dropped.
 */
export function confirmedSlotsFromLog(dayLog: unknown): ReadonlySet<string> {
  return new Set(confirmedNutritionItems(dayLog).map(confirmationSlotOf).filter(Boolean));
}

/**
 * Goes through the whole set because two different slot names can stand for the same meal.
 */
export function isMealSlotConfirmed(confirmedSlots: ReadonlySet<string>, slot: string): boolean {
  return [...confirmedSlots].some((confirmed) => mealSlotsEquivalent(confirmed, slot));
}

/**
 * Takes neither isWanted nor isEdible into account, so the sum can exceed that of the items shown
 * per slot.
 */
export function confirmedTotalsFromLog(dayLog: unknown): Macros {
  return sumMacros(confirmedNutritionItems(dayLog).map(logItemMacros));
}

/**
 * By default only items of the day's plan are taken; pass another isWanted to read a different
 * part of the log.
 */
export function confirmedDraftItemsForSlot(
  dayLog: unknown,
  slot: string,
  isWanted: (item: JsonRecord) => boolean = isPlanDayItem,
): AutoPlanDraftItem[] {
  // Positions are given after the slot filter but before inedible items go, so a fallback id may
  // skip a number.
  return confirmedNutritionItems(dayLog)
    .filter((item) => isWanted(item) && isInSlot(item, slot))
    .map((item, position) => draftFromLogItem(item, slot, position))
    .filter(isEdible);
}

function draftFromLogItem(item: JsonRecord, slot: string, position: number): AutoPlanDraftItem {
  // What is logged is the starting point of an edit, hence 'planned', which hasChanges does not
  // count. The log item's own `state` can only end up in food_state, through foodStateOf.
  return {
    id: firstText(item.id, `confirmed_${slot}_${position}`),
    food_id: firstTextOrNull(item.food_id),
    variant_id: firstTextOrNull(item.variant_id),
    name: nameOf(item, position),
    grams: gramsOf(item),
    ...logItemMacros(item),
    per100: normalizeDraftPer100(item.per100 || item.per_100),
    state: 'planned',
    food_method: firstTextOrNull(item.method, readRecord(item.raw_equivalent).method),
    food_state: foodStateOf(item),
    ...weighingOf(item),
    ...groupFields(groupTotalOf(item), groupCountOf(item)),
    member_portions: readList(item.member_portions),
    source: firstText(item.source, 'plan_day_confirmed'),
    note: firstTextOrNull(item.note),
  };
}
