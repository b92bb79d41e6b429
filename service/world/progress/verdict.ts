/*
 * Compares a weekly report with the one before it and turns the change in weight or waist into
 * progress, stall or regress, depending on the member's goal. The weekly status carries that
 * verdict for the newest report, unless the report predates the world's first day.
 */
import { MACRO_KEYS, type Macros } from '../foods/food';
import type { Member } from '../member';
import { planSettingsOf, type PlanSettings } from '../plan/planSettings';
import type { Body } from './bodyTrend';
import { bodyChange, previousReport, reportsInOrder, type WeeklyReport } from './weeklyReports';

type Verdict = 'progress' | 'stall' | 'regress';

const NOTICEABLE_KG = 0.2;
const NOTICEABLE_CM = 0.5;
const STEADY_KG = 0.7;

function judge(goal: PlanSettings['goal'], { weight_kg: kg = 0, waist_cm: cm = 0 }: Partial<Body>): Verdict {
  // Holding weight knows no stall: 0.7 kg either way is still progress, 0.8 kg is a regress.
  if (goal === 'maintain') return Math.abs(kg) <= STEADY_KG ? 'progress' : 'regress';
  // A positive figure means a move towards the goal: on a cut, −0.3 kg becomes 0.3 and passes the
  // 0.2 threshold. Recomposition goes by the waist alone.
  const gained = goal === 'gain' ? kg : goal === 'cut' ? -kg : -cm;
  const noticeable = goal === 'recomp' ? NOTICEABLE_CM : NOTICEABLE_KG;
  if (gained >= noticeable) return 'progress';
  return gained <= -noticeable ? 'regress' : 'stall';
}

/** Whether a week's measurements moved towards the goal. */
export function verdictOf(member: Member, report: WeeklyReport): Verdict {
  const goal = planSettingsOf(member.profile)?.goal ?? 'maintain';
  const previous = previousReport(member, report);
  // A first report has nothing to compare with, so both changes count as 0: progress when
  // maintaining, a stall for the other goals.
  return judge(goal, previous ? bodyChange(previous.body, report.body) : {});
}

/** The plan tells of it once a report has been sent since the world began. */
export function weeklyStatusPayload(member: Member) {
  const newest = reportsInOrder(member).at(-1);
  return newest && newest.day >= member.world.firstDay ? { status: verdictOf(member, newest) } : undefined;
}

export const sameTargets = (a: Macros, b: Macros) => MACRO_KEYS.every((key) => a[key] === b[key]);
