/*
 * Draws a card that offers the viewer a portion fitted to a training day. The wording is made from
 * the preview, and the button hands that same preview back to the caller. The card keeps no state,
 * so the parent decides when it is shown and when it counts as busy.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { familyPortionText, type FamilyTrainingPortionPreview } from './familyTrainingPortion';

interface FamilyTrainingPortionCardProps {
  preview: FamilyTrainingPortionPreview;
  /**
   * Changes the label and marks the button busy for as long as the parent keeps it true.
   */
  isApplying: boolean;
  /**
   * May be left out: the button is still drawn then, and a press does nothing.
   */
  onApply?: (preview: FamilyTrainingPortionPreview) => void;
}

export function FamilyTrainingPortionCard({ preview, isApplying, onApply }: FamilyTrainingPortionCardProps) {
  return (
    <View style={styles.card}>
      <View style={styles.header}>
        <Icon name="dumbbell" tone="accent" />
        <AppText variant="bodyStrong" role="heading" aria-level={4} style={styles.title}>
          Порция под тренировку
        </AppText>
      </View>
      <AppText variant="small" tone="soft">
        {familyPortionText(preview)}
      </AppText>
      <Button
        variant="secondary"
        compact
        label={isApplying ? 'Применяю…' : 'Применить к моей порции'}
        busy={isApplying}
        onPress={() => onApply?.(preview)}
        style={styles.button}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    gap: space.sm,
    padding: space.md,
    borderRadius: radius.row,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
  header: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  title: { flex: 1 },
  button: { alignSelf: 'stretch' },
});
