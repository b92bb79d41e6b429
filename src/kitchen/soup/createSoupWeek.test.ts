/*
 * Runs the weekly soup flow against a local service: each case signs in, opens the kitchen,
 * chooses the chicken soup and checks the store, the alerts or the stored plan. Faults and
 * intercepted answers on the apply request make saving and applying come apart, which is where the
 * store has to decide whether the week was really rebuilt. The last table checks on its own how a
 * stored profile turns into the training fields of that request.
 */
import { alerts } from '@/platform/alerts';
import { readPlan, saveProfile } from '@service/routes/plan.fixture';
import { mealsToEat } from '@service/world/family/familyWeeks';
import { foodById } from '@service/world/foods/foods';
import type { LocalDay } from '@/lib/localDay';
import { openKitchen, signedIn, WEEK } from '../kitchen.fixture';
import type { SoupWeek } from './createSoupWeek';
import { trainingFields } from './trainingFields';

const APPLY = 'POST /nutrition/soup-mode/week/apply';
const SOUP = 'Куриный суп с рисом';
const LOCKED = { soupApplication: { actual_week_plan_changed: true } };

function choose(week: SoupWeek) {
  // The request sets the soup and opens the question, and the confirmation takes the soup from the
  // store, so this order matters.
  week.requestSoupForWeek('chicken_rice_soup');
  return week.confirmSoupForWeek();
}

test('a soup that was saved but not applied is confirmed again, and changes the meals alone', async () => {
  const service = await signedIn();
  const before = await readPlan(service);
  const { soupWeek } = await openKitchen(WEEK);
  expect(soupWeek.get().selectedSoupId).toBe('borscht_classic');
  // From the usual 2 portions to 3, the number expected after reopening.
  soupWeek.stepPortions(1);
  // Only the apply request fails, so the setting is already saved when the error arrives; hence an
  // enabled setting beside a null application below.
  service.fault(APPLY, { status: 500, body: { detail: { code: 'planner_down' } } });
  await choose(soupWeek);
  expect(soupWeek.get()).toMatchObject({
    soupSetting: { enabled: true },
    soupApplication: null,
    soupMessage: { text: 'soup apply 500: planner_down' },
  });

  await choose(soupWeek);
  // A newly opened kitchen proves that the lock and the choice come from the service and not from
  // the first store's memory.
  const reopened = (await openKitchen(WEEK)).soupWeek;
  expect(reopened.get()).toMatchObject({ ...LOCKED, selectedSoupId: 'chicken_rice_soup', mealsPerWeek: 3 });

  const after = await readPlan(service);
  const hasSoup = after.week_plan.map(({ meals }) =>
    meals.some(({ items }) => items.some(({ name }) => name === SOUP)),
  );
  // Three portions were asked for, so three days carry the soup.
  expect(hasSoup).toEqual([false, false, true, true, true, false, false]);
  after.week_plan.forEach((day, index) => {
    const was = before.week_plan[index]!;
    expect(day.workout).toEqual(was.workout);
    // A day may drift by less than 6 % either way: one of 2000 kcal has to stay within 120 kcal of
    // that.
    expect(Math.abs(day.totals.kcal / was.totals.kcal - 1)).toBeLessThan(0.06);
  });
});

test('in a family the soup lands on the plate of the one who chose it', async () => {
  const service = await signedIn('family2');
  await choose((await openKitchen(WEEK)).soupWeek);
  const eaten = (who: string) =>
    mealsToEat(service.member(who), '2025-03-19' as LocalDay).flatMap(({ items }) =>
      items.map(({ foodId }) => foodById(foodId).name),
    );
  expect(eaten('family2')).toContain(SOUP);
  expect(eaten('family')).not.toContain(SOUP);
});

test('a lost answer is no failure when the week was rebuilt', async () => {
  const service = await signedIn();
  const { soupWeek } = await openKitchen(WEEK);
  service.fault(APPLY, { lose: 'answer' });
  // The apply call rejects here, and the store finds the application by reading the week again.
  await choose(soupWeek);
  expect(soupWeek.get()).toMatchObject({ ...LOCKED, soupMessage: { kind: 'success' } });
  expect(alerts.current()).toBeNull();
});

test('an answer without an application is no success', async () => {
  const service = await signedIn();
  const { soupWeek } = await openKitchen(WEEK);
  service.intercept(APPLY, () => Response.json({ application: null }));
  await choose(soupWeek);
  // A null application doesn't lock the week, so a well-formed answer still ends in the error
  // branch with its fallback text.
  expect(soupWeek.get().soupApplication).toBeNull();
  expect(alerts.current()?.message).toBe('Не удалось включить суп в неделю.');
});

test('a vegetarian gets no chicken soup', async () => {
  const service = await signedIn();
  await saveProfile(service, 'solo', { dietary: { vegetarian: true } });
  const { soupWeek } = await openKitchen(WEEK);
  await choose(soupWeek);
  expect(soupWeek.get()).toMatchObject({ soupApplication: null, soupMessage: { kind: 'error' } });
});

test.each([[{}], [{ ...WEEK, user_id: 'usr_ward' }]])('opened with %j, nothing is written', async (route) => {
  const service = await signedIn();
  await choose((await openKitchen(route)).soupWeek);
  expect(alerts.current()?.title).toBe('Суп на неделю');
  // The refusal has to come before the save, not just before the apply, so both kinds of request
  // are checked.
  expect([...service.requests('PUT /'), ...service.requests(APPLY)]).toEqual([]);
});

// The rows cover the defaults of an empty goal, a rest marker that forces 0 days, 10 days cut to 7
// with the address's goal in use, and a Russian experience label.
test.each([
  [{}, '', { days_per_week: 4, equipment: 'home_basic', experience: 'beginner', goal: 'maintain' }],
  [{ equipment: 'day_off', goal: 'Похудение' }, '', { days_per_week: 0, equipment: 'none', goal: 'cut' }],
  [
    { equipment: 'gym_basic', days_per_week: 10 },
    'gain',
    { days_per_week: 7, equipment: 'gym', goal: 'gain' },
  ],
  [{ experience: 'Опытный (5+ лет)', goal: 'fat_loss' }, '', { experience: 'advanced', goal: 'maintain' }],
])('the goal %j with "%s" in the address is sent as %j', (goal, routeGoal, fields) => {
  expect(trainingFields({ version: 2, goal }, routeGoal)).toMatchObject(fields);
});
