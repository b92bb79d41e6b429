/** What Today and the plan tab both tell the editor about a food, so that a meal reads the same from either. */
import { firstTextOrNull, isRecord, type JsonRecord, readLenientNumber, readList, readRecord } from '../read';
import { firstPositiveNumber } from './figures';
import { itemGrams, portionsOfItem } from './mealItems';

/** How the food is cooked, counted and bought. */
export function weighingFields(item: JsonRecord) {
  // An item's own fields go before those of its raw equivalent, which only fill gaps.
  const raw = readRecord(item.raw_equivalent);
  const method = firstTextOrNull(item.method, item.food_method, raw.method);
  const state = firstTextOrNull(item.state, item.food_state, raw.state);
  // Method and state are each given under two names with the same value. For the numbers, `??`
  // picks the source before it is read: a `display_grams` that is present is used even if
  // `ready_grams` would be the better figure.
  return {
    method,
    state,
    food_method: method,
    food_state: state,
    display_grams: readLenientNumber(item.display_grams ?? item.display_amount_g ?? item.ready_grams),
    display_unit: firstTextOrNull(item.display_unit),
    display_pieces: readLenientNumber(item.display_pieces ?? item.piece_count ?? item.pieces),
    piece_unit: firstTextOrNull(item.piece_unit),
    display_piece_unit: firstTextOrNull(item.display_piece_unit, item.piece_unit),
    planned_raw_food_id: firstTextOrNull(item.planned_raw_food_id, raw.raw_food_id),
    planned_raw_name: firstTextOrNull(item.planned_raw_name, raw.raw_name),
    planned_raw_grams: readLenientNumber(item.planned_raw_grams ?? raw.raw_grams),
    planned_purchase_food_id: firstTextOrNull(item.planned_purchase_food_id, raw.purchase_food_id),
    planned_purchase_name: firstTextOrNull(item.planned_purchase_name, raw.purchase_name),
    planned_purchase_grams: readLenientNumber(item.planned_purchase_grams ?? raw.purchase_grams),
    purchase_form: item.purchase_form ?? raw.purchase_form ?? null,
    purchase_weight_basis: item.purchase_weight_basis ?? raw.purchase_weight_basis ?? null,
    yield_contract_version: item.yield_contract_version ?? raw.yield_contract_version ?? null,
    raw_equivalent: isRecord(item.raw_equivalent) ? raw : null,
  };
}

/** What the whole family eats of the item at that position of the meal. */
export function familyFields(item: JsonRecord, position: number, meal: unknown) {
  // The item's own portions are passed on unchanged. Otherwise they are gathered from the meal by
  // position or identity, without the members who eat none.
  const own = readList(item.member_portions);
  const portions = own.length > 0 ? own : portionsOfItem(meal, item, position, itemGrams);
  // Stated totals are tried in this order and the sum of portions comes last. Without a stated
  // total, portions of 80.5 and 120 give 200.5.
  const totalGrams = firstPositiveNumber(
    item.group_total_grams,
    item.family_total_grams,
    item.household_total_grams,
    item.total_group_grams,
    portions.map(itemGrams).reduce((sum, grams) => sum + grams, 0),
  );
  // The number of portions is the last resort, so members left out of the portions are not counted
  // then.
  const membersCount = firstPositiveNumber(
    item.group_members_count,
    item.family_members_count,
    item.household_members_count,
    portions.length,
  );
  // The `group_` and `family_` fields carry the worked-out figures, with 0 given as null. The
  // `household_` fields, `total_group_grams` and `total_grams` repeat only what the item states,
  // so they can be null beside a known total.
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
