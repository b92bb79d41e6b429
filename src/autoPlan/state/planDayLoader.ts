/*
 * Loads the plan of the editor's day, personal or family, and puts its meals and offers into the
 * editor store. A load waits for the user, the profile, the plan and the kept edits, in that
 * order, before it writes anything. Forced loads are counted, and a result older than the latest
 * forced load goes to its caller but not to the screen. Apart from that, a watcher fills unknown
 * meals of a personal day from the stored plan.
 */
import { requestPersonalPlan } from '@/lib/plan/requestPersonalPlan';
import { hydratePlanStore } from '@/lib/planStore/planStore';
import { getFullProfile } from '@/lib/profile/profileStore';
import { readText } from '@/lib/read';
import { whileCurrent } from '@/lib/watchedStore';
import { familyDayDraftSnapshot, personalDayDraftSnapshot } from '../draft/dayDrafts';
import { offersFromPlan } from '../offers/planOffers';
import type { EditorCore, LoadedPlanDay } from './editorCore';
import type { EditorStore } from './editorStore';
import { requestFamilyWeek } from './planRequests';
import type { SlotDrafts } from './slotDrafts';

export function createPlanDayLoader(
  editor: EditorStore,
  drafts: SlotDrafts,
  activeUserId: EditorCore['activeUserId'],
): EditorCore['loadPlanDay'] {
  let forcedCount = 0;
  let pendingForced: Promise<LoadedPlanDay | null> | null = null;

  async function load(forceFresh: boolean): Promise<LoadedPlanDay | null> {
    // Must be taken before the first await. An ordinary load that starts at 0 and finds 1 at its
    // end was overtaken; a forced load has already counted itself and compares equal.
    const forcedAtStart = forcedCount;
    const inputs = editor.get();
    const { ymd, familyPlan, handedApplyContext } = inputs;
    const userId = ymd && (await activeUserId());
    if (!userId) return null;

    const profile = await getFullProfile();
    const plan = await (familyPlan
      ? requestFamilyWeek(userId, inputs, forceFresh)
      : requestPersonalPlan(userId, profile, forceFresh));
    if (!plan) return null;

    const planned = familyPlan
      ? familyDayDraftSnapshot(plan, ymd, userId).draftBySlot
      : personalDayDraftSnapshot(plan, ymd);
    const offers = offersFromPlan({ plan, ymd, profile, routeContext: handedApplyContext });
    // The test for an open editor and an unchanged count comes after this wait, since either can
    // change during it.
    await drafts.recallEdits(planned);
    if (editor.isOpen() && forcedAtStart === forcedCount) {
      if (familyPlan) drafts.takeFamilyDay(planned);
      else drafts.takePersonalDay(planned);
      showOffers(offers);
    }
    // The caller gets the plan even when the screen was left alone.
    return { apiPlan: plan, dayShadow: offers.dayShadow, contract: offers.contract, hint: offers.hint };
  }

  /** An offer that has been taken stays hidden only for as long as the very same one comes back. */
  function showOffers({ contract, hint, applyContext }: ReturnType<typeof offersFromPlan>) {
    const { rebalanceApplied, inventoryApplied, patchId, previewId } = editor.get();
    // Without a known id nothing is back, so two missing ids do not pass for the same offer.
    const isBack = (known: string, loaded: unknown) => known !== '' && known === readText(loaded);
    editor.set({
      loadedOffers: { contract, hint },
      loadedApplyContext: applyContext,
      rebalanceApplied: rebalanceApplied && isBack(patchId, contract?.patch_id),
      inventoryApplied: inventoryApplied && isBack(previewId, hint?.inventory_rebuild_preview_id),
    });
  }

  /** Today hands over one meal of a personal day. The others are on the phone, and need not wait for a network. */
  async function fillFromStoredPlan(isCurrent: () => boolean) {
    const { currentUserId: userId, ymd, familyPlan, snapshotLoading, dayMeals } = editor.get();
    if (!ymd || snapshotLoading || familyPlan || dayMeals.hasPayload) return;
    const stored = personalDayDraftSnapshot((await hydratePlanStore({ userId })).plan, ymd);
    // Asked only after the stored plan has arrived, so entries that came in meanwhile win. An
    // entry with an empty list also counts as known, and a meal that was emptied is not filled
    // again.
    const isUnknown = (slot: string) =>
      !editor.get().slotDrafts.has(slot) && drafts.draftOfSlot(slot).length === 0;
    if (isCurrent()) drafts.showSlotDrafts([...stored].filter(([slot]) => isUnknown(slot)));
  }

  editor.watch(
    (state) => [state.currentUserId, state.snapshotLoading],
    () => whileCurrent(fillFromStoredPlan),
  );

  return ({ forceFresh = false } = {}) => {
    // A forced load follows a change, and the cache has the plan from before it until that load has ended.
    if (!forceFresh) return pendingForced ?? load(false);
    forcedCount += 1;
    // Runs after failure too, so a failed load does not block later ones. The comparison keeps an
    // earlier forced load from clearing a later one that is still running.
    const forced = load(true).finally(() => {
      if (pendingForced === forced) pendingForced = null;
    });
    pendingForced = forced;
    return forced;
  };
}
