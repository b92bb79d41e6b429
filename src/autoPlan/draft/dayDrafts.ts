/** All meals of a day as drafts: from the hand-off, from a personal plan, from a family's week. */
import { firstPositiveNumber, num } from '@/lib/autoPlan/figures';
import { normalizeMealSlot, parseJsonArrayParam, readSlotParam } from '@/lib/autoPlan/routeValues';
import {
  canonicalMealScheduleForPresentSlots,
  FOUR_MEAL_SCHEDULE,
  type MealScheduleEntry,
} from '@/lib/nutrition/mealSchedule';
import { hasAnyNutritionItemsMacroValue, nutritionItemsForMeal } from '@/lib/nutrition/per100';
import { familyWeekDays, firstCalendarDay, firstYmd, planDayMeals, todayGetWeek } from '@/lib/plan/planDay';
import {
  firstText,
  firstTextOrNull,
  type JsonRecord,
  readList,
  readPath,
  readRecord,
  readRecords,
  readText,
} from '@/lib/read';
import type { DraftItems, DraftsBySlot } from './draftItem';
import { gramsOf } from './itemFields';
import { readMealItems } from './snapshotItems';

/**
 * Two items are the same food when they share a value in these fields, even if it stands under
 * different names.
 */
const IDENTITY_FIELDS = ['food_id', 'foodId', 'id', 'item_id', 'variant_id', 'name', 'title'];

/** A slot without items, or without a target in kcal, has no entry. */
interface DayDrafts {
  draftBySlot: DraftsBySlot;
  targetBySlot: ReadonlyMap<string, number>;
}

export interface DayMeals extends DayDrafts {
  /**
   * Built from the meals' slots, so it also lists meals that have no entry in draftBySlot.
   */
  mealSchedule: MealScheduleEntry[];
  /**
   * True as soon as a meal was handed over, even if its slot could not be read; false for text
   * that does not parse.
   */
  hasPayload: boolean;
}

export function parseDayMealsSnapshot(param: unknown): DayMeals {
  const meals = parseJsonArrayParam(param)
    .map(readRecord)
    .map((meal) => ({
      slot: readSlotParam(firstText(meal.slot, meal.meal_slot)),
      items: meal.items,
      target: meal.target_kcal ?? meal.meal_target_kcal ?? readPath(meal, 'targets.kcal'),
    }));
  return {
    ...dayDraftsOf(meals.filter(({ slot }) => slot)),
    mealSchedule: canonicalMealScheduleForPresentSlots(meals.map(({ slot }) => slot)),
    hasPayload: meals.length > 0,
  };
}

/** An empty meal has an empty list. One whose items have come without their nutrition is left out. */
export function personalDayDraftSnapshot(plan: unknown, ymd: string): DraftsBySlot {
  // A row may carry its day under one of three names and with a time attached, so both sides are
  // cut to the calendar day.
  const day = todayGetWeek(plan).find(
    (row) => firstCalendarDay(row.ymd, row.date, row.day_ymd) === firstYmd(ymd),
  );
  const drafts = new Map<string, DraftItems>();
  for (const { slot, meal } of mealsWithSlots(day)) {
    const items = readMealItems(slot, nutritionItemsForMeal(meal));
    // A stated 0 ends the search, as `??` only passes over null and undefined.
    const hasEnergy = num(readPath(meal, 'totals.kcal') ?? meal.total_kcal ?? meal.kcal) > 0;
    // Such a meal would otherwise show real food with zero calories. Without stated energy, zeros
    // contradict nothing and the meal stays.
    const isNutritionless = hasEnergy && items.length > 0 && !hasAnyNutritionItemsMacroValue(items);
    if (!isNutritionless) drafts.set(slot, items);
  }
  return drafts;
}

/**
 * Only the row's date is normalized, so `ymd` must already be a plain YYYY-MM-DD.
 */
export function findFamilyDay(familyWeek: unknown, ymd: string): JsonRecord | undefined {
  return familyWeekDays(familyWeek).find((day) => firstYmd(day.ymd) === ymd);
}

/** The viewer's own portions, each with what the whole family eats of that food. */
export function familyDayDraftSnapshot(familyWeek: unknown, ymd: string, viewerId: string): DayDrafts {
  const meals = mealsWithSlots(findFamilyDay(familyWeek, ymd)).map(({ slot, meal }) => {
    const portions = readRecords(meal.member_portions);
    const own = portions.find((portion) => firstText(portion.user_id, portion.portion_user_id) === viewerId);
    // The first real array wins, even an empty one: a viewer whose portion lists nothing gets no
    // items, not the family's.
    const items = readList([own?.items, meal.items_full, meal.items].find(Array.isArray))
      .map(readRecord)
      .map((item, position) =>
        firstPositiveNumber(item.group_total_grams)
          ? item
          : { ...item, ...familyGroupSnapshotForItem(portions, item, position) },
      );
    // A target of the meal goes before the member's own, which is read only when the meal has
    // none.
    const mealTarget = meal.target_kcal ?? meal.kcal_target ?? readPath(meal, 'targets.kcal');
    return { slot, items, target: mealTarget ?? own?.member_meal_target_kcal ?? own?.member_meal_kcal };
  });
  return dayDraftsOf(meals);
}

/**
 * Finds in each portion the share of this one food and adds the shares up. `position` is the
 * item's index in its own list and serves as a first guess for the others'.
 */
export function familyGroupSnapshotForItem(portions: readonly unknown[], item: JsonRecord, position: number) {
  const identity = identityOf(item);
  const isOfItem = (other: unknown) =>
    identityOf(readRecord(other)).some((value) => identity.includes(value));
  const shares = portions
    .map((portion) => {
      const items = readList(readRecord(portion).items);
      // The same position is tried first, so a food listed twice in a meal is paired with its
      // counterpart rather than with the first occurrence. A portion without the food yields 0 g
      // and is filtered out below.
      const share = readRecord([items[position], ...items].find(isOfItem));
      return {
        food_id: firstTextOrNull(share.food_id, share.foodId, share.id),
        item_id: firstTextOrNull(share.item_id, share.id, share.food_id),
        name: firstTextOrNull(share.name, share.title),
        grams: gramsOf(share, 'total_grams', 'amount'),
        raw_equivalent: share.raw_equivalent || item.raw_equivalent || null,
      };
    })
    .filter(({ grams }) => grams > 0);
  // Shares of 200 g and 120 g give a total of 320 and a count of 2. With no share the total is
  // null and the count 0.
  return {
    group_total_grams: shares.reduce((sum, { grams }) => sum + grams, 0) || null,
    group_members_count: shares.length,
    member_portions: shares,
  };
}

function identityOf(item: JsonRecord): string[] {
  // Blanks must go: two items that both lack a field would otherwise match on the empty text.
  return IDENTITY_FIELDS.map((field) => readText(item[field]).toLowerCase()).filter(Boolean);
}

function mealsWithSlots(day: unknown) {
  return planDayMeals(day)
    .map(readRecord)
    .map((meal, position) => {
      // Without a slot or title the meal takes the slot at its index in the four-meal schedule.
      // The index is that of the full list, since meals without a slot are filtered out only
      // afterwards; from the fifth on there is no such fallback.
      const wording = firstText(meal.meal_slot, meal.slot, meal.title, FOUR_MEAL_SCHEDULE[position]?.slot);
      return { slot: normalizeMealSlot(wording), meal };
    })
    .filter(({ slot }) => slot);
}

function dayDraftsOf(meals: { slot: string; items: unknown; target: unknown }[]): DayDrafts {
  const draftBySlot = new Map<string, DraftItems>();
  const targetBySlot = new Map<string, number>();
  // When two meals share a slot, the later one replaces the items and the target separately, and
  // only where it has some, so an empty meal does not erase an earlier one.
  for (const { slot, items, target } of meals) {
    const drafts = readMealItems(slot, items);
    if (drafts.length > 0) draftBySlot.set(slot, drafts);
    if (num(target) > 0) targetBySlot.set(slot, num(target));
  }
  return { draftBySlot, targetBySlot };
}
