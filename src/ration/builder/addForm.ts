/** The form in which a food is added or edited, and what follows from its fields. */
import type { Helping } from '@/lib/nutrition/confirmedMealEdit';
import type { NewUserFoodLibraryItem } from '@/lib/nutrition/foodLibraryClient';
import { isUserFoodLibraryFood, type NutritionFood } from '@/lib/nutrition/libraryFood';
import { hasMacros, macrosBy } from '@/lib/nutrition/macros';
import { type Macros, type NutritionPer100, per100Of } from '@/lib/nutrition/per100';
import { firstText, type JsonRecord, readText } from '@/lib/read';
import { MAX_PORTION_GRAMS, typedGrams, unitPresetForName } from '../values/amounts';
import {
  inferManualSugarPer100,
  isSupplyCatalogFood,
  macroForGrams,
  n,
  normalizePer100,
} from '../values/foodValues';

export const MIN_QUERY_LENGTH = 2;

export type TypedField = 'name' | 'amount' | keyof Macros;
export const TYPED_FIELDS: TypedField[] = ['name', 'amount', 'kcal', 'protein', 'fat', 'carbs'];

/** The macros are per 100 g. */
export interface AddForm extends Record<TypedField, string> {
  mode: 'search' | 'manual';
  searchText: string;
  expandedGroup: string | null;
  pickedFood: NutritionFood | null;
  saveToMyFoods: boolean;
  editedItem: JsonRecord | null;
}

/** The name and the values of a food as the fields show them: 0 is left blank. */
export function fieldsOf(food: JsonRecord | null) {
  const { kcal, protein, fat, carbs } = normalizePer100(per100Of(food));
  const text = (value: number) => (value ? String(value).replace('.', ',') : '');
  return {
    name: readText(food?.name),
    kcal: text(kcal),
    protein: text(protein),
    fat: text(fat),
    carbs: text(carbs),
  };
}

export const EMPTY_FORM: AddForm = {
  ...fieldsOf(null),
  amount: '',
  mode: 'search',
  searchText: '',
  expandedGroup: null,
  pickedFood: null,
  saveToMyFoods: false,
  editedItem: null,
};

export type FormReading = ReturnType<typeof readForm>;

export function readForm(form: AddForm) {
  const food = form.pickedFood ?? form.editedItem;
  // What was typed by hand is out of sight in a search, and would be added unseen.
  const title = form.mode === 'manual' || food ? firstText(form.name, form.pickedFood?.name) : '';
  const preset = unitPresetForName(
    title || (form.mode === 'search' ? form.searchText : ''),
    isSupplyCatalogFood(food),
  );
  const grams = typedGrams(form.amount, preset);
  const per100: NutritionPer100 = {
    ...normalizePer100(per100Of(food)),
    ...macrosBy((name) => n(form[name])),
  };
  const sugar = inferManualSugarPer100(title, per100);
  if (sugar !== undefined) per100.sugar_g = sugar;
  return {
    title,
    preset,
    grams,
    per100,
    preview: grams > 0 && hasMacros(per100) ? macroForGrams(per100, grams) : null,
  };
}

/** The title and the text of the alert, for a form that can't be saved. */
export function objectionTo({ title, preset, grams, per100 }: FormReading): [string, string] | null {
  const lacking = 'Не хватает данных';
  if (!title) return [lacking, 'Укажи название продукта или выбери продукт из базы.'];
  if (grams <= 0)
    return [lacking, preset.mode === 'piece' ? 'Укажи количество в штуках.' : 'Укажи граммы продукта.'];
  if (grams > MAX_PORTION_GRAMS) return ['Проверь количество', 'Слишком большая порция.'];
  return hasMacros(per100) ? null : [lacking, 'Укажи ккал и БЖУ на 100 г.'];
}

/** Null unless the member asked to keep the food, and it is not theirs already. */
export function ownFoodOf(form: AddForm): NewUserFoodLibraryItem | null {
  const { pickedFood: food } = form;
  if (!form.saveToMyFoods || form.editedItem || isUserFoodLibraryFood(food)) return null;
  const { title, preset, grams, per100 } = readForm(form);
  const isCounted = preset.mode === 'piece';
  const copied = isSupplyCatalogFood(food) ? 'supply_catalog_copy' : 'fooddb_copy';
  return {
    title,
    default_amount: isCounted ? n(form.amount) : grams,
    default_unit: isCounted ? 'pcs' : 'g',
    per100,
    source: food ? copied : 'manual',
    source_food_id: readText(food?.id) || null,
    tags: ['manual_food'],
  };
}

function sourceOf({ pickedFood: food, editedItem }: AddForm, ownFood: JsonRecord | null): string {
  if (ownFood || isUserFoodLibraryFood(food)) return 'user_food_library';
  if (!food) return firstText(editedItem?.source, 'manual_custom');
  return isSupplyCatalogFood(food) ? 'supply_catalog' : 'manual_database';
}

/** `ownFood` is the copy that was made for the member's foods, if any. */
export function helpingOf(form: AddForm, ownFood: JsonRecord | null): Helping {
  const { pickedFood: food } = form;
  const { title, preset, grams, per100 } = readForm(form);
  const ofFood = (field: string) => readText(food?.[field]) || null;
  return {
    food_id: firstText(ownFood?.library_food_id, food?.id, form.editedItem?.food_id) || null,
    name: firstText(ownFood?.title, food?.name, title),
    variant_id: ofFood('variant_id'),
    variant_group_id: ofFood('variant_group_id'),
    method: ofFood('method'),
    state: ofFood('state'),
    grams,
    source: sourceOf(form, ownFood),
    note: preset.mode === 'piece' ? `${form.amount} ${preset.label}; ${preset.hint}` : null,
    per100_override: per100,
  };
}
