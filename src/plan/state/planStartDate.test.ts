/*
 * Runs the start date against an in-memory disk, checking both the returned day and what is stored
 * afterwards.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { ensurePlanStartYmd, setPlanStartYmdLocal } from './planStartDate';

const START = 'dorvak.plan_start_ymd';
const LAST_OPEN = 'dorvak.plan_last_open_ymd';

// The middle of March is today: from 2 March it is 13 days and the start stays, from 1 March it is
// 14 and the run begins anew.
test.each([
  ['the first visit', '', '', '2025-03-15'],
  ['13 days away', '2025-01-01', '2025-03-02', '2025-01-01'],
  ['14 days away', '2025-01-01', '2025-03-01', '2025-03-15'],
  ['an unreadable last visit', '2025-01-01', 'вчера', '2025-03-15'],
  ['a start from the service and no visit yet', '2025-01-01', '', '2025-01-01'],
])('the start after %s', async (_, start, lastOpen, expected) => {
  disk.entries.set(START, start).set(LAST_OPEN, lastOpen);

  expect(await ensurePlanStartYmd({ now: new Date(2025, 2, 15, 12).getTime() })).toBe(expected);

  // The last visit moves to today even when the start is kept.
  expect([disk.entries.get(START), disk.entries.get(LAST_OPEN)]).toEqual([expected, '2025-03-15']);
});

test('a plan without a start date does not erase the one held', async () => {
  await setPlanStartYmdLocal('2025-01-01');
  await setPlanStartYmdLocal('');
  expect(disk.entries.get(START)).toBe('2025-01-01');
});
