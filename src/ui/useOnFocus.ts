import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { useLatest } from './useLatest';

/** Runs each time the screen comes into view, the first time included; `onBlur` when it leaves or closes. */
export function useOnFocus(onFocus: () => unknown, onBlur?: () => void) {
  const focus = useLatest(onFocus);
  const blur = useLatest(() => onBlur?.());
  useFocusEffect(
    useCallback(() => {
      focus();
      return blur;
    }, [focus, blur]),
  );
}
