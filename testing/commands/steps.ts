import fc from 'fast-check';
import { SECOND_MS } from '@/lib/clock';
import type { Mishap, StorageFault } from '../sync/histories/steps';
import { SLOT_NAMES, type SlotName } from './slots';
import type { Who } from './stage';

export type Action =
  /** A press on the form's button; `copy` is one of the two screens that show the form. */
  | { do: 'save'; slot: number; copy: number; thing: number }
  | { do: 'reopen' }
  | { do: 'signIn'; who: Who }
  | { do: 'kill'; afterWrites: number }
  | ({ do: 'failStorage' } & StorageFault)
  /** "nothing": the service has taken the change, but its success doesn't say so. */
  | { do: 'answer'; with: Mishap | 'nothing'; times: number };

/** A step is only begun; the next follows `pauseMs` later, whatever is still under way then. */
export type Step = Action & { pauseMs: number };

export interface History {
  who: Who;
  /** Decides how long each trip to the disk takes. */
  seed: number;
  /** Few, so that changes meet. */
  slots: SlotName[];
  steps: Step[];
}

const oneOf = <const Values extends unknown[]>(...values: Values) =>
  fc.constantFrom<Values[number]>(...values);

function weighted<Shape>(weight: number, shape: { [Field in keyof Shape]: fc.Arbitrary<Shape[Field]> }) {
  return { weight, arbitrary: fc.record(shape, { noNullPrototype: true }) };
}

const action: fc.Arbitrary<Action> = fc.oneof(
  weighted(16, { do: oneOf('save'), slot: fc.nat(1), copy: fc.nat(1), thing: fc.nat(1) }),
  weighted(2, { do: oneOf('reopen') }),
  weighted(4, { do: oneOf('signIn'), who: oneOf('anna', 'boris') }),
  weighted(4, { do: oneOf('kill'), afterWrites: fc.nat(4) }),
  weighted(3, { do: oneOf('failStorage'), access: oneOf('read', 'write'), skip: fc.nat(4) }),
  weighted(8, {
    do: oneOf('answer'),
    with: oneOf(
      'loseRequest',
      'loseAnswer',
      'silence',
      'nothing',
      400,
      401,
      403,
      404,
      409,
      412,
      422,
      429,
      503,
    ),
    times: oneOf(1, 1, 2),
  }),
);

const step = fc
  .tuple(action, oneOf(20 * SECOND_MS, 300, 300, 60, 30, 10, 3, 0))
  .map(([chosen, pauseMs]): Step => ({ ...chosen, pauseMs }));

export const histories: fc.Arbitrary<History> = fc.record({
  who: oneOf('anna', 'boris'),
  seed: fc.nat(1000),
  slots: fc.shuffledSubarray(SLOT_NAMES, { minLength: 1, maxLength: 2 }),
  steps: fc.array(step, { minLength: 1, maxLength: 25, size: 'max' }),
});
