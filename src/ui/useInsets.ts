import { createContext, use } from 'react';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

const NONE = { top: 0, right: 0, bottom: 0, left: 0 };

/** How high the bar over a page is, which has made room for the system's. Null where there is none. */
export const BarHeight = createContext<number | null>(null);

/** What the system's bars cover. Outside the router, as when a screen is tested alone, nothing. */
export function useInsets() {
  return use(SafeAreaInsetsContext) ?? NONE;
}

/** The same for a page. What opens over it is a window of its own, and takes `useInsets`. */
export function usePageInsets() {
  const insets = useInsets();
  return use(BarHeight) === null ? insets : { ...insets, top: 0 };
}
