/*
 * Works out what a member's contributions and invitations are worth. The contributed sum picks a
 * discount tier, and referralSummary puts that tier together with the share code, the rewards and
 * the decay rules. The sum and the code are kept as parts of the member, while the rewards are put
 * together anew at each call.
 */
import { addDays } from '@/lib/localDay';
import { memberPart, type Member } from '../member';

/** Discounts by what a member has contributed, lowest first; 250 points are 2.5 %. */
const TIERS = [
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

/**
 * The search from the end needs TIERS in ascending order, and a threshold counts as reached when
 * equalled. 1,640,000 is past 1,000,000 but short of 2,500,000, so it gives 250.
 */
export function benefitBpsOf(member: Member): number {
  const { freshMinor } = contributionsOf(member);
  return TIERS.findLast(({ threshold_minor }) => threshold_minor <= freshMinor)?.benefit_bps ?? 0;
}

/** One code for good, once the member has asked for it. */
const invitationOf = memberPart('invitation', ({ role }): { shareCode?: string } =>
  role === 'trainer' ? { shareCode: 'DMITRY-7K2' } : {},
);

export function invite(member: Member): string {
  const invitation = invitationOf(member);
  // Stored on the first call, so later calls return the same code. Until then the summary of a
  // member without one has an undefined share_code.
  invitation.shareCode ??= member.world.newId('', 6).toUpperCase();
  return invitation.shareCode;
}

/**
 * The upper bound is exclusive, so day 90 already belongs to the second bucket; null leaves the
 * last one open.
 */
const FRESHNESS = [
  { age_from_days_inclusive: 0, age_to_days_exclusive: 90, weight_bps: 10_000 },
  { age_from_days_inclusive: 90, age_to_days_exclusive: 180, weight_bps: 5000 },
  { age_from_days_inclusive: 180, age_to_days_exclusive: null, weight_bps: 0 },
];

/** Bonuses come from friends who joined; only the trainer has invited any. */
function rewardsOf({ role, world }: Member) {
  const daysFromStart = (days: number) => `${addDays(world.firstDay, days)}T06:00:00.000Z`;
  const nothing = {
    ...{ available_units: 0, reserved_units: 0, recovery_units: 0, expired_units: 0 },
    ...{ redemption_enabled: false, as_of: world.clock.iso(), history: [], returns: [] },
  };
  if (role !== 'trainer') return nothing;
  // Units last 180 days from the day they become available: those of 3 days ago expire 177 days
  // after the first day.
  const accrual = (id: string, units: number, daysAgo: number) => ({
    ...{ id, units },
    available_at: daysFromStart(-daysAgo),
    expires_at: daysFromStart(180 - daysAgo),
  });
  // The figures have to agree: 450 available and 50 reserved are the 300 and 200 of the history
  // without the cancelled 150. The next expiry, 168, is 180 less the 12 days of the oldest
  // accrual.
  return {
    ...nothing,
    ...{ available_units: 450, reserved_units: 50, expired_units: 100 },
    next_expiry: daysFromStart(168),
    history: [
      accrual('rwd_3', 300, 3),
      { ...accrual('rwd_2', 150, 8), cancelled_at: daysFromStart(-7) },
      accrual('rwd_1', 200, 12),
    ],
    returns: [{ order_id: 'ord_1', units: 50, returned_at: daysFromStart(-5) }],
  };
}

export function referralSummary(member: Member) {
  const { freshMinor } = contributionsOf(member);
  return {
    state: 'summary',
    share_code: invitationOf(member).shareCode,
    rewards: rewardsOf(member),
    member_activity: {
      benefit_bps: benefitBpsOf(member),
      fresh_minor: freshMinor,
      cycle_weight_bps: 10_000,
      tiers: TIERS,
      freshness_buckets: FRESHNESS,
      next_decay_at: freshMinor > 0 ? `${addDays(member.world.firstDay, 74)}T06:00:00.000Z` : undefined,
    },
  };
}
