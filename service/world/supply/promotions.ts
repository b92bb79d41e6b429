/*
 * Works out a member's discounts. The code's discount comes off the contribution first, then the
 * personal benefit is taken from what remains, and `priceOf` adds the delivery fee, which neither
 * of them touches. A code that cannot be used throws a refusal instead of giving the full price.
 */
import { refusal } from '../../frame/answer';
import { benefitBpsOf } from '../connections/benefits';
import type { Member } from '../member';
import { worldPart } from '../world';
import { paymentsOf } from './payments';
import { priceOf, toMinor, type Price, type PricedParts } from './price';

interface Promotion {
  percent?: number;
  rub?: number;
  /** The code of the refusal that whoever tries it gets. */
  refused_with?: string;
}

export const promotionsOf = worldPart(
  'promotions',
  () =>
    new Map<string, Promotion>([
      ['VELMO10', { percent: 10 }],
      ['MINUS300', { rub: 300 }],
      ['SUMMER24', { refused_with: 'promotion_outside_period' }],
      ['FIRST100', { refused_with: 'promotion_total_limit_reached' }],
      ['GIFTONLY', { refused_with: 'promotion_no_eligible_amount' }],
    ]),
);

/** Something is always left to pay. */
const LEAST_CONTRIBUTION_MINOR = 100;

function promotionMinor(member: Member, code: string, { enrollmentId, contributionMinor }: PricedParts) {
  const promotion = promotionsOf(member.world).get(code);
  if (!promotion) throw refusal(409, 'promotion_not_active');
  if (promotion.refused_with) throw refusal(409, promotion.refused_with);
  // A paid or pending payment for another enrollment uses up the code; the same enrollment may try
  // it again.
  const isUsedUp = paymentsOf(member).some(
    ({ price, status, enrollment }) =>
      price.code === code && enrollment.id !== enrollmentId && (status === 'paid' || status === 'pending'),
  );
  if (isUsedUp) throw refusal(409, 'promotion_account_limit_reached');
  const { percent = 0, rub = 0 } = promotion;
  const discount = Math.floor((contributionMinor * percent) / 100) + toMinor(rub);
  // 300 roubles off a contribution of 20000 kopecks gives 19900, not 30000.
  return Math.min(discount, contributionMinor - LEAST_CONTRIBUTION_MINOR);
}

/** With the member's own benefit and, when there is a code, its discount. */
export function discountedPrice(member: Member, parts: PricedParts, code: string | null): Price {
  const promotion = code ? promotionMinor(member, code, parts) : 0;
  // In basis points, rounded down: 500 on 270000 kopecks is 13500.
  const personal = Math.floor(((parts.contributionMinor - promotion) * benefitBpsOf(member)) / 10_000);
  return priceOf(parts, code, promotion, personal);
}
