/*
 * Checks how the card and archive readers treat missing, mistyped and out-of-range values. What
 * can't be read becomes null, false, an empty text or an empty list, and the fields beside it keep
 * their values.
 */
import { readDayReviewArchive } from './dayReviewArchive';
import { readDayReviewCard } from './dayReviewCard';

const ymd = '2025-03-12';

test('a card of which little can be read is locked, and says nothing instead of 0', () => {
  // A null kcal is read as 0, the missing protein as null, and "12,5" with its comma as 12.5.
  const nutrition = { macros: { kcal: null, fat: '12,5' }, meals: 'junk', confirmed_meals_count: {} };
  // Only a real true unlocks the card, and the hour must be a number, so both texts fail.
  const card = readDayReviewCard({ ymd, unlocked: 'true', open_hour: '20', evidence: { nutrition } });

  expect(card).toMatchObject({ ymd, unlocked: false, open_hour: null, existing_review: null });
  expect(card.evidence).toMatchObject({
    // The service's own null does mean 0 here.
    nutrition: { macros: { kcal: 0, protein: null, fat: 12.5 }, meals: [], confirmed_meals_count: null },
    movement: { steps: null },
    training: { completed: false },
  });
});

test('an answer out of bounds is no answer, and steps below 0 are no steps', () => {
  // Ratings run from 1 to 5: 6 and 0 become null, while the text "4" counts as 4.
  const answers = { sleep_1_5: 6, mood_1_5: '4', energy_1_5: 0, steps: -1, comment: null };
  expect(readDayReviewCard({ existing_review: { answers } }).existing_review?.answers).toMatchObject({
    ...{ sleep_1_5: null, mood_1_5: 4, energy_1_5: null, hunger_1_5: null },
    ...{ steps: null, comment: '', review_feedback: null },
  });
});

test('what can be opened in the archive has an id, if need be its title or its place', () => {
  // The third entry has neither id nor title, so its index 2 becomes its id.
  const entries = [{ id: 7, title: 'Вечер' }, { title: 'Дорога' }, {}];
  const archive = readDayReviewArchive({
    items: [{ ymd, missing_meal_slots: ['ужин', { label: ' обед ' }, { meal_slot: 'snack' }, 3] }],
    brief: { clusters: entries, pattern_memory: { cards: entries } },
  });

  expect(archive.items[0]?.missing_meal_slots).toEqual(['ужин', 'обед', 'snack']);
  expect(archive.brief?.clusters.map(({ id }) => id)).toEqual(['7', 'Дорога', '2']);
  expect(archive.brief?.pattern_memory.cards.map(({ id }) => id)).toEqual(['7', 'Дорога', '2']);
});
