import { alerts } from '@/platform/alerts';
import type { EditorCore } from '../state/editorCore';
import type { EditorActions, EditorRoute } from '../state/editorState';
import { createAddSheet } from './addSheet';
import { confirmDraft } from './confirmMeal';
import { createItemEdits } from './itemEdits';
import { createConfirmedMealEditor } from './loggedMeal';
import { openMealDetailForItem, openRationBuilder, openSupplyForItem } from './navigation';
import { createReplacementSheet } from './replacementSheet';

export function createEditingActions(
  editor: EditorCore,
  route: EditorRoute,
): Omit<EditorActions, 'refreshScreen'> {
  const confirmedMeals = createConfirmedMealEditor(editor);
  const sheets = { ...createAddSheet(editor), ...createReplacementSheet(editor) };
  return {
    ...sheets,
    ...createItemEdits(editor, confirmedMeals, sheets),
    confirmDraft: () => confirmDraft(editor, confirmedMeals),
    openMealSlot: (selectedSlot) => editor.set({ selectedSlot }),
    showManualConfirmationLock: () =>
      alerts.show(
        'Приём подтверждён в другом режиме',
        'Этот приём уже зафиксирован в ручной сборке. Редактировать его нужно там, где он был подтверждён.',
      ),
    openMealDetailForItem: (item) => openMealDetailForItem(editor.get(), route, item),
    openRationBuilder: () => openRationBuilder(editor.get()),
    openSupplyForItem,
  };
}
