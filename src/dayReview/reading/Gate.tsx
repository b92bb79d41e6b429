/*
 * Draws a button that says whether something is unfolded, and passes presses on. It holds no state
 * and does not draw what it opens: the caller flips `open` in `onPress` and shows the content
 * itself, as `DeepReadingPanel` does. The chevron and `aria-expanded` both follow `open`, so the
 * two can't differ.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces, tones } from '@/ui/theme';

interface GateProps {
  open: boolean;
  icon: IconName;
  iconColor?: string;
  text: string;
  hint?: string;
  /** What a screen reader says in place of the text. */
  label: string;
  /** How much lies behind it. */
  count?: number;
  /** In capitals. */
  loud?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

/** Opens and closes what stands under it. */
export function Gate({
  open,
  icon,
  iconColor = tones.accent,
  text,
  hint,
  label,
  count,
  loud,
  disabled,
  onPress,
}: GateProps) {
  // A count of 0 is still shown; only a missing one is left out. Hence the test against
  // `undefined`: `count &&` would put a bare 0 outside a text, which React Native does not allow.
  return (
    <Tappable
      aria-label={label}
      aria-expanded={open}
      disabled={disabled}
      onPress={onPress}
      style={styles.gate}
      pressedStyle={styles.pressed}
    >
      <Icon name={icon} color={iconColor} />
      <View style={styles.texts}>
        <AppText variant={loud ? 'eyebrow' : 'smallStrong'}>{text}</AppText>
        {!!hint && (
          <AppText variant="meta" tone="muted">
            {hint}
          </AppText>
        )}
      </View>
      {count !== undefined && (
        <AppText variant="smallStrong" tone="accent" style={styles.count}>
          {count}
        </AppText>
      )}
      <Icon name={open ? 'chevron-up' : 'chevron-down'} tone="muted" />
    </Tappable>
  );
}

/**
 * `texts` takes the spare width, which keeps the count and the chevron at the far end.
 */
const styles = StyleSheet.create({
  gate: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderWidth: 1,
    borderRadius: radius.control,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
  pressed: { backgroundColor: surfaces.selected },
  texts: { flex: 1, gap: space.xxs },
  count: { fontVariant: ['tabular-nums'] },
});
