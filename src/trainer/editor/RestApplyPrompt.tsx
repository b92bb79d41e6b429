/*
 * Asks whether a rest entered for one set should go to other sets too, and reports the answer
 * through callbacks. It holds no state and changes no set itself, so applying the rest and hiding
 * the prompt are up to the parent.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { radius, selectedLook, space } from '@/ui/theme';

interface RestApplyPromptProps {
  /** The rest that was just entered for one set. */
  value: string;
  disabled: boolean;
  /**
   * 'exercise' reaches the sets of this exercise, 'workout' those of the whole workout.
   */
  onApply: (reach: 'exercise' | 'workout') => void;
  /**
   * The answer "only this set": no reach is passed on.
   */
  onDismiss: () => void;
}

/** Offers to give a rest to more sets. */
export function RestApplyPrompt({ value, disabled, onApply, onDismiss }: RestApplyPromptProps) {
  const action = (label: string, onPress: () => void) => (
    <Button
      compact
      variant="quiet"
      label={label}
      disabled={disabled}
      onPress={onPress}
      style={styles.action}
    />
  );
  return (
    <View style={styles.prompt}>
      <AppText variant="small" aria-live="polite" style={styles.question}>
        {`Отдых ${value} — применить ко всем подходам?`}
      </AppText>
      <View style={styles.actions}>
        {action('В этом упражнении', () => onApply('exercise'))}
        {action('Во всей тренировке', () => onApply('workout'))}
        {action('Только этот подход', onDismiss)}
      </View>
    </View>
  );
}

/**
 * `selectedLook` is spread first, so the border width and radius after it win over any it carries.
 */
const styles = StyleSheet.create({
  prompt: {
    ...selectedLook,
    borderWidth: 1,
    borderRadius: radius.control,
    paddingTop: space.md,
    marginBottom: space.md,
  },
  question: { paddingHorizontal: space.md },
  actions: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: space.xs },
  action: { paddingHorizontal: space.sm },
});
