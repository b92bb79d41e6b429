/*
 * Gets the list for a context, from the disk or from the service. A kept list is passed over once
 * its week is past, and for a family the fresher of two kept copies is taken. The service is asked
 * in one of three ways: for the personal list, the member's part of the family's, or the family's
 * own. The last is first requested as a prepared snapshot, and its absence leads either to a
 * request for the whole list or to "not_ready".
 */
import {
  FAMILY_WEEK_SHOPPING_MOBILE_COMPACT_CONTRACT,
  getFamilyNutritionMyShoppingListWeek,
  getFamilyNutritionShoppingListWeek,
} from '@/lib/family/familyShoppingClient';
import { daysBetween, localToday, readLocalDay } from '@/lib/localDay';
import { firstTextAt, readRecord } from '@/lib/read';
import { getNutritionShoppingListWeek } from '@/lib/shopping/shoppingListClient';
import { type FamilyShoppingWeek, shoppingWeekKey } from '@/lib/shopping/shoppingWeek';
import type { ShoppingListQuery } from '@/lib/shoppingListStore/shoppingListQuery';
import { readShoppingListSnapshot } from '@/lib/shoppingListStore/shoppingListStore';
import { familySnapshotMissNeedsFullFetch } from './reloadRules';
import { isOlderList } from './canonicalList';
import { goalToBackend } from './goalToBackend';
import type { ListContext } from './listState';

export function isOfPastWeek(list: FamilyShoppingWeek): boolean {
  // A week that starts on the 9th is current through the 15th, 6 days on, and past from the 16th,
  // 7 days on. A list whose start can't be read isn't counted as past.
  const start = readLocalDay(shoppingWeekKey(list));
  return start !== null && daysBetween(start, localToday()) >= 7;
}

/**
 * None from a past week: it would pass for this week's, and what is ticked on it would be gone with the answer.
 * A family change that ended while this screen was closed has left its list under that week's own number.
 */
export async function readKeptList(query: ShoppingListQuery) {
  const kept = await readShoppingListSnapshot(query);
  if (!kept || isOfPastWeek(kept.data)) return null;
  if (query.context !== 'family') return kept;
  const requestedWeekIndex = Number(kept.data.week_index);
  const reconciled = await readShoppingListSnapshot({ ...query, requestedWeekIndex, autoWeek: false });
  // The copy under the week's own number wins only if it is of the same week and the usual one is
  // older. Otherwise the usual one stands.
  return reconciled?.weekKey === kept.weekKey && isOlderList(kept.data, reconciled.data) ? reconciled : kept;
}

function familySnapshotUnavailable(error: unknown) {
  // Status and code are compared together, so a 409 with any other code gives null and is thrown
  // on as a real failure.
  const refusal = `${readRecord(error).status} ${firstTextAt(error, 'code', 'detail.code')}`;
  if (refusal === '409 family_snapshot_not_ready') return 'not_ready';
  return refusal === '503 family_snapshot_contract_not_enabled' ? 'contract_disabled' : null;
}

/** "not_ready": the service is still preparing the family's list, and the kept one will do until then. */
export async function requestList(
  context: ListContext,
  { keptAt, isForced }: { keptAt?: number; isForced: boolean },
): Promise<FamilyShoppingWeek | null | 'not_ready'> {
  const week = { week_index: 0, auto_week: 1, planner: context.planner };
  if (!context.hasActiveFamily) {
    const { userId: user_id, weightKg: weight_kg } = context;
    return getNutritionShoppingListWeek({ ...week, user_id, weight_kg, goal: goalToBackend(context.goal) });
  }
  if (!context.isFamilyList) return getFamilyNutritionMyShoppingListWeek(week);

  const compactWeek = { ...week, response_contract: FAMILY_WEEK_SHOPPING_MOBILE_COMPACT_CONTRACT };
  try {
    return await getFamilyNutritionShoppingListWeek({ ...compactWeek, snapshot_only: 1 });
  } catch (error) {
    const miss = familySnapshotUnavailable(error);
    if (!miss) throw error;
    // A service that prepares no snapshots counts as a forced refresh, since waiting for one would
    // bring nothing.
    const needsFullFetch = familySnapshotMissNeedsFullFetch({
      hasCachedList: keptAt !== undefined,
      forceFullRefresh: isForced || miss === 'contract_disabled',
      cachedStoredAt: keptAt,
    });
    // Asked from within the catch, so a failure of this second request reaches the caller instead
    // of being read as another miss.
    return needsFullFetch ? getFamilyNutritionShoppingListWeek(compactWeek) : 'not_ready';
  }
}
