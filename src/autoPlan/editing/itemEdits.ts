/** An edit goes into the draft until the meal is confirmed, and straight to the food log after that. */
import { clock } from '@/lib/clock';
import { refusalText } from '@/lib/failureText';
import { knownUnsettledEdit } from '@/lib/nutrition/confirmedMealEdit';
import { alerts } from '@/platform/alerts';
import { type AutoPlanDraftItem, type DraftItems, findAgain } from '../draft/draftItem';
import type { EditorCore } from '../state/editorCore';
import { reloadOutdatedPlan } from './confirmMeal';
import { editConfirmedMeal, followMealEdits, type MealEdit } from './loggedMeal';

interface Sheets {
  clearAddSheet(): void;
  clearReplacement(): void;
}

interface ItemEdit extends MealEdit {
  /**
   * Gets all shown items, removed ones included, and returns a new list. It is used only while the
   * meal is unconfirmed.
   */
  inDraft: (items: DraftItems) => DraftItems;
  closeSheet?: () => void;
  failure: string;
}

export function createItemEdits(editor: EditorCore, sheets: Sheets) {
  async function apply(edit: ItemEdit) {
    const { editable, saving, confirmedInPlanner, currentUserId, ymd, selectedSlot, shownItems } =
      editor.get();
    // An edit of a locked meal, or one made during a save, is dropped without an alert.
    if (!editable || saving) return;
    // A failed replacement of its only item leaves a meal looking as if it had never been confirmed.
    const unsettled = knownUnsettledEdit(currentUserId)?.meal;
    // An unsettled edit of this same day and slot counts as a confirmed meal, so that a retry goes
    // to the log and not into a draft.
    if (
      confirmedInPlanner ||
      (unsettled?.ymd === ymd && unsettled.slot === selectedSlot && !unsettled.isRation)
    )
      return applyToLog(edit);
    editor.setDraft(edit.inDraft(shownItems));
    edit.closeSheet?.();
  }

  async function applyToLog(edit: ItemEdit) {
    const { ymd, selectedSlot: slot } = editor.get();
    editor.set({ saving: true });
    try {
      const userId = await editor.activeUserId();
      if (!userId) return;
      await editConfirmedMeal(editor, { userId, ymd, slot }, edit);
      // Closed only once the edit stands. After a failure the sheet stays open with its choice,
      // ready for another try.
      edit.closeSheet?.();
      if (!edit.remove) return reloadOutdatedPlan(editor, userId);
      // Reached by removals and replacements; a plain addition has returned above. The suggestions
      // for the rest of the day are dropped before the day is loaded afresh.
      editor.clearLiveRemainingDayActions();
      await editor.loadPlanDay({ forceFresh: true });
    } catch (error) {
      alerts.show(edit.failure, refusalText(error, 'Попробуй ещё раз.'));
    } finally {
      editor.set({ saving: false });
    }
  }

  // Closes a sheet left open by a failed edit once that edit turns out to have gone through.
  followMealEdits(editor, () => {
    sheets.clearAddSheet();
    sheets.clearReplacement();
  });

  return {
    async applyAddProduct() {
      const { addSheet, addCandidate, selectedSlot } = editor.get();
      if (!addSheet.visible || !addCandidate) return;
      const add = { ...addCandidate, id: `${selectedSlot}_added_${clock.now()}` };
      await apply({
        add,
        inDraft: (items) => [...items, withFreeId(add, items)],
        closeSheet: sheets.clearAddSheet,
        failure: 'Не удалось добавить продукт',
      });
    },

    async applyReplacement() {
      const { source, chosen } = editor.get().replacementSheet ?? {};
      if (!source || !chosen) return;
      await apply({
        remove: source,
        add: chosen,
        // The replacement takes the place of its source, so the order of the meal is kept.
        inDraft: (items) => withChanged(items, source, () => withFreeId(chosen, items)),
        closeSheet: sheets.clearReplacement,
        failure: 'Не удалось заменить продукт',
      });
    },

    removeDraftItem: (item: AutoPlanDraftItem) =>
      apply({
        remove: item,
        // The item is only marked, which keeps it in the list for `restoreDraftItem`.
        inDraft: (items) => withChanged(items, item, (held) => ({ ...held, state: 'removed' })),
        failure: 'Не удалось удалить продукт',
      }),

    restoreDraftItem(itemId: string) {
      const { slotConfirmed, saving, shownItems } = editor.get();
      // Putting back works on the draft alone; after a confirmation a removed item has left the
      // log.
      if (slotConfirmed || saving) return;
      editor.setDraft(
        shownItems.map((item) =>
          item.id === itemId ? { ...item, state: item.beforeName ? 'replaced' : 'planned' } : item,
        ),
      );
    },
  };
}

function withChanged(
  items: DraftItems,
  item: AutoPlanDraftItem,
  change: (held: AutoPlanDraftItem) => AutoPlanDraftItem,
): DraftItems {
  const target = findAgain(items, item);
  // Compared by identity, so at most one item changes per object found. If `findAgain` finds none,
  // the items come back as they were.
  return items.map((held) => (held === target ? change(held) : held));
}

/** Two items of a meal can be offered the same candidate, and would then be struck out and restored together. */
function withFreeId(item: AutoPlanDraftItem, items: DraftItems): AutoPlanDraftItem {
  // If `a` is taken it becomes `a_2`, and if that is taken too, `a_2_2`. The id grows with each
  // step and the list is finite, so this ends.
  return items.some(({ id }) => id === item.id) ? withFreeId({ ...item, id: `${item.id}_2` }, items) : item;
}
