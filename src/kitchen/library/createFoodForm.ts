import { changedFields } from '@/lib/changedFields';
import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import {
  createMyFoodLibraryItem,
  makeUserFoodLibraryRequestId,
  updateMyFoodLibraryItem,
} from '@/lib/nutrition/foodLibraryClient';
import { macrosBy } from '@/lib/nutrition/macros';
import { createRequestIdKeeper } from '@/lib/requestIdKeeper';
import { ownIdentity } from '@/lib/session/authSession';
import { alerts } from '@/platform/alerts';
import { MACRO_NAMES, macroTextsBy } from '../macroTexts';
import { numInput } from '../numInput';
import { entriesOf, kitchenLists, type OwnFood } from './kitchenLists';
import { type OwnFoodTexts, typedOwnFood } from './typedOwnFood';

const NO_TEXTS: OwnFoodTexts = {
  titleText: '',
  brandText: '',
  amountText: '',
  unit: 'g',
  macroTexts: macroTextsBy(() => ''),
};

const BLANK = {
  ...NO_TEXTS,
  isOpen: false,
  foodSaving: false,
  errorText: '',
  edited: null as OwnFood | null,
  /** The texts were typed before the kitchen was opened. */
  isRecalled: false,
};

export type FoodForm = ReturnType<typeof createFoodForm>;

const textsOf = (food: OwnFood) => ({
  titleText: food.title,
  brandText: food.brand,
  amountText: String(food.amount ?? ''),
  unit: food.unit,
  macroTexts: macroTextsBy((name) => String(food.per100[name] || '')),
});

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

/** The whole food is sent, and another phone may have changed what was left alone here. */
async function overLatest(typed: typeof BLANK, edited: OwnFood): Promise<typeof BLANK> {
  await kitchenLists.foods.load();
  const latest = entriesOf(kitchenLists.foods.get()).find(({ id }) => id === edited.id) ?? edited;
  const [opened, now] = [textsOf(edited), textsOf(latest)];
  return {
    ...typed,
    ...now,
    ...changedFields(typed, { ...typed, ...opened }),
    macroTexts: { ...now.macroTexts, ...changedFields(typed.macroTexts, opened.macroTexts) },
    edited: latest,
  };
}

export function createFoodForm(onSaved: () => Promise<unknown>) {
  const form = createStore(BLANK);
  const withRequestId = createRequestIdKeeper(() => makeUserFoodLibraryRequestId('food_library_screen'));
  let userId = '';

  const resetForm = () => form.set(BLANK);

  async function recall() {
    userId = await ownIdentity();
    const typed = await typedOwnFood.read(userId);
    const { isOpen } = form.get();
    if (!typed || isOpen || isTyped()) return;
    withRequestId.recall(typed.requestId);
    form.patch({ ...typed.texts, isRecalled: true });
  }

  const textsNow = (): OwnFoodTexts => {
    const { titleText, brandText, amountText, unit, macroTexts } = form.get();
    return { titleText, brandText, amountText, unit, macroTexts };
  };
  const isTyped = () => JSON.stringify(textsNow()) !== JSON.stringify(NO_TEXTS);

  function keep(requestId = '') {
    if (form.get().edited) return;
    if (isTyped()) typedOwnFood.keep(userId, { texts: textsNow(), requestId });
    else typedOwnFood.drop(userId);
  }

  function change(texts: Partial<OwnFoodTexts>) {
    // It would be neither sent nor kept.
    if (form.get().foodSaving) return;
    withRequestId.recall('');
    form.patch(texts);
    keep();
  }

  function discard() {
    typedOwnFood.drop(userId);
    withRequestId.recall('');
    form.patch({ ...NO_TEXTS, isRecalled: false, errorText: '' });
  }

  /** A new food that was begun and put aside is still there. */
  async function startNew() {
    if (form.get().edited) {
      resetForm();
      await recall();
    }
    form.patch({ isOpen: true });
  }

  function startEdit(food: OwnFood) {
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
      const { edited } = typed;
      if (edited) await updateMyFoodLibraryItem(edited.id, fieldsOf(await overLatest(typed, edited)));
      else {
        await withRequestId(fields, (request_id) => {
          keep(request_id);
          return createMyFoodLibraryItem({ ...fields, source: 'manual', tags: ['manual_food'], request_id });
        });
        typedOwnFood.drop(userId);
      }
    } catch (error) {
      return form.patch({
        foodSaving: false,
        errorText: refusalText(error, 'Не удалось сохранить продукт.'),
      });
    }
    resetForm();
    await onSaved();
  }

  return {
    get: form.get,
    subscribe: form.subscribe,
    recall,
    change,
    discard,
    startNew,
    startEdit,
    close,
    submit,
  };
}
