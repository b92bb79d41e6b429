import { ActivityIndicator, View } from 'react-native';
import { Icon } from './Icon';
import { type Tone, tones } from './theme';
import { useReducedMotion } from './useReducedMotion';

/** Silent for a screen reader, so say in words beside it what is awaited. */
export function Spinner({ size = 20, tone = 'accent' }: { size?: number; tone?: Tone }) {
  if (useReducedMotion()) return <Icon name="timer-sand" size={size} tone={tone} />;
  return (
    <View aria-hidden>
      <ActivityIndicator size={size} color={tones[tone]} />
    </View>
  );
}
