/** An edit goes into the draft until the meal is confirmed, and straight to the food log after that. */
import { clock } from '@/lib/clock';
import { refusalText } from '@/lib/failureText';
import { knownUnsettledEdit } from '@/lib/nutrition/confirmedMealEdit';
import { alerts } from '@/platform/alerts';
import { type AutoPlanDraftItem, type DraftItems, findAgain } from '../draft/draftItem';
import type { MealEdit } from '../draft/leftOut';
import type { EditorCore } from '../state/editorCore';
import { carryOn } from '../state/carryOn';
import { reloadOutdatedPlan } from './confirmMeal';
import { editConfirmedMeal, followMealEdits } from './loggedMeal';

interface Sheets {
  clearAddSheet(): void;
  clearReplacement(): void;
}

interface LoggedEdit extends MealEdit {
  closeSheet?: () => void;
  failure: string;
}

interface ItemEdit extends LoggedEdit {
  inDraft: (items: DraftItems) => DraftItems;
}

export function createItemEdits(editor: EditorCore, sheets: Sheets) {
  async function apply(edit: ItemEdit) {
    const { editable, saving, confirmedInPlanner, currentUserId, ymd, selectedSlot, shownItems } =
      editor.get();
    if (!editable || saving) return;
    // A failed replacement of its only item leaves a meal looking as if it had never been confirmed.
    const unsettled = knownUnsettledEdit(currentUserId)?.meal;
    if (
      confirmedInPlanner ||
      (unsettled?.ymd === ymd && unsettled.slot === selectedSlot && !unsettled.isRation)
    )
      return void (await applyToLog(edit));
    editor.setDraft(edit.inDraft(shownItems));
    edit.closeSheet?.();
  }

  async function applyToLog(edit: LoggedEdit): Promise<boolean> {
    const { ymd, selectedSlot: slot, confirmedInBuilder: isRation } = editor.get();
    editor.set({ saving: true });
    try {
      const userId = await editor.activeUserId();
      if (!userId) return false;
      await editConfirmedMeal(editor, { userId, ymd, slot, isRation }, edit);
      edit.closeSheet?.();
      if (!edit.remove) reloadOutdatedPlan(editor, userId);
      else {
        editor.clearLiveRemainingDayActions();
        await editor.loadPlanDay({ forceFresh: true }).catch(carryOn);
      }
      return true;
    } catch (error) {
      alerts.show(edit.failure, refusalText(error, 'Попробуй ещё раз.'));
      return false;
    } finally {
      editor.set({ saving: false });
    }
  }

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
        inDraft: (items) => withChanged(items, source, () => withFreeId(chosen, items)),
        closeSheet: sheets.clearReplacement,
        failure: 'Не удалось заменить продукт',
      });
    },

    /** In a draft it is only struck out, while from the food log it is gone for good. */
    async removeDraftItem(item: AutoPlanDraftItem) {
      const remove = () =>
        apply({
          remove: item,
          inDraft: (items) => withChanged(items, item, (held) => ({ ...held, state: 'removed' })),
          failure: 'Не удалось удалить продукт',
        });
      if (!editor.get().slotConfirmed) return remove();
      alerts.show(
        'Убрать из съеденного?',
        `Приём уже подтверждён. Продукт «${item.name}» пропадёт из дневника.`,
        [
          { text: 'Отмена', style: 'cancel' },
          { text: 'Убрать', style: 'destructive', onPress: () => void remove() },
        ],
      );
    },

    async applyLeftOut() {
      if (editor.get().saving) return;
      for (const edit of editor.get().leftOut)
        if (!(await applyToLog({ ...edit, failure: 'Не удалось изменить приём' }))) return;
    },

    dropLeftOut: () => editor.dropDraft(editor.get().selectedSlot),

    restoreDraftItem(itemId: string) {
      const { slotConfirmed, saving, shownItems } = editor.get();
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
  return items.map((held) => (held === target ? change(held) : held));
}

/** Two items of a meal can be offered the same candidate, and would then be struck out and restored together. */
function withFreeId(item: AutoPlanDraftItem, items: DraftItems): AutoPlanDraftItem {
  return items.some(({ id }) => id === item.id) ? withFreeId({ ...item, id: `${item.id}_2` }, items) : item;
}
