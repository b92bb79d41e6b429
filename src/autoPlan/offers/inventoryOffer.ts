/** The offer to rebuild the day's open meals from food that is at home, as the editor stands towards it. */
import { contractMealTitles, NEXT_DAY_ACTION, NEXT_DAY_SCOPE } from '@/lib/autoPlan/inventoryRebuild';
import { targetOf } from '@/lib/autoPlan/patchContract';
import { firstYmd } from '@/lib/plan/planDay';
import { firstText, type JsonRecord, readRecord, readRecords, readText, readTexts } from '@/lib/read';
import { isMealSlotConfirmed } from '../draft/confirmedItems';
import type { EditorState } from '../state/editorState';
import {
  contractTargetSlot,
  inventoryTodayRebuildContractsFromHint,
  isInventoryTodayRebuildFamilyApplyReady,
  isInventoryTodayRebuildReady,
} from './contracts';
import { gapsAfterRebuild } from './macroGaps';
import { isTodayYmd, PURCHASES_LOCKED_ACTION } from './remainingDayHint';

/**
 * Stands in wherever contracts name no meal; the portions card uses it too.
 */
export const UNNAMED_MEAL = 'оставшийся приём';

export type OfferFacts = Pick<
  EditorState,
  'ymd' | 'familyMode' | 'remainingDayHint' | 'confirmedSlots' | 'inventoryApplied' | 'outboxReconciled'
>;

export interface InventoryOffer {
  contracts: JsonRecord[];
  /**
   * Independent of `isReady`: a shown card may have a disabled button and serve as a warning.
   */
  inventoryCardShown: boolean;
  /** Every contract can be applied in the editor's mode. */
  isReady: boolean;
  nextDayScope: boolean;
  /** Only the member's own portions change, not the family's shared meals. */
  memberScopedFamilyRebuild: boolean;
  /**
   * Can be true only together with `nextDayScope`.
   */
  nothingToReplace: boolean;
  /**
   * Meal titles joined with commas, or `UNNAMED_MEAL`, so it is not left empty.
   */
  mealsText: string;
  /** Ends with `gapsText`. */
  warningsText: string;
  gapsText: string;
}

/**
 * Reads the hint once and derives every flag from it, so the result is a snapshot: it must be
 * computed again when any of the facts changes.
 */
export function inventoryOfferOf(facts: OfferFacts): InventoryOffer {
  const { ymd, familyMode, confirmedSlots } = facts;
  const hint = readRecord(facts.remainingDayHint);
  const contracts = inventoryTodayRebuildContractsFromHint(hint);
  const lead = targetOf(contracts[0]);
  // `every` holds for an empty list, so the length test keeps an offer without contracts from
  // counting as ready.
  const holdsForAll = (test: (contract: unknown) => boolean) => contracts.length > 0 && contracts.every(test);

  // The hint's own scope comes before that of the first contract, which speaks for all the others
  // here.
  const nextDayScope = firstText(hint.inventory_rebuild_day_scope, lead.day_scope) === NEXT_DAY_SCOPE;
  // Tomorrow's offer needs the unlock flag and an editor that stands on the target date: with a
  // target of 2026-03-12 it stays closed on 2026-03-11. When no date is named, the editor's own
  // day is compared with itself and passes. Today's offer is measured against the server's date in
  // the hint.
  const dayUnlocked = nextDayScope
    ? hint.next_day_unlocked === true && firstYmd(hint.target_ymd, lead.ymd, ymd) === ymd
    : isTodayYmd(ymd, hint.server_today_ymd);
  const isOpen = dayUnlocked && !facts.inventoryApplied;
  // Contracts are not required: a known action or a flag is enough to show the card, which then
  // only warns, because readiness does need contracts.
  const isAnnounced =
    contracts.length > 0 ||
    [PURCHASES_LOCKED_ACTION, NEXT_DAY_ACTION].includes(readText(hint.action)) ||
    hint.inventory_rebuild_today === true ||
    hint.inventory_rebuild_day === true;
  const gapsText = gapsAfterRebuild(hint.inventory_rebuild_macro_audit);

  // One confirmed meal makes the whole offer not ready. With contracts for lunch and dinner and
  // dinner confirmed, lunch is not offered alone.
  return {
    contracts,
    // Until the outbox has been read, the offer may be one that is taken already.
    inventoryCardShown: isOpen && isAnnounced && facts.outboxReconciled,
    isReady:
      isOpen &&
      holdsForAll(familyMode ? isInventoryTodayRebuildFamilyApplyReady : isInventoryTodayRebuildReady) &&
      holdsForAll((contract) => !isMealSlotConfirmed(confirmedSlots, contractTargetSlot(contract))),
    nextDayScope,
    memberScopedFamilyRebuild:
      familyMode && holdsForAll((contract) => readText(targetOf(contract).target_user_id) !== ''),
    nothingToReplace:
      nextDayScope &&
      readTexts(hint.inventory_rebuild_reason_codes).includes('no_unpurchased_remaining_meal_items'),
    mealsText: contractMealTitles(contracts).join(', ') || UNNAMED_MEAL,
    warningsText: [...keptFoodSentences(hint), gapsText].filter(Boolean).join(' '),
    gapsText,
  };
}

/**
 * Gives an empty text in place of a sentence for which no food is named; the caller filters these
 * out before joining.
 */
function keptFoodSentences(hint: JsonRecord): string[] {
  function namesKeptFor(reason: string) {
    const names = readRecords(hint.inventory_rebuild_warnings)
      .filter(({ reason_code }) => readText(reason_code) === reason)
      .map(({ food_name, food_id }) => firstText(food_name, food_id));
    // The same food can be warned about repeatedly: "Рис", "Рис", "Треска" becomes "Рис, Треска".
    // A food without a name goes by its id.
    return [...new Set(names)].filter(Boolean).join(', ');
  }
  const ofProgram = namesKeptFor('target_program_product_replacement_forbidden');
  const withoutStandIn = namesKeptFor('no_safe_purchased_candidate');
  return [
    ofProgram && `Продукты целевой программы не заменяю: ${ofProgram}. Они останутся без изменений.`,
    withoutStandIn && `Без безопасной замены останутся: ${withoutStandIn}.`,
  ];
}
