import { StyleSheet, View } from 'react-native';
import type { CoachingExercise } from '@/coaching/clients/records/coachingExercise';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space } from '@/ui/theme';

interface ExerciseChoiceProps {
  exercise: CoachingExercise;
  /** Of its muscles, joined. */
  groups: string;
  isAdded: boolean;
  isExpanded: boolean;
  disabled: boolean;
  onExpand: () => void;
  onToggle: () => void;
  /** For an own exercise. */
  onEdit?: () => void;
}

/** One found exercise: the name opens its description, the button puts it into the workout or takes it out. */
export function ExerciseChoice({
  exercise: { name, description },
  groups,
  isAdded,
  isExpanded,
  disabled,
  onExpand,
  onToggle,
  onEdit,
}: ExerciseChoiceProps) {
  return (
    <View style={styles.choice}>
      <View style={styles.line}>
        <Tappable aria-expanded={isExpanded} onPress={onExpand} style={styles.words}>
          <AppText variant="bodyStrong">{`${name} ${isExpanded ? '▾' : '▸'}`}</AppText>
          <AppText variant="small" tone="muted">
            {groups || 'Без группы'}
          </AppText>
        </Tappable>
        <Tappable
          role="checkbox"
          aria-checked={isAdded}
          aria-label={`${isAdded ? 'Убрать' : 'Добавить'}: ${name}`}
          disabled={disabled}
          onPress={onToggle}
          style={[styles.add, isAdded && selectedLook]}
        >
          <Icon name={isAdded ? 'check' : 'plus'} tone="accent" />
        </Tappable>
      </View>
      {isExpanded && (
        <View style={styles.details}>
          <AppText variant="small" tone="soft">
            {description || 'Описание не добавлено'}
          </AppText>
          {onEdit && (
            <Button
              compact
              variant="secondary"
              label="Редактировать упражнение"
              disabled={disabled}
              onPress={onEdit}
            />
          )}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  choice: { paddingVertical: space.xs },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  words: { flex: 1, paddingVertical: space.xs },
  add: { alignItems: 'center', borderRadius: radius.control, borderWidth: 1, borderColor: lines.accent },
  details: { gap: space.sm, paddingBottom: space.sm },
});
