/*
 * Keeps a member's strength goal and the check that verifies its level. Editing, set-up,
 * rescheduling and completion all change the one record that strengthOf gives for the member, and
 * the answers are built from that record afterwards, so the change has to come first. A check
 * opens as 'scheduled'. Sets that show no level leave it open as 'needs_repeat', while sets that
 * do move the level to the goal and close the check. As a closed check can no longer be found, its
 * answer is kept under its id.
 */
import { z } from 'zod';
import { addDays, type LocalDay } from '@/lib/localDay';
import { refusal } from '../frame/answer';
import { text, ymd } from '../frame/fields';
import { once } from '../frame/once';
import { route, type Area } from '../frame/route';
import { memberPart, raisePersonalRevision, type Member } from '../world/member';
import { resultFromCheckin } from '../world/plan/workoutCheckin';
import {
  goalInputSchema,
  loadField,
  manualLevel,
  REST_DAYS_AFTER_CHECK,
  strengthOf,
  workingLevel,
  type Assessment,
  type Goal,
  type GoalInput,
  type Level,
} from '../world/strength';
import { newestCheckins, ownCheckin, UNPLANNED } from '../world/strengthJournal';
import { saveCheckin } from '../world/strengthProgress';
import { assessmentRecord, goalAnswer, MIN_VALID_SETS } from '../world/strengthRecords';
import { checkinRoutes } from './strengthCheckins';

/** The weakest counted set must reach this share of the best. */
const EVEN_SETS_RATIO = 0.7;

/**
 * Null and missing figures both pass, so a form with blank rows is accepted; levelShown decides
 * which rows count.
 */
const setSchema = z.object({
  set_number: z.int(),
  actual_weight_kg: z.number().nullish(),
  actual_extra_weight_kg: z.number().nullish(),
  actual_reps: z.number().nullish(),
  reserve_reps: z.number().nullish(),
});

/** By the check's id: after a lost answer the button is pressed again, with a new request id. */
const confirmedAnswersOf = memberPart('confirmedAssessments', () => new Map<string, object>());

/**
 * Reads the record at the moment of the call, so handlers call it after their change.
 */
const openAssessment = (member: Member) => assessmentRecord(strengthOf(member).assessment);

/**
 * Finds only the check that is open now: without a goal, without a check or with another id it
 * refuses with 404. Callers write to the returned objects directly, and that is how the state
 * changes.
 */
function assessmentById(member: Member, id: string): { goal: Goal; assessment: Assessment } {
  const { goal, assessment } = strengthOf(member);
  if (!goal || assessment?.id !== id) throw refusal(404, 'strength_assessment_not_found');
  return { goal, assessment };
}

/** A verified level and an open check hold until the exercise or the level that the member names changes. */
function editGoal(member: Member, input: GoalInput) {
  const strength = strengthOf(member);
  // Serialized so that the exercise and the named level compare by value; as arrays they would
  // differ on every edit.
  const startingPoint = (goal: GoalInput) => JSON.stringify([goal.exercise_id, manualLevel(goal)]);
  const previous =
    strength.goal && startingPoint(strength.goal) === startingPoint(input) ? strength.goal : null;
  // The goal is replaced whole. Only the verified level is carried over, and only from the same
  // starting point.
  const goal = { ...input, verified: previous?.verified ?? null };
  strength.goal = goal;
  if (!previous) strength.startedAt = member.world.clock.iso();
  // An open check is dropped for a new starting point, for a goal that is switched off and for a
  // goal that has a working level already. Switching off keeps the verified level, since that was
  // copied above.
  if (!previous || !goal.enabled || workingLevel(goal)) strength.assessment = null;
  raisePersonalRevision(member);
}

/**
 * Starts over whatever was there, unlike editGoal: the verified level, the start time and the open
 * check are all replaced. Without a check day no check is opened. The route runs it through once,
 * because a second run would give the check another id.
 */
function setUp(member: Member, input: GoalInput, checkDay: LocalDay | null | undefined) {
  const strength = strengthOf(member);
  strength.goal = { ...input, verified: null };
  strength.startedAt = member.world.clock.iso();
  strength.assessment = checkDay
    ? {
        id: member.world.newId('sa_'),
        exerciseId: input.exercise_id,
        scheduledDay: checkDay,
        status: 'scheduled',
      }
    : null;
  raisePersonalRevision(member);
  return { ...goalAnswer(member), assessment: openAssessment(member) };
}

/** The best set, provided that enough sets count and they are even. Untouched rows of the form do not count. */
function levelShown(goal: Goal, sets: z.output<typeof setSchema>[], bodyWeightKg: number): Level | null {
  // Names the field that carries the load of this exercise; when there is none, sets are compared
  // by repetitions alone.
  const load = loadField(goal.exercise_id);
  const counted = sets.flatMap((set) => {
    const reps = set.actual_reps ?? 0;
    // A load that is needed but not filled in becomes -1, so the test below drops the set. An
    // exercise without a load gets 0 and passes.
    const loadKg = load ? (set[`actual_${load}`] ?? -1) : 0;
    // With extra weight the body is moved too: 80 kg of body and 10 kg extra make 90 kg.
    const movedKg = load === 'weight_kg' ? loadKg : bodyWeightKg + loadKg;
    // A zero weight_kg is an unfilled row, but zero extra weight is a real set done with the body
    // alone.
    if (reps <= 0 || loadKg < 0 || (load === 'weight_kg' && loadKg === 0)) return [];
    const level: Level = { weight_kg: null, extra_weight_kg: null, reps, ...(load && { [load]: loadKg }) };
    // Epley's estimate of the one-repetition maximum makes sets of different loads comparable.
    return [{ level, effort: load ? movedKg * (1 + reps / 30) : reps }];
  });
  // Best effort first; of equal efforts the earlier set wins, because the sort is stable. With no
  // counted sets best is undefined.
  const [best] = counted.sort((a, b) => b.effort - a.effort);
  if (!best || counted.length < MIN_VALID_SETS) return null;
  // Worked example: 100 kg for 5 gives 100 × (1 + 5/30) ≈ 116.7, so each counted set must reach
  // about 81.7. A set of 80 kg for 3 gives 88 and passes; 70 kg for 3 gives 77, and then no level
  // is shown at all.
  return counted.every(({ effort }) => effort >= best.effort * EVEN_SETS_RATIO) ? best.level : null;
}

function enterInJournal(
  member: Member,
  goal: Goal,
  sets: z.output<typeof setSchema>[],
  bodyWeightKg: number | null,
) {
  // The filter is looser than that of levelShown: a set with repetitions but no load does not
  // count towards the level, yet it is entered.
  const entry = ownCheckin(member, member.world.clock.today(), goal.exercise_id, {
    day_type: 'assessment',
    day_type_label: 'Проверка уровня',
    body_weight_kg: bodyWeightKg,
    sets: sets
      .filter((set) => (set.actual_reps ?? 0) > 0)
      .map((set) => ({
        ...UNPLANNED,
        set_number: set.set_number,
        actual_weight_kg: set.actual_weight_kg ?? null,
        actual_extra_weight_kg: set.actual_extra_weight_kg ?? null,
        actual_reps: set.actual_reps ?? null,
      })),
  });
  resultFromCheckin(member, entry);
  saveCheckin(member, entry);
}

function complete(
  member: Member,
  id: string,
  sets: z.output<typeof setSchema>[],
  bodyWeightKg: number | null,
) {
  // Throws before anything is changed, so a refused completion leaves the goal and the check as
  // they were.
  const { goal, assessment } = assessmentById(member, id);
  const { clock } = member.world;
  // Today and earlier days pass, so an overdue check can still be completed.
  if (assessment.scheduledDay > clock.today()) throw refusal(409, 'strength_assessment_scheduled_in_future');

  const level = levelShown(goal, sets, bodyWeightKg ?? 0);
  // Written to the stored check. With 'needs_repeat' it stays open under the same id and can be
  // completed again.
  assessment.status = level ? 'completed' : 'needs_repeat';
  if (level) {
    goal.verified = { level, bodyWeightKg, at: clock.iso(), day: clock.today() };
    // Closes the check for the member; the local variable still holds it for the answer below.
    strengthOf(member).assessment = null;
    enterInJournal(member, goal, sets, bodyWeightKg);
    raisePersonalRevision(member);
  }
  // Has to follow the changes above, or the answer would show the goal without its new level.
  const common = goalAnswer(member);
  const answer = {
    ...common,
    goal: { ...common.goal, resolved_state: common.resolved_state },
    confirmed: level !== null,
    assessment: { ...assessmentRecord(assessment), result: level, completed_ymd: level && clock.today() },
    next_strength_not_before_ymd: level ? addDays(clock.today(), REST_DAYS_AFTER_CHECK) : undefined,
  };
  // Only a confirmed answer is kept. An attempt that showed no level must be reckoned afresh next
  // time, with the new sets.
  if (level) confirmedAnswersOf(member).set(id, answer);
  return answer;
}

const params = { id: text };

/**
 * Completion looks for a kept answer under the check's id and calls complete only when there is
 * none, so a repeat after success neither reckons nor journals again. A null body weight falls
 * back to the one in the profile, and stays null without a profile.
 */
export const strengthArea: Area = {
  routes: [
    ...checkinRoutes,
    route('GET /strength/goal/me', {}, ({ member }) => ({
      ...goalAnswer(member),
      exists: strengthOf(member).goal !== null,
      active_assessment: openAssessment(member),
    })),
    route('PUT /strength/goal/me', { body: goalInputSchema }, ({ member, body }) => {
      editGoal(member, body);
      return { ...goalAnswer(member), active_assessment: openAssessment(member) };
    }),
    route(
      'POST /strength/setup',
      { body: z.object({ goal: goalInputSchema, assessment_ymd: ymd.nullish(), request_id: text }) },
      ({ member, body }) =>
        once(member, body.request_id, body, () => setUp(member, body.goal, body.assessment_ymd)),
    ),
    route('GET /strength/assessment/active', {}, ({ member, world }) => ({
      ok: true,
      assessment: openAssessment(member),
      server_today_ymd: world.clock.today(),
    })),
    route(
      'PUT /strength/assessment/:id/schedule',
      { params, body: z.object({ scheduled_ymd: ymd }) },
      ({ member, world, params: { id }, body }) => {
        // Today is allowed; only earlier days are refused.
        if (body.scheduled_ymd < world.clock.today()) throw refusal(422, 'strength_assessment_date_in_past');
        // Moves the day alone: a check that needs repeating keeps that status.
        assessmentById(member, id).assessment.scheduledDay = body.scheduled_ymd;
        raisePersonalRevision(member);
        return { ok: true, assessment: openAssessment(member) };
      },
    ),
    route(
      'POST /strength/assessment/:id/complete',
      {
        params,
        body: z.object({
          sets: z.array(setSchema),
          body_weight_kg: z.number().nullable(),
          note: z.string().nullable(),
          request_id: text,
        }),
      },
      ({ member, params: { id }, body }) =>
        confirmedAnswersOf(member).get(id) ??
        complete(member, id, body.sets, body.body_weight_kg ?? member.profile?.basic.weight ?? null),
    ),
  ],
  describe: (member) => ({ strength: strengthOf(member), strengthCheckins: newestCheckins(member) }),
};
