/** The stored hand-off. It is rewritten when an offer is taken or withdrawn, so that it never brings that offer back. */
import { AUTO_PLAN_SNAPSHOT_VERSION } from '@/lib/autoPlan/handOff';
import { normalizeMealSlot, parseJsonArrayParam, parseJsonObjectParam } from '@/lib/autoPlan/routeValues';
import { openAutoPlanSnapshot, writeAutoPlanSnapshotBestEffort } from '@/lib/autoPlan/snapshotCache';
import { clock } from '@/lib/clock';
import { isRecord, type JsonRecord, readRecord } from '@/lib/read';
import { whileCurrent } from '@/lib/watchedStore';
import type { DraftItems } from '../draft/draftItem';
import { draftItemsSnapshot } from '../draft/snapshotItems';
import { mealSlotTitle } from './derivation';
import type { EditorCore } from './editorCore';
import type { EditorRoute, EditorState } from './editorState';
import type { EditorStore } from './editorStore';
import { routeText } from './handedInputs';
import type { SlotDrafts } from './slotDrafts';

/**
 * Spread into all three hint changes below, so that none of them leaves a contract behind. Each
 * change overwrites just its own keys, and the rest of the hint stays as it was.
 */
const NO_CONTRACTS = { inventory_rebuild_contract: null, inventory_rebuild_contracts: [] };
const NO_REBUILD = { ...NO_CONTRACTS, inventory_rebuild_today: false, rebuild_recommended: false };
const STALE_REBUILD = { ...NO_REBUILD, stale_inventory_rebuild_contract: true };
/**
 * Unlike the other two, this one keeps the rebuild marked for today while taking its contracts
 * away.
 */
const UNSAFE_REBUILD = {
  ...NO_CONTRACTS,
  inventory_rebuild_today: true,
  unsafe_inventory_rebuild_contract: true,
};

/**
 * Copied with ??, so a stored empty text stays and only a missing or null field is taken from the
 * route.
 */
const TEXT_FIELDS = [
  'day',
  'day_target_kcal',
  'day_target_protein',
  'day_target_fat',
  'day_target_carbs',
] as const;

export function followStoredSnapshot(
  editor: EditorStore,
  route: EditorRoute,
  drafts: SlotDrafts,
  activeUserId: EditorCore['activeUserId'],
) {
  // Read once, because the key depends on the route alone and no later snapshot can change it.
  const { snapshotKey } = editor.get();

  // Lays the changes over the stored hint, or over the route's hint when the stored one is not a
  // record. Every rewrite also clears the rebalance contract, whichever offer caused it.
  async function rewrite(base: JsonRecord, hintChanges: JsonRecord) {
    const { remaining_day_hint: storedHint } = base;
    const handedHint = isRecord(storedHint) ? storedHint : parseJsonObjectParam(route.remaining_day_hint);
    const hint = { ...handedHint, ...hintChanges };
    const snapshot = {
      ...base,
      version: AUTO_PLAN_SNAPSHOT_VERSION,
      stored_at: clock.now(),
      remaining_rebalance_contract: null,
      remaining_day_hint: hint,
    };
    // The store is set before the first await, so the screen shows the change without waiting for
    // the write. With no key, only the offers change and nothing is stored.
    editor.set({ loadedOffers: { contract: null, hint }, ...(snapshotKey && { storedSnapshot: snapshot }) });
    // A late answer must not bring health data back to a phone that its member has left.
    if (snapshotKey && (await activeUserId())) await writeAutoPlanSnapshotBestEffort(snapshotKey, snapshot);
  }

  // The draft is published in any case. Without a key, or with an empty meal, the snapshot and its
  // offers are left as they are.
  async function projectSlotIntoSnapshot(slot: string, items: DraftItems) {
    await drafts.publishSlotDraft(slot, items, 'server_projection');
    if (!snapshotKey || items.length === 0) return;
    // Read after the wait above, so the rewrite starts from the snapshot held now and not from an
    // older one.
    const state = editor.get();
    await rewrite(withSlot(state.storedSnapshot ?? {}, route, state, slot, items), NO_REBUILD);
  }

  async function markInventoryOffer(hintChanges: JsonRecord, inventoryApplied: boolean) {
    // An offer can be marked before the first load has ended. The snapshot is then opened here,
    // since a rewrite from an empty base would lose the stored fields.
    const base = editor.get().storedSnapshot ?? (await openAutoPlanSnapshot(snapshotKey)) ?? {};
    editor.set({ inventoryApplied });
    await rewrite(base, hintChanges);
  }

  editor.watch(
    () => [],
    () =>
      whileCurrent(async (isCurrent) => {
        // A rewrite may have put a newer snapshot into the store during this read, so the held one
        // wins over the one from storage. The loading flag falls even when nothing was found,
        // because the fill from the stored plan waits for it.
        const stored = await openAutoPlanSnapshot(snapshotKey);
        if (!isCurrent()) return;
        editor.set({ storedSnapshot: editor.get().storedSnapshot ?? stored, snapshotLoading: false });
      }),
  );

  editor.watch(
    (state) => [state.storedSnapshot],
    ({ storedSnapshot }) => {
      const selectedSlot = normalizeMealSlot(storedSnapshot?.meal_slot);
      // A slot named by the route is never overruled. Without one, each new snapshot selects its
      // own meal, and that includes the snapshots written by rewrite.
      if (selectedSlot && !routeText(route, 'meal_slot')) editor.set({ selectedSlot });
    },
  );

  return {
    projectSlotIntoSnapshot,
    markInventoryOfferStale: () => markInventoryOffer(STALE_REBUILD, true),
    /** The card stays, and says that nothing safe is on offer. */
    markInventoryOfferUnsafe: () => markInventoryOffer(UNSAFE_REBUILD, false),
  };
}

/** The snapshot with that meal in front and holding these items. What it lacks is taken from the route. */
function withSlot(
  base: JsonRecord,
  route: EditorRoute,
  state: EditorState,
  givenSlot: string,
  drafts: DraftItems,
) {
  // A slot that cannot be normalized keeps its given name, so that its meal is not lost.
  const slot = normalizeMealSlot(givenSlot) || givenSlot;
  const title = mealSlotTitle(slot);
  const items = draftItemsSnapshot(drafts);
  // A stored array wins even when it is empty; anything else stored there gives way to the route's
  // text.
  const listOf = (field: string): unknown[] =>
    Array.isArray(base[field]) ? base[field] : parseJsonArrayParam(route[field]);
  const meals = listOf('day_meals_snapshot').map(readRecord);
  // Both sides are normalized, and a meal may carry its slot under either name.
  const isOfSlot = (meal: JsonRecord) => normalizeMealSlot(meal.slot || meal.meal_slot) === slot;
  // In a day with breakfast and lunch, writing lunch replaces the items of lunch in its place,
  // while writing dinner adds a meal at the end. The separate item list changes only when the
  // written slot is the selected one.
  return {
    ...base,
    ...Object.fromEntries(TEXT_FIELDS.map((field) => [field, base[field] ?? route[field]])),
    ymd: base.ymd || state.ymd,
    meal_slot: slot,
    meal_title: title,
    require_snapshot: base.require_snapshot || route.require_snapshot || '0',
    meal_target_kcal: base.meal_target_kcal || String(Math.round(state.mealTargetKcal)),
    day_meals_snapshot: meals.some(isOfSlot)
      ? meals.map((meal) => (isOfSlot(meal) ? { ...meal, slot: meal.slot || slot, items } : meal))
      : [...meals, { slot, title, target_kcal: state.mealTargetKcal, items }],
    items_snapshot: slot === state.selectedSlot ? items : listOf('items_snapshot'),
    remaining_rebalance_context:
      base.remaining_rebalance_context ?? parseJsonObjectParam(route.remaining_rebalance_context),
  };
}
