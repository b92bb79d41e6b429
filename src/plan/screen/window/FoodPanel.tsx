import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { type DayFoodWindowOptions, foodWindowOf, type MealRow } from '../../food/foodWindow';
import type { DayRow } from '../../state/planTabState';
import { RationBuilderButton } from './FoodActions';
import { WindowHeader, WindowRow } from './WindowParts';

export function FoodPanel({ day, options }: { day: DayRow; options: DayFoodWindowOptions }) {
  const { title, subtitle, rows, emptyText, errorText, actions } = foodWindowOf(day, options);
  const largeText = useLargeText();

  return (
    <>
      <WindowHeader title={title} subtitle={subtitle} icon="silverware-fork-knife" />
      {rows.map((meal, position) => (
        <Meal key={position} {...meal} />
      ))}
      {!!emptyText && (
        <AppText variant="small" tone="soft" style={styles.note}>
          {emptyText}
        </AppText>
      )}
      {!!errorText && (
        <AppText variant="small" tone="muted" style={styles.note}>
          {errorText}
        </AppText>
      )}
      {actions && largeText && (
        <View style={styles.builder}>
          <RationBuilderButton day={day} />
        </View>
      )}
    </>
  );
}

/** A row only tells: a meal is confirmed in the editor. */
function Meal({ title, isDone, kcalText }: MealRow) {
  return (
    <WindowRow
      mark={<Icon name={isDone ? 'check-circle' : 'circle-outline'} tone={isDone ? 'success' : 'muted'} />}
      title={title}
      value={kcalText}
      valueTone={isDone ? 'success' : 'soft'}
      spoken={`${title}, ${kcalText}${isDone ? ', съедено' : ''}`}
    />
  );
}

const styles = StyleSheet.create({
  note: { paddingBottom: space.xs },
  builder: { paddingVertical: space.sm },
});
