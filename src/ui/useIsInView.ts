import { NavigationContext } from 'expo-router/react-navigation';
import { use, useCallback, useSyncExternalStore } from 'react';

/** As `useIsFocused`, but also for what may stand beside all screens, as the alerts do, and is then always in view. */
export function useIsInView(): boolean {
  const screen = use(NavigationContext);
  const subscribe = useCallback(
    (onChange: () => void) => {
      const stops = [screen?.addListener('focus', onChange), screen?.addListener('blur', onChange)];
      return () => stops.forEach((stop) => stop?.());
    },
    [screen],
  );
  return useSyncExternalStore(subscribe, () => screen?.isFocused() !== false);
}
