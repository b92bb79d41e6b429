import type { HintTexts, RemainingDayHint } from '@/lib/autoPlan/handOff';
import {
  contractMealTitles,
  inventoryRebuildPreviewOf,
  NEXT_DAY_ACTION,
  NEXT_DAY_SCOPE,
  nextDayHint,
} from '@/lib/autoPlan/inventoryRebuild';
import { remainingMealRebalanceContractFromShadow } from '@/lib/autoPlan/rebalanceContract';
import { planDayYmd } from '@/lib/plan/planDay';
import { firstText, isRecord, type JsonRecord, readList, readPath, readRecord, readText } from '@/lib/read';
import { confirmedMealSlotsFromLog } from '../confirmedMeals';
import { mealSlotForMeal } from '../mealOrder';
import {
  inventoryTodayRebuildContractsFromShadow,
  inventoryTodayRebuildWarningsFromShadow,
  isRemainingMealRebalanceAppliedForDay,
} from './dayShadow';

const REBUILD_STRATEGY = 'rebuild_remaining_meal';
const MEALS_NAMED = 3;

const adjustmentText = (shadow: unknown, path: string) =>
  readText(readPath(shadow, `remaining_day_adjustment.${path}`));

/** All that the editor needs to speak about the rest of the day before it has loaded a plan itself. */
export function remainingDayHintOf(day: unknown, shadow: unknown, dayLog: unknown): RemainingDayHint {
  const preview = inventoryRebuildPreviewOf(shadow);
  const { today_inventory_replan_hint, server_today_ymd } = readRecord(shadow);
  const backendHint = isRecord(today_inventory_replan_hint) ? today_inventory_replan_hint : null;
  const contracts = inventoryTodayRebuildContractsFromShadow(shadow);
  const decision = readRecord(preview?.decision);
  const scope = firstText(preview?.day_scope, 'today');
  const isNextDay = scope === NEXT_DAY_SCOPE;
  const strategy = adjustmentText(shadow, 'decision.recommended_strategy');
  const reasonCodes = readList(preview?.reason_codes);
  const mealTitles = offeredMealTitles(contracts, backendHint);
  const listOf = (field: string) => readList([preview?.[field], backendHint?.[field]].find(Array.isArray));

  return {
    hint: isNextDay ? nextDayHint(mealTitles, reasonCodes) : openHintOf(day, shadow, dayLog),
    recommended_strategy: strategy,
    action: isNextDay ? NEXT_DAY_ACTION : adjustmentText(shadow, 'decision.action'),
    inventory_rebuild_day: preview !== null,
    inventory_rebuild_today: !isNextDay && (backendHint?.should_show === true || contracts.length > 0),
    inventory_rebuild_day_scope: scope,
    inventory_rebuild_contract: contracts[0] ?? null,
    inventory_rebuild_contracts: contracts,
    inventory_rebuild_warnings: inventoryTodayRebuildWarningsFromShadow(shadow),
    inventory_rebuild_macro_audit: preview?.day_macro_audit ?? null,
    inventory_rebuild_preview_status: readText(decision.status) || null,
    inventory_rebuild_can_offer: decision.can_offer === true,
    inventory_rebuild_reason_codes: reasonCodes,
    backend_hint: backendHint,
    meal_titles: mealTitles,
    purchased_items: listOf('purchased_items'),
    unpurchased_planned_items: listOf('unpurchased_planned_items'),
    target_ymd: planDayYmd(day),
    server_today_ymd: readText(server_today_ymd) || null,
    next_day_unlocked: isNextDay,
    rebuild_recommended: strategy === REBUILD_STRATEGY,
  };
}

/** The shadow may be older than the log: meals eaten since are no longer spoken of. */
function remainingDayHintForShadow(shadow: unknown, confirmedSlots: ReadonlySet<string>): HintTexts | null {
  const remaining = readList(readPath(shadow, 'remaining_day_adjustment.remaining_plan_meals')).map(
    readRecord,
  );
  const open = remaining.filter((meal, position) => !confirmedSlots.has(mealSlotForMeal(meal, position)));
  if (remaining.length > 0 && open.length === 0) return null;

  const titles = open
    .slice(0, MEALS_NAMED)
    .map(({ title, slot }) => firstText(title, slot))
    .filter(Boolean)
    .join(', ');
  if (adjustmentText(shadow, 'decision.recommended_strategy') === REBUILD_STRATEGY)
    return rebuildHint(shadow, titles);

  const action = adjustmentText(shadow, 'decision.action');
  if (action === 'keep_procurement_locked_adjust_only_from_purchased') return lockedHint(titles);
  return action === 'offer_rebalance_remaining_meals' ? planningHint(shadow, titles) : null;
}

/** None once the day has been evened out, or nothing is left to eat. */
export function openHintOf(day: unknown, shadow: unknown, dayLog: unknown): HintTexts | null {
  if (isRemainingMealRebalanceAppliedForDay(day, remainingMealRebalanceContractFromShadow(shadow)))
    return null;
  return remainingDayHintForShadow(shadow, confirmedMealSlotsFromLog(dayLog));
}

function offeredMealTitles(contracts: unknown[], backendHint: JsonRecord | null): string {
  const titles = contracts.length > 0 ? contractMealTitles(contracts) : backendHint?.meal_titles;
  return Array.isArray(titles) ? titles.join(', ') : readText(titles);
}

function rebuildHint(shadow: unknown, titles: string): HintTexts {
  const policy = adjustmentText(shadow, 'macro_balance_policy.rebuild_constraints.selection_policy');
  return {
    tone: 'rebuild',
    title: 'Лучше пересобрать приём',
    body: /purchased|locked/.test(policy)
      ? 'Баланс БЖУ сильно изменился. Одними граммами это уже не выровнять: пересборка должна опираться на купленные или уже зафиксированные продукты.'
      : 'Баланс БЖУ сильно изменился. Одними граммами это уже не выровнять, поэтому лучше пересобрать оставшийся приём свободно.',
    footer: titles ? `Пересобрать: ${titles}.` : 'Оставшийся приём лучше собрать заново.',
  };
}

function lockedHint(titles: string): HintTexts {
  return {
    tone: 'locked',
    title: 'Недельный набор уже собран',
    body: 'Это не отметка покупки. Если подстраивать остаток дня, система не будет молча добавлять новые продукты в недельный список.',
    footer: titles ? `Остаток дня: ${titles}.` : 'План пока остаётся без изменений.',
  };
}

function planningHint(shadow: unknown, titles: string): HintTexts {
  return {
    tone: 'planning',
    title: 'День уже отличается от плана',
    body:
      readText(readRecord(shadow).actual_source) === 'confirmed_mixed'
        ? 'Ты отметил часть еды из автоплана и часть из ручного рациона. Я вижу это как факт дня, но сам остаток плана пока не переписываю.'
        : 'Часть еды уже подтверждена. Остаток дня можно будет мягко подстроить, но только после явного подтверждения.',
    footer: titles ? `Осталось по плану: ${titles}.` : 'Оставшиеся приёмы пока остаются как в плане.',
  };
}
