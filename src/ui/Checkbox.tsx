/*
 * Draws a checkbox row whose whole area is pressable, with the label and hint beside the box. It
 * keeps no state: a press reports the opposite of `checked`, and the mark changes only when the
 * parent passes the new value back.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { Icon } from './Icon';
import { Tappable } from './Tappable';
import { lines, space, tones } from './theme';

interface CheckboxProps {
  label: string;
  /** Only spoken, for a box beside a text with a link or a button of its own. */
  labelHidden?: boolean;
  /** What the choice means, under its label. */
  hint?: string;
  checked: boolean;
  onChange: (checked: boolean) => void;
  disabled?: boolean;
}

/**
 * The label and hint are handed to accessibility separately from the visible text, so both remain
 * available there when `labelHidden` removes them from the screen.
 */
export function Checkbox({ label, labelHidden, hint, checked, onChange, disabled }: CheckboxProps) {
  return (
    <Tappable
      role="checkbox"
      aria-label={label}
      accessibilityHint={hint}
      aria-checked={checked}
      disabled={disabled}
      onPress={() => onChange(!checked)}
      style={styles.row}
    >
      <View style={[styles.box, checked && styles.checked]}>
        <Icon name="check" color={checked ? tones.onAccent : 'transparent'} />
      </View>
      {!labelHidden && (
        <View style={styles.label}>
          <AppText>{label}</AppText>
          {!!hint && (
            <AppText variant="small" tone="muted">
              {hint}
            </AppText>
          )}
        </View>
      )}
    </Tappable>
  );
}

/**
 * The box has no size of its own and takes it from the icon. That is why an unchecked box still
 * holds the icon, only transparent.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingVertical: space.xs },
  box: {
    borderRadius: 7,
    borderWidth: 2,
    borderColor: lines.control,
  },
  checked: { borderColor: tones.accent, backgroundColor: tones.accent },
  label: { flex: 1 },
});
