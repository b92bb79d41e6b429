import { addNetworkStateListener } from 'expo-network';
import { AppState as NativeAppState } from 'react-native';
import type { AppState } from './appState.types';

export const appState = {
  isActive: () => NativeAppState.currentState === 'active',
  subscribe(listener: (active: boolean) => void) {
    const subscription = NativeAppState.addEventListener('change', (state) => listener(state === 'active'));
    return () => subscription.remove();
  },
  onConnectionBack(listener: () => void) {
    // Android reports every change of a network's properties, and nothing at all when it starts without one.
    let wasConnected = false;
    const subscription = addNetworkStateListener(({ isInternetReachable = false }) => {
      const isBack = isInternetReachable && !wasConnected;
      wasConnected = isInternetReachable;
      if (isBack) listener();
    });
    return () => subscription.remove();
  },
} satisfies AppState;
