/** The foods that the member adds to a meal of the plan by hand. */
import { hasDecided } from '@/lib/api/hasDecided';
import { messageOf } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import {
  NUTRITION_LOG_SCOPE_PLAN_DAY,
  type NutritionDayLog,
  type NutritionLogPlace,
} from '@/lib/nutrition/dayLog';
import {
  addNutritionLogItem,
  deleteNutritionLogItem,
  getNutritionDayLog,
} from '@/lib/nutrition/dayLogClient';
import { searchNutritionFoods } from '@/lib/nutrition/foodSearch';
import { isUserFoodLibraryFood } from '@/lib/nutrition/libraryFood';
import { macrosBy } from '@/lib/nutrition/macros';
import { normalizeNutritionPer100, type NutritionPer100 } from '@/lib/nutrition/per100';
import { firstText, type JsonRecord, readLenientNumber, readRecord, readRecords, readText } from '@/lib/read';
import { watchMember } from '@/lib/session/memberTurn';
import { after } from '@/lib/watchedStore';
import { alerts } from '@/platform/alerts';
import { type FoodChoice, foodCandidateToNutritionItem } from './foodChoice';
import {
  EMPTY_FORM,
  type FoodForm,
  type FormerDayStore,
  type ShownMeal,
  type TypedField,
} from './formerDayState';

const SEARCH_PAUSE_MS = 250;
const SEARCH_LIMIT = 10;
const MIN_QUERY_LENGTH = 2;
const MAX_PORTION_GRAMS = 5000;
/** The planned food of an eaten meal, which the log keeps beside what was added by hand. */
const EATEN_FROM_PLAN = 'plan_day_snapshot';

const CLOSED_FORM = { openSlot: null, formTitle: '', form: EMPTY_FORM, searchResults: [], searching: false };

export const foodNumInput = (text: string) => readLenientNumber(text) ?? 0;

export function manualItemsForMeal(dayLog: NutritionDayLog | null, slot: string): JsonRecord[] {
  return readRecords(dayLog?.items).filter(
    ({ meal_slot, source }) => firstText(meal_slot, 'extra') === slot && source !== EATEN_FROM_PLAN,
  );
}

export function readForm(form: FoodForm) {
  const { pickedFood } = form;
  const per100: NutritionPer100 = {
    ...normalizeNutritionPer100(pickedFood?.per100),
    ...macrosBy((name) => foodNumInput(form[name])),
  };
  return { name: firstText(form.name, pickedFood?.name), grams: foodNumInput(form.grams), per100 };
}

function objectionTo({ name, grams, per100 }: ReturnType<typeof readForm>): [string, string] | null {
  const lacking = 'Не хватает данных';
  if (!name) return [lacking, 'Укажи название продукта или выбери продукт из базы.'];
  if (grams <= 0) return [lacking, 'Укажи граммы продукта.'];
  if (grams > MAX_PORTION_GRAMS) return ['Проверь количество', 'Слишком большая порция.'];
  const { kcal, protein, fat, carbs } = per100;
  return Math.max(kcal, protein, fat, carbs) > 0 ? null : [lacking, 'Укажи ккал и БЖУ на 100 г.'];
}

function sourceOf(food: FoodChoice | null): string {
  if (!food) return 'manual_custom';
  return isUserFoodLibraryFood(food) ? 'user_food_library' : 'manual_database';
}

export function createManualFoods(store: FormerDayStore) {
  const logRuns = createNewestRun();
  const change = (changes: Partial<FoodForm>) => store.set({ form: { ...store.get().form, ...changes } });
  const place = (): NutritionLogPlace => ({
    user_id: store.get().memberId,
    ymd: store.get().ymd,
    list_scope: NUTRITION_LOG_SCOPE_PLAN_DAY,
  });

  async function readLog() {
    const { user_id, ymd, list_scope } = place();
    const run = logRuns.begin();
    try {
      const dayLog = await getNutritionDayLog(user_id, ymd, list_scope);
      if (run.isCurrent()) store.set({ dayLog });
    } catch (error) {
      if (run.isCurrent())
        store.set({ listError: messageOf(error) || 'Не удалось загрузить добавленные продукты.' });
    }
    if (run.isCurrent()) store.set({ dayLogLoading: false });
  }

  store.watch(
    ({ memberId, ymd }) => [memberId, ymd],
    ({ memberId, ymd }) => {
      if (!memberId || !ymd) return;
      // Another day's foods must not stand under this one while its own are on their way.
      store.set({ dayLog: null, dayLogLoading: true, listError: '' });
      void readLog();
      return logRuns.cancel;
    },
  );

  store.watch(
    ({ form }) => [form.searchText],
    ({ form }) => {
      const query = form.searchText.trim();
      if (query.length < MIN_QUERY_LENGTH) return store.set({ searchResults: [], searching: false });
      let isCurrent = true;
      store.set({ searching: true });
      const stop = after(SEARCH_PAUSE_MS, async () => {
        const foods = await searchNutritionFoods(query, SEARCH_LIMIT).catch(() => []);
        if (isCurrent)
          store.set({ searchResults: foods.map(foodCandidateToNutritionItem), searching: false });
      });
      return () => {
        isCurrent = false;
        stop();
      };
    },
  );

  /** Whether the write was accepted. Its answer is the day's new log. */
  async function write(send: () => Promise<JsonRecord>, failure: string): Promise<boolean> {
    const isSameMember = watchMember();
    const { ymd } = store.get();
    const isStillShown = () => isSameMember() && store.get().ymd === ymd;
    store.set({ busy: true, listError: '' });
    try {
      const { day_log } = await send();
      if (isStillShown()) {
        // A log that was asked for before the write is older than this one.
        logRuns.cancel();
        store.set({ dayLog: readRecord(day_log), dayLogLoading: false });
      }
      return isSameMember();
    } catch (error) {
      if (isStillShown()) {
        store.set({ listError: messageOf(error) || failure });
        // Without an answer the food may have arrived all the same, and must be seen before it is added anew.
        if (!hasDecided(error)) void readLog();
      }
      return false;
    } finally {
      store.set({ busy: false });
    }
  }

  function resetNutritionForm() {
    store.set({ form: EMPTY_FORM, searchResults: [], searching: false });
  }

  async function submitNutritionItem() {
    const { openSlot, form, busy, memberId, ymd } = store.get();
    if (!openSlot || busy) return;
    if (!memberId || !ymd) return alerts.show('Ошибка', 'Не удалось определить пользователя или дату.');
    const reading = readForm(form);
    const objection = objectionTo(reading);
    if (objection) return alerts.show(...objection);

    const item = {
      ...place(),
      food_id: form.pickedFood?.id || null,
      name: reading.name,
      grams: reading.grams,
      source: sourceOf(form.pickedFood),
      meal_slot: openSlot,
      note: null,
      per100_override: reading.per100,
    };
    if (await write(() => addNutritionLogItem(item), 'Не удалось добавить продукт.')) store.set(CLOSED_FORM);
  }

  async function removeNutritionItem(item: JsonRecord) {
    const { memberId, ymd, busy } = store.get();
    const item_id = readText(item.id);
    if (!memberId || !ymd || !item_id || busy) return;
    await write(() => deleteNutritionLogItem({ ...place(), item_id }), 'Не удалось удалить продукт.');
  }

  return {
    submitNutritionItem,
    removeNutritionItem,
    resetNutritionForm,
    openAddNutritionForMeal: ({ meal, mealIndex, slot }: ShownMeal) =>
      store.set({
        openSlot: slot,
        formTitle: firstText(meal.title, meal.name, `Приём пищи ${mealIndex + 1}`),
        listError: '',
      }),
    closeForm: () => store.set(CLOSED_FORM),
    setField: (field: TypedField, text: string) => change({ [field]: text }),
    setSearchText: (searchText: string) => change({ searchText, name: searchText, pickedFood: null }),
    pickFoodForLog(food: FoodChoice) {
      const text = (value: number) => (value ? String(value).replace('.', ',') : '');
      const { kcal, protein, fat, carbs } = food.per100;
      change({
        pickedFood: food,
        name: food.name,
        searchText: '',
        kcal: text(kcal),
        protein: text(protein),
        fat: text(fat),
        carbs: text(carbs),
      });
    },
  };
}
