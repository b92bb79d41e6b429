import { HOUR_MS } from '@/lib/clock';
import { tryHistories } from '@testing/tryHistories';
import { runHistory } from './runHistory';
import { SLOT_NAMES } from './slots';
import { histories } from './steps';

test(
  'whatever happens, a command is applied once or refused, waits in sight, and goes out as nobody else',
  () =>
    tryHistories(histories, runHistory, (fates) => {
      // Histories in which nothing gets through, or nothing is refused, would hold whatever the slots did.
      const expected = SLOT_NAMES.flatMap((name) => [`${name} applied`, `${name} refused`]);
      expect(fates).toEqual(expect.arrayContaining(expected));
    }),
  HOUR_MS,
);
