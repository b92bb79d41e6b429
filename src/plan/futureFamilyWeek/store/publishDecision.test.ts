/*
 * Pins down which answers prepareFutureFamilyWeekPublish refuses, with which reason, and what an
 * accepted week looks like. Cases start from one sound question and answer, built by `decide`, and
 * spoil them in a single respect or two. The first table changes mostly the question, the second
 * the answer's fields, the third its strategy segments. The last test follows an accepted week
 * through to its rows.
 */
import { fenceOf } from '@/lib/family/familyDependencyFence.fixture';
import type { JsonRecord } from '@/lib/read';
import { daysFrom, identityOf, MONDAY, segmentOf, SUNDAY_BEFORE, weekOf } from './futureWeek.fixture';
import { type FutureWeekAnswer, prepareFutureFamilyWeekPublish } from './publishDecision';

/**
 * `fields` go into the answer, `question` replaces whole inputs and is spread last, so it can even
 * replace the response.
 */
const decide = (fields: JsonRecord, question: Partial<FutureWeekAnswer> = {}) =>
  prepareFutureFamilyWeekPublish({
    requestedIdentity: identityOf(),
    activeIdentity: identityOf(),
    response: weekOf(fields),
    minimumFence: fenceOf(5),
    todayYmd: SUNDAY_BEFORE,
    ...question,
  });

/**
 * Given as both requested and active identity, so the two agree and the refusal has to come from
 * the revision in the answer.
 */
const pinned = identityOf({ expectedViewerStrategyRevision: 'strategy_2' });
/**
 * Days are counted from 0: index 3 is 2025-03-13.
 */
const withDay = (index: number, fields: JsonRecord) =>
  daysFrom(MONDAY).map((day, at) => (at === index ? { ...day, ...fields } : day));

// MONDAY is the target week's first day and already too late. An empty record as previous fence is
// invalid, not absent, so the minimum does not stand in for it. With fenceOf(4, 1) the answer is
// stale although 4 is below the usual 5: the second number counts on its own.
test.each<[string, Partial<FutureWeekAnswer>]>([
  ['active_request_missing', { activeIdentity: null }],
  ['active_request_changed', { activeIdentity: identityOf({ requestToken: 'second' }) }],
  ['today_ymd_invalid', { todayYmd: '' }],
  ['target_week_started', { todayYmd: MONDAY }],
  ['response_not_object', { response: [] }],
  ['response_dependency_fence_invalid', { previousAcceptedFence: {} }],
  ['response_dependency_fence_stale', { minimumFence: fenceOf(4, 1) }],
  ['response_dependency_fence_stale', { previousAcceptedFence: fenceOf(6) }],
  ['response_viewer_strategy_revision_mismatch', { requestedIdentity: pinned, activeIdentity: pinned }],
])('a sound week is refused with %s when it is not what is wanted now', (reason, question) => {
  expect(decide({}, question)).toEqual({ accepted: false, reason });
});

// The first case spoils family and viewer together and expects the family's reason, which fixes
// the order of the checks. The text 'true' does not pass for the boolean, and a blank revision
// counts as missing. Of the spoiled days, one repeats Monday's date and the other has the right
// date with the wrong index. In the last case one pending segment makes the computed state
// 'mixed', which the answer does not say.
test.each<[string, JsonRecord]>([
  ['response_family_mismatch', { family_id: 'other', viewer_user_id: 'boris' }],
  ['response_viewer_mismatch', { viewer_user_id: 'boris' }],
  ['response_viewer_mismatch', { family_mutation_context: { viewer_user_id: 'boris' } }],
  ['response_member_set_mismatch', { members: [{ user_id: 'anna' }, { id: 'boris' }, { id: 'vera' }] }],
  ['response_projection_scope_invalid', { response_compact: 'true' }],
  ['response_projection_scope_invalid', { response_week_plan_scope: 'family' }],
  ['response_target_week_mismatch', { week_index: 4 }],
  ['response_target_start_mismatch', { week_start_ymd: SUNDAY_BEFORE }],
  ['response_dependency_fence_invalid', { family_dependency_fence: { family_plan_revision: 9 } }],
  ['response_week_rows_invalid', { week_plan: daysFrom(MONDAY).slice(0, 6) }],
  ['response_week_rows_invalid', { week_plan: withDay(3, { ymd: MONDAY }) }],
  ['response_week_rows_invalid', { week_plan: withDay(3, { day_index: 4 }) }],
  ['response_viewer_strategy_revision_missing', { viewer_strategy_revision: ' ' }],
  ['response_viewer_strategy_aggregate_mismatch', { viewer_strategy_display_mode: 'adaptive' }],
  [
    'response_viewer_strategy_aggregate_mismatch',
    { viewer_strategy_segments: [segmentOf(0, 2), segmentOf(3, 6, { state: 'pending' })] },
  ],
])('an answer is refused with %s for %j', (reason, fields) => {
  expect(decide(fields)).toEqual({ accepted: false, reason });
});

// The gap leaves out day 3 and the overlap holds it twice; `segmentOf(0, 7)` spans eight days. In
// the unreadable case the first segment alone would cover the week, so the refusal shows that a
// bad entry is not skipped. 'mixed' is a value for the whole week only, not for a segment.
test.each([
  ['are missing', []],
  ['leave a gap', [segmentOf(0, 2), segmentOf(4, 6)]],
  ['overlap', [segmentOf(0, 3), segmentOf(3, 6)]],
  ['begin late', [segmentOf(1, 6)]],
  ['run into the week after', [segmentOf(0, 7)]],
  ['include an unreadable one', [segmentOf(0, 6), segmentOf(0, 6, { state: 'mixed' })]],
  [
    'give one revision two modes',
    [segmentOf(0, 2), segmentOf(3, 6, { viewer_plan_revision_id: 'plan_from_0', strategy_mode: 'other' })],
  ],
])('a week whose strategy segments %s is refused', (_, viewer_strategy_segments) => {
  expect(decide({ viewer_strategy_segments })).toMatchObject({
    reason: 'response_viewer_strategy_segments_invalid',
  });
});

test('an accepted week is read-only, keeps no log or offer at any depth, and tells each day its strategy', () => {
  // Handed over with the later one first, so the week is accepted only because the segments are
  // sorted before coverage is checked.
  const [early, late] = [segmentOf(0, 2), segmentOf(3, 6, { display_mode: 'adaptive' })];
  const decision = decide({
    plan_id: 'kept',
    viewer_week_plan: [],
    remaining_day_plan_shadow: { days: [] },
    week_plan: withDay(3, { meals: [{ title: 'Обед', recipe_patch_contract: {} }], nutrition_log: {} }),
    viewer_strategy_segments: [late, early],
    viewer_strategy_display_mode: 'mixed',
  });
  // Narrows the decision to the accepted form for the lines below, and names the reason if the
  // week was refused.
  if (!decision.accepted) throw new Error(decision.reason);

  // The request named no revision; the accepted identity carries the one from the answer.
  expect(decision.identity.expectedViewerStrategyRevision).toBe('strategy_1');
  expect(decision.payload).toMatchObject({ plan_id: 'kept', readonly: true, week_plan: decision.rows });
  // Searching the JSON text reaches every depth, including the contract inside a meal.
  expect(JSON.stringify(decision.payload)).not.toMatch(/viewer_week_plan|shadow|contract|nutrition_log/);
  // Day 2 is the last day of the early segment, so this also shows that the end day belongs to it.
  expect(decision.rows[2]?.viewer_strategy_segment).toEqual(early);
  // Compares the whole row, so a leftover `nutrition_log` would fail here.
  expect(decision.rows[3]).toEqual({
    ymd: '2025-03-13',
    day_index: 3,
    week_index: 5,
    week_start_ymd: MONDAY,
    meals: [{ title: 'Обед' }],
    viewer_strategy_segment: late,
    scheduled_next_week: true,
    future_family_week: true,
    readonly: true,
  });
});
