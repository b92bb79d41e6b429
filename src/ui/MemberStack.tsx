import { Stack, useNavigation, useRoute } from 'expo-router';
import type { BottomTabNavigationProp } from 'expo-router/js-tabs';
import { useEffect, useState } from 'react';
import { randomDigits } from '@/lib/random';
import { readList, readRecord } from '@/lib/read';
import { onMemberLeft } from '@/lib/session/memberLeft';
import { useLatest } from './useLatest';

/**
 * The layout of screens that belong to one member: what they show and their addresses hold meals, pickup points and
 * orders. When the member leaves, it begins anew.
 */
export function MemberStack() {
  const startAfresh = useStartAfresh();
  useEffect(() => onMemberLeft(startAfresh), [startAfresh]);
  return <Stack screenOptions={{ headerShown: false }} screenListeners={useWayBackToTab()} />;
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

/**
 * A screen that another tab has opened leads back to that tab, not to what lies beneath it here. It stops doing so
 * once the member has come to it by this tab's own button.
 */
function useWayBackToTab() {
  const above = useNavigation<TabNavigation>();
  const [{ stackListeners, listenTo }] = useState(() => createWayBack(above));
  useEffect(listenTo, [listenTo]);
  return stackListeners;
}

type TabNavigation = BottomTabNavigationProp<Record<string, undefined>>;

function createWayBack(above: TabNavigation) {
  let isAway = true;
  let openedFromAfar: string | undefined;
  let lastShown: string | undefined;

  const hasEarlierTab = () => {
    const { type, history } = readRecord(above.getState());
    return type === 'tab' && readList(history).length > 1;
  };

  return {
    stackListeners: {
      focus({ target }: { target?: string }) {
        // One that a map or the sign-in has covered for a while is where it was.
        if (isAway && target !== lastShown) openedFromAfar = target;
        isAway = false;
        lastShown = target;
      },
      beforeRemove({ target, data }: { target?: string; data: { action: { type: string } } }) {
        const isWayBack = data.action.type === 'GO_BACK' || data.action.type === 'POP';
        if (isWayBack && target === openedFromAfar && hasEarlierTab()) above.goBack();
      },
    },
    listenTo() {
      const stops = [
        above.addListener('blur', () => void (isAway = true)),
        above.addListener('tabPress', () => {
          isAway = false;
          openedFromAfar = undefined;
        }),
      ];
      return () => stops.forEach((stop) => stop());
    },
  };
}
