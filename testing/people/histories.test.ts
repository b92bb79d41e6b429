import { HOUR_MS } from '@/lib/clock';
import { tryHistories } from '@testing/tryHistories';
import { runHistory } from './runHistory';
import { histories } from './steps';

const USUAL_COUNT = 50;

test(
  'whoever holds the phone, nothing of theirs reaches another account',
  () =>
    tryHistories(
      histories,
      runHistory,
      (fates) => {
        // Histories in which nobody's entries arrive would hold whatever the app did.
        const expected = ['girth of a guest', 'girth of a member', 'goal of a member'];
        expect(fates).toEqual(expect.arrayContaining(expected));
      },
      USUAL_COUNT,
    ),
  HOUR_MS,
);
