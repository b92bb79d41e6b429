/*
 * Replays fixed histories through `runHistory`, each in several variants. `history` fills in the
 * member and the pauses; the entry's function turns the variant into a fault's place or a pause,
 * and the loop adds the seed.
 */
import { runHistory } from './runHistory';
import type { Action, History } from './steps';

const VARIANTS = 6;

/**
 * An action's own `pauseMs` is spread last and replaces the 2000.
 */
const history = (order: History['order'], ...actions: (Action & { pauseMs?: number })[]) => ({
  ...{ who: 'solo' as const, order },
  steps: actions.map((action) => ({ pauseMs: 2000, ...action })),
});

const press = { do: 'main' } as const;
/**
 * Link 0 is the page opened last, and a report after 0 seconds lets the bank tell at once.
 */
const payAtBank = { do: 'bank', choice: 'paid', link: 0, reportsAfterS: 0 } as const;

// Each of these once broke a promise. Which trip to the disk fails shifts with every change of the code, so each is
// run with a range of them.
const FOUND: Record<string, (variant: number) => Omit<History, 'seed'>> = {
  'a paid order whose cart could not be found does not go on offering its payment': () =>
    history(
      'cart',
      ...[press, press],
      { do: 'answer', with: 'loseRequest', times: 1 },
      { do: 'kill', afterWrites: 0 },
      payAtBank,
    ),

  'money that comes while the order is being opened shows, although the cart is closed by then': (variant) =>
    history(
      'cart',
      ...[press, press],
      { ...payAtBank, reportsAfterS: 12 },
      { do: 'open', order: 'cart', pauseMs: 20 * variant },
    ),

  'an order that the disk does not give away is not taken for none': (skip) =>
    history(
      'cart',
      ...[press, press, payAtBank],
      { do: 'kill', afterWrites: 0, pauseMs: 70 },
      { do: 'failStorage', access: 'read', skip },
    ),

  'a code that a payment has is not taken away because the disk did not give it away': (skip) =>
    history(
      'direct',
      { do: 'code', text: 'VELMO10', isApplied: true },
      { ...press, pauseMs: 70 },
      { do: 'failStorage', access: 'read', skip },
      { do: 'remove' },
    ),
};

test.each(Object.entries(FOUND))('%s', async (_name, make) => {
  for (let variant = 0; variant < VARIANTS; variant++) {
    // The variant is the seed as well, so it runs from 0 to 5 in both roles: a `skip` of 0 to 5
    // reads, or a pause of 0 to 100 ms.
    await runHistory({ ...make(variant), seed: variant });
  }
});
