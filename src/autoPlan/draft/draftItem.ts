import { isSamePortion } from '@/lib/nutrition/confirmedMealEdit';
import { sumMacros } from '@/lib/nutrition/macros';
import type { Macros, NutritionPer100 } from '@/lib/nutrition/per100';
import { type JsonRecord, readRecord } from '@/lib/read';

const ITEM_STATES = ['planned', 'added', 'replaced', 'removed'] as const;

/** How the food is shown, weighed raw and bought. All of it is true of one food at one amount only. */
export interface Weighing {
  /** The service's record, handed on unchanged. */
  raw_equivalent: JsonRecord | null;
  display_grams: number | null;
  display_unit: string | null;
  display_pieces: number | null;
  piece_unit: string | null;
  display_piece_unit: string | null;
  planned_raw_food_id: string | null;
  planned_raw_name: string | null;
  planned_raw_grams: number | null;
  planned_purchase_food_id: string | null;
  planned_purchase_name: string | null;
  planned_purchase_grams: number | null;
  purchase_form: unknown;
  purchase_weight_basis: unknown;
  yield_contract_version: unknown;
}

/** One food of a meal as the editor holds it. The macros are those of `grams`. Shared, so never altered. */
export type AutoPlanDraftItem = Readonly<
  Macros &
    Partial<Weighing> & {
      /** Unique within the meal. */
      id: string;
      name: string;
      grams: number;
      /** A removed item stays in the list to be restored, and counts nowhere. */
      state: (typeof ITEM_STATES)[number];
      /** Of the item that this one has replaced. */
      beforeName?: string;
      food_id?: string | null;
      variant_id?: string | null;
      /** Absent when only the macros are known. */
      per100?: NutritionPer100;
      food_method?: string | null;
      food_state?: string | null;
      /** In a family: what all its members eat of it, and how many they are. */
      groupTotalGrams?: number;
      groupMembersCount?: number;
      member_portions?: readonly unknown[];
      kind?: string;
      role?: string;
      /** Of an item of the food log. */
      source?: string;
      note?: string | null;
    }
>;

export type DraftItems = readonly AutoPlanDraftItem[];

export type DraftsBySlot = ReadonlyMap<string, DraftItems>;

export const withoutRemoved = (items: DraftItems) => items.filter(({ state }) => state !== 'removed');

export const hasChanges = (items: DraftItems) => items.some(({ state }) => state !== 'planned');

export const sumDraftItems = (items: DraftItems): Macros => sumMacros(withoutRemoved(items));

/** For a draft that comes back from the disk. */
export function isDraftItem(value: unknown): value is AutoPlanDraftItem {
  const { id, name, state, grams, kcal, protein, fat, carbs } = readRecord(value);
  return (
    [id, name].every((text) => typeof text === 'string') &&
    [grams, kcal, protein, fat, carbs].every(Number.isFinite) &&
    ITEM_STATES.some((known) => known === state)
  );
}

/** The item in a list that may have been loaded anew since, under other ids. */
export function findAgain(items: DraftItems, item: AutoPlanDraftItem): AutoPlanDraftItem | undefined {
  return items.find(({ id }) => id === item.id) ?? items.find((other) => isSamePortion(other, item));
}
