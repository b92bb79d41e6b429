import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { applyDayFamilyEffectivePlan } from './applyDayFamilyEffectivePlan';

const WEEK = 'GET /family/nutrition/week-plan';
const OWN_MEAL = { title: 'Завтрак', kcal: 400, note: 'Своё', items: [{ food_id: 'own' }] };
const PLAN = {
  week_index: 1,
  week_start_ymd: '2025-03-03',
  plan_id: 'plan',
  week_plan: [
    { ymd: '2025-03-04', workout: 'вторник', meals: [OWN_MEAL] },
    { ymd: '2025-03-03T00:00', workout: 'понедельник', meals: [OWN_MEAL] },
    { day: '2025-03-09', workout: 'воскресенье', meals: [OWN_MEAL] },
  ],
};
const portions = (...items: object[]) => [
  { user_id: 'usr_family2', items: [{ food_id: 'theirs' }] },
  { user_id: 'usr_family', items },
];

let service: TestService;
beforeEach(async () => {
  service = startService();
  await signIn(service, 'family');
});

test('each day of the family finds its own day, and each meal the portion of the viewer', async () => {
  const shared = [{ food_id: 'shared' }];
  const answer = {
    week_plan: [
      {
        ymd: '2025-03-03',
        meals: [
          { title: 'Каша', items: shared, member_portions: portions({ food_id: 'mine' }) },
          { title: 'Обед', items: shared, member_portions: [] },
        ],
      },
      { ymd: '2025-03-04', meals: [] },
      { day_index: 6, meals: [{ items: shared }] },
    ],
  };
  service.tamper(WEEK, () => answer);

  const plan = await applyDayFamilyEffectivePlan('usr_family', PLAN);
  expect(plan).toMatchObject({ plan_id: 'plan', week_index: 1 });
  const mine = [{ food_id: 'mine' }];
  expect(plan.week_plan).toEqual([
    expect.objectContaining({
      workout: 'понедельник',
      day_index: 0,
      meals: [
        expect.objectContaining({ title: 'Каша', kcal: 400, note: 'Своё', items: mine, items_full: mine }),
        { title: 'Обед', member_portions: [], items: shared, items_full: shared },
      ],
    }),
    expect.objectContaining({ workout: 'вторник', meals: [] }),
    expect.objectContaining({ workout: 'воскресенье', ymd: '2025-03-09', day_index: 6 }),
  ]);
  expect(service.requests(WEEK)[0]?.query).toMatchObject({ week_index: '1', auto_week: '1' });
});

test.each([
  ['has no family', () => service.tamper('GET /family/me', () => ({ has_family: false })), 0],
  ['is refused the week', () => service.fault(WEEK, { status: 409 }), 1],
  ['gets an empty week', () => service.tamper(WEEK, () => ({ week_plan: [] })), 1],
])('a member who %s keeps the very plan', async (_case, prepare, weekReads) => {
  prepare();
  expect(await applyDayFamilyEffectivePlan('usr_family', PLAN)).toBe(PLAN);
  expect(service.requests(WEEK)).toHaveLength(weekReads);
});
