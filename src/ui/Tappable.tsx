import { NavigationContext } from 'expo-router/react-navigation';
import { type ReactNode, type Ref, use } from 'react';
import {
  type GestureResponderEvent,
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  type View,
  type ViewStyle,
} from 'react-native';
import { TOUCH_SIZE } from './theme';
import { vmPremiumTheme } from './vmPremiumTheme';

export interface TappableProps extends Omit<PressableProps, 'style' | 'children'> {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  pressedStyle?: StyleProp<ViewStyle>;
  ref?: Ref<View>;
}

/** Whatever can be pressed. Never put one inside another: a screen reader would reach only the outer one. */
export function Tappable({ style, pressedStyle, disabled, onPress, ...rest }: TappableProps) {
  const screen = use(NavigationContext);
  // The next screen takes a moment to appear, and the second of two quick taps would open it once more.
  const press = (event: GestureResponderEvent) => screen?.isFocused() !== false && onPress?.(event);
  return (
    <Pressable
      role="button"
      disabled={disabled}
      onPress={onPress && press}
      style={({ pressed }) => [
        styles.area,
        disabled && styles.disabled,
        style,
        pressed && [styles.pressed, pressedStyle],
      ]}
      {...rest}
    />
  );
}

const { pressedOpacity, pressScale } = vmPremiumTheme.components;

const styles = StyleSheet.create({
  area: { minWidth: TOUCH_SIZE, minHeight: TOUCH_SIZE, justifyContent: 'center' },
  pressed: { opacity: pressedOpacity, transform: [{ scale: pressScale }] },
  disabled: { opacity: 0.45 },
});
