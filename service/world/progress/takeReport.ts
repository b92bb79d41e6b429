import { addDays, type LocalDay } from '@/lib/localDay';
import { planCycleId, saveProfile } from '../baseline';
import { raisePersonalRevision, type Member } from '../member';
import { settingsOf } from '../plan/planWeeks';
import { trainingDaysOf, weeklyCheckinsOf } from '../plan/weekTurn';
import type { Body } from './bodyTrend';
import { reportsInOrder, weeklyReportsOf, type WeeklyReport } from './weeklyReports';

interface SentReport extends Pick<WeeklyReport, 'day' | 'body' | 'photoRun'> {
  weekIndex: number;
  /** Chosen for the week after; without a choice the days stay. */
  trainingDays?: number[];
}

/**
 * An old weight in the profile would make the app refuse whoever has really lost much. Measurements only fill its
 * gaps, about which the app would go on asking.
 */
function completeProfile(member: Member) {
  const body = reportsInOrder(member).at(-1)?.body;
  const { profile } = member;
  if (!profile || !body?.weight_kg) return;
  const { waist, hips, chest, neck, biceps } = profile.measurements;
  saveProfile(member, {
    ...profile,
    basic: { ...profile.basic, weight: body.weight_kg },
    measurements: {
      waist: waist ?? body.waist_cm,
      hips: hips ?? body.hip_cm,
      chest: chest ?? body.chest_cm,
      neck: neck ?? body.neck_cm,
      biceps: biceps ?? body.biceps_cm,
    },
  });
}

/** Ends the week. The next one follows the new days; without a choice it keeps those that hold now. */
function closeWeek(member: Member, weekIndex: number, chosen: number[] | undefined) {
  const checkins = weeklyCheckinsOf(member);
  const earlier = checkins.get(weekIndex);
  const trainingDays = chosen ?? (earlier ?? checkins.get(weekIndex - 1))?.trainingDays;
  if (earlier && String(earlier.trainingDays) === String(trainingDays)) return;
  checkins.set(weekIndex, { trainingDays });
  raisePersonalRevision(member);
}

/** The later report of a week replaces the earlier. With `keepOpen` it is stored, but the week waits for its days. */
export function takeReport(member: Member, sent: SentReport, { keepOpen = false } = {}) {
  const { weekIndex, trainingDays, ...facts } = sent;
  const reports = weeklyReportsOf(member);
  const earlier = reports.get(sent.day);
  const revisionBefore = member.personalRevision;
  const targetsBefore = earlier?.targetsBefore ?? settingsOf(member).targets;
  const report: WeeklyReport = {
    ...facts,
    cycleId: planCycleId(member) ?? '',
    savedAt: member.world.clock.iso(),
    targetsBefore,
    targetsAfter: targetsBefore,
    timesApplied: earlier?.timesApplied ?? 0,
  };
  reports.set(sent.day, report);
  completeProfile(member);
  const isNewest = reportsInOrder(member).at(-1) === report;
  report.targetsAfter = earlier && !isNewest ? earlier.targetsAfter : settingsOf(member).targets;
  if (!keepOpen) closeWeek(member, weekIndex, trainingDays);
  if (member.personalRevision !== revisionBefore) report.timesApplied += 1;
}

export function scheduleSync(member: Member, weekIndex: number) {
  return {
    ok: true,
    target_week_index: weekIndex + 1,
    training_days_pref: trainingDaysOf(member, weekIndex + 1),
  };
}

/** As if the member had reported at the end of each week since `startDay`. */
export function reportWeeks(member: Member, startDay: LocalDay, bodies: Body[]) {
  bodies.forEach((body, weekIndex) => {
    takeReport(member, { day: addDays(startDay, 7 * weekIndex + 6), weekIndex, body, photoRun: null });
  });
}
