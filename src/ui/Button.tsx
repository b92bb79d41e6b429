import { StyleSheet } from 'react-native';
import { AppText } from './AppText';
import { Icon, type IconName } from './Icon';
import { Spinner } from './Spinner';
import { Tappable, type TappableProps } from './Tappable';
import { lines, radius, space, surfaces, type Tone, tones, withOpacity } from './theme';
import { useLargeText } from './useLargeText';

const LOOKS = {
  primary: { tone: 'onAccent', fill: tones.accent, pressedFill: tones.accentSoft, border: 'transparent' },
  secondary: { tone: 'accent', fill: 'transparent', pressedFill: surfaces.selected, border: lines.accent },
  quiet: { tone: 'accent', fill: 'transparent', pressedFill: surfaces.selected, border: 'transparent' },
  success: {
    tone: 'success',
    fill: surfaces.success,
    pressedFill: 'transparent',
    border: withOpacity(tones.success, 0.45),
  },
  danger: {
    tone: 'danger',
    fill: surfaces.danger,
    pressedFill: 'transparent',
    border: withOpacity(tones.danger, 0.45),
  },
} satisfies Record<string, { tone: Tone; fill: string; pressedFill: string; border: string }>;

export type ButtonVariant = keyof typeof LOOKS;

interface ButtonProps extends Omit<TappableProps, 'children'> {
  label: string;
  variant?: ButtonVariant;
  /** Large text leaves it out: beside a label of two lines it would stand far away. */
  icon?: IconName;
  /** Shows a spinner and ignores taps, without the dimming of a disabled button. */
  busy?: boolean;
  /** As wide as its label, for an action inside a card or a row. */
  compact?: boolean;
}

export function Button({
  label,
  variant = 'primary',
  icon,
  busy,
  compact,
  disabled,
  style,
  ...rest
}: ButtonProps) {
  const { tone, fill, pressedFill, border } = LOOKS[variant];
  const largeText = useLargeText();
  return (
    <Tappable
      // Android makes up a missing label from the state, and would keep saying "busy" afterwards.
      aria-label={label}
      aria-busy={busy}
      disabled={disabled || busy}
      style={[
        styles.button,
        { backgroundColor: fill, borderColor: border },
        compact ? styles.compact : largeText && styles.tight,
        busy && styles.busy,
        style,
      ]}
      pressedStyle={{ backgroundColor: pressedFill }}
      {...rest}
    >
      {busy ? <Spinner tone={tone} /> : icon && !largeText && <Icon name={icon} tone={tone} />}
      <AppText variant={compact ? 'smallStrong' : 'bodyStrong'} tone={tone} centered style={styles.label}>
        {label}
      </AppText>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    maxWidth: '100%',
    paddingHorizontal: space.lg,
    paddingVertical: space.sm,
    borderRadius: radius.control,
    borderWidth: 1,
  },
  compact: { alignSelf: 'flex-start' },
  // Two buttons in large letters then still share a footer's line.
  tight: { paddingHorizontal: space.sm },
  busy: { opacity: 1 },
  label: { flexShrink: 1 },
});
