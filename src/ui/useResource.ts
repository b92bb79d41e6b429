import { useFocusEffect } from 'expo-router';
import { useCallback, useState, useSyncExternalStore } from 'react';
import type { Resource } from '@/lib/resource';
import { memberTurn } from '@/lib/session/memberTurn';
import type { Refresh } from './PullToRefresh';

/**
 * Loads each time the screen comes into view, and again when the resource or the member changes under it.
 * `reload` is for «Повторить», `refresh` for the prop of `Screen`.
 */
export function useResource<Value>(resource: Resource<Value>) {
  const state = useSyncExternalStore(resource.subscribe, resource.get);
  const [refreshing, setRefreshing] = useState(false);

  useFocusEffect(
    useCallback(() => {
      void resource.load();
      return memberTurn.subscribe(() => void resource.load());
    }, [resource]),
  );

  async function onRefresh() {
    setRefreshing(true);
    const outcome = await resource.load();
    setRefreshing(false);
    return outcome;
  }

  return { state, reload: resource.load, refresh: { refreshing, onRefresh } satisfies Refresh };
}
