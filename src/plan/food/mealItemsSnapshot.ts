import { firstPositiveNumber } from '@/lib/autoPlan/figures';
import type { MealItemSnapshot } from '@/lib/autoPlan/handOff';
import { portionsOfItem } from '@/lib/autoPlan/mealItems';
import { NUTRITION_OPTIONAL_PER100_KEYS, type NutritionPer100 } from '@/lib/nutrition/per100';
import { firstText, isRecord, type JsonRecord, readLenientNumber, readList, readRecord } from '@/lib/read';
import { getItemMacros, itemGrams, itemPer100, readMacros } from '../itemMacros';
import { foodPrimaryDisplayName } from './foodNames';

const textOrNull = (...values: unknown[]) => firstText(...values) || null;

/** The meal's foods in the one form the editor reads. What has no weight cannot be edited and is left out. */
export function mealItemsSnapshot(items: readonly JsonRecord[], meal: unknown): MealItemSnapshot[] {
  return items.map((item, position) => itemSnapshot(item, position, meal)).filter(({ grams }) => grams > 0);
}

function itemSnapshot(item: JsonRecord, position: number, meal: unknown): MealItemSnapshot {
  const foodId = textOrNull(item.food_id, item.id, item.item_id);
  const id = firstText(item.item_id, item.id, foodId, `item_${position}`);
  const name = foodPrimaryDisplayName(item);
  return {
    id,
    item_id: id,
    food_id: foodId,
    variant_id: textOrNull(item.variant_id, item.replacementVariantId),
    name,
    title: name,
    grams: itemGrams(item),
    ...weighingFields(item),
    per100: per100Of(item),
    macros: getItemMacros(item),
    note: textOrNull(item.note),
    weighing_note: item.weighing_note ?? null,
    raw_equivalent: isRecord(item.raw_equivalent) ? item.raw_equivalent : null,
    ...familyFields(item, position, meal),
  };
}

/** How the food is cooked, counted and bought. */
function weighingFields(item: JsonRecord) {
  const raw = readRecord(item.raw_equivalent);
  const method = textOrNull(item.method, item.food_method, raw.method);
  const state = textOrNull(item.state, item.food_state, raw.state);
  return {
    method,
    state,
    food_method: method,
    food_state: state,
    display_grams: readLenientNumber(item.display_grams ?? item.display_amount_g ?? item.ready_grams),
    display_unit: textOrNull(item.display_unit),
    display_pieces: readLenientNumber(item.display_pieces ?? item.piece_count ?? item.pieces),
    piece_unit: textOrNull(item.piece_unit),
    display_piece_unit: textOrNull(item.display_piece_unit, item.piece_unit),
    planned_raw_food_id: textOrNull(item.planned_raw_food_id, raw.raw_food_id),
    planned_raw_name: textOrNull(item.planned_raw_name, raw.raw_name),
    planned_raw_grams: readLenientNumber(item.planned_raw_grams ?? raw.raw_grams),
    planned_purchase_food_id: textOrNull(item.planned_purchase_food_id, raw.purchase_food_id),
    planned_purchase_name: textOrNull(item.planned_purchase_name, raw.purchase_name),
    planned_purchase_grams: readLenientNumber(item.planned_purchase_grams ?? raw.purchase_grams),
    purchase_form: item.purchase_form ?? raw.purchase_form ?? null,
    purchase_weight_basis: item.purchase_weight_basis ?? raw.purchase_weight_basis ?? null,
    yield_contract_version: item.yield_contract_version ?? raw.yield_contract_version ?? null,
  };
}

function per100Of(item: JsonRecord): NutritionPer100 {
  const source = readRecord(itemPer100(item));
  const per100: NutritionPer100 = readMacros(source);
  for (const nutrient of NUTRITION_OPTIONAL_PER100_KEYS) {
    const value = readLenientNumber(source[nutrient]);
    if (value !== null) per100[nutrient] = value;
  }
  return per100;
}

function familyFields(item: JsonRecord, position: number, meal: unknown) {
  const own = readList(item.member_portions);
  const portions = own.length > 0 ? own : memberPortionsForMealItem(meal, item, position);
  const totalGrams = firstPositiveNumber(
    item.group_total_grams,
    item.family_total_grams,
    item.household_total_grams,
    item.total_group_grams,
    portions.map(itemGrams).reduce((sum, grams) => sum + grams, 0),
  );
  const membersCount = firstPositiveNumber(
    item.group_members_count,
    item.family_members_count,
    item.household_members_count,
    portions.length,
  );
  return {
    group_total_grams: totalGrams || null,
    family_total_grams: totalGrams || null,
    household_total_grams: item.household_total_grams ?? null,
    total_group_grams: item.total_group_grams ?? null,
    total_grams: item.total_grams ?? null,
    group_members_count: Math.round(membersCount) || null,
    family_members_count: Math.round(membersCount) || null,
    household_members_count: item.household_members_count ?? null,
    member_portions: portions,
  };
}

function memberPortionsForMealItem(meal: unknown, item: JsonRecord, position: number) {
  return portionsOfItem(meal, item, position, itemGrams);
}
