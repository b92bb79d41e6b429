/*
 * Takes the page's visibility for the foreground state, and the browser's online event for the
 * hint that a network is back.
 */
import type { AppState } from './appState.types';

const isActive = () => document.visibilityState === 'visible';

function listen(target: EventTarget, event: string, listener: () => void) {
  target.addEventListener(event, listener);
  return () => target.removeEventListener(event, listener);
}

export const appState = {
  isActive,
  subscribe: (listener: (active: boolean) => void) =>
    listen(document, 'visibilitychange', () => listener(isActive())),
  // The wrapper keeps the browser's event from reaching the listener.
  onConnectionBack: (listener: () => void) => listen(window, 'online', () => listener()),
} satisfies AppState;
