import { router } from 'expo-router';
import type { strengthGoalRoute } from '@/lib/strength/strengthEntry';

/** In place of the set-up or the level check. Replacing them with a tab's screen would stack a second set of tabs. */
export function openStrengthRoute(route: ReturnType<typeof strengthGoalRoute> | '/profile') {
  if (route === '/plan/strength' || route === '/profile') router.dismissTo(route, { withAnchor: true });
  else router.replace(route);
}
