/** From the family's week to the hand-off of one of tomorrow's meals, to be rebuilt from what is left at home. */
import { sumMacros } from '../nutrition/macros';
import { canonicalMealSlotsForCount } from '../nutrition/mealSchedule';
import type { Macros } from '../nutrition/per100';
import { firstCalendarDay, firstYmd, todayGetWeek } from '../plan/planDay';
import {
  firstPresent,
  firstText,
  type JsonRecord,
  readList,
  readPath,
  readRecord,
  readRecords,
  readText,
} from '../read';
import { num } from './figures';
import { type HandedMeal, macroTexts, type RemainingDayHint } from './handOff';
import {
  contractMealTitles,
  inventoryRebuildPreviewOf,
  inventoryWarnings,
  NEXT_DAY_ACTION,
  NEXT_DAY_SCOPE,
  nextDayHint,
} from './inventoryRebuild';
import { planMealItems, portionsOfItem } from './mealItems';

/** What the service's event says about tomorrow. */
interface NextDayTarget {
  /**
   * The plan's day, the shadow's day and the action window must all name this same date.
   */
  ymd: string;
  /**
   * A fallback for a plan that does not state its own week index; `familyId` and `weekKey` serve
   * in the same way.
   */
  weekIndex: number;
  /**
   * Compared as it stands with the normalized slots of the plan. If no meal with food has exactly
   * this slot, the first meal with food is taken.
   */
  mealSlot: string;
  familyId: string;
  weekKey: string;
}

/**
 * Listed in the order of the checks, so a day that is both closed and without food is reported as
 * closed.
 */
type NextDayObstacle = 'day_missing' | 'day_closed' | 'no_meals';

// The narrower names come first: "breakfast_or_first" also holds "breakfast".
const SLOT_BY_WORDING: [RegExp, string][] = [
  [/breakfast_or_first/, 'breakfast_or_first_meal'],
  [/first_main|первый при/, 'first_main_meal'],
  [/second_main|второй при/, 'second_main_meal'],
  [/pre_or_post|вокруг тренировки/, 'pre_or_post_workout_meal'],
  [/breakfast|завтрак/, 'breakfast'],
  [/lunch|обед/, 'lunch'],
  [/dinner|ужин/, 'dinner'],
  [/snack|перекус|полдник/, 'snack'],
];

/**
 * A date in the payload goes before the event's own `target_id`, and an event without a slot asks
 * for breakfast.
 */
export function readNextDayTarget(event: unknown): NextDayTarget {
  const { payload, target_id } = readRecord(event);
  const { target_ymd, week_index, meal_slot, family_id, week_key } = readRecord(payload);
  return {
    ymd: firstYmd(target_ymd, target_id),
    weekIndex: num(week_index),
    mealSlot: firstText(meal_slot, 'breakfast'),
    familyId: readText(family_id),
    weekKey: readText(week_key),
  };
}

/**
 * Finds the day, makes sure it is open, reads its meals and picks one. Returns an obstacle's name
 * as plain text instead of throwing, so callers must tell a string from a hand-off before they use
 * the result.
 */
export function nextDayMeal(familyWeek: unknown, target: NextDayTarget): HandedMeal | NextDayObstacle {
  const week = readRecord(familyWeek);
  const day = todayGetWeek(week).find(({ ymd, date }) => firstCalendarDay(ymd, date) === target.ymd);
  if (!day) return 'day_missing';

  const shadow = readRecord(week.remaining_day_plan_shadow);
  const preview = openPreviewOf(shadow, target.ymd);
  if (!preview) return 'day_closed';

  // Positions are given before meals without food are filtered out. Swapping the two steps would
  // rename meals that take their slot from their place in the day.
  const meals = readList(day.meals)
    .map((meal, position) => readMeal(readRecord(meal), position))
    .filter(({ items }) => items.length > 0);
  const chosen = meals.find(({ slot }) => slot === target.mealSlot) ?? meals[0];
  if (!chosen) return 'no_meals';

  const totals = sumMacros(chosen.items.map(statedMacros));
  // Target and sum stand in for each other. With no target and items of 145.4 kcal, both figures
  // come out as 145; with a target of 600 and items that state no energy, `kcal` below takes the
  // 600.
  const targetKcal = chosen.targetKcal || totals.kcal;
  return {
    ymd: target.ymd,
    day: String(num(day.day_index ?? day.index ?? chosen.position)),
    meal_slot: chosen.slot,
    meal_title: chosen.title,
    require_snapshot: '1',
    meal_target_kcal: String(Math.round(targetKcal)),
    day_meals_snapshot: meals.map((meal) => ({
      slot: meal.slot,
      title: meal.title,
      target_kcal: Math.round(meal.targetKcal),
      items: meal.items,
    })),
    remaining_rebalance_contract: null,
    remaining_rebalance_context: applyContextOf(week, target),
    remaining_day_hint: hintOf(shadow, preview, target.ymd),
    ...macroTexts({ ...totals, kcal: totals.kcal || targetKcal }),
    items_snapshot: chosen.items,
  };
}

/** The event may be old by the time it is answered, so the plan itself has to say that the day is open. */
function openPreviewOf(shadow: JsonRecord, ymd: string): JsonRecord | null {
  // The preview belongs to a single day, while the action window belongs to the whole shadow, so
  // both have to be looked up and agree on the date.
  const preview = inventoryRebuildPreviewOf(
    readRecords(shadow.days).find((day) => firstYmd(day.ymd) === ymd),
  );
  const { today_closed, next_day_available, next_day_ymd } = readRecord(
    shadow.inventory_rebuild_action_window,
  );
  // Strict comparison with `true`: a missing flag, a 1 or the text "true" leaves the day closed.
  const isOpen = today_closed === true && next_day_available === true && firstYmd(next_day_ymd) === ymd;
  return isOpen && readText(preview?.day_scope) === NEXT_DAY_SCOPE ? preview : null;
}

function readMeal(meal: JsonRecord, position: number) {
  // The slot is worked out first because it is also the last resort for the title.
  const slot = normalizeMealSlot(meal, position);
  return {
    position,
    slot,
    title: firstText(meal.title, meal.name, slot),
    targetKcal: num(meal.target_kcal ?? meal.kcal_target ?? readPath(meal, 'targets.kcal')),
    items: mealItemsSnapshot(meal),
  };
}

/** Always one of the four meals, or "extra": a meal of unknown wording is named by its position. */
function normalizeMealSlot({ meal_slot, slot, meal_id, id, title }: JsonRecord, position: number): string {
  // Only the first of these texts that is filled in gets tested. A meal with slot "x" and the
  // title "Обед" is therefore named by its position, not by its title.
  const text = firstText(meal_slot, slot, meal_id, id, title).toLowerCase().replaceAll('ё', 'е');
  const named = SLOT_BY_WORDING.find(([wording]) => wording.test(text))?.[1];
  // Position 2 gives the third of the four canonical slots; from position 4 on there is none, and
  // the meal becomes "extra".
  return named ?? canonicalMealSlotsForCount(4)[position] ?? 'extra';
}

/** The plan's own items, all of them and whole, with what the family eats of each. */
function mealItemsSnapshot(meal: JsonRecord): JsonRecord[] {
  return planMealItems(meal).map((item, position) => {
    // Portions stated on the item itself are kept as they are. Only without them are the meal's
    // `member_portions` searched, where members without positive grams drop out.
    const own = readList(item.member_portions);
    const portions = own.length > 0 ? own : memberPortionsForItem(meal, item, position);
    // A negative portion counts as 0, so it cannot reduce what the others eat.
    const sum = portions.reduce<number>(
      (grams, portion) => grams + Math.max(0, num(firstPresent(portion, ['grams', 'amount_g']))),
      0,
    );
    // A total stated on the item goes before the sum of portions. Portions of 80.5 and 120 give
    // 200.5 when no total is stated, and a result of 0 becomes null.
    const total = (...names: string[]) => num(firstPresent(item, names) ?? sum) || null;
    return {
      ...item,
      member_portions: portions,
      group_total_grams: total('group_total_grams', 'family_total_grams', 'total_group_grams'),
      family_total_grams: total('family_total_grams', 'group_total_grams'),
    };
  });
}

function memberPortionsForItem(meal: JsonRecord, item: JsonRecord, position: number) {
  // The same four names in the same order as in `itemGrams`, but read with `num`. The value read
  // here also becomes the `grams` of the returned portion, which the sum above relies on.
  return portionsOfItem(meal, item, position, (portion) =>
    num(firstPresent(portion, ['grams', 'amount_g', 'total_grams', 'amount'])),
  );
}

function statedMacros(item: JsonRecord): Macros {
  // The short spelling counts only where the long one is missing or null, so `kcal: 0` beside
  // `calories: 100` stays 0.
  const { kcal, calories, protein, p, fat, f, carbs, c } = readRecord(item.macros);
  return {
    kcal: num(kcal ?? calories),
    protein: num(protein ?? p),
    fat: num(fat ?? f),
    carbs: num(carbs ?? c),
  };
}

/** `user_id` is the family's head here. The editor acts for whoever is signed in, never for this id. */
function applyContextOf(week: JsonRecord, target: NextDayTarget): HandedMeal['remaining_rebalance_context'] {
  // What the plan says about itself goes before what the event says. Blank texts become null,
  // while the week index is always a number.
  return {
    family_id: firstText(week.family_id, target.familyId) || null,
    user_id: firstText(week.base_user_id, week.viewer_user_id) || null,
    plan_id: readText(week.plan_id) || null,
    week_key: firstText(week.week_start_ymd, target.weekKey) || null,
    week_index: num(week.week_index ?? target.weekIndex),
    planner: 'v2',
    auto_week: 1,
  };
}

function hintOf(shadow: JsonRecord, preview: JsonRecord, ymd: string): RemainingDayHint {
  const contracts = readList(preview.patch_contracts);
  const reasonCodes = readList(preview.reason_codes);
  const mealTitles = contractMealTitles(contracts);
  const decision = readRecord(preview.decision);
  // Call this only with a preview that `openPreviewOf` has let through, since `next_day_unlocked`
  // is set without another check. The single contract repeats the first of the list, or is null
  // when the list is empty, and a missing decision counts as no offer.
  return {
    hint: nextDayHint(mealTitles.join(', '), reasonCodes),
    action: NEXT_DAY_ACTION,
    inventory_rebuild_day: true,
    inventory_rebuild_today: false,
    inventory_rebuild_day_scope: NEXT_DAY_SCOPE,
    inventory_rebuild_contract: contracts[0] ?? null,
    inventory_rebuild_contracts: contracts,
    inventory_rebuild_warnings: inventoryWarnings(preview),
    inventory_rebuild_preview_status: readText(decision.status) || null,
    inventory_rebuild_can_offer: decision.can_offer === true,
    inventory_rebuild_reason_codes: reasonCodes,
    meal_titles: mealTitles,
    purchased_items: readList(preview.purchased_items),
    unpurchased_planned_items: readList(preview.unpurchased_planned_items),
    target_ymd: ymd,
    server_today_ymd: firstYmd(shadow.server_today_ymd) || null,
    next_day_unlocked: true,
    rebuild_recommended: false,
  };
}
