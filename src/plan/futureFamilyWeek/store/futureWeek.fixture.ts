/*
 * Builds matching test data for one family week: identities, viewer moments, strategy segments and
 * whole service answers. The builders share one Monday and the same people, so an answer from
 * `weekOf` fits the identity from `identityOf` unless a test overrides a field. Overrides are
 * spread last and replace whole top-level values; nested objects are not merged.
 */
import { fenceOf } from '@/lib/family/familyDependencyFence.fixture';
import { addDays, type LocalDay } from '@/lib/localDay';
import type { JsonRecord } from '@/lib/read';
import {
  createFutureFamilyWeekIdentity,
  type FutureFamilyWeekIdentity,
  type IdentityFields,
} from './futureWeekIdentity';

export const MONDAY = '2025-03-10' as LocalDay;
export const SUNDAY_BEFORE = addDays(MONDAY, -1);
/**
 * The hash is 64 characters long, 'ab' 32 times over.
 */
export const MENU_REVISION = { revision_id: 'menu_1', content_hash: 'ab'.repeat(32) };

/** Anna's view of week 5, which begins on `MONDAY`, in a family with Boris. */
export const identityOf = (fields: Partial<IdentityFields> = {}) =>
  createFutureFamilyWeekIdentity({
    userId: 'anna',
    familyId: 'fam',
    activeMemberUserIds: ['anna', 'boris'],
    sourceWeekIndex: 4,
    targetWeekIndex: 5,
    targetWeekStartYmd: MONDAY,
    requestToken: 'first',
    ...fields,
  });

/**
 * The members stand in the opposite order from `identityOf`. Member keys are built from sorted
 * ids, so both still mean the same set.
 */
export const annaOn = (todayYmd: string) => ({
  activeUserId: 'anna',
  activeFamilyId: 'fam',
  activeMemberUserIds: ['boris', 'anna'],
  todayYmd,
});

/** Days count from 0. */
export const segmentOf = (first: number, last: number, fields: JsonRecord = {}, weekStart = MONDAY) => ({
  start_ymd: addDays(weekStart, first),
  end_ymd: addDays(weekStart, last),
  viewer_plan_revision_id: `plan_from_${first}`,
  strategy_mode: 'conservative_continuation',
  state: 'continuation',
  display_mode: 'conservative',
  ...fields,
});

/**
 * Seven days, with `day_index` 0 for the given start and 6 for the last day.
 */
export const daysFrom = (weekStart: LocalDay): JsonRecord[] =>
  Array.from({ length: 7 }, (_, index) => ({ ymd: addDays(weekStart, index), day_index: index }));

/** Passes as the service's answer for that identity, and later as its current week. */
export function weekOf(
  fields: JsonRecord = {},
  identity: FutureFamilyWeekIdentity = identityOf(),
): JsonRecord {
  // Family, viewer, members and dates are taken from the identity, so a changed identity needs no
  // matching overrides. The single segment runs from day 0 to day 6 and leaves no day of the week
  // uncovered.
  return {
    family_id: identity.familyId,
    viewer_user_id: identity.userId,
    members: identity.activeMemberUserIds.map((user_id) => ({ user_id })),
    response_view: 'family_viewer_compact',
    response_compact: true,
    response_week_plan_scope: 'viewer_personal_schedule',
    week_index: identity.targetWeekIndex,
    week_start_ymd: identity.targetWeekStartYmd,
    family_dependency_fence: fenceOf(5),
    family_week_revision: MENU_REVISION,
    week_plan: daysFrom(identity.targetWeekStartYmd),
    viewer_strategy_revision: 'strategy_1',
    viewer_strategy_segments: [segmentOf(0, 6, {}, identity.targetWeekStartYmd)],
    viewer_strategy_state: 'continuation',
    viewer_strategy_display_mode: 'conservative',
    ...fields,
  };
}
