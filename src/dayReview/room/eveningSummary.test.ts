/*
 * Checks three pure helpers through tables and one example: the cut after the first sentence, the
 * opening hour that becomes 19:00 unless it is a whole number from 0 to 23, and the summary with
 * its fallbacks.
 */
import { readDayReviewNarrative } from '../records/dayReviewNarrative';
import { eveningFirstSentence, eveningOpenTime, eveningSummary } from './eveningSummary';

test.each([
  ['  Ляг до 23. Утром будет легче.  ', 'Ляг до 23.'],
  ['Поешь в 7 ч. утра и в 13.30. Ёмко?', 'Поешь в 7 ч. утра и в 13.30.'],
  ['Получится?   Да', 'Получится?'],
  ['Готовь заранее. 2 приёма хватит', 'Готовь заранее. 2 приёма хватит'],
  ['', ''],
])('of «%s» the overview shows «%s»', (advice, sentence) =>
  expect(eveningFirstSentence(advice)).toBe(sentence),
);

test.each([
  [0, '0:00'],
  [23, '23:00'],
  [24, '19:00'],
  [-1, '19:00'],
  [19.5, '19:00'],
  [null, '19:00'],
])('an opening hour of %s reads %s', (hour, time) => expect(eveningOpenTime(hour)).toBe(time));

test('a reading that says little still has a headline, and an outdated one has none', () => {
  const narrative = readDayReviewNarrative({
    reveal_frame: { body: 'Ровный день' },
    precision_line: 'Видно не всё',
  });
  const reviewed = { narrative, submitted: true, stale: false };
  expect(eveningSummary(reviewed)).toEqual({
    headline: 'Ровный день',
    advice: '',
    confidence: 'Видно не всё',
  });
  // Nothing but `stale` differs from the reading above, so the null can come from that flag alone.
  expect(eveningSummary({ ...reviewed, stale: true })).toBeNull();
});
