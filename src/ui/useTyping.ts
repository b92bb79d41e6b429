import { useSyncExternalStore } from 'react';
import { Keyboard } from 'react-native';

function subscribe(onChange: () => void) {
  const events = ['keyboardDidShow', 'keyboardDidHide'] as const;
  const subscriptions = events.map((event) => Keyboard.addListener(event, onChange));
  return () => subscriptions.forEach((subscription) => subscription.remove());
}

/** Whether the member is typing. What floats above the screens steps aside meanwhile. */
export function useTyping(): boolean {
  return useSyncExternalStore(subscribe, () => Keyboard.isVisible());
}
