import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { CoachingWorkout } from '@/coaching/clients/records/coachingWorkout';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { WorkoutCards } from '@/coaching/training/WorkoutCards';
import { AppText } from '@/ui/AppText';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { SaveWorkoutTemplate, workoutTemplateSource } from './SaveWorkoutTemplate';
import { WorkoutOverview } from './WorkoutOverview';

interface CoachWorkoutCardProps {
  /** The trainer. */
  owner: string;
  workout: CoachingWorkout;
  /** Given only when the workout may be changed. */
  onEdit?: () => void;
}

/** One workout of a ward. Key it by the workout's id and revision. */
export function CoachWorkoutCard({ owner, workout, onEdit }: CoachWorkoutCardProps) {
  const [isOpen, setOpen] = useState(false);
  const { title, snapshot, cancelled, report } = workout;
  const comment = report?.note.trim();
  return (
    <View role="group" aria-label={title} style={styles.card}>
      {cancelled && (
        <AppText variant="small" tone="warning">
          Отменена · сохранена в истории
        </AppText>
      )}
      <WorkoutOverview rows={snapshot} title={title}>
        <View>
          {snapshot.map(({ exercise, sets }, at) => (
            <View key={at} style={styles.exercise}>
              <AppText variant="smallStrong" tone="accentSoft" style={styles.number}>
                {String(at + 1).padStart(2, '0')}
              </AppText>
              <AppText variant="small" style={styles.name}>
                {exercise.name}
              </AppText>
              <AppText variant="small" tone="muted">
                {`Подходов: ${sets.length}`}
              </AppText>
            </View>
          ))}
        </View>
      </WorkoutOverview>
      {!!comment && <AppText selectable>{`Комментарий подопечного: ${comment}`}</AppText>}
      {onEdit && <EditorAction label="Изменить тренировку или дату" onPress={onEdit} />}
      <SaveWorkoutTemplate owner={owner} source={() => workoutTemplateSource(workout)} />
      <Tappable aria-expanded={isOpen} onPress={() => setOpen(!isOpen)}>
        <AppText variant="smallStrong" tone="accent">
          {isOpen ? 'Свернуть подробности ▴' : 'Подходы, веса и техника ▾'}
        </AppText>
      </Tappable>
      {isOpen && <WorkoutCards workout={workout} />}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.sm },
  exercise: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.sm, paddingVertical: space.xxs },
  number: { fontVariant: ['tabular-nums'] },
  name: { flexGrow: 1, flexShrink: 1, flexBasis: 140 },
});
