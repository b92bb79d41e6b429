import type { LocalDay } from '@/lib/localDay';

// Workouts are made and kept in the form in which they are sent.

export interface WorkoutItem {
  type: 'warmup' | 'exercise' | 'cooldown' | 'task';
  name: string;
  exercise_id?: string;
  exercise_instance_id?: string;
  /** Of everything but exercises, twice: one screen prints "5–7 мин" as it is, another adds the unit. */
  target?: string;
  minutes?: string;
  sets?: number;
  reps?: string;
  rir?: string;
  rest?: string;
  rest_seconds?: number;
  weight_kg?: number;
  extra_weight_kg?: number;
  measurement_type?: 'repetitions' | 'duration_seconds';
  load_semantics?: 'bodyweight_duration';
  duration_seconds_min?: number;
  duration_seconds_max?: number;
  pattern?: string;
  primary_muscles?: string[];
  secondary_muscles?: string[];
  note?: string;
  purpose_hint?: string;
  source?: 'strength_focus';
  training_plan_patch_id?: string;
  replaced_from_exercise_id?: string;
  replaced_from_name?: string;
}

export interface StrengthSet {
  set_number: number;
  weight_kg?: number;
  extra_weight_kg?: number;
  reps: number;
  load_label: string;
  label: string;
}

export interface StrengthFocus {
  enabled: true;
  day_type: 'training' | 'assessment' | 'recovery';
  day_type_label: string;
  exercise_id?: string;
  exercise_title?: string;
  warmup_sets?: StrengthSet[];
  work_sets?: StrengthSet[];
  preview: { today_label: string; sets_label?: string; rest?: string };
  /** With its unit, since the training screen prints it as it stands. */
  rest_seconds?: string;
  hint_text?: string;
  safety_text?: string;
  progress_interpretation?: object;
}

export interface Workout {
  kind: 'strength' | 'cardio' | 'walk' | 'mobility' | 'rest';
  title: string;
  style?: 'light' | 'base';
  is_light?: boolean;
  intensity?: string;
  minutes: number;
  steps: number;
  strategy_note: string;
  items: WorkoutItem[];
  strength_focus?: StrengthFocus;
  strength_goal_activation_policy?: { mode: 'assessment_pending'; assessment_ymd: LocalDay };
}
