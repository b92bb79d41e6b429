/*
 * Picks the single card that the editor shows and fills in its texts and button. Four builders are
 * asked in a fixed order, and each returns null when its card does not apply: food in stock, other
 * portions, advice to rebuild, reminder to confirm. The builders only read the facts and change
 * nothing; the button names its action as a string for the caller to run.
 */
import { contractMealTitles } from '@/lib/autoPlan/inventoryRebuild';
import { firstText, isRecord, readRecord, readText } from '@/lib/read';
import { isMealSlotConfirmed } from '../draft/confirmedItems';
import type { EditorState } from '../state/editorState';
import {
  contractTargetSlot,
  isRemainingRebalanceFamilyApplyReady,
  isRemainingRebalanceReady,
} from './contracts';
import { inventoryButtonLabel, inventoryCardTexts } from './inventoryCardTexts';
import { inventoryOfferOf, type OfferFacts, UNNAMED_MEAL } from './inventoryOffer';
import { gapsAfterRebalance } from './macroGaps';
import { isTodayYmd, PURCHASES_LOCKED_ACTION, REBUILD_STRATEGY } from './remainingDayHint';

export interface OfferCard {
  kind: 'rebalance' | 'rebalance_purchased' | 'inventory' | 'rebuild' | 'recount';
  title: string;
  text: string;
  /** Empty on all but the inventory card. */
  footer: string;
  button: {
    label: string;
    isEnabled: boolean;
    isBusy: boolean;
    /**
     * Names the action to run on a press; nothing is called from here.
     */
    action: 'applyRemainingRebalance' | 'applyInventoryTodayRebuild' | 'openRationBuilder' | 'confirmDraft';
  };
}

export type OfferCardFacts = OfferFacts &
  Pick<
    EditorState,
    | 'rebalanceContract'
    | 'rebalanceApplied'
    | 'rebalanceApplying'
    | 'inventoryApplying'
    | 'recountCardShown'
    | 'otherOpenMeals'
    | 'mealTitle'
    | 'activeItems'
    | 'saving'
  >;

/** The one card that the editor shows. */
export function offerCardOf(facts: OfferCardFacts): OfferCard | null {
  // `??` moves on only after null. A stock card that is shown but cannot be applied therefore
  // still hides the portions, the advice and the reminder.
  return inventoryCard(facts) ?? rebalanceCard(facts) ?? rebuildCard(facts) ?? recountCard(facts);
}

/**
 * Leaves `rebalanceApplying` out on purpose of the result: while the change is being applied the
 * offer still counts as ready, so the card stays visible with its busy button. It goes once the
 * change is applied or its meal is confirmed.
 */
export function rebalanceOfferReady(facts: OfferCardFacts): boolean {
  const { rebalanceContract: contract, familyMode, confirmedSlots } = facts;
  return (
    (familyMode ? isRemainingRebalanceFamilyApplyReady : isRemainingRebalanceReady)(contract) &&
    !facts.rebalanceApplied &&
    !isMealSlotConfirmed(confirmedSlots, contractTargetSlot(contract))
  );
}

function inventoryCard(facts: OfferCardFacts): OfferCard | null {
  const { familyMode, inventoryApplying: isBusy } = facts;
  // Card texts, label and button state all come from this one offer, so they cannot disagree
  // within a card.
  const offer = inventoryOfferOf(facts);
  if (!offer.inventoryCardShown) return null;
  const busyLabel = offer.nextDayScope ? 'Собираю завтра' : 'Подстраиваю';
  // The busy label replaces the usual one, and the button is enabled only for a ready offer that
  // is not being applied already.
  return {
    kind: 'inventory',
    ...inventoryCardTexts(offer, readRecord(facts.remainingDayHint), familyMode),
    button: {
      label: isBusy ? busyLabel : inventoryButtonLabel(offer, familyMode),
      isEnabled: offer.isReady && !isBusy,
      isBusy,
      action: 'applyInventoryTodayRebuild',
    },
  };
}

function rebalanceCard(facts: OfferCardFacts): OfferCard | null {
  if (!rebalanceOfferReady(facts)) return null;
  const { rebalanceContract: contract, rebalanceApplying: isBusy } = facts;
  const { action, server_today_ymd } = readRecord(facts.remainingDayHint);
  // Both conditions are needed: a locked purchase speaks of today's food, so on another day the
  // card keeps the ordinary wording and kind.
  const isFromPurchased =
    readText(action) === PURCHASES_LOCKED_ACTION && isTodayYmd(facts.ymd, server_today_ymd);
  // The default applies when the list of titles is empty.
  const [meal = UNNAMED_MEAL] = contractMealTitles([contract]);
  const reason = isFromPurchased
    ? `Закупка уже зафиксирована. Сегодня безопаснее подстроить «${meal}» из купленных продуктов, без новых позиций в список.`
    : `Ручная сборка изменила остаток КБЖУ. Можно пересчитать граммы в «${meal}», продукты останутся теми же.`;
  // Without remaining gaps the second part is empty, and `trim` removes the space left after the
  // reason.
  return {
    kind: isFromPurchased ? 'rebalance_purchased' : 'rebalance',
    title: isFromPurchased ? 'Подстроить из купленного' : 'День уже отличается от плана',
    text: `${reason} ${gapsAfterRebalance(contract?.macro_audit)}`.trim(),
    footer: '',
    button: {
      label: isBusy ? 'Пересчитываю' : `Подстроить ${meal.toLowerCase()}`,
      isEnabled: !isBusy,
      isBusy,
      action: 'applyRemainingRebalance',
    },
  };
}

/**
 * Advice needs a recommendation and a nested `hint` record. An empty record is enough and gives
 * the default texts; without a record the result is null and the reminder gets its turn. The flag
 * must be exactly `true`, so a text such as "true" does not count.
 */
function rebuildCard({ remainingDayHint }: OfferCardFacts): OfferCard | null {
  const { hint, rebuild_recommended, recommended_strategy } = readRecord(remainingDayHint);
  const isRecommended = rebuild_recommended === true || readText(recommended_strategy) === REBUILD_STRATEGY;
  if (!isRecommended || !isRecord(hint)) return null;
  return {
    kind: 'rebuild',
    title: firstText(hint.title, 'Лучше пересобрать приём'),
    text: firstText(
      hint.body,
      'Баланс дня изменился после подтверждённой еды. Одними граммами это уже не выровнять.',
    ),
    footer: '',
    button: { label: 'Собрать рацион', isEnabled: true, isBusy: false, action: 'openRationBuilder' },
  };
}

/**
 * Last in the order, so it shows only when no offer or advice does. Its button waits for a running
 * save, for portions being applied, and for at least one active item.
 */
function recountCard(facts: OfferCardFacts): OfferCard | null {
  if (!facts.recountCardShown) return null;
  const { saving: isBusy } = facts;
  const meal = facts.mealTitle.toLowerCase();
  return {
    kind: 'recount',
    title: 'Нужно пересчитать остаток дня',
    text: `Ты изменил ${meal}. После фиксации можно подстроить ещё не съеденные: ${facts.otherOpenMeals.join(', ')}.`,
    footer: '',
    button: {
      label: isBusy ? 'Фиксирую' : `Подтвердить ${meal}`,
      isEnabled: !isBusy && !facts.rebalanceApplying && facts.activeItems.length > 0,
      isBusy,
      action: 'confirmDraft',
    },
  };
}
