import { HOUR_MS } from '@/lib/clock';
import { worldPart, type World } from '../world';

export type PaymentStatus = 'pending' | 'paid' | 'expired' | 'cancelled' | 'failed';

export interface BankPayment {
  id: string;
  amountMinor: number;
  /** Where the payment page leads in the end, without its `status`. */
  returnTo: string;
  payableUntilMs: number;
  outcome?: { status: PaymentStatus; knownFromMs: number };
}

export const bankOf = worldPart('bank', () => ({
  payments: [] as BankPayment[],
  /** How long the bank keeps an outcome to itself; it never tells with `Infinity`. */
  reportsAfterMs: 0,
}));

export function openBankPayment(world: World, amountMinor: number, returnTo: string): BankPayment {
  const payment = {
    id: world.newId('pay_'),
    amountMinor,
    returnTo,
    payableUntilMs: world.clock.now() + HOUR_MS,
  };
  bankOf(world).payments.push(payment);
  return payment;
}

/** What the bank answers when it is asked now. */
export function bankStatus({ clock }: World, { outcome, payableUntilMs }: BankPayment): PaymentStatus {
  if (outcome) return clock.now() >= outcome.knownFromMs ? outcome.status : 'pending';
  return clock.now() >= payableUntilMs ? 'expired' : 'pending';
}

/** Money that was taken stays taken, and what the bank has told stands. */
export function decideAtBank(world: World, payment: BankPayment, status: PaymentStatus) {
  if (bankStatus(world, payment) !== 'pending' || payment.outcome?.status === 'paid') return;
  payment.outcome = { status, knownFromMs: world.clock.now() + bankOf(world).reportsAfterMs };
}
