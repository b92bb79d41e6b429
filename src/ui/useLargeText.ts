import { useTextScale } from './textScale';

/** Whether text is so large that what stands side by side should be stacked. */
export function useLargeText(): boolean {
  return useTextScale() >= 1.3;
}
