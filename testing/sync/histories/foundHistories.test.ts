/*
 * Replays fixed sequences of steps through `runHistory`, each as a named test. `history` fills in
 * the pauses between steps, and every entry of `FOUND` builds its sequence from a variant number.
 * Some entries use that number as the count of storage reads to let pass before one fails; the
 * others ignore it and differ between runs by the seed alone. The expectations are not written
 * here: a test fails when `runHistory` rejects.
 */
import { DAY_MS, HOUR_MS } from '@/lib/clock';
import { runHistory } from './runHistory';
import type { Action, History } from './steps';

/**
 * Far longer than the periods for which the outbox keeps anything in these histories, so setting
 * the clock by this much in either direction makes stored times look long past or far ahead.
 */
const YEAR_MS = 365 * DAY_MS;
/**
 * Variants run from 0 to 9. An entry that takes `skip` therefore has its failure tried at ten
 * successive places, and a read that comes later than that is not reached.
 */
const VARIANTS = 10;

/**
 * The default comes before the spread, so a step's own `pauseMs` wins, even when it is 0: `{
 * ...mark, pauseMs: 0 }` keeps 0, while a plain `mark` gets 2000. A pause of 0 is what lets two
 * steps overlap, so histories about races depend on it.
 */
const history = (who: History['who'], ...actions: (Action & { pauseMs?: number })[]) => ({
  who,
  steps: actions.map((action) => ({ pauseMs: 2000, ...action })),
});

/**
 * Shared by many histories and varied by spreading, as in `{ ...mark, row: 1 }`. The `as const`
 * keeps `do` and `list` as literal types, without which it would not fit `Action`.
 */
const mark = { do: 'mark', list: 'mine', row: 0 } as const;

// Each of these once broke a promise of the outbox. Most hang on which trip to the disk ends first or fails, and
// that shifts with every change of the code, so each is run with a range of seeds and of failing reads.
const FOUND: Record<string, (variant: number) => Omit<History, 'seed'>> = {
  'a mark made before the clock jumps a year ahead is not dropped in silence': () =>
    history('solo', { do: 'goOffline' }, mark, { do: 'setClock', offMs: YEAR_MS }, { do: 'comeBack' }),

  'a mark made while the clock was a year behind is not dropped in silence': () =>
    history('solo', { do: 'setClock', offMs: -YEAR_MS }, { do: 'goOffline' }, mark),

  'two taps within a moment are queued in the order made': () =>
    history('solo', { ...mark, pauseMs: 0 }, { do: 'markAgain' }),

  "a family change made just before another member signs in is not passed off as that member's": () =>
    history('family', { do: 'replace', row: 0, pauseMs: 0 }, { do: 'signIn', who: 'solo' }),

  'one failed reading of the session does not strand a change': (skip) =>
    history('solo', { do: 'failStorage', access: 'read', skip }, mark),

  'one failed reading of the session at the start of the app does not strand a change': (skip) =>
    history(
      'solo',
      { do: 'goOffline' },
      mark,
      { do: 'failStorage', access: 'read', skip, pauseMs: 0 },
      { do: 'kill', afterWrites: 0 },
    ),

  'one failed reading while the member signs in again does not strand a change': (skip) =>
    history(
      'solo',
      { do: 'answer', with: 'silence', times: 1 },
      mark,
      { do: 'kill', afterWrites: 2, pauseMs: 0 },
      { do: 'signOut' },
      { do: 'failStorage', access: 'read', skip, pauseMs: 0 },
      { do: 'signIn', who: 'solo' },
    ),

  'a change that expires while no screen is open is still told of a week later': (skip) =>
    history(
      'family',
      { do: 'goOffline' },
      { do: 'patch', kind: 'portions', slot: 'breakfast' },
      { do: 'failStorage', access: 'read', skip, pauseMs: 0 },
      { do: 'stayClosed', ms: 25 * HOUR_MS },
      { do: 'stayClosed', ms: 8 * DAY_MS },
    ),

  'what waits behind a parked mark is sent when that mark is cancelled': () =>
    history(
      'solo',
      { do: 'answer', with: 401, times: 2 },
      mark,
      { ...mark, row: 1 },
      { do: 'cancel', operation: 0 },
    ),

  'a family change that waits behind a refused one is taken up when that one lapses': () =>
    history(
      'family',
      { do: 'answer', with: 409, times: 1 },
      { do: 'replace', row: 0 },
      { do: 'stayClosed', ms: 0.9 * DAY_MS },
      { do: 'replace', row: 1 },
    ),

  'an open list follows a change of the personal plan': () =>
    history('solo', { do: 'patch', kind: 'portions', slot: 'breakfast' }),

  'an open list follows a plan change that was applied but never answered': () =>
    history(
      'solo',
      { do: 'answer', with: 'silence', times: 9 },
      { do: 'patch', kind: 'portions', slot: 'breakfast' },
      { do: 'wait', ms: 2 * HOUR_MS },
    ),

  'an open list follows a plan change that ends in a conflict': () =>
    history(
      'solo',
      { do: 'patch', kind: 'dish', slot: 'dinner' },
      { ...mark, pauseMs: 0 },
      { do: 'patch', kind: 'portions', slot: 'breakfast', pauseMs: 100 },
      { do: 'holdPlanWithoutRevision', pauseMs: 100 },
      { do: 'answer', with: 409, times: 1 },
      { do: 'patch', kind: 'stock', slot: 'breakfast' },
    ),

  'an open list follows a plan change that was applied and then lapsed': () =>
    history(
      'family',
      { do: 'signIn', who: 'solo' },
      { do: 'setClock', offMs: -YEAR_MS },
      { do: 'kill', afterWrites: 2 },
      { do: 'patch', kind: 'portions', slot: 'breakfast' },
      { do: 'answer', with: 'loseRequest', times: 1 },
      { do: 'setClock', offMs: 0 },
      { do: 'wait', ms: 1000 },
    ),

  "a list follows a change that the member's other list has reconciled": () =>
    history(
      'family',
      { do: 'mark', list: 'mine', row: 0 },
      { do: 'failStorage', access: 'write', ofOutbox: true, skip: 2 },
      { do: 'remove', list: 'mine', row: 0 },
      { do: 'answer', with: 'loseRequest', times: 1 },
      { do: 'remove', list: 'family', row: 0 },
      { do: 'answer', with: 'loseRequest', times: 1 },
    ),
};

// The key of each entry becomes the title of its test through `%s`, so a renamed entry is a
// renamed test.
test.each(Object.entries(FOUND))('%s', async (_name, make) => {
  // The variants run one after another, because the memory disk and the network are shared within
  // a test file and two histories at once would disturb each other. The first variant that fails
  // ends the test, so later ones are not tried.
  for (let variant = 0; variant < VARIANTS; variant++) {
    // The same number serves as `skip` and as seed, so variant 3 lets 3 reads pass and runs with
    // seed 3.
    await runHistory({ ...make(variant), seed: variant });
  }
});
