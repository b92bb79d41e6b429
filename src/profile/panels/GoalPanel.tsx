/*
 * Offers the goals as tiles and explains the chosen one. A press sends the goal out through
 * `onEdit`, and the tile and its hint follow when the new `goal` comes back as a prop. A warning
 * with a way to the strength settings joins them for some goals.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Notice } from '@/ui/Notice';
import { space } from '@/ui/theme';
import { findGoal, GOALS, isRecompositionGoal } from '../form/choices';
import type { FormChanges } from '../form/profileForm';
import { Hint, StepHeader } from './SectionHeader';
import { Tiles } from './Tiles';

interface GoalPanelProps {
  goal: string;
  /**
   * Not enough for the warning by itself: `isRecompositionGoal` must also hold for the chosen
   * goal.
   */
  lacksStrengthGoal: boolean;
  onEdit: (changes: FormChanges) => void;
  onStrength: () => void;
}

export function GoalPanel({ goal, lacksStrengthGoal, onEdit, onStrength }: GoalPanelProps) {
  // May find nothing, for instance while no goal is chosen, and then the hint is left out.
  const chosen = findGoal(goal);
  return (
    <>
      <StepHeader title="Выбери цель" text="От этого зависит стратегия плана" />
      <Tiles
        label="Цель"
        options={GOALS}
        selected={goal}
        minWidth={140}
        onPress={(value) => onEdit({ goal: value })}
      >
        {({ goalIconName, label }, tone) => (
          <View style={styles.goal}>
            <Icon name={goalIconName} size={28} tone={tone} />
            <AppText variant="bodyStrong" tone={tone} centered>
              {label}
            </AppText>
          </View>
        )}
      </Tiles>
      {chosen && <Notice icon="creation-outline" text={chosen.hint} />}
      {lacksStrengthGoal && isRecompositionGoal(goal) && (
        <Notice
          kind="warning"
          title="Рекомпозиция работает от силового стимула"
          text="Если силовой нагрузки нет, система поведёт цель осторожнее: ближе к поддержанию с контролем питания."
          action={{ label: 'Настроить силовой блок', onPress: onStrength }}
        />
      )}
      <Hint>Сушка появится позже.</Hint>
    </>
  );
}

const styles = StyleSheet.create({
  goal: { alignItems: 'center', gap: space.sm, paddingVertical: space.xs },
});
