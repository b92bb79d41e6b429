import { roundTo } from '@/lib/numbers';
import type { Member } from '../member';
import { planDateOf } from '../plan/planCalendar';

/** Under the names they are sent with. */
export interface Body {
  weight_kg: number;
  waist_cm: number;
  neck_cm: number;
  hip_cm: number;
  chest_cm: number;
  biceps_cm: number;
}

const STEADY: Body = { weight_kg: 0, waist_cm: 0, neck_cm: 0, hip_cm: 0, chest_cm: 0, biceps_cm: 0 };

/** What the first weeks of a plan do to the seeded members, per week. Later weeks do less. */
const WEEKLY_CHANGES: Partial<Record<Member['role'], Body>> = {
  solo: { weight_kg: -0.4, waist_cm: -0.5, neck_cm: 0, hip_cm: -0.2, chest_cm: 0.1, biceps_cm: 0.15 },
  ward: { weight_kg: -0.5, waist_cm: -0.6, neck_cm: -0.1, hip_cm: -0.5, chest_cm: -0.3, biceps_cm: -0.1 },
  trainer: { weight_kg: 0.25, waist_cm: 0.1, neck_cm: 0, hip_cm: 0.1, chest_cm: 0.3, biceps_cm: 0.2 },
  family: STEADY,
  extra: STEADY,
  family2: { weight_kg: -0.6, waist_cm: -0.8, neck_cm: -0.1, hip_cm: -0.4, chest_cm: -0.3, biceps_cm: 0 },
};
const SLOWING_WEEKS = 12;
/** No two weeks are alike: these come and go. */
const SWING_KG = 0.15;
const WAIST_SWING_CM = 0.5;

/** The plan weeks that were over when the world began. */
export const finishedWeeks = (member: Member) =>
  (member.planStartDay && planDateOf(member, member.world.firstDay)?.weekIndex) || 0;

/** How far a seeded member's body was from that of the plan's first day; `weeks` below 0 lie before it. */
export function changeSinceStart({ role }: Member, weeks: number): Body | null {
  const changes = WEEKLY_CHANGES[role];
  if (!changes) return null;
  const steps = weeks < 0 ? weeks : SLOWING_WEEKS * (1 - Math.exp(-weeks / SLOWING_WEEKS));
  const swing = Math.sin(2.4 * weeks);
  const centimetres = (change: number, swingCm = 0) => roundTo(2 * (change * steps + swingCm * swing), 0) / 2;
  return {
    weight_kg: roundTo(changes.weight_kg * steps + SWING_KG * swing, 1),
    waist_cm: centimetres(changes.waist_cm, WAIST_SWING_CM),
    neck_cm: centimetres(changes.neck_cm),
    hip_cm: centimetres(changes.hip_cm),
    chest_cm: centimetres(changes.chest_cm),
    biceps_cm: centimetres(changes.biceps_cm),
  };
}
