import { Stack, useNavigation } from 'expo-router';
import { useEffect } from 'react';
import { randomDigits } from '@/lib/random';
import { readRecord } from '@/lib/read';
import { onMemberLeft } from '@/lib/session/memberLeft';
import { useLatest } from '@/ui/useLatest';

const TAB_NAME = 'plan';

/** The stack belongs to one member: its routes carry their meals, weight and allergies. */
export function PlanLayout() {
  const startAfresh = useStartAfresh();
  useEffect(() => onMemberLeft(startAfresh), [startAfresh]);
  return <Stack screenOptions={{ headerShown: false }} />;
}

/** Gives the tab a new route. A React key would not do: the tabs hold the stack's screens and would hand them back. */
function useStartAfresh() {
  const navigation = useNavigation();
  return useLatest(() =>
    navigation.dispatch((tabs) => {
      const oldKey = tabs.routes.find(({ name }) => name === TAB_NAME)?.key;
      const key = `${TAB_NAME}-${randomDigits(12, 36)}`;
      const routes = tabs.routes.map((route) => (route.key === oldKey ? { key, name: TAB_NAME } : route));
      const history = tabs.history?.map((visit) =>
        readRecord(visit).key === oldKey ? { type: 'route', key } : visit,
      );
      return { type: 'RESET', payload: { ...tabs, routes, history }, target: tabs.key };
    }),
  );
}
