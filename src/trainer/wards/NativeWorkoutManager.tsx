import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import type { WorkoutDayPage } from '@/coaching/clients/createWorkoutClient';
import type { CoachingWorkout } from '@/coaching/clients/records/coachingWorkout';
import { NativeDayFeedback } from '@/coaching/food/NativeDayFeedback';
import { NativeWardNutrition } from '@/coaching/food/NativeWardNutrition';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { editorStyle } from '@/coaching/kit/editorStyle';
import { RegimePanel } from '@/coaching/kit/RegimePanel';
import { RegimeTabs } from '@/coaching/kit/RegimeTabs';
import { TrainingCalendar } from '@/coaching/kit/TrainingCalendar';
import { NativeWardProgress } from '@/coaching/progress/NativeWardProgress';
import type { LocalDay } from '@/lib/localDay';
import { AppText } from '@/ui/AppText';
import { Notice } from '@/ui/Notice';
import { useLasting } from '@/ui/useLasting';
import { useOnFocus } from '@/ui/useOnFocus';
import { useToday } from '@/ui/useToday';
import { CoachWorkoutCard } from '../editor/CoachWorkoutCard';
import { NativeWorkoutEditor } from '../editor/NativeWorkoutEditor';
import { createWorkoutManager, serviceToday, type WorkoutManagerState } from './createWorkoutManager';

interface NativeWorkoutManagerProps {
  /** The trainer. */
  owner: string;
  /** Give the element a key made of it. */
  ward: string;
  initialDay: LocalDay;
  /** A new number has the workouts read again. */
  refreshKey: number;
  /** While it is in doubt whether the trainer may see the ward. An open editor is a window of its own. */
  hidden: boolean;
}

/** A ward's day: what they eat, how they train, how they get on, and the trainer's word on it. */
export function NativeWorkoutManager({
  owner,
  ward,
  initialDay,
  refreshKey,
  hidden,
}: NativeWorkoutManagerProps) {
  const [manager] = useState(() => createWorkoutManager(ward, initialDay));
  useEffect(() => manager.open(), [manager]);
  useOnFocus(manager.focus, manager.blur);
  const firstKey = useRef(refreshKey);
  useEffect(() => {
    if (refreshKey !== firstKey.current) manager.refresh();
  }, [manager, refreshKey]);
  const state = useSyncExternalStore(manager.subscribe, manager.get);
  const { day, tab, page, marks, editor, isVisible } = state;
  const today = useToday();
  const place = `${ward} ${day}`;

  return (
    <View aria-hidden={!isVisible} style={[editorStyle.section, !isVisible && styles.hidden]}>
      <AppText variant="heading" role="heading" aria-level={2}>
        Режим подопечного
      </AppText>
      <TrainingCalendar
        value={day}
        onChange={manager.showDay}
        marks={marks}
        onMonthChange={manager.loadMonth}
      />
      <RegimeTabs value={tab} onChange={manager.showTab} />
      <RegimePanel active={tab === 'training'}>
        <Workouts
          owner={owner}
          state={state}
          onAdd={manager.add}
          onEdit={manager.edit}
          onReload={manager.load}
        />
      </RegimePanel>
      <RegimePanel active={tab === 'nutrition'}>
        <NativeWardNutrition key={place} owner={owner} ward={ward} day={day} active={tab === 'nutrition'} />
      </RegimePanel>
      <RegimePanel active={tab === 'progress'}>
        <NativeWardProgress ward={ward} />
      </RegimePanel>
      {day <= today && <NativeDayFeedback key={place} owner={owner} ward={ward} day={day} />}
      {editor && page && (
        <NativeWorkoutEditor
          key={editor.original?.workout_id ?? 'new'}
          owner={owner}
          ward={ward}
          day={day}
          original={editor.original}
          context={page.context}
          hidden={hidden || !isVisible}
          onClose={manager.closeEditor}
          onSaved={manager.afterSave}
        />
      )}
    </View>
  );
}

interface WorkoutsProps {
  owner: string;
  state: WorkoutManagerState;
  onAdd: () => void;
  onEdit: (workout: CoachingWorkout) => void;
  onReload: () => void;
}

function Workouts({ owner, state, onAdd, onEdit, onReload }: WorkoutsProps) {
  const { day, page, isLoading, message } = state;
  const isSlow = useLasting(isLoading && !page);
  const today = useToday();
  return (
    <View style={editorStyle.section}>
      {day >= today && <EditorAction label="＋ Добавить тренировку" disabled={isLoading} onPress={onAdd} />}
      {isSlow && <AppText tone="muted">Загружаем тренировки на выбранную дату…</AppText>}
      {!!message && (
        <Notice
          kind="warning"
          text={message}
          action={{ label: 'Повторить загрузку', busy: isLoading, onPress: onReload }}
        />
      )}
      {page?.items.length === 0 && <AppText tone="muted">На выбранную дату тренировок пока нет.</AppText>}
      {page?.items.map((workout) => (
        <CoachWorkoutCard
          // Anew after the editor, which may have settled the save that waited.
          key={`${workout.workout_id} ${workout.revision} ${!!state.editor}`}
          owner={owner}
          workout={workout}
          onEdit={mayEdit(workout, { owner, day, page }) ? () => onEdit(workout) : undefined}
        />
      ))}
    </View>
  );
}

const mayEdit = (
  { author_id, cancelled }: CoachingWorkout,
  { owner, day, page }: { owner: string; day: LocalDay; page: WorkoutDayPage },
) => day >= serviceToday(page) && page.context.can_assign && author_id === owner && !cancelled;

const styles = StyleSheet.create({ hidden: { opacity: 0, pointerEvents: 'none' } });
