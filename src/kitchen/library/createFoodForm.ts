/*
 * Holds what is typed about a food, checks it and saves it as a new food or as a change to an
 * existing one. The sheet reads the store and calls its methods. While a save runs, changes,
 * closing and a second submit are ignored, so the texts stay the ones that were sent. After a
 * success the form is blank and closed, and the caller's onSaved runs.
 */
import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import {
  createMyFoodLibraryItem,
  makeUserFoodLibraryRequestId,
  updateMyFoodLibraryItem,
} from '@/lib/nutrition/foodLibraryClient';
import { macrosBy } from '@/lib/nutrition/macros';
import { createRequestIdKeeper } from '@/lib/requestIdKeeper';
import { alerts } from '@/platform/alerts';
import { MACRO_NAMES, macroTextsBy } from '../macroTexts';
import { numInput } from '../numInput';
import type { FoodUnit, OwnFood } from './kitchenLists';

/**
 * The starting state, and the one after each successful save. A null edited means that the food is
 * new.
 */
const BLANK = {
  titleText: '',
  brandText: '',
  amountText: '',
  unit: 'g' as FoodUnit,
  macroTexts: macroTextsBy(() => ''),
  isOpen: false,
  foodSaving: false,
  errorText: '',
  edited: null as OwnFood | null,
};

export type FoodForm = ReturnType<typeof createFoodForm>;

/**
 * A macro of zero opens as an empty field, and a missing amount does too.
 */
const textsOf = (food: OwnFood) => ({
  titleText: food.title,
  brandText: food.brand,
  amountText: String(food.amount ?? ''),
  unit: food.unit,
  macroTexts: macroTextsBy((name) => String(food.per100[name] || '')),
});

/**
 * An empty amount means no usual portion and is sent as null. Text that is no number must not pass
 * for that: it goes through numInput and is stopped by the check in submit.
 */
function fieldsOf(typed: typeof BLANK) {
  const macros = macrosBy((name) => numInput(typed.macroTexts[name]));
  return {
    title: typed.titleText.trim(),
    brand: typed.brandText.trim() || null,
    default_amount: typed.amountText.trim() ? numInput(typed.amountText) : null,
    default_unit: typed.unit,
    // Fibre and the like have no fields here, and must outlast an edit.
    per100: { ...typed.edited?.per100, ...macros },
  };
}

export function createFoodForm(onSaved: () => Promise<unknown>) {
  const form = createStore(BLANK);
  // A press after a lost answer repeats the request id, so the food isn't added twice. Once a save
  // has succeeded, the same fields make another food.
  const withRequestId = createRequestIdKeeper(() => makeUserFoodLibraryRequestId('food_library_screen'));

  function change(texts: Partial<ReturnType<typeof textsOf>>) {
    // It would not be sent.
    if (!form.get().foodSaving) form.patch(texts);
  }

  /** A new food that was begun and put aside is still there. */
  function startNew() {
    // Only an edit is wiped; its texts must not turn into a new food.
    if (form.get().edited) form.set(BLANK);
    form.patch({ isOpen: true });
  }

  function startEdit(food: OwnFood) {
    // The blank state goes first, to clear an old error, and this also replaces a new food that
    // was put aside.
    form.set({ ...BLANK, isOpen: true, edited: food, ...textsOf(food) });
  }

  function close() {
    if (!form.get().foodSaving) form.patch({ isOpen: false, errorText: '' });
  }

  async function submit() {
    const typed = form.get();
    if (typed.foodSaving || !typed.isOpen) return;
    const fields = fieldsOf(typed);
    if (!fields.title) return alerts.show('Не хватает данных', 'Укажи название продукта.');
    if (!MACRO_NAMES.some((name) => fields.per100[name] > 0)) {
      return alerts.show('Не хватает данных', 'Укажи КБЖУ на 100 г продукта.');
    }
    if (fields.default_amount !== null && fields.default_amount <= 0) {
      return alerts.show('Проверь порцию', 'Обычная порция должна быть больше нуля.');
    }

    form.patch({ foodSaving: true, errorText: '' });
    try {
      // An update names its food by id, so repeating it can't create a second one and it needs no
      // request id.
      if (typed.edited) await updateMyFoodLibraryItem(typed.edited.id, fields);
      else
        await withRequestId(fields, (request_id) =>
          createMyFoodLibraryItem({ ...fields, source: 'manual', tags: ['manual_food'], request_id }),
        );
    } catch (error) {
      // The sheet stays open with its texts, ready for another press.
      return form.patch({
        foodSaving: false,
        errorText: refusalText(error, 'Не удалось сохранить продукт.'),
      });
    }
    // This closes the sheet before the lists are loaded again. The reload is outside the try, so
    // its failure isn't reported as a failed save.
    form.set(BLANK);
    await onSaved();
  }

  return {
    get: form.get,
    subscribe: form.subscribe,
    change,
    startNew,
    startEdit,
    close,
    submit,
  };
}
