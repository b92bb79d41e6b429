import { useInsets } from '@/ui/useInsets';
import { useShortScreen } from '@/ui/useShortScreen';

/** Known without measuring, so that what floats above the bar is in its place from the first frame. */
export function useTabBarSize() {
  const paddingBottom = Math.max(useInsets().bottom, 8);
  const [height, paddingTop] = useShortScreen() ? [58, 4] : [70, 7];
  return { height: height + paddingBottom, paddingTop, paddingBottom };
}
