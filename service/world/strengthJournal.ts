/*
 * Defines what a workout entry looks like and keeps each member's entries in a map by day. The map
 * starts with a made-up past for two of the roles: fixed weights and reps are laid onto days
 * before the world's first day, and `ownCheckin` completes them into full entries. Because the day
 * is the key, a second entry for the same day replaces the first.
 */
import { z } from 'zod';
import { addDays, daysBetween, type LocalDay } from '@/lib/localDay';
import { ymd } from '../frame/fields';
import { findExercise } from './exercises/exercises';
import { memberPart, type Member } from './member';
import { goalDays } from './plan/goalDays';
import { planDateOf } from './plan/planCalendar';
import { weekSessions } from './plan/sessions';
import { trainingDaysOf } from './plan/weekTurn';
import { goalInputSchema, STRENGTH_EXERCISES, type StrengthExerciseId } from './strength';

const planned = z.number().nullable();
/**
 * A set may leave out its actual values, which then become null. The planned ones may be null but
 * must be present.
 */
const actual = planned.default(null);

/**
 * At least one set is required, so later calculations can count on a first set in whatever passed
 * this check.
 */
export const checkinSchema = z.object({
  user_id: z.string(),
  day_ymd: ymd,
  week_index: z.int().min(0),
  day_index: z.int().min(0).max(6),
  plan_start_ymd: ymd.nullable(),
  exercise_id: goalInputSchema.shape.exercise_id,
  exercise_title: z.string().nullable(),
  day_type: z.string().nullable(),
  day_type_label: z.string().nullable(),
  body_weight_kg: z.number().nullable(),
  done: z.boolean(),
  reserve_reps: z.enum(['0', '1', '2', '3+']).nullable(),
  note: z.string().nullable(),
  completion_status: z.enum(['complete', 'partial', 'adjust', 'skipped']),
  completion_title: z.string().optional(),
  completion_ratio: z.number().optional(),
  planned_total_reps: z.number().optional(),
  actual_total_reps: z.number().optional(),
  sets: z
    .array(
      z.object({
        set_number: z.int().min(1),
        planned_weight_kg: planned,
        planned_extra_weight_kg: planned,
        planned_reps: planned,
        actual_weight_kg: actual,
        actual_extra_weight_kg: actual,
        actual_reps: actual,
      }),
    )
    .min(1),
});

/**
 * The time of saving is not part of the schema; whoever stores an entry has to add it.
 */
export type Checkin = z.output<typeof checkinSchema> & { saved_at: string };

/**
 * Spread this first and put known planned values after it, or the nulls overwrite them.
 */
export const UNPLANNED = { planned_weight_kg: null, planned_extra_weight_kg: null, planned_reps: null };

/** An entry that the service makes itself. */
export function ownCheckin(
  member: Member,
  day: LocalDay,
  exerciseId: StrengthExerciseId,
  facts: Pick<Checkin, 'sets'> & Partial<Checkin>,
): Checkin {
  // A day for which no plan date is found gets week 0 and day 0, since these fields can't be null.
  const date = planDateOf(member, day);
  // Each set is judged on its own: 5, 5, 4 against a plan of 5 is 'partial'. A missing planned
  // number counts as 0, so sets without a plan are always met.
  const isMet = facts.sets.every((set) => (set.actual_reps ?? 0) >= (set.planned_reps ?? 0));
  // `facts` comes last and can replace any default above it, including the status and the time of
  // saving.
  return {
    user_id: member.userId,
    day_ymd: day,
    week_index: date?.weekIndex ?? 0,
    day_index: date?.dayIndex ?? 0,
    plan_start_ymd: member.planStartDay,
    exercise_id: exerciseId,
    exercise_title: STRENGTH_EXERCISES[exerciseId].title,
    day_type: 'training',
    day_type_label: 'Рабочий день',
    body_weight_kg: null,
    done: true,
    reserve_reps: null,
    note: null,
    completion_status: isMet ? 'complete' : 'partial',
    saved_at: member.world.clock.iso(),
    ...facts,
  };
}

/** Newest first: the trainer's way up to the hundred kilograms that their goal starts from. */
const PAST_WORKOUTS = [
  { kg: 100, reps: [5, 5, 5], reserve: '1', note: 'Тяжело, но техника чистая' },
  { kg: 97.5, reps: [5, 5, 5], reserve: '2', note: null },
  { kg: 97.5, reps: [5, 5, 4], reserve: '0', note: 'Мало спал' },
  { kg: 95, reps: [5, 5, 5], reserve: '2', note: null },
  { kg: 95, reps: [5, 5, 5], reserve: '1', note: null },
  { kg: 92.5, reps: [5, 5, 5], reserve: '2', note: null },
] as const;

/**
 * Yields nothing without a plan start, because the weekdays below are counted from it.
 */
function pastWorkouts(member: Member): Checkin[] {
  const { planStartDay, world } = member;
  const exercise = findExercise('bench_barbell');
  if (member.role !== 'trainer' || !planStartDay || !exercise) return [];
  const weekdays = goalDays(weekSessions(trainingDaysOf(member, 0)), exercise);
  // Looks back three weeks, newest day first, to match the order of `PAST_WORKOUTS`. Days before
  // the plan's start give a negative difference, and `%` keeps the sign: -3 stays -3, and adding 7
  // and taking the remainder again turns it into weekday 4.
  const days = Array.from({ length: 21 }, (_, back) => addDays(world.firstDay, -1 - back)).filter((day) =>
    weekdays.includes(((daysBetween(planStartDay, day) % 7) + 7) % 7),
  );
  return PAST_WORKOUTS.flatMap(({ kg, reps, reserve, note }, at) => {
    const day = days[at];
    const sets = reps.map((count, set) => ({
      ...UNPLANNED,
      set_number: set + 1,
      planned_weight_kg: kg,
      planned_reps: 5,
      actual_weight_kg: kg,
      actual_extra_weight_kg: null,
      actual_reps: count,
    }));
    // The time is set to the workout's own day; the default would stamp the whole past with the
    // present moment.
    const facts = { sets, reserve_reps: reserve, note, saved_at: `${day}T16:00:00.000Z` };
    // There may be fewer matching days than workouts. With one training day a week only three days
    // fit, so the three newest workouts are kept and the older ones dropped.
    return day ? ownCheckin(member, day, 'bench_barbell', facts) : [];
  });
}

/** How many days ago "solo" passed a level check, and with how much. No goal is left of that time. */
const PAST_CHECKS = [
  [73, 67.5],
  [52, 70],
  [31, 72.5],
  [10, 77.5],
] as const;

function pastChecks(member: Member): Checkin[] {
  if (member.role !== 'solo') return [];
  return PAST_CHECKS.map(([daysAgo, kg]) => {
    const day = addDays(member.world.firstDay, -daysAgo);
    // No planned reps are given, so `ownCheckin` marks the check as complete.
    const sets = [5, 5].map((reps, at) => ({
      ...UNPLANNED,
      set_number: at + 1,
      actual_weight_kg: kg,
      actual_extra_weight_kg: null,
      actual_reps: reps,
    }));
    // The day type is what makes `statusOf` read the entry as a level check and not as an ordinary
    // workout.
    const facts = { sets, day_type: 'assessment', day_type_label: 'Проверка уровня' };
    return ownCheckin(member, day, 'bench_barbell', { ...facts, saved_at: `${day}T16:00:00.000Z` });
  });
}

/** One entry a day. */
export const journalOf = memberPart('strengthJournal', (member) => {
  const past = [...pastWorkouts(member), ...pastChecks(member)];
  // The two pasts belong to different roles, so at least one list is empty and they can't
  // overwrite each other's days.
  return new Map(past.map((checkin) => [checkin.day_ymd, checkin]));
});

/**
 * The map keeps the order of insertion, which is not the order of days when an older day is filled
 * in later. The spread makes a new array, so sorting leaves the journal alone.
 */
export const newestCheckins = (member: Member) =>
  [...journalOf(member).values()].sort((a, b) => b.day_ymd.localeCompare(a.day_ymd));
