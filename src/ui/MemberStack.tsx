import { Stack, useNavigation, useRoute } from 'expo-router';
import { useEffect } from 'react';
import { randomDigits } from '@/lib/random';
import { readRecord } from '@/lib/read';
import { onMemberLeft } from '@/lib/session/memberLeft';
import { useLatest } from './useLatest';

/**
 * The layout of screens that belong to one member: what they show and their addresses hold meals, pickup points and
 * orders. When the member leaves, it begins anew.
 */
export function MemberStack() {
  const startAfresh = useStartAfresh();
  useEffect(() => onMemberLeft(startAfresh), [startAfresh]);
  return <Stack screenOptions={{ headerShown: false }} />;
}

/**
 * Gives the tab a new route; over the tabs, the screens close. A React key would not do: the navigator above holds the
 * stack's screens and would hand them back.
 */
function useStartAfresh() {
  const navigation = useNavigation();
  const { key: oldKey, name } = useRoute();
  return useLatest(() =>
    navigation.dispatch((above) => {
      const key = `${name}-${randomDigits(12, 36)}`;
      const others = above.routes.filter((route) => route.key !== oldKey);
      const isOverTabs = above.type === 'stack' && others.length > 0;
      const routes = isOverTabs
        ? others
        : above.routes.map((route) => (route.key === oldKey ? { key, name } : route));
      const history = above.history?.map((visit) =>
        readRecord(visit).key === oldKey ? { type: 'route', key } : visit,
      );
      const index = Math.min(above.index, routes.length - 1);
      return { type: 'RESET', payload: { ...above, routes, history, index }, target: above.key };
    }),
  );
}
