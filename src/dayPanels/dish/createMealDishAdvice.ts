/*
 * Asks the service which dish a meal's foods could become, and keeps the answers by advice key. A
 * question gathers the foods, the memory of cooked batches and what is available, and its record
 * goes from loading to an answer or an error. A subscription to the tab compares the open day's
 * foods with the signature in each record and asks again when they differ. A record goes away when
 * it is dismissed or when a dish is built into the meal.
 */
import { router } from 'expo-router';
import type { RecipeDetailRouteParams } from '@/kitchen/detail/detailAddress';
import { suggestDishForMeal } from '@/kitchen/recipes/recipesClient';
import { refusalText } from '@/lib/failureText';
import { errorFields, log } from '@/lib/log';
import { firstYmd, planDayYmd } from '@/lib/plan/planDay';
import { firstText, type JsonRecord, readLenientNumber, readText } from '@/lib/read';
import { mealItemsSnapshot } from '@/plan/food/mealItemsSnapshot';
import { findRow, isNextWeekRow } from '@/plan/state/weekRows';
import { alerts } from '@/platform/alerts';
import { planDayLogOf } from '../day/createDayOptions';
import { type PanelMeal, panelMealsOf } from '../day/dayPanel';
import type { DishCandidate, MealDishAdvice, MealWithItems, PanelsPlanTab } from '../planTab';
import { createCookedBatchMemory } from './cookedBatchMemory';
import { dishAvailabilityContextForMeal, mealItemsSignature } from './dishQuestion';
import { dishTitleOf } from './readDishAdvice';

type DishQuestion = MealWithItems & { adviceKey: string };

/**
 * An emptied meal is not asked about again: the question would only end in the alert that there is
 * nothing to cook from.
 */
const NO_FOODS = mealItemsSignature([]);

/**
 * The candidate travels along as JSON text, since route parameters are strings.
 */
export function openRecipeFromDishCandidate(candidate: DishCandidate) {
  const params = {
    recipe_id: readText(candidate.recipe_id),
    user_recipe_id: readText(candidate.user_recipe_id),
    title: dishTitleOf(candidate),
    source: 'meal_to_dish_advisor',
    candidate_json: JSON.stringify(candidate),
  } satisfies RecipeDetailRouteParams & { source: string };
  router.push({ pathname: '/plan/recipe-detail', params });
}

/** What the service has said of each meal's foods. `shoppingList` gives the week's list as far as it is known. */
export function createMealDishAdvice(tab: PanelsPlanTab, shoppingList: () => unknown) {
  const state = tab.createState<{ byKey: Readonly<Record<string, MealDishAdvice>> }>({ byKey: {} });
  const loadCookedBatchMemoryShadow = createCookedBatchMemory(tab);
  const adviceOf = (key: string): MealDishAdvice | undefined => state.get().byKey[key];
  // Reads the map at the moment of writing, so answers that other meals received in the meantime
  // are kept.
  const put = (key: string, advice: MealDishAdvice) =>
    state.patch({ byKey: { ...state.get().byKey, [key]: advice } });

  async function suggestDishForPlanMeal({ adviceKey, items, meal, ...question }: DishQuestion) {
    const held = adviceOf(adviceKey);
    // One question at a time for a meal; a second one is ignored, while other meals can be asked
    // about alongside.
    if (held?.loading) return;
    const isSameAccount = tab.holdAccount();
    const userId = tab.get().activeUserIdForNutrition;
    const foods = mealItemsSnapshot(items, meal);
    if (foods.length === 0) return alerts.show('Пока нечего собрать', 'В этом приёме пищи нет продуктов.');

    // The earlier advice is carried over. A failure adds only its error text and so keeps that
    // advice, while a successful answer replaces it, with null if the answer has no fields.
    const asked = { error: null, signature: mealItemsSignature(items), advice: held?.advice ?? null };
    // The signature goes in now: the refresh below watches this record, and would ask without end.
    put(adviceKey, { ...asked, loading: true });
    // The memory is an optional extra: if it can't be loaded, the question is still asked, with
    // null in its place.
    const cooked_batch_memory_shadow = await loadCookedBatchMemoryShadow().catch((error: unknown) => {
      log.debug('PLAN_COOKED_BATCH_MEMORY_LAZY_FAILED', errorFields(error));
      return null;
    });
    if (!isSameAccount()) return;

    const request = {
      meal_type: firstText(question.mealSlot, question.mealTitle) || null,
      day_index: readLenientNumber(question.day.day_index),
      items: foods,
      cooked_batch_memory_shadow,
      availability_context: dishAvailabilityContextForMeal(foods, shoppingList(), tab.get().apiPlan),
    };
    // Both outcomes become a partial record, so the single `put` below ends the loading whether
    // the service has answered or refused.
    const answer = await suggestDishForMeal(request, { userId }).then(
      (advice) => ({ advice: Object.keys(advice).length > 0 ? advice : null }),
      (error: unknown) => ({ error: refusalText(error, 'Попробуй ещё раз.') }),
    );
    // A dish built into the meal meanwhile has taken the question away.
    if (isSameAccount() && adviceOf(adviceKey)) put(adviceKey, { ...asked, ...answer, loading: false });
  }

  // When none of the keys is held the state is not touched, so those who watch it are not woken
  // for nothing.
  function dismiss(...keys: string[]) {
    const { byKey } = state.get();
    if (!keys.some((key) => key in byKey)) return;
    state.patch({ byKey: Object.fromEntries(Object.entries(byKey).filter(([key]) => !keys.includes(key))) });
  }

  // A meal's key may have been made from its slot or from its index, and the target doesn't say
  // which, so both are removed. For slot `lunch` and index 1 these are the date followed by
  // `:lunch` and by `:meal_1`.
  function dismissDishAdviceForMealTarget(target: JsonRecord) {
    const ymd = firstYmd(target.ymd, target.date);
    if (ymd)
      dismiss(`${ymd}:${firstText(target.meal_slot, target.slot)}`, `${ymd}:meal_${target.meal_index}`);
  }

  // Foods added by hand belong to the meal too. Without a record the member hasn't asked, or has
  // dismissed the advice, so nothing is asked for them. An unchanged signature ends the matter,
  // which also keeps a record's own update from starting another question.
  function askAgain({ items, handAdded, ...meal }: PanelMeal) {
    const held = adviceOf(meal.adviceKey);
    const foods = [...items, ...handAdded];
    if (!held || held.loading || [held.signature, NO_FOODS].includes(mealItemsSignature(foods))) return;
    void suggestDishForPlanMeal({ ...meal, items: foods });
  }

  /** Advice follows the foods of the meal that it was asked for. */
  function refreshOutdated() {
    // Only the day that is open for food is looked at. Next week's days get no advice, and without
    // any record there is nothing that could be outdated.
    const { openDay, shownRows } = tab.get();
    const day = openDay?.mode === 'food' ? findRow(shownRows, openDay.ymd) : undefined;
    if (!day || isNextWeekRow(day) || Object.keys(state.get().byKey).length === 0) return;
    const nutritionLog = planDayLogOf(tab.get(), planDayYmd(day));
    panelMealsOf(day, { nutritionLog, actualNutritionLog: null }).forEach(askAgain);
  }
  // Runs on the tab's changes, including those that this code makes itself, so `refreshOutdated`
  // has to settle once the signatures match.
  tab.subscribe(refreshOutdated);

  return {
    get: () => state.get().byKey,
    suggestDishForPlanMeal,
    dismissDishAdvice: (key: string) => dismiss(key),
    dismissDishAdviceForMealTarget,
  };
}
