/*
 * Gathers what a coach follows over time: body values, weekly reports and lifted weights. Single
 * measurements are kept here by day, while weekly reports and workouts are read from their own
 * stores and reshaped. Saving a report first works out which day it is due, then files it under
 * the newest due day already reached.
 */
import { addDays, daysBetween, type LocalDay } from '@/lib/localDay';
import { memberPart, type Member } from '../member';
import { planDateOf } from '../plan/planCalendar';
import type { Body } from '../progress/bodyTrend';
import { bodyFatPercent, buildOf, photoRunsOf } from '../progress/photoRuns';
import { takeReport } from '../progress/takeReport';
import { reportsInOrder, type WeeklyReport } from '../progress/weeklyReports';
import { newRevision } from './links';
import { workoutsOf, type CoachingWorkout } from './workouts';

/**
 * `null` stands for a value that was not taken.
 */
type BodyValues = Record<keyof Body, number | null>;

const NOTHING: BodyValues = {
  weight_kg: null,
  waist_cm: null,
  neck_cm: null,
  hip_cm: null,
  chest_cm: null,
  biceps_cm: null,
};

/** Between the weekly reports the ward has stepped on the scales now and then. */
function seededMeasurements(member: Member) {
  const weight = member.profile?.basic.weight;
  if (member.role !== 'ward' || !weight) return [];
  const past: [daysAgo: number, values: Partial<BodyValues>][] = [
    [12, { weight_kg: weight + 0.6 }],
    [8, { weight_kg: weight + 0.4, waist_cm: 76.5 }],
    [1, { weight_kg: weight - 0.2 }],
  ];
  return past.map(([daysAgo, values]) => ({
    day: addDays(member.world.firstDay, -daysAgo),
    revision: newRevision(member),
    values: { ...NOTHING, ...values },
  }));
}

/**
 * Keyed by day, so there is one measurement a day and a later one replaces it.
 */
export const measurementsOf = memberPart(
  'coachingMeasurements',
  (member) => new Map(seededMeasurements(member).map((measurement) => [measurement.day, measurement])),
);

/** Newest first. */
export function bodyHistory(member: Member) {
  const single = [...measurementsOf(member).values()].map(({ day, revision, values }) => ({
    kind: 'measurement' as const,
    date: day,
    revision,
    ...values,
  }));
  // Weekly reports get their revision from the time they were saved, in milliseconds.
  const weekly = reportsInOrder(member).map(({ day, savedAt, body }) => ({
    kind: 'weekly' as const,
    date: day,
    revision: Date.parse(savedAt),
    ...body,
  }));
  // The sort is stable, so on a day with both kinds the single measurement comes before the weekly
  // report.
  return [...single, ...weekly].sort((a, b) => b.date.localeCompare(a.date));
}

const PHOTO_PATH = '/coaching/workspace/progress/photo';
export const VIEWS = ['front', 'side'] as const;

function reportPayload(member: Member, report: WeeklyReport, withPhotos: boolean) {
  const height = member.profile?.basic.height;
  // The report holds only a reference to its photos. If no run with that id is found, both the
  // body fat and the photo paths are left empty.
  const run = photoRunsOf(member).find(({ id }) => id === report.photoRun?.id);
  const pathOf = (view: (typeof VIEWS)[number]) =>
    `${PHOTO_PATH}?ward_id=${encodeURIComponent(member.userId)}&run_id=${run?.id}&view=${view}`;
  // `withPhotos` withholds only the paths; the body fat derived from the run is still given.
  return {
    date: report.day,
    ...report.body,
    bmi: height ? buildOf({ heightCm: height, body: report.body }).BMI : null,
    bodyfat_percent: run ? bodyFatPercent(run) : null,
    photos: run && withPhotos ? { front: pathOf('front'), side: pathOf('side') } : undefined,
  };
}

export const weeklyReportsPayload = (member: Member, withPhotos: boolean) =>
  reportsInOrder(member)
    .map((report) => reportPayload(member, report, withPhotos))
    .reverse();

/** A week after the last one; for a member without any, the last day of the plan week. */
export function nextReportDay(member: Member): LocalDay {
  const last = reportsInOrder(member).at(-1);
  const today = member.world.clock.today();
  if (last) return addDays(last.day, 7);
  const date = member.planStartDay && planDateOf(member, today);
  // Day indexes count from 0, so on index 2 the report is due in four days and on index 6 today.
  return date ? addDays(today, 6 - date.dayIndex) : today;
}

/** The newest week that is over counts; whoever was late for several reports once. */
export function saveWeeklyReport(
  member: Member,
  { body, photoRun }: Pick<WeeklyReport, 'body' | 'photoRun'>,
) {
  const due = nextReportDay(member);
  // Rounds down: a report due 10 days ago is one week late and is filed 7 days after the due day,
  // 3 days ago. One handed in 3 days early gives -1 and falls on the due day a week before.
  const weeksLate = Math.floor(daysBetween(due, member.world.clock.today()) / 7);
  const day = addDays(due, 7 * weeksLate);
  const weekIndex = planDateOf(member, day)?.weekIndex ?? 0;
  takeReport(member, { day, weekIndex, body, photoRun }, { keepOpen: !member.planStartDay });
}

function liftedSets({ day, snapshot, report }: CoachingWorkout) {
  return snapshot.flatMap(({ exercise }, at) => {
    // Sets belong to an exercise by its position in the snapshot. Sets with no repetitions, or
    // with 0, are left out.
    const sets = (report?.sets ?? [])
      .filter((set) => set.exercise_index === at && set.reps)
      .map(({ load_kg, reps }) => ({ actual_weight_kg: load_kg, actual_reps: reps ?? null }));
    // One set with a weight keeps the whole exercise, including its sets without a weight. An
    // exercise done entirely without weights does not appear.
    return sets.some((set) => set.actual_weight_kg !== null)
      ? [{ day_ymd: day, exercise_title: exercise.name, sets }]
      : [];
  });
}

/** Newest first. */
export const strengthHistory = (member: Member) =>
  [...workoutsOf(member).values()]
    .filter(({ report }) => report)
    .sort((a, b) => b.day.localeCompare(a.day))
    .flatMap(liftedSets);
