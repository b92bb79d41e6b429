import { useWindowDimensions } from 'react-native';
import { useTextScale } from '@/ui/textScale';

const THREE_COLUMNS_WIDTH = 376;

/** Whether three things no longer fit side by side: the phone is narrow, or the text enlarged. */
export function useIsCramped(): boolean {
  return useWindowDimensions().width / useTextScale() < THREE_COLUMNS_WIDTH;
}
