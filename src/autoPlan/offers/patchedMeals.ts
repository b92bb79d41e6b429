import { REPLACE_MEAL_ITEMS } from '@/lib/planMeals/planMealPatch';
import { readRecord, readRecords, readText } from '@/lib/read';
import { type DraftItems, type DraftsBySlot, hasChanges } from '../draft/draftItem';
import { readMealItems } from '../draft/snapshotItems';
import type { EditorCore } from '../state/editorCore';
import { contractTargetSlot } from './contracts';

export const BOTH_OFFERS_HIDDEN = { rebalanceApplied: true, inventoryApplied: true };
export const BOTH_OFFERS_OPEN = { rebalanceApplied: false, inventoryApplied: false };

export function contractRebalancedDraftItems(contract: unknown, slot: string): DraftItems {
  const { operations, materialized_items } = readRecord(contract);
  const items = readRecords(operations).find(({ op }) => readText(op) === REPLACE_MEAL_ITEMS)?.items;
  return readMealItems(`${slot || 'meal'}_rebalance`, Array.isArray(items) ? items : materialized_items);
}

/** A patch without items changes nothing on the screen. Of two for one meal the later holds. */
export function patchedMeals(patches: readonly (readonly [slot: string, contract: unknown])[]): DraftsBySlot {
  const meals = patches.map(
    ([slot, contract]) => [slot, contractRebalancedDraftItems(contract, slot)] as const,
  );
  return new Map(meals.filter(([slot, items]) => slot && items.length > 0));
}

/** A contract that names no meal is for the one in view. */
export function offeredMeals(editor: EditorCore, contracts: readonly unknown[]): DraftsBySlot {
  const { selectedSlot } = editor.get();
  return patchedMeals(contracts.map((contract) => [contractTargetSlot(contract) || selectedSlot, contract]));
}

export function shownBefore(editor: EditorCore, meals: DraftsBySlot): DraftsBySlot {
  return new Map([...meals.keys()].map((slot) => [slot, editor.draftOfSlot(slot)]));
}

/** They take the place of the member's earlier edits. Also turns to the first of them, so that the change is seen. */
export function revealMeals(editor: EditorCore, meals: DraftsBySlot) {
  const [selectedSlot] = meals.keys();
  if (!selectedSlot) return;
  for (const slot of meals.keys()) editor.dropDraft(slot);
  editor.showSlotDrafts(meals);
  editor.set({ selectedSlot });
}

/** An edit that the offer had displaced is the member's draft again. One made on top of the offer stays. */
export function putMealsBack(editor: EditorCore, previous: DraftsBySlot) {
  for (const [slot, items] of previous) {
    if (editor.isEdited(slot)) continue;
    if (hasChanges(items)) editor.setDraft(items, slot);
    else editor.showSlotDrafts([[slot, items]]);
  }
}
