/*
 * Gives the family tests their fixed week, list paths and readers; the readers call as `family`
 * unless told otherwise.
 */
import type { TestService } from '@testing/startService';
import type { FamilyWeekPayload } from '../../world/family/familyWeekPayload';
import type { FamilyList } from '../../world/shopping/shoppingLists';

/** The week that holds `NOW` of the plan's fixture. */
export const WEEK = { week_key: '2025-03-17', week_index: 2 };
export const THIS_WEEK = 'week_index=0&auto_week=1&planner=v2&debug=0';

export const FAMILY_LIST = '/family/nutrition/shopping-list/week';
export const OWN_LIST = '/family/nutrition/my-shopping-list/week';

/**
 * Returns the body without looking at the status, so a refusal arrives typed as a list. Tests use
 * this to read `detail.code` from it.
 */
export async function readList(
  service: TestService,
  who = 'family',
  path: `/${string}` = FAMILY_LIST,
): Promise<FamilyList> {
  return (await service.call(who, `GET ${path}?${THIS_WEEK}`)).body;
}

export async function readWeek(service: TestService, who = 'family'): Promise<FamilyWeekPayload> {
  return (await service.call(who, `GET /family/nutrition/week-plan?${THIS_WEEK}`)).body;
}

/**
 * Throws with the key in the message, so a missing row fails at the lookup and not later on an
 * undefined value.
 */
export function rowOf<Row extends { item_key: string }>(list: { items: Row[] }, key: string): Row {
  const row = list.items.find((each) => each.item_key === key);
  if (!row) throw new Error(`No row "${key}" in the list`);
  return row;
}

/** The status, with the code of a refusal: "409 stale_base_revision". */
export const outcomeOf = ({ status, body }: { status: number; body?: { detail?: { code?: string } } }) =>
  [status, body?.detail?.code].filter(Boolean).join(' ');
