/*
 * Turns the editor's facts and the handed-over inputs into the full state that the screen reads.
 * The meal and the plan's offers are worked out first, because the day tank is built from both.
 * Steps that build lists or records run through memoize, which is how unchanged arguments keep
 * giving the same objects. Those memories live in the closures, so two derivations do not share
 * them.
 */
import { addMacroValues } from '@/lib/autoPlan/figures';
import { memoize } from '@/lib/memoize';
import { isPlanDayItem } from '@/lib/nutrition/loggedItems';
import { macrosBy } from '@/lib/nutrition/macros';
import { canonicalMealTitle, type MealScheduleEntry } from '@/lib/nutrition/mealSchedule';
import type { Macros } from '@/lib/nutrition/per100';
import { readPath, readText } from '@/lib/read';
import {
  confirmedDraftItemsForSlot,
  confirmedSlotsFromLog,
  confirmedTotalsFromLog,
  isMealSlotConfirmed,
} from '../draft/confirmedItems';
import { type DraftItems, hasChanges, sumDraftItems, withoutRemoved } from '../draft/draftItem';
import { readMacros } from '../draft/draftMacros';
import { manualDraftItem, searchResultDraft } from '../draft/newItems';
import type {
  DayTank,
  EditorFacts,
  EditorState,
  HandedInputs,
  MealState,
  PlanContracts,
} from './editorState';
import { validDayTargets } from './handedInputs';

/**
 * Kilocalories for a slot that was handed no target. A slot missing here, breakfast among them,
 * gets 540.
 */
const DEFAULT_TARGETS_KCAL = new Map([
  ['lunch', 720],
  ['dinner', 620],
  ['snack', 280],
]);
/**
 * One shared list, so that a slot without handed items keeps the same reference and does not upset
 * the memoized composition.
 */
const NO_ITEMS: DraftItems = [];

/** Unlike the log's rule of this name, it calls an unknown slot breakfast. */
export const mealSlotTitle = (slot: string) => canonicalMealTitle(slot, 'Завтрак');

const defaultTarget = (slot: string) => DEFAULT_TARGETS_KCAL.get(slot) ?? 540;

export function routeDraftOf({ dayMeals, openedSlot, openedItems }: HandedInputs, slot: string): DraftItems {
  // The day's meals win over the single opened meal. An empty list stored for the slot still
  // counts as an entry, since only a missing one falls through.
  return dayMeals.draftBySlot.get(slot) ?? (slot === openedSlot ? openedItems : NO_ITEMS);
}

/** Gives the function that adds to the editor's facts all that follows from them. It remembers its last results. */
export function createDerivation(inputsOf: (snapshot: EditorFacts['storedSnapshot']) => HandedInputs) {
  const deriveMeal = createMealDerivation();
  const remembered = {
    tank: memoize(dayTankOf),
    manualPreview: memoize(manualDraftItem),
    searchCandidate: memoize(searchResultDraft),
  };

  return (facts: EditorFacts): EditorState => {
    const inputs = inputsOf(facts.storedSnapshot);
    const meal = deriveMeal(facts, inputs);
    const contracts = planContractsOf(facts, inputs);
    const manualPreview = remembered.manualPreview(facts.manualFields);
    const { mode, chosenFood, gramsText } = facts.addSheet;
    return {
      ...facts,
      ...inputs,
      ...meal,
      ...contracts,
      tank: remembered.tank(
        facts.dayLog,
        facts.selectedSlot,
        meal.mealTitle,
        meal.mealTotals,
        meal.mealSchedule,
        readPath(contracts.remainingDayHint, 'inventory_rebuild_macro_audit.targets'),
        facts.loadedTargets ?? inputs.routeDayTargets,
      ),
      manualPreview,
      addCandidate:
        mode === 'manual' ? manualPreview : chosenFood && remembered.searchCandidate(chosenFood, gramsText),
    };
  };
}

function createMealDerivation() {
  const remembered = {
    confirmedSlots: memoize(confirmedSlotsFromLog),
    confirmation: memoize(confirmationOf),
    composition: memoize(compositionOf),
    otherOpenMeals: memoize(openMealTitles),
  };

  return (facts: EditorFacts, inputs: HandedInputs): MealState => {
    const { selectedSlot: slot, dayLog } = facts;
    const { dayMeals } = inputs;
    const isOpenedSlot = slot === inputs.openedSlot;
    const slotTarget = dayMeals.targetBySlot.get(slot) ?? defaultTarget(slot);
    const mealSchedule = dayMeals.mealSchedule.length > 0 ? dayMeals.mealSchedule : facts.heldSchedule;
    const routeDraft = routeDraftOf(inputs, slot);
    const confirmedSlots = remembered.confirmedSlots(dayLog);
    // The items are split off because they only choose what is shown; the remaining flags are
    // spread into the state.
    const { confirmedItems, ...confirmation } = remembered.confirmation(dayLog, slot);
    // Confirmed items beat the member's edit, and the edit beats the hand-off. An edit left over
    // for a confirmed slot is therefore not shown.
    const composition = remembered.composition(confirmedItems ?? facts.slotDrafts.get(slot) ?? routeDraft);
    const isEdited = composition.hasChanges && !confirmation.slotConfirmed;
    // Null for an unedited meal keeps the arguments equal when the selection moves between such
    // meals, so the list keeps its identity. With lunch edited and breakfast confirmed, a schedule
    // of four leaves the snack and dinner titles.
    const otherOpenMeals = remembered.otherOpenMeals(mealSchedule, confirmedSlots, isEdited ? slot : null);
    return {
      mealTitle: (isOpenedSlot && inputs.openedTitle) || mealSlotTitle(slot),
      mealTargetKcal: isOpenedSlot ? (inputs.openedTargetKcal ?? slotTarget) : slotTarget,
      mealSchedule,
      routeDraft,
      confirmedSlots,
      ...confirmation,
      ...composition,
      otherOpenMeals,
      recountCardShown: isEdited && otherOpenMeals.length > 0,
    };
  };
}

function confirmationOf(dayLog: unknown, slot: string) {
  const inBuilder = confirmedDraftItemsForSlot(dayLog, slot, (item) => !isPlanDayItem(item));
  const inPlanner = confirmedDraftItemsForSlot(dayLog, slot);
  const confirmedInBuilder = inBuilder.length > 0;
  // The builder's own items win when both lists have some. With neither, the result is undefined,
  // and that is what makes the slot unconfirmed.
  const confirmedItems = [inBuilder, inPlanner].find((items) => items.length > 0);
  return {
    confirmedItems,
    confirmedInPlanner: inPlanner.length > 0,
    confirmedInBuilder,
    slotConfirmed: confirmedItems !== undefined,
    editable: !confirmedInBuilder,
  };
}

function compositionOf(shownItems: DraftItems) {
  return {
    shownItems,
    activeItems: withoutRemoved(shownItems),
    hasChanges: hasChanges(shownItems),
    mealTotals: sumDraftItems(shownItems),
  };
}

function openMealTitles(
  schedule: readonly MealScheduleEntry[],
  confirmedSlots: ReadonlySet<string>,
  editedSlot: string | null,
): string[] {
  return schedule
    .filter(({ slot }) => slot !== editedSlot && !isMealSlotConfirmed(confirmedSlots, slot))
    .map(({ title }) => title);
}

function planContractsOf(facts: EditorFacts, inputs: HandedInputs): PlanContracts {
  // Contract and hint are taken as a pair: once offers are loaded, a null in one is not filled
  // from the hand-off.
  const { contract, hint } = facts.loadedOffers ?? {
    contract: inputs.handedContract,
    hint: inputs.handedHint,
  };
  return {
    rebalanceContract: contract,
    applyContext: facts.loadedApplyContext ?? inputs.handedApplyContext,
    remainingDayHint: hint,
    patchId: readText(contract?.patch_id),
    previewId: readText(hint?.inventory_rebuild_preview_id),
    familyMode: inputs.familyPlan && inputs.dayMeals.hasPayload,
  };
}

/**
 * A confirmed meal is already in the day's totals, so adding it again would count it twice. With
 * 900 kcal confirmed and a shown meal of 620, the preview is 1520 while the meal is open and stays
 * 900 once it is confirmed.
 */
function dayTankOf(
  dayLog: unknown,
  slot: string,
  mealTitle: string,
  mealTotals: Macros,
  schedule: readonly MealScheduleEntry[],
  auditedTargets: unknown,
  dayTargets: Macros | null,
): DayTank {
  const confirmedSlots = confirmedSlotsFromLog(dayLog);
  const confirmedTotals = confirmedTotalsFromLog(dayLog);
  const isConfirmed = isMealSlotConfirmed(confirmedSlots, slot);
  // Targets audited by a rebuild come first, and only when they pass the check; otherwise the
  // day's own are used.
  const targets = validDayTargets(readMacros(auditedTargets)) ?? dayTargets;
  return {
    confirmedTotals: dayLog ? confirmedTotals : null,
    previewTotals: isConfirmed ? confirmedTotals : addMacroValues(confirmedTotals, mealTotals),
    targets: targets ?? macrosBy(() => 0),
    contextLabel: isConfirmed ? 'Подтверждено за день' : `${mealTitle}: если подтвердить`,
    mode: openMealTitles(schedule, confirmedSlots, null).length === 0 ? 'actual' : 'forecast',
  };
}
