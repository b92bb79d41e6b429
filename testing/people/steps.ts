import fc from 'fast-check';
import { MINUTE_MS, SECOND_MS } from '@/lib/clock';
import { type Mishap, MISHAPS, type StorageFault } from '../sync/histories/steps';

/** One with a plan, one without a profile, and two whose accounts are made in the history. */
export const PEOPLE = ['solo', 'guest', 'anna', 'boris'] as const;
export type Who = (typeof PEOPLE)[number];

export type Action =
  /** Whoever holds the phone enters something of their own, and saves it, if they can. */
  | { do: 'type' | 'saveForm' | 'resetDietary' | 'saveGirth' | 'saveGoal' }
  /** In the profile tab, or on the screen for it, where somebody may still be signed in. */
  | { do: 'signIn'; who: Who; inTab: boolean }
  | { do: 'signOut' | 'lookAtProfile' | 'toForeground' | 'goOffline' | 'comeBack' }
  /** From another phone, or by the service. */
  | { do: 'erase' | 'expire'; who: Who }
  | { do: 'kill'; afterWrites: number }
  | ({ do: 'failStorage' } & StorageFault)
  | { do: 'answer'; with: Mishap; times: number }
  | { do: 'failReads'; times: number };

/** A step is only begun; the next follows `pauseMs` later, whatever is still under way then. */
export type Step = Action & { pauseMs: number };

export interface History {
  /** Decides how long each trip to the disk takes. */
  seed: number;
  steps: Step[];
}

const oneOf = <const Values extends unknown[]>(...values: Values) =>
  fc.constantFrom<Values[number]>(...values);
const who = oneOf(...PEOPLE);

function weighted<Shape>(weight: number, shape: { [Field in keyof Shape]: fc.Arbitrary<Shape[Field]> }) {
  return { weight, arbitrary: fc.record(shape, { noNullPrototype: true }) };
}

const action: fc.Arbitrary<Action> = fc.oneof(
  weighted(16, { do: oneOf('type', 'saveForm', 'resetDietary', 'saveGirth', 'saveGoal') }),
  weighted(10, { do: oneOf('signIn'), who, inTab: fc.boolean() }),
  weighted(6, { do: oneOf('signOut') }),
  weighted(4, { do: oneOf('lookAtProfile', 'toForeground') }),
  weighted(1, { do: oneOf('goOffline') }),
  weighted(3, { do: oneOf('comeBack') }),
  weighted(4, { do: oneOf('erase', 'expire'), who }),
  weighted(3, { do: oneOf('kill'), afterWrites: fc.nat(8) }),
  weighted(2, { do: oneOf('failStorage'), access: oneOf('read', 'write'), skip: fc.nat(10) }),
  weighted(4, { do: oneOf('answer'), with: oneOf(...MISHAPS), times: oneOf(1, 1, 2) }),
  weighted(3, { do: oneOf('failReads'), times: oneOf(1, 2, 5) }),
);

const step = fc
  .tuple(action, oneOf(2 * SECOND_MS, 2 * SECOND_MS, 2 * MINUTE_MS, 300, 40, 3, 0))
  .map(([chosen, pauseMs]): Step => ({ ...chosen, pauseMs }));

export const histories: fc.Arbitrary<History> = fc.record({
  seed: fc.nat(1000),
  steps: fc.array(step, { minLength: 1, maxLength: 25, size: 'max' }),
});
