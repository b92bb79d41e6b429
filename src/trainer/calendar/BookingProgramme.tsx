/*
 * Lets the trainer attach a workout to a booking, or leave it without one. The choice is held by
 * the parent; this card draws it and reports taps. When the workout is fixed the list is gone, but
 * the text about it stays.
 */
import { View } from 'react-native';
import type { CoachingWorkout } from '@/coaching/clients/records/coachingWorkout';
import { plural } from '@/lib/plural';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Choice } from './Choice';

interface BookingProgrammeProps {
  workouts: CoachingWorkout[];
  workout: CoachingWorkout | null;
  hint: string;
  /** The appointment has its workout, which moves with it. */
  isFixed: boolean;
  disabled: boolean;
  /**
   * Null means that the booking is made without a programme.
   */
  onChoose: (workout: CoachingWorkout | null) => void;
}

export function BookingProgramme({
  workouts,
  workout,
  hint,
  isFixed,
  disabled,
  onChoose,
}: BookingProgrammeProps) {
  // The null added at the end of the list is the «Пока без программы» row. With no workout both
  // sides of the comparison are undefined, so that row is the chosen one.
  return (
    <Card title="Программа занятия">
      {!!hint && (
        <AppText variant="small" tone="warning" aria-live="polite">
          {hint}
        </AppText>
      )}
      {!isFixed && (
        <View>
          {[...workouts, null].map((each) => (
            <Choice
              key={each?.workout_id ?? 'none'}
              name={each?.title ?? 'Пока без программы'}
              isChosen={each?.workout_id === workout?.workout_id}
              disabled={disabled}
              onPress={() => onChoose(each)}
            />
          ))}
        </View>
      )}
      <AppText variant="small" tone="soft">
        {workout
          ? `${workout.title} · ${exerciseCount(workout)}. При переносе дата программы изменится вместе с записью.`
          : 'Можно записать время, а программу подготовить отдельно. У этой записи пока нет связанной тренировки.'}
      </AppText>
    </Card>
  );
}

/**
 * The noun follows the number: 1 упражнение, 3 упражнения, 5 упражнений.
 */
const exerciseCount = ({ snapshot: { length } }: CoachingWorkout) =>
  `${length} ${plural(length, 'упражнение', 'упражнения', 'упражнений')}`;
