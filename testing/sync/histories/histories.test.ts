import { HOUR_MS } from '@/lib/clock';
import { tryHistories } from '@testing/tryHistories';
import { runHistory } from './runHistory';
import { histories } from './steps';

const KINDS_OF_CHANGE = 9;

test(
  'whatever happens, every change arrives once and in order, or ends where the member sees it',
  () =>
    tryHistories(histories, runHistory, (fates) => {
      // Histories in which nothing gets through would hold whatever the outbox did.
      expect(fates.filter((fate) => fate.endsWith(' applied'))).toHaveLength(KINDS_OF_CHANGE);
    }),
  HOUR_MS,
);
