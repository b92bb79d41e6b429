/**
 * The meal editor without its screen.
 *
 *   route, stored snapshot ─▶ handed items ─┐
 *   plan, kept drafts, edits ─▶ slotDrafts ─┼▶ the meal shown, the day's figures, the offers
 *   food log ─▶ confirmed items ────────────┘  (of the three, the lowest that has the meal wins)
 */
import { getActiveUserId } from '@/lib/session/authSessionService';
import { whileCurrent } from '@/lib/watchedStore';
import { alerts } from '@/platform/alerts';
import { createEditingActions } from '../editing/editingActions';
import { attachOffers } from '../offers/attachOffers';
import { carryOn } from './carryOn';
import { createDayLogLoader } from './dayLogLoader';
import { createDayTargetsLoader } from './dayTargetsLoader';
import type { EditorCore } from './editorCore';
import type { EditorRoute, EditorState } from './editorState';
import { createEditorStore, type EditorStore } from './editorStore';
import { createPlanDayLoader } from './planDayLoader';
import { createSlotDrafts } from './slotDrafts';
import { followStoredSnapshot } from './storedSnapshot';

/** Does nothing until it is opened. */
export function createAutoPlanEditor(route: EditorRoute) {
  const editor = createEditorStore(route);
  const activeUserId = followMember(editor);
  const drafts = createSlotDrafts(editor, activeUserId);
  const snapshotRewrites = followStoredSnapshot(editor, route, drafts, activeUserId);
  keepSlotInSchedule(editor);
  const loadDayTargets = createDayTargetsLoader(editor);
  const lastSteps: (() => Promise<void>)[] = [];

  const core: EditorCore = {
    ...editor,
    ...drafts,
    ...snapshotRewrites,
    ...createDayLogLoader(editor, activeUserId),
    activeUserId,
    loadPlanDay: createPlanDayLoader(editor, drafts, activeUserId),
    afterLoad: (step) => void lastSteps.push(step),
    clearLiveRemainingDayActions: () =>
      editor.set({
        loadedOffers: { contract: null, hint: null },
        rebalanceApplied: false,
        inventoryApplied: false,
      }),
  };

  async function loadOnFocus(isCurrent: () => boolean) {
    await core
      .reloadDayLog()
      .then(() => (isCurrent() ? core.loadPlanDay() : null))
      .catch(carryOn);
    // Also without a network, which is when changes wait in the outbox and have to be shown.
    for (const step of lastSteps) if (isCurrent()) await step().catch(carryOn);
  }

  async function refreshScreen() {
    if (editor.get().refreshing) return;
    editor.set({ refreshing: true });
    try {
      await loadDayTargets();
      await core.reloadDayLog();
      await core.loadPlanDay({ forceFresh: true });
      for (const step of lastSteps) await step();
    } catch {
      alerts.show('Не удалось обновить', 'Проверь подключение и попробуй ещё раз.');
    } finally {
      editor.set({ refreshing: false });
    }
  }

  editor.watch(
    (state) => [
      isReadyToLoad(state),
      state.ymd,
      state.familyPlan,
      state.handedApplyContext,
      state.patchId,
      state.previewId,
      state.familyMode,
      state.selectedSlot,
      state.routeDraft,
      state.dayMeals,
    ],
    (state) => (isReadyToLoad(state) ? whileCurrent(loadOnFocus) : undefined),
  );

  return {
    get: editor.get,
    subscribe: editor.subscribe,
    /** Gives the function that closes the editor, with all its timers and subscriptions. */
    open: editor.open,
    focus: () => editor.set({ isFocused: true }),
    blur: () => editor.set({ isFocused: false }),
    core,
    actions: { refreshScreen, ...createEditingActions(core, route), ...attachOffers(core) },
  };
}

/** Before the day is known, every queued change would pass for one of this day. */
const isReadyToLoad = ({ isFocused, ymd, snapshotLoading }: EditorState) =>
  isFocused && (ymd !== '' || !snapshotLoading);

/** The editor belongs to the member it was opened by: for anybody who signs in after them it does nothing. */
function followMember(editor: EditorStore): EditorCore['activeUserId'] {
  async function activeUserId() {
    const userId = await getActiveUserId().catch(() => '');
    if (!editor.get().currentUserId) editor.set({ currentUserId: userId });
    return userId === editor.get().currentUserId ? userId : '';
  }
  editor.watch(
    () => [],
    () => void activeUserId(),
  );
  return activeUserId;
}

function keepSlotInSchedule(editor: EditorStore) {
  editor.watch(
    (state) => [state.dayMeals, state.selectedSlot],
    ({ dayMeals: { mealSchedule }, selectedSlot }) => {
      const [first] = mealSchedule;
      if (first && !mealSchedule.some(({ slot }) => slot === selectedSlot))
        editor.set({ selectedSlot: first.slot });
    },
  );
}
