/*
 * Takes a member's weekly body report and answers with the plan as it stands afterwards. A sent
 * report passes the schema, then the checks on measurements, week and photos, and reaches
 * `takeReport` once these have let it through. Two control routes prepare the ground: one starts a
 * plan in the past and fills in its reported weeks, the other leaves training days on the member
 * for a later check-in to confirm.
 */
import { z } from 'zod';
import { addDays } from '@/lib/localDay';
import { refusal } from '../frame/answer';
import { DONE } from '../frame/controls';
import { text, ymd } from '../frame/fields';
import { openRoute, route, type Area } from '../frame/route';
import { memberByEmail } from '../world/accounts';
import { baselineOf, saveProfile } from '../world/baseline';
import { memberPart, type Member } from '../world/member';
import { dayAt, LAST_DAY_INDEX, planToday } from '../world/plan/planCalendar';
import { replacePlan } from '../world/plan/planCycle';
import { weeklyCheckinsOf, weekTransitionPayload } from '../world/plan/weekTurn';
import type { Body } from '../world/progress/bodyTrend';
import { photoRunsOf } from '../world/progress/photoRuns';
import { reportWeeks, scheduleSync, takeReport } from '../world/progress/takeReport';
import { weeklyStatusPayload } from '../world/progress/verdict';
import { BODY_KEYS, reportsInOrder, weeklyReportsOf } from '../world/progress/weeklyReports';
import { dayIndexField, weekIndexField } from './planFields';

const bodySchema = z.object({
  weight_kg: z.number(),
  waist_cm: z.number(),
  neck_cm: z.number(),
  hip_cm: z.number(),
  chest_cm: z.number(),
  biceps_cm: z.number(),
});

const sentText = z.string().nullable();

/** The self-ratings and steps stand in every record as they are. Nobody entered them, so nothing here uses them. */
const checkinSchema = bodySchema.extend({
  date: ymd,
  kind: z.literal('weekly'),
  goal: sentText,
  source: z.literal('progress_weekly_flow'),
  submitted_at_ymd: ymd,
  weekly_target_source: z.enum(['current_week_due', 'previous_week_debt', 'fallback']),
  covered_week_index: weekIndexField,
  covered_week_start_ymd: ymd.nullable(),
  covered_week_end_ymd: ymd,
  photo_run_id: sentText,
  photo_date: ymd.nullable(),
  photo_front_url: sentText,
  photo_side_url: sentText,
  sleep_1_5: z.literal(4),
  adherence_1_5: z.literal(4),
  hunger_1_5: z.literal(2),
  mood_1_5: z.literal(4),
  energy_1_5: z.literal(4),
  steps: z.literal(9000),
  workout_quality: z.null(),
  notes: z.null(),
  plan_day_index: z.literal(LAST_DAY_INDEX),
  next_training_schedule_action: z.enum(['automatic', 'set_days']).optional(),
  next_training_days_pref: z.array(dayIndexField).min(1).optional(),
});

type SentCheckin = z.output<typeof checkinSchema>;

/** Days that the service confirms in place of those sent, once, while the week stays open. */
const misreadDaysOf = memberPart('misreadTrainingDays', (): { next?: number[] } => ({}));

/**
 * A week is open when the current transition names it as the target or when a check-in for it is
 * already on record, so a reported week can be sent again. Both sent dates must be the last day of
 * that week in the member's own plan.
 */
function refuseClosedWeek(member: Member, sent: SentCheckin) {
  const weekIndex = sent.covered_week_index;
  const open = weekTransitionPayload(member, planToday(member).weekIndex).weekly_checkin_target;
  const isOpen = open?.week_index === weekIndex || weeklyCheckinsOf(member).has(weekIndex);
  const end = dayAt(member, { weekIndex, dayIndex: LAST_DAY_INDEX });
  if (!member.planStartDay || !isOpen || sent.covered_week_end_ymd !== end || sent.date !== end) {
    throw refusal(409, 'weekly_checkin_not_open', 'Эта неделя пока закрыта для отчёта.');
  }
}

/**
 * The four references stand or fall together. All null means a report without photos; a run id and
 * a date with one photo URL missing gives the 422, as does an id that is not among this member's
 * runs.
 */
function photoRunNamedBy(member: Member, sent: SentCheckin) {
  const references = [sent.photo_run_id, sent.photo_date, sent.photo_front_url, sent.photo_side_url];
  if (references.every((reference) => reference === null)) return null;
  const run = photoRunsOf(member).find(({ id }) => id === sent.photo_run_id);
  if (!run || run.day !== sent.photo_date || references.includes(null)) {
    throw refusal(422, 'photo_run_unknown', 'Фото не найдены. Загрузи их ещё раз.');
  }
  return { id: run.id, day: run.day };
}

/**
 * Reads the member as they are at the moment of the call, so the check-in calls it after
 * `takeReport`; earlier, it would describe the state before the report.
 */
function planSync(member: Member) {
  const transition = weekTransitionPayload(member, planToday(member).weekIndex);
  return {
    version: 'weekly_checkin_plan_sync_v1',
    source: 'week_transition_resolver',
    applied: true,
    user_id: member.userId,
    personal_revision: member.personalRevision,
    plan_delta: {
      week_transition: transition,
      weekly_status: weeklyStatusPayload(member) ?? {},
      needs_weekly_checkin: transition.needs_weekly_checkin,
      next_week_preview_lazy: false,
      next_week_plan_lazy: true,
    },
  };
}

/**
 * The whole check-in also fits the type `Body`, so without this its dates, photo URLs and ratings
 * would travel into the report.
 */
const pickBody = (sent: Body) =>
  Object.fromEntries(BODY_KEYS.map((key) => [key, sent[key]])) as unknown as Body;

const checkIn = route(
  'POST /progress/:user_id/checkin',
  { params: { user_id: text }, body: checkinSchema },
  ({ member, body: sent }) => {
    if (BODY_KEYS.some((key) => sent[key] <= 0)) {
      throw refusal(422, 'measurement_out_of_range', 'Замеры должны быть больше нуля.');
    }
    refuseClosedWeek(member, sent);
    const weekIndex = sent.covered_week_index;
    // Repeats go and the order becomes numeric: [4, 0, 4, 2] turns into [0, 2, 4]. Without the
    // field the value stays undefined, and the answer then has no schedule sync.
    const trainingDays =
      sent.next_training_days_pref && [...new Set(sent.next_training_days_pref)].sort((a, b) => a - b);
    const misread = misreadDaysOf(member);
    // Days left by the control count just when the report names days too; otherwise they wait for
    // a later one. An empty list left there counts as well, because an array is truthy.
    const confirmed = trainingDays && misread.next;
    if (confirmed) misread.next = undefined;
    const photoRun = photoRunNamedBy(member, sent);
    const report = { day: sent.date, weekIndex, body: pickBody(sent), photoRun, trainingDays };
    // The report carries the days that were sent; the planted ones appear in the answer alone, and
    // their use is what sets `keepOpen`.
    takeReport(member, report, { keepOpen: confirmed !== undefined });

    const sync = trainingDays && scheduleSync(member, weekIndex);
    return {
      training_days_pref_sync: sync && { ...sync, training_days_pref: confirmed ?? sync.training_days_pref },
      plan_sync: planSync(member),
    };
  },
);

const startingPoint = (body: Body) => ({
  weightKg: body.weight_kg,
  measurements: {
    waist: body.waist_cm,
    hips: body.hip_cm,
    chest: body.chest_cm,
    neck: body.neck_cm,
    biceps: body.biceps_cm,
  },
});

/** A new plan that began with the first of these bodies; each of the others was reported a week later. */
const reportPastWeeks = openRoute(
  'POST /__control/progress/weeks',
  {
    body: z.strictObject({
      email: text,
      bodies: z.array(bodySchema.partial()).min(1).max(200),
      day_index: dayIndexField.default(2),
    }),
  },
  ({ world, body: { email, bodies, day_index: dayIndex } }) => {
    const member = memberByEmail(world, email);
    const { profile } = member;
    if (!profile) throw refusal(409, 'profile_missing');
    const { waist, neck, hips, chest, biceps } = profile.measurements;
    let body: Body = {
      weight_kg: profile.basic.weight ?? 70,
      waist_cm: waist ?? 80,
      neck_cm: neck ?? 36,
      hip_cm: hips ?? 98,
      chest_cm: chest ?? 95,
      biceps_cm: biceps ?? 32,
    };
    // Each body inherits from the one before: `{ weight_kg: 80 }` followed by `{ waist_cm: 78 }`
    // gives a second body with weight 80 and waist 78. The first inherits from the profile.
    const filled = bodies.map((changed) => (body = { ...body, ...changed }));
    const [first, ...reported] = filled;

    // Three bodies make two reports, so with day 2 the plan starts 7 * 2 + 2 = 16 days ago.
    const startDay = addDays(world.clock.today(), -7 * reported.length - dayIndex);
    replacePlan(member, startDay);
    // What belongs to the earlier plan goes before `reportWeeks` writes; cleared after it, the new
    // reports would be lost too.
    for (const part of [weeklyReportsOf, photoRunsOf]) part.forget(member);
    weeklyReportsOf(member).clear();
    weeklyCheckinsOf(member).clear();
    saveProfile(member, { ...profile, basic: { ...profile.basic, weight: first?.weight_kg ?? null } });
    Object.assign(baselineOf(member), first && startingPoint(first));
    reportWeeks(member, startDay, reported);
    return { plan_start_ymd: startDay };
  },
);

const misreadDays = openRoute(
  'POST /__control/progress/misread-days',
  { body: z.strictObject({ email: text, days: z.array(z.int()) }) },
  ({ world, body }) => {
    misreadDaysOf(memberByEmail(world, body.email)).next = body.days;
    return DONE;
  },
);

export const weeklyCheckinArea: Area = {
  routes: [checkIn],
  controls: [reportPastWeeks, misreadDays],
  describe: (member) => ({ weekly_reports: reportsInOrder(member) }),
};
