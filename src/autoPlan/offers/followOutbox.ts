/** Keeps the editor in step with its queued changes: while they wait, when they are taken, when they are refused. */
import { invalidateFamilyWeekPlan } from '@/lib/family/familyWeekInvalidation';
import type { MutationOutboxEvent } from '@/lib/mutationOutbox/events';
import { hasEnded, type MutationOperation, oldestFirst } from '@/lib/mutationOutbox/operation';
import { isMineToTell } from '@/lib/mutationOutbox/refusalTeller';
import { getMutationOutboxOperations, subscribeMutationOutbox } from '@/lib/mutationOutbox/runtime';
import { alerts } from '@/platform/alerts';
import { carryOn } from '../state/carryOn';
import type { EditorCore } from '../state/editorCore';
import {
  concernsScreen,
  isAutoPlanFamilyInventoryMutation,
  isAutoPlanMutation,
  isRebuild,
  patchesOfDay,
} from './editorOperations';
import type { Overlays } from './overlays';
import { BOTH_OFFERS_HIDDEN, patchedMeals } from './patchedMeals';
import { reloadLogAndPlan } from './quietReloads';
import { createRestorer, type News } from './restoreRefused';

/** Over all openings of the editor: a refusal that could not be cleared up is found again by each. */
const toldOperations = new Set<string>();

function tell({ op_id }: MutationOperation, news: News) {
  if (!toldOperations.has(op_id)) alerts.show(...news);
  toldOperations.add(op_id);
}

export function followOutbox(editor: EditorCore, overlays: Overlays) {
  const restore = createRestorer(editor, overlays);

  async function handleOutboxEvent(event: MutationOutboxEvent) {
    const { type, operation } = event;
    const { currentUserId, isFocused } = editor.get();
    if (!operation || event.user_id !== currentUserId || !isAutoPlanMutation(operation)) return;
    if (type === 'ack') await acknowledge(operation);
    if (type === 'conflict' || type === 'failed') {
      const [isMine, news] = await Promise.all([isMineToTell(event, isFocused), restore(operation)]);
      if (isMine) tell(operation, news);
    }
  }

  async function acknowledge(operation: MutationOperation) {
    const overlay = overlays.take(operation);
    const isFamily = isAutoPlanFamilyInventoryMutation(operation);
    // First, because a projection sets off a load, which must not be content with the week from before the change.
    if (isFamily) await invalidateFamilyWeekPlan();
    if (overlay && isRebuild(operation)) {
      for (const [slot, items] of overlay.confirmedBySlot) {
        // A projection would take the place of what the member has made of the meal while it waited.
        if (!editor.isEdited(slot)) await editor.projectSlotIntoSnapshot(slot, items);
      }
    }
    if (!isFamily) await reloadLogAndPlan(editor);
  }

  async function storedOperations(userId: string): Promise<MutationOperation[]> {
    const operations = (await getMutationOutboxOperations(userId).catch(carryOn)) ?? [];
    return operations.filter((operation) => concernsScreen(operation, editor.get())).sort(oldestFirst);
  }

  /** Finds what was queued, or refused, while this screen was not there to see it. */
  async function reconcileOutboxOnFocus() {
    try {
      const userId = await editor.activeUserId();
      if (!userId) return;
      for (const refused of (await storedOperations(userId)).filter(hasEnded)) {
        const news = await restore(refused);
        // The plan tab speaks of a personal change while the editor is closed; of a family's, nobody does.
        if (isAutoPlanFamilyInventoryMutation(refused)) tell(refused, news);
      }

      const operations = await storedOperations(userId);
      if (operations.some(hasEnded)) editor.set(BOTH_OFFERS_HIDDEN);
      else operations.forEach(showWaiting);
    } finally {
      editor.set({ outboxReconciled: true });
    }
  }

  function showWaiting(operation: MutationOperation) {
    if (overlays.isAnswered(operation)) return;
    editor.set(BOTH_OFFERS_HIDDEN);
    overlays.add(operation, patchedMeals(patchesOfDay(operation, editor.get().ymd)));
  }

  editor.watch(
    () => [],
    () => subscribeMutationOutbox((event) => void handleOutboxEvent(event).catch(carryOn)),
  );
  // The loads of a focus can hang for long on a poor line, and waiting changes need none of them.
  editor.watch(
    (state) => [state.currentUserId, state.ymd, state.familyMode],
    ({ currentUserId, ymd }) => {
      if (!currentUserId || !ymd) return;
      void storedOperations(currentUserId).then((stored) =>
        stored.filter((one) => !hasEnded(one)).forEach(showWaiting),
      );
    },
  );
  editor.afterLoad(reconcileOutboxOnFocus);
}
