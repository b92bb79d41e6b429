import { type Href, router } from 'expo-router';

/** A screen opened by a link or a notification has nothing behind it, and goes to `fallback`. */
export function goBack(fallback: Href) {
  if (router.canGoBack()) router.back();
  else router.replace(fallback);
}
