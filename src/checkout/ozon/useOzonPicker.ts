import { useFocusEffect } from 'expo-router';
import { useCallback, useState, useSyncExternalStore } from 'react';
import { createOzonPicker } from './createOzonPicker';

/** A picker of this screen's own, at work while the screen is in view. */
export function useOzonPicker() {
  const [picker] = useState(createOzonPicker);
  const state = useSyncExternalStore(picker.subscribe, picker.get);
  useFocusEffect(useCallback(() => picker.open(), [picker]));
  return { picker, state };
}
