import { useSyncExternalStore } from 'react';
import type * as Phone from './useTyping';

const FIELDS = 'input:read-write, textarea:read-write';
/** The tap that takes the focus from a field must reach its button before a banner comes back over it. */
const TAP_MS = 300;

const isInField = () => document.activeElement?.matches(FIELDS) ?? false;

function subscribe(onChange: () => void) {
  const onFocusIn = () => isInField() && onChange();
  const onFocusOut = () => setTimeout(onChange, TAP_MS);
  document.addEventListener('focusin', onFocusIn);
  document.addEventListener('focusout', onFocusOut);
  return () => {
    document.removeEventListener('focusin', onFocusIn);
    document.removeEventListener('focusout', onFocusOut);
  };
}

export const useTyping: typeof Phone.useTyping = () => useSyncExternalStore(subscribe, isInField);
