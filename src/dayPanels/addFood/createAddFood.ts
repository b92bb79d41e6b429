import { refusalText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { type ConfirmedMealEdit, type Helping, readHelping } from '@/lib/nutrition/confirmedMealEdit';
import { sendMealEdit } from '@/lib/nutrition/confirmedMealWrites';
import { NUTRITION_LOG_SCOPE_PLAN_DAY } from '@/lib/nutrition/dayLog';
import { createMyFoodLibraryItem, makeUserFoodLibraryRequestId } from '@/lib/nutrition/foodLibraryClient';
import { searchNutritionFoodGroups } from '@/lib/nutrition/foodSearch';
import { getHeldDayLog } from '@/lib/nutrition/heldDayLogs';
import type { NutritionFood } from '@/lib/nutrition/libraryFood';
import { planDayYmd } from '@/lib/plan/planDay';
import { type JsonRecord, readRecords, readText } from '@/lib/read';
import { createRequestIdKeeper } from '@/lib/requestIdKeeper';
import { after, type Stop } from '@/lib/watchedStore';
import type { DayRow } from '@/plan/state/planTabState';
import { alerts } from '@/platform/alerts';
import { rowLeftBy, settledDayLog } from '@/ration/diary/independentWrites';
import { normalizePer100 } from '@/ration/values/foodValues';
import type { AddFoodOptions, NamedMeal, PanelsPlanTab } from '../planTab';
import {
  type AddFoodForm,
  CLOSED_FORM,
  EMPTY_FIELDS,
  fieldsOfFood,
  helpingOf,
  NO_HITS,
  NO_VALUES,
  objectionTo,
  ownFoodOf,
  type TypedField,
} from './addFoodForm';

const SEARCH_PAUSE_MS = 250;
const SEARCH_LIMIT = 8;
const MIN_QUERY_LENGTH = 2;

/** What earlier presses on the open form have sent, so that a further press makes nothing twice. */
interface Sent {
  ownFood?: { content: string; made: JsonRecord | null };
  edit?: ConfirmedMealEdit;
}

export type AddFood = ReturnType<typeof createAddFood>;

export function createAddFood(tab: PanelsPlanTab) {
  const form = tab.createState<AddFoodForm>(CLOSED_FORM);
  const work = tab.foodLogWork;
  const searches = createNewestRun();
  const withRequestId = createRequestIdKeeper(() => makeUserFoodLibraryRequestId('plan_day'));
  let stopWaiting: Stop | undefined;
  let sent: Sent = {};

  function stopSearch() {
    stopWaiting?.();
    searches.cancel();
  }

  async function search(query: string) {
    const run = searches.begin();
    const found = await searchNutritionFoodGroups(query, SEARCH_LIMIT).catch(() => null);
    if (!run.isCurrent()) return;
    const { items = [], groups = [], personal_items: ownFoods = [] } = found ?? {};
    const others = groups.length > 0 ? [] : items;
    form.patch({
      foodSearchGroups: groups,
      foodSearchResults: ownFoods.length > 0 ? ownFoods : others,
    });
  }

  /** A picked food goes with its values, which would otherwise be logged for another one. */
  function onFoodSearchChange(text: string) {
    const query = text.trim();
    stopSearch();
    form.patch({
      ...(form.get().selectedFood && NO_VALUES),
      ...(query.length < MIN_QUERY_LENGTH && NO_HITS),
      foodSearchQ: text,
      foodName: text,
      selectedFood: null,
    });
    if (query.length >= MIN_QUERY_LENGTH) stopWaiting = after(SEARCH_PAUSE_MS, () => search(query));
  }

  function pickFoodForLog(food: NutritionFood) {
    stopSearch();
    form.patch({ ...NO_HITS, foodSearchQ: '', ...fieldsOfFood(food) });
  }

  function openAddNutritionForMeal({ day, mealIndex, mealSlot, mealTitle }: NamedMeal) {
    const ymd = planDayYmd(day) || tab.activeYmdForNutrition();
    const { openDay } = tab.get();
    stopSearch();
    sent = {};
    tab.set({
      selectedYmd: ymd,
      isDayChosen: true,
      ...(openDay && {
        openDay: { ...openDay, focusMealSlot: mealSlot || null, focusMealIndex: mealIndex },
      }),
    });
    work.patch({ nutritionLogErr: '' });
    form.patch({
      ...EMPTY_FIELDS,
      openAddNutrition: true,
      ymd,
      activeAddNutritionMealSlot: mealSlot || 'extra',
      activeAddNutritionMealTitle: mealTitle || 'приём пищи',
    });
  }

  function cancelNutritionAdd() {
    stopSearch();
    form.reset();
  }

  async function keepAsOwnFood(
    userId: string,
    fields: AddFoodForm,
    before: Sent,
  ): Promise<JsonRecord | null> {
    const food = ownFoodOf(fields);
    if (!food) return null;
    const content = JSON.stringify([food.title, food.per100, food.source_food_id]);
    if (before.ownFood?.content !== content) {
      const made = await withRequestId(content, (request_id) =>
        createMyFoodLibraryItem({ ...food, request_id }, { userId }),
      );
      before.ownFood = { content, made };
    }
    return before.ownFood.made;
  }

  /** A failed press may have left its row after all: then that stays, or gives way to what the form says now. */
  async function logFood(userId: string, fields: AddFoodForm, add: Helping, before: Sent) {
    const { ymd, activeAddNutritionMealSlot: slot } = fields;
    const log = await settledDayLog({ user_id: userId, ymd, list_scope: NUTRITION_LOG_SCOPE_PLAN_DAY });
    const left = rowLeftBy(before.edit ?? null, log);
    if (left && JSON.stringify(before.edit?.add) === JSON.stringify(add)) return;

    const per100_override = normalizePer100(left?.per100);
    const knownIds = readRecords(log.items).map(({ id }) => readText(id));
    const remove = left && { id: readText(left.id), helping: { ...readHelping(left), per100_override } };
    // The service itself counts what is added to a meal that has been eaten.
    before.edit = { meal: { userId, ymd, slot }, knownIds, remove, add, isUneaten: true };
    await sendMealEdit(before.edit);
  }

  async function submitNutritionItem() {
    const fields = form.get();
    const userId = tab.get().activeUserIdForNutrition;
    if (!fields.openAddNutrition || work.get().nutritionPosting) return;
    if (!userId || !fields.ymd) return alerts.show('Ошибка', 'Не удалось определить пользователя или дату.');
    const objection = objectionTo(fields);
    if (objection) return alerts.show('Ошибка', objection);

    const isSameAccount = tab.holdAccount();
    const before = sent;
    work.patch({ nutritionPosting: true, nutritionLogErr: '' });
    try {
      const ownFood = await keepAsOwnFood(userId, fields, before);
      if (!isSameAccount()) return;
      await logFood(userId, fields, helpingOf(fields, ownFood), before);
      if (!isSameAccount()) return;
      tab.showPlanDayLog(fields.ymd, getHeldDayLog(userId, fields.ymd));
      void tab.reloadDayFoodLogs([fields.ymd]);
      // Meanwhile the form may have been opened for another meal.
      if (before === sent) cancelNutritionAdd();
    } catch (error) {
      if (isSameAccount())
        work.patch({ nutritionLogErr: refusalText(error, 'Не удалось добавить продукт. Попробуй ещё раз.') });
    } finally {
      if (isSameAccount()) work.patch({ nutritionPosting: false });
    }
  }

  return {
    form,
    work,
    subscribe: tab.subscribe,
    actions: {
      onFoodSearchChange,
      onFieldChange: (field: TypedField, text: string) => form.patch({ [field]: text }),
      onToggleSaveFoodToLibrary: () => form.patch({ saveFoodToLibrary: !form.get().saveFoodToLibrary }),
      onPickFoodForLog: pickFoodForLog,
      onCancelNutritionAdd: cancelNutritionAdd,
      onSubmitNutritionItem: submitNutritionItem,
    },
    optionsFor(day: DayRow): AddFoodOptions {
      const { openAddNutrition, ymd, activeAddNutritionMealSlot } = form.get();
      return {
        openAddNutrition: openAddNutrition && ymd === (planDayYmd(day) || ymd),
        activeAddNutritionMealSlot,
        onOpenAddNutrition: openAddNutritionForMeal,
      };
    },
  };
}
