/** The day's food log as the editor reads it. */
import { confirmedItemsOf } from '@/lib/nutrition/dayLog';
import { nutritionMacrosForItem } from '@/lib/nutrition/foodTotals';
import { confirmationSlotOf, isInSlot, isPlanDayItem } from '@/lib/nutrition/loggedItems';
import { mealSlotsEquivalent } from '@/lib/nutrition/mealSchedule';
import { firstText, firstTextOrNull, type JsonRecord, readList, readRecord } from '@/lib/read';
import type { AutoPlanDraftItem } from './draftItem';
import { normalizeDraftPer100 } from './draftMacros';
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

export function confirmedSlotsFromLog(dayLog: unknown): ReadonlySet<string> {
  return new Set(confirmedItemsOf(dayLog).map(confirmationSlotOf).filter(Boolean));
}

export function isMealSlotConfirmed(confirmedSlots: ReadonlySet<string>, slot: string): boolean {
  return [...confirmedSlots].some((confirmed) => mealSlotsEquivalent(confirmed, slot));
}

export function confirmedDraftItemsForSlot(
  dayLog: unknown,
  slot: string,
  isWanted: (item: JsonRecord) => boolean = isPlanDayItem,
): AutoPlanDraftItem[] {
  return confirmedItemsOf(dayLog)
    .filter((item) => isWanted(item) && isInSlot(item, slot))
    .map((item, position) => draftFromLogItem(item, slot, position))
    .filter(isEdible);
}

function draftFromLogItem(item: JsonRecord, slot: string, position: number): AutoPlanDraftItem {
  return {
    id: firstText(item.id, `confirmed_${slot}_${position}`),
    food_id: firstTextOrNull(item.food_id),
    variant_id: firstTextOrNull(item.variant_id),
    name: nameOf(item, position),
    grams: gramsOf(item),
    ...nutritionMacrosForItem(item),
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
