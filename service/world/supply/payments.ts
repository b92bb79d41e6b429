/*
 * Keeps each member's payments for supply enrollments. The list starts with payments made up to
 * match the enrollments the member already has, and `startPayment` adds a pending one at its end.
 * New payments are pushed into what `paymentsOf` returns, so the code counts on getting the same
 * array every time.
 */
import { HOUR_MS } from '@/lib/clock';
import { memberPart, type Member } from '../member';
import { membershipOf } from '../membership/membership';
import { openBankPayment, type BankPayment, type PaymentStatus } from './bank';
import { enrollmentsOf, type Enrollment } from './enrollments';
import { fullPrice, toMinor, type Price, type PricedParts } from './price';

export interface SupplyPayment {
  bank: BankPayment;
  /**
   * The enrollment itself, not a copy: `runningPayment` compares by identity, and settling the
   * payment writes to it.
   */
  enrollment: Enrollment;
  /** How many packages it pays for. */
  quantity: number;
  price: Price;
  /** As the register had them on that day. */
  payer: { member_number?: string; full_name?: string };
  /** As the service knows it; the bank may know better. */
  status: PaymentStatus;
  createdAt: string;
  settledAt?: string;
}

function payerOf(member: Member): SupplyPayment['payer'] {
  const { admission, contact } = membershipOf(member);
  return { member_number: admission?.member_id, full_name: contact.full_name };
}

/**
 * Only the contribution grows with the quantity; delivery is charged once. Two packages at 3000
 * roubles with a fee of 300 give 600000 and 30000 kopecks.
 */
export function pricedParts({ id, terms, delivery }: Enrollment, quantity = 1): PricedParts {
  return {
    enrollmentId: id,
    contributionMinor: toMinor(terms.target_contribution_rub * quantity),
    feeMinor: toMinor(delivery?.feeRub ?? 0),
  };
}

const SEEDED_STATUS: Partial<Record<Enrollment['status'], PaymentStatus>> = {
  active: 'paid',
  closed: 'paid',
  cancelled: 'cancelled',
  payment_expired: 'expired',
  awaiting_payment: 'pending',
};

/** Oldest first. */
export const paymentsOf = memberPart('payments', (member): SupplyPayment[] =>
  enrollmentsOf(member).flatMap((enrollment, index) => {
    const status = SEEDED_STATUS[enrollment.status];
    // A status missing from the table means that no payment was made, and the empty array adds
    // nothing.
    if (!status) return [];
    const price = fullPrice(pricedParts(enrollment));
    // An hour apart, so that settled payments have different times in the order of their
    // enrollments.
    const settledAt = new Date(Date.parse(member.createdAt) + index * HOUR_MS).toISOString();
    return {
      ...{ enrollment, quantity: 1, price, status, payer: payerOf(member) },
      bank: openBankPayment(member.world, price.amountMinor, APP_LINK),
      ...(status === 'pending'
        ? { createdAt: member.world.clock.iso() }
        : { createdAt: settledAt, settledAt }),
    };
  }),
);

/**
 * `paymentsOf` above reads this only when it builds a member's list, so it must not be called
 * while this module is still loading.
 */
export const APP_LINK = 'velmolab://supply/payment-result';

export function startPayment(
  member: Member,
  facts: Pick<SupplyPayment, 'enrollment' | 'quantity' | 'price'>,
  returnTo: string,
): SupplyPayment {
  const payment: SupplyPayment = {
    ...facts,
    payer: payerOf(member),
    bank: openBankPayment(member.world, facts.price.amountMinor, returnTo),
    status: 'pending',
    createdAt: member.world.clock.iso(),
  };
  paymentsOf(member).push(payment);
  return payment;
}

/** The payment of that enrollment that the bank may still take. */
export const runningPayment = (member: Member, enrollment: Enrollment) =>
  paymentsOf(member).find((each) => each.enrollment === enrollment && each.status === 'pending');
