/**
 * The taking of the service's offers. A change is queued when a revision can vouch for it later, else sent at once:
 *
 *                     a member alone                     a family
 *   other portions    queued, or one request             one request
 *   rebuild           one batch, or a request a meal     one batch, or request, plan, request, … while more is offered
 */
import type { EditorCore } from '../state/editorCore';
import { applyRemainingRebalance } from './applyRemainingRebalance';
import { askToRebuildForFamily } from './familyRebuild';
import { followOutbox } from './followOutbox';
import { inventoryOfferOf } from './inventoryOffer';
import { createOverlays } from './overlays';
import { rebuildAlone } from './personalRebuild';

export function attachOffers(editor: EditorCore) {
  const overlays = createOverlays(editor);
  followOutbox(editor, overlays);

  return {
    applyRemainingRebalance: () => applyRemainingRebalance(editor, overlays),

    async applyInventoryTodayRebuild() {
      const state = editor.get();
      const offer = inventoryOfferOf(state);
      if (!offer.isReady || state.inventoryApplying) return;
      if (state.familyMode) askToRebuildForFamily(editor, overlays, offer);
      else await rebuildAlone(editor, overlays, offer);
    },
  };
}
