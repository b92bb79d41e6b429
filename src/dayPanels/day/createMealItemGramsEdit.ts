/*
 * Keeps the state of a sheet that changes the grams of one planned food, and sends the change to
 * the service. Opening stores a target with the grams known at that moment, typing replaces the
 * text, and submitting turns both into a request. Once the service accepts it, the plan is
 * reloaded before the meal is opened and the sheet closes. When the answer is that the plan
 * differs, the reload is followed by a fresh target, so the same sheet can be sent again.
 * `isSaving` blocks opening, closing and a second submit in the meantime.
 */
import { failureText } from '@/lib/failureText';
import { errorFields, log } from '@/lib/log';
import { formatNumber, parseTypedNumber } from '@/lib/numbers';
import { itemGrams, planMealItems } from '@/lib/autoPlan/mealItems';
import { firstYmd, planDayIndex, planDayMeals, planDayYmd } from '@/lib/plan/planDay';
import { applyMealItemGramsEditToPlan } from '@/lib/planMeals/patchApplyClient';
import { makeMealItemGramsEditApplyRequestId } from '@/lib/planMeals/patchRequestIds';
import { firstText, readPath, readRecord } from '@/lib/read';
import { findRow } from '@/plan/state/weekRows';
import { alerts } from '@/platform/alerts';
import type { MealItemPlace, NamedMeal, PanelsPlanTab } from '../planTab';
import { foodIdOf } from './itemFacts';

/**
 * A snapshot from the moment of opening. `oldGrams` goes out beside the new amount, so it has to
 * be renewed when the plan turns out to have changed.
 */
export interface MealItemGramsEditTarget extends MealItemPlace, NamedMeal {
  foodId: string;
  foodName: string;
  oldGrams: number;
}

interface GramsEditState {
  isOpen: boolean;
  /** Stays while the sheet slides away. */
  target: MealItemGramsEditTarget | null;
  gramsText: string;
  isSaving: boolean;
  errorText: string;
}

const CLOSED: GramsEditState = { isOpen: false, target: null, gramsText: '', isSaving: false, errorText: '' };
/**
 * These count as a changed plan whatever the status is. A 409 counts as one even with a code not
 * listed here, unless it means that the meal was eaten.
 */
const CHANGED_CODES = [
  'grams_edit_item_changed',
  'grams_edit_item_grams_changed',
  'active_plan_patch_for_meal_exists',
];

export type MealItemGramsEdit = ReturnType<typeof createMealItemGramsEdit>;

/** The service changes the portion, and with it the day's meals that are still ahead. */
export function createMealItemGramsEdit(tab: PanelsPlanTab) {
  const edit = tab.createState(CLOSED);

  function openMealItemGramsEdit(place: MealItemPlace & NamedMeal) {
    const foodId = foodIdOf(place.item);
    const foodName = firstText(place.item.name, place.item.title, foodId, 'Продукт');
    const oldGrams = itemGrams(place.item);
    // A running save ends by closing the sheet, which would also close a newly opened food.
    if (edit.get().isSaving) return;
    if (oldGrams <= 0) return alerts.show('Граммы', 'Не удалось определить текущую порцию продукта.');
    edit.patch({
      isOpen: true,
      target: { ...place, foodId, foodName, oldGrams },
      gramsText: formatNumber(oldGrams),
      errorText: '',
    });
  }

  function clearMealItemGramsEditTarget() {
    if (!edit.get().isSaving) edit.patch({ isOpen: false });
  }

  function requestFor(target: MealItemGramsEditTarget, new_grams: number) {
    const { day, mealIndex, mealSlot, itemIndex, foodId, oldGrams } = target;
    const { week_key, ...member } = tab.planRequestFields();
    // Shared by the body and the request id, so both describe the same change. `week_key` is split
    // off above, as it goes into the id and not into the body.
    const place = {
      ymd: firstYmd(planDayYmd(day), tab.activeYmdForNutrition()),
      day_index: planDayIndex(day) ?? 0,
      meal_index: mealIndex,
      item_index: itemIndex,
      food_id: foodId || null,
      old_grams: oldGrams,
      new_grams,
    };
    const { plan_id, week_index } = member;
    return {
      ...member,
      ...place,
      request_id: makeMealItemGramsEditApplyRequestId({ plan_id, week_key, week_index, ...place }),
      meal_slot: mealSlot,
      rebalance_other_unconfirmed_meals: true,
    };
  }

  async function submitMealItemGramsEdit() {
    const { isOpen, target, gramsText, isSaving } = edit.get();
    // `isSaving` is set before the first await, so a second press in the same moment already stops
    // here.
    if (!isOpen || !target || isSaving) return;
    const newGrams = parseTypedNumber(gramsText) ?? 0;
    if (newGrams <= 0) return edit.patch({ errorText: 'Введите граммы больше нуля.' });
    const request = requestFor(target, newGrams);
    if (!request.user_id || !request.ymd || request.weight_kg <= 0)
      return edit.patch({ errorText: 'Не хватает пользователя, даты или веса профиля.' });

    // Taken before the wait, so that the checks below compare with the account that pressed save.
    const isSameAccount = tab.holdAccount();
    edit.patch({ isSaving: true, errorText: '' });
    try {
      await applyMealItemGramsEditToPlan(request);
    } catch (error) {
      // `isSaving` stays set through the explanation and its reload, so no press goes out with the
      // old target.
      if (isSameAccount()) await explain(error, request.ymd);
      if (isSameAccount()) edit.patch({ isSaving: false });
      return;
    }
    if (isSameAccount()) await reload(request.ymd);
    if (!isSameAccount()) return;
    tab.openMeal(request.ymd, target.mealSlot || null, target.mealIndex);
    void tab.reloadPlanDayLog();
    edit.patch({ isOpen: false, isSaving: false });
  }

  /** The rows of a family's member come from the family's week. The change stands whatever becomes of this. */
  async function reload(ymd: string) {
    // Outside the family view the middle entry is `false`, which `allSettled` takes as fulfilled.
    // A failed load is logged and does not reject, so the caller goes on.
    const loads = [
      tab.refreshPlan({ afterWrite: true }),
      tab.get().isFamilyView && tab.loadFamilyWeekPlan({ compact: true, force: true }),
      tab.reloadDayFoodLogs([ymd]),
    ];
    for (const load of await Promise.allSettled(loads))
      if (load.status === 'rejected')
        log.warn('The plan was not reloaded after a change of grams', errorFields(load.reason));
  }

  async function explain(error: unknown, ymd: string) {
    const { status } = readRecord(error);
    const code = firstText(readRecord(error).code, readPath(error, 'detail.code'));
    const isEaten = code === 'meal_already_confirmed' || (status === 409 && code.includes('confirmed'));
    if (!isEaten && status !== 409 && !CHANGED_CODES.includes(code))
      return edit.patch({ errorText: failureText(error, 'Не удалось сохранить граммы.') });

    if (isEaten)
      alerts.show(
        'Приём уже подтверждён',
        'Граммы подтверждённого приёма уже стали фактом питания. Его нельзя менять как план.',
      );
    else alerts.show('План уже изменился', 'Я обновлю рацион. После этого можно снова поменять граммы.');
    // The order matters: the new target is read from the rows that this reload brings.
    await reload(ymd);
    takeWhatIsPlannedNow(ymd);
  }

  /** Or the next press would be refused for the same reason. */
  function takeWhatIsPlannedNow(ymd: string) {
    const { target } = edit.get();
    const day = findRow(tab.get().shownRows, ymd);
    if (!target || !day) return;
    const meal = readRecord(planDayMeals(day)[target.mealIndex]);
    const item = planMealItems(meal)[target.itemIndex];
    const oldGrams = itemGrams(item);
    // The target is renewed when the same food still stands at the same place. If the portion was
    // 100 and is 80 now, `oldGrams` becomes 80 while the typed text stays.
    if (item && foodIdOf(item) === target.foodId && oldGrams > 0)
      edit.patch({ target: { ...target, day, meal, item, oldGrams } });
  }

  return {
    get: edit.get,
    subscribe: tab.subscribe,
    onGramsChange: (gramsText: string) => edit.patch({ gramsText, errorText: '' }),
    openMealItemGramsEdit,
    clearMealItemGramsEditTarget,
    submitMealItemGramsEdit,
  };
}
