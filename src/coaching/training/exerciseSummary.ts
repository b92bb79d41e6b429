import type { CoachingWorkout, WorkoutExerciseRow, WorkoutSet } from '../clients/records/coachingWorkout';
import { formatRest } from '../kit/restTime';

export const reportStatus = {
  completed: 'Тренировался',
  partial: 'Частично выполнена',
  skipped: 'Пропущена',
} as const;

/** An exercise's plan in one line: "3 × 10 повт. · отдых 1:30". */
export function exerciseSummary({ sets }: Pick<WorkoutExerciseRow, 'sets'>): string {
  const amounts = new Set(sets.map(amountText));
  const rests = new Set(sets.flatMap(({ rest_seconds: rest }) => rest || []));
  const [amount] = amounts;
  const [rest] = rests;
  const plan = `${sets.length} × ${amounts.size === 1 ? amount : 'по плану'}`;
  return rests.size === 1 ? `${plan} · отдых ${formatRest(rest)}` : plan;
}

const amountText = ({ reps, seconds }: WorkoutSet) =>
  reps === null ? `${seconds ?? '—'} сек.` : `${reps} повт.`;

/** How far the member has got with a workout, and whose plan it is. */
export function workoutSummary(
  { cancelled, report, author_id, ward_id }: CoachingWorkout,
  doneSets: number,
  allSets: number,
): string {
  const plan = author_id === ward_id ? 'Мой план' : 'План тренера';
  const standing = cancelled ? 'Отменена' : report ? reportStatus[report.status] : plan;
  return `${standing} · ${doneSets}/${allSets} подходов`;
}
