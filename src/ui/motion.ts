import { Animated, Easing, Platform } from 'react-native';

/** The app's one curve, for opacity and transforms. On a phone it runs off the logic thread. */
export function easeTo(value: Animated.Value, toValue: number, durationMs: number) {
  return Animated.timing(value, {
    toValue,
    duration: durationMs,
    easing: Easing.out(Easing.cubic),
    useNativeDriver: Platform.OS !== 'web',
    // Else lists would put off drawing their rows for as long as a skeleton breathes.
    isInteraction: false,
  });
}

/** Within this time a second tap belongs to the first. */
export const DOUBLE_TAP_MS = 300;

export const ENTER_MS = 230;
export const LEAVE_MS = 180;
