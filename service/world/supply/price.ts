/*
 * Puts together a price from a contribution, a delivery fee and discounts that the caller has
 * already worked out. With 300000 and 30000 kopecks and discounts of 30000 and 13500, the gross is
 * 330000 and the amount 286500.
 */
import { createHash } from 'node:crypto';

/** In kopecks. */
export interface Price {
  code: string | null;
  promotionMinor: number;
  personalMinor: number;
  grossMinor: number;
  amountMinor: number;
  /** Changes with any figure. */
  calculationId: string;
}

export interface PricedParts {
  enrollmentId: string;
  /** The only part that is discounted. */
  contributionMinor: number;
  feeMinor: number;
}

/**
 * Rounds because 19.99 * 100 gives 1998.9999999999998.
 */
export const toMinor = (rub: number) => Math.round(rub * 100);

/** For whoever was shown no discount. */
export const fullPrice = (parts: PricedParts): Price => priceOf(parts, null, 0, 0);

export function priceOf(parts: PricedParts, code: string | null, promotion: number, personal: number): Price {
  const grossMinor = parts.contributionMinor + parts.feeMinor;
  const figures = {
    code,
    promotionMinor: promotion,
    personalMinor: personal,
    grossMinor,
    amountMinor: grossMinor - promotion - personal,
  };
  // With the enrollment's id inside, equal figures for two enrollments still get different ids.
  const content = JSON.stringify([parts.enrollmentId, figures]);
  return { ...figures, calculationId: createHash('sha256').update(content).digest('hex') };
}
