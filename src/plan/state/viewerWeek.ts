/** One member's days out of the family's week: their own portions, and their own training. */
import { familyWeekDays } from '@/lib/plan/planDay';
import { firstText, readList, readRecord, readRecords, readText, type JsonRecord } from '@/lib/read';
import { mealSlotForMeal, normalizeWeekMealOrder } from '../mealOrder';
import type { DayRow } from './planTabState';

/**
 * Cuts a timestamp down to its day. Without a date it gives '', which baseDayOf must not treat as
 * a match.
 */
const dateOf = (day: DayRow) => firstText(day.ymd, day.date, day.day_ymd).slice(0, 10);
/**
 * An index that is not a number becomes NaN, which equals nothing, so such a day is never matched
 * by index.
 */
const indexOf = (day: DayRow, position: number) => Number(day.day_index ?? day.day ?? position);
/**
 * An empty list counts as found: a portion with no items means no food, not the shared meal.
 */
const firstList = (...values: unknown[]) => readList(values.find(Array.isArray));

/** Null when the week has no days or the viewer is not known. */
export function buildViewerWeekFromFamilyWeekPlan(
  familyWeek: unknown,
  baseWeek: unknown,
  viewerId: string,
): DayRow[] | null {
  const familyDays = normalizeWeekMealOrder(familyWeekDays(familyWeek));
  if (familyDays.length === 0 || !viewerId) return null;

  // Both weeks go through the same ordering, since meals without a common slot are paired by their
  // place in the day.
  const baseDays = normalizeWeekMealOrder(baseWeek);
  return familyDays.map((familyDay, position) => {
    const baseDay = baseDayOf(familyDay, position, baseDays);
    // Family fields win over the member's own, except for workout and training, where the family's
    // is used only if the member's is null or missing.
    return {
      ...baseDay,
      ...familyDay,
      meals: viewerMeals(familyDay, baseDay, Number(familyDay.day_index ?? position) || 0, viewerId),
      workout: baseDay.workout ?? familyDay.workout,
      training: baseDay.training ?? familyDay.training,
      ymd: familyDay.ymd || baseDay.ymd,
    };
  });
}

/** By date before index: the member's own week need not begin on the same day as the family's. */
function baseDayOf(familyDay: DayRow, position: number, baseDays: DayRow[]): DayRow {
  const date = dateOf(familyDay);
  // Each step is tried only when the one before finds nothing, and the empty day at the end lets
  // the caller read fields without a check.
  return (
    baseDays.find((day) => date !== '' && dateOf(day) === date) ??
    baseDays.find((day, place) => indexOf(day, place) === indexOf(familyDay, position)) ??
    baseDays[position] ??
    {}
  );
}

/**
 * Pairs each family meal with at most one of the member's own, by slot first and then by place.
 * The own meal fills in fields that the family meal lacks, such as a note; its food is never used.
 */
function viewerMeals(familyDay: DayRow, baseDay: DayRow, dayIndex: number, viewerId: string): JsonRecord[] {
  // A map keeps the original indexes after deletions, so a place still means the same meal later
  // in the loop.
  const unpaired = new Map(readRecords(baseDay.meals).entries());

  return readRecords(familyDay.meals).map((meal, mealIndex) => {
    const slot = mealSlotForMeal(meal, mealIndex);
    const baseIndex =
      [...unpaired].find(([index, base]) => mealSlotForMeal(base, index) === slot)?.[0] ?? mealIndex;
    // The meal at this place may already be paired. With own breakfast and lunch, a family lunch
    // takes index 1, and a dinner at index 1 then gets nothing.
    const baseMeal = unpaired.get(baseIndex) ?? {};
    unpaired.delete(baseIndex);

    const portion = readRecords(meal.member_portions).find(({ user_id }) => readText(user_id) === viewerId);
    const place = {
      day_index: dayIndex,
      meal_index: mealIndex,
      meal_title: firstText(meal.title, meal.name, baseMeal.title, `Приём ${mealIndex + 1}`),
      user_id: viewerId,
      portion_user_id: viewerId,
    };
    // The place fields are spread last, so they replace any day or meal index the item brought
    // along.
    const items = firstList(portion?.items, meal.items_full, meal.items).map((item, index) => ({
      ...portionItem(readRecord(item), index),
      ...place,
    }));
    // base_items is set even when the family meal has none; otherwise the spread of baseMeal would
    // let the member's own food through. items and items_full are one and the same array.
    return {
      ...baseMeal,
      ...meal,
      title: meal.title || baseMeal.title,
      name: meal.name || baseMeal.name,
      items,
      items_full: items,
      member_portions: readList(meal.member_portions),
      base_items: meal.base_items,
      family_base_items: readList(meal.base_items),
      family_personal_structure_only: meal.family_personal_structure_only === true,
    };
  });
}

function portionItem(item: JsonRecord, index: number): JsonRecord {
  const foodId = firstText(item.food_id, item.id, item.item_id);
  const isRestricted = isRestrictionReplacement(item);
  // One id is written to all three fields, so { id: 'rice' } also gets food_id and item_id 'rice'.
  // Without any id the fields stay as they came.
  return {
    ...item,
    ...(foodId && { id: foodId, food_id: foodId, item_id: foodId }),
    source: 'my_family_week_plan_member_portions',
    replacement_scope: isRestricted ? 'my_family_restriction' : readText(item.replacement_scope),
    replacement_reason:
      readText(item.replacement_reason) || (isRestricted ? 'family_member_restriction' : ''),
    can_replace_today_by_viewer: true,
    can_replace_week_by_viewer: false,
    family_member_portion_item: true,
    family_item_index: index,
  };
}

/** Food that this member gets in place of something they must not eat. */
function isRestrictionReplacement(item: JsonRecord): boolean {
  return (
    Boolean(item.replaced_from_food_id) ||
    readText(item.replacement_id).startsWith('fmr_') ||
    item.replacement_reason === 'family_member_restriction' ||
    item.replacement_scope === 'my_family_restriction'
  );
}
