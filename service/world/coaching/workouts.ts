/*
 * Builds the workouts that a trainer plans for a ward, along with the ward's reports on them. Rows
 * of SESSIONS become a snapshot, the snapshot is flattened into planned sets, and a seeded report
 * is a cut of those sets. Two seeders share these steps: one follows the ward's own plan, the
 * other spreads days around the world's first day. The result is a map by workout id, held as a
 * part of the member. workoutsOn reads that map and addPlainWorkout adds to it, so both must see
 * the same one.
 */
import { addDays, type LocalDay } from '@/lib/localDay';
import { memberPart, type Member } from '../member';
import { findCoachingExercise, type CoachingExercise } from './exerciseBook';
import { linksOf, newRevision } from './links';
import { seededWard, type SeededWard } from './people/wards';

/**
 * As setsOf fills it, a set has either reps or seconds. A null load means that no weight is given,
 * and rir is null for holds.
 */
interface WorkoutSet {
  reps?: number | null;
  seconds?: number | null;
  load_kg: number | null;
  rir: number | null;
  rest_seconds: number | null;
}

/**
 * Both indexes count from 0: the row in the snapshot, then the set within that row. They tie a
 * reported set to the planned one.
 */
export interface ReportedSet extends WorkoutSet {
  exercise_index: number;
  set_index: number;
}

export interface WorkoutReport {
  revision: number;
  status: 'completed' | 'partial' | 'skipped';
  sets: ReportedSet[];
  note: string;
}

export interface ExerciseRow {
  exercise: CoachingExercise;
  note: string;
  sets: WorkoutSet[];
}

/** Kept in the form in which it is sent. */
export interface CoachingWorkout {
  workout_id: string;
  revision: number;
  ward_id: string;
  author_id: string;
  day: LocalDay;
  title: string;
  cancelled: boolean;
  snapshot: ExerciseRow[];
  /**
   * Null until the ward has reported; trainingStatus then counts the workout as planned.
   */
  report: WorkoutReport | null;
}

/** Three sets each: repetitions (or seconds), the first load and what a week adds to it. */
type SeededRow = [exerciseId: string, amount: number, loadKg: number | null, stepKg: number, note?: string];

export const SESSIONS: { title: string; rows: SeededRow[] }[] = [
  {
    title: 'Ноги и корпус',
    rows: [
      ['squat_barbell', 8, 35, 2.5, 'Первый подход легче, в нём ищем глубину.'],
      ['romanian_deadlift', 10, 30, 2.5],
      ['dumbbell_lunge', 10, 8, 0, 'По 10 на каждую ногу.'],
      ['plank', 40, null, 0],
    ],
  },
  {
    title: 'Спина и плечи',
    rows: [
      ['lat_pulldown', 10, 32.5, 2.5],
      ['dumbbell_row', 10, 12, 1, 'Локоть веди к поясу, не вверх.'],
      ['seated_press', 10, 7, 0.5],
      ['side_plank', 30, null, 0, 'Секунды на каждую сторону.'],
    ],
  },
  {
    title: 'Всё тело',
    rows: [
      ['goblet_squat', 12, 14, 1],
      ['chest_press_machine', 10, 25, 2.5],
      ['seated_row', 12, 30, 2.5],
      ['glute_bridge', 15, null, 0],
    ],
  },
];

const SETS = 3;
const REST_SECONDS = 90;

/**
 * The amount goes under a computed key. For plank, 40 gives seconds: 40, no rir and 60 seconds of
 * rest; for squat_barbell, 8 gives reps: 8, rir 2 and 90 seconds of rest. Every set is an object
 * of its own.
 */
function setsOf(exerciseId: string, amount: number, loadKg: number | null): WorkoutSet[] {
  const isHold = ['plank', 'side_plank'].includes(exerciseId);
  return Array.from({ length: SETS }, () => ({
    [isHold ? 'seconds' : 'reps']: amount,
    load_kg: loadKg,
    rir: isHold ? null : 2,
    rest_seconds: isHold ? 60 : REST_SECONDS,
  }));
}

export function seededSnapshot(author: Member, rows: SeededRow[], week: number): ExerciseRow[] {
  return rows.flatMap(([id, amount, loadKg, stepKg, note = '']) => {
    const exercise = findCoachingExercise(author, { source: 'catalog', exercise_id: id });
    // The load grows in a straight line: 35 kg with a step of 2.5 is 42.5 kg in week 3. Null has
    // to be kept apart, because null in a sum counts as 0 and would turn "no weight" into 0 kg.
    const load = loadKg === null ? null : loadKg + week * stepKg;
    // A row whose exercise isn't found is dropped, and the rows after it move up, so
    // exercise_index counts the rows that were kept.
    return exercise ? [{ exercise, note, sets: setsOf(id, amount, load) }] : [];
  });
}

/**
 * The order matters to seededReport: all sets of the first row, then those of the second, and so
 * on. Four rows of three sets give twelve.
 */
export const plannedSets = ({ snapshot }: Pick<CoachingWorkout, 'snapshot'>): ReportedSet[] =>
  snapshot.flatMap(({ sets }, exerciseIndex) =>
    sets.map((set, setIndex) => ({ ...set, exercise_index: exerciseIndex, set_index: setIndex })),
  );

/** Of the workouts before today, oldest first; every other one went as planned. */
const PAST_REPORTS: Record<number, Pick<WorkoutReport, 'status' | 'note'>> = {
  1: { status: 'partial', note: 'Боковую планку не успела, зал закрывался.' },
  4: { status: 'skipped', note: 'Поднялась температура.' },
  6: { status: 'completed', note: 'В приседе на последний раз не хватило сил.' },
};

const AS_PLANNED = { status: 'completed', note: '' } as const;

function seededReport(
  member: Member,
  workout: CoachingWorkout,
  { status, note }: Pick<WorkoutReport, 'status' | 'note'>,
): WorkoutReport {
  // Counts of sets from the start of the planned order, for sessions of four rows with three sets.
  // Nine therefore means that the whole last exercise is missing, as in the first partial report,
  // where that row is side_plank.
  const done = { completed: 12, partial: 9, skipped: 0 }[status];
  // The copy made for the changed set leaves the snapshot as planned: 8 repetitions in the plan
  // become 7 in the report. A skipped workout has no sets left to change.
  const sets = plannedSets(workout)
    .slice(0, done)
    // The last set of the heaviest exercise is short of one repetition.
    .map((set) =>
      set.exercise_index === 0 && set.set_index === 2 && set.reps ? { ...set, reps: set.reps - 1 } : set,
    );
  return { revision: newRevision(member), status, note, sets };
}

/** Three a week since the plan began, on its training days, up to the end of next week. */
function seededWorkouts(member: Member): CoachingWorkout[] {
  const { planStartDay: start, world, userId } = member;
  const trainer = linksOf(world).find(({ ward }) => ward === member)?.trainer;
  // Without a plan start there are no days to count from, and without a linked trainer there is no
  // author for the snapshots.
  if (member.role !== 'ward' || !start || !trainer) return [];
  return [0, 1, 2, 3].flatMap((week) =>
    SESSIONS.map(({ title, rows }, session) => {
      // Sessions fall on days 0, 2 and 4 of each plan week, so the twelve workouts run from the
      // start day to 25 days after it.
      const day = addDays(start, 7 * week + 2 * session);
      const workout: CoachingWorkout = {
        workout_id: `workout_${day}`,
        revision: newRevision(member),
        ward_id: userId,
        author_id: trainer.userId,
        day,
        title,
        cancelled: false,
        snapshot: seededSnapshot(trainer, rows, week),
        report: null,
      };
      // Compared with the world's first day, not with the running clock. A workout on the first
      // day itself is left without a report.
      const isPast = day < world.firstDay;
      // The workout's running number, three to a week: week 1, session 1 is 4, the skipped one;
      // week 2, session 0 is 6, the leg day whose note speaks of the squat.
      const told = PAST_REPORTS[3 * week + session] ?? AS_PLANNED;
      return isPast ? { ...workout, report: seededReport(member, workout, told) } : workout;
    }),
  );
}

/**
 * Offsets in days from the world's first day, ascending; 0 is that day itself.
 */
const DAYS_OF_OTHERS = [-11, -9, -7, -4, -2, 0, 2, 5];
const NOTES = { completed: '', partial: 'Последнее упражнение оставил на завтра.', skipped: 'Не успеваю.' };

/** Whoever has skipped today's workout has skipped the one before too. */
function workoutsOfOther(member: Member, { account, scopes, today }: SeededWard): CoachingWorkout[] {
  const trainer = linksOf(member.world).find(({ ward }) => ward === member)?.trainer;
  if (!trainer || !scopes.includes('training.read')) return [];
  // The account has to be "ward" followed by a number. The number shifts the rotation of sessions,
  // so ward2 begins with SESSIONS[2] and ward3 with SESSIONS[0].
  const shift = Number(account.slice('ward'.length));
  // With no status for today, day 0 is left out before the positions are counted, so the days
  // after it take the session and load of one place earlier.
  return DAYS_OF_OTHERS.filter((days) => days !== 0 || today).map((days, at) => {
    const { title, rows } = SESSIONS[(at + shift) % SESSIONS.length] as (typeof SESSIONS)[number];
    const day = addDays(member.world.firstDay, days);
    // The loads rise after each full round of the three sessions: positions 0 to 2 use week 0, 3
    // to 5 week 1, and 6 and 7 week 2.
    const workout: CoachingWorkout = {
      workout_id: `workout_${account}_${day}`,
      revision: newRevision(member),
      ward_id: member.userId,
      author_id: trainer.userId,
      day,
      title,
      cancelled: false,
      snapshot: seededSnapshot(trainer, rows, Math.floor(at / SESSIONS.length)),
      report: null,
    };
    // The offset -2 is the last one before today, so it alone repeats a skip; the earlier days
    // count as completed.
    const past = days === -2 && today === 'skipped' ? today : 'completed';
    const status = days === 0 ? today : past;
    // Future days and a workout still planned today keep a null report. Past this line the status
    // is one that NOTES has a text for.
    if (days > 0 || !status || status === 'planned') return workout;
    return { ...workout, report: seededReport(member, workout, { status, note: NOTES[status] }) };
  });
}

/** By id, in the order in which they were made. */
export const workoutsOf = memberPart('coachingWorkouts', (member) => {
  // A seeded ward takes precedence: the general plan is used only for members that seededWard
  // doesn't know.
  const other = seededWard(member);
  const workouts = other ? workoutsOfOther(member, other) : seededWorkouts(member);
  return new Map(workouts.map((workout) => [workout.workout_id, workout]));
});

/**
 * Cancelled workouts are included here; trainingStatus leaves them out itself.
 */
export const workoutsOn = (member: Member, day: LocalDay) =>
  [...workoutsOf(member).values()].filter((workout) => workout.day === day);

/** Of a day's workouts together; null for a day without. */
export function trainingStatus(workouts: CoachingWorkout[]): WorkoutReport['status'] | 'planned' | null {
  // If all of the day's workouts are cancelled, nothing is held and the result is null, as on a
  // day without any.
  const held = workouts.filter(({ cancelled }) => !cancelled);
  // A set of distinct statuses: two completed workouts stay completed, but one completed and one
  // still planned make two entries and so count as partial.
  const statuses = new Set(held.map(({ report }) => report?.status ?? 'planned'));
  const [only] = statuses;
  return statuses.size > 1 ? 'partial' : (only ?? null);
}

/** Squats in several rows, for whoever needs a workout of a certain length. */
export function addPlainWorkout(
  ward: Member,
  author: Member,
  { day, title, sets: count }: { day: LocalDay; title: string; sets: number },
): CoachingWorkout {
  const exercise = findCoachingExercise(author, { source: 'catalog', exercise_id: 'goblet_squat' });
  // setsOf makes three sets at a time, and one is taken from each call, so the total is exactly
  // the count asked for.
  const all = Array.from({ length: count }, () => setsOf('goblet_squat', 10, 16)[0] as WorkoutSet);
  // At most five sets go into a row: 12 sets make three rows of 5, 5 and 2, and 0 sets make an
  // empty snapshot.
  const rowCount = Math.ceil(count / 5);
  const snapshot = Array.from({ length: rowCount }, (_, row) => ({
    exercise: exercise as CoachingExercise,
    note: '',
    sets: all.slice(5 * row, 5 * row + 5),
  }));
  const workout: CoachingWorkout = {
    workout_id: ward.world.newId('workout_'),
    revision: newRevision(ward),
    ward_id: ward.userId,
    author_id: author.userId,
    day,
    title,
    cancelled: false,
    snapshot,
    report: null,
  };
  // Written into the member's own map, so workoutsOn finds it from now on.
  workoutsOf(ward).set(workout.workout_id, workout);
  return workout;
}
