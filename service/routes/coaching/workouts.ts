/*
 * Reads a ward's workouts by day and by month, and saves one workout as a whole. A save passes the
 * access and consent checks first, then `save` compares revisions and days, copies the exercises
 * into a snapshot, stores the workout and lets the schedule follow. The title and snapshot rules
 * are exported along with the exercise schema, so they can be applied outside these routes too.
 * Access is asked for on each call, with reading and assigning as separate permissions.
 */
import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { revision, text, ymd } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { accessWith, refuseOtherConsent, refuseStale, type WardAccess } from '../../world/coaching/access';
import { findCoachingExercise } from '../../world/coaching/exerciseBook';
import { consentOf, newRevision } from '../../world/coaching/links';
import { isSoundSet } from '../../world/coaching/reports';
import { followWorkout } from '../../world/coaching/schedule';
import {
  trainingStatus,
  workoutsOf,
  workoutsOn,
  type CoachingWorkout,
  type ExerciseRow,
} from '../../world/coaching/workouts';
import type { Member } from '../../world/member';
import { applyOnce, coachingRoutes, requestId, typedNumber } from './coachingRoutes';

/** A template is sent with its sets as they came, extra fields included. */
const setSchema = z.looseObject({
  reps: typedNumber.optional(),
  seconds: typedNumber.optional(),
  load_kg: typedNumber,
  rir: typedNumber,
  rest_seconds: typedNumber,
});

export const exercisesSchema = z.array(
  z.strictObject({
    source: text,
    exercise_id: text,
    version: z.int(),
    note: z.string(),
    sets: z.array(setSchema),
  }),
);

const commandSchema = z.strictObject({
  request_id: requestId,
  workout_id: text,
  base_revision: revision,
  ward_id: text,
  link_id: text.nullable(),
  consent_revision: revision.nullable(),
  day: ymd,
  title: z.string(),
  exercises: exercisesSchema,
  cancelled: z.boolean(),
});

type Command = z.output<typeof commandSchema>;

const invalid = () => refusal(422, 'coaching_workout_invalid');

/**
 * Length is measured after trimming, so a title of spaces alone is refused and 1 to 160 characters
 * remain.
 */
export function acceptTitle(sent: string): string {
  const title = sent.trim();
  if (title.length < 1 || title.length > 160) throw invalid();
  return title;
}

/** Copies the exercises as they are now; one that has gone since is taken from `before`. */
export function snapshotOf(
  author: Member,
  sent: Command['exercises'],
  before: ExerciseRow[] = [],
): ExerciseRow[] {
  if (sent.length < 1 || sent.length > 40) throw invalid();
  return sent.map(({ note, sets, ...named }) => {
    // The version is left out of the match, so the copy kept from `before` may be of another
    // version than the one named.
    const kept = before.find(
      ({ exercise }) => exercise.exercise_id === named.exercise_id && exercise.source === named.source,
    );
    // The exercise book comes first and the earlier snapshot is only the fallback. An exercise
    // found in neither is refused, which keeps a client from inventing one.
    const exercise = findCoachingExercise(author, named) ?? kept?.exercise;
    if (!exercise || sets.length < 1 || sets.length > 50 || !sets.every(isSoundSet)) throw invalid();
    return { exercise, note, sets };
  });
}

/**
 * Authorship is checked first, so a trainer who did not write the workout gets a 403 whatever
 * revision they send. The day tested here is the stored one: a workout whose day has passed cannot
 * be rescued by moving it forward.
 */
function refuseUnchangeable(member: Member, workout: CoachingWorkout, command: Command) {
  if (workout.author_id !== member.userId) throw refusal(403, 'coaching_workout_of_other_author');
  refuseStale(command.base_revision, workout.revision);
  if (workout.day < member.world.clock.today()) throw refusal(409, 'coaching_day_passed');
  // The report's sets point into the exercises by position.
  if (workout.report) throw refusal(409, 'coaching_workout_reported');
}

function save(member: Member, { ward }: WardAccess, command: Command): number {
  // The client chooses the id. One unknown among this ward's workouts means a new workout, and
  // then the base revision must be 0.
  const earlier = workoutsOf(ward).get(command.workout_id);
  if (earlier) refuseUnchangeable(member, earlier, command);
  else refuseStale(command.base_revision, 0);
  // This is the day being asked for, beside the stored one tested above, so no workout can be
  // moved into the past. Today itself is allowed.
  if (command.day < member.world.clock.today()) throw refusal(409, 'coaching_day_passed');
  // Title and exercises are validated while the object is being built, before the map is touched,
  // so a refusal here leaves the stored workout as it was. `report` may start at null because a
  // workout that has a report was turned away earlier.
  const workout: CoachingWorkout = {
    workout_id: command.workout_id,
    revision: newRevision(member),
    ward_id: ward.userId,
    author_id: member.userId,
    day: command.day,
    title: acceptTitle(command.title),
    cancelled: command.cancelled,
    snapshot: snapshotOf(member, command.exercises, earlier?.snapshot),
    report: null,
  };
  workoutsOf(ward).set(workout.workout_id, workout);
  // An appointment holds the revision of its workout, so it has to be brought along after each
  // save or it would go on naming the old one.
  followWorkout(member, workout);
  return workout.revision;
}

const readDay = route(
  'GET /coaching/workouts',
  { query: { day: ymd, ward_id: text } },
  ({ member, world, query }) => {
    // Without a link, the context carries null for link id and consent revision, the same nulls
    // the save command accepts.
    const { ward, link, may } = accessWith(member, query.ward_id, 'training.read');
    return {
      items: workoutsOn(ward, query.day),
      context: {
        can_assign: may('training.assign'),
        link_id: link?.id ?? null,
        consent_revision: link ? consentOf(ward).revision : null,
      },
      today: world.clock.today(),
    };
  },
);

const readCalendar = route(
  'GET /coaching/workouts/calendar',
  { query: { day: ymd, ward_id: text } },
  ({ member, query }) => {
    const { ward } = accessWith(member, query.ward_id, 'training.read');
    // '2025-03-19' gives '2025-03', and days starting with that belong to the month.
    const month = query.day.slice(0, 7);
    // Several workouts can share a day, and the set keeps that day from being listed twice.
    const days = new Set([...workoutsOf(ward).values()].map(({ day }) => day));
    // Sorting the day strings puts them in calendar order. Days outside the month, or without a
    // status, drop out through the empty array.
    const items = [...days].sort().flatMap((day) => {
      const status = day.startsWith(month) ? trainingStatus(workoutsOn(ward, day)) : null;
      return status ? [{ day, status }] : [];
    });
    return { items };
  },
);

const saveWorkout = route('POST /coaching/workouts', { body: commandSchema }, ({ member, body }) =>
  applyOnce(member, body, () => {
    const access = accessWith(member, body.ward_id, 'training.assign');
    refuseOtherConsent(access, body);
    return { revision: save(member, access, body), replayed: false };
  }),
);

export const coachingWorkoutsArea: Area = { routes: coachingRoutes([readDay, readCalendar, saveWorkout]) };
