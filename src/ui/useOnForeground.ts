import { useEffect } from 'react';
import { appState } from '@/platform/appState';
import { useLatest } from './useLatest';

/** Runs each time the member returns to the app, whether or not this screen is the one in view. */
export function useOnForeground(onForeground: () => unknown) {
  const run = useLatest(onForeground);
  useEffect(() => appState.subscribe((active) => void (active && run())), [run]);
}
