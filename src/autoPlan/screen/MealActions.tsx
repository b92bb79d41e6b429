/*
 * Draws the two buttons under a meal: one opens the ration builder, the other confirms the draft.
 * The component holds no state of its own; the flags passed in decide label, color and
 * availability, and both presses go straight to the editor's actions. Confirming is open only
 * while the meal has food and is not yet confirmed.
 */
import { StyleSheet, View } from 'react-native';
import { Button } from '@/ui/Button';
import { IconButton } from '@/ui/IconButton';
import { lines, radius, space, tones, withOpacity } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { EditorActions } from '../state/editorState';

interface MealActionsProps {
  hasFood: boolean;
  /**
   * Adds the glow and nothing more: a meal without changes can still be confirmed.
   */
  hasChanges: boolean;
  slotConfirmed: boolean;
  saving: boolean;
  actions: EditorActions;
}

/** Pinned under the meal, so always one line: with large text the rarer action keeps only its icon. */
export function MealActions({ hasFood, hasChanges, slotConfirmed, saving, actions }: MealActionsProps) {
  const largeText = useLargeText();
  // Shown only while nothing is being saved; a running save puts its own label over either of
  // these.
  const restingLabel = slotConfirmed ? 'Готово' : 'Подтвердить';
  // Shared by both forms of the button, so switching to the icon alone keeps the same label and
  // the same action.
  const build = { icon: 'tune-variant', label: 'Ручная сборка', onPress: actions.openRationBuilder } as const;
  return (
    <View style={styles.row}>
      {largeText ? (
        <IconButton tone="accent" {...build} style={styles.square} />
      ) : (
        <Button variant="secondary" compact {...build} style={styles.build} />
      )}
      <Button
        variant={slotConfirmed ? 'success' : 'primary'}
        icon={largeText ? undefined : 'check'}
        label={saving ? 'Фиксирую' : restingLabel}
        busy={saving}
        disabled={!hasFood || slotConfirmed}
        onPress={actions.confirmDraft}
        style={[styles.confirm, hasChanges && styles.glowing, slotConfirmed && styles.done]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: space.sm },
  build: { alignSelf: 'stretch', paddingHorizontal: space.md },
  square: {
    width: 60,
    height: 'auto',
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.accent,
  },
  confirm: { flex: 1, paddingHorizontal: space.xs },
  glowing: { boxShadow: `0 0 18px ${withOpacity(tones.accent, 0.45)}` },
  done: { opacity: 0.64 },
});
