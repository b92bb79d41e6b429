/** The fields that a plan item, a logged item and a catalogue food have in common. */
import { firstPositiveNumber, num } from '@/lib/autoPlan/figures';
import {
  firstPresent,
  firstText,
  firstTextOrNull,
  isRecord,
  type JsonRecord,
  readList,
  readRecord,
} from '@/lib/read';
import type { AutoPlanDraftItem, Weighing } from './draftItem';

/**
 * `grams` and `amount_g` go before the names passed in, and a negative amount becomes 0.
 */
export const gramsOf = (record: unknown, ...otherNames: string[]) =>
  Math.max(0, num(firstPresent(record, ['grams', 'amount_g', ...otherNames])));

/**
 * `position` counts from 0, the placeholder from 1: the first nameless item is "Продукт 1".
 */
export const nameOf = ({ name, title, food_id }: JsonRecord, position: number) =>
  firstText(name, title, food_id, `Продукт ${position + 1}`);

/**
 * An item of unknown weight stays as long as it has calories, so that they are not lost from the
 * meal.
 */
export const isEdible = ({ grams, kcal }: AutoPlanDraftItem) => grams > 0 || kcal > 0;

/**
 * The item's own fields go before those of its raw_equivalent. Amounts are copied without scaling
 * to the item's grams, so a caller that picks another amount has to override them, as
 * draftFromNutritionFood does.
 */
export function weighingOf(item: JsonRecord): Weighing {
  const raw = readRecord(item.raw_equivalent);
  // Turns the 0 that stands for "none stated" into null, so an unknown amount is not taken for a
  // weight of zero.
  const amountOrNull = (...values: unknown[]) => firstPositiveNumber(...values) || null;
  // A raw_equivalent that is not a record becomes null, and the fallbacks to its fields then find
  // nothing.
  return {
    raw_equivalent: isRecord(item.raw_equivalent) ? raw : null,
    display_grams: amountOrNull(item.display_grams, item.display_amount_g),
    display_unit: firstTextOrNull(item.display_unit),
    display_pieces: amountOrNull(item.display_pieces, item.piece_count, item.pieces),
    piece_unit: firstTextOrNull(item.piece_unit),
    display_piece_unit: firstTextOrNull(item.display_piece_unit, item.piece_unit),
    planned_raw_food_id: firstTextOrNull(item.planned_raw_food_id, raw.raw_food_id),
    planned_raw_name: firstTextOrNull(item.planned_raw_name, raw.raw_name),
    planned_raw_grams: amountOrNull(item.planned_raw_grams, raw.raw_grams),
    planned_purchase_food_id: firstTextOrNull(item.planned_purchase_food_id, raw.purchase_food_id),
    planned_purchase_name: firstTextOrNull(item.planned_purchase_name, raw.purchase_name),
    planned_purchase_grams: amountOrNull(item.planned_purchase_grams, raw.purchase_grams),
    purchase_form: item.purchase_form || raw.purchase_form || null,
    purchase_weight_basis: item.purchase_weight_basis || raw.purchase_weight_basis || null,
    yield_contract_version: item.yield_contract_version || raw.yield_contract_version || null,
  };
}

/**
 * Meant for source records, where `state` describes the food. On a draft item without food_state
 * it would return the editing state, such as 'planned'.
 */
export const foodStateOf = ({ food_state, state, raw_equivalent }: JsonRecord) =>
  firstTextOrNull(food_state, state, readRecord(raw_equivalent).state);

/** 0 when the item states none. */
export const groupTotalOf = (item: JsonRecord) =>
  firstPositiveNumber(
    item.group_total_grams,
    item.family_total_grams,
    item.household_total_grams,
    item.total_group_grams,
    item.total_grams,
  );

/**
 * A stated count that is not positive is passed over, and the length of member_portions decides in
 * the end: two portions give 2.
 */
export const groupCountOf = (item: JsonRecord) =>
  firstPositiveNumber(
    item.group_members_count,
    item.family_members_count,
    item.household_members_count,
    readList(item.member_portions).length,
  );

/** Outside a family the two are absent, not 0. */
export const groupFields = (groupTotalGrams: number, groupMembersCount: number) => ({
  ...(groupTotalGrams > 0 && { groupTotalGrams }),
  ...(groupMembersCount > 0 && { groupMembersCount }),
});
