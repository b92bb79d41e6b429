/** The tip that the service picks for the day's figures, and the hint that stands in for whatever it lacks. */
import { type Href, router } from 'expo-router';
import { errorFields, log } from '@/lib/log';
import { nutrientTotalForItems, type OptionalNutrient } from '@/lib/nutrition/per100';
import { getNutritionGoalStr } from '@/lib/nutrition/targets';
import { normalizedAvoidFoods } from '@/lib/plan/planQuery';
import { readRecord, readText } from '@/lib/read';
import { whileCurrent } from '@/lib/watchedStore';
import { buildRationSalesHint } from '../advice/salesHint';
import type { SupplyQuotaState } from '../advice/supplyQuotas';
import { getNextNutritionTip, sendNutritionTipEvent } from '../advice/tipsClient';
import { fmt, gramsOf, macroForItem, nutrientForTipItem } from '../values/foodValues';
import { nutritionTipMealSlot } from '../values/mealSlots';
import type { RationDay, RationState, RationStore } from './rationState';

/**
 * `tipContext` tests the open slot against this list, so a slot under any other name is sent as no
 * candidate for the day's first tip.
 */
const FIRST_MEALS = ['breakfast', 'breakfast_or_first_meal', 'first_main_meal'];
const FOOD_WORDS = ['name', 'food_id', 'note', 'source', 'program_id', 'item_id'];

/**
 * Runs without a request, which lets `followTip` fall back on it at once. The seed joins the date,
 * the number of confirmed items and the kcal, so it stays the same until one of those changes.
 */
export function hintFor(ymd: string, day: RationDay, profile: object, activeQuotas: SupplyQuotaState | null) {
  const { confirmedItems, totals, targets, remaining, over } = day;
  const words = confirmedItems.flatMap((item) => FOOD_WORDS.map((field) => readText(item[field])));
  return buildRationSalesHint({
    // The hint reads this list, while the member's switches and allergies are elsewhere in the profile.
    profile: { ...profile, avoid_foods: normalizedAvoidFoods(profile) },
    totals,
    targets,
    remaining,
    over,
    activeQuotas,
    usedFoodText: words.filter(Boolean).join(' ').toLowerCase(),
    seed: [ymd, confirmedItems.length, fmt(totals.kcal)].join(':'),
  });
}

/**
 * The id is made of the figures themselves, so the same day, slot and food yield the same id. Two
 * eaten foods of 255 kcal in all give
 * `rb:<ymd>:2:255:17:9:26:breakfast:sugar_unknown:fiber_unknown`. `followTip` builds it again from
 * the state at the press.
 */
function tipSubject({ ymd, meal, day: { confirmedItems, totals } }: RationState) {
  function eaten(key: OptionalNutrient, unknown: string) {
    const { total, known } = nutrientTotalForItems(confirmedItems, key);
    // An unknown total goes out as a word, since a 0 would claim that the food holds no sugar or
    // fibre.
    return known ? fmt(total) : unknown;
  }
  const figures = [confirmedItems.length, totals.kcal, totals.protein, totals.fat, totals.carbs].map(fmt);
  const id = [
    'rb',
    ymd,
    ...figures,
    meal.slot,
    eaten('sugar_g', 'sugar_unknown'),
    eaten('fiber_g', 'fiber_unknown'),
  ];
  return { request_id: id.join(':'), ymd };
}

/**
 * This is both the body of the request and, as JSON, the key that the watch below compares. A
 * value that differs at each call, such as the current time, would ask for a new tip after each
 * change of state.
 */
function tipContext({
  profile,
  quotas,
  meal,
  day: { confirmedItems, totals, targets, remaining, over },
}: RationState) {
  const { goals, strategy } = readRecord(profile);
  return {
    goal: getNutritionGoalStr(profile) || readText(goals),
    strategy: readText(strategy),
    totals,
    targets,
    remaining,
    over,
    active_meal_slot: nutritionTipMealSlot(meal.slot),
    tip_placement: 'manual_ration_meal_tab',
    first_tip_of_day_candidate: FIRST_MEALS.includes(meal.slot),
    active_quotas: {
      protein_active: !!quotas?.proteinActive,
      carb_active: !!quotas?.carbActive,
      mass_active: !!quotas?.massActive,
      creatine_active: !!quotas?.creatineActive,
    },
    items: confirmedItems.map((item) => ({
      id: item.id ?? null,
      food_id: item.food_id ?? null,
      name: readText(item.name),
      grams: gramsOf(item),
      meal_slot: item.meal_slot ?? null,
      ...macroForItem(item),
      fiber_g: nutrientForTipItem(item, 'fiber_g'),
      sugar_g: nutrientForTipItem(item, 'sugar_g'),
    })),
  };
}

export function createCoachTip(store: RationStore, openAdd: (slot: string) => void) {
  async function loadTip(state: RationState, isCurrent: () => boolean) {
    store.set({ tipLoading: true });
    const tip = await getNextNutritionTip(tipSubject(state), tipContext(state)).catch((error: unknown) => {
      log.warn('NUTRITION_COACH_TIP_LOAD_FAILED', errorFields(error));
      return null;
    });
    // An answer that is no longer current touches neither field, so it can't replace a newer tip
    // or end the loading mark of a newer request. A failed load arrives here as null and clears
    // the tip.
    if (isCurrent()) store.set({ tip, tipLoading: false });
  }

  // By content: a day that was read again and is the same needs no new tip. Nor does an amount not yet saved.
  if (!store.get().coached) {
    // Whether tips are loaded is settled once, when the builder is created: a coached context that
    // is set later neither adds nor removes this watch.
    store.watch(
      (state) => (state.newPortion ? [] : [state.meal.slot, JSON.stringify(tipContext(state))]),
      (state) => (state.newPortion ? undefined : whileCurrent((isCurrent) => loadTip(state, isCurrent))),
    );
  }

  // Opens the first meal without food, or the last meal when all have some. With breakfast filled
  // and lunch empty it is lunch; a day without meals falls back to breakfast.
  function openFoodLogFromTip({ meals }: RationDay) {
    openAdd((meals.find(({ items }) => items.length === 0) ?? meals.at(-1))?.slot ?? 'breakfast');
  }

  function followTip() {
    const state = store.get();
    const { tip, ymd, day, profile, quotas } = state;
    if (tip?.id) {
      // Not awaited: the press leads on at once, and a failed event is merely logged.
      sendNutritionTipEvent(tipSubject(state), tip.id).catch((error: unknown) =>
        log.warn('NUTRITION_COACH_TIP_CLICK_EVENT_FAILED', errorFields(error)),
      );
    }
    // Comes before the route, so a tip that has both opens the form and goes to no page.
    if (tip?.opensFoodLog) return openFoodLogFromTip(day);
    const route = tip?.route || hintFor(ymd, day, profile, quotas).route;
    // Tips name a product's page by a word that the app has no route for.
    if (route) router.push(route.replace('/digital/', '/item/') as Href);
  }

  return { followTip };
}
