/*
 * Derives a member's event feed and list of acceptances from payments and quotas. It stores
 * nothing, so both lists follow the current state of those records at each call. A payment gives
 * one entry or two, a quota at most one, and the feed is then sorted by date.
 */
import { addDays } from '@/lib/localDay';
import type { Member } from '../member';
import { quotasOf } from '../quotas';
import { PERIOD_DAYS } from '../supply/programmes';
import { paymentsOf, type SupplyPayment } from '../supply/payments';

const titlesOf = ({ enrollment: { terms } }: SupplyPayment) => ({
  program_title: terms.program.title,
  item_title: terms.item.title,
  tier_title: terms.tier.title,
});

/**
 * A failed payment shares its category with a cancelled one; payment_status in the entry still
 * tells them apart.
 */
const CATEGORIES = {
  paid: 'payment_paid',
  pending: 'payment_pending',
  expired: 'payment_expired',
  cancelled: 'payment_cancelled',
  failed: 'payment_cancelled',
};

function paymentEntries(payment: SupplyPayment) {
  const { bank, status, price, enrollment, createdAt, settledAt } = payment;
  // A payment that hasn't settled is dated by its creation, so its entry can move in the feed once
  // it settles.
  const date = settledAt ?? createdAt;
  const entry = {
    ...{ id: `hst_${bank.id}`, date, category: CATEGORIES[status] },
    ...{ payment_status: status, payment_id: bank.id, amount_rub: price.amountMinor / 100, currency: 'RUB' },
    ...titlesOf(payment),
  };
  if (status !== 'paid') return [entry];
  const joined = {
    ...{ id: `hst_${enrollment.id}`, date, category: 'enrollment', title: 'Участие подключено' },
    ...{ subtitle: enrollment.terms.program.title, enrollment_id: enrollment.id },
    details: `${enrollment.terms.item.title}, уровень ${enrollment.terms.tier.title}`,
  };
  // Both entries carry the same date, and the sort in historyOf is stable, so the enrollment stays
  // above its payment.
  return [joined, entry];
}

/** A quota is worth a note once half of its period is over. */
function quotaEntries(member: Member) {
  const today = member.world.clock.today();
  return quotasOf(member).flatMap(({ enrollment_id, program_title, period_end }) => {
    // A quota without an end has no middle and gives no entry. The date is counted back from the
    // end of the period, and the entry appears on the middle day itself.
    const middle = period_end && addDays(period_end, -PERIOD_DAYS / 2);
    if (!middle || middle > today) return [];
    return {
      ...{ id: `hst_half_${enrollment_id}`, date: `${middle}T06:00:00.000Z`, category: 'quota' },
      ...{ title: 'Прошла половина периода', subtitle: program_title, enrollment_id },
    };
  });
}

/** Newest first. */
export const historyOf = (member: Member) =>
  [...paymentsOf(member).toReversed().flatMap(paymentEntries), ...quotaEntries(member)].sort((a, b) =>
    b.date.localeCompare(a.date),
  );

/** One for each payment prepared, newest first. */
export const acceptancesOf = (member: Member) =>
  paymentsOf(member)
    .map((payment) => ({
      id: `acc_${payment.bank.id}`,
      accepted_at: payment.createdAt,
      ...titlesOf(payment),
      ...payment.payer,
      enrollment_id: payment.enrollment.id,
      payment_status: payment.status,
      enrollment_status: payment.enrollment.status,
    }))
    .reverse();
