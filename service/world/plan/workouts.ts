import { daysBetween, type LocalDay } from '@/lib/localDay';
import { findExercise, type Movement } from '../exercises/exercises';
import type { Member } from '../member';
import { REST_DAYS_AFTER_CHECK, strengthOf, workingLevel } from '../strength';
import { latestProgress } from '../strengthProgress';
import { goalDays, movementsOf, type Sessions } from './goalDays';
import { dayAt, DAY_INDICES, type PlanDate } from './planCalendar';
import { settingsOf } from './planWeeks';
import {
  EASY_WORKOUTS,
  exerciseItem,
  pickExercise,
  rampInWeeks,
  strengthWorkout,
  weekSessions,
} from './sessions';
import { assessmentTask, RECOVERY_FOCUS, trainingTask, type StrengthTask } from './strengthFocus';
import { trainingDaysOf } from './weekTurn';
import type { Workout } from './workout';

function activeGoal(member: Member) {
  const { goal, assessment } = strengthOf(member);
  const exercise = goal?.enabled ? findExercise(goal.exercise_id) : undefined;
  return goal && exercise ? { goal, assessment, exercise } : null;
}

function strengthTaskOf(member: Member, date: PlanDate, sessions: Sessions): StrengthTask | null {
  const active = activeGoal(member);
  if (!active) return null;
  const { goal, assessment, exercise } = active;
  const day = dayAt(member, date);
  if (assessment) return assessment.scheduledDay === day ? assessmentTask(exercise) : null;
  if (goal.verified && daysBetween(goal.verified.day, day) < REST_DAYS_AFTER_CHECK) {
    return goal.verified.day === day ? assessmentTask(exercise) : null;
  }
  const level = latestProgress(member, day)?.interpretation.next_level ?? workingLevel(goal);
  const isDue = level && goalDays(sessions, exercise).includes(date.dayIndex);
  return isDue ? trainingTask(exercise, goal.exercise_id, level) : null;
}

function buildWorkout(member: Member, date: PlanDate): Workout {
  const settings = settingsOf(member);
  const { weekIndex, dayIndex } = date;
  const sessions = weekSessions(trainingDaysOf(member, weekIndex));
  const task = strengthTaskOf(member, date, sessions);
  // Who has switched training off keeps the chosen days for the strength goal alone.
  const session = settings.equipment === 'none' ? undefined : sessions.get(dayIndex);

  if (!task && typeof session !== 'object') {
    const isRestDay = dayIndex === DAY_INDICES.findLast((day) => !sessions.has(day));
    return EASY_WORKOUTS[session ?? (isRestDay ? 'rest' : 'walk')];
  }

  const earlier = [...sessions].filter(([day]) => day < dayIndex).flatMap(([, done]) => movementsOf(done));
  const itemFor = (movement: Movement) => {
    const turn = earlier.filter((done) => done === movement).length;
    const exercise = pickExercise(movement, settings, member.world.seed + member.userId, turn);
    return exerciseItem(exercise, settings, weekIndex);
  };
  const goalMovement = task && activeGoal(member)?.exercise.movement;
  const others = movementsOf(session).filter((movement) => movement !== goalMovement);
  const title = typeof session === 'object' ? session.title : 'Силовая цель';
  const exercises = [...(task ? [task.item] : []), ...others.map(itemFor)];
  const workout = strengthWorkout(title, exercises, weekIndex < rampInWeeks(settings));
  return { ...workout, strength_focus: task?.focus };
}

function withInstanceIds(workout: Workout, day: LocalDay): Workout {
  const items = workout.items.map((item, at) => ({ ...item, exercise_instance_id: `${day}:${at}` }));
  return { ...workout, items };
}

/** A goal shows on all days or on none: a day without it makes the app wait for a rebuilt calendar. */
export function withGoalMarks(member: Member, workout: Workout): Workout {
  const active = activeGoal(member);
  const focus = active ? (workout.strength_focus ?? RECOVERY_FOCUS) : undefined;
  const awaited = focus?.day_type === 'recovery' && active?.assessment;
  return {
    ...workout,
    strength_focus: focus && { ...focus, progress_interpretation: latestProgress(member)?.interpretation },
    strength_goal_activation_policy: awaited
      ? { mode: 'assessment_pending', assessment_ymd: awaited.scheduledDay }
      : undefined,
  };
}

/** What profile and strength goal call for on that day. */
export function plannedWorkout(member: Member, date: PlanDate): Workout {
  return withInstanceIds(buildWorkout(member, date), dayAt(member, date));
}
