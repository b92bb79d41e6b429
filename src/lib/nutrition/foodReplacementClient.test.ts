/*
 * Checks the ids that name a food replacement as plain text, and then the requests that carry them
 * against a test service. The service part swaps a planned food in one meal and then across the
 * week. It ends with how candidates are asked for and how a refusal is worded.
 */
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import {
  getFoodReplacementCandidates,
  makeFoodReplacementRequestId,
  makeFoodReplacementWeekRequestId,
  replaceFood,
  replaceFoodWeek,
} from './foodReplacementClient';

describe('request ids', () => {
  // Day 0 is kept, but a meal id of 0 counts as missing and becomes `meal`. 'Обед' has no letter
  // that survives the cleaning, so its part vanishes together with its colon. '150,5' is not a
  // number and gives 0.
  test.each([
    [
      { day_index: 2, meal_id: 'Обед', old_food_id: 'rice_white', new_food_id: 'Buckwheat Dry' },
      'plan:week:2:rice_white:buckwheat_dry:0',
    ],
    [
      { plan_id: 'p-17', day_index: 0, old_food_id: 'Chicken Breast (raw)', new_food_id: 'turkey.fillet' },
      'p-17:week:0:meal:chicken_breast_raw:turkey.fillet:0',
    ],
    [{ week_key: '2025-01-06', meal_id: 0, old_grams: 152.456 }, 'plan:2025-01-06:day:meal:old:new:152_46'],
    [{ old_grams: '150,5' }, 'plan:week:day:meal:old:new:0'],
  ])('%j is named %s', (parts, name) => {
    expect(makeFoodReplacementRequestId(parts)).toBe(`food_replace:${name}`);
  });

  // The weight comes as text and is still read as a number, so '82.5' ends the id as `82_5`.
  test.each([
    [{ week_index: 0, auto_week: 1, goal: 'cut', weight_kg: '82.5' }, 'plan:week:0:old:new:cut:82_5'],
    [{ auto_week: 1, old_food_id: 'oats' }, 'plan:week:1:oats:new:goal:0'],
    [{}, 'plan:week:week_index:old:new:goal:0'],
  ])('%j for a week is named %s', (parts, name) => {
    expect(makeFoodReplacementWeekRequestId(parts)).toBe(`food_replace_week:${name}`);
  });

  test('are at most 220 characters long', () => {
    // `food_replace:` takes 13 characters, so 207 of the 300 remain and every later part is cut
    // off.
    expect(makeFoodReplacementRequestId({ plan_id: 'p'.repeat(300) })).toHaveLength(220);
  });
});

describe('with the service', () => {
  const CANDIDATES = 'GET /nutrition/replacement-candidates';
  let service: TestService;

  beforeEach(async () => {
    service = startService();
    await signIn(service);
  });

  test('a planned food is replaced by a candidate, in one meal and then in the whole week', async () => {
    const { body: plan } = await service.call('solo', 'GET /plan?user_id=usr_solo&auto_week=1');
    const meal = plan.week_plan[6].meals[1];
    const { food_id, grams } = meal.items[0];
    // Two candidates are needed, since the first is already in the plan when the week is changed.
    const [first, second] = (await getFoodReplacementCandidates(food_id, grams)).items as { id: string }[];
    const week = { plan_id: 'mobile_week_plan', week_key: plan.week_key };

    const one = {
      ...week,
      day_index: 6,
      meal_id: meal.meal_id,
      old_food_id: food_id,
      new_food_id: first!.id,
    };
    // `one` has no `old_grams`, so its id ends in 0 although the request states the grams.
    const { replacement } = await replaceFood({
      ...one,
      request_id: makeFoodReplacementRequestId(one),
      old_grams: grams,
      selected_variant_id: null,
      reason: 'user_selected_replacement',
    });
    expect(replacement).toMatchObject({ new_food_id: first!.id });

    // The old food is now the first candidate, which the replacement above put into day 6, so the
    // two must run in this order.
    const all = { ...week, old_food_id: first!.id, new_food_id: second!.id, goal: 'cut', weight_kg: '82.5' };
    const { replacements } = await replaceFoodWeek({
      ...all,
      request_id: makeFoodReplacementWeekRequestId(all),
      week_index: plan.week_index,
      auto_week: 1,
      planner: 'v2',
      reason: 'user_selected_week_replacement',
    });
    expect(replacements).toContainEqual(expect.objectContaining({ day_index: 6, new_food_id: second!.id }));
  });

  // Only a finite number above 0 is sent. '120,5' with its comma is not one, so the grams are left
  // out and not cut to 120.
  test.each([
    [120.5, { old_grams: '120.5' }],
    ['120,5', {}],
    [0, {}],
    [undefined, {}],
  ])('candidates for %p grams are asked for with %j', async (grams, sent) => {
    await getFoodReplacementCandidates(' banana ', grams);
    expect(service.requests(CANDIDATES)[0]?.query).toEqual({ old_food_id: 'banana', ...sent });
  });

  test('candidates for no food are not asked for', async () => {
    await expect(getFoodReplacementCandidates(' ')).rejects.toThrow(
      'replacement candidates: old_food_id is empty',
    );
    expect(service.attempts(CANDIDATES)).toEqual([]);
  });

  // The inner code comes first, then `detail` as text, then the outer code; 7 is passed over
  // because it is not text.
  test.each([
    [{ detail: { code: 'gone' }, code: 'outer' }, 'gone', 'replacement candidates 404: gone'],
    [{ detail: 'Not Found' }, 'Not Found', 'replacement candidates 404: Not Found'],
    [{ detail: { code: 7 }, code: 'outer' }, 'outer', 'replacement candidates 404: outer'],
    ['', '', 'replacement candidates 404'],
  ])('a refusal with %j has the code %p', async (body, code, message) => {
    service.fault(CANDIDATES, { status: 404, body });
    await expect(getFoodReplacementCandidates('banana')).rejects.toMatchObject({
      status: 404,
      code,
      message,
    });
  });
});
