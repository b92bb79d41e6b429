/*
 * Exercises a family's week, its coming week and its group through a running test service. The
 * tests read a payload, make a change through a route or a `__control` call, and read again,
 * comparing portions, revisions, hashes or tags. Time is faked and the service is new for each
 * test, so edits and moved clocks do not carry over.
 */
import { startService, type TestService } from '@testing/startService';
import { foodById } from '../../world/foods/foods';
import { NOW, saveProfile } from '../plan.fixture';
import { outcomeOf, readList, readWeek, THIS_WEEK } from './family.fixture';

let service: TestService;
// The date is set before the service starts, so that anything read from the clock at the start
// already falls on `NOW`.
beforeEach(() => {
  jest.useFakeTimers({ now: new Date(NOW) });
  service = startService();
});

/**
 * Indexes 2 and 3 follow each other, which the route demands, and belong to the Mondays of 17 and
 * 24 March.
 */
const TARGET_WEEK = `GET /family/nutrition/target-week-plan?${new URLSearchParams({
  source_week_key: '2025-03-17',
  target_week_key: '2025-03-24',
  source_week_index: '2',
  target_week_index: '3',
})}` as const;

test.each([
  ['family', 'nuts'],
  ['family2', 'fish'],
] as const)('the portions of %s meet their energy target and hold no %s', async (who, avoided) => {
  const week = await readWeek(service, who);

  for (const { meals, totals, nutrition_targets: targets } of week.week_plan) {
    // A meal without a portion for this member adds nothing, so a lost portion shows up as a sum
    // below `totals.kcal`.
    const own = meals.flatMap(
      (meal) => meal.member_portions.find((each) => each.user_id === `usr_${who}`)?.items ?? [],
    );
    expect(own.flatMap((item) => foodById(item.food_id).contains)).not.toContain(avoided);
    // Energy is given per 100 g: 80 g of a food with 250 kcal adds 200 kcal. The sum may differ
    // from the total by less than 0.05.
    expect(own.reduce((sum, item) => sum + (item.per100.kcal * item.grams) / 100, 0)).toBeCloseTo(
      totals.kcal,
      1,
    );
    // The day may miss its target by less than a tenth either way: 2100 kcal against 2000 gives
    // 0.05 and passes, 2300 gives 0.15 and fails.
    expect(Math.abs(totals.kcal / targets.daily.kcal - 1)).toBeLessThan(0.1);
  }
});

test('the snapshot is the week plan, and gets a new tag with every write', async () => {
  const query = 'scope=family&week_index=0&auto_week=1&planner=v2&view=family_viewer_compact&family_id=fam_1';
  // `headers.get` may return null, which is sent as an empty tag, the same as on the first call.
  const snapshot = (tag: string | null = '') =>
    service.call('family2', `GET /v2/plan/snapshot?${query}`, undefined, { 'If-None-Match': tag ?? '' });
  const first = await snapshot();
  const week = await service.call(
    'family2',
    `GET /family/nutrition/week-plan?${THIS_WEEK}&view=family_viewer_compact`,
  );

  expect(first.body).toEqual(week.body);
  // The same tag is sent before and after the edit: 304 shows it still held, 200 shows that the
  // write alone made it stale.
  expect((await snapshot(first.headers.get('ETag'))).status).toBe(304);
  await service.control('POST /__control/family/edit', { email: 'family' });
  expect((await snapshot(first.headers.get('ETag'))).status).toBe(200);
});

test.each([
  ['is recognised when it begins', false],
  ['is told from a menu that was edited since', true],
])('the week seen ahead of time %s', async (_name, isEdited) => {
  // Has to be read before the check-in and the clock change, while the week is still ahead.
  const ahead = (await service.call('family2', TARGET_WEEK)).body;
  await service.control('POST /__control/plan/weekly-checkin', { email: 'family2' });
  // Index 3 is the target week itself, so the edit changes the very menu that was seen ahead.
  if (isEdited) await service.control('POST /__control/family/edit', { email: 'family', week_index: 3 });
  // Two seconds past midnight on the Monday the target week begins, so a plain read now returns
  // that week.
  service.world.clock.set('2025-03-24T00:00:02+01:00');

  const begun = await readWeek(service, 'family2');

  expect(begun.week_key).toBe(ahead.week_key);
  // One line serves both cases: without an edit the hashes must be equal, with one they must
  // differ.
  expect(begun.family_week_revision.content_hash === ahead.family_week_revision.content_hash).toBe(!isEdited);
});

test("the coming week follows the viewer's own strategy, also where their weeks begin on another day", async () => {
  await service.control('POST /__control/plan/day', { email: 'family2', week_index: 1, day_index: 5 });
  const before = await service.call('family2', TARGET_WEEK);
  const held = { 'If-None-Match': before.headers.get('ETag') ?? '' };
  // Shows that the tag holds while nothing changes, so the full answer after the check-in is due
  // to the check-in.
  expect((await service.call('family2', TARGET_WEEK, undefined, held)).status).toBe(304);

  await service.control('POST /__control/plan/weekly-checkin', { email: 'family2' });

  expect(before.body.viewer_strategy_display_mode).toBe('conservative');
  // The old tag is sent again and now brings a body. The segments cover the week without a gap:
  // four adaptive days from 24 to 27 March, then three conservative ones from 28 to 30 March.
  expect((await service.call('family2', TARGET_WEEK, undefined, held)).body).toMatchObject({
    viewer_strategy_display_mode: 'mixed',
    viewer_strategy_segments: [
      { start_ymd: '2025-03-24', end_ymd: '2025-03-27', display_mode: 'adaptive' },
      { start_ymd: '2025-03-28', end_ymd: '2025-03-30', display_mode: 'conservative' },
    ],
  });
});

test("a new member or profile changes that member's portions and the revision, and keeps the menu", async () => {
  await service.control('POST /__control/family/edit', { email: 'family' });
  const before = await readWeek(service);
  // Picks a member by position in `member_portions` and keeps just the grams, so a changed amount
  // is noticed. A position nobody holds yet gives undefined.
  const portionsOf = (week: typeof before, at: number) =>
    week.week_plan.map((day) =>
      day.meals.map((meal) => meal.member_portions[at]?.items.map(({ grams }) => grams)),
    );

  await service.call('solo', 'POST /family/join', { invite_code: 'fam-7k2m9q' });
  const joined = await readWeek(service);
  await saveProfile(service, 'solo', { goal: { goal: 'Набор массы' } });
  const changed = await readWeek(service);

  expect(joined.active_member_user_ids).toEqual(['usr_family', 'usr_family2', 'usr_solo']);
  // Compares the state before the join with the one after the profile change, so neither write may
  // touch the menu's revision.
  expect(changed.family_week_revision).toEqual(before.family_week_revision);
  expect(portionsOf(changed, 0)).toEqual(portionsOf(before, 0));
  // Position 2 is the new member, and the comparison starts from `joined`, because before that
  // there was no such portion.
  expect(portionsOf(changed, 2)).not.toEqual(portionsOf(joined, 2));
  const base = before.family_plan_revision;
  // Each of the two writes must raise the plan revision by exactly one.
  expect([joined, changed].map((week) => week.family_plan_revision)).toEqual([base + 1, base + 2]);
});

test('the calls of the group bear being repeated, and a family ends with its head', async () => {
  async function twice(who: string, line: `POST /${string}`, body?: object) {
    // The awaits in the list run one after the other, so the second call meets the state the first
    // one left.
    const [first, second] = [await service.call(who, line, body), await service.call(who, line, body)];
    expect([first.status, second.body]).toEqual([200, first.body]);
    return first.body.family;
  }
  const preview = async (invite_code: string) =>
    outcomeOf(await service.call('trainer', 'POST /family/invite/preview', { invite_code }));

  const { invite_code } = (await twice('solo', 'POST /family/groups', { title: 'Дача' })).group;
  const joined = await twice('ward', 'POST /family/join', { invite_code });
  expect(joined.group).toMatchObject({ active_members_count: 2 });
  // The invite code is part of the owner's view; a member who joined must not receive it.
  expect(joined.group).not.toHaveProperty('invite_code');
  expect((await readList(service, 'ward')).family_id).toBe(joined.id);
  // `family2` belongs to another family, and a valid code does not move them out of it.
  expect(outcomeOf(await service.call('family2', 'POST /family/join', { invite_code }))).toBe(
    '409 already_in_family',
  );

  // The head comes first in the list, so position 1 is `ward`. The repeat finds no such membership
  // and still answers the same.
  await twice('solo', `POST /family/members/${joined.members[1].id}/remove`);
  expect(await readList(service, 'ward')).toMatchObject({ detail: { code: 'family_not_found' } });

  const renewed = (await service.call('solo', 'POST /family/invite/regenerate')).body.family.group
    .invite_code;
  expect([await preview(invite_code), await preview(renewed)]).toEqual([
    '404 family_invite_not_found',
    '200',
  ]);
  // The head leaves last, since the renewed code has to work up to this point for its 404 to mean
  // that the family is gone.
  await twice('solo', 'POST /family/leave');
  expect(await preview(renewed)).toBe('404 family_invite_not_found');
});
