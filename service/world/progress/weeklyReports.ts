import { addDays, type LocalDay } from '@/lib/localDay';
import { roundTo } from '@/lib/numbers';
import { baselineBody, cycleIdOf } from '../baseline';
import type { Macros } from '../foods/food';
import { memberPart, type Member } from '../member';
import { dayAt, LAST_DAY_INDEX } from '../plan/planCalendar';
import { planSettingsOf } from '../plan/planSettings';
import { changeSinceStart, finishedWeeks, type Body } from './bodyTrend';

export interface WeeklyReport {
  /** The last day of the week it covers. */
  day: LocalDay;
  cycleId: string;
  body: Body;
  photoRun: { id: string; day: LocalDay } | null;
  savedAt: string;
  /** The day's food while the week ran, and after it was judged. */
  targetsBefore: Macros;
  targetsAfter: Macros;
  /** How often it has changed the plan: the same report sent again does not. */
  timesApplied: number;
}

export const BODY_KEYS = ['weight_kg', 'waist_cm', 'neck_cm', 'hip_cm', 'chest_cm', 'biceps_cm'] as const;

/** "solo" is in the second plan; this many weeks of the first are remembered. */
const WEEKS_OF_FIRST_PLAN = 9;
const WEEKS_BETWEEN_PHOTOS = 2;

function seededReports(member: Member): WeeklyReport[] {
  const { profile, planStartDay: startDay, role } = member;
  const start = startDay && baselineBody(member);
  if (!start || !profile || BODY_KEYS.some((key) => !start[key])) return [];

  const bodyAfter = (weeks: number): Body | null => {
    const change = changeSinceStart(member, weeks);
    if (!change) return null;
    const figures = BODY_KEYS.map((key) => [key, roundTo((start[key] ?? 0) + change[key], 1)]);
    return Object.fromEntries(figures) as Body;
  };
  const targetsAt = (weight: number) =>
    planSettingsOf({ ...profile, basic: { ...profile.basic, weight } })?.targets;

  const first = role === 'solo' ? 1 - WEEKS_OF_FIRST_PLAN : 1;
  const earlierCycle = cycleIdOf(addDays(startDay, -7 * WEEKS_OF_FIRST_PLAN));
  const reports: WeeklyReport[] = [];
  for (let weeks = first; weeks <= finishedWeeks(member); weeks++) {
    const body = bodyAfter(weeks);
    const before = bodyAfter(weeks - 1);
    const targetsBefore = before && targetsAt(before.weight_kg);
    const targetsAfter = body && targetsAt(body.weight_kg);
    if (!targetsBefore || !targetsAfter) return [];
    const day = dayAt(member, { weekIndex: weeks - 1, dayIndex: LAST_DAY_INDEX });
    const hasPhotos = ['solo', 'ward'].includes(role) && weeks % WEEKS_BETWEEN_PHOTOS === 0;
    reports.push({
      day,
      cycleId: weeks > 0 ? cycleIdOf(startDay) : earlierCycle,
      body,
      photoRun: hasPhotos ? { id: `run_${day}`, day } : null,
      savedAt: `${day}T17:00:00.000Z`,
      targetsBefore,
      targetsAfter,
      timesApplied: 1,
    });
  }
  return reports;
}

/** By the last day of the week. They outlast the plan that they were made in. */
export const weeklyReportsOf = memberPart(
  'weeklyReports',
  (member) => new Map(seededReports(member).map((report) => [report.day, report])),
);

/** Oldest first. */
export const reportsInOrder = (member: Member) =>
  [...weeklyReportsOf(member).values()].sort((a, b) => a.day.localeCompare(b.day));

export const previousReport = (member: Member, report: WeeklyReport) =>
  reportsInOrder(member).findLast(({ day }) => day < report.day);

export function bodyChange(from: Partial<Body>, to: Partial<Body>): Partial<Body> {
  const known = BODY_KEYS.flatMap((key) => {
    const [before, after] = [from[key], to[key]];
    return before === undefined || after === undefined ? [] : [[key, roundTo(after - before, 1)]];
  });
  return Object.fromEntries(known);
}
