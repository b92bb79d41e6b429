/*
 * Describes a history as plain data and draws random ones with fast-check. An action is picked by
 * weight, joined to a pause, collected into a list of steps, and put together with a member and a
 * seed. Nothing is carried out here: the runner performs the steps in order, while the seed goes
 * to the phone.
 */
import fc from 'fast-check';
import { DAY_MS, HOUR_MS, MINUTE_MS, SECOND_MS } from '@/lib/clock';
import type { ListMode } from '@/shopping/list/listState';
import type { Who } from '../screens';

/**
 * `loseRequest` fails before the service has seen the request. `loseAnswer` and `silence` let it
 * be carried out first, and with `silence` the app is left waiting without even an error.
 */
export const MISHAPS = ['loseRequest', 'loseAnswer', 'silence', 409, 429, 500, 401] as const;
/** A number is the status of a refusal. */
export type Mishap = (typeof MISHAPS)[number] | number;

/** One access fails, after `skip` of its kind have passed. */
export type StorageFault = { access: 'read' | 'write'; ofOutbox?: boolean; skip: number };

export type Action =
  | { do: 'mark' | 'remove'; list: ListMode; row: number }
  | { do: 'replace'; row: number }
  | { do: 'patch'; kind: 'portions' | 'dish' | 'stock'; slot: 'breakfast' | 'dinner' }
  | { do: 'cancel' | 'retry'; operation: number }
  | { do: 'markAgain' | 'holdPlanWithoutRevision' }
  | { do: 'goOffline' | 'comeBack' | 'toForeground' | 'signOut' | 'endSession' }
  | { do: 'signIn'; who: Who }
  | { do: 'kill'; afterWrites: number }
  | { do: 'wait' | 'stayClosed'; ms: number }
  | { do: 'setClock'; offMs: number }
  | ({ do: 'failStorage' } & StorageFault)
  | { do: 'answer'; with: Mishap; times: number };

/** A step is only begun; the next follows `pauseMs` later, whatever is still under way then. */
export type Step = Action & { pauseMs: number };

export interface History {
  who: Who;
  /** Decides how long each trip to the disk takes, and every jitter. */
  seed: number;
  steps: Step[];
}

/**
 * The `const` type parameter keeps literals such as 'mark' from widening to string, which `Action`
 * would not accept. A value given twice is drawn twice as often.
 */
const oneOf = <const Values extends unknown[]>(...values: Values) =>
  fc.constantFrom<Values[number]>(...values);
const list = oneOf('mine', 'family');
const access = oneOf('read', 'write');
/** Few rows, so that changes meet. */
const row = fc.nat(2);

function weighted<Shape>(weight: number, shape: { [Field in keyof Shape]: fc.Arbitrary<Shape[Field]> }) {
  return { weight, arbitrary: fc.record(shape, { noNullPrototype: true }) };
}

/**
 * Weights count against their sum, which is 75: `mark` comes up in 10 of 75 draws, `stayClosed` in
 * 1.
 */
const action: fc.Arbitrary<Action> = fc.oneof(
  weighted(10, { do: oneOf('mark'), list, row }),
  weighted(5, { do: oneOf('markAgain') }),
  weighted(4, { do: oneOf('replace'), row }),
  weighted(4, { do: oneOf('remove'), list, row }),
  weighted(7, {
    do: oneOf('patch'),
    kind: oneOf('portions', 'dish', 'stock'),
    slot: oneOf('breakfast', 'dinner'),
  }),
  weighted(1, { do: oneOf('holdPlanWithoutRevision') }),
  weighted(4, { do: oneOf('cancel', 'retry'), operation: fc.nat(3) }),
  weighted(2, { do: oneOf('goOffline') }),
  weighted(4, { do: oneOf('comeBack', 'toForeground') }),
  weighted(4, { do: oneOf('kill'), afterWrites: fc.nat(8) }),
  weighted(5, { do: oneOf('wait'), ms: oneOf(SECOND_MS, 6 * SECOND_MS, MINUTE_MS, 2 * HOUR_MS) }),
  weighted(1, { do: oneOf('stayClosed'), ms: oneOf(HOUR_MS, 25 * HOUR_MS, 8 * DAY_MS) }),
  weighted(3, {
    do: oneOf('setClock'),
    offMs: oneOf(0, 0, 3 * HOUR_MS, -3 * HOUR_MS, 2 * DAY_MS, 365 * DAY_MS, -365 * DAY_MS),
  }),
  weighted(2, { do: oneOf('signOut', 'endSession') }),
  weighted(3, { do: oneOf('signIn'), who: oneOf('family', 'solo') }),
  weighted(4, { do: oneOf('failStorage'), access, skip: fc.nat(15) }),
  weighted(4, { do: oneOf('failStorage'), access, ofOutbox: oneOf(true), skip: fc.nat(3) }),
  weighted(8, { do: oneOf('answer'), with: oneOf(...MISHAPS), times: oneOf(1, 1, 2, 9) }),
);

/**
 * With 25 ms each way on the network, a pause of 10 or 40 ms can end in the middle of a request,
 * while 2 seconds leave room for a whole round trip. Shrinking moves towards the first value, the
 * calm one.
 */
const step = fc
  .tuple(action, oneOf(2 * SECOND_MS, 300, 100, 40, 10, 3, 0))
  .map(([chosen, pauseMs]): Step => ({ ...chosen, pauseMs }));

/**
 * `size: 'max'` lets the lists reach all 30 steps, where the default size would keep them shorter.
 */
export const histories: fc.Arbitrary<History> = fc.record({
  who: oneOf('family', 'solo'),
  seed: fc.nat(1000),
  steps: fc.array(step, { minLength: 1, maxLength: 30, size: 'max' }),
});
