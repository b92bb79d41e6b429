/*
 * Covers the passage from a week seen early to the same week as the current one. The first table
 * tests what futureFamilyRolloverDecision does with a held week as the day, the identity and the
 * current week index change. The other tests ask prepareFutureFamilyCurrentWeekAck whether the
 * current week's answer confirms the preview, through one success and a list of refusals.
 */
import { fenceOf } from '@/lib/family/familyDependencyFence.fixture';
import type { JsonRecord } from '@/lib/read';
import {
  annaOn,
  daysFrom,
  identityOf,
  MENU_REVISION,
  MONDAY,
  SUNDAY_BEFORE,
  weekOf,
} from './futureWeek.fixture';
import {
  type AckQuestion,
  futureFamilyRolloverDecision,
  prepareFutureFamilyCurrentWeekAck,
} from './weekBoundary';

// The held week runs from 2025-03-10 to 2025-03-16 and has index 5. Once it has begun the day
// decides: it is promoted with the current index at 4 or at 5, and expires on 2025-03-17. Before
// that the current index must be exactly one lower, so 5 means caught up, and 3 or none means not
// next. A changed family discards the week even on a day that would promote it.
test.each([
  [{}, 'keep_future', 'target_is_still_future'],
  [{ todayYmd: MONDAY }, 'promote_pending_current', 'target_week_active'],
  [{ todayYmd: '2025-03-16', currentWeekIndex: 5 }, 'promote_pending_current', 'target_week_active'],
  [{ todayYmd: '2025-03-17' }, 'discard_future', 'target_week_expired'],
  [{ todayYmd: MONDAY, activeFamilyId: 'other' }, 'discard_future', 'active_identity_changed'],
  [{ todayYmd: '' }, 'discard_future', 'today_ymd_invalid'],
  [{ currentWeekIndex: 5 }, 'discard_future', 'current_week_caught_up'],
  [{ currentWeekIndex: 3 }, 'discard_future', 'target_is_not_next_week'],
  [{ currentWeekIndex: undefined }, 'discard_future', 'target_is_not_next_week'],
])('with %j a held week meets %s', (change, action, reason) => {
  // `change` is spread last, so an explicit undefined really removes the index.
  const question = { ...annaOn(SUNDAY_BEFORE), identity: identityOf(), currentWeekIndex: 4, ...change };
  expect(futureFamilyRolloverDecision(question)).toEqual({ action, reason });
});

/**
 * By default the preview and the current answer are built alike and the day is the week's first;
 * each case changes one side.
 */
const acknowledge = (current: JsonRecord, question: Partial<AckQuestion> = {}) =>
  prepareFutureFamilyCurrentWeekAck({
    ...annaOn(MONDAY),
    identity: identityOf(),
    futureFence: fenceOf(5),
    futurePayload: weekOf(),
    currentResponse: weekOf(current),
    ...question,
  });

// Here the current answer has flat fields and the preview a nested record with another name for
// the id.
test('the current week confirms the preview in whichever form the two name their menu', () => {
  const { revision_id, content_hash } = MENU_REVISION;
  // The null takes away the nested form, leaving the flat fields as the source. The hash is in
  // capitals while the result is expected as in MENU_REVISION, so letter case must not count.
  const current = {
    family_week_revision: null,
    family_week_revision_id: revision_id,
    family_week_content_hash: content_hash.toUpperCase(),
    family_dependency_fence: fenceOf(5, 2),
  };
  const futurePayload = { family_base_transition: { family_plan_revision_id: revision_id, content_hash } };

  // The returned fence is the current answer's, not the older one held with the preview.
  expect(acknowledge(current, { futurePayload })).toEqual({
    acknowledged: true,
    fence: fenceOf(5, 2),
    revisionId: revision_id,
    contentHash: content_hash,
  });
});

// A hash of 'abc' counts as missing, while 64 well-formed characters that differ count as a
// mismatch. The days are spoiled through `viewer_week_plan`, so that list is checked in the
// current answer. fenceOf(4, 9) is stale against fenceOf(5): a higher second number does not make
// up for a lower first one.
test.each<[string, JsonRecord, Partial<AckQuestion>]>([
  ['active_identity_changed', {}, { activeUserId: 'boris' }],
  ['active_member_set_changed', {}, { activeMemberUserIds: ['anna', 'vera'] }],
  ['target_week_not_active', {}, { todayYmd: SUNDAY_BEFORE }],
  ['current_response_not_object', {}, { currentResponse: null }],
  ['current_family_mismatch', { family_id: 'other' }, {}],
  ['current_viewer_mismatch', { viewer_user_id: 'boris' }, {}],
  ['current_member_set_mismatch', { members: [] }, {}],
  ['current_week_start_mismatch', { week_start_ymd: '2025-03-03' }, {}],
  ['current_week_rows_invalid', { viewer_week_plan: daysFrom(SUNDAY_BEFORE) }, {}],
  ['future_revision_identity_missing', {}, { futurePayload: {} }],
  ['current_revision_identity_missing', { family_week_content_hash: 'abc' }, {}],
  ['current_revision_identity_mismatch', { family_week_revision_id: 'menu_2' }, {}],
  ['current_revision_identity_mismatch', { family_week_content_hash: 'cd'.repeat(32) }, {}],
  ['current_dependency_fence_invalid', { family_dependency_fence: {} }, {}],
  ['current_dependency_fence_stale', { family_dependency_fence: fenceOf(4, 9) }, {}],
])('the preview is not confirmed: %s', (reason, current, question) => {
  expect(acknowledge(current, question)).toEqual({ acknowledged: false, reason });
});
