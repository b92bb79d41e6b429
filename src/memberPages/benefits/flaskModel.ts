import type { BenefitTier, MemberActivity } from './referralSummary';

/**
 * How full the flask is. Each step between two neighbouring levels takes the same share of it, whatever the sum
 * between them, as their labels do.
 */
export function flaskModel({ tiers, fresh_minor }: Pick<MemberActivity, 'tiers' | 'fresh_minor'>) {
  const rising = [...tiers].sort((a, b) => a.threshold_minor - b.threshold_minor);
  const amount = Math.max(0, fresh_minor);
  const stepTo = ({ threshold_minor: high }: BenefitTier, place: number) => {
    const low = rising[place]?.threshold_minor ?? 0;
    return amount >= high ? 1 : Math.max(0, (amount - low) / Math.max(1, high - low));
  };
  const position = rising
    .slice(1)
    .map(stepTo)
    .reduce((sum, step) => sum + step, 0);
  return {
    /** Highest first. */
    tiers: [...rising].reverse(),
    fill: Math.min(1, position / Math.max(1, rising.length - 1)),
    next: rising.find(({ threshold_minor }) => threshold_minor > amount),
  };
}
