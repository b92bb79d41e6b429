import { clock } from '@/lib/clock';
import { refusalText } from '@/lib/failureText';
import { replaceFamilyBaseFood, replaceMyFamilyRestrictionFood } from '@/lib/family/familyMealClient';
import { errorFields, log } from '@/lib/log';
import {
  makeFoodReplacementRequestId,
  makeFoodReplacementWeekRequestId,
  replaceFood,
  replaceFoodWeek,
} from '@/lib/nutrition/foodReplacementClient';
import { formatNumber } from '@/lib/numbers';
import { firstCalendarDay } from '@/lib/plan/planDay';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import { type JsonRecord, readPath, readRecord, readRecords } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import type { PlanShoppingList } from '../list/createPlanShoppingList';
import type { FoodReplacementCandidate, FoodReplacementTarget, PanelsPlanTab, PanelState } from '../planTab';
import { applyFoodReplacementToApiPlan, applyFoodReplacementToViewerPortion } from './applyDayReplacement';
import { applyFamilyBaseReplacementResponsesToLocalPlan } from './applyFamilyReplacement';
import { applyWeekFoodReplacementToApiPlan } from './applyWeekReplacement';
import type { FoodReplacementState } from './createFoodReplacement';
import { note, reloadInBackground, sendInTurn } from './followUps';
import { sourcesOf } from './replacementTarget';
import { givenNumber, givenText } from './writtenFood';
import { weekOwnFields } from './weekOwnFields';

export interface ReplacementContext {
  tab: PanelsPlanTab;
  shopping: PlanShoppingList;
  state: PanelState<FoodReplacementState>;
  close: () => void;
  mayEditFamilyList: () => boolean;
  isHead: () => boolean;
}

/**
 * What each worker gets. `isSameAccount` is taken before the request goes out and has to be asked
 * after each await, because the account may have changed meanwhile.
 */
interface Submission {
  target: FoodReplacementTarget;
  food: FoodReplacementCandidate;
  isSameAccount: () => boolean;
}

const unavailable = (text: string) => alerts.show('Замена недоступна', text);
const wholeGrams = (grams = 0) => `${Math.round(grams)} г`;
/**
 * A 0 in `replacement` counts as given, so `calculation` is read only when the first value is
 * absent or empty. Without a number in either the result is 0.
 */
const newGramsOf = (answer: unknown) =>
  givenNumber(readPath(answer, 'replacement.new_grams'), readPath(answer, 'calculation.new_grams'));

/**
 * The week whose days are on screen, as far as any of the plans or the list beside them names it. A family's is its
 * head's, and may have begun on another day than the member's own, which is `ownKey`.
 */
export function weekOf({ tab, shopping }: Pick<ReplacementContext, 'tab' | 'shopping'>) {
  // Outside the family view `shared` has no key, so `week_key` equals `ownKey`. Callers can
  // compare the two to learn whether the week on screen is also the member's own. Absent keys
  // become null, while an absent `planId` stays an empty text that each caller replaces with its
  // own default.
  const { apiPlan, familyWeek, isFamilyView } = tab.get();
  const plan = readRecord(apiPlan);
  const list = readRecord(shopping.get().list);
  const shared = readRecord(isFamilyView && familyWeek);
  const ownKey = givenText(plan.week_key, plan.week_start_ymd, plan.plan_start_ymd, list.week_key);
  return {
    planId: givenText(plan.plan_id, plan.id),
    planner: givenText(readPath(plan, 'planner_meta.planner'), plan.planner, 'v2'),
    ownKey: ownKey || null,
    week_key: givenText(shared.week_key, ownKey) || null,
    week_index: givenNumber(shared.week_index, plan.week_index, list.week_index),
  };
}

/** Gives `submitFoodReplacement`. */
export function createSubmission(context: ReplacementContext) {
  const { tab, shopping, state, close, mayEditFamilyList, isHead } = context;

  async function submitFoodReplacement(food: FoodReplacementCandidate) {
    const { target, work } = state.get();
    // `work` is set below before the first await, so a second press finds it and stops here. The
    // refusals that follow come before that point and leave the state untouched.
    if (!target || work) return;
    if (target.mode === 'family_base' && !mayEditFamilyList()) {
      return unavailable(
        isHead()
          ? 'Открой семейный список: общий рацион меняют в нём.'
          : 'Семейный список может редактировать только глава группы.',
      );
    }
    if (!food.id.trim()) return alerts.show('Ошибка', 'У выбранного продукта нет food_id.');
    if (food.id.trim() === target.oldFoodId)
      return alerts.show('Ошибка', 'Новый продукт совпадает со старым.');

    const isSameAccount = tab.holdAccount();
    const submission = { target, food, isSameAccount };
    state.patch({ work: 'replacing', errorText: '' });
    try {
      // The last branch takes every mode not named before it, which makes the single meal the
      // default.
      if (target.mode === 'week') await replaceInWeek(submission);
      else if (target.mode === 'family_base') await replaceShared(submission);
      else if (target.mode === 'my_family_restriction') await replaceStandIns(submission);
      else await replaceInMeal(submission);
    } catch (error) {
      if (!isSameAccount()) return;
      const errorText = refusalText(error, 'Не удалось применить замену.');
      state.patch({ errorText });
      alerts.show('Ошибка замены', errorText);
    } finally {
      // Also runs after a worker has returned early, for instance when it found no places, so that
      // the panel does not stay busy.
      if (isSameAccount()) state.patch({ work: null });
    }
  }

  async function replaceInMeal({ target, food, isSameAccount }: Submission) {
    const { day, meal, mealIndex, item } = target;
    const { planId, week_key } = weekOf(context);
    // Read before the request, so that the change is noted for the user who was active when it was
    // sent.
    const { activePlanUserId: userId } = tab.get();
    const variantId = givenText(food.replacementVariantId, food.raw.variant_id);
    // The same four fields go into the log, the request and its id. The visible food comes first
    // here, as the request concerns the item as it now stands in the meal; the week's replacement
    // goes by `oldFoodId`. A meal at index 1 without an id or title is named "meal_1".
    const change = {
      day_index: givenNumber(day.day_index, day.day),
      meal_id: givenText(meal.meal_id, meal.id, meal.title, `meal_${mealIndex}`),
      old_food_id: target.oldVisibleFoodId || target.oldFoodId,
      new_food_id: food.id,
    };
    note('DAY_REPLACE_SUBMIT_BEFORE_API', { ...change, item });
    const answer = await replaceFood({
      ...change,
      request_id: makeFoodReplacementRequestId(change),
      plan_id: planId || null,
      week_key,
      old_grams: givenNumber(item.display_grams, item.grams, target.oldGrams),
      selected_variant_id: variantId || null,
      reason: variantId ? 'user_selected_preparation_variant' : 'user_selected_replacement',
    });
    if (!isSameAccount()) return;
    void notePlanChanged({ userId });
    note('DAY_REPLACE_SUBMIT_AFTER_API', answer);

    // Shown straight from the answer, so that the panel closes over a day that already has the new
    // food.
    showInMeal(target, answer);
    openDayOf(target);
    close();
    // The replacement has already been accepted, so a failed refresh is logged and must not reach
    // the catch that reports a failed replacement.
    await tab
      .refreshPlan({ afterWrite: true })
      .catch((error: unknown) => log.warn('refreshPlan after day replacement failed:', errorFields(error)));
    if (!isSameAccount()) return;
    // The refresh may have put another plan in place, so the answer is written in once more. This
    // relies on the writers giving the same result when applied twice.
    showInMeal(target, answer);
    if (tab.get().isFamilyView) {
      note('DAY_REPLACE_SKIP_FAMILY_WEEK_RELOAD_AFTER_PERSONAL_REPLACEMENT', {});
      note('DAY_REPLACE_SKIP_NUTRITION_LOG_RELOAD_AFTER_FAMILY_PERSONAL_REPLACEMENT', {});
    } else {
      await tab.reloadPlanDayLog();
    }
    if (!isSameAccount()) return;
    alerts.show(
      'Продукт заменён',
      `${target.oldFoodName} → ${food.name}\nНовая граммовка: ${formatNumber(newGramsOf(answer), 2)} г`,
    );
  }

  function showInMeal(target: FoodReplacementTarget, answer: unknown) {
    const { apiPlan, familyWeek } = tab.get();
    const { ownKey, week_key } = weekOf(context);
    // The member's own plan is written only if its week is the one on screen, since the target's
    // day index counts from the start of the latter. Two null keys also match. When there is no
    // plan or the weeks differ, the spread adds nothing and `apiPlan` stays as it is.
    tab.set({
      ...(apiPlan &&
        week_key === ownKey && { apiPlan: applyFoodReplacementToApiPlan(apiPlan, target, answer) }),
      familyWeek: familyWeek && applyFoodReplacementToViewerPortion(familyWeek, target, answer),
    });
  }

  function openDayOf({ day }: FoodReplacementTarget) {
    const ymd = firstCalendarDay(day.ymd, day.date, day.day_ymd) || tab.activeYmdForNutrition();
    const { openDay } = tab.get();
    const isOpen = openDay?.ymd === ymd && openDay.mode === 'food';
    // A day already open for food keeps its object, and with it the focused meal; otherwise it is
    // opened without a focus.
    tab.set({
      selectedYmd: ymd,
      isDayChosen: true,
      openDay: isOpen ? openDay : { ymd, mode: 'food', focusMealSlot: null, focusMealIndex: null },
    });
  }

  async function replaceInWeek({ target, food, isSameAccount }: Submission) {
    // Takes `ownKey` under the name `week_key`: this replacement concerns the member's own plan,
    // even while a family's week is on screen.
    const { planId, planner, ownKey: week_key } = weekOf(context);
    const change = { old_food_id: target.oldFoodId, new_food_id: food.id, week_key };
    const answer = await replaceFoodWeek({
      ...weekOwnFields(tab),
      ...change,
      planner,
      request_id: makeFoodReplacementWeekRequestId(change),
      plan_id: planId || 'mobile_week_plan',
      reason: 'user_selected_week_replacement',
    });
    if (!isSameAccount()) return;
    const { replacements_count, sources_count } = answer;
    const replacements = readRecords(answer.replacements);
    note('WEEK_REPLACE_RESPONSE', {
      ...change,
      replacements_count,
      sources_count,
      replacements: replacements.slice(0, 3),
    });

    const { apiPlan } = tab.get();
    // The plan is read after the await, so that changes made to it during the request are kept.
    if (apiPlan) tab.set({ apiPlan: applyWeekFoodReplacementToApiPlan(apiPlan, answer) });
    const list = readRecord(answer.shopping);
    // A missing `ok` counts as success; only an explicit false, or `items` that is no list,
    // rejects the list sent along.
    const hasList = list.ok !== false && Array.isArray(list.items);
    if (hasList) shopping.showList(list);
    // The shopping list is loaded again only if the answer brought none and the list is open.
    const withShopping = !hasList && shopping.get().isWeeklyProductsOpen;
    void reloadInBackground(
      { tab, shopping, withFamilyWeek: false, withShopping },
      'WEEK_REPLACE_REFRESH_PLAN_DONE',
      change,
    );
    close();
    alerts.show('Замена применена', `Заменено позиций за неделю: ${givenNumber(replacements_count)}`);
  }

  async function replaceShared({ target, food, isSameAccount }: Submission) {
    const sources = sourcesOf(target, target.familySourcesToReplace);
    if (sources.length === 0) return unavailable('Не найдено частей продукта, которые можно заменить.');
    const withShopping = shopping.get().isWeeklyProductsOpen;
    // Used twice: `sendInTurn` receives it as its last argument, and it is called below once all
    // the answers are in. It is not awaited, so the closing and the alert do not wait for it.
    const reload = (count: number) =>
      void reloadInBackground(
        { tab, shopping, withFamilyWeek: true, withShopping },
        'FAMILY_BASE_REPLACE_BACKGROUND_RELOAD_DONE',
        { count, withShopping },
      );
    const send = (source: JsonRecord, position: number) =>
      replaceFamilyBaseFood({
        ...placeHead(source, 'mobile_family_week_plan'),
        request_id: placeRequestId('family_base', target.oldFoodId, food, source, position),
        old_food_id: givenText(
          source.plan_food_id,
          source.source_food_id,
          source.family_base_replaced_from_food_id,
          source.replaced_from_food_id,
          target.oldFoodId,
        ),
        new_food_id: food.id,
        reason: 'family_owner_selected_base_replacement',
      });
    const answers = await sendInTurn(sources, isSameAccount, send, reload);
    if (!isSameAccount()) return;

    const { familyWeek } = tab.get();
    if (familyWeek) {
      tab.set({ familyWeek: applyFamilyBaseReplacementResponsesToLocalPlan(familyWeek, answers) });
    }
    close();
    reload(answers.length);
    const { oldFoodName, familyEditableGrams = 0, familyLockedGrams = 0 } = target;
    // Only the first answer supplies the new portion in the message, even when several places were
    // changed. With 0 the text says that the portion was recalculated.
    const newGrams = newGramsOf(answers[0]);
    const lines = [
      food.name,
      `Новая базовая порция: ${newGrams > 0 ? `${formatNumber(newGrams)} г` : 'пересчитана'}`,
      `Заменено частей: ${answers.length}`,
      `Было: ${oldFoodName}${familyEditableGrams > 0 ? `, ${wholeGrams(familyEditableGrams)}` : ''}`,
      familyLockedGrams > 0 && `Не тронуто: ${wholeGrams(familyLockedGrams)}`,
    ];
    // The filter drops the line about untouched grams, which is `false` when `familyLockedGrams`
    // is 0.
    alerts.show('Семейная замена применена', lines.filter(Boolean).join('\n'));
  }

  async function replaceStandIns({ target, food, isSameAccount }: Submission) {
    // The member's own restriction sources are preferred; the family's list is used only when they
    // are absent or empty, and the single `familySource` after that.
    const sources = sourcesOf(target, target.myFamilyRestrictionSources, target.familySourcesToReplace);
    if (sources.length === 0)
      return unavailable('Не найдено ваших продуктов, которые появились из-за ограничений.');
    const reload = (count: number) =>
      void reloadInBackground(
        { tab, shopping, withFamilyWeek: true, withShopping: true },
        'MY_FAMILY_RESTRICTION_REPLACE_BACKGROUND_RELOAD_DONE',
        { count },
      );
    const send = (source: JsonRecord, position: number) => {
      const blocked_food_id = givenText(
        source.replaced_from_food_id,
        source.family_base_replaced_from_food_id,
        target.oldFoodId,
      );
      return replaceMyFamilyRestrictionFood({
        ...placeHead(source, 'mobile_my_family_restriction_plan'),
        request_id: placeRequestId('my_family_restriction', blocked_food_id, food, source, position),
        blocked_food_id,
        auto_replacement_food_id: givenText(source.food_id, source.id, target.oldFoodId),
        new_food_id: food.id,
        reason: 'family_member_selected_restriction_replacement',
      });
    };
    const answers = await sendInTurn(sources, isSameAccount, send, reload);
    if (!isSameAccount()) return;
    close();
    reload(answers.length);
    alerts.show('Замена применена', `Обновлено позиций: ${answers.length}.`);
  }

  function placeHead(source: JsonRecord, planIdOtherwise: string) {
    const { planId, week_key, week_index } = weekOf(context);
    return { plan_id: planId || planIdOtherwise, week_key, week_index, ...mealOf(source) };
  }

  return submitFoodReplacement;
}

/**
 * An absent or unreadable index becomes 0, so such a source is taken for the first day or meal.
 */
const mealOf = ({ day_index, meal_index }: JsonRecord) => ({
  day_index: givenNumber(day_index),
  meal_index: givenNumber(meal_index),
});

/** A new one at every press: a place that already holds the new food stays as it is. */
function placeRequestId(
  prefix: string,
  oldFoodId: string,
  food: FoodReplacementCandidate,
  source: JsonRecord,
  position: number,
): string {
  const { day_index, meal_index } = mealOf(source);
  // Rice replaced by buckwheat on day 2 in meal 1, as the first source, gives
  // "family_base_rice_buckwheat_2_1_", then the clock's value and "_0". The position keeps apart
  // two sources of one meal that are sent at the same reading of the clock.
  return [prefix, oldFoodId, food.id, day_index, meal_index, clock.now(), position].join('_');
}
