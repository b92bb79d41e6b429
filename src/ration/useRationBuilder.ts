import { useFocusEffect } from 'expo-router';
import { useCallback, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { createRationBuilder, type RationOpening } from './builder/createRationBuilder';

export function useRationBuilder(opening: RationOpening) {
  const { coached } = opening;
  const [builder] = useState(() => createRationBuilder(opening));
  useLayoutEffect(() => builder.open(), [builder]);
  // Also while the screen is hidden: a command on its way must learn that its context has ended.
  useLayoutEffect(() => builder.setCoached(coached), [builder, coached]);
  useFocusEffect(
    useCallback(() => {
      if (coached?.active !== false) void builder.actions.load();
    }, [builder, coached]),
  );
  return { state: useSyncExternalStore(builder.subscribe, builder.get), actions: builder.actions };
}
