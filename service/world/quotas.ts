import { daysBetween, type LocalDay } from '@/lib/localDay';
import { memberPart, type Member } from './member';
import { enrollmentsOf, lastDayOf, type Enrollment } from './supply/enrollments';
import { metricsIn, PERIOD_DAYS, type QuotaMetrics } from './supply/programmes';

/** What a supply programme grants a member for a period. The app tells its kind by the words in its ids and titles. */
interface SupplyQuota {
  enrollment_id: string;
  program_id: string;
  program_title: string;
  item_id: string;
  item_title: string;
  tier_id?: string;
  tier_title: string;
  status: string;
  joined_at?: string;
  /** The last day, included. */
  period_end?: LocalDay;
  total: QuotaMetrics;
  used: QuotaMetrics;
  remain: QuotaMetrics;
}

/** In the order to show. */
export const quotasOf = memberPart('quotas', (member): SupplyQuota[] =>
  enrollmentsOf(member)
    .filter(({ status }) => status === 'active')
    .map((enrollment) => quotaOf(member, enrollment)),
);

/** Opened by an enrollment and used up evenly until the world's first day. */
function quotaOf({ world }: Member, enrollment: Enrollment): SupplyQuota {
  const { id, choice, firstDay, terms } = enrollment;
  const total: QuotaMetrics = terms.reservation_snapshot.reservation;
  const usedShare = Math.max(0, daysBetween(firstDay, world.firstDay)) / PERIOD_DAYS;
  const used: QuotaMetrics = {};
  const remain: QuotaMetrics = {};
  for (const metric of metricsIn(total)) {
    const amount = total[metric] ?? 0;
    used[metric] = Math.round(amount * usedShare);
    remain[metric] = amount - used[metric];
  }
  return {
    enrollment_id: id,
    program_id: choice.program_id,
    program_title: terms.program.title,
    item_id: choice.item_id,
    item_title: terms.item.title,
    tier_id: choice.tier_id,
    tier_title: terms.tier.title,
    status: 'active',
    joined_at: `${firstDay}T09:00:00.000Z`,
    period_end: lastDayOf(enrollment),
    total,
    used,
    remain,
  };
}

/** The period begins with the payment, not with the draft. */
export function openQuota(member: Member, enrollment: Enrollment) {
  const quotas = quotasOf(member);
  enrollment.status = 'active';
  enrollment.firstDay = member.world.clock.today();
  quotas.push({ ...quotaOf(member, enrollment), joined_at: member.world.clock.iso() });
}

const isRunning = ({ world }: Member, { status, period_end }: SupplyQuota) =>
  status === 'active' && (!period_end || period_end >= world.clock.today());

export const runningQuotas = (member: Member, programId: string) =>
  quotasOf(member).filter((quota) => quota.program_id === programId && isRunning(member, quota));

/** With those whose period is over. */
export const quotaRecords = (member: Member) =>
  quotasOf(member).map((quota) => (isRunning(member, quota) ? quota : { ...quota, status: 'expired' }));
