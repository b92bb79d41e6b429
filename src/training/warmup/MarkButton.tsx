/*
 * Shows the tick button of one warm-up or cool-down item from the day's marks. It subscribes to
 * the whole store but picks out its item by the same key that toggleWarmupCompleted uses, so a
 * press comes back as a new state and redraws the button.
 */
import { useSyncExternalStore } from 'react';
import { Button } from '@/ui/Button';
import { isCooldownTrainingItem, warmupCompletionExerciseKey, type WorkoutItem } from '../workout/items';
import type { WarmupMarks } from './createWarmupMarks';

export function MarkButton({ marks, item, index }: { marks: WarmupMarks; item: WorkoutItem; index: number }) {
  const { kind, marked, saving } = useSyncExternalStore(marks.subscribe, marks.get);
  const key = warmupCompletionExerciseKey(item, index);
  const isMarked = marked.includes(key);
  // Whatever is not recognised as a cool-down is worded as a warm-up.
  const [name, object] = isCooldownTrainingItem(item) ? ['Заминка', 'заминку'] : ['Разминка', 'разминку'];
  return (
    <Button
      label={isMarked ? 'Выполнено' : 'Выполнил'}
      aria-label={isMarked ? `${name} выполнена` : `Отметить ${object} выполненной`}
      variant={isMarked ? 'success' : 'secondary'}
      icon={isMarked ? 'check-circle' : 'check-circle-outline'}
      busy={kind === 'loading' || saving.includes(key)}
      disabled={kind === 'unavailable'}
      onPress={() => marks.toggleWarmupCompleted(item, index)}
    />
  );
}
