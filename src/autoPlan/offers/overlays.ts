import type { MutationOperation } from '@/lib/mutationOutbox/operation';
import type { DraftsBySlot } from '../draft/draftItem';
import type { EditorCore } from '../state/editorCore';
import { unlessSame } from '../state/editorStore';
import { shownBefore } from './patchedMeals';

/** What a queued operation has changed on the screen. */
interface Overlay {
  previousBySlot: DraftsBySlot;
  confirmedBySlot: DraftsBySlot;
}

export type Overlays = ReturnType<typeof createOverlays>;

/** Keeps the meals of queued operations on the screen until the service has answered. */
export function createOverlays(editor: EditorCore) {
  /** Oldest first. */
  const optimisticOperations = new Map<string, Overlay>();
  // A reading of the outbox can be older than an answer, and must not bring that operation's meals back.
  const answered = new Set<string>();

  /** The newest wins a meal. What the member has made of it since stays. */
  function lay() {
    const meals = new Map(
      [...optimisticOperations.values()].flatMap(({ confirmedBySlot }) => [...confirmedBySlot]),
    );
    const covered = [...meals].filter(([slot, items]) => {
      const shown = editor.draftOfSlot(slot);
      return !editor.isEdited(slot) && unlessSame(shown, items) !== shown;
    });
    if (covered.length > 0) editor.showSlotDrafts(covered);
  }

  // Every loaded plan brings the old meals for as long as the operation waits.
  editor.watch(({ slotDrafts }) => [slotDrafts], lay);

  return {
    add(
      { op_id }: MutationOperation,
      confirmedBySlot: DraftsBySlot,
      previousBySlot = shownBefore(editor, confirmedBySlot),
    ) {
      if (answered.has(op_id) || optimisticOperations.has(op_id)) return;
      optimisticOperations.set(op_id, { previousBySlot, confirmedBySlot });
      lay();
    },

    /** Leaves the screen as it is. */
    take({ op_id }: MutationOperation): Overlay | undefined {
      const overlay = optimisticOperations.get(op_id);
      optimisticOperations.delete(op_id);
      answered.add(op_id);
      return overlay;
    },

    isAnswered: ({ op_id }: MutationOperation) => answered.has(op_id),
  };
}
