/*
 * Puts the day's plan above the result form, or above a rest notice when the day has no work to
 * record.
 */
import { View } from 'react-native';
import { EmptyState } from '@/ui/EmptyState';
import { isWorkStrengthDay } from '../calendar/strengthFocus';
import { looks } from '../looks';
import { CheckinForm, type CheckinFormProps } from './CheckinForm';
import { DayPlan } from './DayPlan';

/** The day's task and its form. A tap that no control takes folds the rest timer away. */
export function StrengthDayDetails(form: CheckinFormProps) {
  const { timer } = form;
  const { day } = form.target;
  if (!day.strength) return null;
  // Touches are claimed only while the timer is open, so collapse runs only then. React Native
  // asks the innermost view first: buttons keep their taps, and SetRow claims those around its
  // fields.
  return (
    <View
      style={looks.stack}
      onStartShouldSetResponder={() => timer.isOpen}
      onResponderRelease={timer.collapse}
    >
      <DayPlan day={day} focus={day.strength} />
      {isWorkStrengthDay(day.strength) ? (
        <CheckinForm {...form} />
      ) : (
        <EmptyState
          icon="weather-night"
          title="День отдыха"
          text="Это день восстановления. Здесь нет силового результата для записи."
        />
      )}
    </View>
  );
}
