import { useInsets } from '@/ui/useInsets';

/** Known without measuring, so that what floats above the bar is in its place from the first frame. */
export function useTabBarSize() {
  const paddingBottom = Math.max(useInsets().bottom, 8);
  return { height: 70 + paddingBottom, paddingBottom };
}
