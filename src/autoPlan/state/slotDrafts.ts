/** The meals that are not confirmed yet: on the screen, and as plan meal drafts that outlive it. */
import { NUTRITION_LOG_SCOPE_PLAN_DAY } from '@/lib/nutrition/dayLog';
import { shouldIgnoreNutritionlessServerProjection } from '@/lib/nutrition/per100';
import type { PlanMealDraft } from '@/lib/planMeals/drafts/planMealDraft';
import {
  clearPlanMealDraft,
  getPlanMealDraft,
  hydratePlanMealDraft,
  publishPlanMealDraft,
} from '@/lib/planMeals/drafts/planMealDraftStore';
import { whileCurrent } from '@/lib/watchedStore';
import { type DraftItems, type DraftsBySlot, isDraftItem } from '../draft/draftItem';
import { routeDraftOf } from './derivation';
import type { EditorCore } from './editorCore';
import type { EditorState } from './editorState';
import { type EditorStore, unlessSame } from './editorStore';

export type SlotDrafts = ReturnType<typeof createSlotDrafts>;

export const draftQueryOf = ({ currentUserId, ymd }: EditorState, mealSlot: string) => ({
  userId: currentUserId,
  ymd,
  listScope: NUTRITION_LOG_SCOPE_PLAN_DAY,
  mealSlot,
});

export function createSlotDrafts(editor: EditorStore, activeUserId: EditorCore['activeUserId']) {
  const queryOf = (slot: string) => draftQueryOf(editor.get(), slot);

  /** An empty list is an empty meal, whatever was handed over; null takes the entry away. */
  function setEntries(drafts: (readonly [string, DraftItems | null])[]) {
    const slotDrafts = new Map(editor.get().slotDrafts);
    for (const [slot, items] of drafts) {
      if (items) slotDrafts.set(slot, unlessSame(slotDrafts.get(slot), items));
      else slotDrafts.delete(slot);
    }
    editor.set({ slotDrafts });
  }

  const showSlotDrafts: EditorCore['showSlotDrafts'] = (drafts) =>
    setEntries([...drafts].map(([slot, items]) => [slot, items.length > 0 ? items : null]));

  async function publishSlotDraft(slot: string, items: DraftItems, source: PlanMealDraft['source']) {
    if (!editor.get().currentUserId) await activeUserId();
    publishPlanMealDraft({
      query: queryOf(slot),
      items,
      baseRevision: editor.get().snapshotKey,
      dirty: source === 'local_edit',
      source,
    });
  }

  function setDraft(items: DraftItems, slot = editor.get().selectedSlot) {
    void publishSlotDraft(slot, items, 'local_edit');
    setEntries([[slot, items]]);
  }

  const dropDraft = (slot: string) => clearPlanMealDraft(queryOf(slot));

  function keptEdit(slot: string): DraftItems | null {
    const draft = getPlanMealDraft(queryOf(slot));
    return draft?.dirty ? draft.items.filter(isDraftItem) : null;
  }

  /** The kept drafts alone tell: a new restriction clears them, also under an open editor. */
  const isEdited = (slot: string) => keptEdit(slot) !== null;

  /** An edit may be on the disk alone, and must be known before the plan's items are put in its place. */
  const recallEdits = (planned: DraftsBySlot) =>
    Promise.all([...planned.keys()].map((slot) => hydratePlanMealDraft(queryOf(slot))));

  function takePersonalDay(planned: DraftsBySlot) {
    const untouched = [...planned].filter(([slot]) => !isEdited(slot));
    setEntries(untouched);
    for (const [slot, items] of untouched) void publishSlotDraft(slot, items, 'server_projection');
  }

  const takeFamilyDay = (planned: DraftsBySlot) =>
    setEntries([...planned].map(([slot, items]) => [slot, keptEdit(slot) ?? items]));

  function takeKeptDraft(draft: PlanMealDraft | null) {
    if (!draft) return;
    const { selectedSlot: slot, slotDrafts, routeDraft, snapshotKey } = editor.get();
    // The plan as an earlier visit saw it: the hand-off is newer, and has the changes that wait in the outbox.
    const isOutdated = routeDraft.length > 0 && draft.base_revision !== snapshotKey;
    if (!draft.dirty && (slotDrafts.has(slot) || isOutdated)) return;
    if (shouldIgnoreNutritionlessServerProjection(draft.dirty, routeDraft, draft.items)) return;
    setEntries([[slot, draft.items.filter(isDraftItem)]]);
  }

  editor.watch(
    (state) => [state.currentUserId, state.ymd, state.selectedSlot, state.routeDraft],
    ({ selectedSlot }) =>
      whileCurrent(async (isCurrent) => {
        const query = queryOf(selectedSlot);
        const draft = getPlanMealDraft(query) ?? (await hydratePlanMealDraft(query));
        if (isCurrent()) takeKeptDraft(draft);
      }),
  );

  editor.watch(
    (state) => [state.currentUserId, state.ymd, state.selectedSlot, state.slotConfirmed],
    ({ selectedSlot, slotConfirmed }) => void (slotConfirmed && dropDraft(selectedSlot)),
  );

  return {
    draftOfSlot: (slot: string) =>
      keptEdit(slot) ?? editor.get().slotDrafts.get(slot) ?? routeDraftOf(editor.get(), slot),
    isEdited,
    showSlotDrafts,
    setDraft,
    dropDraft,
    publishSlotDraft,
    recallEdits,
    takePersonalDay,
    takeFamilyDay,
  };
}
