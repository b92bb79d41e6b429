/*
 * Serves the week plan of a member in two ways, as a plain read and as a tagged snapshot for one
 * person or a family, and lets tests steer it through control routes. Both reads pick the week
 * with weekAskedFor; the snapshot route adds a readiness state for the personal scope and passes
 * on the tag the client holds. The controls change the start day, that state, the revision or the
 * check-ins, which later reads then show.
 */
import { z } from 'zod';
import { addDays } from '@/lib/localDay';
import { Answer, refusal } from '../frame/answer';
import { DONE } from '../frame/controls';
import { repeated, text, wholeText } from '../frame/fields';
import { openRoute, route, type Area } from '../frame/route';
import { memberByEmail } from '../world/accounts';
import { activeFamilyOf } from '../world/family/family';
import { familyWeekPayload } from '../world/family/familyWeekPayload';
import { memberPart, raisePersonalRevision, type Member } from '../world/member';
import { planToday } from '../world/plan/planCalendar';
import { replacePlan } from '../world/plan/planCycle';
import { planPayload } from '../world/plan/planPayload';
import { snapshotAnswer } from '../world/plan/planSnapshot';
import { hasPlan } from '../world/plan/planWeeks';
import { weeklyCheckinsOf } from '../world/plan/weekTurn';
import { photoRunsOf } from '../world/progress/photoRuns';
import { weeklyReportsOf } from '../world/progress/weeklyReports';
import { dayIndexField, LAST_WEEK_INDEX, weekIndexField } from './planFields';

const bit = z.enum(['0', '1']);
const truth = z.enum(['true', 'false']);
/**
 * Plain digits with an optional fraction: 60.5 passes, while -1, .5, 1e3 and an empty text do not.
 */
const decimal = z.string().regex(/^\d+(\.\d+)?$/);
const weekIndexText = wholeText(0, LAST_WEEK_INDEX);

/**
 * Checked, then ignored. Screens word the same member differently, or leave things out, so a plan that
 * followed these would flip between screens. The stored profile and strength goal decide.
 */
const profileEcho = z
  .object({
    goal: z.enum(['recomp', 'cut', 'gain', 'maintenance', 'maintain']),
    weight_kg: decimal.refine((value) => Number(value) > 0),
    days_per_week: decimal.refine((value) => Number(value) <= 7),
    experience: z.enum(['beginner', 'intermediate', 'advanced']),
    equipment: z.enum(['none', 'gym', 'home_basic']),
    returning: z.enum(['none', '2_4w', '1_3m', '3m_plus']),
    training_days_pref: z.string().regex(/^[0-6](,[0-6])*$/),
    avoid_foods: repeated(text),
    strength_focus_enabled: truth,
    strength_exercise_id: z.string(),
    strength_knows_current_level: truth,
    strength_current_weight_kg: decimal,
    strength_current_extra_weight_kg: decimal,
    strength_current_reps: decimal,
    strength_goal_weight_kg: decimal,
    strength_goal_extra_weight_kg: decimal,
    strength_goal_reps: decimal,
  })
  .partial().shape;

const SNAPSHOT_STATES = ['ready', 'pending', 'rebuilding'] as const;
/**
 * Kept per member and changed in place by setSnapshotState. Only the personal snapshot looks at
 * it, so GET /plan and the family scope answer whatever the state is.
 */
const snapshotOf = memberPart('snapshotState', (): { state: (typeof SNAPSHOT_STATES)[number] } => ({
  state: 'ready',
}));

/**
 * auto_week=1 wins over a named week. With current week 2, auto_week=1 and week_index=0 give 2,
 * while auto_week=0 and week_index=0 give 0, because ?? lets zero through; with neither, it is 2.
 */
function weekAskedFor(member: Member, query: { auto_week?: string; week_index?: number }): number {
  const current = planToday(member).weekIndex;
  return query.auto_week === '1' ? current : (query.week_index ?? current);
}

const readPlan = route(
  'GET /plan',
  {
    query: {
      user_id: text,
      week_index: weekIndexText.optional(),
      auto_week: z.literal('1').optional(),
      planner: z.literal('v2').optional(),
      debug: bit.optional(),
      view: z.enum(['mobile_plan', 'plan_tab_compact']).optional(),
      include_next_week_preview: bit.optional(),
      snapshot_contract: z.literal('personal_mobile_v1').optional(),
      ...profileEcho,
    },
  },
  ({ member, query }) => planPayload(member, weekAskedFor(member, query), query.view),
);

const readSnapshot = route(
  'GET /v2/plan/snapshot',
  {
    query: {
      scope: z.enum(['personal', 'family']),
      week_index: weekIndexText,
      auto_week: bit,
      planner: z.literal('v2'),
      view: z.enum(['mobile_plan', 'family_viewer_compact']),
      family_id: text.optional(),
    },
    headers: { 'if-none-match': z.string().optional() },
  },
  ({ member, query, headers }) => {
    if (query.scope === 'family') {
      // Without family_id the member's own active family is meant. The id of another family gets
      // the same 404 as having none.
      const family = activeFamilyOf(member);
      if (!family || (query.family_id ?? family.id) !== family.id)
        throw refusal(404, 'plan_snapshot_not_found');
      // The week is counted from the owner's plan, so members who ask for the current week get the
      // same one whatever their own start days.
      const week = familyWeekPayload(
        family,
        member,
        weekAskedFor(family.owner, query),
        'family_viewer_compact',
      );
      return snapshotAnswer(member, 'family', week, headers['if-none-match']);
    }
    const { state } = snapshotOf(member);
    if (state === 'rebuilding') throw refusal(409, 'plan_snapshot_rebuilding');
    // The header tells the client which revision to wait for. hasPlan is asked before planPayload,
    // so a member without a plan gets this 404 as well.
    if (state === 'pending' || !hasPlan(member)) {
      const revision = { 'X-Plan-Personal-Revision': String(member.personalRevision) };
      return new Answer(404, { detail: { code: 'plan_snapshot_not_found' } }, revision);
    }
    // The view is not passed on: for a personal snapshot it is checked but does not shape the
    // payload.
    const plan = planPayload(member, weekAskedFor(member, query));
    return snapshotAnswer(member, 'personal', plan, headers['if-none-match']);
  },
);

/** A new plan in which today is that day, with fitting reports; the clock stays, so service and phone agree on it. */
const moveToDay = openRoute(
  'POST /__control/plan/day',
  { body: z.strictObject({ email: text, week_index: weekIndexField, day_index: dayIndexField }) },
  ({ world, body }) => {
    const member = memberByEmail(world, body.email);
    // Week 4, day 6 on 2025-03-19 goes back 7 * 4 + 6 = 34 days, to 2025-02-13.
    const startDay = addDays(world.clock.today(), -7 * body.week_index - body.day_index);
    replacePlan(member, startDay);
    // Both belong to the former start day and would otherwise remain beside the new plan.
    for (const part of [weeklyReportsOf, photoRunsOf]) part.forget(member);
    return { plan_start_ymd: startDay };
  },
);

const setSnapshotState = openRoute(
  'POST /__control/plan/snapshot',
  { body: z.strictObject({ email: text, state: z.enum(SNAPSHOT_STATES) }) },
  ({ world, body }) => {
    snapshotOf(memberByEmail(world, body.email)).state = body.state;
    return DONE;
  },
);

/** As if the plan had been edited on another phone. */
const raiseRevision = openRoute(
  'POST /__control/plan/revision',
  { body: z.strictObject({ email: text }) },
  ({ world, body }) => ({ personal_revision: raisePersonalRevision(memberByEmail(world, body.email)) }),
);

/** Counts a week as checked in, which changes the strategy of the next. */
const checkWeekIn = openRoute(
  'POST /__control/plan/weekly-checkin',
  {
    body: z.strictObject({
      email: text,
      week_index: weekIndexField.optional(),
      training_days: z.array(dayIndexField).min(1).optional(),
    }),
  },
  ({ world, body }) => {
    const member = memberByEmail(world, body.email);
    // Removes repeats and sorts: [5, 1, 5] becomes [1, 5]. sort() compares as text, which orders
    // numbers rightly while they have one digit. Stays undefined when no days are sent.
    const trainingDays = body.training_days && [...new Set(body.training_days)].sort();
    weeklyCheckinsOf(member).set(body.week_index ?? planToday(member).weekIndex, { trainingDays });
    return DONE;
  },
);

export const planArea: Area = {
  routes: [readPlan, readSnapshot],
  controls: [moveToDay, setSnapshotState, raiseRevision, checkWeekIn],
  describe: (member) => ({ plan: hasPlan(member) ? planPayload(member, planToday(member).weekIndex) : null }),
};
