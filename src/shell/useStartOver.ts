import { useNavigationContainerRef } from 'expo-router';
import { useLatest } from '@/ui/useLatest';

/** Drops every screen and leaves one route of the root stack. A `replace` would keep those beneath the top one. */
export function useStartOver() {
  const container = useNavigationContainerRef();
  return useLatest((name: '(tabs)' | 'welcome') =>
    container.dispatch({
      type: 'RESET',
      payload: { routes: [{ name }] },
      // The router wraps the root stack in a navigator of its own.
      target: container.getRootState()?.routes[0]?.state?.key,
    }),
  );
}
