import type { JsonRecord } from '@/lib/read';
import type { DraftItems } from '../draft/draftItem';
import type { EditorStore } from './editorStore';

export interface LoadedPlanDay {
  apiPlan: JsonRecord;
  dayShadow: JsonRecord | null;
  contract: JsonRecord | null;
  hint: JsonRecord | null;
}

/** What the editor's actions are built on: those that edit a meal, and those that take an offer. */
export interface EditorCore extends Pick<EditorStore, 'get' | 'set' | 'watch'> {
  /** The signed-in member. Empty once somebody else holds the phone: then nothing may be sent or stored. */
  activeUserId(): Promise<string>;

  /**
   * Null without a day, a user or a plan. Fails only for a profile without a weight. An answer that a forced load
   * has overtaken is given to its caller, but not shown.
   */
  loadPlanDay(options?: { forceFresh?: boolean }): Promise<LoadedPlanDay | null>;
  reloadDayLog(): Promise<void>;
  /** Shows the held log. While a write is being saved, the editor does not do so by itself. */
  showDayLog(): void;
  /** Adds a last step to every focus load and every pull. */
  afterLoad(step: () => Promise<void>): void;

  /** What the slot shows while it is not confirmed: the member's edit, else its entry, else what was handed over. */
  draftOfSlot(slot: string): DraftItems;
  isEdited(slot: string): boolean;
  /** Changes the screen only. An empty list takes the slot's entry away. */
  showSlotDrafts(drafts: Iterable<readonly [slot: string, items: DraftItems]>): void;
  /** The member's edit of a meal, the selected one unless named. It is kept over a restart. */
  setDraft(items: DraftItems, slot?: string): void;
  /** Forgets the kept draft of a meal that has been confirmed, or given over to an offer. */
  dropDraft(slot: string): void;

  /** Each call builds on the snapshot that the one before it has left. */
  projectSlotIntoSnapshot(slot: string, items: DraftItems): Promise<void>;
  markInventoryOfferStale(): Promise<void>;
  markInventoryOfferUnsafe(): Promise<void>;
  clearLiveRemainingDayActions(): void;
}
