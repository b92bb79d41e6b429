/** Between the items that screens and the service exchange, and the editor's own. */
import { num } from '@/lib/autoPlan/figures';
import type { MealItemSnapshot } from '@/lib/autoPlan/handOff';
import { parseJsonArrayParam } from '@/lib/autoPlan/routeValues';
import { macrosBy } from '@/lib/nutrition/macros';
import { firstText, firstTextOrNull, type JsonRecord, readList, readRecord, readText } from '@/lib/read';
import { type AutoPlanDraftItem, type DraftItems, withoutRemoved } from './draftItem';
import { normalizeDraftPer100, per100ForDraftItem } from './draftMacros';
import {
  foodStateOf,
  gramsOf,
  groupCountOf,
  groupFields,
  groupTotalOf,
  isEdible,
  nameOf,
  weighingOf,
} from './itemFields';

/** Of a route parameter. For a list that is no JSON text any more, see `readSnapshotItems`. */
export const parseSnapshotItems = (param: unknown) => readSnapshotItems(parseJsonArrayParam(param));

/**
 * Drafts are made before the filter runs, so the position in an id is the place in the handed list
 * and does not shift when an unusable entry is dropped.
 */
export function readSnapshotItems(items: unknown): AutoPlanDraftItem[] {
  return readList(items).map(readRecord).map(draftOf).filter(isEdible);
}

/** With ids that begin with the prefix, and so are unique in the whole day. */
export function readMealItems(prefix: string, items: unknown): AutoPlanDraftItem[] {
  // The position added here is counted after that filter. With the prefix lunch, rice handed
  // second behind a dropped entry becomes lunch_rice_1_0.
  return readSnapshotItems(items).map((item, position) => ({
    ...item,
    id: `${prefix}_${item.id}_${position}`,
  }));
}

/**
 * Fields are taken from the first spelling that holds text. A stated macro wins even when it is 0,
 * and a missing one is worked out from the weight: 50 g at 200 kcal per 100 g give 100.
 */
function draftOf(item: JsonRecord, position: number): AutoPlanDraftItem {
  // The second spelling is read when the first is missing or null. An empty per100 object is
  // truthy and therefore hides per_100.
  const per100 = normalizeDraftPer100(item.per100 || item.per_100);
  const grams = gramsOf(item);
  const portions = readList(item.member_portions);
  // This sum stands in when the item states no family total of its own, or states 0.
  const portionGrams = portions.reduce<number>((sum, portion) => sum + gramsOf(portion, 'total_grams'), 0);
  return {
    id: `${firstText(item.id, item.item_id, item.food_id, `planned_${position}`)}_${position}`,
    food_id: firstTextOrNull(item.food_id, item.foodId),
    variant_id: firstTextOrNull(item.variant_id, item.variantId),
    name: nameOf(item, position),
    grams,
    ...macrosBy((name) => num(readRecord(item.macros)[name] ?? (per100[name] * grams) / 100)),
    per100,
    state: 'planned',
    food_method: firstTextOrNull(item.method, item.food_method, readRecord(item.raw_equivalent).method),
    food_state: foodStateOf(item),
    ...weighingOf(item),
    ...groupFields(groupTotalOf(item) || portionGrams, Math.round(groupCountOf(item))),
    member_portions: portions,
    kind: firstText(item.kind, item.role),
    role: readText(item.role),
  };
}

/**
 * The draft's own state is not written, so added and replaced items are read back as planned. What
 * goes out as state is the state of the food.
 */
export function draftItemsSnapshot(items: DraftItems): MealItemSnapshot[] {
  return withoutRemoved(items).map((item) => {
    const { raw_equivalent, ...weighing } = weighingOf(item);
    const method = item.food_method || null;
    const state = item.food_state || null;
    // An item without a food id goes out under its draft id, so that id is its food_id when it is
    // read again. In per100 the second spread has the last word on the macros, while the
    // micronutrients come from the first.
    return {
      id: item.id,
      item_id: item.id,
      food_id: item.food_id || item.id || null,
      variant_id: item.variant_id || null,
      name: item.name,
      title: item.name,
      grams: Math.max(0, item.grams),
      raw_equivalent,
      method,
      food_method: method,
      state,
      food_state: state,
      ...weighing,
      group_total_grams: item.groupTotalGrams || null,
      group_members_count: item.groupMembersCount || null,
      member_portions: item.member_portions ?? [],
      per100: { ...normalizeDraftPer100(item.per100), ...per100ForDraftItem(item) },
      macros: macrosBy((name) => item[name]),
    };
  });
}
