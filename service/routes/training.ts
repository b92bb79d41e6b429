/*
 * Starts and resets a member's plan and takes in finished workouts, either as a plain tick or with
 * the result of one exercise. The date in the request leads to the day, and the answer to a
 * completion holds the training state of that date's week.
 */
import { z } from 'zod';
import { text, ymd } from '../frame/fields';
import { route, type Area } from '../frame/route';
import { planDateOf } from '../world/plan/planCalendar';
import { replacePlan, startPlan } from '../world/plan/planCycle';
import { recordResult, tickOffDay, trainingStatePayload } from '../world/plan/trainingLog';
import { checkInFromWorkout } from '../world/plan/workoutCheckin';
import { dayIndexField, weekIndexField } from './planFields';

/** The app sends null for what was not measured; the plan leaves it out. */
const measured = z
  .number()
  .min(0)
  .nullable()
  .transform((value) => value ?? undefined);

/**
 * A set number may go up to 50 although at most 12 sets can be planned, which leaves room for
 * extra sets.
 */
const loggedExercise = z.object({
  exercise_index: z.int().min(0),
  exercise_id: text,
  exercise_name: text,
  exercise_instance_id: text.optional(),
  planned_sets: z.int().min(1).max(12),
  planned_reps: z.string(),
  target_rir: z.string(),
  measurement_type: z.enum(['repetitions', 'duration_seconds']),
  sets: z.array(
    z.object({
      set_number: z.int().min(1).max(50),
      actual_reps: measured,
      weight_kg: measured,
      actual_duration_seconds: measured,
    }),
  ),
});

const completedDay = {
  user_id: text,
  /** Decides the day: the indices may be those of the neighbouring week. */
  ymd,
  week_index: weekIndexField,
  day_index: dayIndexField,
  duration_min: z.number().min(0).optional(),
};

/**
 * The source decides the shape: a manual tick needs no results, and a planned one must bring
 * exactly one exercise. A workout is therefore logged exercise by exercise.
 */
const completion = z.discriminatedUnion('source', [
  z.object({ ...completedDay, source: z.literal('manual') }),
  z.object({ ...completedDay, source: z.literal('planned'), exercise_results: z.tuple([loggedExercise]) }),
]);

const start = route(
  'POST /training/start',
  { body: z.object({ user_id: text, week_index: weekIndexField }) },
  ({ member }) => {
    // Has to run before the answer is built, which reads the start day from the member.
    startPlan(member);
    return { ok: true, plan_start_ymd: member.planStartDay };
  },
);

/** Leaves the personal revision alone: raising it would turn meal edits waiting on a phone into conflicts. */
const complete = route('POST /training/complete', { body: completion }, ({ member, body }) => {
  if (body.source === 'manual') {
    tickOffDay(member, body.ymd);
  } else {
    const [exercise] = body.exercise_results;
    // With 3 planned sets, set 4 is marked as unplanned. The number counts, not the position in
    // the list.
    const sets = exercise.sets.map((set) => ({
      ...set,
      set_scope: set.set_number > exercise.planned_sets ? 'unplanned' : 'planned',
    }));
    const result = { ...exercise, sets };
    recordResult(member, body.ymd, result);
    checkInFromWorkout(member, body.ymd, result);
  }
  // The week comes from the date, not from week_index in the body. A date outside the plan falls
  // back to week 0.
  const weekIndex = planDateOf(member, body.ymd)?.weekIndex ?? 0;
  return { ok: true, training_state: trainingStatePayload(member, weekIndex) };
});

const reset = route('POST /training/reset', { body: z.object({ user_id: text }) }, ({ member }) => {
  replacePlan(member, null);
  return { ok: true };
});

export const trainingArea: Area = { routes: [start, complete, reset] };
