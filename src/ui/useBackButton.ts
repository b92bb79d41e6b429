import { createContext, use, useEffect } from 'react';
import { backButton } from '@/platform/backButton';
import { useLatest } from './useLatest';

/** An open window is all that hears Android's back button, so it passes the press on to what it holds. */
export function createWindowBack() {
  let newestFirst: readonly (() => void)[] = [];
  return {
    listen(listener: () => void) {
      newestFirst = [listener, ...newestFirst];
      return () => void (newestFirst = newestFirst.filter((other) => other !== listener));
    },
    /** Whether anything in the window has dealt with it. */
    press() {
      newestFirst[0]?.();
      return newestFirst.length > 0;
    },
  };
}

export const WindowBack = createContext<ReturnType<typeof createWindowBack> | null>(null);

/** While `active`, the back button and Escape do this and nothing else. The last to become active wins. */
export function useBackButton(active: boolean, onBack: () => void) {
  const goBack = useLatest(onBack);
  const inWindow = use(WindowBack);
  useEffect(() => {
    if (!active) return;
    const stops = [
      backButton.listen(() => {
        goBack();
        return true;
      }),
      inWindow?.listen(goBack),
    ];
    return () => stops.forEach((stop) => stop?.());
  }, [active, goBack, inWindow]);
}
