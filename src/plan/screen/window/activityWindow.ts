import { firstPresent, firstText, readLenientNumber, readPath, readRecord } from '@/lib/read';
import type { IconName } from '@/ui/Icon';
import type { DayRow } from '../../state/planTabState';
import { isNextWeekRow } from '../../state/weekRows';
import { workoutSubtitleFromWorkout } from '../../workout/workoutDuration';
import {
  getDayWorkoutItems,
  workoutItemMeta,
  workoutItemTitle,
  workoutSections,
} from '../../workout/workoutItems';
import { isPlannedTrainingAction, isRealTrainingWorkout, workoutKindRu } from '../../workout/workoutKind';

interface ActivityRow {
  icon: IconName;
  title: string;
  value: string;
  isLong?: boolean;
}

const NOT_YET = {
  rows: [
    {
      icon: 'calendar-clock-outline',
      title: 'Будущая активность',
      value: 'ещё рассчитывается',
      isLong: true,
    },
  ],
  openLine: 'Появится после фиксации силовой стратегии',
} satisfies { rows: ActivityRow[]; openLine: string };

/** What the compact activity window of a day shows. */
export function activityWindowOf(day: DayRow): { subtitle: string; rows: ActivityRow[]; openLine: string } {
  const subtitle = workoutSubtitleFromWorkout(day.workout, getDayWorkoutItems(day));
  if (isNextWeekRow(day) && day.future_training_unavailable === true) return { subtitle, ...NOT_YET };
  return { subtitle, rows: rowsOf(day), openLine: openLineOf(day) };
}

function rowsOf(day: DayRow): ActivityRow[] {
  const workout = readRecord(day.workout);
  const items = workoutSections(day)[0]?.items ?? [];
  const title = firstText(workout.title, workout.name, workout.kind, 'Тренинг');
  const focus = readRecord(workout.strength_focus);
  const strengthLine = firstText(
    focus.exercise_title,
    focus.title,
    isPlannedTrainingAction(workout) ? title : '',
  );

  const rows: ActivityRow[] = [{ icon: 'walk', title: 'Ходьба', value: stepsText(workout) }];
  if (strengthLine) rows.push({ icon: 'dumbbell', title: 'Силовая', value: strengthLine });
  rows.push({
    icon: 'leaf',
    title: workoutKindRu(workout) || title,
    value: isRealTrainingWorkout(workout, items) ? 'по плану' : 'лёгкий день',
  });
  if (items.length > 0) {
    const value = workoutItemMeta(items[0]) || 'детали';
    rows.push({ icon: 'clipboard-text-outline', title: workoutItemTitle(items[0]), value, isLong: true });
  }
  return rows;
}

function stepsText(workout: unknown): string {
  const own = firstPresent(workout, ['steps', 'target_steps', 'walk_steps', 'walking_steps']);
  const steps = readLenientNumber(own ?? readPath(workout, 'activity.steps')) ?? 0;
  return steps > 0 ? `${Math.round(steps)} шагов` : 'по режиму';
}

function openLineOf(day: DayRow): string {
  if (!isNextWeekRow(day)) return 'Открыть';
  return day.conservative_strategy_preview === true ? 'Предпросмотр' : 'План следующей недели';
}
