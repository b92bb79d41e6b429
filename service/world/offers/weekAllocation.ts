/*
 * Spreads one week's stock over the meals still open and turns the resulting swaps into offers and
 * a preview. The allocation runs once for all days together, then each day is judged against its
 * own macro targets, and days are accepted in date order while the meal limit holds. The payload
 * builder only reshapes that result, so its id, counts and day statuses describe the same
 * allocation.
 */
import { roundTo } from '@/lib/numbers';
import { dayAt, DAY_INDICES, type PlanDate } from '../plan/planCalendar';
import { corridorsOff, dayBalance, macroAudit } from './dayBalance';
import { remainingMeals, type MealSheet } from './mealSheet';
import { makeOffer, mealsAfter, stableId, type Offer } from './offer';
import { allocateStock, pantryOf, proposalsOf, type AllocatedMeal } from './stockAllocation';

/** Swaps may not push a day further than this many corridors off a target. */
const GUARD = 2;

type WeekAllocation = ReturnType<typeof allocateWeek>;

function judgeDay(sheet: MealSheet, date: PlanDate, allocated: AllocatedMeal[]) {
  const balance = dayBalance(sheet, date);
  const proposals = proposalsOf(sheet, allocated);
  const before = macroAudit(balance, balance.meals);
  const audit = macroAudit(balance, mealsAfter(balance.meals, proposals));
  // A day that was off target before the swaps is not blamed for it. A macro 1 corridor off may go
  // to 2 but not beyond; one already 3 off may stay at 3, and only a larger miss blocks.
  const blockers = audit.outside_corridor_keys
    .filter((key) => corridorsOff(audit, key) > Math.max(GUARD, corridorsOff(before, key)))
    .map((key) => ({
      ymd: balance.day,
      macro: key,
      direction: audit.gap_after[key] > 0 ? 'excess' : 'deficit',
      absolute_gap: Math.abs(audit.gap_after[key]),
      actual: roundTo(audit.targets[key] + audit.gap_after[key], 2),
      target: audit.targets[key],
    }));
  const unresolved = [...new Set(allocated.flatMap((meal) => meal.unresolved.map(({ id }) => id)))];
  return { day: balance.day, proposals, audit, blockers, unresolved };
}

/** The food at home spread over what is left of a week, in at most that many meals. A day is safe whole or not at all. */
export function allocateWeek(sheet: MealSheet, weekIndex: number, mostMeals: number) {
  const today = sheet.member.world.clock.today();
  const dates = DAY_INDICES.map((dayIndex) => ({ weekIndex, dayIndex })).filter(
    (date) => dayAt(sheet.calendar, date) >= today,
  );
  const pantry = pantryOf(sheet, weekIndex);
  const remaining = dates.flatMap((date) => remainingMeals(sheet, date));
  // One call for all days, since planned food is reserved for every meal before anything stands
  // in. Separate calls with this pantry would hand out the same grams twice.
  const allocated = allocateStock(sheet, pantry, remaining);
  const judged = dates.map((date) =>
    judgeDay(
      sheet,
      date,
      allocated.filter(({ place }) => place.dayIndex === date.dayIndex),
    ),
  );
  const previewId = stableId('preview_', sheet, [
    weekIndex,
    [...pantry],
    judged.map(({ proposals }) => proposals),
  ]);

  const offers: Offer[] = [];
  const days = judged.map((day) => {
    const { proposals, audit, blockers } = day;
    // offers grows while the days are mapped, so date order decides who gets the room. With a
    // limit of 5 and days of 3, 3 and 2 proposals, the first is taken, the second would make 6 and
    // is skipped, and the third fits.
    const isTaken = blockers.length === 0 && offers.length + proposals.length <= mostMeals;
    if (isTaken)
      offers.push(...proposals.map((one) => makeOffer(sheet, one, { kind: 'stock', previewId, audit })));
    return { ...day, changedCount: isTaken ? proposals.length : 0 };
  });
  const closedCount = dates.flatMap((date) => sheet.meals(date)).length - remaining.length;
  return { previewId, offers, days, closedCount };
}

/**
 * The order of the checks matters: a blocked day may have unresolved food too. A day skipped for
 * the meal limit has changedCount 0 with proposals left, so it reads as partial, not unchanged.
 */
function coverageOf({ blockers, proposals, changedCount, unresolved }: WeekAllocation['days'][number]) {
  if (blockers.length > 0) return 'blocked';
  if (unresolved.length > 0 || changedCount < proposals.length) return 'partial';
  return changedCount > 0 ? 'covered' : 'unchanged';
}

export function weekPreviewPayload(
  sheet: MealSheet,
  { previewId, offers, days, closedCount }: WeekAllocation,
) {
  const changed = days.filter(({ changedCount }) => changedCount > 0);
  const blockedCount = days.filter(({ blockers }) => blockers.length > 0).length;
  // Counts proposals of blocked and skipped days too, which is how partial_apply notices that
  // something was left out.
  const proposedCount = days.flatMap(({ proposals }) => proposals).length;
  return {
    ok: true,
    preview_id: previewId,
    can_apply: offers.length > 0,
    partial_apply: offers.length > 0 && offers.length < proposedCount,
    base_revision: sheet.revision(),
    // With nothing to apply, the app tells "all is unsafe" from "nothing to do" by this count.
    ready_patch_contracts_count: offers.length || proposedCount,
    confirmed_slots_count: closedCount,
    allocation_window: changed[0] && {
      changed_days_count: changed.length,
      from_ymd: changed[0].day,
      through_ymd: changed.at(-1)?.day,
    },
    day_coverage: days.map((day) => ({
      ymd: day.day,
      status: coverageOf(day),
      changed_meals_count: day.changedCount,
      unresolved_food_ids: day.unresolved,
    })),
    blocked_days_count: blockedCount,
    macro_blockers: days.flatMap(({ blockers }) => blockers),
  };
}
