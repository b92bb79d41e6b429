/** What the journal says of a member's level, and the load that follows from it. */
import type { LocalDay } from '@/lib/localDay';
import type { Member } from './member';
import { loadField, reachesGoal, strengthOf, workingLevel, type Level } from './strength';
import { journalOf, newestCheckins, type Checkin } from './strengthJournal';

const LOAD_STEP_KG = 2.5;

/** Steps up or down, the action, and why. */
const CONCLUSIONS = {
  unknown_resolved: [0, 'keep', 'Проверка показала рабочий уровень. С него и начнём.'],
  too_easy: [2, 'raise_start', 'Все подходы выполнены с большим запасом.'],
  ready_to_progress: [1, 'raise_start', 'Все подходы выполнены, и силы ещё оставались.'],
  ok: [0, 'keep', 'Все подходы выполнены. Закрепим эту нагрузку.'],
  needs_repeat: [0, 'repeat', 'До плана не хватило совсем немного.'],
  too_heavy: [-2, 'lower', 'Повторов вышло заметно меньше, чем по плану.'],
} as const;

/**
 * The order of the checks matters: a level check is recognised first, then missing reps decide,
 * and the reserve counts only when the whole plan was met.
 */
function statusOf({ day_type, sets, reserve_reps: reserve }: Checkin): keyof typeof CONCLUSIONS {
  if (day_type === 'assessment') return 'unknown_resolved';
  const planned = sets.reduce((sum, set) => sum + (set.planned_reps ?? 0), 0);
  // Reps are capped set by set, so extra ones in one set don't make up for another: 6, 5, 4
  // against 5 each gives 14 of 15.
  const met = sets.reduce((sum, set) => sum + Math.min(set.actual_reps ?? 0, set.planned_reps ?? 0), 0);
  // Of 15 planned reps, 12 to 14 mean a repeat, and 11 or fewer mean too heavy.
  if (met < planned) return met < planned * 0.8 ? 'too_heavy' : 'needs_repeat';
  if (reserve === '3+') return 'too_easy';
  // An entry that leaves the reserve null also counts as ready to progress.
  return reserve === '0' || reserve === '1' ? 'ok' : 'ready_to_progress';
}

/** Builds on the weight really lifted, not on the planned one. */
function interpret(checkin: Checkin, working: Level) {
  const load = loadField(checkin.exercise_id);
  const status = statusOf(checkin);
  const [steps, action, explanation] = CONCLUSIONS[status];
  // Sets with no reps go last, whatever their weight, so a failed 110 kg does not beat 100 kg for
  // 5. After that the heavier set wins, then the one with more reps.
  const [best] = checkin.sets
    .map((set) => ({ kg: (load && set[`actual_${load}`]) ?? 0, reps: set.actual_reps ?? 0, set }))
    .sort((a, b) => Math.sign(b.reps) - Math.sign(a.reps) || b.kg - a.kg || b.reps - a.reps);
  const level = (kg: number, reps: number): Level => ({
    weight_kg: null,
    extra_weight_kg: null,
    reps,
    ...(load && { [load]: kg }),
  });
  const { kg = 0, reps = 0, set } = best ?? {};
  // The next workout keeps the planned reps even if fewer were done, and takes the reps really
  // done only where there was no plan.
  const aimedReps = set?.planned_reps ?? reps;
  // Keeps a lowered weight from falling to zero: 5 kg minus two steps gives 2.5 kg. Added weight
  // may go down to 0, which leaves plain body weight.
  const lightest = load === 'weight_kg' ? Math.min(kg, LOAD_STEP_KG) : 0;
  // Without a load the steps count reps: 8 aimed reps judged too heavy become 6, and never fewer
  // than 1.
  const next = load
    ? level(Math.max(lightest, kg + steps * LOAD_STEP_KG), aimedReps)
    : level(0, Math.max(1, aimedReps + steps));
  // A check doesn't derive a level from its sets here; both levels are the working level that was
  // passed in.
  const isCheck = status === 'unknown_resolved';
  return {
    status,
    explanation_ru: explanation,
    adjustment: { action },
    inferred_level: isCheck ? working : level(kg, reps),
    next_level: isCheck ? working : next,
  };
}

/** The last workout since the goal's starting point was set, and what follows from it. Skipped days change nothing. */
export function latestProgress(member: Member, before?: LocalDay) {
  const { goal, startedAt } = strengthOf(member);
  const working = goal && workingLevel(goal);
  if (!working) return null;
  // The list is newest first, so the first match is the latest. `before` leaves out its own day as
  // well as later ones.
  const checkin = newestCheckins(member).find(
    ({ done, exercise_id, saved_at, day_ymd }) =>
      done && exercise_id === goal.exercise_id && saved_at >= startedAt && (!before || day_ymd < before),
  );
  return checkin ? { checkin, interpretation: interpret(checkin, working) } : null;
}

/** Replaces the day's entry. True when it has just reached the goal. */
export function saveCheckin(member: Member, checkin: Checkin): boolean {
  // Must come before `latestProgress`, which reads the journal again. If a newer matching entry
  // exists, that one is judged and not the one just saved.
  journalOf(member).set(checkin.day_ymd, checkin);
  const { goal } = strengthOf(member);
  const level = latestProgress(member)?.interpretation.inferred_level;
  // Once `reachedAt` is set it stays, so later entries can't report the same goal a second time.
  if (!goal || goal.reachedAt || !level || !reachesGoal(goal, level)) return false;
  goal.reachedAt = checkin.saved_at;
  return true;
}
