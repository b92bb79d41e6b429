/*
 * Lists the weeks as a radio group and reports the key of the pressed row, leaving the choice
 * itself to the parent.
 */
import { View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { ListRow } from '@/ui/ListRow';
import type { WeeklyHistoryWeek } from '../records/weeklyHistory';

interface WeekPickerProps {
  /**
   * Each week_key serves as a React key, so it must not occur twice.
   */
  weeks: WeeklyHistoryWeek[];
  /**
   * Has to be an object out of `weeks`: rows compare by identity, so a copy with the same week_key
   * marks none. Null marks none either.
   */
  selected: WeeklyHistoryWeek | null;
  onPick: (weekKey: string) => void;
}

/** Everything but the charts shows the week picked here. */
export function WeekPicker({ weeks, selected, onPick }: WeekPickerProps) {
  if (weeks.length === 0) return <AppText tone="muted">Здесь появятся недели плана.</AppText>;
  return (
    <View role="radiogroup" aria-label="Неделя">
      {weeks.map((week) => {
        const isSelected = week === selected;
        return (
          <ListRow
            key={week.week_key}
            title={week.is_current ? 'Текущая неделя' : `Неделя ${week.label || week.week_key}`}
            subtitle={`еда ${week.macros.confirmed_days}/7 · шаги ${week.steps.days_with_steps}/7`}
            icon={isSelected ? 'check' : 'calendar-blank-outline'}
            iconTone={isSelected ? 'success' : 'muted'}
            selected={isSelected}
            onPress={() => onPick(week.week_key)}
          />
        );
      })}
    </View>
  );
}
