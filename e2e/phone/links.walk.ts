/*
 * Opens screens by links whose values have the wrong shape: records where text belongs, figures
 * near the end of the number range, impossible weeks and dates. Each entry of the table becomes
 * one walk, which waits for a text that the screen must still show, lets the app settle and then
 * searches the drawn texts for traces of a badly printed value.
 */
import { expect, test } from './support/walk';

function link(screen: string, values: Record<string, unknown>): string {
  // On the phone a link's plus sign arrives as a space, and "1e 308" is no number.
  const asText = (value: unknown) =>
    typeof value === 'string' ? value : JSON.stringify(value).replaceAll('e+', 'e');
  // A string goes in without quotes, anything else as JSON. The number 1e308 becomes "1e+308" in
  // JSON and leaves as "1e308".
  const query = Object.entries(values).map(([name, value]) => `${name}=${encodeURIComponent(asText(value))}`);
  return `/plan/${screen}?${query.join('&')}`;
}

/**
 * Turning this into text throws a TypeError: its `toString` is not callable, and the inherited
 * `valueOf` gives back an object. A number survives JSON where a function would be dropped, so the
 * trap outlives the trip through the link.
 */
const TRAP = { toString: 1 };
const FOOD = { name: 'Творог', grams: 100, per100: { kcal: 100 } };
/**
 * The given values are spread last, so a case can replace the valid date or the list of foods, not
 * only add to them.
 */
const editorLink = (values: object) =>
  link('auto-plan', { ymd: '2026-03-11', items_snapshot: [FOOD], ...values });

/**
 * The key completes the title of the walk. Without a third element the walk signs in as "solo".
 */
const CASES: Record<string, [address: string, shown: RegExp, who?: string]> = {
  'records for the texts of a workout': [
    link('activity-day', {
      day_payload: { workout: { title: TRAP, duration_min: TRAP, items: [{ name: {} }] } },
    }),
    /План тренировки/,
  ],
  'records for the texts of a meal': [
    editorLink({
      items_snapshot: [FOOD, { name: TRAP, grams: 1 }],
      remaining_day_hint: { hint: { title: TRAP } },
    }),
    /Творог/,
  ],
  'no date and no slot': [editorLink({ ymd: 'abc', meal_slot: 'abc' }), /Творог/],
  'endless figures': [
    editorLink({
      day_target_kcal: '1e308',
      day_target_protein: 1,
      day_target_fat: 1,
      day_target_carbs: 1,
      items_snapshot: [FOOD, { ...FOOD, grams: 1e308, per100: { kcal: '1e308' } }],
    }),
    /Творог/,
  ],
  'no week of the family': [
    editorLink({
      require_snapshot: '1',
      remaining_rebalance_context: { week_index: -1.5, auto_week: 7, planner: 'abc' },
    }),
    /ккал/,
    'family',
  ],
  'records for the texts of an exercise': [
    link('exercise-detail', {
      data: {
        allow_apply: true,
        item: { exercise_id: 'squat', name: TRAP, sets: TRAP },
        workout: { title: TRAP, items: [TRAP, null] },
        day: { ymd: 'abc', week_index: -1.5 },
        profile: { user_id: 'usr_solo', planner: 'abc', weight_kg: 'abc' },
      },
    }),
    /Разбор движения/,
  ],
  'endless figures of a meal': [
    link('meal-detail', {
      ymd: 'abc',
      day_target_kcal: '1e308',
      items_snapshot: [FOOD, TRAP, { ...FOOD, grams: 1e308, per100: { kcal: '1e308' } }],
    }),
    /Творог/,
  ],
  'no id of a recipe': [link('recipe-detail', { recipe_id: '../'.repeat(999), title: 'Борщ' }), /Борщ/],
  'no week to shop for': [
    link('shopping-week', { week_index: -1.5, planner: 'abc', weight_kg: 'abc' }),
    /Овсяные хлопья/,
  ],
};

// A crash, or a request outside the contract, fails every walk.
for (const [name, [address, shown, who = 'solo']] of Object.entries(CASES)) {
  test(`a link with ${name} does no harm`, async ({ phone }) => {
    await phone.signInAs(who);
    phone.open(address);
    await phone.sees(shown);
    await phone.settle();
    // Checked after settling, because a figure may be drawn later than the awaited text. In
    // JavaScript 1e308 times 1e308 is Infinity, and a large finite number prints as "1e+308",
    // which the `\de\+` part catches.
    expect(phone.texts().join(' ')).not.toMatch(/Infinity|NaN|\de\+|\[object/);
  });
}
