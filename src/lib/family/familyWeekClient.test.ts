/*
 * Checks the two reads of a family's week against a test service, on a day in the week of
 * 2026-03-09. The current week is judged by its answer and the query it sends, the target week by
 * its status, its tag and the error it ends in. Each test gets a new service, so requests recorded
 * for one don't show up in another.
 */
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { getFamilyNutritionTargetWeekPlan, getFamilyNutritionWeekPlan } from './familyWeekClient';

const TARGET_WEEK = 'GET /family/nutrition/target-week-plan';
const NEXT_WEEK = {
  source_week_key: '2026-03-09',
  target_week_key: '2026-03-16',
  source_week_index: 2,
  target_week_index: 3,
};
let service: TestService;

beforeEach(async () => {
  jest.useFakeTimers({ now: new Date('2026-03-11T08:00:00Z') });
  service = startService();
  await signIn(service, 'family');
});

// The view is trimmed and put in lower case before its contract is looked up; without a view
// neither field is sent.
test.each([
  [undefined, {}],
  [' Family_Viewer_Compact ', { view: 'family_viewer_compact', snapshot_contract: 'family_week_compact_v2' }],
  ['family_compact', { view: 'family_compact', snapshot_contract: 'family_week_compact_v1' }],
])("today's week in the view %p is asked for with %j", async (view, asked) => {
  expect(await getFamilyNutritionWeekPlan({ view })).toMatchObject({
    family_id: 'fam_1',
    week_key: '2026-03-09',
  });
  expect(service.requests('GET /family')[0]?.query).toEqual({
    week_index: '0',
    auto_week: '1',
    planner: 'v2',
    debug: '0',
    ...asked,
  });
});

test('next week comes with a tag, and with that tag it is only confirmed', async () => {
  const first = await getFamilyNutritionTargetWeekPlan(NEXT_WEEK);
  expect(first).toMatchObject({ status: 200, etag: expect.any(String), payload: { week_key: '2026-03-16' } });
  const again = await getFamilyNutritionTargetWeekPlan(NEXT_WEEK, { ifNoneMatch: first.etag });
  expect(again).toEqual({ status: 304, etag: first.etag, payload: null });
});

test('a tag with a line break is not sent', async () => {
  // The break sits inside the tag, so trimming leaves it in.
  await getFamilyNutritionTargetWeekPlan(NEXT_WEEK, { ifNoneMatch: '"a"\r\nX-Other: 1' });
  expect(service.requests(TARGET_WEEK)[0]?.headers).not.toHaveProperty('if-none-match');
});

// The body `7` and an empty list are valid JSON but no record, and a 202 is a success other than
// 200; a 409 keeps the service's own code.
test.each([
  [200, '7', 'family_future_snapshot_invalid_response'],
  [200, [], 'family_future_snapshot_invalid_response'],
  [202, { ok: true }, 'family_future_snapshot_invalid_response'],
  [409, { detail: { code: 'week_not_ready' } }, 'week_not_ready'],
])('a %i with %j is no next week', async (status, body, code) => {
  service.fault(TARGET_WEEK, { status, body });
  await expect(getFamilyNutritionTargetWeekPlan(NEXT_WEEK)).rejects.toMatchObject({ status, code });
});
