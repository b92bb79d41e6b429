import { refusalText } from '@/lib/failureText';
import type { ConfirmedMealEdit, Helping } from '@/lib/nutrition/confirmedMealEdit';
import { makeUserFoodLibraryRequestId } from '@/lib/nutrition/foodLibraryClient';
import { searchNutritionFoodGroups } from '@/lib/nutrition/foodSearch';
import { isUserFoodLibraryFood, type NutritionFood } from '@/lib/nutrition/libraryFood';
import { filterReadyFoods, filterReadyGroups } from '@/lib/nutrition/readyFoods';
import { type JsonRecord, readText } from '@/lib/read';
import { createRequestIdKeeper } from '@/lib/requestIdKeeper';
import { ownIdentity } from '@/lib/session/authSession';
import { after, whileCurrent } from '@/lib/watchedStore';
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
  TYPED_FIELDS,
  type TypedField,
} from './addForm';
import type { RationDayLoader } from './rationDay';
import { type FoodHits, NO_HITS, type RationState, type RationStore } from './rationState';
import { textsOf, typedHelping } from './typedHelping';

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
  let ownFood: { content: string; requestId: string; made: JsonRecord | null } | null = null;
  /** A food typed in by hand: it outlives a stray press of the back button, and a killed app. */
  let typed: AddForm | null = null;
  let typist = '';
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

  function keepTyped(requestId = '') {
    const { form } = store.get();
    if (form.mode !== 'manual' || form.editedItem) return;
    if (!TYPED_FIELDS.some((field) => form[field])) return forgetTyped();
    typed = { ...EMPTY_FORM, ...textsOf(form), mode: 'manual', isRecalled: true };
    typedHelping.keep(typist, { texts: textsOf(form), requestId, failedSave });
  }

  function forgetTyped() {
    typed = null;
    typedHelping.drop(typist);
  }

  function type(changes: Partial<AddForm>) {
    withRequestId.recall('');
    change(changes);
    keepTyped();
  }

  store.watch(
    () => [],
    () =>
      whileCurrent(async (isCurrent) => {
        typist = await ownIdentity();
        const kept = await typedHelping.read(typist);
        if (!kept || typed || !isCurrent()) return;
        withRequestId.recall(kept.requestId);
        typed = { ...EMPTY_FORM, ...kept.texts, mode: 'manual', isRecalled: true };
        const { isAdding, ymd } = store.get();
        if (!isAdding && kept.failedSave?.meal.ymd === ymd) failedSave = kept.failedSave;
      }),
  );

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
    if (!form.isRecalled) failedSave = ownFood = sent = null;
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
      ownFood = await withRequestId(content, async (requestId) => {
        keepTyped(requestId);
        const item = { ...food, request_id: requestId };
        const made = await transport.createMyFoodLibraryItem(item, day.place().user_id);
        return { content, requestId, made };
      });
    }
    return ownFood.made;
  }

  async function save(form: AddForm, slot: string) {
    const helping = helpingOf(form, await keepAsOwnFood(form));
    // A draft that was left and opened again may have become another food, which comes beside the first.
    if (form.isRecalled && failedSave?.add?.name !== helping.name) failedSave = null;
    const replaced = (failedSave && (await transport.rowLeftBy(failedSave, day.place()))) ?? form.editedItem;
    const earlier = transport.failedEdit();
    await transport.settle(day.place());
    // From here on the save itself outlives the app.
    if (!form.editedItem) forgetTyped();
    try {
      return await transport.saveNutritionItem(
        { ...day.place(), meal_slot: slot, ...helping },
        replaced ? idOf(replaced) : undefined,
      );
    } catch (error) {
      if (transport.failedEdit() !== earlier) failedSave = transport.failedEdit();
      if (replaced) change({ editedItem: replaced });
      keepTyped(ownFood?.requestId);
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
    if (!row) return;
    if (!store.get().form.editedItem) forgetTyped();
    change({ editedItem: row });
  }

  /** The form's food is in the diary now: a further press would add it again. */
  function closeArrived({ name, grams }: Helping) {
    const isIt = (form: AddForm) => readForm(form).title === name;
    const holdsIt = [sent, typed].some((form) => form && isIt(form) && readForm(form).grams === grams);
    if (!holdsIt) return;
    if (!sent?.editedItem && typed && isIt(typed)) forgetTyped();
    // The next food may be in the form by now.
    if (sent?.editedItem || isIt(store.get().form)) closeAdd();
  }

  function leaveAdd() {
    const { busy, coached, error } = store.get();
    if (busy) return;
    closeAdd();
    // The food may have arrived all the same, and must be seen before it is added anew.
    if (!coached && error?.of === 'write') void day.load();
  }

  return {
    openAdd(slot: string) {
      // What has arrived after all stands in the list, and is a draft no more.
      const isOfDraft = failedSave?.add?.name === typed?.name.trim();
      if (isOfDraft && rowLeftBy(failedSave, store.get().dayLog)) forgetTyped();
      open(slot, typed ?? EMPTY_FORM);
    },
    leaveAdd,
    closeArrived,
    cancelAdd() {
      const { busy, form } = store.get();
      if (!busy && !form.editedItem) forgetTyped();
      leaveAdd();
    },
    discardTyped() {
      forgetTyped();
      failedSave = ownFood = null;
      change({ ...EMPTY_FORM, mode: 'manual' });
    },
    submitFood,

    startEditItem(item: JsonRecord) {
      const fields = { ...fieldsOf(item), amount: editedAmount(item), searchText: readText(item.name) };
      open(store.get().meal.slot, { ...EMPTY_FORM, ...fields, mode: 'manual', editedItem: item });
    },

    pickFood: (food: NutritionFood) =>
      changeFood({ ...fieldsOf(food), pickedFood: food, saveToMyFoods: false }),
    setAddMode: (mode: AddForm['mode']) => type({ mode, ...(mode === 'manual' && { pickedFood: null }) }),
    setField: (field: TypedField, text: string) => type({ [field]: text }),
    setSaveToMyFoods: (saveToMyFoods: boolean) => type({ saveToMyFoods }),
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
