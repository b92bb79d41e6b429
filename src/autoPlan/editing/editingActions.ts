/*
 * Joins the two sheets, the item edits, the confirmation and the navigation into one set of
 * actions around a shared `EditorCore`. `refreshScreen` is excluded by the return type and has to
 * be supplied by the caller.
 */
import { alerts } from '@/platform/alerts';
import type { EditorCore } from '../state/editorCore';
import type { EditorActions, EditorRoute } from '../state/editorState';
import { createAddSheet } from './addSheet';
import { confirmDraft } from './confirmMeal';
import { createItemEdits } from './itemEdits';
import { openMealDetailForItem, openRationBuilder, openSupplyForItem } from './navigation';
import { createReplacementSheet } from './replacementSheet';

export function createEditingActions(
  editor: EditorCore,
  route: EditorRoute,
): Omit<EditorActions, 'refreshScreen'> {
  // Made first, because the item edits need the sheets' clearing functions.
  const sheets = { ...createAddSheet(editor), ...createReplacementSheet(editor) };
  return {
    ...sheets,
    ...createItemEdits(editor, sheets),
    confirmDraft: () => confirmDraft(editor),
    openMealSlot: (selectedSlot) => editor.set({ selectedSlot }),
    showManualConfirmationLock: () =>
      alerts.show(
        'Приём подтверждён в другом режиме',
        'Этот приём уже зафиксирован в ручной сборке. Редактировать его нужно там, где он был подтверждён.',
      ),
    // The state is read when the action is called, so the screen gets the items as they are then.
    openMealDetailForItem: (item) => openMealDetailForItem(editor.get(), route, item),
    openRationBuilder: () => openRationBuilder(editor.get()),
    openSupplyForItem,
  };
}
