/** What the editor says about the rest of a day once it has loaded the plan itself. */
import {
  contractMealTitles,
  inventoryRebuildPreviewOf,
  NEXT_DAY_ACTION,
  NEXT_DAY_SCOPE,
  nextDayHint,
} from '@/lib/autoPlan/inventoryRebuild';
import { localToday } from '@/lib/localDay';
import { firstYmd } from '@/lib/plan/planDay';
import { firstText, isRecord, type JsonRecord, readList, readRecord, readText, readTexts } from '@/lib/read';
import { inventoryTodayRebuildContractsFromShadow } from './contracts';

export const PURCHASES_LOCKED_ACTION = 'keep_procurement_locked_adjust_only_from_purchased';
export const REBUILD_STRATEGY = 'rebuild_remaining_meal';

/**
 * Caps the titles taken from the remaining meals: of four, the footer names the first three.
 */
const MEALS_NAMED = 3;
const FROM_PURCHASED_TITLE = 'Сегодня лучше из купленного';

/**
 * Taken from the return value of `readShadow`, so a field added there is at once known to the
 * builders below.
 */
type Reading = ReturnType<typeof readShadow>;

/** The phone's own date counts only while the service has not named its day. */
export function isTodayYmd(ymd: string, serverTodayYmd: unknown): boolean {
  return firstYmd(ymd) === firstYmd(serverTodayYmd, localToday());
}

/**
 * Returns the first hint that applies, and the order of the questions is their rank: the next day,
 * the service's own hint, a finished rebuild, a recommended rebuild, other portions, locked
 * purchases. Moving a line changes which hint wins when a shadow carries several.
 */
export function remainingDayHintPayloadFromShadow(
  dayShadow: unknown,
  ymd: string,
  serverTodayYmd: string,
): JsonRecord | null {
  const reading = readShadow(readRecord(dayShadow), ymd, serverTodayYmd);
  const { isToday, serverHint, strategy, action, preview } = reading;
  // A missing `should_show` is not enough; it has to be false, and the reason code has to be
  // given.
  const isFinalized =
    serverHint.should_show === false &&
    readTexts(serverHint.reason_codes).includes('inventory_rebuild_already_finalized');

  // Asked without regard to `isToday`, so a preview for the next day wins even while the day in
  // view is still today.
  if (readText(preview.day_scope) === NEXT_DAY_SCOPE) return nextDay(reading);
  if (isToday && serverHint.should_show === true) return fromServerHint(reading);
  // Silences today alone. For another day the same shadow goes on to the questions below.
  if (isToday && isFinalized) return null;
  // Before the action, since a decision can carry both and a rebuild is the stronger advice.
  if (strategy === REBUILD_STRATEGY) return rebuildRecommended(reading);
  if (action === 'offer_rebalance_remaining_meals') return rebalanceOffered(reading);
  return isToday && action === PURCHASES_LOCKED_ACTION ? purchasesLocked(reading) : null;
}

/**
 * Reads the loose shadow once, so that the builders share the same defaults: missing texts are
 * empty, a missing preview is an empty record, and the day asked for goes before the date in the
 * shadow.
 */
function readShadow(shadow: JsonRecord, ymd: string, serverTodayYmd: string) {
  const adjustment = readRecord(shadow.remaining_day_adjustment);
  const decision = readRecord(adjustment.decision);
  const day = firstYmd(ymd, shadow.ymd);
  return {
    day,
    serverTodayYmd,
    isToday: isTodayYmd(day, serverTodayYmd),
    strategy: readText(decision.recommended_strategy),
    action: readText(decision.action),
    totals: adjustment.totals ?? null,
    serverHint: readRecord(shadow.today_inventory_replan_hint),
    preview: inventoryRebuildPreviewOf(shadow) ?? {},
    contracts: inventoryTodayRebuildContractsFromShadow(shadow),
    remainingTitles: readList(adjustment.remaining_plan_meals)
      .map((meal) => firstText(readRecord(meal).title, readRecord(meal).slot))
      .filter(Boolean)
      .slice(0, MEALS_NAMED)
      .join(', '),
  };
}

/**
 * `rebuild_recommended` is false here for all hints. A builder that wants another value has to set
 * it after spreading these fields, or it would be overwritten.
 */
function decisionFields({ strategy, action, totals }: Reading) {
  return { recommended_strategy: strategy, action, rebuild_recommended: false, remaining_day_totals: totals };
}

/**
 * The same contracts are given twice, as a list and as its first entry. With no contracts the
 * single one is null and the list is empty.
 */
function inventoryFields({ contracts, preview, serverTodayYmd }: Reading) {
  return {
    inventory_rebuild_contract: contracts[0] ?? null,
    inventory_rebuild_contracts: contracts,
    inventory_rebuild_preview_id: readText(preview.preview_id) || null,
    inventory_rebuild_warnings: readList(preview.warnings),
    inventory_rebuild_macro_audit: isRecord(preview.day_macro_audit) ? preview.day_macro_audit : null,
    server_today_ymd: firstYmd(serverTodayYmd) || null,
  };
}

function stockLists({ purchased_items, unpurchased_planned_items }: JsonRecord) {
  return {
    purchased_items: readList(purchased_items),
    unpurchased_planned_items: readList(unpurchased_planned_items),
  };
}

/**
 * Shared by the service's hint and the one for locked purchases, so that both fall back to the
 * same sentence when no meal can be named.
 */
function rebuildTodayFooter(titles: string): string {
  return titles ? `Пересобрать сегодня: ${titles}.` : 'Пересобрать стоит только ещё не съеденные приёмы.';
}

function nextDay(reading: Reading): JsonRecord {
  const { preview, contracts, day } = reading;
  const reasonCodes = readTexts(preview.reason_codes);
  // Kept as a list, and `meal_titles` hands it on as one. The hints for today put a joined text in
  // the same field, so a reader has to cope with both.
  const titles = contractMealTitles(contracts);
  const decision = readRecord(preview.decision);
  // The order of the spreads matters: the fixed next-day action comes after `decisionFields` and
  // replaces the one from the decision. `is_today` is false here even when the preview came with
  // today's shadow.
  return {
    hint: nextDayHint(titles.join(', '), reasonCodes),
    ...decisionFields(reading),
    ...inventoryFields(reading),
    ...stockLists(preview),
    action: NEXT_DAY_ACTION,
    inventory_rebuild_day: true,
    inventory_rebuild_today: false,
    inventory_rebuild_day_scope: NEXT_DAY_SCOPE,
    inventory_rebuild_preview_status: readText(decision.status) || null,
    inventory_rebuild_can_offer: decision.can_offer === true,
    inventory_rebuild_reason_codes: reasonCodes,
    meal_titles: titles,
    target_ymd: firstYmd(day, preview.ymd) || null,
    is_today: false,
    next_day_unlocked: true,
  };
}

function fromServerHint(reading: Reading): JsonRecord {
  const { serverHint, remainingTitles, action, serverTodayYmd } = reading;
  const { meal_titles: named } = serverHint;
  // A list from the service is final, even an empty one: it gives an empty text and so the general
  // footer. Only when `meal_titles` is not a list can the remaining meals of the plan step in.
  const titles = Array.isArray(named) ? readTexts(named).join(', ') : firstText(named, remainingTitles);
  const copy = readRecord(serverHint.copy);
  // Each text falls back by itself, so a copy that has only a title keeps the standard body and
  // footer. The action is set after the spread, because the one from the decision may be empty.
  return {
    hint: {
      title: firstText(copy.title, FROM_PURCHASED_TITLE),
      body: firstText(
        copy.body,
        'Закупка уже зафиксирована. Остаток дня лучше пересобрать из купленных продуктов.',
      ),
      footer: firstText(copy.footer, rebuildTodayFooter(titles)),
    },
    ...decisionFields(reading),
    ...inventoryFields(reading),
    ...stockLists(serverHint),
    action: action || PURCHASES_LOCKED_ACTION,
    inventory_rebuild_today: true,
    backend_hint: serverHint,
    meal_titles: titles,
    is_today: true,
    server_today_ymd: firstYmd(serverTodayYmd, serverHint.ymd) || null,
  };
}

function rebuildRecommended(reading: Reading): JsonRecord {
  const titles = reading.remainingTitles;
  // Has no inventory fields, as this hint rests on the decision alone and not on a preview or its
  // contracts. The flag at the end replaces the false from `decisionFields`.
  return {
    hint: {
      title: 'Лучше пересобрать приём',
      body: 'Баланс БЖУ сильно изменился. Одними граммами это уже не выровнять.',
      footer: titles ? `Пересобрать: ${titles}.` : 'Оставшийся приём лучше собрать заново.',
    },
    ...decisionFields(reading),
    rebuild_recommended: true,
  };
}

function rebalanceOffered(reading: Reading): JsonRecord {
  const titles = reading.remainingTitles;
  // Also without inventory fields: it speaks of other portions for the meals still planned, not of
  // a rebuild from stock.
  return {
    hint: {
      title: 'День уже отличается от плана',
      body: 'Часть еды уже изменилась. Оставшиеся приёмы можно подстроить под новый факт дня.',
      footer: titles ? `Осталось по плану: ${titles}.` : 'Остались неподтверждённые приёмы.',
    },
    ...decisionFields(reading),
  };
}

function purchasesLocked(reading: Reading): JsonRecord {
  // Reached only for today, so `is_today` can be fixed. The contracts go along, though the service
  // did not ask for its own hint to be shown.
  return {
    hint: {
      title: FROM_PURCHASED_TITLE,
      body: 'Закупка уже зафиксирована. Если менять остаток дня, лучше пересобрать эти приёмы из купленных продуктов, без новых позиций в список.',
      footer: rebuildTodayFooter(reading.remainingTitles),
    },
    ...decisionFields(reading),
    ...inventoryFields(reading),
    inventory_rebuild_today: true,
    meal_titles: reading.remainingTitles,
    is_today: true,
  };
}
