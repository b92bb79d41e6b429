/*
 * Reads the service's answer to a recipe calculation into a flat shape with figures per 100 g, per
 * portion, per ingredient and per family member. `readCalculation` does the whole walk, with
 * helpers for macros and weighing notes, which occur in several places. The type is derived from
 * its result, so a field added there is in the type at once.
 */
import { macrosBy } from '@/lib/nutrition/macros';
import type { Macros } from '@/lib/nutrition/per100';
import { clamp } from '@/lib/numbers';
import {
  firstText,
  isRecord,
  readLenientNumber,
  readList,
  readPath,
  readRecord,
  readRecords,
  readText,
  readTexts,
} from '@/lib/read';

export type RecipeCalculation = ReturnType<typeof readCalculation>;

/**
 * Macros that are missing as a whole give null, but a single missing one within a record counts as
 * 0.
 */
function readMacros(value: unknown): Macros | null {
  return isRecord(value) ? macrosBy((name) => readLenientNumber(value[name]) ?? 0) : null;
}

/**
 * A note comes either as a record, whose text goes before its title, or as plain text.
 */
const weighingNoteText = (note: unknown) =>
  isRecord(note) ? firstText(note.text, note.title) : readText(note);

/** A figure that the service left out stays null. */
export function readCalculation(value: unknown) {
  const sent = readRecord(value);
  // Read once, because the status, the notes and the lines below all come from this record.
  const nutrients = readRecord(readPath(sent, 'totals.nutrients'));
  // Percentages are rounded and held within 0 to 100, so 137.6 becomes 138 and then 100, and a
  // missing one becomes 0. Ingredient grams prefer the scaled figure over the base one. Names fall
  // back to the id and then to a general word, or for the family to a number counted from 1.
  return {
    servings: readLenientNumber(sent.base_servings),
    method: readText(readPath(sent, 'cooking.method')),
    readyGrams: readLenientNumber(readPath(sent, 'cooking.estimated_ready_yield_g')),
    per100: readMacros(readPath(sent, 'totals.per_100_ready')),
    perPortion: readMacros(readPath(sent, 'totals.per_portion_unit.macros')),
    lacksNutrientData: nutrients.status === 'no_nutrient_data',
    hasUnknownNutrients: readList(nutrients.notes).length > 0,
    nutrients: readRecords(nutrients.nutrients).map((line) => ({
      id: readText(line.nutrient_id),
      title: firstText(line.title, line.nutrient_id, 'Нутриент'),
      total: readLenientNumber(line.total),
      unit: readText(line.unit),
      percent: clamp(Math.round(readLenientNumber(line.percent) ?? 0), 0, 100),
    })),
    ingredients: readRecords(sent.ingredients).map((item) => ({
      name: firstText(item.name, item.food_id, 'Ингредиент'),
      grams: readLenientNumber(item.scaled_grams ?? item.base_grams),
      kcal: readLenientNumber(readPath(item, 'macros.kcal')),
      note: weighingNoteText(item.weighing_note),
    })),
    shoppingItems: readRecords(sent.shopping_items).map((item) => ({
      name: firstText(item.name, item.food_id, 'Продукт'),
      grams: readLenientNumber(item.grams),
      note: weighingNoteText(item.weighing_note),
    })),
    familyPortions: readRecords(sent.family_portions).map((portion, index) => ({
      name: firstText(portion.display_name, portion.member_name, portion.name, `Участник ${index + 1}`),
      grams: readLenientNumber(portion.ready_grams_per_meal),
      macros: readMacros(portion.macros_per_meal),
    })),
    notes: readTexts(sent.notes),
  };
}
