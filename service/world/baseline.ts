/*
 * Holds the body with which a member's plan began and saves profiles without losing it. The
 * baseline is derived from the profile, so `saveProfile` has to fetch it before the new profile
 * takes the old one's place.
 */
import type { LocalDay } from '@/lib/localDay';
import { roundTo } from '@/lib/numbers';
import { memberPart, raisePersonalRevision, type Member } from './member';
import type { Profile } from './profile';
import { changeSinceStart, finishedWeeks, type Body } from './progress/bodyTrend';

/** The profile has the weight of now, and a seeded member's plan began weeks ago. */
function weightAtStart(member: Member): number | null {
  const weight = member.profile?.basic.weight;
  if (!weight) return null;
  // A weight of 78.4 now with a change of -1.6 since the start gives 80. Without a known change
  // the present weight stands.
  return roundTo(weight - (changeSinceStart(member, finishedWeeks(member))?.weight_kg ?? 0), 2);
}

/** The body as it was when the plan began. Only measurements that were missing then can be added later. */
export const baselineOf = memberPart('baseline', (member) => ({
  weightKg: weightAtStart(member),
  measurements: {
    waist: null,
    hips: null,
    chest: null,
    neck: null,
    biceps: null,
    ...member.profile?.measurements,
  },
}));

/** Without what is unknown. */
export function baselineBody(member: Member): Partial<Body> {
  const { weightKg, measurements } = baselineOf(member);
  return {
    weight_kg: weightKg || undefined,
    waist_cm: measurements.waist || undefined,
    neck_cm: measurements.neck || undefined,
    hip_cm: measurements.hips || undefined,
    chest_cm: measurements.chest || undefined,
    biceps_cm: measurements.biceps || undefined,
  };
}

export const cycleIdOf = (startDay: LocalDay) => `cycle_${startDay}`;
export const planCycleId = (member: Member) => member.planStartDay && cycleIdOf(member.planStartDay);

/** Any change of the profile changes the plan. */
export function saveProfile(member: Member, profile: Profile) {
  // An equal profile raises no revision. The comparison is of text, so the same values in another
  // key order count as a change.
  if (JSON.stringify(profile) === JSON.stringify(member.profile)) return;
  // Must come before the assignment below: a baseline first worked out after it would take the new
  // profile for the start.
  const frozen = member.planStartDay && baselineOf(member).measurements;
  member.profile = profile;
  raisePersonalRevision(member);
  if (frozen) {
    for (const part of ['waist', 'hips', 'chest', 'neck', 'biceps'] as const) {
      // Fills what is null or 0 and leaves the rest: a waist of 80 stays 80 when the profile now
      // says 76, while a missing one becomes 76.
      frozen[part] ||= profile.measurements[part];
    }
  }
}

export function planBaselineState(member: Member) {
  const start = member.planStartDay;
  if (!start) return { locked: false, measurements_complete: false, plan_start_ymd: null, baseline: null };
  const { measurements, weightKg } = baselineOf(member);
  return {
    locked: true,
    measurements_complete: Object.values(measurements).every((cm) => (cm ?? 0) > 0),
    plan_start_ymd: start,
    plan_cycle_id: planCycleId(member),
    baseline: { measurements, weight_kg: weightKg, plan_start_ymd: start },
  };
}
