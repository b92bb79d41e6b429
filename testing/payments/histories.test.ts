import { HOUR_MS } from '@/lib/clock';
import { tryHistories } from '@testing/tryHistories';
import { runHistory } from './runHistory';
import { histories } from './steps';

test(
  'whatever happens, an order is paid once, for the sum shown, and says so; until then a button leads on',
  () =>
    tryHistories(histories, runHistory, (fates) => {
      // Histories in which nobody gets to the bank would hold whatever the screens did.
      expect(fates).toEqual(expect.arrayContaining(['direct paid on the way', 'cart paid on the way']));
    }),
  HOUR_MS,
);
