import fc from 'fast-check';
import { MINUTE_MS, SECOND_MS } from '@/lib/clock';
import type { Mishap, StorageFault } from '../sync/histories/steps';

export const MEMBERS = ['solo', 'trainer'] as const;
export type Who = (typeof MEMBERS)[number];

/** The one is paid for directly, the other through the cart. */
export const ORDERS = ['direct', 'cart'] as const;
export type OrderName = (typeof ORDERS)[number];

export type Action =
  /** The screen of that order, anew. */
  | { do: 'open'; order: OrderName }
  /** The button in the footer, with the tick that it needs, or that of an alert in front. */
  | { do: 'main' }
  | { do: 'decline' | 'apply' | 'remove' | 'check' | 'cancel' | 'requote' }
  | { do: 'quantity'; by: 1 | -1 }
  | { do: 'code'; text: string; isApplied: boolean }
  /** Half a phone number, or the whole one. */
  | { do: 'recipient'; isWhole: boolean }
  /** At the bank's page, of the last link or the one before. The bank tells the service later, or never. */
  | { do: 'bank'; choice: 'paid' | 'cancelled'; link: number; reportsAfterS: number | null }
  | { do: 'fee'; rub: number }
  | { do: 'runOut'; what: 'quotes' | 'orders' }
  | { do: 'away' | 'back' }
  | { do: 'signIn'; who: Who }
  | { do: 'kill'; afterWrites: number }
  | ({ do: 'failStorage' } & StorageFault)
  | { do: 'answer'; with: Mishap; times: number };

/** A step is only begun; the next follows `pauseMs` later, whatever is still under way then. */
export type Step = Action & { pauseMs: number };

export interface History {
  who: Who;
  order: OrderName;
  /** Decides how long each trip to the disk takes. */
  seed: number;
  steps: Step[];
}

const oneOf = <const Values extends unknown[]>(...values: Values) =>
  fc.constantFrom<Values[number]>(...values);

function weighted<Shape>(weight: number, shape: { [Field in keyof Shape]: fc.Arbitrary<Shape[Field]> }) {
  return { weight, arbitrary: fc.record(shape, { noNullPrototype: true }) };
}

const action: fc.Arbitrary<Action> = fc.oneof(
  weighted(34, { do: oneOf('main') }),
  weighted(2, { do: oneOf('open'), order: oneOf(...ORDERS) }),
  weighted(6, { do: oneOf('decline', 'apply', 'apply', 'remove', 'check', 'cancel', 'requote') }),
  weighted(3, { do: oneOf('quantity'), by: oneOf(1, 1, -1) }),
  weighted(5, {
    do: oneOf('code'),
    text: oneOf('VELMO10', 'VELMO10', 'minus300 ', 'SUMMER24', ''),
    isApplied: oneOf(true, true, false),
  }),
  weighted(2, { do: oneOf('recipient'), isWhole: fc.boolean() }),
  weighted(10, {
    do: oneOf('bank'),
    choice: oneOf('paid', 'paid', 'cancelled'),
    link: oneOf(0, 0, 1),
    reportsAfterS: oneOf(0, 12, 600, null),
  }),
  weighted(4, { do: oneOf('fee'), rub: oneOf(150, 250, 350) }),
  weighted(2, { do: oneOf('runOut'), what: oneOf('quotes', 'orders') }),
  weighted(3, { do: oneOf('away', 'back', 'back') }),
  weighted(2, { do: oneOf('signIn'), who: oneOf(...MEMBERS) }),
  weighted(4, { do: oneOf('kill'), afterWrites: fc.nat(3) }),
  weighted(2, { do: oneOf('failStorage'), access: oneOf('read', 'write'), skip: fc.nat(4) }),
  weighted(6, {
    do: oneOf('answer'),
    with: oneOf('loseRequest', 'loseAnswer', 'loseAnswer', 'silence', 429, 503),
    times: oneOf(1, 1, 2),
  }),
);

const step = fc
  .tuple(action, oneOf(20 * MINUTE_MS, ...Array<number>(6).fill(2 * SECOND_MS), 500, 500, 500, 70, 70, 20, 0))
  .map(([chosen, pauseMs]): Step => ({ ...chosen, pauseMs }));

export const histories: fc.Arbitrary<History> = fc.record({
  who: oneOf(...MEMBERS),
  order: oneOf(...ORDERS),
  seed: fc.nat(1000),
  steps: fc.array(step, { minLength: 1, maxLength: 25, size: 'max' }),
});
