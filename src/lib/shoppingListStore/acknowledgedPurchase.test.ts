/*
 * Checks how a confirmed mark is put into a copy of a list. The helper `mark` fills in a tick and
 * the week 2025-03-03, so a test names just what differs. A list that takes the mark comes back
 * with a new summary, and one that does not fit comes back as null.
 */
import { fullShoppingWeek } from '../family/shoppingWeek.fixture';
import type { ShoppingWeek } from '../shopping/shoppingWeek';
import { applyAcknowledgedShoppingPurchaseToCanonical } from './acknowledgedPurchase';

const mark = (data: ShoppingWeek, itemKey: string, isPurchased = true, weekKey = '2025-03-03') =>
  applyAcknowledgedShoppingPurchaseToCanonical({ data, weekKey, itemKey, isPurchased });

test('a mark lands in the row and in its group, is counted once, and leaves the given list alone', () => {
  const week = { ...fullShoppingWeek(), purchased_summary: { total_grams: 300 } };
  const marked = { item_key: 'curd', is_purchased: true, purchased_at: null };

  expect(mark(week, 'curd')).toMatchObject({
    items: [{ is_purchased: false }, { is_purchased: false }, marked],
    groups: [{}, { items: [marked] }],
    purchased_summary: {
      total_grams: 300,
      items_count: 3,
      purchased_count: 1,
      remaining_count: 2,
      all_purchased: false,
    },
  });
  expect(week.items).toEqual(fullShoppingWeek().items);
});

test('a list with rows in its groups only is counted there, and taking a mark back clears its time', () => {
  const row = { food_id: 'oats', is_purchased: true, purchased_at: '2025-03-04T08:00:00Z' };
  const week = { week_start_ymd: '2025-03-03', items: [], groups: [{ items: [row] }, {}] };

  // The row is ticked already, so it keeps its purchase time, and the empty `items` sends the
  // count to the groups.
  expect(mark(week, 'oats')).toMatchObject({
    groups: [{ items: [row] }, {}],
    purchased_summary: { items_count: 1, all_purchased: true },
  });
  expect(mark(week, 'oats', false)).toMatchObject({
    groups: [{ items: [{ is_purchased: false, purchased_at: null }] }, {}],
    purchased_summary: { remaining_count: 1, all_purchased: false },
  });
});

test('a mark of another week or of no row does not apply', () => {
  expect(mark(fullShoppingWeek(), 'oats', true, '2025-03-10')).toBeNull();
  expect(mark(fullShoppingWeek(), 'salt')).toBeNull();
  // The blank key reads as empty, and so does the key of the row `{}`. Without the check for an
  // empty key the two would match.
  expect(mark({ week_key: '2025-03-03', items: [{}] }, ' ')).toBeNull();
});
