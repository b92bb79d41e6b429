import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Icon } from '@/ui/Icon';
import { space } from '@/ui/theme';
import { useLatest } from '@/ui/useLatest';
import { type DayFoodWindowOptions, foodWindowOf, type MealRow } from '../../food/foodWindow';
import { openAutoPlan, openRationBuilder } from '../../food/openMeal';
import type { DayRow } from '../../state/planTabState';
import { WindowHeader, WindowRow } from './WindowParts';

export function FoodPanel({ day, options }: { day: DayRow; options: DayFoodWindowOptions }) {
  const { title, subtitle, rows, emptyText, errorText, actions } = foodWindowOf(day, options);
  // Unchanging, so that another day redraws the calories and not the buttons.
  const onAutoPlan = useLatest(() => openAutoPlan(day, options));
  const onRationBuilder = useLatest(() => openRationBuilder(day));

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
      {actions && <Actions {...actions} onAutoPlan={onAutoPlan} onRationBuilder={onRationBuilder} />}
    </>
  );
}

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

interface ActionsProps {
  autoPlanLabel: string;
  isAutoPlanEnabled: boolean;
  onAutoPlan: () => void;
  onRationBuilder: () => void;
}

function Actions({ autoPlanLabel, isAutoPlanEnabled, onAutoPlan, onRationBuilder }: ActionsProps) {
  return (
    <View style={styles.actions}>
      <ButtonRow>
        <Button icon="brain" label={autoPlanLabel} disabled={!isAutoPlanEnabled} onPress={onAutoPlan} />
        <Button variant="secondary" label="Собрать приём" onPress={onRationBuilder} />
      </ButtonRow>
    </View>
  );
}

const styles = StyleSheet.create({ note: { paddingBottom: space.xs }, actions: { paddingTop: space.sm } });
