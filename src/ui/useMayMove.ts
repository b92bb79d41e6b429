import { useIsFocused } from 'expo-router';
import { useSyncExternalStore } from 'react';
import { appState } from '@/platform/appState';
import { reducedMotion } from '@/platform/reducedMotion';

const isMotionWelcome = () => !reducedMotion.get() && reducedMotion.isKnown();

/** For endless motion: it runs only on the screen in sight, and only for a member who doesn't mind it. */
export function useMayMove(): boolean {
  const focused = useIsFocused();
  const appActive = useSyncExternalStore(appState.subscribe, appState.isActive);
  const motionWelcome = useSyncExternalStore(reducedMotion.subscribe, isMotionWelcome);
  return focused && appActive && motionWelcome;
}
