import { StyleSheet } from 'react-native';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { tones, withOpacity } from '@/ui/theme';
import type { EditorActions } from '../state/editorState';

interface MealActionsProps {
  hasFood: boolean;
  hasChanges: boolean;
  slotConfirmed: boolean;
  saving: boolean;
  actions: EditorActions;
}

export function MealActions({ hasFood, hasChanges, slotConfirmed, saving, actions }: MealActionsProps) {
  const restingLabel = slotConfirmed ? 'Готово' : 'Подтвердить';
  return (
    <ButtonRow>
      <Button
        variant="secondary"
        icon="tune-variant"
        label="Ручная сборка"
        onPress={actions.openRationBuilder}
      />
      <Button
        variant={slotConfirmed ? 'success' : 'primary'}
        icon="check"
        label={saving ? 'Фиксирую' : restingLabel}
        busy={saving}
        disabled={!hasFood || slotConfirmed}
        onPress={actions.confirmDraft}
        style={[hasChanges && styles.glowing, slotConfirmed && styles.done]}
      />
    </ButtonRow>
  );
}

const styles = StyleSheet.create({
  glowing: { boxShadow: `0 0 18px ${withOpacity(tones.accent, 0.45)}` },
  done: { opacity: 0.64 },
});
