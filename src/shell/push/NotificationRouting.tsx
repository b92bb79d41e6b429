/*
 * Two components that draw nothing and, while mounted, send taps on coaching and order notices to
 * their pages.
 */
import { router, useRootNavigationState, type Href } from 'expo-router';
import { useEffect, useState } from 'react';
import { coachingTaps, createTapRouter, orderTaps, type TapRule } from './tapRouter';

function useTapRouter(rule: TapRule) {
  const navigationKey = useRootNavigationState()?.key;
  const [taps] = useState(() => createTapRouter(rule, (route) => router.push(route as Href)));
  // Until the navigation state has a key, pushing a route could fail, so listening waits for it.
  // The stop function that start returns serves as the effect's cleanup.
  useEffect(() => (navigationKey ? taps.start() : undefined), [navigationKey, taps]);
}

export function CoachingNotificationRouting() {
  useTapRouter(coachingTaps);
  return null;
}

export function OrderNotificationRouting() {
  useTapRouter(orderTaps);
  return null;
}
