/*
 * Settles pending payments by the bank's answer. A paid one multiplies the enrollment's terms by
 * the quantity, adds to the member's contributions, then opens the quota and ships the order; any
 * other final answer lets a waiting enrollment expire.
 */
import { contributionsOf } from '../connections/benefits';
import { shipOrder } from '../connections/shipments';
import type { Member } from '../member';
import { openQuota } from '../quotas';
import { bankStatus } from './bank';
import { paymentsOf, type SupplyPayment } from './payments';

/** Learns from the bank what has become of the member's payments, with all that follows from it. */
export function askBank(member: Member) {
  const { world } = member;
  for (const payment of paymentsOf(member)) {
    // Settled payments are skipped, so asking again does not accept an order twice.
    if (payment.status !== 'pending') continue;
    payment.status = bankStatus(world, payment.bank);
    if (payment.status === 'pending') continue;
    payment.settledAt = world.clock.iso();
    const { enrollment } = payment;
    if (payment.status === 'paid') acceptOrder(member, payment);
    else if (enrollment.status === 'awaiting_payment') enrollment.status = 'payment_expired';
  }
}

function acceptOrder(member: Member, { enrollment, quantity, price }: SupplyPayment) {
  const { terms, delivery } = enrollment;
  const { package_weight_g, reservation } = terms.reservation_snapshot;
  const amounts = Object.entries(reservation).map(([metric, amount]) => [metric, amount * quantity]);
  // Has to come before `openQuota` and `shipOrder`, which are handed this enrollment.
  enrollment.terms = {
    ...terms,
    target_contribution_rub: terms.target_contribution_rub * quantity,
    reservation_snapshot: {
      package_weight_g: package_weight_g * quantity,
      reservation: Object.fromEntries(amounts),
    },
  };
  if (delivery) enrollment.delivery = { ...delivery, totalRub: price.amountMinor / 100 };
  // `terms` still holds the figures for one package, so the quantity is applied once here.
  contributionsOf(member).freshMinor += terms.target_contribution_rub * quantity * 100;
  openQuota(member, enrollment);
  shipOrder(member, enrollment);
}
