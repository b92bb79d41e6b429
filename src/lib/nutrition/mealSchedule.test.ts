/*
 * Pins down how meal slots are named, ordered, compared and matched to a day's schedule. The
 * functions share one set of slot names and schedules for two to five meals, so a change to either
 * shows up in several of these tables.
 */
import {
  alignMealSlotToSchedule,
  canonicalMealOrderForPresentSlots,
  canonicalMealOrderIndex,
  canonicalMealScheduleForCount,
  canonicalMealSlotsForCount,
  canonicalMealTitle,
  FOUR_MEAL_SCHEDULE,
  mealSlotFromMeal,
  mealSlotsEquivalent,
} from './mealSchedule';

test.each([
  [2, 'Первый приём, Второй приём'],
  [3, 'Завтрак, Обед, Ужин'],
  [4, 'Завтрак, Обед, Полдник, Ужин'],
  [5, 'Завтрак, Обед, Обед 2, Полдник, Ужин'],
])('a day of %i meals is: %s', (count, titles) => {
  expect(canonicalMealScheduleForCount(count).map(({ title }) => title)).toEqual(titles.split(', '));
});

// The count is looked up as a map key without conversion, so the text '5' doesn't find the
// five-meal day.
test.each([0, 6, 2.5, '5', undefined])('a meal count of %p gives the four-meal day', (count) => {
  expect(canonicalMealScheduleForCount(count)).toEqual(FOUR_MEAL_SCHEDULE);
});

test('a slot is titled however it is written, and one without a title takes the fallback', () => {
  expect(canonicalMealTitle(' Dinner ')).toBe('Ужин');
  expect(canonicalMealTitle('extra')).toBe('Приём пищи');
  expect(canonicalMealTitle('extra', 'Другой приём')).toBe('Другой приём');
});

// One telling slot picks the schedule: `first_main_meal` means two meals, so lunch and snack fall
// outside it and follow in the order they came. In the last row the double space yields an empty
// slot, which is dropped, and both spellings of lunch become one.
test.each([
  ['dinner breakfast extra lunch', 'breakfast lunch dinner extra'],
  ['lunch first_main_meal snack', 'first_main_meal lunch snack'],
  ['snack dinner breakfast_or_first_meal', 'breakfast_or_first_meal dinner snack'],
  ['snack pre_or_post_workout_meal Lunch  lunch', 'lunch pre_or_post_workout_meal snack'],
])('the slots "%s" are shown as "%s"', (present, shown) => {
  expect(canonicalMealOrderForPresentSlots(present.split(' '))).toEqual(shown.split(' '));
});

// An absent slot gets the number of present ones plus one, here 2 + 1 = 3. With no present slots,
// the slot is ordered alone and gets 0.
test.each([
  ['lunch', ['lunch', 'breakfast'], 1],
  ['other', ['breakfast', 'lunch'], 3],
  ['dinner', [], 0],
])('%s among %j sorts at %i', (slot, present, position) => {
  expect(canonicalMealOrderIndex(slot, present)).toBe(position);
});

test.each([
  ['Breakfast', 'first_main_meal', true],
  ['dinner', 'second_main_meal', true],
  ['snack', 'snack', true],
  ['breakfast', 'dinner', false],
  ['lunch', 'pre_or_post_workout_meal', false],
  ['', '', false],
])('%p and %p are the same meal: %p', (one, other, same) => {
  expect(mealSlotsEquivalent(one, other)).toBe(same);
});

// The pattern for "обед 2" needs the whole wording, so a longer title is plain lunch. An `id` goes
// before the title: "m17" matches no pattern, and place 1 of four meals gives lunch although the
// title says dinner. Place 4 is past the end, which leaves the wording or "extra".
test.each([
  [{ title: 'Обед 2' }, 0, 'pre_or_post_workout_meal'],
  [{ title: 'Обед 2 (поздний)' }, 0, 'lunch'],
  [{ name: 'Второй приём' }, 0, 'second_main_meal'],
  [{ meal_id: 'd3_breakfast_or_first_meal' }, 2, 'breakfast_or_first_meal'],
  [{ meal_slot: 'dinner', title: 'Завтрак' }, 0, 'dinner'],
  [{ slot: '', title: 'Перекус' }, 0, 'snack'],
  [{ id: 'm17', title: 'Ужин' }, 1, 'lunch'],
  [{ meal_slot: 'Other' }, 4, 'other'],
  [{}, 4, 'extra'],
])('the meal %j at place %i is %s', (meal, index, slot) => {
  expect(mealSlotFromMeal(meal, index)).toBe(slot);
});

test('a meal without a name takes its slot from the length of the day', () => {
  expect(mealSlotFromMeal({}, 1, 2)).toBe('second_main_meal');
});

test.each([
  ['breakfast', 'first_main_meal'],
  ['Dinner', 'second_main_meal'],
  ['snack', 'snack'],
  [null, ''],
])('on a day of two meals %p is called %p', (slot, aligned) => {
  expect(alignMealSlotToSchedule(slot, canonicalMealSlotsForCount(2))).toBe(aligned);
});

// The equivalent slot stands first in the list on purpose: the exact match has to be tried before
// it.
test('a slot that the schedule has is not moved to an equivalent one', () => {
  expect(alignMealSlotToSchedule('breakfast', ['first_main_meal', 'breakfast'])).toBe('breakfast');
});
