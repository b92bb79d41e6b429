import { Animated, type ViewProps } from 'react-native';
import { space } from './theme';
import { usePresence } from './usePresence';

/** Quicker than a sheet: it has hardly any way to go. */
const APPEAR_MS = 180;

/** Eases its content in when mounted. Stands in for `LayoutAnimation`, which does nothing in a browser. */
export function Appear({ style, ...rest }: ViewProps) {
  const { progress } = usePresence(true, undefined, APPEAR_MS);
  const translateY = progress.interpolate({ inputRange: [0, 1], outputRange: [-space.sm, 0] });
  return <Animated.View style={[style, { opacity: progress, transform: [{ translateY }] }]} {...rest} />;
}
