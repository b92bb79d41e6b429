/*
 * Builds the watched store that one open editor works on, filled from the route before anything
 * has loaded. A single input reader serves both the opening facts and the derivation, so the two
 * share its parsed values. Loaded data enters the facts later, and unlessSame lets a reload with
 * equal content keep the object that is already held.
 */
import { canonicalMealScheduleForCount } from '@/lib/nutrition/mealSchedule';
import { createWatchedStore } from '@/lib/watchedStore';
import { createDerivation } from './derivation';
import type { AddSheet, EditorFacts, EditorRoute, EditorState } from './editorState';
import { createInputReader } from './handedInputs';

/**
 * A slot that is not listed, such as the default breakfast, gives an undefined count and leaves
 * the schedule to canonicalMealScheduleForCount.
 */
const MEAL_COUNT_BY_SLOT = new Map([
  ['first_main_meal', 2],
  ['second_main_meal', 2],
  ['breakfast_or_first_meal', 3],
  ['pre_or_post_workout_meal', 5],
]);

export const FRESH_ADD_SHEET: AddSheet = {
  visible: false,
  mode: 'search',
  query: '',
  results: [],
  groups: [],
  searching: false,
  errorText: '',
  chosenFood: null,
  gramsText: '100',
};

export type EditorStore = ReturnType<typeof createEditorStore>;

/** Its first state already shows all that the route carries. */
export function createEditorStore(route: EditorRoute) {
  const inputsOf = createInputReader(route);
  // With null for the snapshot only the route answers, so a route without a slot opens on
  // breakfast until a stored snapshot names another.
  const { snapshotKey, openedSlot } = inputsOf(null);
  return createWatchedStore<EditorFacts, EditorState>(
    {
      isFocused: false,
      currentUserId: '',
      storedSnapshot: null,
      snapshotLoading: snapshotKey !== '',
      selectedSlot: openedSlot,
      heldSchedule: canonicalMealScheduleForCount(MEAL_COUNT_BY_SLOT.get(openedSlot)),
      slotDrafts: new Map(),
      dayLog: null,
      loadedTargets: null,
      loadedOffers: null,
      loadedApplyContext: null,
      rebalanceApplied: false,
      inventoryApplied: false,
      rebalanceApplying: false,
      inventoryApplying: false,
      outboxReconciled: false,
      saving: false,
      refreshing: false,
      addSheet: FRESH_ADD_SHEET,
      manualFields: { name: '', grams: '100', kcal: '', protein: '', fat: '', carbs: '' },
      replacementSheet: null,
    },
    createDerivation(inputsOf),
  );
}

/** The held value when a reload has only brought its copy, so that nothing is drawn again. */
export function unlessSame<Value>(held: Value | undefined, loaded: Value): Value {
  // The comparison is of JSON text: key order counts, and two different Maps would both read as
  // {}, so pass plain data only.
  return held !== undefined && JSON.stringify(held) === JSON.stringify(loaded) ? held : loaded;
}
