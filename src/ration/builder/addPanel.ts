import { refusalText } from '@/lib/failureText';
import type { ConfirmedMealEdit, Helping } from '@/lib/nutrition/confirmedMealEdit';
import { makeUserFoodLibraryRequestId } from '@/lib/nutrition/foodLibraryClient';
import { searchNutritionFoodGroups } from '@/lib/nutrition/foodSearch';
import { isUserFoodLibraryFood, type NutritionFood } from '@/lib/nutrition/libraryFood';
import { filterReadyFoods, filterReadyGroups } from '@/lib/nutrition/readyFoods';
import { type JsonRecord, readText } from '@/lib/read';
import { createRequestIdKeeper } from '@/lib/requestIdKeeper';
import { after } from '@/lib/watchedStore';
import { alerts } from '@/platform/alerts';
import { rowLeftBy } from '../diary/independentWrites';
import type { RationTransport } from '../diary/rationTransport';
import { editedAmount } from '../values/amounts';
import { isSupplyCatalogFood } from '../values/foodValues';
import { idOf } from '../values/mealSlots';
import {
  type AddForm,
  EMPTY_FORM,
  fieldsOf,
  helpingOf,
  MIN_QUERY_LENGTH,
  objectionTo,
  ownFoodOf,
  readForm,
  type TypedField,
} from './addForm';
import type { RationDayLoader } from './rationDay';
import { type FoodHits, NO_HITS, type RationState, type RationStore } from './rationState';

const SEARCH_PAUSE_MS = 250;
const SEARCH_LIMIT = 10;

/** Where there are groups, they hold the catalogue's foods. Own foods come first, and so win among doubles. */
async function searchFoods(text: string): Promise<FoodHits> {
  const found = await searchNutritionFoodGroups(text, SEARCH_LIMIT, { includeSupplyProducts: true });
  const groups = filterReadyGroups(found.groups);
  const foods = filterReadyFoods([...found.personal_items, ...found.items]);
  return {
    groups,
    foods: foods.filter(
      (food) => groups.length === 0 || isUserFoodLibraryFood(food) || isSupplyCatalogFood(food),
    ),
  };
}

const queryOf = ({ isAdding, form }: RationState) =>
  isAdding && form.mode === 'search' ? form.searchText.trim() : '';

export function createAddPanel(store: RationStore, transport: RationTransport, day: RationDayLoader) {
  /** What earlier presses on this form have sent, so that a further press makes nothing twice. */
  let failedSave: ConfirmedMealEdit | null = null;
  let ownFood: { content: string; made: JsonRecord | null } | null = null;
  /** The form at its last press. */
  let sent: AddForm | null = null;
  const withRequestId = createRequestIdKeeper(() => makeUserFoodLibraryRequestId('ration_builder'));

  const change = (changes: Partial<AddForm>) => store.set({ form: { ...store.get().form, ...changes } });

  /** 150 g of the food before are not 150 apples. */
  function changeFood(changes: Partial<AddForm>) {
    const { form } = store.get();
    const isOtherUnit = readForm({ ...form, ...changes }).preset.mode !== readForm(form).preset.mode;
    change({ ...changes, ...(isOtherUnit && { amount: '' }) });
  }

  store.watch(
    (state) => [queryOf(state)],
    (state) => {
      const query = queryOf(state);
      if (query.length < MIN_QUERY_LENGTH) return store.set({ hits: NO_HITS });
      store.set({ hits: null });
      let isCurrent = true;
      const stop = after(SEARCH_PAUSE_MS, async () => {
        const hits = await searchFoods(query).catch((error: unknown) => ({
          ...NO_HITS,
          failure: refusalText(error, 'Не удалось выполнить поиск.'),
        }));
        if (isCurrent) store.set({ hits });
      });
      return () => {
        isCurrent = false;
        stop();
      };
    },
  );

  function open(slot: string, form: AddForm) {
    failedSave = ownFood = sent = null;
    store.set({ isAdding: true, wantedSlot: slot, form, error: null });
  }

  // The form stays as it is while its sheet slides away.
  const closeAdd = () => store.set({ isAdding: false });

  async function keepAsOwnFood(form: AddForm): Promise<JsonRecord | null> {
    const food = ownFoodOf(form);
    // Once a failed save has turned the form into an edit, the copy made before still is its food.
    if (!food) return (form.saveToMyFoods && ownFood?.made) || null;
    const content = JSON.stringify([food.title, food.per100, food.source_food_id]);
    if (ownFood?.content !== content) {
      const made = await withRequestId(content, (request_id) =>
        transport.createMyFoodLibraryItem({ ...food, request_id }, day.place().user_id),
      );
      ownFood = { content, made };
    }
    return ownFood.made;
  }

  async function save(form: AddForm, slot: string) {
    const helping = helpingOf(form, await keepAsOwnFood(form));
    const replaced = (failedSave && (await transport.rowLeftBy(failedSave, day.place()))) ?? form.editedItem;
    const earlier = transport.failedEdit();
    try {
      return await transport.saveNutritionItem(
        { ...day.place(), meal_slot: slot, ...helping },
        replaced ? idOf(replaced) : undefined,
      );
    } catch (error) {
      if (transport.failedEdit() !== earlier) failedSave = transport.failedEdit();
      if (replaced) change({ editedItem: replaced });
      throw error;
    }
  }

  async function submitFood() {
    const { isAdding, busy, userId, form, reading, meal } = store.get();
    if (!isAdding || busy) return;
    if (!userId) return alerts.show('Ошибка', 'Не найден user_id профиля.');
    const objection = objectionTo(reading);
    if (objection) return alerts.show(...objection);

    sent = form;
    if (await day.write(() => save(form, meal.slot), 'Не удалось добавить продукт.')) return closeAdd();
    const row = rowLeftBy(failedSave, store.get().dayLog);
    if (row) change({ editedItem: row });
  }

  /** The form's food is in the diary now: a further press would add it again. */
  function closeArrived({ name, grams }: Helping) {
    const pressed = sent && readForm(sent);
    if (pressed?.title !== name || pressed.grams !== grams) return;
    // The next food may be in the form by now.
    if (sent?.editedItem || store.get().reading.title === name) closeAdd();
  }

  return {
    openAdd: (slot: string) => open(slot, EMPTY_FORM),
    closeArrived,
    cancelAdd() {
      const { busy, coached, error } = store.get();
      if (busy) return;
      closeAdd();
      // The food may have arrived all the same, and must be seen before it is added anew.
      if (!coached && error?.of === 'write') void day.load();
    },
    submitFood,

    startEditItem(item: JsonRecord) {
      const fields = { ...fieldsOf(item), amount: editedAmount(item), searchText: readText(item.name) };
      open(store.get().meal.slot, { ...EMPTY_FORM, ...fields, mode: 'manual', editedItem: item });
    },

    pickFood: (food: NutritionFood) =>
      changeFood({ ...fieldsOf(food), pickedFood: food, saveToMyFoods: false }),
    setAddMode: (mode: AddForm['mode']) => change({ mode, ...(mode === 'manual' && { pickedFood: null }) }),
    setField: (field: TypedField, text: string) => change({ [field]: text }),
    setSaveToMyFoods: (saveToMyFoods: boolean) => change({ saveToMyFoods }),
    toggleGroup: (id: string) => change({ expandedGroup: store.get().form.expandedGroup === id ? null : id }),

    /** A picked food goes with its name and values, which would otherwise be saved unseen. */
    setSearchText: (searchText: string) =>
      changeFood({
        searchText,
        expandedGroup: null,
        pickedFood: null,
        ...(store.get().form.pickedFood && fieldsOf(null)),
      }),
  };
}
