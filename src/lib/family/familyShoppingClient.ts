import { text, textOrNull, type Unchecked } from '../api/fields';
import type { Sender } from '../api/memberRequest';
import {
  type ItemPurchase,
  itemPurchaseBody,
  type ItemsPurchase,
  itemsPurchaseBody,
} from '../shopping/purchase';
import type { FamilyShoppingWeek } from '../shopping/shoppingWeek';
import { decodeFamilyWeekShoppingMobileCompact } from './compactShoppingWeek';
import { type FamilyAnswer, type FamilyCallOptions, familyRequest } from './familyRequest';
import { type FamilyWeekParams, weekQuery } from './weekQuery';

export { FAMILY_WEEK_SHOPPING_MOBILE_COMPACT_CONTRACT } from './compactShoppingWeek';

interface FamilyShoppingWeekParams extends FamilyWeekParams {
  response_contract?: string | null;
  /** 1: only the list that the service has ready, else a refusal with "family_snapshot_not_ready". */
  snapshot_only?: number | string;
  /** With `snapshot_only`: this very week, even when it is over. */
  reconciliation_week_key?: string | null;
  min_family_plan_revision?: number | null;
}

/** The service refuses the mark when the member has moved to another family meanwhile. */
type ForFamily<Purchase> = Purchase & { expected_family_id?: string | null };

const WEEK_PATH = '/family/nutrition/shopping-list/week';
const SNAPSHOT_DEADLINE = { timeout_ms: 10_000, timeout_code: 'family_snapshot_reconciliation_timeout' };

/** A compact answer comes back decoded, with its rows in `groups` only. */
export async function getFamilyNutritionShoppingListWeek(
  params: FamilyShoppingWeekParams = {},
  options?: FamilyCallOptions,
): Promise<FamilyShoppingWeek | null> {
  const isSnapshotOnly = Number(params.snapshot_only) === 1;
  const minRevision = Number(params.min_family_plan_revision ?? NaN);
  const query = {
    ...weekQuery(params),
    response_contract: text(params.response_contract) || undefined,
    ...(isSnapshotOnly && {
      snapshot_only: 1,
      reconciliation_week_key: text(params.reconciliation_week_key) || undefined,
    }),
    min_family_plan_revision: Number.isInteger(minRevision) ? Math.max(0, minRevision) : undefined,
  };
  const deadline = isSnapshotOnly ? SNAPSHOT_DEADLINE : undefined;
  return decodeFamilyWeekShoppingMobileCompact(
    await familyRequest(WEEK_PATH, { query, deadline, ...options }),
  );
}

/** The member's own portions. Its rows are marked through the personal list's calls. */
export function getFamilyNutritionMyShoppingListWeek(
  params: FamilyWeekParams = {},
): Promise<FamilyShoppingWeek | null> {
  return familyRequest('/family/nutrition/my-shopping-list/week', { query: weekQuery(params) });
}

export function setFamilyNutritionShoppingListItemPurchased(
  purchase: Unchecked<ForFamily<ItemPurchase>>,
  sender?: Sender,
): Promise<FamilyAnswer> {
  const body = { expected_family_id: textOrNull(purchase.expected_family_id), ...itemPurchaseBody(purchase) };
  return familyRequest(`${WEEK_PATH}/item`, { method: 'PUT', body, ...sender });
}

export function setFamilyNutritionShoppingListItemsPurchased(
  purchase: ForFamily<ItemsPurchase>,
): Promise<FamilyAnswer> {
  const body = {
    expected_family_id: textOrNull(purchase.expected_family_id),
    ...itemsPurchaseBody(purchase),
  };
  return familyRequest(`${WEEK_PATH}/items`, { method: 'PUT', body });
}
