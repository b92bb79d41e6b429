/*
 * Runs the sheet in which one draft item can be swapped for another. An opening asks the food
 * service for candidates and falls back on quick ones, worked out from the item and the foods the
 * profile avoids; either list reaches the screen through the editor's replacementSheet state. Each
 * opening holds a run, and one that has been overtaken by a newer opening or by a close shows
 * nothing more. Choosing only marks a candidate in that state; the draft is not changed here.
 */
import { createNewestRun } from '@/lib/newestRun';
import { getFoodReplacementCandidates } from '@/lib/nutrition/foodReplacementClient';
import { normalizedAvoidFoods } from '@/lib/plan/planQuery';
import { countConfirmedChanges } from '@/lib/planStore/confirmedChanges';
import { getCachedProfile } from '@/lib/profile/profileStore';
import type { AutoPlanDraftItem, DraftItems } from '../draft/draftItem';
import { toTenths } from '../draft/draftMacros';
import { isSupplementItem } from '../draft/supplyRoute';
import type { EditorCore } from '../state/editorCore';
import { replacementCandidatesForItem } from './quickCandidates';
import { backendReplacementCandidatesForItem, draftReplacementLookupId } from './serverCandidates';

const NONE_FOUND = 'Точных вариантов нет, показываю быстрые замены.';
const NOT_LOADED = 'Показываю быстрые варианты. Точные варианты не загрузились.';
const NONE_FIT = 'Подходящих замен нет.';
const NONE_LOADED = 'Точные варианты не загрузились.';

export function createReplacementSheet(editor: EditorCore) {
  const cache = new Map<string, DraftItems>();
  const openings = createNewestRun();

  async function open(source: AutoPlanDraftItem) {
    const run = openings.begin();
    const show = (candidates: DraftItems, note = '', loading = false) =>
      editor.set({ replacementSheet: { source, candidates, chosen: null, note, loading } });

    async function showQuick(note?: string, noteOfNone = NONE_FIT) {
      const avoided = normalizedAvoidFoods(await getCachedProfile());
      const candidates = replacementCandidatesForItem(source, avoided);
      if (run.isCurrent()) show(candidates, candidates.length > 0 ? note : noteOfNone);
    }

    const lookupId = draftReplacementLookupId(source);
    // An empty id, or one that starts with planned_, is not sent to the service; such an item gets
    // the quick candidates alone.
    if (!lookupId || lookupId.startsWith('planned_')) return showQuick();
    // While the editor waits in its tab, the profile may gain an allergy.
    const key = `${lookupId}:${toTenths(source.grams)}:${countConfirmedChanges()}`;
    const cached = cache.get(key);
    if (cached) return show(cached);

    show([], '', true);
    // A failure becomes null, so that it can be told from an answer with nothing usable in it; the
    // two put different notes over the quick candidates.
    const answer = await getFoodReplacementCandidates(lookupId, source.grams).catch(() => null);
    if (!run.isCurrent()) return;
    const candidates = backendReplacementCandidatesForItem(source, answer);
    if (candidates.length === 0) return answer ? showQuick(NONE_FOUND) : showQuick(NOT_LOADED, NONE_LOADED);
    // Only lists with candidates are kept, so after a failure or an empty answer the next opening
    // asks again.
    cache.set(key, candidates);
    show(candidates);
  }

  return {
    openReplacementSheet(item: AutoPlanDraftItem) {
      const { editable, saving } = editor.get();
      if (editable && !saving && !isSupplementItem(item)) void open(item);
    },

    chooseReplacement(chosen: AutoPlanDraftItem) {
      const { replacementSheet } = editor.get();
      if (replacementSheet) editor.set({ replacementSheet: { ...replacementSheet, chosen } });
    },

    clearReplacement() {
      // Without the cancel, an answer still on its way would put the closed sheet back.
      openings.cancel();
      editor.set({ replacementSheet: null });
    },
  };
}
