import { memberPart, raisePersonalRevision, type Member } from './member';
import type { Profile } from './profile';

/** The body as it was when the plan began. Only measurements that were missing then can be added later. */
export const baselineOf = memberPart('baseline', ({ profile }) => ({
  weightKg: profile?.basic.weight ?? null,
  measurements: { waist: null, hips: null, chest: null, neck: null, biceps: null, ...profile?.measurements },
}));

export const planCycleId = (member: Member) => `cycle_${member.planStartDay}`;

/** Any change of the profile changes the plan. */
export function saveProfile(member: Member, profile: Profile) {
  if (JSON.stringify(profile) === JSON.stringify(member.profile)) return;
  const frozen = member.planStartDay && baselineOf(member).measurements;
  member.profile = profile;
  raisePersonalRevision(member);
  if (frozen) {
    for (const part of ['waist', 'hips', 'chest', 'neck', 'biceps'] as const) {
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
