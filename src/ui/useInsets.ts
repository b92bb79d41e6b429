import { use } from 'react';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

const NONE = { top: 0, right: 0, bottom: 0, left: 0 };

/** What the system's bars cover. Outside the router, as when a screen is tested alone, nothing. */
export function useInsets() {
  return use(SafeAreaInsetsContext) ?? NONE;
}
