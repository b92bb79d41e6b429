/*
 * Offers to remake a day's remaining meals from the food at home, and shapes that offer for the
 * app. `rebuildDay` reuses the offers already staged for the day, or else allots the pantry to the
 * meals and makes one offer from each proposal. `rebuildPreviewPayload` then describes the result:
 * what can be applied, what is swapped and what has no replacement. The offers take effect only
 * when `applyOffers` accepts them.
 */
import { foodById } from '../foods/foods';
import { SLOT_TITLES } from '../plan/meal';
import { dayAt, type PlanDate } from '../plan/planCalendar';
import { dayBalance, macroAudit } from './dayBalance';
import { remainingMeals, type MealSheet } from './mealSheet';
import { makeOffer, mealsAfter, stableId, type Offer } from './offer';
import { patchPayload } from './patchPayload';
import { stagedOffers } from './stagedOffers';
import { allocateStock, pantryOf, proposalsOf, type AllocatedMeal } from './stockAllocation';

interface DayRebuild {
  date: PlanDate;
  previewId: string;
  offers: Offer[];
  allocated: AllocatedMeal[];
}

/** A day's remaining meals from the food at home. Null while there is none. */
export function rebuildDay(sheet: MealSheet, date: PlanDate): DayRebuild | null {
  // Staged offers come before any look at the pantry, so they are returned even if it has since
  // become empty. They carry no allocation, so such a preview has no warnings and an empty `meals`
  // list.
  const staged = stagedOffers(sheet, 'stock').filter(({ day }) => day === dayAt(sheet.calendar, date));
  if (staged[0]?.previewId) return { date, previewId: staged[0].previewId, offers: staged, allocated: [] };

  const pantry = pantryOf(sheet, date.weekIndex);
  // Null means no food at all. Food that leads to no proposal still gives a rebuild, with no
  // offers and the status "nothing_to_apply".
  if (pantry.size === 0) return null;
  const allocated = allocateStock(sheet, pantry, remainingMeals(sheet, date));
  const proposals = proposalsOf(sheet, allocated);
  const balance = dayBalance(sheet, date);
  // The id is made from the day and the proposals, and all offers of this rebuild share it.
  const previewId = stableId('preview_', sheet, [balance.day, proposals]);
  // Audits the day with every proposal in place, not one meal at a time. Each offer therefore
  // holds the same audit, and the payload can take it from the first.
  const audit = macroAudit(balance, mealsAfter(balance.meals, proposals));
  const offers = proposals.map((proposal) => makeOffer(sheet, proposal, { kind: 'stock', previewId, audit }));
  return { date, previewId, offers, allocated };
}

const NO_STAND_IN = 'no_safe_purchased_candidate';

const foodEntry = (foodId: string) => ({ food_id: foodId, name: foodById(foodId).name });

export function rebuildPreviewPayload(
  sheet: MealSheet,
  rebuild: DayRebuild,
  scope: 'today' | 'next_day_after_close',
) {
  const { offers, allocated } = rebuild;
  const swaps = offers.flatMap((offer) => offer.swaps ?? []);
  // Planned foods that are not at home: those swapped out and those with no replacement. If A
  // gives way to B and nothing is found for C, this holds A and C, while `purchased_items` lists
  // B. A food missing from two meals is in here twice and is listed once below, but it keeps a
  // warning for each meal.
  const missing = [
    ...swaps.map(({ oldFoodId }) => oldFoodId),
    ...allocated.flatMap(({ unresolved }) => unresolved.map(({ id }) => id)),
  ];
  const canOffer = offers.length > 0;
  return {
    preview_id: rebuild.previewId,
    ymd: dayAt(sheet.calendar, rebuild.date),
    day_scope: scope,
    decision: { status: canOffer ? 'ready' : 'nothing_to_apply', can_offer: canOffer },
    reason_codes: missing.length === 0 ? ['no_unpurchased_remaining_meal_items'] : [],
    patch_contracts: offers.map((offer) => patchPayload(sheet, offer)),
    day_macro_audit: offers[0]?.audit,
    purchased_items: [...new Set(swaps.map(({ newFoodId }) => newFoodId))].map(foodEntry),
    unpurchased_planned_items: [...new Set(missing)].map(foodEntry),
    // The same twice: the meal editor reads the warnings, the plan tab the meals.
    warnings: allocated.flatMap(({ meal, unresolved }) =>
      unresolved.map((food) => ({
        meal_slot: meal.slot,
        meal_title: SLOT_TITLES[meal.slot],
        food_id: food.id,
        food_name: food.name,
        reason_code: NO_STAND_IN,
      })),
    ),
    meals: allocated.map(({ meal, unresolved }) => ({
      slot: meal.slot,
      title: SLOT_TITLES[meal.slot],
      replacement_candidates: unresolved.map(({ id }) => ({
        status: 'no_purchased_candidate',
        reason_code: NO_STAND_IN,
        from_item: foodEntry(id),
      })),
    })),
  };
}
