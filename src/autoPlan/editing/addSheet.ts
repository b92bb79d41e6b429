/*
 * Runs the sheet through which a food is added to a meal, by search or by hand. The returned
 * actions merely write to the editor's store, and a watcher on that store starts the search when
 * the sheet, its mode or its query changes. Results, errors and the busy flag go back into the
 * same sheet state.
 */
import { refusalText } from '@/lib/failureText';
import { searchNutritionFoodGroups } from '@/lib/nutrition/foodSearch';
import type { NutritionFood } from '@/lib/nutrition/libraryFood';
import { filterReadyFoods, filterReadyGroups } from '@/lib/nutrition/readyFoods';
import { after } from '@/lib/watchedStore';
import { defaultAmountOf, type ManualFields } from '../draft/newItems';
import type { EditorCore } from '../state/editorCore';
import type { AddSheet } from '../state/editorState';
import { FRESH_ADD_SHEET } from '../state/editorStore';

export const MIN_QUERY_LENGTH = 2;
const TYPING_PAUSE_MS = 260;
const RESULT_LIMIT = 10;

export function createAddSheet(editor: EditorCore) {
  const change = (changes: Partial<AddSheet>) =>
    editor.set({ addSheet: { ...editor.get().addSheet, ...changes } });

  // Writing results or errors leaves these three values as they were, so a search does not set off
  // another one.
  editor.watch(
    ({ addSheet }) => [addSheet.visible, addSheet.mode, addSheet.query],
    ({ addSheet }) => {
      if (!addSheet.visible || addSheet.mode !== 'search') return;
      const query = addSheet.query.trim();
      // Clears what an earlier, longer query has found, and also the busy flag that a search cut
      // short would leave set.
      if (query.length < MIN_QUERY_LENGTH)
        return change({ results: [], groups: [], errorText: '', searching: false });

      // Stopping the timer cannot call back a request that is already under way. The flag keeps
      // its late answer from overwriting the results of a newer query.
      let isCurrent = true;
      const stop = after(TYPING_PAUSE_MS, async () => {
        change({ searching: true, errorText: '' });
        const found = await search(query);
        if (isCurrent) change({ ...found, searching: false });
      });
      return () => {
        isCurrent = false;
        stop();
      };
    },
  );

  return {
    /** The manual fields keep what was typed the last time. */
    openAddSheet() {
      const { editable, saving } = editor.get();
      if (editable && !saving) change({ ...FRESH_ADD_SHEET, visible: true });
    },
    clearAddSheet: () => change({ visible: false, chosenFood: null }),
    setAddMode: (mode: AddSheet['mode']) => change({ mode }),
    // A changed query drops the chosen food, so that the sheet does not hold a food from an
    // earlier search.
    setSearchQuery: (query: string) => change({ query, chosenFood: null }),
    setSearchGrams: (gramsText: string) => change({ gramsText }),
    selectSearchFood: (chosenFood: NutritionFood) =>
      change({ chosenFood, gramsText: String(Math.round(defaultAmountOf(chosenFood))) }),
    setManualField: (field: keyof ManualFields, text: string) =>
      editor.set({ manualFields: { ...editor.get().manualFields, [field]: text } }),
  };
}

async function search(query: string): Promise<Partial<AddSheet>> {
  try {
    const { personal_items, items, groups } = await searchNutritionFoodGroups(query, RESULT_LIMIT);
    return { results: filterReadyFoods([...personal_items, ...items]), groups: filterReadyGroups(groups) };
  } catch (error) {
    // Failure is turned into text here, so the caller still gets to reset its busy flag. Results
    // and groups are left out, and the earlier ones stay in the sheet.
    return { errorText: refusalText(error, 'Не удалось выполнить поиск.') };
  }
}
