import { memberPart, type Member } from '../member';

/** Discounts by what a member has contributed, lowest first; 250 points are 2.5 %. */
export const TIERS = [
  { level: 1, benefit_bps: 0, threshold_minor: 0 },
  { level: 2, benefit_bps: 250, threshold_minor: 1_000_000 },
  { level: 3, benefit_bps: 500, threshold_minor: 2_500_000 },
  { level: 4, benefit_bps: 750, threshold_minor: 5_000_000 },
  { level: 5, benefit_bps: 1000, threshold_minor: 10_000_000 },
];

/** What the member has contributed; paid orders add to it. */
export const contributionsOf = memberPart('contributions', ({ role }) => ({
  freshMinor: role === 'trainer' ? 1_640_000 : 0,
}));

export function benefitBpsOf(member: Member): number {
  const { freshMinor } = contributionsOf(member);
  return TIERS.findLast(({ threshold_minor }) => threshold_minor <= freshMinor)?.benefit_bps ?? 0;
}
