import { useWindowDimensions } from 'react-native';
import { useTextScale } from '@/ui/textScale';
import { NARROW_GAIN, useNarrowScreen } from '@/ui/useNarrowScreen';

const THREE_COLUMNS_WIDTH = 376;

/** Whether three things no longer fit side by side: the phone is narrow, or the text enlarged. */
export function useIsCramped(): boolean {
  const gain = useNarrowScreen() ? 2 * NARROW_GAIN : 0;
  return (useWindowDimensions().width + gain) / useTextScale() < THREE_COLUMNS_WIDTH;
}
