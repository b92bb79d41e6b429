/** The form in which a food is added to a planned meal, and what follows from its fields. */
import { roundTo } from '@/lib/numbers';
import type { Helping } from '@/lib/nutrition/confirmedMealEdit';
import type { NewUserFoodLibraryItem } from '@/lib/nutrition/foodLibraryClient';
import { isUserFoodLibraryFood, type NutritionFood } from '@/lib/nutrition/libraryFood';
import { hasMacros, macrosBy } from '@/lib/nutrition/macros';
import { type Macros, normalizeNutritionPer100, type NutritionPer100 } from '@/lib/nutrition/per100';
import { firstText, type JsonRecord, readLenientNumber, readText } from '@/lib/read';
import { rawEquivalentText } from '@/ration/values/foodValues';
import { foodAmountPresetForName, foodAmountToGrams } from './foodAmount';

export interface AddFoodFields {
  foodSearchQ: string;
  foodSearchResults: readonly NutritionFood[];
  /** Each with its `variants`: the ways to prepare one food. */
  foodSearchGroups: readonly JsonRecord[];
  selectedFood: NutritionFood | null;
  foodName: string;
  /** In the unit that goes with the food. */
  foodGrams: string;
  foodKcal100: string;
  foodProtein100: string;
  foodFat100: string;
  foodCarbs100: string;
  saveFoodToLibrary: boolean;
}

/** One for the whole tab: opening it at one meal closes it at another. */
export interface AddFoodForm extends AddFoodFields {
  openAddNutrition: boolean;
  /** The day it was opened for. Midnight may choose another one meanwhile. */
  ymd: string;
  activeAddNutritionMealSlot: string;
  activeAddNutritionMealTitle: string;
}

export const MACRO_FIELDS = {
  kcal: 'foodKcal100',
  protein: 'foodProtein100',
  fat: 'foodFat100',
  carbs: 'foodCarbs100',
} as const;

export type TypedField = 'foodName' | 'foodGrams' | (typeof MACRO_FIELDS)[keyof Macros];

export const NO_HITS = { foodSearchResults: [], foodSearchGroups: [] };
export const NO_VALUES = { foodKcal100: '', foodProtein100: '', foodFat100: '', foodCarbs100: '' };

export const EMPTY_FIELDS: AddFoodFields = {
  ...NO_HITS,
  ...NO_VALUES,
  foodSearchQ: '',
  selectedFood: null,
  foodName: '',
  foodGrams: '',
  saveFoodToLibrary: false,
};

export const CLOSED_FORM: AddFoodForm = {
  ...EMPTY_FIELDS,
  openAddNutrition: false,
  ymd: '',
  activeAddNutritionMealSlot: '',
  activeAddNutritionMealTitle: '',
};

const typedNumber = (text: string) => Math.max(0, readLenientNumber(text) ?? 0);

/** The fields that a picked food fills. The amount typed before stays. */
export function fieldsOfFood(food: NutritionFood): Partial<AddFoodFields> {
  const per100 = normalizeNutritionPer100(food.per100);
  const text = (value: number) => String(value).replace('.', ',');
  return {
    selectedFood: food,
    foodName: readText(food.name),
    foodKcal100: text(per100.kcal),
    foodProtein100: text(per100.protein),
    foodFat100: text(per100.fat),
    foodCarbs100: text(per100.carbs),
    saveFoodToLibrary: false,
  };
}

export function readAddFood(fields: AddFoodFields) {
  const { selectedFood, foodGrams } = fields;
  const typedName = fields.foodName.trim();
  const preset = foodAmountPresetForName(firstText(typedName, selectedFood?.name), selectedFood?.id);
  const grams = foodAmountToGrams(foodGrams, preset);
  const per100: NutritionPer100 = {
    ...normalizeNutritionPer100(selectedFood?.per100),
    ...macrosBy((macro) => typedNumber(fields[MACRO_FIELDS[macro]])),
  };
  return {
    typedName,
    preset,
    grams,
    per100,
    isOwnFood: isUserFoodLibraryFood(selectedFood),
    foodPreview: grams > 0 ? macrosBy((macro) => roundTo((per100[macro] * grams) / 100, 1)) : null,
    foodRawEquivalentHint: rawEquivalentText(selectedFood, grams),
  };
}

/** Why the form can't be sent yet; empty when it can. */
export function objectionTo(form: AddFoodForm): string {
  const { typedName, preset, grams } = readAddFood(form);
  if (!form.activeAddNutritionMealSlot) return 'Не удалось определить приём пищи.';
  if (grams <= 0) return `Укажи количество: ${preset.label}.`;
  return form.selectedFood || typedName ? '' : 'Выбери продукт из поиска или введи название вручную.';
}

const LIBRARY_UNITS = { grams: 'g', ml: 'ml', piece: 'pcs' } as const;

/** Null unless the member asked to keep the food, and it is not theirs already. */
export function ownFoodOf(fields: AddFoodFields): NewUserFoodLibraryItem | null {
  const { typedName, preset, grams, per100, isOwnFood } = readAddFood(fields);
  const { selectedFood } = fields;
  if (!fields.saveFoodToLibrary || isOwnFood) return null;
  return {
    title: firstText(typedName, selectedFood?.name, 'Мой продукт'),
    default_amount: preset.mode === 'grams' ? grams : typedNumber(fields.foodGrams),
    default_unit: LIBRARY_UNITS[preset.mode],
    per100,
    source: selectedFood ? 'fooddb_copy' : 'manual',
    source_food_id: readText(selectedFood?.id) || null,
    tags: ['manual_food'],
  };
}

/** `ownFood` is the copy that was made for the member's foods, if any. */
export function helpingOf(fields: AddFoodFields, ownFood: JsonRecord | null): Helping {
  const { typedName, preset, grams, per100, isOwnFood } = readAddFood(fields);
  const { selectedFood } = fields;
  const ofFood = (field: string) => readText(selectedFood?.[field]) || null;
  const catalogueSource = selectedFood ? 'manual_database' : 'manual_custom';
  return {
    food_id: firstText(ownFood?.library_food_id, selectedFood?.id) || null,
    name: firstText(ownFood?.title, selectedFood?.name, typedName),
    variant_id: ofFood('variant_id'),
    variant_group_id: ofFood('variant_group_id'),
    method: ofFood('method'),
    state: ofFood('state'),
    grams,
    source: ownFood || isOwnFood ? 'user_food_library' : catalogueSource,
    note: preset.mode === 'grams' ? null : `${fields.foodGrams.trim()} ${preset.label}; ${preset.hint}`,
    per100_override: hasMacros(per100) ? per100 : null,
  };
}
