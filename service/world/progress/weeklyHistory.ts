/*
 * Builds the history of weeks, newest first, with measurements, food and step totals and targets
 * for each, and beside it the dossiers of the shown weeks that have a report. The list of weeks is
 * made first, each entry carrying its report if there is one, and the payload functions then work
 * from that entry and its seven days. The weekly totals are summed from the same day payloads that
 * are sent along with them, so the two agree.
 */
import { addDays, formatDayAndMonth, weekdayIndex, type LocalDay } from '@/lib/localDay';
import { roundTo } from '@/lib/numbers';
import { baselineBody, planCycleId } from '../baseline';
import { eveningsOf } from '../evenings';
import { MACRO_KEYS, type Macros, sumOfMacros } from '../foods/food';
import type { Member } from '../member';
import { DAY_INDICES, planDateOf, planToday, weekKeyOf } from '../plan/planCalendar';
import { settingsOf } from '../plan/planWeeks';
import { EASY_WORKOUTS } from '../plan/sessions';
import { workoutOf } from '../plan/trainingLog';
import { eatenOn } from '../seededDays';
import { sameTargets } from './verdict';
import { dossierPayload } from './weeklyDecisions';
import {
  bodyChange,
  previousReport,
  reportsInOrder,
  weeklyReportsOf,
  type WeeklyReport,
} from './weeklyReports';

interface Week {
  start: LocalDay;
  isCurrent: boolean;
  report?: WeeklyReport;
}

const WEEKDAYS = ['Пн', 'Вт', 'Ср', 'Чт', 'Пт', 'Сб', 'Вс'];
const percentOf = (actual: number, target: number) => roundTo((100 * actual) / target, 1);

/** Newest first: the plan's weeks, then those that were reported on in earlier plans. */
function weeksOf(member: Member): Week[] {
  const current = planToday(member).weekIndex;
  // With a current index of 2 this lists three weeks, down to index 0. Weeks without a report are
  // listed too.
  const ofPlan = Array.from({ length: current + 1 }, (_, back): Week => {
    const start = weekKeyOf(member, current - back);
    // Reports are keyed by the last day of their week, hence the six days added to the start.
    return { start, isCurrent: back === 0, report: weeklyReportsOf(member).get(addDays(start, 6)) };
  });
  // Reports of the running plan are already attached to its weeks above; without the filter by
  // cycle they would be listed twice.
  const earlier = reportsInOrder(member)
    .filter(({ cycleId }) => cycleId !== planCycleId(member))
    .map((report): Week => ({ start: addDays(report.day, -6), isCurrent: false, report }));
  return [...ofPlan, ...earlier.reverse()];
}

function labelOf(start: LocalDay): string {
  const end = addDays(start, 6);
  // The first seven characters are year and month. Within one month the start is a bare number,
  // and Number turns 04 into 4.
  const isOneMonth = start.slice(0, 7) === end.slice(0, 7);
  return isOneMonth
    ? `${Number(start.slice(8))}–${formatDayAndMonth(end)}`
    : `${formatDayAndMonth(start)} – ${formatDayAndMonth(end)}`;
}

/** A week without a report of its own shows the last known figures, and compares them with the start alone. */
function measurementsPayload(member: Member, { start, report }: Week) {
  const baseline = planCycleId(member) && baselineBody(member);
  const isOfPlan = !!member.planStartDay && start >= member.planStartDay;
  // Only reports from before the week count, so an old week never shows figures measured after it.
  // The baseline steps in when there are none, and an empty object when that is missing too.
  const lastKnown = reportsInOrder(member).findLast(({ day }) => day < start)?.body ?? (baseline || {});
  const current = report?.body ?? lastKnown;
  // Without a report the figures are merely carried over, so the changes stay empty instead of
  // showing a misleading 0.
  const previous = report && previousReport(member, report);
  const deltas = previous ? bodyChange(previous.body, current) : {};
  return {
    current,
    deltas,
    delta_from_previous_checkin: deltas,
    delta_from_plan_start: isOfPlan && baseline ? bodyChange(baseline, current) : undefined,
  };
}

function dayPayload(member: Member, day: LocalDay) {
  const eaten = eatenOn(member, day);
  const evening = eveningsOf(member).get(day);
  const date = planDateOf(member, day);
  // A day outside the plan has no workout to take a target from and is measured against that of an
  // easy walk.
  const stepsTarget = (date ? workoutOf(member, date) : EASY_WORKOUTS.walk).steps;
  // Null means that no steps were reported, and the percentage is then null as well; a reported 0
  // stays 0 and counts as 0 percent.
  const steps = evening?.steps ?? null;
  return {
    ymd: day,
    label: WEEKDAYS[weekdayIndex(day)],
    nutrition: {
      macros: sumOfMacros(eaten),
      confirmed_items_count: eaten.length,
    },
    has_daily_checkin: evening !== undefined,
    steps,
    steps_target: stepsTarget,
    steps_percent: steps === null ? null : percentOf(steps, stepsTarget),
  };
}

type Day = ReturnType<typeof dayPayload>;

/** Sums over the days that were logged, against the targets of just these days. */
function macrosPayload(days: Day[], targets: Macros) {
  const fed = days.filter(({ nutrition }) => nutrition.confirmed_items_count > 0);
  const figures = MACRO_KEYS.map((key) => {
    const actual = roundTo(
      fed.reduce((sum, { nutrition }) => sum + nutrition.macros[key], 0),
      2,
    );
    // Three logged days at 2000 kcal make a target of 6000, so 5400 eaten is 90 percent. With no
    // day logged the whole week is the target, which gives 0 percent and avoids dividing by zero.
    const target = targets[key] * (fed.length || days.length);
    return { key, actual, target, percent: percentOf(actual, target) };
  });
  const pick = (name: 'actual' | 'target' | 'percent') =>
    Object.fromEntries(figures.map((figure) => [figure.key, figure[name]]));
  return {
    confirmed_days: fed.length,
    actual: pick('actual'),
    target: pick('target'),
    percent: pick('percent'),
  };
}

function stepsPayload(days: Day[]) {
  const walked = days.filter(({ steps }) => steps !== null);
  const actual = walked.reduce((sum, { steps }) => sum + (steps ?? 0), 0);
  // Targets can differ from day to day, so they are added up instead of multiplied. As with food,
  // only days with steps count, or all of them if there are none.
  const target = (walked.length > 0 ? walked : days).reduce((sum, day) => sum + day.steps_target, 0);
  return { days_with_steps: walked.length, actual, target, percent: percentOf(actual, target) };
}

/**
 * The current week follows the live settings even if it already has a report. A past week without
 * a report has no known targets.
 */
const targetsIn = (member: Member, { isCurrent, report }: Week): Macros | undefined =>
  isCurrent ? settingsOf(member).targets : report?.targetsBefore;

function strategyPayload(member: Member, week: Week, earlier: Week | undefined) {
  const after = targetsIn(member, week);
  if (!after) return undefined;
  const before = earlier?.report?.targetsBefore;
  const isChanged = before !== undefined && !sameTargets(before, after);
  // The earlier report is named as the cause only if its resulting energy is what this week has.
  // If it went from 2000 to 1900 and this week has 1850, the targets count as changed, but no
  // driver is given.
  const isDecided =
    isChanged && before.kcal !== after.kcal && earlier?.report?.targetsAfter.kcal === after.kcal;
  return {
    comparison_available: before !== undefined,
    targets_changed: isChanged,
    change_drivers: isDecided ? ['weekly_kcal_adjust_changed'] : [],
    targets_before: before,
    targets_after: after,
  };
}

export function weeklyHistoryPayload(member: Member, limit: number) {
  // The full list is kept beside the shown part, so that the last shown week can still be compared
  // with the one before it.
  const weeks = weeksOf(member);
  const shown = weeks.slice(0, limit);
  return {
    weeks: shown.map((week, at) => {
      const days = DAY_INDICES.map((dayIndex) => dayPayload(member, addDays(week.start, dayIndex)));
      return {
        week_key: week.start,
        label: labelOf(week.start),
        start_ymd: week.start,
        end_ymd: addDays(week.start, 6),
        is_current: week.isCurrent,
        measurements: measurementsPayload(member, week),
        macros: macrosPayload(days, targetsIn(member, week) ?? settingsOf(member).targets),
        steps: stepsPayload(days),
        days,
        data_quality: { weekly_measurement_available: week.report !== undefined },
        strategy: strategyPayload(member, week, weeks[at + 1]),
      };
    }),
    applied_weekly_dossiers: {
      items: shown.flatMap(({ report }) => (report ? [dossierPayload(member, report)] : [])),
    },
  };
}
