/*
 * Draws a round button that holds nothing but an icon, so `label` is its only name for a screen
 * reader. While busy it swaps the icon for a spinner and takes no presses.
 */
import { StyleSheet } from 'react-native';
import { Icon, type IconName } from './Icon';
import { Spinner } from './Spinner';
import { Tappable, type TappableProps } from './Tappable';
import { radius, surfaces, type Tone, TOUCH_SIZE } from './theme';
import { vmPremiumTheme } from './vmPremiumTheme';

interface IconButtonProps extends Omit<TappableProps, 'children'> {
  icon: IconName;
  /** What a screen reader says. */
  label: string;
  tone?: Tone;
  /**
   * Disables the button as well, so a second press can't start the work again before the first has
   * ended.
   */
  busy?: boolean;
}

/**
 * What is left in `rest` is spread last and wins over the props set here; `style` is taken out and
 * merged, so the touch size stays unless it is overridden by name.
 */
export function IconButton({ icon, label, tone, busy, disabled, style, ...rest }: IconButtonProps) {
  return (
    <Tappable
      aria-label={label}
      aria-busy={busy}
      disabled={disabled || busy}
      style={[styles.button, style]}
      pressedStyle={styles.pressed}
      {...rest}
    >
      {busy ? <Spinner /> : <Icon name={icon} tone={tone} size={vmPremiumTheme.components.iconLarge} />}
    </Tappable>
  );
}

const styles = StyleSheet.create({
  button: { width: TOUCH_SIZE, height: TOUCH_SIZE, alignItems: 'center', borderRadius: radius.pill },
  pressed: { backgroundColor: surfaces.selected },
});
