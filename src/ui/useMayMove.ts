import { useIsFocused } from 'expo-router';
import { createContext, use, useSyncExternalStore } from 'react';
import { appState } from '@/platform/appState';
import { reducedMotion } from '@/platform/reducedMotion';
import { WindowBack } from './useBackButton';
import { useHasOverlay } from './useIsCovered';

const isMotionWelcome = () => !reducedMotion.get() && reducedMotion.isKnown();

/** For what a page keeps under another part of it. */
export const IsHidden = createContext(false);

/**
 * For endless motion, which costs every key and every scroll something: it runs only where it is in sight, not under
 * an overlay, and only for a member who doesn't mind it.
 */
export function useMayMove(): boolean {
  const focused = useIsFocused();
  const hasOverlay = useHasOverlay();
  const isInOverlay = use(WindowBack) !== null;
  const isUnderneath = use(IsHidden) || (hasOverlay && !isInOverlay);
  const appActive = useSyncExternalStore(appState.subscribe, appState.isActive);
  const motionWelcome = useSyncExternalStore(reducedMotion.subscribe, isMotionWelcome);
  return focused && appActive && motionWelcome && !isUnderneath;
}
