/*
 * Answers questions about a member's progress: the check-ins, the series for charts, the weekly
 * decision and the weekly history. The handlers store nothing; they reshape evening reviews,
 * weekly reports and photo runs kept elsewhere. The plan cycle id ties a check-in to a plan, which
 * is how those of the running plan are picked out. A member without a plan still gets check-ins
 * and a series, but an empty decision and history.
 */
import { z } from 'zod';
import { text, wholeText, ymd } from '../frame/fields';
import { route, type Area } from '../frame/route';
import { baselineBody, planCycleId } from '../world/baseline';
import { eveningsOf } from '../world/evenings';
import type { Member } from '../world/member';
import { hasPlan } from '../world/plan/planWeeks';
import { photoRunPayload, photoRunsOf } from '../world/progress/photoRuns';
import { currentDecision } from '../world/progress/weeklyDecisions';
import { weeklyHistoryPayload } from '../world/progress/weeklyHistory';
import { reportsInOrder } from '../world/progress/weeklyReports';

/** Nobody posts these: each saved evening review is one. */
function dailyCheckins(member: Member) {
  const { planStartDay } = member;
  // Days are compared as text, which works because they are written year first. The start day
  // itself belongs to the plan; an earlier evening gets no cycle id. Zero steps are kept, while an
  // empty comment is dropped.
  return [...eveningsOf(member)].map(([date, answers]) => ({
    date,
    kind: 'daily',
    plan_cycle_id: planStartDay && date >= planStartDay ? planCycleId(member) : undefined,
    sleep_1_5: answers.sleep_1_5,
    mood_1_5: answers.mood_1_5,
    energy_1_5: answers.energy_1_5,
    hunger_1_5: answers.hunger_1_5,
    adherence_1_5: answers.day_control_1_5,
    steps: answers.steps ?? undefined,
    notes: answers.comment || undefined,
  }));
}

/**
 * The cycle id is the one saved with the report, so a report of an earlier plan keeps its own.
 */
const weeklyCheckins = (member: Member) =>
  reportsInOrder(member).map(({ day, savedAt, cycleId, body }) => ({
    date: day,
    ts: savedAt,
    kind: 'weekly',
    source: 'progress_weekly_flow',
    plan_cycle_id: cycleId,
    ...body,
  }));

const params = { user_id: text };
const client = z.string().optional();

const listCheckins = route(
  'GET /progress/:user_id/checkins',
  { params, query: { limit: wholeText(1, 200), client } },
  ({ member, query }) => {
    // The sort is stable, so on a shared date the evening review stands before the weekly report.
    const newestFirst = [...dailyCheckins(member), ...weeklyCheckins(member)].sort((a, b) =>
      b.date.localeCompare(a.date),
    );
    // Without a plan the id is null and nothing is active. `limit` cuts the first list alone: with
    // 30 check-ins of this plan and a limit of 20, the second still has 30.
    const cycleId = planCycleId(member);
    return {
      checkins: newestFirst.slice(0, query.limit),
      active_checkins: newestFirst.filter(({ plan_cycle_id: id }) => cycleId !== null && id === cycleId),
    };
  },
);

/**
 * Both lists run from oldest to newest, so the cut from the end keeps the newest. A limit must be
 * at least 1, since `slice(-0)` would return the whole list. The photo fields follow `body` and so
 * win over fields of the same name in it.
 */
const readSeries = route(
  'GET /progress/:user_id/series',
  {
    params,
    query: {
      limit: wholeText(1, 1000).default(180),
      runs_limit: wholeText(1, 1000).default(50),
      dedup: z.literal('1').optional(),
      client,
    },
  },
  ({ member, query }) => ({
    weekly: reportsInOrder(member)
      .slice(-query.limit)
      .map(({ day, body, photoRun }) => ({
        date: day,
        ...body,
        photo_date: photoRun?.day,
        photo_run_id: photoRun?.id,
      })),
    runs: photoRunsOf(member).slice(-query.runs_limit).map(photoRunPayload),
    baseline: member.planStartDay && { date: member.planStartDay, ...baselineBody(member) },
  }),
);

/**
 * Having no plan is no error here: the answer is an empty object.
 */
const readDecision = route('GET /progress/:user_id/weekly-decision', { params, query: { client } }, (call) =>
  hasPlan(call.member) ? currentDecision(call.member) : {},
);

/** Goal and dates are the member's own, whatever a screen believes. */
const readHistory = route(
  'GET /progress/:user_id/weekly-history',
  {
    params,
    query: {
      limit: wholeText(1, 60).default(12),
      goal: z.string().optional(),
      plan_start_ymd: ymd.optional(),
      today_ymd: ymd.optional(),
      client,
    },
  },
  ({ member, query }) => (hasPlan(member) ? weeklyHistoryPayload(member, query.limit) : { weeks: [] }),
);

export const progressArea: Area = { routes: [listCheckins, readSeries, readDecision, readHistory] };
