/*
 * Shows the seven days of one plan week as checkboxes, with a recovery hint for the chosen ones.
 * Days are offsets from the plan's start, not weekdays, and each offset is turned into a date only
 * for display. The component keeps no choice of its own: a press reports the offset through
 * onToggle, and the new choice comes back in days.
 */
import { StyleSheet, View } from 'react-native';
import { addDays, type LocalDay, weekdayIndex, WEEKDAYS } from '@/lib/localDay';
import { buildTrainingRecoveryHint } from '@/lib/training/trainingRecoveryHint';
import { AppText } from '@/ui/AppText';
import { Notice } from '@/ui/Notice';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

const OFFSETS = [0, 1, 2, 3, 4, 5, 6];

interface NextWeekTrainingDaySelectorProps {
  /** Null until the plan is here. */
  planStartYmd: LocalDay | null;
  weekIndex: number;
  /** Offsets 0 to 6 of that week. */
  days: readonly number[];
  disabled: boolean;
  /**
   * Gets the offset within the week, 0 to 6, and never a date or a weekday number.
   */
  onToggle: (day: number) => void;
}

export function NextWeekTrainingDaySelector({
  planStartYmd,
  weekIndex,
  days,
  disabled,
  onToggle,
}: NextWeekTrainingDaySelectorProps) {
  // Stays above the early return, since a hook has to run in every render, with or without a plan.
  const largeText = useLargeText();
  if (!planStartYmd) {
    return (
      <AppText variant="small" tone="muted">
        Селектор станет доступен после синхронизации плана.
      </AppText>
    );
  }
  // Counted in days from the plan's start: week index 2 begins 14 days after it, so offset 3 is 17
  // days after the start and is labelled as day 18.
  const firstDay = weekIndex * OFFSETS.length;
  // The weekday comes from the date itself, as a plan may start on any day. Cutting five
  // characters leaves month and day, '03-11' of '2026-03-11'.
  const dateOf = (day: number) => {
    const date = addDays(planStartYmd, firstDay + day);
    return { weekday: WEEKDAYS[weekdayIndex(date)], monthAndDay: date.slice(5) };
  };
  // The hint gets the same names that the tiles show, so its text can be matched to them.
  const hint = buildTrainingRecoveryHint(days, (day) => {
    const { weekday, monthAndDay } = dateOf(day);
    return `${weekday} (${monthAndDay})`;
  });

  return (
    <>
      <View role="group" aria-label="Дни следующей недели" style={styles.days}>
        {OFFSETS.map((day) => {
          const { weekday, monthAndDay } = dateOf(day);
          const checked = days.includes(day);
          return (
            <Tappable
              key={day}
              role="checkbox"
              aria-checked={checked}
              disabled={disabled}
              onPress={() => onToggle(day)}
              style={[styles.place, styles.day, largeText && styles.wide, checked && selectedLook]}
            >
              <AppText variant="bodyStrong" tone={checked ? 'accent' : 'text'}>
                {weekday}
              </AppText>
              <AppText variant="meta" tone="soft">{`день ${firstDay + day + 1}`}</AppText>
              <AppText variant="meta" tone="muted">
                {monthAndDay}
              </AppText>
            </Tappable>
          );
        })}
        {/* Without it, the last row's tiles would be wider than the others. */}
        <View style={[styles.place, largeText && styles.wide]} />
      </View>
      <AppText variant="small" tone="soft">{`Неделя ${weekIndex} · выбрано ${days.length}/7`}</AppText>
      <Notice icon="heart-pulse" text={hint.text} />
    </>
  );
}

/**
 * Four tiles of 21% take 84% of a row and leave room for the gaps, while a fifth would pass 100%.
 * At 40% two fit. Seven days and the empty place make eight, which fills whole rows both ways.
 */
const styles = StyleSheet.create({
  days: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  // Four in a row, and two with large text.
  place: { flexGrow: 1, flexBasis: '21%' },
  wide: { flexBasis: '40%' },
  day: {
    alignItems: 'center',
    paddingVertical: space.sm,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
});
