/*
 * Draws one labelled row that is on or off, while the value itself lives with the caller. A press
 * hands `!value` to `onChange`, and the track and thumb change only once the new `value` comes
 * back. The track is just a picture: the role, name and checked state sit on the pressable row
 * around it.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space, surfaces, tones } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

interface SwitchRowProps {
  label: string;
  hint?: string;
  value: boolean;
  onChange: (value: boolean) => void;
}

/** A setting that is on or off. The whole row switches it. */
export function SwitchRow({ label, hint, value, onChange }: SwitchRowProps) {
  const largeText = useLargeText();
  return (
    <Tappable
      role="switch"
      aria-label={label}
      accessibilityHint={hint}
      aria-checked={value}
      onPress={() => onChange(!value)}
      style={styles.row}
    >
      <View style={styles.line}>
        <AppText variant={largeText ? 'small' : 'body'} style={styles.label}>
          {label}
        </AppText>
        <View style={[styles.track, value && styles.trackOn]}>
          <View style={[styles.thumb, value && styles.thumbOn]} />
        </View>
      </View>
      {!!hint && (
        <AppText variant="small" tone="muted">
          {hint}
        </AppText>
      )}
    </Tappable>
  );
}

/**
 * Alignment alone moves the thumb: `alignItems: 'flex-end'` in `trackOn` puts it at the far end.
 * Of the 46 of `track`, padding and border take 4 on each side, which leaves 38, so the 20 wide
 * thumb travels 18.
 */
const styles = StyleSheet.create({
  row: { paddingVertical: space.xs },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  label: { flex: 1 },
  track: {
    width: 46,
    padding: 3,
    borderRadius: radius.pill,
    borderWidth: 1,
    borderColor: lines.control,
    backgroundColor: surfaces.control,
  },
  trackOn: { ...selectedLook, alignItems: 'flex-end' },
  thumb: { width: 20, height: 20, borderRadius: radius.pill, backgroundColor: lines.control },
  thumbOn: { backgroundColor: tones.accent },
});
