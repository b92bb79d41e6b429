import type { LocalDay } from '@/lib/localDay';
import type {
  CoachingWorkout,
  WorkoutAssignContext,
  WorkoutTemplate,
} from '@/coaching/clients/records/coachingWorkout';

export interface NativeWorkoutEditorProps {
  /** The trainer. */
  owner: string;
  /** The trainer again for a template. */
  ward: string;
  /** The day it was opened for. */
  day: LocalDay;
  /** The workout that is changed; null or absent for a new one. */
  original?: CoachingWorkout | null;
  /** That of the day's workouts; a template needs none. */
  context?: WorkoutAssignContext | null;
  /** While the access is checked again: the window stays, what was written is neither shown nor touched. */
  hidden?: boolean;
  /** What was written stays on the phone. */
  onClose: () => void;
  /** With the saved workout's day, or nothing for a template. */
  onSaved: (day?: LocalDay) => void;
  templateMode?: boolean;
  /** One to change, or a copy without an id. */
  template?: WorkoutTemplate | null;
}

/** A window of its own over the page that opens it, which keeps its place meanwhile. */
export function NativeWorkoutEditor(_props: NativeWorkoutEditorProps) {
  return null;
}
