import type { CoachingWorkout } from '@/coaching/clients/records/coachingWorkout';

export interface CoachWorkoutCardProps {
  /** The trainer. */
  owner: string;
  workout: CoachingWorkout;
  /** Given only when the workout may be changed. */
  onEdit?: () => void;
}

/** Key it by the workout's id and revision. */
export function CoachWorkoutCard(_props: CoachWorkoutCardProps) {
  return null;
}
