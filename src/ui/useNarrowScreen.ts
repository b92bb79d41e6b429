import { useWindowDimensions } from 'react-native';
import { space } from './theme';

/** What the panels of a `wide` screen gain on either side of a narrow phone. */
export const NARROW_GAIN = space.sm;

/** Whether seven fingers' widths no longer fit into a panel between the usual margins. */
export function useNarrowScreen(): boolean {
  return useWindowDimensions().width < 376;
}
